/*
 * Leads the lord through the ranks of drill, one round for each: goOn opens the camps, wins are
 * counted, goOn closes them and pays signs, and activate grants the rank and rests again. The
 * record under kOffice holds the whole state, and its status decides which call is accepted. Wins
 * come from beatDrillCamp and from a timer that arms itself anew while some are missing. Signs
 * raise a level that lowers the lord's levels asked elsewhere here.
 */
#include "server/commands/cabinet/counsellor.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/net/pushes.h"
#include "server/clock.h"
#include "server/techs.h"

namespace server {
namespace {

constexpr const char* kOffice = "counsellor";              // {mid, status, win_count, order_sign_lv, cmd_sign_count}, as clients know it
// Stored as the number in "status". The round runs Resting, Camps, Rising and back to Resting.
enum Step : int { Resting, Camps, Rising };

Json officeOf(const Player& player) { return player.world[kOffice]; }
bool isAt(const Player& player, Step step) { return officeOf(player)["status"].as<int>() == step; }
// Every write to the office in this code goes through here, one field at a time.
void keep(Player& player, const char* field, int64_t value) { player.set(kOffice, field, value); }

// The higher his commander, the less is asked of the lord.
int64_t eased(const Player& player, int64_t level) { return level + 1 - std::max<int64_t>(1, officeOf(player)["order_sign_lv"].whole()); }
// With a sign level of 1 the first entry asks for 50, with 3 it asks for 50 + 1 - 3 = 48. A level
// of 0 counts as 1, or the need would rise to 51.
Json levelsOf(const Player& player) {
  constexpr int64_t kLevels[] = {50, 60, 75, 75, 110};      // books: a cabinet of the fourth level lends them, whoever he is
  Json all = Json::map();
  for (size_t office = 0; office < std::size(kLevels); ++office) all.set(fmt::format("need_lv_{}", office + 1), eased(player, kLevels[office]));
  return all;
}

// The row after the rank he holds, with the lord's level already eased. After the last rank it is
// an empty map, which goOn recognises by its size.
Json nextRank(const Player& player) {
  Json rank = ConfigData::find("military", officeOf(player)["mid"].whole() + 1);
  if (!rank) return Json::map();
  rank.set("need_userlv", eased(player, rank["need_userlv"].whole()));
  return rank;
}
// Is 0 outside the step Camps as well as when enough are beaten, so 0 alone does not say that the
// task is done.
int64_t missingWins(const Player& player) {
  return isAt(player, Camps) ? std::max<int64_t>(0, nextRank(player)["wild_count"].whole() - officeOf(player)["win_count"].whole()) : 0;
}

// Other lords of the state fight too.
void countWin(Player& player);
// The timer calls countWin and countWin arms the timer again through await, hence the declaration
// ahead of it.
const Later allies{"drillAllies", [](Player& player, const Json&) { countWin(player); }};
// Must follow every change to the step or the count: it sets the next win of the allies, or stops
// them once none is missing.
void await(Player& player) {
  constexpr int64_t kPause = 1200;
  if (missingWins(player))
    allies.at(player, player.now() + kPause);
  else
    allies.never(player);
}
// The test keeps the count from passing what the rank asks, also when the timer and the lord both
// bring wins.
void countWin(Player& player) {
  if (missingWins(player)) keep(player, "win_count", officeOf(player)["win_count"].whole() + 1);
  await(player);
}

// Turns signs into levels, several at once if they suffice. If levels 1 and 2 need 10 and 20, then
// 35 signs at level 1 end at level 3 with 5 left. At the last level they just pile up.
void addSigns(Player& player, int64_t count) {
  const int64_t before = officeOf(player)["order_sign_lv"].whole();
  int64_t level = before, signs = officeOf(player)["cmd_sign_count"].whole() + count;
  while (ConfigData::find("lv_order_sign", level + 1) && signs >= ConfigData::row("lv_order_sign", level)["need_exp"].whole())
    signs -= ConfigData::row("lv_order_sign", level++)["need_exp"].whole();
  // Stored before the push, because levelsOf reads the sign level back from the office.
  keep(player, "order_sign_lv", level);
  keep(player, "cmd_sign_count", signs);
  if (level > before) player.push(EventName::GET_CABINET_OPEN_LV, levelsOf(player).write());
}

Json show(const Player& player) { return ok(officeOf(player), nextRank(player), levelsOf(player)); }

Json goOn(Player& player) {
  const Json rank = nextRank(player);
  if (!rank.size()) return refuse("点兵术已全部激活");
  if (isAt(player, Rising)) return refuse("请先激活点兵术");
  if (isAt(player, Resting)) {
    // The step and the count are set before await, which would otherwise see no missing wins and
    // stop the timer.
    keep(player, "status", Camps);
    keep(player, "win_count", 0);
    await(player);
    return show(player);
  }
  if (missingWins(player)) return refuse("击败的敌军不足");
  // Signs are paid for all camps of the rank together: 5 camps at 3 signs bring 15.
  addSigns(player, rank["wild_count"].whole() * rank["add_order_sign"].whole());
  keep(player, "status", Rising);
  return show(player);
}

Json activate(Player& player) {
  if (!isAt(player, Rising)) return refuse("请先完成点兵任务");
  // The level is read afresh here, so signs gained at the end of the camps already ease it.
  if (player.profile().level() < nextRank(player)["need_userlv"].whole()) return refuse("主公等级不足");
  // From here on nextRank speaks of the rank after this one.
  keep(player, "mid", officeOf(player)["mid"].whole() + 1);
  keep(player, "status", Resting);
  return show(player);
}

// Wraps an answer so that it runs behind two gates: the building's level and the third of the
// eased lord's levels. Both are checked at each call.
template <class Answer> Command::Answer whileOpen(Answer answer) {
  return [answer](Player& player, const Json&) {
    constexpr int kFrom = 3;
    const bool isOpen = player.levelOf(BuildingType::COUNSELLOR) >= kFrom && player.profile().level() >= levelsOf(player)["need_lv_3"].whole();
    return isOpen ? answer(player) : refuse("天策府尚未开放");
  };
}

// The last command is not wrapped and answers whether the cabinet is open or not.
const Command replies[] = {{"getMilitaryInfo3", whileOpen([](const Player& player) { return show(player); })},
                           {"openMilitaryTaskNextStep", whileOpen(goOn)},
                           {"activeMilitary", whileOpen(activate)},
                           {"getMilitaryOpenInfo", [](Player& player, const Json&) {
                              const Json store = Json::map({{"goods_reset_ts", player.world["bookStore"]["reset"].whole()}});
                              return ok(nextRank(player), store, Json::map({{"status", officeOf(player)["status"].whole()}}), levelsOf(player));
                            }}};

}  // namespace

int64_t drillCamps(const Player& player) { return missingWins(player) ? nextRank(player)["wild_lv"].whole() : 0; }

// A win at another level does not count. If no camp is due, level 0 matches, but countWin then
// adds nothing.
void beatDrillCamp(Player& player, int64_t level) {
  if (level == drillCamps(player)) countWin(player);
}

}  // namespace server
