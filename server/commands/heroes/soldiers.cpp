#include "server/commands/heroes/soldiers.h"

#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/heroes.h"
#include "server/marches.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int64_t kRefill = 20, kGuardFood = 3000;         // for all soldiers that a hero on the wall has lost: gold, or food and time

bool lacksSoldiers(const Json& hero) { return hero["h_blood"].whole() < hero["h_blood_max"].whole(); }

void fillGuard(Player& player, int64_t id) {
  player.change("heroes", "h_id", id, [](Json& hero) {
    for (const char* lost : {"wounded", "h_blood"}) hero.remove(lost);
  });
}

Json refill(Player& player, int64_t id) {
  const Json hero = heroRow(player, id);
  if (Hero{hero}.duty() != Duty::Wall || !lacksSoldiers(heroRecord(player, hero))) return refuse("兵力已满");
  if (!payGold(player, kRefill)) return refuse("元宝不足");
  fillGuard(player, id);
  return ok(0, kRefill);
}

Json guards(const Player& player) {                        // in the order in which they get new soldiers
  Json all = heroesOn(player, Duty::Wall);
  rows::sort(all, {{"in_defend", Up}, {"h_qua", Down}, {"h_lv", Down}, {"h_id", Up}});
  return all;
}

Json guardInfo(Player& player, const Json&) {
  const int64_t next = fillGuards(player);
  Json all = Json::array();
  for (const Json& guard : guards(player))
    all.add(Json::map({{"h_id", guard["h_id"]}, {"blood", guard["h_blood"]}, {"need_gold", kRefill}, {"blood_food_cost", kGuardFood}}));
  return ok(Json::map({{"ts", next}}), all);
}

// From the city, as many as it has of his kind.
bool fillUp(Player& player, const Json& hero) {
  const Json known = heroRecord(player, hero);
  const int64_t item = soldierItem(known["h_military"].whole()), now = known["h_blood"].whole(), most = known["h_blood_max"].whole();
  const int64_t count = std::min(most - now, held(player, item));
  if (count <= 0 || hero["in_attack"].flag() || !pay(player, itemText(item, count))) return false;
  player.change("heroes", "h_id", hero["h_id"].whole(), [&](Json& row) {
    row.remove("wounded");
    if (count == most - now)
      row.remove("h_blood");
    else
      row.set("h_blood", now + count);
  });
  return true;
}

Json fillUp(Player& player, const std::vector<int64_t>& ids) {        // 1 where nobody has got any
  int64_t filled = 0;
  if (std::ssize(ids) > player.world["heroes"].size()) return ok(1);
  for (const int64_t id : ids) {
    const Json hero = heroRow(player, id);
    filled += hero && fillUp(player, hero);
  }
  if (!filled) return ok(1);
  return ok(heroesOn(player, Duty::Army), player.data("getAllSoldiers"));
}

Json fillAll(Player& player, bool on) {
  player.set("getUserFuncInfo", "giveSoldiers", on ? 1 : 0);
  for (const Json& hero : Json(player.world["heroes"]))
    if (on && Hero{hero}.duty() == Duty::Army) fillUp(player, hero);
  return ok();
}

const Command replies[] = {
    {"addHeroWallDefendSoldierByGold", [](Player& player, const Json& arguments) { return refill(player, arguments.el(1).whole()); }},
    {"addHeroSoldier",
     [](Player& player, const Json& arguments) {
       const Json hero = heroRow(player, arguments.el(1).whole());
       if (hero && !lacksSoldiers(heroRecord(player, hero))) return refuse("武将兵力已满");
       return hero && fillUp(player, hero) ? ok() : refuse("无法补兵");
     }},
    {"addHerosSoldier", [](Player& player, const Json& arguments) { return fillUp(player, numbers(arguments.el(1).text())); }},
    {"openAutoGiveSoldier", [](Player& player, const Json& arguments) { return fillAll(player, arguments.el(1).flag()); }},
    {"getHeroWallDefendInfo", guardInfo},
    {"updateHeroWallDefendInfo", guardInfo},
};

void fillWhoComesHome(Player& player, const std::vector<int64_t>& ids) {
  if (player.data("getUserFuncInfo")["giveSoldiers"].flag()) fillUp(player, ids);
}

const Homecoming waits{fillWhoComesHome};

}  // namespace

void fillWhoIsHome(Player& player) {
  fillWhoComesHome(player, idsOn(player, Duty::Army));     // who is away gets none
}

int64_t fillGuards(Player& player) {
  constexpr int64_t kPause = 600;
  const int64_t now = player.now(), last = player.world["guardFill"].whole();
  int64_t next = last ? last : now + kPause, due = 0;
  for (const Json& guard : guards(player)) {
    if (!lacksSoldiers(guard)) continue;
    due = next;
    if (due > now) break;
    due = now + kPause;                                    // when there is no food, he waits on
    if (!pay(player, itemText(FOOD, kGuardFood))) break;
    fillGuard(player, guard["h_id"].whole());
    tellStores(player);
    next += kPause;
    due = 0;
  }
  player.world.set("guardFill", due);
  return due;
}

}  // namespace server
