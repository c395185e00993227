#pragma once
#include "game/core/scope.h"
#include "game/ui/widget.h"

// For developers and testers: the third tap on the version shows a box that takes access codes. Each sends the client to other patches or servers.
// A code is the start that KELVORA_CONSOLE gives, and a word. Where that isn't set there is no console.
class LoginConsole {
 public:
  LoginConsole(const Widget& version, Scope&);             // a new one with each login view; the scope is that of the opening

 private:
  void typed();
  Scope& shown;
  std::string start;                                       // of every code
  Widget box;
  int taps = 0;
};
