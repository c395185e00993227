#pragma once
#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <string>
#include <vector>

// Heroes in order, without gaps. It holds their ids, so it outlasts a refetch.
class LineUp {
 public:
  explicit LineUp(std::vector<int> ids = {}) : all(std::move(ids)) {}
  const std::vector<int>& heroes() const { return all; }
  void moveUp(size_t slot) {                               // counted from 1; the first stays
    if (slot > 1 && slot <= all.size()) std::swap(all[slot - 1], all[slot - 2]);
  }
  std::string text() const { return fmt::format("{}", fmt::join(all, ",")); }   // as the server takes it: "11,12,13"

 private:
  std::vector<int> all;
};
