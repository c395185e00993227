// Houses in the cities of the imperial season: what they yield, the soldiers in their barracks, and rituals for all of the state.
#include "server/commands/wars/houses.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/heroes/hero_types.h"
#include "game/player/march_food.h"
#include "game/player/player_ids.h"
#include "game/wars/house.h"
#include "server/bonuses.h"
#include "server/changes.h"
#include "server/commands/wars/built_cities.h"
#include "server/commands/wars/inner_castles.h"
#include "server/commands/world/lands.h"
#include "server/heroes.h"
#include "server/marches.h"
#include "server/purse.h"
#include "server/states.h"
#include "server/worth.h"

namespace server {
namespace {

using namespace CPT_BUILDING_TYPE;

constexpr int64_t kHour = 3600, kHarvest = 2 * kHour;

bool isReady(const Json& house) { return house && house["alter"].whole() == 0; }

Json houseAt(const Player& player, const Land& city, const char* kind, int64_t place) {
  return rows::find(housesOf(player, city.spot())[kind], "pos", place);
}

void keepHouse(Player& player, const Land& city, const char* kind, const Json& house) {
  Json all = housesOf(player, city.spot());
  changeIn(all, kind, [&](Json& row) { rows::put(row, "pos", house); });
  changeInnerCastle(player, city.spot(), [&](Json& castle) { castle.set("houses", all); });
}

int64_t placesFor(const Json& castle, const char* kind) {
  constexpr int64_t kOfCapital = 3, kFinished = 2;
  if (castle["capital_lv"].whole() == kFinished) return kOfCapital;
  return kind == kOuter || castle["circle"].whole() > 1 ? 1 : 0;
}

Json set(Player& player, const Json& arguments) {
  constexpr int64_t kBuilding = 600;                       // seconds
  const Land city = landAt(player, arguments.el(1));
  const char* const kind = arguments.el(2).flag() ? kOuter : kInner;
  const int64_t place = arguments.el(3).whole(), type = arguments.el(4).whole(), ends = player.now() + kBuilding;
  if (!isHisCity(player, city)) return refuse("非本国城池");
  const Json castle = innerCastleRecord(player, city)["new_inner_castle"], rule = ConfigData::find("new_inner_castle_extra_building", type, 1);
  const Json before = houseAt(player, city, kind, place);
  const House::Kind serves = House{Json::map({{"building_type", type}})}.kind();
  const int64_t built = housesOf(player, city.spot())[kind].size();
  if (!rule || rule["type"].text() != kind || place < 1 || place > std::min(built + 1, placesFor(castle, kind))) return refuse("无法在此建造");
  if (before && !isReady(before)) return refuse("此处正在建造中");
  if (before && before["building_type"].whole() == type) return refuse("同种建筑类型无法改建");
  if (serves == House::Kind::Ritual && castle["capital_lv"].whole() == 0) return refuse("只有国都才能建造");
  keepHouse(player, city, kind,
            Json::map({{"pos", place},
                       {"building_type", before ? before["building_type"] : Json(type)},
                       {"alter", type},
                       {"alter_end_ts", ends},
                       {"value", serves == House::Kind::Harvest ? ends + kHarvest : 0}}));
  return ok(housesOf(player, city.spot()));
}

Json harvest(Player& player, const Json& arguments) {
  const Land city = landAt(player, arguments.el(1));
  Json house = houseAt(player, city, kOuter, arguments.el(3).whole());
  if (!isHisCity(player, city)) return refuse("非本国城池");
  if (!isReady(house) || House{house}.kind() != House::Kind::Harvest || house["value"].whole() > player.now()) return refuse("还未到下次的收获时间");
  house.set("value", player.now() + kHarvest);
  keepHouse(player, city, kOuter, house);
  return ok(give(player, House{house}.rule()["produce"]), Json::map({{"value", house["value"]}}));
}

// The effect lasts a while, and longer until the next. resource: what the altar is asked for.
Json activate(Player& player, const Json& arguments, int64_t type, int64_t resource = 0) {
  constexpr int64_t kEffect = 4 * kHour, kPause = 24 * kHour;
  const Land city = landAt(player, arguments.el(1));
  Json house = houseAt(player, city, kOuter, arguments.el(2).whole());
  if (!isHisCity(player, city)) return refuse("非本国城池");
  if (player.profile().post() != 1) return refuse("您不是国王，无法启用建筑功能");
  if (!isReady(house) || house["building_type"].whole() != type || house["until"].el(2).whole() > player.now()) return refuse("冷却时间未到");
  house.set("until", Json::array({player.now() + kEffect, player.now() + kPause}));
  house.set("resource", resource);
  keepHouse(player, city, kOuter, house);
  return ok(housesOf(player, city.spot()));
}

// ---- Soldiers that heroes bring and fetch

const Errand carry{"barracks", {.duty = HERO_STATU::IN_ATK, .arrives = [](Player& player, const Army& army) {
                                  const Land city = landAt(player, army.aim());
                                  Json house = houseAt(player, city, kInner, army.row["place"].whole());
                                  const int64_t id = army.heroes()[0];
                                  const Json hero = heroRecord(player, heroRow(player, id));
                                  const int64_t stored = house["value"].whole(), own = hero["h_blood"].whole();
                                  const int64_t moved = !isHisCity(player, city) || House{house}.troop() != hero["h_military"].whole() ? 0
                                                        : army.row["fetches"].flag() ? std::min(stored, hero["h_blood_max"].whole() - own)
                                                                                     : -std::min(own, House{house}.rule()["value"].whole() - stored);
                                  if (moved != 0) {
                                    house.set("value", stored - moved);
                                    keepHouse(player, city, kInner, house);
                                    loseSoldiers(player, Json::array({Json::map({{"h_id", id}, {"h_blood", own + moved}})}));
                                  }
                                  turnHome(player, army);
                                }}};

Json dispatch(Player& player, const Json& arguments) {
  constexpr int64_t kThereAndBack = 2;
  const Land city = landAt(player, arguments.el(1));
  const Json house = houseAt(player, city, kInner, arguments.el(2).whole());
  const Json row = heroRow(player, arguments.el(3).whole()), hero = row ? heroRecord(player, row) : Json();
  const bool fetches = arguments.el(4).flag();
  if (!isHisCity(player, city)) return refuse("非本国城池");
  if (!isReady(house) || !hero || House{house}.troop() != hero["h_military"].whole()) return refuse("兵种不符");
  if (row["in_attack"].flag()) return refuse("武将出征中");
  if (!fetches && hero["h_blood"].whole() <= 0) return refuse("武将兵力不足");
  if (fetches && hero["h_blood"].whole() >= hero["h_blood_max"].whole()) return refuse("武将兵力已满");
  if (fetches && house["value"].whole() <= 0) return refuse("营房中没有兵力");
  if (!fetches && house["value"].whole() >= House{house}.rule()["value"].whole()) return refuse("营房已满");
  const int64_t seconds = int64_t{player.home().fieldsTo(city.spot())} * kFieldForSoldiers;
  const int64_t food = kThereAndBack * ::marchFood(seconds, hero["h_blood_max"].whole());
  if (!pay(player, itemText(FOOD, food))) return refuse("粮草不足");
  setOut(player, "barracks",
         Json::map({{"heroes", hero["h_id"].text()}, {"aim", city.castleId()}, {"place", house["pos"]}, {"fetches", fetches ? 1 : 0}}), seconds);
  return ok(0, food);
}

const Command replies[] = {
    {"setNewInnerCastleExtraBuilding", set},
    {"gainNewInnerExtraBuildingProduce", harvest},
    {"activateTripod", [](Player& player, const Json& arguments) { return activate(player, arguments, NINE_DRAGON_ROOM); }},
    {"activateTemple",
     [](Player& player, const Json& arguments) {
       return activate(player, arguments, FETE_GOD_ROOM, std::clamp<int64_t>(arguments.el(3).whole(), 1, 3));
     }},
    {"dispatchSoldier", dispatch},
};

// They serve whoever lives there, as his page shows.
const Strength rooms{[](const Player& player, const Json&, Worth& worth) {
                       worth.add(AbilityKind::Siege, houseValue(player, SIEGE_ROOM));
                       worth.add(AbilityKind::Guard, houseValue(player, GUARD_ROOM));
                       worth.add(ABILITY_TYPE::ABILITY_TYPE_FORCIABLE_ATK, houseValue(player, NINE_DRAGON_ROOM));
                     },
                     Strength::InFights};
const Bonus altar{Bonus::Gathering,
                  [](const Player& player, int64_t resource) { return static_cast<double>(houseValue(player, FETE_GOD_ROOM, resource)) / 100; }};
const Bonus stables{Bonus::March, [](const Player& player, int64_t) { return static_cast<double>(houseValue(player, MARCH_ROOM)) / 100; }};

}  // namespace

int64_t houseValue(const Player& player, int house, int64_t resource) {
  if (!isInSeason(player)) return 0;
  const bool isRitual = house == NINE_DRAGON_ROOM || house == FETE_GOD_ROOM;
  const Spot city = isRitual ? Spot::of(stateRecord(player, stateOf(player))["castle_id"]) : player.home().famousNear();
  if (city.x == 0 || (!isRitual && holderOf(player, city) != player.profile().state())) return 0;
  int64_t sum = 0;
  const Json all = housesOf(player, city);
  for (const char* const kind : {kInner, kOuter})
    for (const Json& each : all[kind]) {
      if (each["building_type"].whole() != house) continue;
      const int64_t value = ConfigData::find("new_inner_castle_extra_building", house, each["building_lv"].whole())["value"].whole();
      const Json until = each["until"].el(1);
      const bool works = !isRitual || (player.now() < until.whole() && (house == NINE_DRAGON_ROOM || each["resource"].whole() == resource));
      if (works) sum = isRitual ? value : sum + value;
    }
  return sum;
}

}  // namespace server
