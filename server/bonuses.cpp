/*
 * Works out a player's rates and times by adding up what technologies, VIP, talents, buffs,
 * activities and registered bonuses give him. The small functions each read one source and leave
 * out what has run out; the larger ones combine them, by a sum, a product or the greater of two.
 * Configured rates are divided by 10000 on the way, so that what is combined are fractions.
 * Nothing is stored: each call reads the player's data and the clock again.
 */
#include "server/bonuses.h"

#include <cmath>

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "game/player/player_ids.h"
#include "server/activities.h"
#include "server/pieces.h"
#include "server/purse.h"
#include "server/techs.h"

namespace server {
namespace {

constexpr double kWhole = 10000;                           // rates come in ten-thousandths

std::vector<std::pair<Bonus::Of, Bonus::Rate>>& bonuses() {
  static std::vector<std::pair<Bonus::Of, Bonus::Rate>> all;        // they enter themselves before main() starts
  return all;
}
// Several bonuses of one kind add up, and with none registered the sum is 0.
double added(const Player& player, Bonus::Of what, int64_t resource = 0) {
  double sum = 0;
  for (const auto& [of, rate] : bonuses())
    if (of == what) sum += rate(player, resource);
  return sum;
}

// An activity can bring a buff for all, so the list has to go out again when the calendar turns.
const CalendarTurns tellsBuffs{[](const Player& player) { player.push(EventName::BUFF_PUSH, buffsOfAll(player).write()); }};

}  // namespace

Bonus::Bonus(Of what, Rate rate) { bonuses().emplace_back(what, std::move(rate)); }

double vipRate(const Player& player, const char* column) {
  const Json own = player.data("getPlayerInfo");
  // VIP still counts in the very second of vip_ts, whereas a talent has ended in the second of its
  // ts.
  return own["vip_ts"].whole() < player.now() ? 0 : ConfigData::find("vip", own["vip"].whole())[column].real() / kWhole;
}

double talentRate(const Player& player, int64_t talent, const char* column) {
  const Json own = player.data("getPlayerInfo");
  const bool lasts = rows::find(own["vip_talent"], "talent_type", talent)["ts"].whole() > player.now();
  // The column is read from the row of his VIP level; the talent decides whether it counts.
  return lasts ? ConfigData::find("vip", own["vip"].whole())[column].real() / kWhole : 0;
}

Json buffsOfAll(const Player& player) {
  constexpr int64_t kGathering = 122, kHalfAsMuch = 5000;  // the activity
  Json all = player.data("getSvcBuffInfo");
  // A buff is an amount and its end, under its kind. Kind 1000 is the one that gatheringRate reads
  // for all lands, so 5000 here becomes 0.5 there.
  if (const Json activity = activityOf(player, kGathering)) all.add(Json::map({{"1000", Json::array({kHalfAsMuch, activity["endts"]})}}));
  return all;
}

double buffRate(const Player& player, int64_t type) {
  int64_t sum = 0;
  // buffsOfAll also hands on buffs that have run out, so the end is checked here. The sum stays
  // whole until the division, which keeps it exact.
  for (const Json& group : buffsOfAll(player))
    if (const Json buff = group.el(type); buff.el(2).whole() > player.now()) sum += buff.el(1).whole();
  return static_cast<double>(sum) / kWhole;
}

Json ownBuffs(const Player& player) {
  Json all = Json::array();
  for (const Json& buff : player.data("getUserBuffInfo"))
    if (buff["end_ts"].whole() > player.now()) all.add(buff);
  return all;
}

double ownBuffRate(const Player& player, int64_t type) {
  int64_t sum = 0;
  for (const Json& buff : ownBuffs(player))
    if (buff["type"].whole() == type) sum += buff["int_value"].whole();
  return static_cast<double>(sum) / kWhole;
}

double hiringRate(const Player& player, int64_t troop) {
  constexpr int64_t kTwiceAsMany = 140, kAllTroops = 3000, kFoot = 1100, kArchers = 1300, kRiders = 2200;
  // A troop that is neither foot nor archer counts as riders.
  const int64_t tech = troop == SoldierType::FOOT ? kFoot : troop == SoldierType::ARCHER ? kArchers : kRiders;
  return techRate(player, tech) + (activityOf(player, kTwiceAsMany) ? 1 : 0) + vipRate(player, "soldier_rate") +
         talentRate(player, VIP_TALENT_TYPE::EMPLY_SPEED, "talent_soldier_rate") +
         std::max(buffRate(player, kAllTroops) + buffRate(player, kAllTroops + troop), ownBuffRate(player, USER_BUFF_TYPE::EMPLOY_SOLDIER_ADD));
}

int64_t buildingSeconds(const Player& player, const Json& plan) {
  constexpr int64_t kFaster = 10, kHighest = 100;          // what is beyond the highest level takes its time
  const double faster = plan["building_level"].whole() > kHighest ? 0 : techRate(player, kFaster);
  // The fraction of a second is cut off: 75 seconds at a rate of 0.1 are 67. Level 100 still gets
  // the technology, 101 doesn't.
  return static_cast<int64_t>(plan["need_time"].real() * (1 - faster));
}

int64_t researchSeconds(const Player& player, const Json& tech) {
  return static_cast<int64_t>(tech["needtime"].real() * (1 - vipRate(player, "tech_res_rate")));
}

int64_t forgingSeconds(const Player& player, int64_t quality, int64_t kind) {
  constexpr int64_t kFaster[] = {0, 1000, 2000, 2100, 1900, 1700};        // technologies, by quality
  int64_t seconds = 0;
  // The last row that fits wins, and without one the time is 0.
  for (const Json& time : ConfigData::rows("lv_equip"))
    if (time["qua"].whole() == quality && time["type"].whole() == kind) seconds = time["ts"].whole();
  // The technology takes off seconds, not a share, so 600 seconds less 900 stop at 0. Qualities 1
  // to 5 have one; the check keeps all others out of the array.
  return quality > 0 && quality < std::ssize(kFaster) ? std::max<int64_t>(0, seconds - techValue(player, kFaster[quality])) : seconds;
}

double workshopRate(const Player& player) {
  constexpr int64_t kTech = 4001, kTwiceAsFast = 121;      // kTwiceAsFast: the activity
  return techRate(player, kTech) + (activityOf(player, kTwiceAsFast) ? 1 : 0);
}
int64_t supplyOf(const Player& player, int64_t resource) {
  constexpr int64_t kThousand = 1000;
  const int64_t level = player.levelOf(BuildingType::PALACE);
  const int64_t thousands =
      std::max<int64_t>(1, std::min(level * level * 74 / 100, level * level * level * 37 / 1000));   // about two levels of it at first
  return resource == IRON ? std::max<int64_t>(1, thousands * 3 / 5) * kThousand : thousands * kThousand;
}

namespace {

double southernSpells(const Player& player, int landType) {
  constexpr int kFast = 18405, kSlow = 18406;
  double factor = 1;
  if (landType != LandType::SOUTHERNERS && landType != LandType::SOUTHERN_ELITE) return factor;
  for (const Json& buff : ownBuffs(player)) {
    // Each spell counts by itself: two fast ones quarter the time, one of each cancel out.
    if (buff["buffid"].whole() == kFast) factor /= 2;
    if (buff["buffid"].whole() == kSlow) factor *= 2;
  }
  return factor;
}

}  // namespace

double gatheringRate(const Player& player, const Land& land, int64_t hero) {
  constexpr int kAll = 1000, kTech = 4002;                 // buffs of all lands; those of each resource follow
  constexpr double kRule = 0.1;                            // who rules there gathers more, all others less
  // Silver becomes 1 and the next mines follow, which needs the mines to stand together in
  // LandType in the order of the resources.
  const int resource = land.type() - LandType::SILVER_MINE + 1;
  // Rounding to ten-thousandths removes the tiny errors of adding fractions, such as 0.1 + 0.2.
  double rate = std::round((buffRate(player, kAll) + buffRate(player, kAll + resource) + techRate(player, kTech)) * kWhole) / kWhole;
  // The stronger lesson replaces the weaker: a hero with both gets 1, not 1.5.
  if (hasRead(player, hero, BookSkill::GET_RES_UPDATE_MORE))
    rate += 1;
  else if (hasRead(player, hero, BookSkill::GET_RES_UPDATE))
    rate += 0.5;
  rate += added(player, Bonus::Gathering, resource);
  const int owner = land.owner().value_or(0);
  // Land without an owner changes nothing. With no other rate, land of another state gives -0.1.
  return owner == 0 ? rate : owner == player.profile().state() ? rate + kRule : rate - kRule;
}

double secondsAField(const Player& player, int landType, bool withTown) {
  constexpr double kField = 8, kLeast = 0.01;
  constexpr int kMarchTech = 40, kHuntTech = 4008, kEarlyWins = 50;
  const bool isEarlyHunt = landType == LandType::BANDITS && player.data("getWildBattleWinLv")["win_count"].whole() <= kEarlyWins;
  const double talent = talentRate(player, VIP_TALENT_TYPE::ARMY_SPEED, "talent_battle_move_rate");
  const double buffs = std::max(0., ownBuffRate(player, USER_BUFF_TYPE::MARCH_SPEED));
  const double faster = 1 + techRate(player, kMarchTech) + (isEarlyHunt ? techRate(player, kHuntTech) : 0) + vipRate(player, "battle_move_rate") +
                        (withTown ? added(player, Bonus::March) : 0);
  // Talent and buffs shorten the time, the other rates divide it: 0.25 and 0.2 leave 8 * 0.75 *
  // 0.8 = 4.8 seconds, and a sum of 0.5 makes that 3.2. The floor of 0.01 keeps a march from
  // taking no time at all.
  const double plain = kField * std::max(kLeast, std::max(0., 1 - talent) * std::max(0., 1 - buffs)) / faster;
  return withTown ? plain * southernSpells(player, landType) : plain;
}

double southernLoot(const Player& player) {
  constexpr int kMore = 18403, kLess = 18404;
  // The two multiply: 0.5 more and 0.2 less give 1.5 * 0.8 = 1.2. The loss stops at nothing.
  return (1 + ownBuffRate(player, kMore)) * std::max(0., 1 - ownBuffRate(player, kLess));
}
double southernEscapes(const Player& player) {
  constexpr int kFewer = 18401, kMore = 18402;
  constexpr double kUsual = 0.3;
  return std::clamp(kUsual - ownBuffRate(player, kFewer) + ownBuffRate(player, kMore), 0., 1.);
}

int64_t safeInStore(const Player& player, int64_t resource) {
  constexpr int kMoreRoom = 31;
  constexpr const char* kStores[] = {"", "store_coin", "store_wood", "store_food", "store_metal"};
  // This has to come before the lookup below, where the resource is the index into the names.
  if (resource < SILVER || resource > IRON) return 0;
  const Json store = ConfigData::find("lv_store", player.levelOf(BuildingType::WAREHOUSE));
  return std::llround(store[kStores[resource]].real() * (1 + techRate(player, kMoreRoom)));
}

}  // namespace server
