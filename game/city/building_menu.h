#pragma once
#include "game/city/building_item.h"

// The ring of buttons around a building that was tapped: enter it, improve it, speed up what goes on there.
class BuildingMenu {
 public:
  explicit BuildingMenu(Widget buttons);
  void open(const BuildingItem&, bool highlightUp = false);   // or the dialog that a tap on it leads to
  void close();
  const BuildingItem* openedFor() const { return ui.shown() ? shownFor : nullptr; }
  void glow(std::string_view button);                      // "in", "up", "speedup" or "speedup2"
  void press(std::string_view button, const Json& argument = {});   // as if it had been tapped; nothing when it isn't there

  // Opens the building's own dialog. argument: for the smithy, what is to be forged.
  static void entry(const BuildingItem&, const Json& argument = {});

 private:
  void show(const BuildingItem&, bool highlightUp = false);
  void follow();                                           // what goes on there may have ended below the open menu
  Widget button(std::string_view name) const { return ui["btn_" + std::string(name)]; }

  Widget ui;
  const BuildingItem* shownFor = nullptr;                  // items last as long as the city
  BuildingState shownState{};
};
