/*
 * Foretells how fast an army marches and how long it needs, from the kind of land, the distance
 * and the player's bonuses. getReducePerMarch gathers five fractions, and its callers here unpack
 * them by position, so their order must stay the same in all three places. Technology, VIP and
 * town add up in a divisor, while talent and buffs each take their share off the time in
 * secondsLeft.
 */
#include "game/player/march_time.h"

#include "game/config/config_data.h"
#include "game/config/spot.h"
#include "game/core/server_time.h"
#include "game/player/bonuses.h"
#include "game/player/hero_growth.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/player/march_food.h"
#include "game/player/tech.h"
#include "game/player/towns.h"
#include "game/player/user_buff.h"
#include "game/player/vip.h"
#include "game/player/wild_wins.h"

namespace {

constexpr double kWhole = 10000, kField = 8;   // seconds a field
constexpr int kWildMonster = 201, kSouthEnemy = 231, kSouthEnemyBest = 232;
constexpr int kMarchTech = 40, kWildSeries = 4008, kEarlyWins = 50;
constexpr int kFastSouth = 18405, kSlowSouth = 18406;

// Of the finished technologies in this series only the one with the highest id counts; their
// values are not added up. A value of 500 means 0.05.
double wildBonus() {                                       // for the first fights against wild monsters
  Tech best;
  for (const Json& finished : kept(InfoType::TECH))
    if (const Tech tech = Tech::of(Tech{finished}.id()); tech.series() == kWildSeries && tech.id() > best.id()) best = tech;
  return static_cast<double>(best.value()) / kWhole;
}

double southFactor(int landType) {
  if (landType != kSouthEnemy && landType != kSouthEnemyBest) return 1;
  double factor = 1;
  // Buffs that have ended are passed over. The others multiply, so a fast and a slow one together
  // give 1 again.
  for (const Json& row : kept(InfoType::BUFF_USER)) {
    const UserBuff buff{row};
    if (buff.end() <= getSvcTime()) continue;
    if (buff.id() == kFastSouth) factor /= 2;
    if (buff.id() == kSlowSouth) factor *= 2;
  }
  return factor;
}

// A server that grants all of the time still lets armies march.
double secondsLeft(double talent, double buffs) { return std::max(0.01, std::max(0., 1 - talent) * std::max(0., 1 - buffs)); }

double secondsAField(int landType) {
  const auto [tech, vip, talent, buffs, town] = getReducePerMarch(landType);
  // Talent 0.2, buffs 0.5 and 0.25 from the other three give 8 * 0.8 * 0.5 / 1.25 = 2.56 seconds.
  return kField * secondsLeft(talent, buffs) / (1 + tech + vip + town) * southFactor(landType);
}

}  // namespace

std::array<double, 5> getReducePerMarch(int landType) {
  using namespace UinfoInterface;
  constexpr VIP_TALENT_TYPE::Id kTalent = VIP_TALENT_TYPE::ARMY_SPEED;
  double tech = static_cast<double>(Tech::of(Uinfo::getMaxTidByTtype(kMarchTech)).value()) / kWhole;
  // The 50th win still leaves the bonus in place, the 51st ends it.
  if (landType == kWildMonster && WildWins{kept(InfoType::WILD_WINS)}.count() <= kEarlyWins) tech += wildBonus();
  return {tech, Uinfo::activeVip()["battle_move_rate"].real() / kWhole, checkVipTalentActive(kTalent) ? getVipTalentRate(kTalent) : 0,
          std::max(0., static_cast<double>(Uinfo::getUserBuff(USER_BUFF_TYPE::MARCH_SPEED)) / kWhole),
          std::max(0., Uinfo::hasSpecialBuilding(CPT_BUILDING_TYPE::MARCH_ROOM) / 100)};
}

double battle_getAtkMoveSpeed(int landType) { return 1 / secondsAField(landType); }

int64_t battle_getDtTime(Json to, Json from, int landType, MarchPurpose errand) {
  const Spot target = Spot::of(to ? to : Uinfo::getCastleId()), start = Spot::of(from ? from : Uinfo::getCastleId());
  const int fields = start.fieldsTo(target);
  // Rounds up to whole seconds; the tiny deduction keeps a rounding error just above 16 from
  // making it 17.
  const auto up = [](double seconds) { return static_cast<int64_t>(std::ceil(seconds - 1e-9)); };
  // Fetching soldiers matters for a central target alone, and no bonus shortens it: 5 fields take
  // 80 seconds.
  if (target.isCentral()) return up(fields * (errand.fetchesSoldiers ? kFieldForSoldiers : secondsAField(landType)));
  const auto [tech, vip, talent, buffs, town] = getReducePerMarch(landType);
  return up(kField * fields * secondsLeft(talent, buffs) / (1 + tech + vip));   // towns and the south count in the centre alone
}
