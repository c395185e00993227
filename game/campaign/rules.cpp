#include "game/campaign/rules.h"

#include "game/config/config_data.h"
#include "game/core/rows.h"

int openChapters(int next) {
  for (const int mission : {next, next - 1})
    if (const Mission found{ConfigData::find("mission", mission)}) return found.chapter();
  const Json all = ConfigData::rows("mission_chapter");
  return next > 1 ? all.el(all.size())["chid"].as<int>() : 0;
}

int chapterToShow(int next) {
  const bool isWon = next > 1 && next % kMissionsOfAChapter == 1;
  return std::max(1, isWon ? openChapters(next - 1) : openChapters(next));
}

int advantage(int ownTroop, int otherTroop) {              // foot beats archers, archers beat riders, riders beat foot
  constexpr int kTroops = 3;
  const int ahead = (std::clamp(otherTroop, 1, kTroops) - std::clamp(ownTroop, 1, kTroops) + kTroops) % kTroops;
  return ahead == 2 ? -1 : ahead;
}

namespace {

constexpr const char* kOffered[] = {"first_hero", "second_hero"};      // "2000044|0": a hero, and whether he has joined; without one 0
struct Offered {
  int hero = 0;
  bool joined = false;
};
Offered read(const Json& text) {
  const std::vector<int64_t> pair = numbers(text.text(), '|');
  return pair.size() < 2 ? Offered{} : Offered{asInt(pair[0]), pair[1] == 1};
}

}  // namespace

std::vector<int> HeroOffer::waiting() const {
  std::vector<int> all;
  for (const char* const place : kOffered)
    if (const auto [hero, joined] = read(row[place]); hero > 0 && !joined) all.push_back(hero);
  std::ranges::sort(all);
  return all;
}
bool HeroOffer::isNew() const {
  return std::ranges::none_of(kOffered, [this](const char* place) { return read(row[place]).joined; });
}
void HeroOffer::join(int hero) {
  for (const char* const place : kOffered)
    if (read(row[place]).hero == hero) row.set(place, fmt::format("{}|1", hero));
}

bool Armoury::isShut() const {
  const int64_t opened = row["open_count"].whole();
  return opened <= 0 || (opened < row["max_open"].whole() && left() <= 0);
}
Item Armoury::blueprint() const {
  const Items all = getRewardTable(row["m_get"]);
  if (all.empty()) return {};
  return all[static_cast<size_t>(std::max<int64_t>(0, row["atk_count"].whole())) % all.size()];
}
