#pragma once
#include "game/ui/widget.h"
#include "game/world/lands.h"

NodePtr fieldBorders();                                    // a white line between fields
NodePtr areaBorders();                                     // lines between the areas, and between the blocks of the centre

// Whose the fields of the centre are, in an imperial season: tinted in the colours of the states, with a line where another one begins.
class Holdings {
 public:
  explicit Holdings(const Widget& below);
  void show(const LandMap& lands);

 private:
  class Fields;
  std::shared_ptr<Fields> fields;
};
