/*
 * Adds up the bonuses that technologies, server buffs, the player's own buffs, books and VIP give,
 * for screens to show. Getters fetch the lists and pushes replace them; the functions below hold
 * nothing and compute from the kept lists at each call, comparing end times with the server's
 * clock. Most rates are stored as ten-thousandths and turned into fractions at the last step,
 * after the whole numbers have been summed.
 */
#include "game/player/bonuses.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/core/time_text.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/player/book.h"
#include "game/player/getters.h"
#include "game/player/hero_growth.h"
#include "game/player/kept.h"
#include "game/player/player_events.h"
#include "game/player/tech.h"
#include "game/player/towns.h"
#include "game/player/user_buff.h"
#include "game/player/vip.h"
#include "game/state/season.h"
#include "game/ui/colors.h"

namespace {

constexpr double kWhole = 10000;                           // rates come in ten-thousandths

// Kinds of technologies.
constexpr int kBuildingTime = 10, kWorkshop = 4001, kGathering = 4002;
// The first entry is a filler, so that a quality from 1 to 5 is the index itself;
// getReducePerComb() checks that range.
constexpr int kForging[] = {0, 1000, 2000, 2100, 1900, 1700};   // by quality
constexpr int kHiring[] = {0, 1100, 1300, 2200};           // by troop

constexpr int kFirstLand = 301, kLastLand = 305, kFeteRoom = CPT_BUILDING_TYPE::FETE_GOD_ROOM;

template <class F>
void eachTech(int type, F see) {
  for (const Json& finished : kept(InfoType::TECH)) {
    // The finished row serves only for its id. Type, level and value come from what Tech::of()
    // finds for it, and an id without a technology is skipped.
    const Tech tech = Tech::of(Tech{finished}.id());
    if (tech && tech.type() == type) see(tech);
  }
}

// An empty place has no kind and fails the first test, so its extras aren't searched.
bool hasSkill(const Json& book, int64_t skill) { return Book{book} && rows::find(book["extra"], "extra_ability_id", skill); }

double rateOf(const Json& row, const char* column) { return row[column].real() / kWhole; }

// ALL_BUFF has no question of its own and consists of the two buff lists. The two soldier lists
// have none either: they are filled through the setters, from the pushes below.
const Getters entry{{.type = InfoType::TECH, .question = asks("getTechFinishedInfo")},
                    {.type = InfoType::STATEBUFF, .question = asks("getStateBuff"), .after = {EventName::VIP_CHIEF}},
                    {.type = InfoType::BUFF_SVC, .question = asks("getSvcBuffInfo")},
                    {.type = InfoType::BUFF_USER, .question = asks("getUserBuffInfo"), .after = {EventName::PLAYER_BUFFADD}},
                    {.type = InfoType::ALL_BUFF, .parts = {InfoType::BUFF_SVC, InfoType::BUFF_USER}},
                    {.type = InfoType::BUFF_SOLDIER_MILITARY},
                    {.type = InfoType::BUFF_SOLDIER_MUNITION}};

const Loads listening{Loads::START, [] {
                        Scope& session = ::session();
                        onDecoded(session, EventName::BUFF_PUSH, [](const Json& buffs) { changing(InfoType::BUFF_SVC) = buffs; });
                        onDecoded(session, EventName::USER_BUFF_PUSH, [](const Json& buffs) {
                          // Stored before the event goes out, so that its listeners read the new
                          // buffs.
                          changing(InfoType::BUFF_USER) = buffs;
                          EventCenter::dispatchEvent(EventName::USER_BUFF_PUSH_CHANGE);
                        });
                        onDecoded(session, EventName::USER_SOLDIERMILITARYBUFF_PUSH, Uinfo::setMilitarySoldierBuff);
                        onDecoded(session, EventName::USER_SOLDIERMUNITIONBUFF_PUSH, [](const Json& buffs) {
                          // The player's buffs are fetched anew first, and the munition list is
                          // set when that ends, whether or not it succeeded. The lambda keeps a
                          // copy of the list because it runs after the push has been handled.
                          refetch(::session(), {InfoType::BUFF_USER}, [buffs](bool) { Uinfo::setMunitionSoldierBuff(buffs); });
                        });
                      }};

}  // namespace

int Uinfo::getMaxTidByTtype(int type) {
  Tech best;
  eachTech(type, [&](const Tech& tech) {
    // Only a higher level takes over, so among equal levels the first one stays.
    if (!best || tech.level() > best.level()) best = tech;
  });
  return best.id();
}

// Looks for the highest value, which need not belong to the technology of the highest level.
// Starting at 0, it doesn't return a negative one.
int64_t Uinfo::getMaxValueByTtype(int type) {
  int64_t best = 0;
  eachTech(type, [&](const Tech& tech) { best = std::max(best, tech.value()); });
  return best;
}

// Each group holds buffs by type, with the value in place 1 and the end in place 2. A buff that
// ends this very second no longer counts.
int64_t Uinfo::getBuffSumByType(int type) {
  int64_t sum = 0;
  for (const Json& group : kept(InfoType::BUFF_SVC))
    if (const Json buff = group.el(type); buff.el(2).whole() > getSvcTime()) sum = plus(sum, buff.el(1).whole());
  return sum;
}

int64_t Uinfo::getUserBuff(int type) {
  int64_t sum = 0;
  for (const Json& row : kept(InfoType::BUFF_USER))
    if (const UserBuff buff{row}; buff.type() == type && buff.end() > getSvcTime()) sum = plus(sum, buff.value());
  return sum;
}

// The clock isn't asked here, unlike in getUserBuff(). At time 100, buffs ending at 90 and 200
// give 90, though only the second still adds to the sum. While first is 0, any matching buff is
// taken.
int64_t Uinfo::getUserBuffEndTime(int type) {
  int64_t first = 0;
  for (const Json& row : kept(InfoType::BUFF_USER))
    if (const UserBuff buff{row}; buff.type() == type && (first == 0 || buff.end() < first)) first = buff.end();
  return first;
}

// Goes by the buff's id, not by its type as the two functions above do, and gives an empty array
// when nothing fits.
Json Uinfo::getUserBuffById(int id) {
  Json all = Json::array();
  for (const Json& row : kept(InfoType::BUFF_USER))
    if (const UserBuff buff{row}; buff.id() == id && buff.ran()) all.add(row);
  return all;
}

bool Uinfo::hasThisAbility(int hero, int skill, int quality) {
  const Json books = kept(InfoType::HERO_BOOK).el(hero), row = ConfigData::find("military_books_ability", skill, quality);
  // Hero 0 wears no books, so callers may pass it for nobody.
  if (!hero || !books || !row) return false;
  const int64_t needed = row["mb_ability_id_need"].whole();
  // Some skills build on another one. If 12 needs 7, then 7 must be in the first book and 12 in
  // the second; the other way round doesn't count. A skill that needs nothing is looked for in the
  // first book alone.
  return needed ? hasSkill(books.el(1), needed) && hasSkill(books.el(2), skill) : hasSkill(books.el(1), skill);
}

// The value is handed on as it is, in seconds, without the division that the rates below go
// through.
int64_t Uinfo::getReducePerComb(int quality) { return quality >= 1 && quality < std::ssize(kForging) ? getMaxValueByTtype(kForging[quality]) : 0; }
double Uinfo::getReducePerBuild() { return rateOf(ConfigData::find("tech", getMaxTidByTtype(kBuildingTime)), "tvalue"); }
double Uinfo::getReducePerTech() { return rateOf(activeVip(), "tech_res_rate"); }
double Uinfo::getReducePerWorkShop() { return static_cast<double>(getMaxValueByTtype(kWorkshop)) / kWhole; }

double Uinfo::getIncreasePerCollect(int landType, int hero) {
  constexpr int kEverywhere = 1000;                        // buffs of all lands; 1001 and on for each kind
  const bool isField = landType >= kFirstLand && landType <= kLastLand;
  // Land 303 reads the buffs 1000 and 1000 + 303 - 301 + 1 = 1003. For what isn't a field both
  // types become 0.
  const int everywhere = isField ? kEverywhere : 0, here = isField ? kEverywhere + landType - kFirstLand + 1 : 0;
  const int64_t buffs = plus(getBuffSumByType(everywhere), getBuffSumByType(here));
  // Buffs of 500 and 300 with a technology of 1200 make 2000, which is 0.2.
  double rate = static_cast<double>(plus(buffs, getMaxValueByTtype(kGathering))) / kWhole;
  // The stronger skill is tried first and shuts out the weaker, so a hero adds 1 or 0.5 but not
  // both.
  if (hasThisAbility(hero, BookSkill::GET_RES_UPDATE_MORE))
    rate += 1;
  else if (hasThisAbility(hero, BookSkill::GET_RES_UPDATE))
    rate += 0.5;
  return BattleSeasonOperate::isImperialCity() ? rate + Uinfo::hasSpecialBuilding(kFeteRoom, landType) / 100 : rate;
}

double Uinfo::getIncreasePerSoldier(int troop) {
  constexpr int kAllTroops = 3000;                         // buffs for them; 3001 and on for each
  // Has to come before kHiring is read, since the troop is its index.
  if (troop < SoldierType::FOOT || troop > SoldierType::RIDER) return 0;
  const int talent = VIP_TALENT_TYPE::EMPLY_SPEED;
  const int64_t buffs =
      std::max(plus(getBuffSumByType(kAllTroops), getBuffSumByType(kAllTroops + troop)), getUserBuff(USER_BUFF_TYPE::EMPLOY_SOLDIER_ADD));
  // The talent's rate is added as it comes, while technology, VIP and buffs are divided by kWhole.
  return rateOf(ConfigData::find("tech", getMaxTidByTtype(kHiring[troop])), "tvalue") + rateOf(activeVip(), "soldier_rate") +
         (UinfoInterface::checkVipTalentActive(talent) ? UinfoInterface::getVipTalentRate(talent) : 0) + static_cast<double>(buffs) / kWhole;
}

void Uinfo::setMilitarySoldierBuff(Json list) { changing(InfoType::BUFF_SOLDIER_MILITARY) = std::move(list); }
void Uinfo::setMunitionSoldierBuff(Json list) { changing(InfoType::BUFF_SOLDIER_MUNITION) = std::move(list); }

Runs Uinfo::getMillitarySoldierBuffAdd() {
  // Buff type and the percentage shown for it: 315 reads as +100%. Types that aren't listed are
  // passed over, and without a listed one the text stays empty.
  constexpr std::pair<int, int> kPercent[] = {{313, 50}, {314, 50}, {315, 100}, {316, 150}, {317, 200}, {318, 300}};
  namespace Light = LightWindowTxtColor;
  Runs text;
  for (const Json& buff : kept(InfoType::BUFF_SOLDIER_MILITARY)) {
    const auto percent = std::ranges::find(kPercent, buff["type"].as<int>(), &std::pair<int, int>::first);
    if (percent == std::end(kPercent)) continue;
    // The buff holds its end, so an end of 1000 at time 940 leaves 60 seconds to show.
    const std::string left = timeText(buff["ts"].whole() - getSvcTime(), TimeText::LongClock);
    text = runs("每分钟募兵数量|+{1}%|  持续时间|{2}", {Light::CUSTOM, Light::GREEN, Light::CUSTOM, Light::GREEN}, {percent->second, left}, 30);
  }
  return text;
}
