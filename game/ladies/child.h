#pragma once
#include <string>

#include "engine/json.h"

// A child that a hero can have: a row of the table.
struct Child {
  Json row{};

  int id() const { return row["hsid"].as<int>(); }
  int father() const { return row["need_hid"].as<int>(); }
  int mother() const { return row["need_fhid"].as<int>(); }    // 0: whoever she is
  std::string name() const { return row["hs_name"].text(); }
  std::string picture() const { return row["index"].text(); }  // of the portrait, once it is grown up
};
