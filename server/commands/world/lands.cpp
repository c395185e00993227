#include "server/commands/world/lands.h"

#include <cmath>
#include <numbers>

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/world/land.h"
#include "game/world/terrain.h"
#include "server/activities.h"
#include "server/changes.h"
#include "server/commands/cabinet/counsellor.h"
#include "server/commands/draws/treasures.h"
#include "server/commands/unrest/unrest.h"
#include "server/commands/wars/built_cities.h"
#include "server/commands/wars/capital_war.h"
#include "server/commands/world/towns.h"
#include "server/people.h"
#include "server/today.h"

namespace server {
namespace {

bool chance(Spot spot, int seed, float share) { return lotOf(spot, seed) < share; }

int pick(Spot spot, int seed, int from, int to) { return from + static_cast<int>(lotOf(spot, seed) * static_cast<float>(to - from + 1)); }

Json record(Spot spot, int type, int64_t level) {
  return Json::map({{"pos_x", spot.x},
                    {"pos_y", spot.y},
                    {"castle_id", spot.castleId()},
                    {"land_type", type},
                    {"land_lv", level},
                    {"state", 0},
                    {"cqr_uid", 0},
                    {"castle_name", ""},
                    {"atk_state", ""},
                    {"is_under_atk", 0},
                    {"protect_ts", 0}});
}

int stateAround(Spot spot) {                               // each has a third of the world; some towns serve nobody
  constexpr int kFree = 0;
  constexpr float kFreeTowns = 0.15f;
  if (chance(spot, 1, kFreeTowns)) return kFree;
  const double turn = std::atan2(spot.y - 250, spot.x - 250) / (2 * std::numbers::pi) + 1;
  return static_cast<int>((turn - 1.0 / 12) * 3) % 3 + 1;
}

constexpr Spot kSeats[] = {{250, 290}, {210, 230}, {290, 230}};            // of the three states

Json town(const Json& row) {
  constexpr int kFamous = 21, kCapital = 25;
  const Spot site = siteOf(row);
  const int64_t level = row["castle_level"].whole();
  Json land = record(site, LandType::TOWN, level);
  int state = stateAround(site);
  if (level == kFamous) {
    land.set("land_type", LandType::FAMOUS);
    land.set("land_lv", pick(site, 2, 3, 8));
  }
  if (level == kCapital) {
    land.set("land_type", LandType::CAPITAL);
    land.set("land_lv", 5);
    state = 1;
  }
  if (const auto seat = std::ranges::find(kSeats, site); seat != std::end(kSeats)) {
    land.set("land_type", LandType::STATE_CAPITAL);
    state = static_cast<int>(seat - kSeats) + 1;
  }
  land.set("state", state);
  land.set("cqr_uid", state);
  return land;
}

struct Beginning {                                         // how the world was when it began
  Beginning() {
    for (const Json& row : ConfigData::rows("npc_castle")) towns.push_back({town(row)});
  }
  std::vector<Land> towns{};
};
AppState<Beginning> beginning;

void appointLord(Json& land, const Json& people, int64_t now) {        // somebody of its state may have applied for it
  constexpr float kWithLord = 0.8f;
  const Spot site = Land{land}.spot();
  if (land["land_type"].whole() != LandType::TOWN || land["state"].whole() == 0 || usualTerm(site, now).isFree || !chance(site, 14, kWithLord))
    return;
  const Json who = people.el(pick(site, 15, 1, static_cast<int>(people.size())));
  if (who["ustate"].whole() != land["state"].whole()) return;
  land.set("cqr_uid", who["uid"]);
  land.set("lord", who["uname"]);
}

// What has become of it. A town is called after its lord; famous cities have a name of their own, which may be changed.
void changeTown(Json& land, const Json& kept, int64_t now) {
  const bool isNamed = static_cast<bool>(kept["castle_name2"]), isTown = land["land_type"].whole() == LandType::TOWN;
  if (!isNamed && kept["castle_name"]) land.set("lord", kept["castle_name"]);  // as older games have kept him
  changeFields(land, kept);
  if (const int64_t end = termOf(kept); end > 0 && end <= now && hasLord({land})) {
    land.set("cqr_uid", land["state"]);
    land.set("lord", "");
  }
  if (isTown || !isNamed) land.set("castle_name", isTown ? land["lord"].text() : "");
}

bool isSeasons(const Player& player, Spot site) {          // the centre has cities of another kind then, the same for all who play it
  return isInSeason(player) && site.isCentral();
}

Json imperial(const Player& player, Json land) {           // the same city in an imperial season
  const bool isCapital = land["land_type"].whole() == LandType::CAPITAL;
  const Json castle = innerCastle(player, Land{land}.spot());
  land.set("land_type", isCapital ? LandType::NEW_CAPITAL : LandType::NEW_FAMOUS);
  land.set("new_inner_castle_lv", Json::map({{"castle_lv", castle["castle_lv"]}, {"capital_lv", castle["capital_lv"]}}));
  return land;
}

std::vector<OnCastles::Add>& signs() {
  static std::vector<OnCastles::Add> all;                  // they enter themselves before main() starts
  return all;
}

Json castle(const Json& person, int64_t level, int64_t skin) {
  const Spot home = Spot::of(person["castle_id"]);
  Json land = record(home, LandType::CASTLE, level);
  for (const auto& [field, from] : {std::pair{"state", "ustate"}, {"uid", "uid"}, {"cqr_uid", "uid"}, {"castle_name", "uname"}, {"uchief", "uchief"}})
    land.set(field, person[from]);
  land.set("city_skin", skin);
  land.set("protect_ts", person["protect_ts"]);
  return land;
}
Json castleOf(const Json& person, int64_t now) {
  constexpr int64_t kUsual = 1, kSkins[] = {10, 20, 40, 50}, kGreat = 90;
  const int64_t uid = person["uid"].whole();
  const bool isAdorned = person["ulevel"].whole() >= kGreat && uid % 3 == 0;   // a third of the great lords have bought another look
  Json land = castle(person, palaceOf(person), isAdorned ? kSkins[uid / 3 % std::ssize(kSkins)] : kUsual);
  for (const OnCastles::Add& add : signs()) add(land, person, nullptr, now);
  return land;
}
Json castleOf(const Player& player) {                      // his own, or that of another lord who is played
  const Json skins = player.data("getAllSkin");
  Json land = castle(player.data("getPlayerInfo"), player.levelOf(BuildingType::PALACE), rows::find(skins, "state", 1)["city_skin"].whole());
  land.set("flag", rows::find(player.world["getShowFlag"].el(3), "state", 1)["flag"].whole());
  land.set("is_under_atk", player.data("getCastleDefInfo")["group"].size() > 0 ? 1 : 0);
  land.set("act_buff", Json::map({{"act_184_buff", southernSpell(player)}}));
  for (const OnCastles::Add& add : signs()) add(land, player.data("getPlayerInfo"), &player, player.now());
  return land;
}

constexpr Spot kBeside[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}}, kAboveAndBelow[] = {{-1, 1}, {1, -1}};       // as the map is seen

// Bandits and resources keep a field between each other: only the highest lot among its neighbours counts.
bool isSite(Spot spot) {
  const float own = lotOf(spot, 3);
  return std::ranges::none_of(kBeside, [&](Spot way) { return lotOf(spot + way, 3) > own; });
}

Json camp(const Player& player, Spot spot, int level) {
  constexpr int kADay = 50, kArmies = 4;                   // kArmies: levels of those who come for a while
  constexpr float kDrills = 0.3f;
  if (const int64_t drill = drillCamps(player); drill && chance(spot, 41, kDrills)) return record(spot, LandType::COUNSELLOR, drill);
  const int type = campAt(player, spot);
  const bool isAlone = type == LandType::SNOWMAN || type == LandType::TRAITORS || type >= LandType::POWDER_TRAIN;
  Json camp = record(spot, type, isAlone ? 1 : type == LandType::BANDITS ? level : std::min(level, kArmies));
  if (type == LandType::FLEEING_BOSS) camp.set("res_count", 1);        // his last life
  if (type != LandType::BANDITS) return camp;
  camp.set("banditInfo", fmt::format("{}|{}", doneToday(player, "bandits"), kADay));
  return camp;
}

bool givesWay(const Player& player, Spot spot) {           // half of the bandits around the capital, to what can be gathered
  constexpr int64_t kMoreToGather = 149;                   // the activity
  return spot.isCentral() && chance(spot, 45, 0.5f) && activityOf(player, kMoreToGather) && campAt(player, spot) == LandType::BANDITS;
}

// A lord comes there again and again. His hero stays until he can carry no more, and leaves what he hasn't taken; an empty place needs a while.
Json gathered(const Player& player, Spot spot, Json place) {
  constexpr int64_t kHour = 3600, kStays = 6 * kHour, kEvery = 8 * kHour;
  const int64_t passed = (player.now() + static_cast<int64_t>(lotOf(spot, 16) * static_cast<float>(kEvery))) % kEvery;
  const int64_t anHour = ConfigData::row("wild_res", place["land_type"].whole(), place["land_lv"].whole())["speed_h"].whole();
  const int64_t left = place["res_count"].whole() - anHour * std::min(passed, kStays) / kHour;
  if (left <= 0) return {};
  place.set("res_count", left);
  if (passed >= kStays) return place;
  const Json all = player.everybody->world["people"], who = all.el(pick(spot, 9, 1, static_cast<int>(all.size())));
  for (const auto& [field, from] : {std::pair{"in_res_uname", "uname"}, {"state", "ustate"}, {"uid", "uid"}}) place.set(field, who[from]);
  place.set("is_battle", 2);
  return place;
}

Json wild(const Player& player, Spot spot) {
  const Terrain land = terrain(spot);
  if (!land.isFree() || !isSite(spot)) return {};
  struct Levels {
    int from, to;
  };
  constexpr Levels kRim[] = {{1, 5}, {1, 4}}, kRing[] = {{6, 14}, {3, 7}}, kCentre[] = {{15, 32}, {6, 10}};       // of camps and of resources
  const int area = spot.area(), column = area / 5, row = area % 5;
  const auto& levels = area == Spot::kCentre ? kCentre : column % 4 && row % 4 ? kRing : kRim;
  constexpr float kCamps = 0.5f;
  if (chance(spot, 4, kCamps) && !givesWay(player, spot)) return camp(player, spot, pick(spot, 5, levels[0].from, levels[0].to));
  const auto resource = [&] {
    using enum Terrain::Soil;
    if (land.soil == Rock) return pick(spot, 6, 0, 2) == 0 ? LandType::SILVER_MINE : LandType::IRON_MINE;
    if (land.soil == Moss) return LandType::WOODLAND;
    if (land.soil == Sand) return chance(spot, 6, 0.3f) ? LandType::GOLD_MINE : LandType::SILVER_MINE;
    return LandType::FARMLAND;
  }();
  constexpr float kRuins = 0.2f;
  constexpr int kOlder = LandType::OLD_SILVER - LandType::SILVER_MINE;
  const bool isRuin = resource != LandType::FARMLAND && resource != LandType::GOLD_MINE && huntsTreasures(player) && chance(spot, 44, kRuins);
  Json found = record(spot, isRuin ? resource + kOlder : resource, pick(spot, 7, levels[1].from, levels[1].to));
  const Json full = ConfigData::row("wild_res", found["land_type"].whole(), found["land_lv"].whole())["max_count"];
  found.set("res_count", full);
  constexpr float kGathered = 0.15f;
  return chance(spot, 8, kGathered) ? gathered(player, spot, found) : found;
}

Json landsOn(Player& player, const Json& arguments) {
  const Realm lands{player};
  Json found = Json::array();
  for (const std::string& field : fields(arguments.el(1).text(), ',')) {
    const std::vector<int64_t> at = numbers(field, '|');
    if (at.size() != 2 || std::min(at[0], at[1]) < 1 || std::max(at[0], at[1]) > 500) continue;
    const Spot spot{static_cast<int>(at[0]), static_cast<int>(at[1])};
    if (const Json land = lands.at(spot))
      found.add(land);
    else if (const Land open{lands.openField(spot)}; open.owner().value_or(0) > 0 || open.isAttacked())
      found.add(open.row);
  }
  return ok(found);
}

const Command map{"getLocalMapByPos", landsOn};

}  // namespace

Realm::Realm(Player& whose) : player(whose), isImperial(isInSeason(player)) {
  for (const War& war : warsOf(player)) wars.try_emplace(war.aim().whole(), war);         // the first that is fought there
  const Json towns = keptTowns(player), madeUp = player.everybody->world["people"];        // in an order that stays: their lords don't change
  const auto settle = [this](Json land) {
    if (land["land_type"].whole() == LandType::CASTLE) addTreasures(player, land);
    settled[land["castle_id"].whole()] = land;
    if (land["land_type"].whole() == LandType::CASTLE)
      for (const Spot way : kAboveAndBelow) hidden.insert((Land{land}.spot() + way).castleId());
    for (const Spot spot : Land{land}.fields()) built.insert(spot.castleId());
  };
  const Json holder = tyrantHolds(player, Spot::capital()) ? Json(0) : capitalRecord(player)["state"];   // its own war decides
  for (const Land& town : beginning->towns) {
    const Spot site = town.spot();
    const bool isOfSeason = isSeasons(player, site);
    Json land = isOfSeason ? imperial(player, town.row) : town.row;
    appointLord(land, madeUp, player.now());
    changeTown(land, towns[land["castle_id"].text()], player.now());
    if (site == Spot::capital()) {
      land.set("state", holder);
      land.set("cqr_uid", holder);
    }
    if (isOfSeason) land.set("state_owner", land["state"]);
    settle(land);
  }
  for (const Json& person : people(player)) settle(castleOf(person, player.now()));
  for (const Player* other : lords(player))
    if (isInSeason(*other) == isImperial) settle(castleOf(*other));
  settle(castleOf(player));
}

Json Realm::withWar(Json land) const {
  const auto known = wars.find(land["castle_id"].whole());
  const War war = known == wars.end() ? War{} : known->second;
  if (war && war.kind() != BATTLE_TYPE::ATK_ACT) land.set("atk_state", std::to_string(war.state()));      // that one hunts a snowman
  if (war.kind() == BATTLE_TYPE::CITY_WAR) land.set("is_under_atk", 1);
  if (burns(player, Spot::of(land["castle_id"])))
    for (const char* field : {"is_def", "is_defeat"}) land.set(field, 1);
  return land;
}

namespace {

// Where a castle stands now, what the field was like before no longer counts, but for its owner.
Json ofBuilt(const Json& fields) {
  if (!fields["land_type"] && !fields["is_battle"]) return fields;
  const Json owner = fields["state_owner"];
  return owner ? Json::map({{"state_owner", owner}}) : Json::map();
}

}  // namespace

Json Realm::at(Spot spot) const {
  if (!spot.isInWorld()) return {};                        // clients may name any place
  const auto known = settled.find(spot.castleId());
  const bool isNearBuilt = built.contains(spot.castleId()) || hidden.contains(spot.castleId()) ||
                           std::ranges::any_of(kBeside, [&](Spot way) { return built.contains((spot + way).castleId()); });
  Json land = known != settled.end() ? known->second : isNearBuilt ? Json() : wild(player, spot);
  if (const Json field = openField(spot); land && field) land.set("state_owner", field["state_owner"]);
  const Json changed = changesAt(player, spot);
  if (changed && (changed["until"].whole() == 0 || changed["until"].whole() > player.now())) {
    if (!land) land = record(spot, LandType::NOTHING, 0);
    changeFields(land, known == settled.end() ? changed["fields"] : ofBuilt(changed["fields"]));
  }
  return land["land_type"].whole() == LandType::NOTHING ? Json() : withWar(land);
}

Json Realm::openField(Spot spot) const {
  if (!isImperial || !spot.isCentral() || built.contains(spot.castleId())) return {};
  constexpr int kBlock = 20, kHeld = 6;                    // each city has a block of its own, and holds what lies near it
  const auto city = [](int at) { return (at - 1) / kBlock * kBlock + kBlock / 2; };
  const Spot seat{city(spot.x), city(spot.y)};
  const bool isHeld = spot != seat && std::hypot(spot.x - seat.x, spot.y - seat.y) < kHeld + 2 * lotOf(spot, 11);
  Json land = record(spot, LandType::NOTHING, 0);
  land.set("state_owner", isHeld ? at(seat)["state"] : Json(0));
  return withWar(land);
}

Json Realm::places() const {
  Json all = Json::array();
  for (const auto& [id, land] : settled) all.add(at(Spot::of(id)));
  return all;
}

bool Realm::isFree(Spot spot) const { return terrain(spot).isFree() && takesCastle(spot) && !at(spot); }

bool Realm::takesCastle(Spot spot) const {
  if (!spot.isInWorld() || built.contains(spot.castleId())) return false;
  const Terrain ground = terrain(spot);
  const Json land = at(spot);
  return !ground.lake && !ground.river && (!land || land["land_type"].whole() == LandType::OPEN);
}

std::optional<Spot> Realm::near(Spot middle) const {
  constexpr int kFar = 12;
  const auto touches = [this](Spot spot) {                 // its neighbours would hide it
    for (int x = spot.x - 1; x <= spot.x + 1; ++x)
      for (int y = spot.y - 1; y <= spot.y + 1; ++y)
        if (built.contains(Spot{x, y}.castleId())) return true;
    return false;
  };
  for (int away = 1; away <= kFar; ++away)
    for (int x = middle.x - away; x <= middle.x + away; ++x)
      for (int y = middle.y - away; y <= middle.y + away; ++y)
        if (const Spot spot{x, y}; isFree(spot) && !touches(spot)) return spot;
  return {};
}

Spot Realm::anywhere(int area) const {
  for (;;)
    if (const Spot spot = Spot::before(area) + Spot{roll(1, 100), roll(1, 100)}; isFree(spot)) return spot;
}

OnCastles::OnCastles(Add add) { signs().push_back(std::move(add)); }

Spot placeNamed(const Json& castleId) {
  const Spot spot = Spot::of(castleId);
  return spot.castleId() == castleId.whole() ? spot : Spot{};
}
Land landAt(Player& player, const Json& castleId) { return {Realm{player}.at(placeNamed(castleId))}; }

void settleApart(Player& player) {
  const Spot home = player.home();
  const auto isThere = [&](const Player* other) { return isInSeason(*other) == isInSeason(player) && other->home() == home; };
  if (std::ranges::none_of(lords(player), isThere)) return;
  if (const std::optional<Spot> place = Realm{player}.near(home)) player.set("getPlayerInfo", "castle_id", place->castleId());
}

int64_t holderOf(const Player& player, Spot spot) {
  if (spot == Spot::capital()) return tyrantHolds(player, spot) ? 0 : capitalRecord(player)["state"].whole();
  if (const Json kept = keptTowns(player)[std::to_string(spot.castleId())]["state"]) return kept.whole();
  const auto town = std::ranges::find(beginning->towns, spot, &Land::spot);
  return town == beginning->towns.end() ? 0 : town->state();
}

std::vector<Spot> lostTowns(const Player& player, int64_t state) {
  const Json kept = keptTowns(player);
  std::vector<Spot> all;
  for (const Land& town : beginning->towns) {
    const Json now = kept[town.castleId().text()]["state"];
    if (now && now.whole() != state && town.spot() != Spot::capital() && town.state() == state) all.push_back(town.spot());
  }
  return all;
}

void holdField(Player& player, Spot spot, const Json& state) {
  const Json land = Realm{player}.at(spot);
  const bool isEmpty = !land || land["land_type"].whole() == LandType::OPEN;
  changeLand(player, spot, isEmpty ? Json::map({{"land_type", LandType::OPEN}, {"state_owner", state}}) : Json::map({{"state_owner", state}}));
}

}  // namespace server
