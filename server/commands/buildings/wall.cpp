// The guards of the wall: who serves at which seat, how strong they are, and what they cost.
#include "server/commands/buildings/wall.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "server/changes.h"
#include "server/clock.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int64_t kTraining = 60, kPause = 1800, kSecondsForGold = 120;

int64_t levelOf(const Player& player) { return player.levelOf(BuildingType::WALL); }
int64_t placesOf(const Player& player) { return ConfigData::find("lv_wall", levelOf(player))["hero_count"].whole(); }

// He can become as good as the wall allows; guards of the same wall differ a little.
int64_t bestAt(const Player& player, int64_t seat) {
  constexpr int64_t kFirst = 1'001'000, kTroops = 3;
  return kFirst + std::max<int64_t>(1, levelOf(player) - seat % kTroops);
}

std::string cureOf(const Player& player) {                 // the same for all: silver for each soldier of the strongest
  constexpr int64_t kForOne = 3;
  return fmt::format("1|{}", kForOne * ConfigData::row("monst", bestAt(player, 0))["h_blood_max"].whole());
}

Json record(const Player& player, const Json& guard) {
  const int64_t id = guard["h_id"].whole();
  const Json known = ConfigData::row("monst", id);
  const int64_t most = known["h_blood_max"].whole();
  return Json::map({{"seat", guard["seat"]},
                    {"h_id", id},
                    {"h_lv", known["h_lv"]},
                    {"h_qua", known["h_qua"]},
                    {"blood", most * (100 - guard["wounded"].whole()) / 100},
                    {"h_blood_max", most},
                    {"is_up", id < bestAt(player, guard["seat"].whole()) ? 1 : 0}});
}

// The wall is broken while the city burns.
Json state(const Player& player) {
  Json guards = Json::array();
  const Json wall = player.world["wall"];
  for (const Json& guard : wall["guards"]) guards.add(record(player, guard));
  const Json about =
      Json::map({{"ts", wall["ts"].whole()}, {"hero_count", placesOf(player)}, {"hero_cure", cureOf(player)}, {"hero_cost", kTraining}});
  return ok(guards, about, burns(player, player.home()) ? 1 : 0);
}

void changeGuard(Player& player, int64_t seat, const Player::Change& how) { player.change("wall/guards", "seat", seat, how); }
void waitUntil(Player& player, int64_t time) { player.set("wall", "ts", time); }

// Where he has ordered it, free seats are taken by themselves, so many times.
constexpr const char* kOrder = "getAutoDefenseingInfo";
constexpr Event kServed = EventName::AUTO_DEFENSE;
bool isOrdered(const Player& player) { return player.data(kOrder)["open"].flag() && player.data(kOrder)["auto_num"].whole() > 0; }
void countOrder(Player& player) {
  player.set(kOrder, "auto_num", player.data(kOrder)["auto_num"].whole() - 1);
  player.push(kServed, 1);
}

void awaitGuard(Player&);

Json recruit(Player& player) {
  const Json wall = player.world["wall"];
  if (wall["ts"].whole() > player.now()) return refuse("招募冷却中");
  int64_t seat = 1;
  while (rows::find(wall["guards"], "seat", seat)) ++seat;
  if (seat > placesOf(player)) return refuse("城防军已满");
  changeGuard(player, seat, [&](Json& guard) { guard.set("h_id", bestAt(player, seat)); });
  waitUntil(player, player.now() + kPause);
  return state(player);
}

const Later guardComes{"guardComes", [](Player& player, const Json&) {
                         if (isOrdered(player) && recruit(player).el(1).whole() == 1) {
                           countOrder(player);
                           player.push(kWallChanged, 1);
                         }
                         awaitGuard(player);
                       }};
void awaitGuard(Player& player) {
  const Json wall = player.world["wall"];
  if (isOrdered(player) && wall["guards"].size() < placesOf(player)) guardComes.at(player, std::max(player.now() + 1, wall["ts"].whole()));
}

Json endPause(Player& player) {
  const int64_t left = player.world["wall"]["ts"].whole() - player.now();
  if (left <= 0) return refuse("没有冷却时间");
  const int64_t price = (left + kSecondsForGold - 1) / kSecondsForGold;
  if (!payGold(player, price)) return refuse("元宝不足");
  waitUntil(player, 0);
  return ok(price);
}

Json cure(Player& player, int64_t seat) {
  if (rows::find(player.world["wall"]["guards"], "seat", seat)["wounded"].whole() == 0) return refuse("兵力已满");
  if (!pay(player, cureOf(player))) return refuse("银币不足");
  changeGuard(player, seat, [](Json& guard) { guard.remove("wounded"); });
  return state(player);
}

Json train(Player& player, int64_t seat) {
  const Json guard = rows::find(player.world["wall"]["guards"], "seat", seat);
  if (!guard || guard["wounded"].whole() > 0 || guard["h_id"].whole() >= bestAt(player, seat)) return refuse("无法训练");
  if (!payGold(player, kTraining)) return refuse("元宝不足");
  changeGuard(player, seat, [&](Json& now) { now.set("h_id", bestAt(player, seat)); });
  return state(player);
}

// Where he has ordered it, all are at full strength again after a fight, so many times.
void refill(Player& player) {
  const Json guards = player.world["wall"]["guards"];
  const bool isNeeded = std::any_of(guards.begin(), guards.end(), [](const Json& guard) { return guard["wounded"].whole() > 0; });
  if (!isNeeded || !isOrdered(player)) return;
  for (const Json& guard : guards) changeGuard(player, guard["seat"].whole(), [](Json& now) { now.remove("wounded"); });
  countOrder(player);
}

Json order(Player& player, std::optional<int> on = {}) {
  if (on) player.set(kOrder, "open", *on);
  awaitGuard(player);
  return player.world[kOrder];
}

const Command replies[] = {{"getWallbuildingInfo",
                            [](Player& player, const Json&) {
                              awaitGuard(player);
                              return state(player);
                            }},
                           {kOrder, [](Player& player, const Json&) { return order(player); }},
                           {"enableAutoEmployWallHero", [](Player& player, const Json&) { return order(player, 1); }},
                           {"disableAutoEmployWallHero", [](Player& player, const Json&) { return order(player, 0); }},
                           {"employWallHero", [](Player& player, const Json&) { return recruit(player); }},
                           {"clearWallCD", [](Player& player, const Json&) { return endPause(player); }},
                           {"cureWallHeros", [](Player& player, const Json& arguments) { return cure(player, arguments.el(1).whole()); }},
                           {"trainingWallHero", [](Player& player, const Json& arguments) { return train(player, arguments.el(1).whole()); }}};

}  // namespace

Json guardsOf(const Player& player) {
  Json all = Json::array();
  for (const Json& guard : player.world["wall"]["guards"]) {
    Json hero = ConfigData::row("monst", guard["h_id"].whole());
    hero.set("h_blood", record(player, guard)["blood"]);
    all.add(hero);
  }
  return all;
}

void woundGuards(Player& player, const Json& fought) {
  std::vector<Json> all(fought.begin(), fought.end());
  const Json guards = player.world["wall"]["guards"];
  for (const Json& guard : guards) {                        // some are alike
    const auto entry = std::ranges::find_if(all, [&](const Json& each) { return each["h_id"].whole() == guard["h_id"].whole(); });
    if (entry == all.end()) continue;
    const int64_t left = 100 * (*entry)["h_blood"].whole() / std::max<int64_t>(1, (*entry)["h_blood_max"].whole());
    const int64_t lost = std::max(guard["wounded"].whole(), 100 - std::clamp<int64_t>(left, 0, 100));
    changeGuard(player, guard["seat"].whole(), [&](Json& now) { now.set("wounded", lost); });
    all.erase(entry);
  }
  refill(player);
  player.push(kWallChanged, 1);
}

}  // namespace server
