#pragma once
#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

// Heroes in order, without gaps. It holds their ids, so it outlasts a refetch.
class LineUp {
 public:
  explicit LineUp(std::vector<int> ids = {}) : all(std::move(ids)) {}
  const std::vector<int>& heroes() const { return all; }
  bool has(int hero) const { return std::ranges::count(all, hero) > 0; }
  void moveUp(size_t slot) {                               // counted from 1; the first stays
    if (slot > 1) swap(slot, slot - 1);
  }
  void swap(size_t one, size_t other) {
    if (std::min(one, other) > 0 && std::max(one, other) <= all.size()) std::swap(all[one - 1], all[other - 1]);
  }
  void join(int hero, int inPlaceOf) {                     // where there is no such hero, behind all others
    const auto place = std::ranges::find(all, inPlaceOf);
    if (place == all.end())
      all.push_back(hero);
    else
      *place = hero;
  }
  void leave(int hero) { std::erase(all, hero); }
  std::string text() const { return fmt::format("{}", fmt::join(all, ",")); }   // as the server takes it: "11,12,13"

 private:
  std::vector<int> all;
};

// In which order they defend the city: each at the place that he has been given, from 1 on. Who has none, or finds it taken, gets the first that is
// free.
struct Defender {
  int hero = 0;
  int64_t place = 0;
};
inline LineUp defenceOrder(const std::vector<Defender>& heroes) {
  std::vector<int> places(heroes.size()), others;
  for (const auto& [hero, place] : heroes) {
    const bool isFree = place >= 1 && place <= std::ssize(places) && places[static_cast<size_t>(place - 1)] == 0;
    (isFree ? places[static_cast<size_t>(place - 1)] : others.emplace_back()) = hero;
  }
  auto next = others.begin();
  for (int& place : places)
    if (place == 0 && next != others.end()) place = *next++;
  return LineUp(places);
}

// The order in which heroes went the last time. Who never did comes behind all others.
class LastOrder {
 public:
  void keep(const std::vector<int>& gone) {
    for (size_t place = 0; place < gone.size(); ++place) places[gone[place]] = place + 1;
  }
  void sort(std::vector<int>& heroes) const {
    std::ranges::stable_sort(heroes, {}, [this](int hero) { return places.contains(hero) ? places.at(hero) : SIZE_MAX; });
  }

 private:
  std::map<int, size_t> places;
};
