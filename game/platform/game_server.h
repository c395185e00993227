#pragma once
#include <string>

#include "engine/json.h"

// A row of the list of servers, or what a record says of the one that it comes from.
struct GameServer {
  Json row{};

  int64_t index() const { return row["index"].whole(); }   // its platform in thousands, and its place there
  std::string name() const { return row["name"].text(); }
  std::string sign() const { return row["sign_name"].text(); }   // all of a group have the same
  int number() const { return row["snum"].as<int>(); }     // under that sign
  int64_t weight() const { return row["seq"].whole(); }    // the highest stands first
};
