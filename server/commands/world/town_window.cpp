// Towns of the map as their window shows them: what they bring, their lords and soldiers, and the capitals that states develop.
#include "server/commands/world/town_window.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/world/terrain.h"
#include "server/changes.h"
#include "server/commands/wars/inner_castles.h"
#include "server/commands/wars/levies.h"
#include "server/commands/wars/sides.h"
#include "server/commands/world/lands.h"
#include "server/commands/world/towns.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int64_t kHour = 3600;

// Other land than towns is refused, as the record and the output are worked out for towns only.
Json castle(Player& player, const Json& castleId) {
  const Land town = landAt(player, castleId);
  if (town.kind().group != LandKind::Group::Town) return refuse("目标已消失");
  Json record = townRecord(player, town);
  addOutput(player, town, record);
  return ok(record);
}

Json repair(Player& player, const Json& castleId) {
  const Land town = landAt(player, castleId);
  const std::string price = ConfigData::find("city_repair", town.type(), townLevel(town))["repair"].text();
  // Checked before paying, so nobody pays for whole walls. Losses count in full hours, so a town
  // repaired less than an hour ago is still whole.
  if (townSoldiersNow(player, town) >= townSoldiers(town)) return refuse("城池完好，无需修复");
  if (!pay(player, price)) return refuse("资源不足");
  // Only the time is kept: townSoldiersNow() counts the loss from it, so setting it to now brings
  // all soldiers back.
  keepTown(player, town.spot(), Json::map({{"repaired", player.now()}}));
  return ok();
}

Json leave(Player& player, const Json& castleId) {
  const Land town = landAt(player, castleId);
  if (town.row["cqr_uid"] != player.uid) return refuse("您不是这座城池的城主");
  // The number of the state takes the place of the lord's uid. hasLord() reads such low numbers as
  // no lord, so the town stays with the state.
  keepTown(player, town.spot(), Json::map({{"cqr_uid", town.state()}, {"lord", ""}}));
  player.everybody->push(kLandsChanged);
  return ok();
}

// ---- Capitals of states

constexpr const char* kPrice = "1|50000,2|20000";
// At level 1 that is 2 * 8000 = 16000, at level 2 already 24000.
int64_t peopleFor(int64_t level) { return (level + 1) * 8000; }

// A capital that nobody has developed yet has no people of its own on record and shows six tenths
// of what it needs, 9600 at level 1. The name falls back to that of the first guard, and the
// picture to 1.
Json capital(const Player& player, const Land& town) {
  const int64_t level = townLevel(town);
  return Json::map({{"castle_id", town.castleId()},
                    {"castle_name", town.row["castle_name"]},
                    {"land_lv", level},
                    {"state", town.state()},
                    {"people", town.row["people"] ? town.row["people"] : Json(peopleFor(level) * 6 / 10)},
                    {"need_people", peopleFor(level)},
                    {"ts", town.row["developed"].whole()},
                    {"need_item", kPrice},
                    {"h_name", town.row["h_name"] ? town.row["h_name"] : player.world["guards"].el(1)["name"]},
                    {"h_photo", town.row["h_photo"] ? town.row["h_photo"] : Json(1)}});
}

Json capitalWithGuards(Player& player, const Json& castleId) {
  constexpr int64_t kPatrol = 4 * kHour;                   // one of them is always away
  const Land town = landAt(player, castleId);
  if (town.type() != LandType::STATE_CAPITAL) return refuse("目标已消失");
  Json guards = Json::array();
  int64_t level = townLevel(town);
  for (const Json& hero : player.world["guards"]) {
    // The size of the new list is the index of this hero, as one is added in each round. At 30000
    // seconds the patrol is 30000 / 14400 = 2, so with five guards the third is away, until 3 *
    // 14400 = 43200.
    const bool isAway = player.now() / kPatrol % player.world["guards"].size() == guards.size();
    guards.add(Json::map(
        {{"h_id", hero["h_id"]}, {"lv", std::max<int64_t>(1, level--)}, {"fight_ts", isAway ? (player.now() / kPatrol + 1) * kPatrol : 0}}));
  }
  return ok(capital(player, town), guards);
}

// Either ends the pause for gold or pays for one more step of growth, which then starts a new
// pause. Hurrying brings no people; it only clears the time, so that the next step can follow.
Json develop(Player& player, const Json& castleId, int64_t how) {
  constexpr int64_t kHurry = 2, kPause = 1800, kGrowth = 2400;
  Land town = landAt(player, castleId);
  if (town.type() != LandType::STATE_CAPITAL || !isHis(player, town)) return refuse("只能开发本国国都");
  const int64_t left = std::max<int64_t>(0, town.row["developed"].whole() - player.now());
  Json fields = Json::map({{"developed", 0}});
  if (how == kHurry) {
    // One gold for each 12 seconds, rounded up: the full 1800 cost 150, and a single second costs
    // 1.
    if (!payGold(player, (left + 11) / 12)) return refuse("元宝不足");
  } else {
    if (left > 0) return refuse("开发冷却中");
    if (!pay(player, kPrice)) return tooPoor(player, kPrice);
    const int64_t level = townLevel(town), people = capital(player, town)["people"].whole() + kGrowth;
    // What is left over goes into the next level: 14000 + 2400 = 16400 at level 1 reaches the
    // 16000, which gives level 2 with 400 people. The growth is smaller than the need of any
    // level, so one step raises it by one level at most.
    const bool isFull = people >= peopleFor(level);
    fields = Json::map(
        {{"developed", player.now() + kPause}, {"people", isFull ? people - peopleFor(level) : people}, {"land_lv", isFull ? level + 1 : level}});
  }
  keepTown(player, town.spot(), fields);
  // Read again, because the town above still holds the values from before the change.
  return ok(capital(player, landAt(player, castleId)));
}

const Command replies[] = {
    {"getCastleInfo", [](Player& player, const Json& arguments) { return castle(player, arguments.el(1)); }},
    {"repairCity", [](Player& player, const Json& arguments) { return repair(player, arguments.el(1)); }},
    {"giveupCity", [](Player& player, const Json& arguments) { return leave(player, arguments.el(1)); }},
    {"getCenterCapitalInfoByPos", [](Player& player, const Json& arguments) { return capitalWithGuards(player, arguments.el(1)); }},
    {"doCenterCaptialBuild", [](Player& player, const Json& arguments) { return develop(player, arguments.el(1), arguments.el(2).whole()); }},
};

}  // namespace

Json townRecord(Player& player, const Land& town) {
  const Json own = player.data("getPlayerInfo"), holder = town.row["cqr_uid"], candidates = town.row["candidates"];
  // Added to the present and to the full number alike, so that the gap between the two still shows
  // only what raids have cost.
  const int64_t lords = isHis(player, town) ? 0 : soldiersAgainst(player, town);            // who would come as well, so that he knows beforehand
  // The fields below are set on top of this record and replace those of the same name.
  Json record = town.type() == LandType::NEW_FAMOUS ? innerCastleRecord(player, town) : Json::map();
  // Gives 0 where no term is kept, and then the end comes from the usual term of that spot.
  const int64_t term = termOf(keptTowns(player)[town.castleId().text()]);
  // The first pair spells out its type, since the braces of the others do not tell the compiler
  // one.
  for (const auto& [field, value] : {std::pair<const char*, Json>{"castle_id", town.castleId()},
                                     {"land_type", town.type()},
                                     {"land_lv", town.row["land_lv"]},
                                     {"castle_lv", town.row["new_inner_castle_lv"]["castle_lv"]},
                                     {"uid", holder},
                                     {"cqr_uid", holder},
                                     {"uname", holder == own["uid"] ? own["uname"] : town.row["lord"].text()},
                                     {"people", townLevel(town) * 5200},
                                     {"drop", yieldOf(town)},
                                     {"rebuild", hasLord(town) || !takesLord(town) ? 1 : 0},
                                     {"nowleft", townSoldiersNow(player, town) + lords},
                                     {"allleft", townSoldiers(town) + lords},
                                     {"term_ts", term > 0 ? term : usualTerm(town.spot(), player.now()).end},
                                     {"unlock_ts", town.row["protect_ts"]},
                                     {"rebuildItem", ConfigData::find("city_repair", town.type(), townLevel(town))["rebuild"]},
                                     {"has_election", town.row["election_ts"].whole() > player.now() ? 1 : 0},
                                     {"election_ts", town.row["election_ts"].whole()},
                                     {"isAtker", rows::has(town.row["fought"], player.uid) ? 1 : 0},
                                     {"is_apply", rows::find(candidates, "uid", player.uid) ? 1 : 0},
                                     {"applicatans", candidates ? candidates : Json::array()}})
    record.set(field, value);
  return record;
}

}  // namespace server
