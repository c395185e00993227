#pragma once
#include <optional>

#include "game/core/scope.h"
#include "game/ui/widget.h"

// One of the small buttons beside the city or the map.
struct SideButton {
  int place = 0;                                           // lower ones stand above
  const char* picture = "";
  std::function<std::optional<std::string>()> text{};      // asked each second; nothing: it hides, and the others close the gap
  Fn tap{};
  std::function<bool()> calls{};                           // a red point; asked each second, too
  std::function<std::string()> time{};                     // how long it still lasts, where the cell has a place for it
  bool glows = false;
  std::optional<Color> ink{};                              // of the text, where it isn't the usual one
  std::vector<int> clears{};                               // places that make room while it shows
};

// Folded it shows the first few, and a red point on the fold where one of the others calls. Unfolded all.
class SideColumn {
 public:
  // The part of the screen that it fills, and the layout of its buttons. Without a button that folds it, it never does.
  void stand(Scope&, const Widget& column, const char* cell = "side_button", const Widget& fold = {});
  void add(Scope&, SideButton);
  void redraw();

 private:
  struct Entry {
    std::weak_ptr<const void> owner;
    SideButton button;
  };
  std::vector<Entry> all;
  Widget column, fold;
  const char* cell = "";
  bool isOpen = false;
};
SideColumn &citySide(), &mapSide();                        // of this session
