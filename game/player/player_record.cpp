// What the server says of the player himself and of what he is to do: how it is fetched, and the pushes that keep it current.
#include "engine/log.h"
#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/platform/platform.h"
#include "game/platform/talking_data.h"
#include "game/platform/user.h"
#include "game/player/getters.h"
#include "game/player/kept.h"
#include "game/player/player_info.h"
#include "game/player/treasure.h"
#include "game/player/uinfo.h"
#include "game/player/uinfo_interface.h"

namespace {

using namespace InfoType;
using EventCenter::dispatchEvent;

struct State {
  Scope& session;
  // Written by withClock and read by initPlayerInfo, which needs it to make sense of the server's
  // time.
  int64_t playerAsked = 0;                                 // when, by the clock of the device
};
SessionState<State> my;

// The time is taken when the question is put, not when the entry is set up, because the inner
// lambda runs afresh for each request. It holds a view of the command, so only text that lasts,
// such as a literal, may be passed.
auto withClock(std::string_view command) {                 // it brings the player's record, and with it the time of the server
  return [=](const Json&) {
    my->playerAsked = deviceTime();
    return Request(command).quiet();
  };
}

// Must run while the old record is still kept. Without an old one it tells nothing, so the first
// record brings no toast; a VIP level that is equal or lower ends it before the toast, too.
void comparePlayerInfo(const Json& newInfo) {              // what the player is told of a new record
  const Json& old = kept(PLAYER);
  if (!old.size()) return;
  // Delayed until initPlayerInfo has gone on to setTiliInfo; sent at once, the event would reach
  // listeners before the new stamina is handed over.
  if (newInfo["u_tili"].whole() != PlayerInfo::getTili()) my->session.after(0, [] { dispatchEvent(EventName::UPDATE_TILI); });
  if (newInfo["vip"].whole() <= old["vip"].whole()) return;
  dispatchEvent(EventName::BUILDING_TEAM_UPDATE);
  tell(Tell::Toast, runs("VIP等级提升至|VIP{1}", {Colors::GREEN, Colors::GOLD}, {newInfo["vip"]}));
}

// of: false for a change that the screens shall not play
void initPlayerInfo(const Reply& reply, const Json& of) {
  const Json record = reply.el(2);
  if (!record.size()) return;                              // no record at all: the old one is better
  // No argument at all means that the screens play the change; only an explicit false keeps them
  // quiet.
  const bool show = !of || of.flag();
  comparePlayerInfo(record);
  // From here on the getters see the new record, so what follows, such as getPlayerLv() for
  // TalkingData, works with the new values.
  changing(PLAYER) = record;
  Uinfo::setSvcTime(record["server_time"].whole(), my->playerAsked);
  PlayerInfo::setTiliInfo(record, false);
  Uinfo::updatePlayerInfo(show, show);
  TalkingData::setLevel(Uinfo::getPlayerLv());
  Uinfo::checkRefreshCpt();
}

void setPhotos(const Reply& reply, const Json&) {
  // One reply fills two entries, so whoever fetches USER_PHOTO gets PHOTO_EX renewed as well.
  changing(USER_PHOTO) = reply.el(2);
  changing(PHOTO_EX) = reply.el(3);
}

// Only a 1 turns a switch on. A refusal comes here with an empty reply, which therefore turns all
// three off.
void setSwitches(const Reply& reply, const Json&) {
  const Json open = reply.el(2);
  Uinfo::Switches& switches = Uinfo::FUNCTION_ENABLE();
  switches.CDKEY = open["cdkeyOpen"].whole() == 1;
  switches.BOARD = open["rankOpen"].whole() == 1;
  switches.CHARGE_DISCOUNT = open["chargeDiscountOpen"].whole() == 1;
}

// Both lists are built anew and replace the old ones, so a task that the server no longer names
// disappears. Listeners are told after both are stored, and the event carries only the tasks of
// the world.
void setTasks(const Reply& reply, const Json&) {           // those of the world stand apart
  constexpr int kOfTheWorld = 10;
  Json own = Json::array(), ofTheWorld = Json::array();
  for (const Json& task : reply.el(2)) (task["gtype"].whole() == kOfTheWorld ? ofTheWorld : own).add(task);
  changing(TASK) = own;
  changing(WORLD_MISSION) = ofTheWorld;
  dispatchEvent(EventName::WORLD_MISSION_UPD, ofTheWorld);
}

// In the order of their list: by weight, then what began first.
Json inOrder(const Json& activities) {
  Json all = Json::array();
  for (Json activity : activities) {
    // The weight comes from the client's table by aid and overwrites one that the server may have
    // sent.
    activity.set("weight", ConfigData::find("act_weight", activity["aid"].whole())["weight"].whole());
    all.add(activity);
  }
  // Weight 5 stands before 3; at equal weight, a start at 100 comes before one at 200. The aid
  // settles what is still equal, so that the order doesn't change from one fetch to the next.
  rows::sort(all, {{"weight", Down}, {"startts", Up}, {"aid", Up}});
  return all;
}

void setActivities(const Reply& reply, const Json&) {
  Json all = inOrder(reply.el(2));
  // Sorted apart and added behind the others, so even the heaviest announced activity follows the
  // lightest of the first list. isPre tells them apart once they share one list.
  for (Json announced : inOrder(reply.el(3))) {
    announced.set("isPre", 1);
    all.add(announced);
  }
  changing(ACTIVITY) = all;
}

// Each reply answers for one mission, whose number serves as the field. Setting that field alone
// keeps the answers for the other missions.
void setMission(const Reply& reply, const Json& mission) { changing(MISSION_STATE).set(mission.text(), reply.el(2).whole()); }
void setDig(const Reply& reply, const Json&) { keepMyDig(reply.el(5)); }

// Each row ties a kind of information to the question that fetches it and, where given, to the
// function that stores the reply. A store function may fill further kinds, as setTasks and
// setPhotos do, so a change to one can touch entries that have no row of their own here.
const Getters entry{{.type = PLAYER,
                     .question = withClock("getPlayerInfo"),
                     .store = initPlayerInfo,
                     .after = {EventName::PUSH_GOLD_UPDATE, EventName::EXP_EVERYDAY}},
                    {.type = USER_LOADING, .question = withClock("getUserLoadingInfo"), .store = takeBundle},
                    {.type = USER_PHOTO, .question = [](const Json&) { return Request("getUserPhotoEx", User::uid).quiet(); }, .store = setPhotos},
                    {.type = Language, .question = [](const Json&) { return Request("checkChatTranslateSupport").wait(Wait::Box); }},
                    {.type = SVC_FUNC, .question = asks("getServerInfoOpen"), .store = setSwitches, .refused = [] { setSwitches({}, {}); }},
                    {.type = FIXED_INCOME, .question = asks("getBaseRewardCfg")},
                    {.type = FRIEND_APPLY},
                    {.type = BAG_LOCK, .question = asks("getUserLockInfo")},
                    {.type = CABINET_OPEN_LV, .question = asks("getMilitaryOpenInfo"), .whole = true},

                    {.type = TASK, .question = asks("getAllTaskInfo"), .store = setTasks},
                    {.type = NOTTASKGUIDE, .question = asks("getGuide2Step")},
                    {.type = MISSION_STATE,
                     .question = asksOf("checkGuideFinished"),
                     .store = setMission,
                     .parts = {{MISSION_STATE, 40}, {MISSION_STATE, 135}, {MISSION_STATE, 250}}},
                    {.type = ACTIVITY,
                     .question = asks("getAllActivity"),
                     .store = setActivities,
                     .after = {EventName::ACTIVITY, EventName::ACT139_PUSH, EventName::ACT179_PUSH, EventName::ACT184_PUSH, EventName::ACT193_PUSH,
                               EventName::ACT198_PUSH}},
                    {.type = MY_DIG, .question = asks("getUserStateDinner"), .store = setDig},
                    {.type = DIG_TREASURE, .question = asks("getDigScore")},
                    {.type = MONST_LOOT, .question = asks("getAllWildDropInfo")},
                    {.type = WORLD_AREAS, .question = asks("getWorldMap"), .after = {EventName::STATE_LV_UP}},
                    {.type = WILD_WINS, .question = asks("getWildBattleWinLv"), .after = {EventName::PROCESS_ACTIVE}}};

// What the server says in a single word.
constexpr std::pair<std::string_view, Event> kWords[] = {{"mail", EventName::NEW_SYS_MAIL},
                                                         {"updateRes", EventName::RES_FIELDS_UPDATE},
                                                         {"heroBack", EventName::HERO_BACK},
                                                         {"autoBuilding", EventName::AUTO_BUILDING}};
void onWord(const Json& data) {
  // The same event brings other data, too; whatever isn't marked PUSH_USER is left alone.
  if (data.el(1).whole() != ProtocolReceive::PUSH_USER) return;
  const std::string said = data.el(2).text();
  for (const auto& [word, event] : kWords)
    if (said == word) dispatchEvent(event);
  // "thirdpay_a_12_30" has the four parts needed: "a" and 30 go to the log of the platform, 12 to
  // the server with logMolPay. With any other number of parts nothing is logged.
  if (const std::vector<std::string> payment = fields(said, '_'); payment.size() == 4 && payment[0] == "thirdpay") {   // by way of others
    Platform::logThirdPay(payment[1], Json(payment[3]).whole());
    ask(my->session, Request("logMolPay", Json(payment[2]).whole()).quiet());
  }
}

const Loads listening{Loads::START, [] {
                        Scope& session = my->session;
                        session.on(EventName::CHAT_DATA, onWord);
                        // What may have changed while the game was in the background is asked for
                        // again, in one go.
                        session.on(EventName::PROCESS_ACTIVE, [](const Json&) {
                          PlayerInfo::refreshTili(my->session);
                          refetch(my->session, {PLAYER, MAIL_SHARE, RESOURCE, HERO, BUFF_USER});
                        });
                        session.on(EventName::UPD_TASK_INFO, [](const Json&) {
                          refetch(my->session, {TASK}, [](bool ok) {
                            // The event carries the list just fetched; after a failed fetch it
                            // isn't sent, so nobody takes the old tasks for new ones.
                            if (ok) dispatchEvent(EventName::NOW_UPD_YOUR_TASK, kept(TASK));
                          });
                        });
                        session.on(EventName::PUSH_ZHANLI, [](const Json& power) {
                          // Dropped while there is no record: one made of upower alone would have
                          // a size, and comparePlayerInfo would compare the first real record with
                          // it.
                          if (kept(PLAYER).size()) changing(PLAYER).set("upower", power.whole());
                        });
                        session.on(EventName::MAP_CLOSE, [](const Json& castleId) { changing(PLAYER).set("castle_id", castleId.whole()); });
                        onDecoded(session, EventName::MOVE_CASTLE_ATWAR, [](const Json& move) { changing(PLAYER).set("move_castle_at_war", move); });
                        // The push brings the whole entry, so it replaces the old one without
                        // another question.
                        onDecoded(session, EventName::WILD_BATTLE_WIN_LV, [](const Json& wins) { changing(WILD_WINS) = wins; });
                        onDecoded(session, EventName::GET_CABINET_OPEN_LV, [](const Json& levels) {
                          // Only field "5" changes and the other levels stay. It is stored before
                          // the event, so that listeners already find it.
                          changing(CABINET_OPEN_LV).set("5", levels);
                          dispatchEvent(EventName::INVOKE_NOT_TASK_GUIDE, Json::map({{"dwGuideType", 1}, {"lpParam", BuildingType::COUNSELLOR}}));
                        });
                      }};

}  // namespace

void UinfoInterface::initEvents() {
  // Runs whatever is registered for START, the listening above included, each in a guarded call of
  // its own.
  for (const Fn& listen : Loads::of(Loads::START)) Errors::guarded("listening", listen);
}

void keepMyDig(const Json& record) {
  // An empty record leaves the kept one as it is; setDig relies on this when the reply has nothing
  // in its element 5.
  if (record) changing(MY_DIG) = record;
}
