#pragma once
#include "game/city/BuildingItem.h"

// The ring of buttons around a building that was tapped: enter it, improve it, speed up what goes on there.
class BuildingMenu {
 public:
  explicit BuildingMenu(Widget buttons);
  void show(const BuildingItem&, bool highlightUp = false);
  void close();
  bool hasOpened(const BuildingItem& item) const { return ui.shown() && shownFor == &item; }
  static void entry(const BuildingItem&);                  // opens its own dialog

 private:
  void clickSpeedup();

  Widget ui;
  const BuildingItem* shownFor = nullptr;                  // items last as long as the city
};
