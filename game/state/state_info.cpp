/*
 * Answers what other screens ask about the player's state: its level and name, its independence,
 * its elections, and which buttons are open or have something waiting. Most answers are read from
 * the kept records at each call, so they follow a record as soon as it is replaced; the phases of
 * the elections are held apart, in a state of the session. Requests replace whole records, while
 * pushed events change single fields or report votes. Changes that matter to the buttons go out as
 * STATE_RED_POINT events.
 */
#include "game/state/state_info.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/player/bonuses.h"
#include "game/player/getters.h"
#include "game/player/hero.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/state/independence.h"
#include "game/state/offices.h"
#include "game/state/state_look.h"
#include "game/ui/managers.h"

namespace {

// Phases of elections, as the server counts them.
constexpr int kOfficersVote = 2, kVote = 12, kFinish = 13, kRevoteIndependent = 16;
constexpr int kOfficers = 1, kFirstImperial = 10;          // which election: of the officers, or in state 1 to 3 of the emperor

// What the elections last reported. The scope is kept with it so that listeners and requests can
// be tied to the session and not to a dialog.
struct State {
  Scope& session;
  bool officerVoting = false;
  int imperialPhase = 0;
  int64_t nextVote = 0;
};
SessionState<State> my;

// Returns a copy of element 2, so setting a field on it changes nothing until it is written back,
// as setStateName does.
Json record() { return kept(InfoType::STATE).el(2); }

struct Levels {
  int state, player;
};
// The button's number is the index, so a new button needs its row at the same place. A 0 asks for
// nothing: the sixth row, {3, 0}, needs state level 3 and no level of the lord.
constexpr Levels kOpening[] = {{}, {0, 45}, {1, 45}, {1, 16}, {0, 0}, {3, 0}, {0, 45}, {1, 30}, {1, 16}, {1, 40}};   // by StateBtnType

void tellRedPoint(RED_POINT_TYPE::Id type, bool hasRed) {
  EventCenter::dispatchEvent(EventName::STATE_RED_POINT, Json::map({{"type", type}, {"hasRed", hasRed}}));
}

// A row of numbers, each for a field of what is known of the state's independence.
void setIndependence(const Json& detail, std::initializer_list<const char*> names) {
  const std::vector<int64_t> values = numbers(detail.text());
  // Names and values are paired by position. A text with fewer numbers leaves the remaining fields
  // as they were, and numbers beyond the names are ignored.
  for (size_t i = 0; i < std::min(values.size(), names.size()); ++i) {
    const std::string_view name = names.begin()[i];
    // uchief, the lord's post, belongs to the player's record, and all other names to that of
    // independence.
    changing(name == "uchief" ? InfoType::PLAYER : InfoType::STATEINDEPENDENCE).set(name, values[i]);
  }
  // Looked at after the loop, when all the fields are in, so that it doesn't judge by a
  // half-changed record.
  if (Independence{kept(InfoType::STATEINDEPENDENCE)}.isCrowned()) openDialog("StateGuideManager");
}

void takeIndependence(const Reply& reply, const Json&) {
  // The assignment comes first and Independence reads its result, so the test below is of the new
  // record. Here the guide opens at step 1 only, while a pushed change opens it at whatever step a
  // crowned state has.
  const Independence now{changing(InfoType::STATEINDEPENDENCE) = reply.el(2)};
  if (now.step() == 1 && now.isCrowned()) openDialog("StateGuideManager");
}

void setStateGuards(const Reply& reply, const Json&) {
  Json info = reply.el(2), heroes = Json::array();
  // Each hero is a copy, so those with their monst row added are gathered in a new array. If there
  // are none, the info is stored as it came.
  for (Json hero : info["hero"]) {
    hero.set("detail", ConfigData::row("monst", Hero{hero}.id()));
    heroes.add(hero);
  }
  if (heroes.size()) info.set("hero", heroes);
  changing(InfoType::MERC) = info;
}

// Ties each record to the request that fills it. Ranks go through initStateRankInfo and not
// straight into the record, so that fetching them also sends the red point event.
const Getters entry{
    {.type = InfoType::STATE,
     .question = asks("getStateBuildInfo"),
     .whole = true,
     .after = {EventName::STATE_LV_UP, EventName::STATE_OFFICIALPOS_REFRESH},   // he may be its king now
     .parts = {InfoType::STATE, InfoType::STATE_RANK}},
    {.type = InfoType::STATE_RANK,
     .question = asks("getStateRankInfo"),
     .store = [](const Reply& reply, const Json&) { StateInfo::initStateRankInfo(reply); }},
    {.type = InfoType::MERC, .question = [](const Json&) { return Request("getStateGuardInfo").wait(Wait::Quiet); }, .store = setStateGuards},
    {.type = InfoType::STATEINDEPENDENCE, .question = asks("getStateIndependentInfo"), .store = takeIndependence}};

const Loads listening{Loads::START, [] {
                        Scope& session = my->session;
                        // The names must stand in the order in which the server sends its numbers.
                        // The two events have different orders, and a name moved or left out would
                        // shift all values after it to wrong fields.
                        session.on(EventName::STATE_INDEPENDENCE, [](const Json& numbers) {
                          setIndependence(numbers, {"state_independent", "change_state_reign_title_count", "uchief", "state_throne_fight",
                                                    "user_throne_fight", "is_enthrone", "first_enthrone", "guide_step"});
                        });
                        session.on(EventName::STATE_OFFICIALPOS_REFRESH, [](const Json& numbers) {
                          setIndependence(numbers, {"uchief", "change_state_reign_title_count", "is_enthrone", "first_enthrone", "guide_step"});
                        });
                        session.on(EventName::STATE_OFFICER_VOTE, [](const Json&) { StateInfo::setOfficerVoteRedPointShow(true); });
                        onDecoded(session, EventName::NEW_CAPITAL_ELECTION_VOTE, [](const Json& news) { StateInfo::dealVoteInfo(news["info"]); });
                      }};

}  // namespace

int StateInfo::getStateLv() { return record()["lv"].as<int>(); }
int StateInfo::getMaxStateLv() { return record()["cur_max_state_lv"].as<int>(); }
int StateInfo::getUStateRank() { return record()["state_rank"].as<int>(); }
int64_t StateInfo::getStateExp() { return record()["exp"].whole(); }
int64_t StateInfo::getStateBless() { return record()["bless_ts"].whole(); }
int64_t StateInfo::getStateProgress() { return kept(InfoType::STATE).el(3).whole(); }
std::string StateInfo::getStateNotice() { return record()["state_desc"].text(); }
std::string StateInfo::getStateName() { return CommonUtil::trasnlateSvcStr(record()["reign_title"].text()); }
std::string StateInfo::getStateAuthName() { return record()["auth_name"].text(); }
// Changes a copy of element 2 and puts it back whole under its key, then passes the name on for
// the state the lord belongs to.
void StateInfo::setStateName(std::string_view name) {
  Json changed = record();
  changed.set("reign_title", name);
  changing(InfoType::STATE).set("2", changed);
  updateStateName(Uinfo::getUState(), name);
}
Json StateInfo::getStateCptInfo() { return kept(InfoType::STATE).el(5); }
Json StateInfo::getStateCastleId() { return getStateCptInfo()["castle_id"]; }
bool StateInfo::isStateAscendShow() { return kept(InfoType::STATE).el(12).whole() == 1; }
bool StateInfo::isIndependent() { return kept(InfoType::STATEINDEPENDENCE)["state_independent"].whole() == 1; }
int StateInfo::getGuideStep() { return Independence{kept(InfoType::STATEINDEPENDENCE)}.step(); }

// The state's level is judged first, so if both are too low only that one is reported. For a row
// {1, 45}, a state at level 0 gives stateLevel 1; at level 1 a lord of 30 gives playerLevel 45,
// and one of 45 gives 0.
StateOpening StateInfo::checkOpen(StateBtnType::Id button) {
  const Levels needed = kOpening[button];
  if (getStateLv() < needed.state) return {.stateLevel = needed.state};
  return {.playerLevel = Uinfo::getPlayerLv() < needed.player ? needed.player : 0};
}
int StateInfo::getOpenUserLv(StateBtnType::Id button) { return kOpening[button].player; }

void StateInfo::initStateRankInfo(const Json& rankInfo) {
  changing(InfoType::STATE_RANK) = rankInfo;
  // Sent without a type, unlike tellRedPoint, so a listener can't expect to find one in the event.
  EventCenter::dispatchEvent(EventName::STATE_RED_POINT);
}
bool StateInfo::canClaimHonourReward(int pack, const Json& rankInfo) {
  const Json need = rankInfo.el(12).el(pack);
  // The set of targets must exist, or an empty record would pass with 0 of 0 everywhere. The last
  // test refuses a gift already taken: pack 3 has its mark in element 8.
  return need && rankInfo.el(3).whole() >= need["build"].whole() && rankInfo.el(4).whole() >= need["group"].whole() &&
         rankInfo.el(5).whole() >= need["city"].whole() && rankInfo.el(pack + 5).whole() == 0;
}
bool StateInfo::showHonourRedPoint() {
  const Json& rankInfo = kept(InfoType::STATE_RANK);
  return canClaimHonourReward(1, rankInfo) || canClaimHonourReward(2, rankInfo) || canClaimHonourReward(3, rankInfo);
}

void StateInfo::requestStateVote() {
  ask(my->session, Request("getStateElectionStep").quiet(), [](const Reply& reply) {
    dealVoteInfo(reply.el(2), {.withOfficerVoting = true});
    // dealVoteInfo has already stored the phase; this call is made for the event it sends. If the
    // reply holds no election of officers, the former value is told again.
    setOfficerVoteRedPointShow(my->officerVoting);
  });
}

void StateInfo::dealVoteInfo(const Json& elections, VoteNews news) {
  for (const Json& election : elections) {
    const int64_t which = election["scid"].whole();
    const int phase = election["step"].as<int>();
    // The officers' phase is taken over only if the caller asks for it, as requestStateVote does.
    if (which == kOfficers && news.withOfficerVoting) my->officerVoting = phase == kOfficersVote;
    // Elections of emperors are numbered 10 plus the state, so a lord of state 2 follows number 12
    // and skips 11 and 13. The first test also drops 10 itself, which a lord with state 0 would
    // otherwise match.
    if (which <= kFirstImperial || which != kFirstImperial + Uinfo::getUState()) continue;
    my->imperialPhase = phase;
    my->nextVote = election["next_step_ts"].whole();
  }
}

void StateInfo::setOfficerVoteRedPointShow(bool voting) {
  my->officerVoting = voting;
  tellRedPoint(RED_POINT_TYPE::RED_STATE_VOTE, voting);
}
bool StateInfo::isOfficerVoteRedPointShow() { return my->officerVoting; }
bool StateInfo::isInNewImperialVote() { return my->imperialPhase == kVote; }
bool StateInfo::hasNewImperialVoteFinish() { return my->imperialPhase == kFinish; }
bool StateInfo::isRevoteIndependent() { return my->imperialPhase == kRevoteIndependent; }
int64_t StateInfo::getNextVoteTs() { return my->nextVote; }
void StateInfo::setNextVoteTs(int64_t ts) { my->nextVote = ts; }

bool StateInfo::hasBuildStateRedPoint() {
  constexpr int kHighest = 9;
  // Points to the first building of the day alone: once one is built, progress is no longer 0 and
  // the red point goes.
  if (!checkOpen(StateBtnType::BUILD).isOpen() || getStateProgress() != 0) return false;
  // At level 9 it goes for good when the experience is full; below that the experience isn't asked
  // about.
  return getStateLv() != kHighest || getStateExp() < ConfigData::getFullExpOfState(kHighest);
}

bool StateInfo::canOfficeUp() {
  const Json next = ConfigData::find("lv_office", Uinfo::getOfficeLv() + 1);
  // At the highest rank there is no next row, and the cost isn't looked at. Otherwise firstShort
  // must find nothing lacking.
  return next && !firstShort(officeCost());
}

Items StateInfo::officeCost() {
  constexpr int kLessPrestige = 4010, kLessGoods = 4009;
  // The price is that of the next rank, not of the present one, and the lord's two bonuses are
  // passed along to rankPrice.
  return rankPrice(ConfigData::find("lv_office", Uinfo::getOfficeLv() + 1), Uinfo::getMaxValueByTtype(kLessPrestige),
                   Uinfo::getMaxValueByTtype(kLessGoods));
}

void StateInfo::initBtnNationRedPoint() {
  tellOwnRedPoints();
  checkTaskRedPoint();
}

// Both are sent whether true or false, since a false is what puts out a point lit before.
// StateDevelop calls this after a building, when the state's record has been fetched again.
void StateInfo::tellOwnRedPoints() {
  tellRedPoint(RED_POINT_TYPE::RED_STATE_BUILD, hasBuildStateRedPoint());
  tellRedPoint(RED_POINT_TYPE::RED_STATE_OFFICE, canOfficeUp());
}
