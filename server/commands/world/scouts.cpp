// Scouts look into a castle of another player, and bring a report home.
#include "game/config/ids.h"
#include "game/config/mail_types.h"
#include "game/core/rows.h"
#include "game/player/hero.h"
#include "game/world/land.h"
#include "server/clock.h"
#include "server/commands/buildings/wall.h"
#include "server/commands/world/lands.h"
#include "server/heroes.h"
#include "server/mail.h"
#include "server/people.h"
#include "server/purse.h"
#include "server/techs.h"

namespace server {
namespace {

constexpr int kScouted = 2;                                // the type of a report: somebody has looked into his city
constexpr int kBest = 3;                                   // ways to scout: the better, the more they learn

// The level is that of the land under the castle. At level 10 the first way costs 20 * 100 + 1000
// = 3000 silver and the second 50 * 100 + 5000 = 10000, while the best costs 100 gold at every
// level. The text must keep the amount behind the bar, since scout() reads it back from there.
std::string priceOf(int way, int64_t level) {
  if (way == kBest) return fmt::format("{}|100", static_cast<int>(GOLD));
  return itemText(SILVER, way == 1 ? 20 * level * level + 1000 : 50 * level * level + 5000);
}

// Works for the record of a person as well as for getPlayerInfo, as long as castle_id is in it,
// from which the position is worked out. The uid must stay among the fields, because knowsOf()
// looks for it in old reports.
Json seenFrom(const Json& who) {                           // as the other party of a scouting
  const Spot home = Spot::of(who["castle_id"]);
  Json seen = Json::map({{"pos_x", home.x}, {"pos_y", home.y}});
  for (const char* field : {"uid", "ustate", "ulevel", "uname", "upower"}) seen.set(field, who[field]);
  return seen;
}

// Stocks, people and soldiers follow from his level alone: at level 10 he has 10 * 10 * 90 = 9000
// coins, 9000 people, and 3000 soldiers of each kind plus 170 times the number of that kind. The
// level of his palace serves as that of his wall.
Json findings(const Json& who) {                           // of a made-up lord
  const int64_t level = who["ulevel"].whole();
  const auto stock = [level](int64_t share) { return level * level * share; };
  Json soldiers = Json::array(), heroes = Json::array();
  for (int troop = SoldierType::FOOT; troop <= SoldierType::RIDER; ++troop)
    soldiers.add(Json::map({{"type", troop}, {"count", level * 300 + troop * 170}}));
  for (Json hero : heroesOf(who)) {
    hero.set("status", 0);
    heroes.add(hero);
  }
  return Json::map(
      {{"people", level * 900},
       {"resInfo", Json::map({{"num_coin", stock(90)}, {"num_wood", stock(80)}, {"num_food", stock(120)}, {"num_metal", stock(30)}})},
       {"building", Json::array({Json::map({{"building_type", static_cast<int>(BuildingType::WALL)}, {"building_level", palaceOf(who)}})})},
       {"soldier", soldiers},
       {"wHeroInfo", Json::array()},
       {"heroInfo", heroes}});
}

// Has to fill the same fields as its namesake above, because sendFindings() completes the result
// of either in the same way.
Json findings(const Player& lord) {                        // of one who is played
  Json soldiers = Json::array(), heroes = Json::array();
  for (int troop = SoldierType::FOOT; troop <= SoldierType::RIDER; ++troop)
    soldiers.add(Json::map({{"type", troop}, {"count", held(lord, soldierItem(troop))}}));
  // Heroes with another duty are left out here; the guards go into the report separately, as
  // wHeroInfo.
  for (const Json& row : lord.world["heroes"])
    if (Hero{row}.duty() == Duty::Army) {
      Json hero = heroRecord(lord, row);
      hero.set("status", row["in_attack"].whole());
      heroes.add(hero);
    }
  const int64_t wall = lord.levelOf(BuildingType::WALL);
  return Json::map({{"people", lord.world["workshop"]["people"]["people"].whole()},
                    {"resInfo", lord.data("getUserResource")},
                    {"building", Json::array({Json::map({{"building_type", static_cast<int>(BuildingType::WALL)}, {"building_level", wall}})})},
                    {"soldier", soldiers},
                    {"wHeroInfo", guardsOf(lord)},
                    {"heroInfo", heroes}});
}

// Without a player behind the uid, the report is drawn from the person's record. The findings do
// not depend on the steps, which travel beside them as isSucceed. Type 1 keeps this report apart
// from those of kScouted, which knowsOf() counts.
void sendFindings(Player& player, const Json& who, int steps) {
  const Player* const played = lord(player, who["uid"].whole());
  Json content = played ? findings(*played) : findings(who);
  content.set("type", 1);
  content.set("isSucceed", steps);
  content.set("userInfo", seenFrom(who));
  content.set("heroWallDefendInfo", Json::array());
  sendMail(player, Json::map({{"mtype", MailType::IVT}, {"title", "侦察报告"}, {"content", content}}));
}

// Once an hour of each: what he has read of this one stands for those that follow.
bool knowsOf(const Player& player, const Json& scout) {
  constexpr int64_t kHour = 3600;
  const Json all = mailsOf(player);
  return std::any_of(all.begin(), all.end(), [&](const Json& mail) {
    // Tested before the content is parsed, so that only recent reports are read as Json. One that
    // is exactly 3600 seconds old no longer counts.
    if (mail["mtype"].whole() != MailType::IVT || mail["ts"].whole() <= player.now() - kHour) return false;
    const Json content = Json::parse(mail["content"].text());
    return content["type"].whole() == kScouted && content["userInfo"]["uid"] == scout["uid"];
  });
}

void tellScouted(Player& player, const Json& who, int steps) {
  if (knowsOf(player, who)) return;
  sendMail(player, Json::map({{"mtype", MailType::IVT},
                              {"title", "侦察报告"},
                              {"content", Json::map({{"type", kScouted}, {"isSucceed", steps}, {"userInfo", seenFrom(who)}})}}));
}

// Better scouts count as levels of the technology, against which stand those of who is scouted. Each second level shows a step more.
int stepsSeen(const Player& player, const Player* played, int way) {
  constexpr int64_t kScouting = 900, kMore[] = {0, 2, 4}, kSteps = 3;
  // The way must be 1 to 3 here, as it picks from kMore. With technology 3 against 2, the second
  // way gives 3 + 2 - 2 = 3, and (3 + 1) / 2 = 2 steps. A scouted lord who is far ahead brings the
  // sum below zero, which the clamp turns into 0 steps.
  const int64_t known = techValue(player, kScouting) + kMore[way - 1] - (played ? techValue(*played, kScouting) : 0);
  return static_cast<int>(std::clamp<int64_t>((known + 1) / 2, 0, kSteps));
}

// Of the samples: before his first day.
const Later before{"scoutedBefore",
                   [](Player& player, const Json& about) { sendFindings(player, person(player, about["uid"].whole()), about["way"].as<int>()); }};

Json scout(Player& player, Spot spot, int way) {
  const Land castle{Realm{player}.at(spot)};
  const Json who = person(player, castle.row["uid"].whole());
  if (castle.type() != LandType::CASTLE || !who) return refuse("目标已消失");
  // Comes before the price and the steps, which both rely on a way within the range.
  way = std::clamp(way, 1, kBest);
  const std::string price = priceOf(way, castle.row["land_lv"].whole());
  // Paid only after the target is known to exist, so a refusal above costs nothing. From here on
  // the report is sent even if it shows 0 steps.
  if (!pay(player, price)) return tooPoor(player, price);
  Player* const played = lord(player, who["uid"].whole());
  const int steps = stepsSeen(player, played, way);
  sendFindings(player, who, steps);
  // The roles change here: the mail goes to the scouted player, and the one who scouts is the
  // person it tells of.
  if (played) tellScouted(*played, player.data("getPlayerInfo"), steps);
  return ok(numbers(price, '|')[1]);
}

const Command replies[] = {
    {"getTargetInfo",
     [](Player& player, const Json& arguments) {
       return scout(player, {arguments.el(1).as<int>(), arguments.el(2).as<int>()}, arguments.el(3).as<int>());
     }},
};

}  // namespace
}  // namespace server
