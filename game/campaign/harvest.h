#pragma once
#include "engine/json.h"

// A mission on the side that yields a resource: some times, once it has been opened for gold.
struct Harvest {
  Json row{};

  Json id() const { return row["mrid"]; }
  int resource() const { return row["m_type"].as<int>(); }
  Json yield() const { return row["m_get"]; }              // of one time
  int64_t times() const { return row["m_get_count"].whole(); }
  int64_t left() const { return row["left_count"].whole(); }   // of them
};
