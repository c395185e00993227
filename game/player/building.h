#pragma once
#include "engine/json.h"

// What the server says of a building or a field, or of the work on one; nothing where there is none.
struct Building {
  Json row{};

  static constexpr std::string_view kType = "building_type", kPos = "building_pos", kLevel = "building_level";   // for rows::find() and changes
  explicit operator bool() const { return static_cast<bool>(row); }
  int type() const { return row[kType].as<int>(); }
  int pos() const { return row[kPos].as<int>(); }
  int level() const { return row[kLevel].as<int>(); }
  int64_t left() const { return row["finish_left_ts"].whole(); }   // seconds of the work; below 0 until its end has been fetched
};
