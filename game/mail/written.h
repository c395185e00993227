#pragma once
#include <string>

#include "game/platform/profile.h"

// The content of a letter: what a player has written.
struct Written {
  Json row{};

  Profile writer() const { return {row["uinfo"]}; }
  std::string text() const { return row["msg"].text(); }
};
