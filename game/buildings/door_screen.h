#pragma once
#include "game/ui/dialog.h"

// One of the trades of a building, and the way to it.
struct Door {
  const char *name, *picture, *text;
  int light;                                               // behind the picture, as of that quality
  Fn enter{};
  std::string closed{};                                    // when it opens; "" once it is open
  std::function<void(const Widget& door)> more{};          // draws what else an open one says: a line lbl_count, or who serves there
};

// A building that is a list of doors, below its scene. The layout is "Cabinet".
class DoorScreen : public Dialog {
 protected:
  explicit DoorScreen(const char* scene);
  virtual std::vector<Door> doors() = 0;
  void refresh() override;
};
