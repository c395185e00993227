#pragma once
#include "game/city/resource_field_item.h"

// The buttons around a field that was tapped: improve it, or let it yield something else.
class ResourceFieldMenu {
 public:
  explicit ResourceFieldMenu(Widget buttons);
  void show(const ResourceFieldItem&, bool highlightUp = false);
  void close();
  const ResourceFieldItem* openedFor() const { return ui.shown() ? shownFor : nullptr; }
  void up();                                               // as if its button had been tapped

 private:
  void open(const char* button, const char* dialog);

  Widget ui;
  const ResourceFieldItem* shownFor = nullptr;             // items last as long as the fields
};
