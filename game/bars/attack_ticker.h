#pragma once
#include <array>
#include <string_view>

#include "game/core/scope.h"
#include "game/ui/widget.h"

// The armies on their way to the player's castle, one after the other.
class AttackTicker {
 public:
  AttackTicker(Scope&, Widget panel);
  void update(const Json& attacks, std::string_view source);   // all of that source

 private:
  std::vector<Json> attacks() const;
  void tick();
  void next();

  Widget panel, label;
  std::array<Json, 3> bySource;
  Json shown;
  size_t number = 0;                                       // of the one that comes next
  int seconds = 0;                                         // since the last change
};
