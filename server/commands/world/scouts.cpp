// Scouts look into a castle of another player, and bring a report home.
#include "game/config/ids.h"
#include "game/config/mail_types.h"
#include "game/core/rows.h"
#include "game/world/land.h"
#include "server/clock.h"
#include "server/commands/heroes/heroes.h"
#include "server/commands/world/lands.h"
#include "server/mail.h"
#include "server/people.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int kBest = 3;                                   // ways to scout: the better, the more they learn

std::string priceOf(int way, int64_t level) {
  if (way == kBest) return fmt::format("{}|100", static_cast<int>(GOLD));
  return fmt::format("{}|{}", static_cast<int>(SILVER), way == 1 ? 20 * level * level + 1000 : 50 * level * level + 5000);
}

Json findings(const Json& who, int way) {
  const int64_t level = who["ulevel"].whole();
  const auto stock = [level](int64_t share) { return level * level * share; };
  Json soldiers = Json::array(), heroes = Json::array();
  for (int troop = SoldierType::FOOT; troop <= SoldierType::RIDER; ++troop)
    soldiers.add(Json::map({{"type", troop}, {"count", level * 300 + troop * 170}}));
  for (Json hero : heroesOf(who)) {
    hero.set("status", 0);
    heroes.add(hero);
  }
  const Spot home = Spot::of(who["castle_id"]);
  return Json::map(
      {{"type", 1},
       {"isSucceed", way},
       {"userInfo", Json::map({{"ustate", who["ustate"]},
                               {"ulevel", level},
                               {"uname", who["uname"]},
                               {"pos_x", home.x},
                               {"pos_y", home.y},
                               {"upower", who["upower"]}})},
       {"people", level * 900},
       {"resInfo", Json::map({{"num_coin", stock(90)}, {"num_wood", stock(80)}, {"num_food", stock(120)}, {"num_metal", stock(30)}})},
       {"building", Json::array({Json::map({{"building_type", static_cast<int>(BuildingType::WALL)}, {"building_level", level * 3 / 10}})})},
       {"soldier", soldiers},
       {"wHeroInfo", Json::array()},
       {"heroWallDefendInfo", Json::array()},
       {"heroInfo", heroes}});
}

void sendFindings(Player& player, const Json& who, int way) {
  sendMail(player, Json::map({{"mtype", MailType::IVT}, {"title", "侦察报告"}, {"content", findings(who, way)}}));
}

// Of the samples: before his first day.
const Later before{"scoutedBefore",
                   [](Player& player, const Json& about) { sendFindings(player, person(player, about["uid"].whole()), about["way"].as<int>()); }};

Json scout(Player& player, Spot spot, int way) {
  const Land castle{Realm{player}.at(spot)};
  const Json who = person(player, castle.row["uid"].whole());
  if (castle.type() != LandType::CASTLE || !who) return refuse("目标已消失");
  const std::string price = priceOf(std::clamp(way, 1, kBest), castle.row["land_lv"].whole());
  if (!pay(player, price)) return tooPoor(price);
  sendFindings(player, who, way);
  return ok(numbers(price, '|')[1]);
}

const Command replies[] = {
    {"getTargetInfo",
     [](Player& player, const Json& given) { return scout(player, {given.el(1).as<int>(), given.el(2).as<int>()}, given.el(3).as<int>()); }},
};

}  // namespace
}  // namespace server
