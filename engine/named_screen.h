#pragma once
#include <vector>

#include "engine/basics.h"

// A screen that can be looked at by its name: `tools/shot NAME FILE.png`. Its file enters it:
//   const NamedScreen screen{"dialog", [] { director().run(makeDialog()); }};
struct NamedScreen {
  const char* name;
  Fn show;                                                 // puts it into the running scene
  double seconds = 1;                                      // what passes before the picture is taken

  NamedScreen(const char* name, Fn show, double seconds = 1);
  NamedScreen(const NamedScreen&) = delete;
  static const std::vector<const NamedScreen*>& all();     // by name
  static const NamedScreen* find(std::string_view name);
};
