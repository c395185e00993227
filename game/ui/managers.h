#pragma once
#include <string_view>
#include <vector>

#include "game/ui/dialog.h"

namespace EventName {
inline constexpr Event DIALOG_SHOW{"dialog_show"}, DIALOG_CLOSE{"dialog_close"};   // of Host::Window, with its name
inline constexpr Event GAMEUI_SWITCH{"gameui_switch"};     // another main screen shows: {curUIName}
}  // namespace EventName

// Opens, tracks and closes whatever has a name. All hosts share their rules; each keeps its views until logout.
class ViewHost {
 public:
  explicit ViewHost(Host kind) : kind(kind) {}
  template <class... A> void showDialog(std::string_view name, A&&... arguments) {
    open(name, Args(std::vector<Arg>{Arg(std::forward<A>(arguments))...}));
  }
  void open(std::string_view name, const Args&);           // a name that nobody entered is reported, and nothing opens
  void prepare(std::string_view name);                     // makes it before its first opening
  void closeDialogByName(std::string_view name);
  void closeAllDialog();
  bool isShow(std::string_view name) const;
  Dialog* getDialogByName(std::string_view name) const;    // shown or not; null before its first opening
  bool hasFullScreenDialog() const;                        // it covers the main screen
  const std::vector<Dialog*>& order() const { return dialogOrder; }   // the latest opening last
  void doCleanup();                                        // at logout
  void setParentNode(Widget parent) { pageParent = std::move(parent); }   // of activity pages
  void releaseClosed(bool on) { releasing = on; }          // a closed page gives its memory back, and is made anew

 private:
  friend class Dialog;
  Dialog* make(std::string_view name);
  int layer() const;
  void attach(Dialog&);
  void close(Dialog&);
  void closeOutside(Dialog& tip);
  static void destroy(std::vector<std::unique_ptr<Dialog>>);

  Host kind;
  std::vector<std::unique_ptr<Dialog>> dialogs;
  std::vector<Dialog*> dialogOrder;
  Widget pageParent;
  bool releasing = false;
};
extern ViewHost DialogManager, ActivityManager, TipManager;
ViewHost& hostOf(Host);
bool leaveTopDialog();                                     // by its own way out, as a tap there; false when nothing is open
void closeAtEscape(std::function<bool()> close);           // what opens over a main screen without being a dialog; false: it isn't open

template <class... A> void openDialog(std::string_view name, A&&... arguments) {   // in its own host
  DialogList::open(name, Args(std::vector<Arg>{Arg(std::forward<A>(arguments))...}));
}
