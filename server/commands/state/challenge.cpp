// The king of an imperial state rules for some days; then whoever is nearest to the throne can be challenged for a day.
#include "server/commands/state/challenge.h"

#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "game/state/offices.h"
#include "server/clock.h"
#include "server/purse.h"
#include "server/states.h"

namespace server {
namespace {

// Keeps each imperial state going round between six days of reign and one day of voting. The timer
// ends one step, stores the next and plans its own return; followReigns() sets it going for states
// that have no election yet. During the vote challenge() may put another candidate in the election
// record, and when the day is over the timer crowns whoever stands there.
constexpr int64_t kDay = 86400, kReign = 6 * kDay, kFree = 3;
enum Step : int { Vote = 12, Reign = 16 };

// Without a candidate the row has uid 0 and power 0, so challenge() can compare with it like with
// any other and the first who has power wins.
Json candidateOf(const Player& player) {
  const Json who = member(player, stateOf(player), electionOf(player)["candidate"].whole());
  Json row = Json::map({{"uid", 0}, {"upower", 0}});
  if (who)
    for (const char* field : {"uid", "uname", "upower", "ulevel", "uphoto"}) row.set(field, who[field]);
  return row;
}

// The attempts are part of the election record, so they start at 0 again when the timer puts a new
// record in its place.
int64_t used(const Player& player) { return electionOf(player)["attempts"][std::to_string(player.uid)].whole(); }

void tellStep(Player& everybody, int64_t state, const Json& election) {
  const Json news = Json::map({{"scid", state}, {"step", election["step"]}, {"next_step_ts", election["next_step_ts"]}});
  everybody.push(EventName::NEW_CAPITAL_ELECTION_VOTE, Json::map({{"info", Json::array({news})}}));
}

void crown(Player& everybody, int64_t state, int64_t winner) {
  constexpr int kSentence = 104;
  const Json who = member(everybody, state, winner);
  // Nothing happens when no candidate is found or he is king already; a king who holds his throne
  // is not announced again.
  if (!who || kingOf(everybody, state)["uid"] == who["uid"]) return;
  enthrone(everybody, state, winner);
  note(everybody, state, kSentence, {said(who["uname"].text())});
}

const Later turns{"imperialElection", [](Player& everybody, const Json& about) {
                    const int64_t state = about.whole();
                    const Json before = stateRecord(everybody, state)["election"];
                    // The stored step is the one that has just ended: after a reign a vote begins,
                    // after a vote the reign.
                    const bool begins = before["step"].whole() == Reign;
                    if (!begins) crown(everybody, state, before["candidate"].whole());
                    const int64_t end = everybody.now() + (begins ? kDay : kReign);
                    Json election = Json::map({{"step", begins ? Vote : Reign}, {"next_step_ts", end}});
                    // The second in the list of members is the first to be challenged. A reign is
                    // stored without a candidate.
                    if (begins) election.set("candidate", members(everybody, state).el(2)["uid"]);
                    setOfState(everybody, state, "election", election);
                    // The same end as in the record, so the time that players are shown is when
                    // the timer really comes.
                    turns.at(everybody, end, state);
                    tellStep(everybody, state, election);
                  }};

Json view(Player& player) {
  enlist(player);
  const Json own = Json::map({{"attempt", used(player)}, {"upower", player.data("getPlayerInfo")["upower"]}});
  return ok(candidateOf(player), own, Json::map({{"end_ts", electionOf(player)["next_step_ts"]}}), kFree);
}

// Whom he wants to challenge may have been beaten meanwhile.
Json challenge(Player& player, int64_t whom) {
  const Json candidate = candidateOf(player);
  if (electionOf(player)["step"].whole() != Vote) return refuse("王位争夺已经结束");
  if (candidate["uid"].whole() == player.uid) return refuse("您已是国王候选");
  // The player has seen an older candidate: he gets the present one with -1, and neither gold nor
  // an attempt is taken.
  if (candidate["uid"].whole() != whom) return ok(-1, candidate, 0);
  // Reckoned from the attempts made before this one, so it must come before the count is raised.
  const int64_t price = challengePrice(kFree, used(player));
  if (!payGold(player, price)) return refuse("元宝不足");
  // Equal power is not enough; the candidate stays.
  const bool wins = player.profile().power() > candidate["upower"].whole();
  // A lost challenge counts as an attempt as well, and its gold is gone.
  changeState(player, stateOf(player), "election", [&](Json& election) {
    countIn(election, fmt::format("attempts/{}", player.uid));
    if (wins) election.set("candidate", player.uid);
  });
  return ok(wins ? 1 : 0, candidateOf(player), price);
}

const Command replies[] = {
    {"getNewInnerStateElectionInfo", [](Player& player, const Json&) { return view(player); }},
    {"doNewInnerStateElectionAtk", [](Player& player, const Json& arguments) { return challenge(player, arguments.el(1).whole()); }},
};

}  // namespace

// States that have an election are passed over, so calling this again starts no second timer for
// them. The first reign counts from the moment of this call.
void followReigns(Player& player) {
  for (const Json& state : player.everybody->world["states"]) {
    const int64_t id = state["id"].whole(), end = player.now() + kReign;
    if (!isImperial(id) || state["election"]) continue;
    setOfState(player, id, "election", Json::map({{"step", Reign}, {"next_step_ts", end}}));
    turns.at(*player.everybody, end, id);
  }
}

}  // namespace server
