#pragma once
#include "engine/json.h"

// A hero whom somebody shows to others, with what he wears; or one of his books or jewels alone.
struct SharedHero {
  Json row{};

  explicit operator bool() const { return static_cast<bool>(row); }
  Json hero() const { return row["heroDetail"]; }
  Json jewels() const { return row["heroStar"]; }
  Json books() const { return row["militaryBookAdd"]; }
};
