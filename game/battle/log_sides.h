#pragma once
#include <string>

#include "engine/json.h"

// Who fought, as logs name them, and reports of gathering that ended in a fight.
struct LogSide {
  Json row{};

  std::string name() const { return row["n"].text(); }
  Json state() const { return row["s"]; }                  // nothing: he has none
  Json photo() const { return row["p"]; }
};
struct LogSides {
  Json row{};                                              // of the log, or of the report

  explicit operator bool() const { return static_cast<bool>(row["pInfo"]); }
  LogSide attacker() const { return {row["pInfo"]["a"]}; }
  LogSide defender() const { return {row["pInfo"]["d"]}; }
};
