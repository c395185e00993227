#include "game/unrest/unrest.h"

#include "game/core/rows.h"
#include "game/player/activity_record.h"

namespace {
int64_t part(const Json& row, size_t place) {
  const std::vector<int64_t> all = numbers(Activity{row}.value().text());
  return place < all.size() ? all[place] : 0;
}
}  // namespace

int Unrest::step() const { return static_cast<int>(part(row, 0)); }
int64_t Unrest::until() const { return part(row, 1); }
int Unrest::army() const {
  constexpr int kBefore = 210;                             // the first of them
  return kBefore + static_cast<int>(part(row, 2));
}
