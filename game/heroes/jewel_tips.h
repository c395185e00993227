#pragma once
#include <functional>
#include <optional>

#include "game/core/scope.h"
#include "game/heroes/jewels.h"
#include "game/ui/runs.h"
#include "game/ui/widget.h"

// What a jewel's tip offers besides its lines. Nothing more: it is only looked at.
struct JewelTip {
  enum Place { Elsewhere, Bag, Worn } lies = Elsewhere;    // from the bag and from a hero it can be strengthened and shared
  const char* act = nullptr;                               // the word on its large button
  Fn run{};
  bool locks = false;                                      // its lock can be turned
  std::function<bool(const JewelLine&)> works{};           // whether that line of its suit does; without it nobody is asked
  std::optional<Point> at{};                               // its middle; else it stands over that cell, or in the middle of the screen
  Widget over{};
};
Runs materialText();                                       // of a jewel without lines
void showJewel(Scope&, const Jewel&, JewelTip = {});
void showWornBeside(const Jewel&, std::function<bool(const JewelLine&)> works);   // to compare; it goes with the other one
