/*
 * Turns the server's pushes into changes of the kept infos, new requests and local events.
 * UinfoInterface::initEvents hooks the handlers to the session: some refetch whole infos by the
 * kRefetches table, others write the pushed data straight into the store, and single words on
 * CHAT_DATA are passed on as events that may run through the same table. The session's State holds
 * the times that WORLD_TIME_CLICK checks, for the guards' refill and the daily map step.
 */
#include "game/net/pushes.h"

#include "engine/time.h"
#include "game/core/not_built.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/net/ask.h"
#include "game/net/message_handler.h"
#include "game/platform/user.h"
#include "game/player/hero_operate.h"
#include "game/player/player_info.h"
#include "game/player/refetch.h"
#include "game/player/uinfo.h"
#include "game/player/uinfo_interface.h"
#include "game/state/season.h"
#include "game/state/state_info.h"
#include "game/state/state_look.h"
#include "game/ui/countdown.h"

namespace {

using namespace EventName;
using InfoType::Id;
using Uinfo::kept;

// The wall gives its heroes new soldiers at a time that the server has named.
void refillGuards() {
  // The reply's rows are matched to the known guards by h_id; a guard missing from it keeps his
  // old defend_info. DEFEND_INFO, replaced at the end, is where WORLD_TIME_CLICK reads the next
  // deadline.
  ask(session(), Request("updateHeroWallDefendInfo").wait(Wait::Quiet).tell(Tell::Silent).once(), [](const Reply& reply) {
    Json guards = Json::array();
    for (Json guard : kept(InfoType::DEFEND_HERO)) {
      if (const Json info = rows::find(reply.el(3), "h_id", guard["h_id"].whole())) guard.set("defend_info", info);
      guards.add(guard);
    }
    kept(InfoType::DEFEND_HERO) = guards;
    kept(InfoType::DEFEND_INFO) = reply.el(2);
  });
}

struct State {
  Scope& session;
  Deadline guards{session, refillGuards};
  int64_t mapStepTime = 0;                                 // when the world's step was last fetched
};
SessionState<State> my;

// After these events the server knows more than we do.
const std::pair<Event, std::vector<Id>> kRefetches[] = {
    {VIP_CHIEF, {InfoType::STATEBUFF}},
    {HERO_BACK, {InfoType::HERO, InfoType::RES_HERO, InfoType::SOLDIERS}},
    {CPT_WAR_UPD_LOCAL_HERO, {InfoType::HERO, InfoType::SOLDIERS}},
    {REFRESH_SOLDIERS, {InfoType::SOLDIERS}},
    {SOLDIER_UPDATE, {InfoType::HERO, InfoType::SOLDIERS}},
    {STATE_LV_UP, {InfoType::STATE}},
    {PUSH_GOLD_UPDATE, {InfoType::PLAYER}},
    {DEFEND_HERO_INFO, {InfoType::DEFEND_HERO}},
    {UPDATE_HERO_INFO_BY_SON, {InfoType::HERO, InfoType::DOWN_HERO, InfoType::RES_HERO, InfoType::DEFEND_HERO}},
    {PLAYER_BUFFADD, {InfoType::BUFF_USER}},
    {BUILDING_FINISH, {InfoType::BUILDING}},
    {EXP_EVERYDAY, {InfoType::PLAYER}},
    {FLY_AWAY, {InfoType::ALL_HERO}},
    {EventName::ACTIVITY, {InfoType::ACTIVITY}},
    {PROCESS_ACTIVE, {InfoType::PLAYER, InfoType::MAIL_SHARE, InfoType::RESOURCE, InfoType::HERO, InfoType::BUFF_USER}},
};

// Heard by what is still to come; each takes its line with it.
constexpr std::pair<Event, const char*> kToCome[] = {{BE_BROTHER_REWARD_PUSH, "BeBrothers"},
                                                     {BE_BROTHER_PEOPLE_NUM_CHANGED, "BeBrothers"},
                                                     {STATE_LV_UP, "std_getWorldMap"},
                                                     {CPT_WAR_UPD_LOCAL_HERO, "BattleInfoManager"},
                                                     {GENERAL, "GeneralTalk"},
                                                     {REDSPOT_UPDATE, "ActivityList"},
                                                     {NEW_CAPITAL_UPDATE, "MapModNext"},
                                                     {CPT_CITY_LV_CHANGE, "MapModNext"}};

// What the server says in a single word.
constexpr std::pair<std::string_view, Event> kWords[] = {
    {"mail", NEW_SYS_MAIL}, {"updateRes", RES_FIELDS_UPDATE}, {"heroBack", HERO_BACK}, {"autoBuilding", AUTO_BUILDING}};
void onWord(const Json& data) {
  // Other traffic on CHAT_DATA is left alone. "heroBack" becomes HERO_BACK, which in turn
  // refetches heroes and soldiers by kRefetches; an unknown word does nothing.
  if (data.el(1).whole() != ProtocolReceive::PUSH_USER) return;
  for (const auto& [word, event] : kWords)
    if (data.el(2).text() == word) EventCenter::dispatchEvent(event);
}

// The call is moved into the handler, as it has to live as long as the subscription. A detail that
// decodes to nothing does not reach it.
void onDecoded(Event event, std::function<void(const Json&)> call) {
  my->session.on(event, [call = std::move(call)](const Json& detail) {
    if (const Json value = decoded(detail)) call(value);
  });
}

// "120,-500,0,3": silver, wood, food, iron.
void addResources(const Json& detail) {
  int type = ResType::COIN;
  for (const std::string& change : fields(detail.text(), ','))
    if (type <= ResType::METAL) PropertyInfo::addResInfoByType(type++, Json(std::round(Json(change).real())).whole());
}
void setResources(const Json& detail) {
  int type = ResType::COIN;
  for (const int64_t amount : numbers(detail.text())) PropertyInfo::setResInfoByType(type++, amount);
  EventCenter::dispatchEvent(RESOURCE_INFO_UPDATED);
}

// A row of numbers, each for a field of what is known of the state's independence.
void setIndependence(const Json& detail, std::initializer_list<const char*> names) {
  const std::vector<int64_t> values = numbers(detail.text());
  Json& info = kept(InfoType::STATEINDEPENDENCE);
  // Stops at the shorter of the two, so a short row leaves the later fields as they were. "1,0,55"
  // on STATE_INDEPENDENCE sets state_independent to 1, change_state_reign_title_count to 0 and
  // uchief to 55, the last one in PLAYER.
  for (size_t i = 0; i < std::min(values.size(), names.size()); ++i) {
    const std::string_view name = names.begin()[i];
    (name == "uchief" ? kept(InfoType::PLAYER) : info).set(name, values[i]);
  }
  // Read from the store, so a row too short to bring is_enthrone still counts if an earlier one
  // set it to 1.
  if (info["is_enthrone"].whole() == 1) notBuilt("StateGuideManager");
}

std::string dateAndTime(int64_t stamp) {
  const Time::Calendar at = Time::calendar(stamp);
  const auto two = [](int number) { return fmt::format("{:02}", number); };
  return tr("{1}年{2}月{3}日 {4}:{5}:{6}", {at.year, two(at.month), two(at.day), two(at.hour), two(at.minute), two(at.second)});
}

void playTime(const Json& notice) {
  // Whole hours, rounded down: 12600 seconds are 3.
  const int64_t hours = notice["online_ts"].whole() / 3600, next = notice["next_enable_login_ts"].whole();
  const auto say = [](const Runs& text, Fn then) { yesno(my->session, {.text = text, .no = nullptr}, std::move(then)); };
  // A login time still ahead means the player is locked out: the flag is raised before he answers,
  // and confirming logs him out. Otherwise the notice just warns, and confirming does nothing.
  if (next > serverTime()) {
    User::anti_addiction = true;
    const char* const text =
        "您今日累计游戏时间已经超过{1}小时，您在一段时间内将无法登陆游戏，您下次可以登陆的时间为{2}，请合理安排游戏时间，点击“确定”即可退出游戏";
    return say(runs(text, {}, {hours, dateAndTime(next)}), doLogout);
  }
  const char* const soon = "您今日的游戏时间已经很长了，根据防沉迷规则，您将在10分钟后被强制下线，请提前做好准备，以免造成不必要的损失。";
  const char* const longPlayed = "您今日累计游戏时间已经超过{1}小时，请合理安排游戏时间，劳逸结合。点击“确定”即可继续游戏";
  say(runs(notice["is_advance_ten_minutes"].flag() ? soon : longPlayed, {}, {hours}), [] {});
}

void dailyMapStep() {
  constexpr int64_t kDay = 86400;
  const int64_t now = serverTime();
  // The first call notes the time without fetching: begun at 1000, a call at 87399 does nothing
  // and one at 87400 asks.
  if (!my->mapStepTime) my->mapStepTime = now;
  if (now - my->mapStepTime < kDay) return;
  // Set before the reply comes, so that the next ticks do not ask again meanwhile; after a failed
  // fetch the next try is a day away.
  my->mapStepTime = now;
  refetch(my->session, {InfoType::WORLD_MAP_STEP}, [](bool ok) {
    if (ok) EventCenter::dispatchEvent(WORLD_MAP_STEP_UPDATE);
  });
}

// "1250230,6,2": which famous city, its level, that of its capital.
void cityLevel(const Json& detail) {
  const std::vector<int64_t> values = numbers(detail.text() + ",,");
  Uinfo::setMyPlayerCptBelong(Json::map({{"castle_id", values[0]}}), true);
  // Levels 1 and 6 refetch the state: "1250230,6,2" does, "1250230,4,2" does not.
  if (values[1] == 1 || values[1] == 6) refetch(my->session, {InfoType::STATE});
}

}  // namespace

void UinfoInterface::checkWall() {
  ask(my->session, Request("getWallbuildingInfo").wait(Wait::Quiet).tell(Tell::Silent), [](const Reply& reply) {
    // Without a second element in the reply no event goes out, so listeners keep the wall as they
    // last heard of it.
    if (reply.el(2)) EventCenter::dispatchEvent(WALL_UPDATE, Json::map({{"isBroken", reply.el(4)}}));
  });
}

// To be called once for a session, since a further call would subscribe the handlers again. An
// event may have several: PROCESS_ACTIVE refreshes tili, refetches its infos and requests the
// state's tasks.
void UinfoInterface::initEvents() {
  Scope& session = my->session;
  session.on(PROCESS_ACTIVE, [](const Json&) { PlayerInfo::refreshTili(my->session); });
  // The handlers hold a reference to the table's row, which outlives this call because the table
  // is static; a local table would leave them dangling. The same goes for kToCome below.
  for (const auto& row : kRefetches)
    session.on(row.first, [&row](const Json&) {
      for (const Id type : row.second) refetch(my->session, {type});
    });
  session.on(CHAT_DATA, onWord);
  session.on(SOLDIER_UPDATE, [](const Json&) { checkWall(); });
  // The event follows a successful fetch and carries the new tasks; after a failure listeners hear
  // nothing.
  session.on(UPD_TASK_INFO, [](const Json&) {
    refetch(my->session, {InfoType::TASK}, [](bool ok) {
      if (ok) EventCenter::dispatchEvent(NOW_UPD_YOUR_TASK, kept(InfoType::TASK));
    });
  });
  session.on(PRODUCE_FINAL_END, [](const Json& production) {
    const std::string type = production["type"].text();
    if (type == ProduceType::SOLIDER_FOOT || type == ProduceType::SOLIDER_ARCHER || type == ProduceType::SOLIDER_CAVALRY ||
        type == ProduceType::SOLIDER_MILITIA)
      refetch(my->session, {InfoType::SOLDIERS});
  });
  session.on(WORLD_TIME_CLICK, [](const Json&) {
    // Given anew at every tick, because refillGuards replaces DEFEND_INFO and with it the time.
    my->guards.due(kept(InfoType::DEFEND_INFO)["ts"].whole());
    dailyMapStep();
  });
  session.on(FLY_AWAY, [](const Json&) {
    // updatePlayerCpt waits for the PLAYER reply, so the castle id is read afterwards, though it
    // runs after a failed fetch too. The event below does not wait.
    refetch(my->session, {InfoType::PLAYER}, [](bool) { Uinfo::updatePlayerCpt(Uinfo::getCastleId()); });
    EventCenter::dispatchEvent(WORLD_TIP_POS_UPDATE);
  });
  session.on(CPT_CITY_LV_CHANGE, cityLevel);
  session.on(EXP_EVERYDAY, [](const Json& heroes) {
    for (const int64_t hero : numbers(heroes.text())) HeroOperate::refreshOneHeroFromServer(Json(hero).as<int>());
  });
  onDecoded(ITEMS_UPDATE, [](const Json& items) { addItems(getRewardTable(items), Show::News); });
  session.on(BE_BROTHER_REWARD_PUSH, [](const Json& rewards) { addItems(getRewardTable(rewards), Show::Window); });
  session.on(GET_SYS_STAGING_DATA, [](const Json&) { getSysStagingData(); });

  session.on(RESOURCE_UPDATE, addResources);
  session.on(RESOURCE_UPDATE_ABS, setResources);
  session.on(PUSH_ZHANLI, [](const Json& power) {
    // With PLAYER still empty the push is dropped; otherwise a record holding nothing but upower
    // would arise.
    if (Json& player = kept(InfoType::PLAYER); player.size()) player.set("upower", power.whole());
  });
  // The names stand in the order of the pushed numbers, so moving one files values under the wrong
  // field. STATE_OFFICIALPOS_REFRESH has a shorter order of its own, beginning with uchief.
  session.on(STATE_INDEPENDENCE, [](const Json& numbers) {
    setIndependence(numbers, {"state_independent", "change_state_reign_title_count", "uchief", "state_throne_fight", "user_throne_fight",
                              "is_enthrone", "first_enthrone", "guide_step"});
  });
  session.on(STATE_OFFICIALPOS_REFRESH, [](const Json& numbers) {
    setIndependence(numbers, {"uchief", "change_state_reign_title_count", "is_enthrone", "first_enthrone", "guide_step"});
  });
  onDecoded(MOVE_CASTLE_ATWAR, [](const Json& move) { kept(InfoType::PLAYER).set("move_castle_at_war", move); });
  onDecoded(GET_CABINET_OPEN_LV, [](const Json& levels) {
    // Stored before the event, so whoever hears it finds the levels.
    kept(InfoType::CABINET_OPEN_LV).set("5", levels);
    EventCenter::dispatchEvent(INVOKE_NOT_TASK_GUIDE, Json::map({{"dwGuideType", 1}, {"lpParam", BuildingType::COUNSELLOR}}));
  });
  onDecoded(BUFF_PUSH, [](const Json& buffs) { kept(InfoType::BUFF_SVC) = buffs; });
  onDecoded(USER_BUFF_PUSH, [](const Json& buffs) {
    kept(InfoType::BUFF_USER) = buffs;
    EventCenter::dispatchEvent(USER_BUFF_PUSH_CHANGE);
  });
  onDecoded(USER_SOLDIERMILITARYBUFF_PUSH, Uinfo::setMilitarySoldierBuff);
  // The pushed buffs are set after the refetch of BUFF_USER has ended, well or badly, so its reply
  // cannot come in after them. They are captured by value, as the callback outlives the event.
  onDecoded(USER_SOLDIERMUNITIONBUFF_PUSH,
            [](const Json& buffs) { refetch(my->session, {InfoType::BUFF_USER}, [buffs](bool) { Uinfo::setMunitionSoldierBuff(buffs); }); });
  onDecoded(AVOID_LONG_GAME_TIME, playTime);
  onDecoded(WILD_BATTLE_WIN_LV, [](const Json& wins) { kept(InfoType::WILD_WINS) = wins; });

  session.on({PUSH_STATE_TASK_UPDATE, PUSH_STATE_TASK_CHANGE, PROCESS_ACTIVE}, [](const Json&) { StateInfo::requestTaskInfo(); });
  session.on(STATE_OFFICER_VOTE, [](const Json&) { StateInfo::setOfficerVoteRedPointShow(true); });
  onDecoded(NEW_CAPITAL_ELECTION_VOTE, [](const Json& news) { StateInfo::dealVoteInfo(news["info"], false); });
  onDecoded(PUSH_STATE_CHANGE_NAME, [](const Json& change) {
    // A new name is taken over while isImperialCity() holds; otherwise the push changes nothing.
    if (BattleSeasonOperate::isImperialCity()) updateStateName(change["state"].as<int>(), change["state_name"].text());
  });

  // These handlers merely report a name to notBuilt. Some of the events do real work elsewhere as
  // well: STATE_LV_UP refetches by kRefetches, and CPT_CITY_LV_CHANGE runs cityLevel.
  for (const auto& row : kToCome) session.on(row.first, [&row](const Json&) { notBuilt(row.second); });
}
