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
};

class SideColumn {
 public:
  void stand(Scope&, const Widget& column, const char* cell = "side_button");   // the part of the screen that it fills, and their layout
  void add(Scope&, SideButton);
  void redraw();

 private:
  struct Entry {
    std::weak_ptr<const void> owner;
    SideButton button;
  };
  std::vector<Entry> all;
  Widget column;
  const char* cell = "";
};
SideColumn &citySide(), &mapSide();                        // of this session
