/*
 * Hands out the kept records of the player and looks after the kinds that need no rules of their
 * own. The getters in the table say how such a kind is asked for and after which events. The
 * listeners, added when a session starts, take what the server pushes: either a record is changed
 * in place or an event is dispatched for others to act on.
 */
#include "game/player/records.h"

#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/platform/platform.h"
#include "game/player/building.h"
#include "game/player/getters.h"
#include "game/player/kept.h"
#include "game/player/player_events.h"

Json Uinfo::getInfoFromLocal(InfoType::Id type, const Json& of) {
  const Json& info = kept(type);
  // Only a lookup with a position goes this way; without one the whole record is returned at the
  // end, as for other kinds.
  if (type == InfoType::RESOURCE_BUILDING && of) return PropertyInfo::getResBuildingInfoByPos(of.as<int>());
  // These kinds are keyed by number, so a part picks one entry and no part gives them all.
  if (type == InfoType::EQUIP || type == InfoType::HEROSEASONTREASURE || type == InfoType::HERO_BOOK || type == InfoType::HERO_SON)
    return of ? info.el(of.whole()) : info;
  return info;
}

// Those that have no rules of their own.
namespace {

using namespace InfoType;
using EventCenter::dispatchEvent;

const Getters entry{{.type = Language, .question = [](const Json&) { return Request("checkChatTranslateSupport").wait(Wait::Box); }},
                    {.type = FIXED_INCOME, .question = asks("getBaseRewardCfg")},
                    {.type = FRIEND_APPLY},
                    {.type = BAG_LOCK, .question = asks("getUserLockInfo")},
                    {.type = CABINET_OPEN_LV, .question = asks("getMilitaryOpenInfo"), .whole = true},
                    {.type = WORLD_AREAS, .question = asks("getWorldMap"), .after = {EventName::STATE_LV_UP, EventName::PROCESS_ACTIVE}},
                    {.type = WILD_WINS, .question = asks("getWildBattleWinLv"), .after = {EventName::PROCESS_ACTIVE}}};

// What the server says in a single word.
constexpr std::pair<std::string_view, Event> kWords[] = {{"mail", EventName::NEW_SYS_MAIL},
                                                         {"updateRes", EventName::RES_FIELDS_UPDATE},
                                                         {"heroBack", EventName::HERO_BACK},
                                                         {"autoBuilding", EventName::AUTO_BUILDING}};
void onWord(const Json& data) {
  // Element 1 tells what the message is for and element 2 holds the word; messages for other uses
  // are ignored.
  if (data.el(1).whole() != ProtocolReceive::PUSH_USER) return;
  const std::string said = data.el(2).text();
  for (const auto& [word, event] : kWords)
    if (said == word) dispatchEvent(event);
  // Four fields are required before any is read. "thirdpay_x_7_30" logs "x" with 30 on the
  // platform and sends 7 to the server. None of the words above has an underscore, so none of them
  // gets in here.
  if (const std::vector<std::string> payment = fields(said, '_'); payment.size() == 4 && payment[0] == "thirdpay") {   // by way of others
    Platform::logThirdPay(payment[1], Json(payment[3]).whole());
    ask(session(), Request("logMolPay", Json(payment[2]).whole()).quiet());
  }
}

const Loads listening{Loads::START, [] {
                        session().on(EventName::CHAT_DATA, onWord);
                        // The push carries the complete record, so the old one is replaced.
                        onDecoded(session(), EventName::WILD_BATTLE_WIN_LV, [](const Json& wins) { changing(WILD_WINS) = wins; });
                        onDecoded(session(), EventName::GET_CABINET_OPEN_LV, [](const Json& levels) {
                          // Only the entry "5" is replaced; the rest of the kept reply stays,
                          // since this kind keeps the whole of it.
                          changing(CABINET_OPEN_LV).set("5", levels);
                          dispatchEvent(EventName::INVOKE_NOT_TASK_GUIDE, Json::map({{"dwGuideType", 1}, {"lpParam", BuildingType::COUNSELLOR}}));
                        });
                      }};

}  // namespace
