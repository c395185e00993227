// Heroes who help to defend the castles and towns of their state, there and here.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/heroes/hero_types.h"
#include "game/world/land.h"
#include "server/commands/march/raids.h"
#include "server/commands/march/reports.h"
#include "server/commands/world/lands.h"
#include "server/heroes.h"
#include "server/marches.h"
#include "server/people.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int64_t kWatch = 8 * 3600;                       // then they come home

bool takesHelp(const Player& player, const Land& land) { return land.kind().isCity() && land.state() == player.profile().state(); }

void arrive(Player& player, const Army& army) {
  if (takesHelp(player, landAt(player, army.aim()))) return stay(player, army, kWatch);
  tellGone(player, army.aim());                            // the castle has moved, or the town was lost
  turnHome(player, army);
}
const Errand help{"help",
                  {.duty = HERO_STATU::IN_DEF, .out = "go_help_defend", .there = "in_help_defend", .home = "go_help_defend", .arrives = arrive}};

Json send(Player& player, const Json& castleId, const std::string& heroes) {
  const Land land = landAt(player, castleId);
  if (!takesHelp(player, land) || land.castleId().whole() == player.home().castleId()) return refuse("只能驻防本国城池");
  if (const Json refusal = whyNot(player, heroes)) return refusal;
  const int64_t seconds = marchSeconds(player, castleId, land.type());
  const std::string food = marchFood(player, heroes, secondsFed(player, castleId, land.type()));
  if (!pay(player, food)) return tooPoor(player, food);
  setOut(player, "help", Json::map({{"heroes", heroes}, {"aim", land.castleId()}}), seconds);
  return ok(0, numbers(food, '|')[1]);
}

// Each of an ally's heroes can be sent home by himself.
int64_t guestNumber(const Player& lord, int64_t hero) {
  constexpr int64_t kHeroes = 100'000'000;
  return lord.uid * kHeroes + hero;
}

void addHeroes(Json& all, const Player& lord, const Army& army) {
  const Json own = lord.data("getPlayerInfo");
  for (const int64_t hero : army.heroes())
    all.add(Json::map({{"id", guestNumber(lord, hero)},
                       {"uid", own["uid"]},
                       {"uname", own["uname"]},
                       {"ulevel", own["ulevel"]},
                       {"hid", hero},
                       {"h_blood", heroRecord(lord, heroRow(lord, hero))["h_blood"]}}));
}

// In his own castle the heroes of friends, elsewhere his own.
Json defenders(Player& player, const Json& castleId) {
  constexpr int64_t kPlaces = 5;
  if (castleId.whole() == player.home().castleId()) {
    Json guests = Json::array();
    for (Json guest : player.world["guests"]) {
      guest.set("ulevel", person(player, guest["uid"].whole())["ulevel"]);
      guests.add(guest);
    }
    for (const Help& ally : helpFor(player)) addHeroes(guests, *ally.lord, ally.army);
    return ok(guests, ConfigData::find("lv_wall", player.levelOf(BuildingType::WALL))["help_hero_count"]);
  }
  Json all = Json::array();
  for (const Army& army : armies(player))
    if (army.staysAt("help", castleId)) addHeroes(all, player, army);
  return ok(all, kPlaces);
}

Json sendAway(Player& player, int64_t id) {
  for (const Help& ally : helpFor(player))
    for (const int64_t hero : ally.army.heroes())
      if (guestNumber(*ally.lord, hero) == id) {
        turnHome(*ally.lord, alone(*ally.lord, ally.army, hero));
        return ok();
      }
  if (!rows::find(player.world["guests"], "id", id)) return refuse("武将已离开");
  player.change("guests", [&](Json& all) { rows::remove(all, "id", id); });
  return ok();
}

const Command replies[] = {
    {"heroHelpDefend", [](Player& player, const Json& arguments) { return send(player, arguments.el(1), arguments.el(2).text()); }},
    {"getCastleHelpDefendHeroInfo", [](Player& player, const Json& arguments) { return defenders(player, arguments.el(1)); }},
    {"fireHelpHero", [](Player& player, const Json& arguments) { return sendAway(player, arguments.el(1).whole()); }},
};

}  // namespace
}  // namespace server
