#pragma once
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/json.h"
#include "game/core/scope.h"
#include "game/ui/widget.h"

// One of the values that a dialog is opened with: a record, something to call back, or the widget it belongs to.
class Arg {
 public:
  template <class T> requires(std::constructible_from<Json, T> && !std::invocable<T> && !std::invocable<T, const Json&>)
  Arg(T&& given) : value(std::forward<T>(given)) {}
  Arg(Widget beside) : widget(std::move(beside)) {}
  template <class F> requires std::invocable<F> Arg(F answer) : call([answer = std::move(answer)](const Json&) { answer(); }) {}
  template <class F> requires std::invocable<F, const Json&> Arg(F answer) : call(std::move(answer)) {}

 private:
  friend class Args;
  Json value;
  Widget widget;
  std::function<void(const Json&)> call;
};

class Args {
 public:
  Args() = default;
  explicit Args(std::vector<Arg> given) : all(std::move(given)) {}
  Json el(int number) const { return at(number).value; }   // counted from 1, absent reads as nothing
  Widget widget(int number) const { return at(number).widget; }
  std::function<void(const Json&)> call(int number) const; // does nothing when there is none
  bool calls(int number) const { return static_cast<bool>(at(number).call); }
  int size() const { return static_cast<int>(all.size()); }

 private:
  const Arg& at(int number) const;
  std::vector<Arg> all;
};

// Where a view is shown, and by which rules it comes and goes.
enum class Host { Window, Page, Tip, Alert, Info, Main };  // Info and Main: one at a time. Info lasts for the whole run, Main fills the scene

struct DialogSpec {
  const char* layout = "";
  const char* title = "";                                  // with one, the dialog gets the common title bar; "{1}" is filled by title()
  int help = 0;                                            // its page of the help
  std::vector<const char*> grow{};                         // parts that take the extra height of tall screens
  Host host = Host::Window;
  bool full = false;                                       // it covers the main screen, which rests meanwhile
  bool presents = false;                                   // a reward or other good news: messages wait until it has gone
  std::vector<Arg> sample{};                               // for its picture, and for the test that opens every dialog
};

// Something that opens by its name: a dialog, an activity page, a tip, a box. Made once a session, shown many times.
class Dialog {
 public:
  virtual ~Dialog();
  Dialog(const Dialog&) = delete;
  Dialog& operator=(const Dialog&) = delete;
  const std::string& name() const { return name_; }
  const DialogSpec& spec() const { return *spec_; }
  Widget root() const { return ui; }
  virtual bool escape() { return false; }                  // the escape key: true when it has done what fits; else it taps the way out
  virtual bool asks() const { return false; }              // a question, which ends with what it is about

 protected:
  Dialog();                                                // ui, life and shown are ready for the members of a dialog
  Widget ui;
  Scope life, shown;                                       // until logout; for one opening
  virtual void open(const Args&) { refresh(); }            // every showing: keep the arguments, then refresh()
  virtual void refresh() {}                                // draws what was kept; may run at any time
  virtual void closed() {}
  virtual void back() { close(); }                         // the way back in its title
  void close();                                            // inside open(): it never appears
  void title(std::initializer_list<Json> values);          // fills the title of the entry
  void help(int page);                                     // another than that of the entry, as for each of its tabs
  Widget addBottomIcon(std::string_view picture, std::string_view text, float x, Fn act);   // in the bar below, x from its middle
  void refreshOn(std::initializer_list<Event>);            // while shown, at most once an update
  void renewDaily(const Args& = {}, int hour = 0);         // in open(), for what is counted by the day: it opens anew when the next begins
  bool renews() const { return renewing; }                 // so it does just now, around who is in it: what he has chosen there stays

 private:
  friend class ViewHost;
  std::string name_;
  const DialogSpec* spec_;
  NodePtr root_;
  std::unique_ptr<class DialogTitlePart> titlePart;
  bool refreshing = false, renewing = false;
  bool isOnTop() const;                                    // no other window but a question lies over it, or over the one that it is a page of
};

struct DialogList {
  using Make = std::function<std::unique_ptr<Dialog>()>;
  static void add(const char* name, DialogSpec, Make);
  static void open(std::string_view name, const Args& = {});   // in its own host
  static Dialog* shown(std::string_view name);
  static std::vector<std::string> names();
  static const DialogSpec* spec(std::string_view name);
};

// static const DialogEntry<StorageDialog> entry{"Storage", {.layout = "Storage", .title = "仓库{1}级"}};
template <class D> struct DialogEntry {
  template <class... Row> DialogEntry(const char* called, DialogSpec spec, const Row&... row)
      : name(called) {                                     // twins: one class, a row of data each
    DialogList::add(name, std::move(spec), [&row...] { return std::make_unique<D>(row...); });
  }
  D* shown() const { return static_cast<D*>(DialogList::shown(name)); }   // for the functions in its header; null while it is closed
  D* open() const {
    DialogList::open(name);
    return shown();
  }

 private:
  const char* name;
};
