/*
 * Keeps the table that ties the number of a push to its event and to the way its payload travels.
 * It begins as a copy of kPushes, and modules add their own rows through Push. findPush goes from
 * number to row when a push arrives; numberOf goes back from event to number.
 */
#include "game/net/pushes.h"

namespace {

using enum Carries;
// A row without a third member carries Nothing: its listeners get no payload even if the server
// sends one. Text and Value must match what is sent: [52, "{}"] reaches listeners as an object
// because its row says Text, and would stay a string with Value. Numbers must differ, as findPush
// stops at the first match and Push checks only the rows that modules add.
constexpr auto kPushes = [] {
  using namespace EventName;
  // clang-format off
  return std::to_array<KnownPush>({
    {1, WORLD_BOSS_UPD}, {2, TASK_PUSH, Value}, {3, NEW_MAIL, Value}, {4, WILD_BATTLE_WIN_LV, Value}, {5, POS_MAP}, {6, AREA_MAP},
    {7, CASTLE_ATK_DEF_INFO, Text}, {8, ACTIVITY}, {9, TASK_LEVEL_UP_PUSH}, {10, CPT_WAR_UPD, Value}, {11, CPT_WAR_RFSH, Value},
    {12, CPT_WAR_CHG, Value}, {13, NEW_CRSD, Value}, {14, RESOURCE_UPDATE, Value}, {15, ACT_CHARGE, Value}, {16, VIP_CHIEF, Value},
    {17, ON_WALL_CHANGE, Value}, {18, STATE_LV_UP}, {19, MAP_CLOSE, Value}, {20, CPT_CITY_AREA}, {21, FLY_AWAY, Value}, {22, TREAT_MOVE, Value},
    {23, GENERAL, Value}, {24, GENERAL_GONE}, {25, PUSH_STATE_TASK_UPDATE, Value}, {26, PUSH_STATE_TASK_CHANGE, Value},
    {27, PUSH_STATE_BATTLE, Value}, {28, PUSH_CITY_BATTLE, Value}, {30, UPDATE_FREE_UNLOCK_BUILDING_TEAM, Value}, {31, SEASON_PUSH, Value},
    {32, BUFF_PUSH, Value}, {33, USER_BUFF_PUSH, Value}, {37, USER_SOLDIERMUNITIONBUFF_PUSH, Value}, {38, USER_SOLDIERMILITARYBUFF_PUSH, Value},
    {40, PUSH_ZHANLI, Value}, {41, PUSH_BUILDING_OPEN_TASK, Value}, {42, PUSH_BUILDING_OPEN_PVE, Value}, {43, UPD_TASK_INFO, Value},
    {44, RESFIELD_UPDATE}, {45, GET_NEW_MONST_LOOT, Value}, {46, STATE_OFFICER_VOTE, Value}, {47, AUTO_DEFENSE, Value}, {48, REBUILD_HELP, Value},
    {49, RESOURCE_UPDATE_ABS, Value}, {50, GET_SYS_STAGING_DATA, Value}, {51, ACT139_PUSH, Value}, {52, ITEMS_UPDATE, Text}, {53, ACT139_ITEM_PUSH},
    {54, SOLDIER_UPDATE}, {55, QUICKEN_ITEM_UPDATE, Value}, {56, MYS_PLACE_UPDATED}, {57, DEFEND_HERO_INFO}, {58, REDSPOT_UPDATE, Text},
    {59, ACT145_PUSH}, {60, ACT168_PUSH}, {61, PUSH_GOLD_UPDATE}, {62, PUSH_STARDUST_UPDATE}, {63, PUSH_SIMPLE_TIP, Value},
    {71, UPDATE_HERO_INFO_BY_SON}, {81, AVOID_LONG_GAME_TIME, Text}, {90, EXP_EVERYDAY, Value}, {100, CPT_WAR_REPORT, Value},
    {101, CPT_WAR_COUNT_INFO_CHG, Value}, {102, CPT_WAR_MY_HERO_CHG, Value}, {103, CPT_WAR_WAR_CITY_CHG, Value}, {104, CPT_WAR_UPD_LOCAL_HERO, Value},
    {105, STATE_OFFICIALPOS_REFRESH, Value}, {179, ACT179_PUSH, Value}, {184, ACT184_PUSH, Value}, {193, ACT193_PUSH}, {198, ACT198_PUSH},
    {201, AREA_NEW_ARMY_PATH, Value}, {202, AREA_REMOVE_ARMY_PATH, Value}, {300, FRIEND_APPLY, Value}, {401, GET_CABINET_OPEN_LV, Value},
    {501, NEW_CAPITAL_UPDATE, Value}, {511, NEW_CAPITAL_ELECTION_VOTE, Value}, {521, CPT_CITY_LV_CHANGE, Value}, {531, STATE_INDEPENDENCE, Value},
    {541, PUSH_STATE_CHANGE_NAME, Value}, {600, CHECK_GAME_CHEAT}, {601, MOVE_CASTLE_ATWAR, Value}, {1651, BE_BROTHER_PEOPLE_NUM_CHANGED, Text},
    {1652, BE_BROTHER_REWARD_PUSH, Value}, {1761, ACT_BOSS_BLOOD_CHANGE, Value},
  });
  // clang-format on
}();

// The vector is made at the first call, so a Push constant in another source file can use it
// whatever the order in which static objects are built. kPushes is constexpr and therefore ready
// by then.
std::vector<KnownPush>& pushes() {
  static std::vector<KnownPush> all(kPushes.begin(), kPushes.end());   // modules enter theirs before main() starts
  return all;
}

}  // namespace

// The pointer leads into the vector, so a Push made later may leave it dangling. Keep the number
// rather than the pointer.
const KnownPush* findPush(int number) {
  const auto known = std::ranges::find(pushes(), number, &KnownPush::number);
  return known == pushes().end() ? nullptr : &*known;
}

// A number that is taken throws: 14, for example, belongs to RESOURCE_UPDATE. For a constant at
// namespace scope nobody can catch that, and the program ends at its start. Only the number is
// checked, not the event.
Push::Push(int number, Event event, Carries carries) {
  if (findPush(number)) throw std::logic_error(fmt::format("two pushes have the number {}", number));
  pushes().push_back({number, event, carries});
}

// ITEMS_UPDATE gives 52. If an event has several rows, the first one counts. An event without a
// row is a mistake in the program, not in the data, hence the throw.
int numberOf(Event event) {
  const auto known = std::ranges::find(pushes(), event, &KnownPush::event);
  if (known == pushes().end()) throw std::logic_error(fmt::format("no push is called {}", event.name));
  return known->number;
}
