/*
 * Keeps the player's own record and answers for what it says. A reply to getPlayerInfo goes to
 * initPlayerInfo, which compares it with the kept record, replaces that, and then brings the
 * clock, the stamina and the screens up to date. The getters read the kept record at each call, so
 * they follow whatever came last. The setters write a single field into it, and most of them then
 * send an event; pushes change single fields, too, or have the record fetched again.
 */
#include "game/player/lord.h"

#include "game/core/amount.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/platform/talking_data.h"
#include "game/platform/user.h"
#include "game/player/getters.h"
#include "game/player/kept.h"
#include "game/player/player_events.h"
#include "game/player/session_loading.h"
#include "game/player/stamina.h"
#include "game/player/towns.h"
#include "game/ui/colors.h"
#include "game/ui/question.h"

namespace {

using InfoType::PLAYER;

struct State {
  Scope& session;
  int64_t playerAsked = 0;                                 // when, by the clock of the device
};
SessionState<State> my;

const Json& player() { return kept(PLAYER); }
const User::Keeper keeper{[] { return player(); }, [] { refetch(session(), {PLAYER}); }};
void setPlayer(std::string_view field, Json value) { changing(PLAYER).set(field, std::move(value)); }

auto withClock(std::string_view command) {                 // it brings the player's record, and with it the time of the server
  return [=](const Json&) {
    // Noted before the request is made, so that initPlayerInfo can hand setSvcTime the server's
    // time along with the moment of asking. Both questions share this field, and it holds the
    // later one. The lambda copies only the view, so the text of the command must outlive it, as a
    // literal does.
    my->playerAsked = deviceTime();
    return Request(command).quiet();
  };
}

bool comparePlayerInfo(const Json& newInfo) {              // tells the player of a new record; whether his VIP level has risen
  const Json& old = player();
  // With nothing to compare, the first record of a session brings no toast and no VIP_UP.
  if (!old.size()) return false;
  // Put off, because initPlayerInfo calls setTiliInfo only after this function has returned; a
  // listener told at once would run before that.
  if (newInfo["u_tili"].whole() != PlayerInfo::getTili()) my->session.after(0, [] { EventCenter::dispatchEvent(EventName::UPDATE_TILI); });
  if (newInfo["vip"].whole() <= old["vip"].whole()) return false;
  EventCenter::dispatchEvent(EventName::BUILDING_TEAM_UPDATE);
  tell(Tell::Toast, runs("VIP等级提升至|VIP{1}", {Colors::GREEN, Colors::GOLD}, {newInfo["vip"]}));
  return true;
}

// of: false for a change that the screens shall not play
void initPlayerInfo(const Reply& reply, const Json& of) {
  const Json record = reply.el(2);
  if (!record.size()) return;                              // no record at all: the old one is better
  // Has to come before the record is replaced, since it reads the old one from the same place. The
  // result is carried past the replacement, so that listeners to VIP_UP already find the new
  // level.
  const bool vipRose = comparePlayerInfo(record);
  changing(PLAYER) = record;
  Uinfo::setSvcTime(record["server_time"].whole(), my->playerAsked);
  PlayerInfo::setTiliInfo(record);
  if (vipRose) EventCenter::dispatchEvent(EventName::VIP_UP);
  Uinfo::updatePlayerInfo(!of || of.flag() ? Uinfo::Plays{} : Uinfo::kSilently);
  TalkingData::setLevel(Uinfo::getPlayerLv());
  Uinfo::checkRefreshCpt();
}

const Getters entry{{.type = PLAYER,
                     .question = withClock("getPlayerInfo"),
                     .store = initPlayerInfo,
                     .after = {EventName::PUSH_GOLD_UPDATE, EventName::EXP_EVERYDAY}},
                    {.type = InfoType::USER_LOADING, .question = withClock("getUserLoadingInfo"), .store = takeBundle}};

const Loads listening{Loads::START, [] {
                        Scope& session = my->session;
                        session.on(EventName::PROCESS_ACTIVE, [](const Json& event) {
                          PlayerInfo::refreshTili(my->session);
                          // Without realActive the five kinds below are not asked for here; the
                          // stamina is refreshed either way.
                          if (!event["realActive"].flag()) return Uinfo::renew();
                          refetch(my->session, {PLAYER, InfoType::MAIL_SHARE, InfoType::RESOURCE, InfoType::HERO, InfoType::BUFF_USER});
                        });
                        session.on(EventName::PUSH_ZHANLI, [](const Json& power) {
                          // Setting a field in an empty record would give it a size, and
                          // comparePlayerInfo would then take it for an old record without a VIP
                          // level.
                          if (player().size()) setPlayer("upower", power.whole());
                        });
                        session.on(EventName::MAP_CLOSE, [](const Json& castleId) { setPlayer("castle_id", castleId.whole()); });
                        onDecoded(session, EventName::MOVE_CASTLE_ATWAR, [](const Json& move) { setPlayer("move_castle_at_war", move); });
                      }};

}  // namespace

Json Uinfo::getCastleId() { return player()["castle_id"]; }
std::string Uinfo::getPlayerName() { return Profile{player()}.name(); }
void Uinfo::setName(std::string_view name) {
  setPlayer("uname", name);
  updatePlayerInfo(kSilently);
}
void Uinfo::setPhoto(int photo) {
  setPlayer("uphoto", photo);
  updatePlayerInfo(kSilently);
}
int Uinfo::getPlayerLv() { return Profile{player()}.level(); }
int Uinfo::getOfficeLv() { return Profile{player()}.office(); }
bool Uinfo::isFirstEntry() { return getPlayerLv() == 1; }
int Uinfo::getUState() { return Profile{player()}.state(); }
int Uinfo::getPchief() { return Profile{player()}.post(); }
bool Uinfo::isPlayerHigher() { return getPchief() >= 1 && getPchief() <= 3; }
// umid is one ahead of what is returned: 7 gives 6, while 1 and 0 both give 0.
int Uinfo::getMissionId() { return std::max(0, player()["mission"]["umid"].as<int>() - 1); }
int64_t Uinfo::getProtectTs() { return player()["protect_ts"].whole(); }
void Uinfo::setProtectTs(int64_t ts) { setPlayer("protect_ts", ts); }

void Uinfo::updatePlayerInfo(Plays plays) {
  EventCenter::dispatchEvent(
      EventName::PLAYER_INFO_UPDATED,
      Json::map({{"info", player()}, {"showGoldChange", plays.showGoldChange}, {"showExpAndLvChange", plays.showExpAndLvChange}}));
}

void Uinfo::setGold(int64_t value, AddOrCost sign, Plays plays) {
  // The amount comes without a sign of its own, and AddOrCost gives the direction: of 500 gold, a
  // Cost of 200 leaves 300, and a Cost of 700 leaves 0.
  setPlayer("ugold", std::max<int64_t>(0, plus(Profile{player()}.gold(), value * sign)));
  updatePlayerInfo(plays);
}

void Uinfo::refreshUface(int64_t change) {
  // A negative change lowers it. Listeners get UPDATE_FACE alone, not PLAYER_INFO_UPDATED.
  setPlayer("uface", plus(player()["uface"].whole(), change));
  EventCenter::dispatchEvent(EventName::UPDATE_FACE);
}
