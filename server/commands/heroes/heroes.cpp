// The heroes of a player: short rows of his world, completed from the configuration.
#include "server/commands/heroes/heroes.h"

#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/heroes/loyalty.h"
#include "game/player/hero.h"
#include "game/player/hero_growth.h"
#include "game/player/office_levels.h"
#include "server/bonuses.h"
#include "server/pieces.h"
#include "server/purse.h"
#include "server/worth.h"

namespace server {
namespace {

template <class Keep> Json heroes(const Player& player, Keep keep) {
  Json list = Json::array();
  const Json all = player.world["heroes"];
  for (const Json& row : all)
    if (keep(row) && ConfigData::find("hero", row["h_id"].whole())) list.add(heroRecord(player, row));   // not one that is no longer there
  return list;
}

constexpr int64_t kRefill = 20, kGuardFood = 3000;         // for all soldiers that a hero on the wall has lost: gold, or food and time

bool lacksSoldiers(const Json& hero) { return hero["h_blood"].whole() < hero["h_blood_max"].whole(); }

void fillGuard(Player& player, int64_t id) {
  Json hero = heroRow(player, id);
  for (const char* lost : {"wounded", "h_blood"}) hero.remove(lost);
  keepHero(player, hero);
}

Json refill(Player& player, int64_t id) {
  const Json hero = heroRow(player, id);
  if (Hero{hero}.duty() != Duty::Wall || !lacksSoldiers(heroRecord(player, hero))) return refuse("兵力已满");
  if (!payGold(player, kRefill)) return refuse("元宝不足");
  fillGuard(player, id);
  return ok(0, kRefill);
}

Json guards(const Player& player) {                        // in the order in which they get new soldiers
  Json all = heroes(player, [](const Json& row) { return Hero{row}.duty() == Duty::Wall; });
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
bool fillUp(Player& player, Json hero) {
  constexpr int kSoldiers = 300;                           // as items: and the number of the troop
  const Json known = heroRecord(player, hero);
  const int64_t item = kSoldiers + known["h_military"].whole(), now = known["h_blood"].whole(), most = known["h_blood_max"].whole();
  const int64_t count = std::min(most - now, held(player, item));
  if (count <= 0 || hero["in_attack"].flag() || !pay(player, itemText(item, count))) return false;
  hero.remove("wounded");
  if (count == most - now)
    hero.remove("h_blood");
  else
    hero.set("h_blood", now + count);
  keepHero(player, hero);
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
  return ok(heroes(player, [](const Json& row) { return Hero{row}.duty() == Duty::Army; }), player.data("getAllSoldiers"));
}

Json fillAll(Player& player, bool on) {
  player.set("getUserFuncInfo", "giveSoldiers", on ? 1 : 0);
  for (const Json& hero : Json(player.world["heroes"]))
    if (on && Hero{hero}.duty() == Duty::Army) fillUp(player, hero);
  return ok();
}

int64_t armyPlaces(const Player& player) {
  constexpr int kCommand = 51;                             // technology
  return std::max(player.data("getEmployHeroMaxNum").whole(), techValue(player, kCommand));
}
int64_t placesOf(const Player& player, Duty duty) {        // as clients know them too
  const int64_t level = player.profile().level();
  const auto opened = [level](const auto& levels) { return std::ranges::count_if(levels, [level](int64_t needed) { return needed <= level; }); };
  if (duty == Duty::Army) return armyPlaces(player);
  return duty == Duty::Wall ? opened(kGuardLevels) : opened(kTreasuryLevels);
}

Json recordOf(const Player& player, int64_t hero) { return heroRecord(player, heroRow(player, hero)); }
void serve(Player& player, int64_t id, Duty duty) {
  Json hero = heroRow(player, id);
  hero.set("enable", duty);
  keepHero(player, hero);
}

Json exchangeGear(Player& player, int64_t one, int64_t other) {
  Json moved = Json::array();
  for (Json piece : pieces(player, EQUIPMENT)) {
    const int64_t hero = piece["hero_id"].whole();
    if (hero != one && hero != other) continue;
    piece.set("hero_id", hero == one ? other : one);
    keepPiece(player, EQUIPMENT, piece);
    moved.add(piece);
  }
  return moved.size() ? moved : Json();
}

// To a duty: who comes, whom he replaces or 0, and 1 when the two exchange their gear.
Json assign(Player& player, const Json& arguments, Duty duty) {
  const int64_t id = arguments.el(1).whole(), other = arguments.el(2).whole();
  const Json all = player.world["heroes"], hero = rows::find(all, "h_id", id), replaced = rows::find(all, "h_id", other);
  const int64_t serving = std::count_if(all.begin(), all.end(), [duty](const Json& row) { return Hero{row}.duty() == duty; });
  if (!hero) return refuse("没有这名武将");
  if (Hero{hero}.duty() == duty) return refuse("该武将已上阵");
  if (hero["in_attack"].flag() || replaced["in_attack"].flag()) return refuse("武将出征中");
  if (other ? Hero{replaced}.duty() != duty : serving >= placesOf(player, duty)) return refuse("武将数量已满");
  const Json moved = other && arguments.el(3).flag() ? exchangeGear(player, id, other) : Json();
  if (other) serve(player, other, Duty::Free);
  serve(player, id, duty);
  if (!other) return duty == Duty::Army ? ok(id) : ok(id, Json(), recordOf(player, id));
  return ok(id, moved ? 1 : 0, moved, recordOf(player, id), recordOf(player, other));
}

Json relieve(Player& player, int64_t id) {
  const Json hero = heroRow(player, id);
  if (const Duty duty = Hero{hero}.duty(); duty != Duty::Resource && duty != Duty::Wall) return refuse("武将无法下阵");
  if (hero["in_attack"].flag()) return refuse("武将出征中");
  serve(player, id, Duty::Free);
  return ok(recordOf(player, id));
}

Json lineUp(Player& player, const std::vector<int64_t>& order) {
  Json all = player.world["heroes"];
  for (size_t place = 0; place < order.size(); ++place) {
    Json hero = rows::find(all, "h_id", order[place]);
    if (Hero{hero}.duty() != Duty::Army) return refuse("没有这名武将");
    hero.set("in_defend", place + 1);
    rows::put(all, "h_id", hero);
  }
  player.world.set("heroes", all);
  return ok();
}

const Command replies[] = {
    {"getEmployHeroMaxNum", [](Player& player, const Json&) { return ok(armyPlaces(player)); }},
    {"addHeroWallDefendSoldierByGold", [](Player& player, const Json& arguments) { return refill(player, arguments.el(1).whole()); }},
    {"addHeroSoldier",
     [](Player& player, const Json& arguments) {
       const Json hero = heroRow(player, arguments.el(1).whole());
       return hero && fillUp(player, hero) ? ok() : refuse("无法补兵");
     }},
    {"addHerosSoldier", [](Player& player, const Json& arguments) { return fillUp(player, numbers(arguments.el(1).text())); }},
    {"openAutoGiveSoldier", [](Player& player, const Json& arguments) { return fillAll(player, arguments.el(1).flag()); }},
    {"doEnableHeroBattle", [](Player& player, const Json& arguments) { return assign(player, arguments, Duty::Army); }},
    {"doEnableHeroRes", [](Player& player, const Json& arguments) { return assign(player, arguments, Duty::Resource); }},
    {"doEnableHeroDefend", [](Player& player, const Json& arguments) { return assign(player, arguments, Duty::Wall); }},
    {"doSetHeroUnEnableStatus", [](Player& player, const Json& arguments) { return relieve(player, arguments.el(1).whole()); }},
    {"swapHeroEquip",
     [](Player& player, const Json& arguments) {
       const int64_t replaced = arguments.el(1).whole(), hero = arguments.el(2).whole();
       const Json moved = exchangeGear(player, replaced, hero);
       return moved ? ok(moved, recordOf(player, replaced), recordOf(player, hero)) : ok();
     }},
    {"setDefendSequence", [](Player& player, const Json& arguments) { return lineUp(player, numbers(arguments.el(1).text())); }},
    {"getHeros",
     [](Player& player, const Json& arguments) {
       return ok(heroes(player, [duty = arguments.el(1).whole()](const Json& row) { return row["enable"].whole() == duty; }));
     }},
    {"getEnableHeros", [](Player& player, const Json&) { return ok(heroes(player, [](const Json& row) { return row["enable"].flag(); })); }},
    {"getHeroDetail",
     [](Player& player, const Json& arguments) {
       const Json row = heroRow(player, arguments.el(1).whole());
       return row ? ok(heroRecord(player, row)) : refuse("没有这名武将");
     }},
    {"getHeroWallDefendInfo", guardInfo},
    {"updateHeroWallDefendInfo", guardInfo},
};

// Who is there already brings general's orders instead.
Json employ(Player& player, int64_t id) {
  constexpr int kOrders = 11017;
  const Json known = ConfigData::find("hero", id);
  if (!known) return {};
  if (const Json joined = newHero(player, id)) return Json::map({{"itemid", HERO_CARD}, {"count", joined}});
  Json orders = give(player, itemText(kOrders, 5 * known["h_qua"].whole())).el(1);
  orders.set("hid", id);
  return orders;
}

const Gain gain{HERO_CARD, employ};

// A level brings what it did when he came, times his aptitude now over what he came with: see std_getHeroInc().
struct Growing {
  double quality = 0, washed = 0, extra = 0;               // extra: aptitude that lies in no single value

  double aptitude(int64_t value) const { return static_cast<double>(value) * (quality + 2) + extra * (1 + washed); }
};

}  // namespace

Json plainHero(const Json& row, int64_t given) {
  constexpr int64_t kTotal = 10000, kSoldiers = 60;        // kSoldiers: of a level
  const int64_t id = row["h_id"].whole(), level = row["h_lv"].whole();
  const Json known = ConfigData::row("hero", id), quality = row["h_qua"] ? row["h_qua"] : known["h_qua"];
  const auto born = [&known](const char* least, const char* best) { return (known[least].whole() + known[best].whole()) / 2; };
  const int64_t bornAttack = born("h_atk_min_inc", "h_atk_max_inc"), bornDefence = born("h_def_min_inc", "h_def_max_inc");
  const int64_t attack = row["h_atk_inc_v"] ? row["h_atk_inc_v"].whole() : bornAttack,     // washed, or as he came
      defence = row["h_def_inc_v"] ? row["h_def_inc_v"].whole() : bornDefence;
  const int64_t all = known["h_total_inc"].whole() * kTotal, extra = known["h_extra_inc"].whole() + given;
  const Growing before{known["h_qua"].real(), 0, known["h_extra_inc"].real()},
      now{quality.real(), row["wash_inc"].real() / 10000, static_cast<double>(extra)};
  const auto grown = [&](const char* field, double each, int64_t bornValue, int64_t value) {
    const double levels = each * static_cast<double>(level) * now.aptitude(value) / std::max(1.0, before.aptitude(bornValue));
    return known[field].whole() + static_cast<int64_t>(levels + 1e-6);
  };
  const int64_t most = grown("h_blood_max", kSoldiers, all - bornAttack - bornDefence, all - attack - defence),
                need = ConfigData::find("lv_hero", quality.whole(), level)["hero_exp"].whole();
  Json hero = Json::map({{"h_qua", quality},
                         {"h_atk", grown("h_atk", static_cast<double>(bornAttack) / kTotal, bornAttack, attack)},
                         {"h_def", grown("h_def", static_cast<double>(bornDefence) / kTotal, bornDefence, defence)},
                         {"h_atk_inc_v", attack},
                         {"h_def_inc_v", defence},
                         {"h_blood_inc_v", all - attack - defence},
                         {"h_extra_inc_v", extra},
                         {"h_blood_max", most},
                         {"h_blood", most * (100 - row["wounded"].whole()) / 100},
                         {"h_max_exp", need},
                         {"h_exp", need / 3},
                         {"htype", 1}});
  for (const char* field : {"h_name", "h_military", "h_total_inc", "h_fit_ftype"}) hero.set(field, known[field]);
  for (const char* field :
       {"enable", "in_attack", "in_defend", "mighty_type", "military_ground", "wash_inc", "h_storm", "h_guard", "h_female_fdef", "h_fatk", "h_fdef",
        "h_crit", "h_dodge", "h_atk_castle_atk", "h_atk_castle_def", "h_soldier_advanced", "h_control", "h_strong"})
    hero.set(field, 0);
  if (Hero{row}.ofState()) hero.set("loyalty", kLoyal);    // until fights wear it out
  for (const std::string& field : row.fields()) hero.set(field, row[field]);
  return hero;
}

namespace {

Json recordWith(const Player& player, const Json& row, Strength::Source upTo) {
  Json known = row;
  known.set("h_military", ConfigData::row("hero", row["h_id"].whole())["h_military"]);
  const Worth worth = worthOf(player, known, Strength::Always, upTo);
  Json hero = plainHero(row, worth[ABILITY_TYPE::ABILITY_TYPE_EXTRA_INC]);
  strengthen(hero, worth);
  const int64_t most = hero["h_blood_max"].whole();        // he may have taken off what brought him more
  hero.set("h_blood", row["h_blood"] ? std::min(row["h_blood"].whole(), most) : most * (100 - row["wounded"].whole()) / 100);
  return hero;
}

}  // namespace

Json heroRow(const Player& player, int64_t id) { return rows::find(player.world["heroes"], "h_id", id); }
Json heroRecord(const Player& player, const Json& row) { return recordWith(player, row, Strength::Jewels); }

std::vector<int64_t> powerBySource(const Player& player) {
  std::vector<int64_t> all(Strength::Jewels + 1);
  for (const Json& row : player.world["heroes"]) {
    if (Hero{row}.duty() != Duty::Army || !ConfigData::find("hero", row["h_id"].whole())) continue;
    int64_t before = 0;
    for (size_t source = 0; source < all.size(); ++source) {
      const int64_t force = ConfigData::getHeroForce(recordWith(player, row, static_cast<Strength::Source>(source)));
      all[source] += force - std::exchange(before, force);
    }
  }
  return all;
}

namespace {

// What they have on isn't told piece by piece: together they are worth the power that everybody reads of their lord. Half of it are soldiers, as in
// the armies of those who are played, and half is how well they strike and stand: with more soldiers of less worth he would lose to his equals.
Json equipped(const Json& heroes, double power) {
  double soldiers = 0, arms = 0;
  for (const Json& hero : heroes) {
    const ConfigData::Force force = ConfigData::forceOf(hero);
    soldiers += force.soldiers;
    arms += force.attack + force.defence;
  }
  const double more = power / 2 / std::max(1.0, soldiers), better = power / 2 / std::max(1.0, arms);
  Json all = Json::array();
  for (Json hero : heroes) {
    for (const auto& [field, rate] : {std::pair{"h_atk", better}, {"h_def", better}, {"h_blood_max", more}, {"h_blood", more}})
      hero.set(field, std::max<int64_t>(1, rounded(hero[field].real() * rate)));
    all.add(hero);
  }
  return all;
}

}  // namespace

Json heroesOf(const Json& person) {
  Json all = Json::array();
  int64_t level = person["ulevel"].whole();                // the first is the best
  for (const Json& id : person["heroes"]) all.add(plainHero(Json::map({{"h_id", id}, {"h_lv", std::max<int64_t>(1, level--)}, {"enable", 1}})));
  return person["upower"] ? equipped(all, person["upower"].real()) : all;
}

void keepHero(Player& player, const Json& row) {
  Json all = player.world["heroes"];
  rows::put(all, "h_id", row);
  player.world.set("heroes", all);
}

Json newHero(Player& player, int64_t id, int64_t level) {
  if (heroRow(player, id)) return {};
  const Json row = Json::map({{"h_id", id}, {"h_lv", level}});
  keepHero(player, row);
  return heroRecord(player, row);
}

void fillWhoComesHome(Player& player, const std::vector<int64_t>& ids) {
  if (player.data("getUserFuncInfo")["giveSoldiers"].flag()) fillUp(player, ids);
}

void fillWhoIsHome(Player& player) {
  std::vector<int64_t> ids;
  for (const Json& hero : player.world["heroes"])
    if (Hero{hero}.duty() == Duty::Army) ids.push_back(hero["h_id"].whole());      // who is away gets none
  fillWhoComesHome(player, ids);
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

void followPower(Player& player) {
  constexpr int kPower = 40;                               // push
  const auto worlds = [&player] { return Json::array({player.world, player.everybody->world}); };
  if (player.reckoned == worlds()) return;                 // nothing has changed, as after most questions
  int64_t power = 0;
  for (const Json& hero : heroes(player, [](const Json& row) { return Hero{row}.duty() == Duty::Army; })) power += ConfigData::getHeroForce(hero);
  if (const Json known = player.data("getPlayerInfo")["upower"]; !known || known.whole() != power) {
    player.set("getPlayerInfo", "upower", power);
    player.push(kPower, power);
  }
  player.reckoned = worlds();
}

}  // namespace server
