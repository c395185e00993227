// The states of the world elect their officials, all at once: two days to enrol, one to vote, then four in office.
#include "game/config/mail_types.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "game/state/offices.h"
#include "server/clock.h"
#include "server/commands/state/challenge.h"
#include "server/commands/state/offices.h"
#include "server/mail.h"
#include "server/people.h"
#include "server/purse.h"
#include "server/states.h"

namespace server {
namespace {

constexpr int64_t kDay = 86400, kCandidates = 11;
enum Step : int { Closed, Enrol, Vote, Serve };

struct Phase {
  Step next;                                               // what follows it
  int64_t lasts;
};
constexpr Phase kPhases[] = {{Closed, 0}, {Vote, 2 * kDay}, {Serve, kDay}, {Enrol, 4 * kDay}};

bool runs(const Player& player, Step step) { return electionOf(player)["step"].whole() == step; }

// The strongest of those who have enrolled, with their votes.
Json candidates(const Player& player, int64_t state) {
  const Json election = stateRecord(player, state)["election"];
  Json all = Json::array();
  for (Json person : members(player, state)) {
    if (all.size() >= kCandidates || !rows::has(election["signed"], person["uid"].whole())) continue;
    person.set("count", election["votes"][person["uid"].text()].whole());
    person.set("rank", all.size() + 1);
    all.add(person);
  }
  return all;
}

void add(Json& election, int64_t uid, int64_t votes) { countIn(election, fmt::format("votes/{}", uid), votes); }

// ---- The calendar

Json enrolled(const Player& player, int64_t state) {       // most of those who have a chance
  Json all = Json::array();
  for (const Json& person : members(player, state))
    if (!person["state"] && all.size() < kCandidates && person["uid"].whole() % 4 != 0) all.add(person["uid"]);
  return all;
}

void letVote(const Player& player, int64_t state, Json& election) {      // made-up players prefer the strong
  const Json all = candidates(player, state);
  const int most = static_cast<int>(all.size());
  for (const Json& person : members(player, state))
    if (!person["state"] && most > 0) add(election, all.el(std::min(roll(1, most), roll(1, most)))["uid"].whole(), voteWeight(person));
}

void elect(Player& player, int64_t state) {
  constexpr int kCrowned = 104, kAppointed = 102;          // sentences
  Json all = candidates(player, state);
  rows::sort(all, {{"count", Down}, {"rank", Up}});
  if (all.size() == 0) return;
  for (const Json& person : members(player, state))
    if (const int64_t office = person["uchief"].whole(); office > Post::King && office < Post::General)
      appoint(player, state, person["uid"].whole(), Post::None);
  for (int64_t office = Post::King; office <= std::min<int64_t>(Post::Strategist, all.size()); ++office) {
    const Json who = all.el(office);
    const Json name = said(who["uname"].text());
    if (office == Post::King) {
      enthrone(player, state, who["uid"].whole());
      note(player, state, kCrowned, {name});
    } else {
      appoint(player, state, who["uid"].whole(), office);
      note(player, state, kAppointed, {name, said(Office{office})});
    }
  }
}

void callKing(const Player& player, int64_t state) {       // who doesn't stand again loses the throne
  if (Player* const king = lord(player, kingOf(player, state)["uid"].whole()))
    sendMail(*king, Json::map({{"mtype", MailType::SYSTEM},
                               {"title", "官员选举"},
                               {"content", "主公任期已满，新一届官员选举开始报名。若愿连任，请在两日内前往“国家官员”报名。"}}));
}

const Later turns{"elections", [](Player& everybody, const Json&) {
                    int64_t end = 0;
                    for (const Json& state : everybody.world["states"]) {
                      const int64_t id = state["id"].whole(), step = state["election"]["step"].whole();
                      if (step == Closed || isImperial(id)) continue;
                      const Phase& phase = kPhases[step];
                      end = everybody.now() + kPhases[phase.next].lasts;
                      Json election = step == Serve ? Json::map({{"signed", enrolled(everybody, id)}}) : state["election"];
                      if (phase.next == Enrol) callKing(everybody, id);
                      if (phase.next == Vote) letVote(everybody, id, election);
                      if (phase.next == Serve) elect(everybody, id);
                      election.set("step", phase.next);
                      election.set("next_step_ts", end);
                      setOfState(everybody, id, "election", election);
                    }
                    if (end) turns.at(everybody, end);
                  }};

// ---- What a member does

int64_t priceOf(const Player& player) {                    // of one more vote: each is dearer than the last
  constexpr int64_t kFirst = 10;
  return kFirst * (1 + electionOf(player)["bought"][std::to_string(player.uid)].whole());
}

Json view(Player& player) {
  enlist(player);
  const int64_t state = stateOf(player);
  const Json election = electionOf(player);
  Json record = Json::map({{"step", election["step"].whole()}, {"next_step_ts", election["next_step_ts"]}});
  if (runs(player, Enrol)) {
    Json names = Json::array();
    for (const Json& person : members(player, state))
      if (rows::has(election["signed"], person["uid"].whole())) names.add(Json::map({{"uname", person["uname"]}, {"ulevel", person["ulevel"]}}));
    record.set("is_sign", rows::has(election["signed"], player.uid));
    record.set("sign", names);
  } else if (runs(player, Vote)) {
    record.set("is_vote", election["voted"][std::to_string(player.uid)].whole());
    record.set("vote_gold", priceOf(player));
    record.set("vote", candidates(player, state));
  } else {
    record.set("chief", officialsOf(player, state));
  }
  return ok(record);
}

Json enrol(Player& player) {
  constexpr int64_t kPrice = 100;
  if (!runs(player, Enrol)) return refuse("报名已经结束");
  if (rows::has(electionOf(player)["signed"], player.uid)) return refuse("您已报名");
  if (!payGold(player, kPrice)) return refuse("元宝不足");
  changeState(player, stateOf(player), "election/signed", [&](Json& all) { all.add(player.uid); });
  return ok(kPrice);
}

// Once for free with all his weight, then single votes for gold.
Json vote(Player& player, int64_t uid, bool forGold) {
  constexpr int64_t kVip = 2;
  const Json lord = player.data("getPlayerInfo");
  if (!runs(player, Vote) || !rows::find(candidates(player, stateOf(player)), "uid", uid)) return refuse("投票已经结束");
  if (forGold != electionOf(player)["voted"][std::to_string(player.uid)].flag()) return refuse(forGold ? "请先投出免费的选票" : "您已投票");
  const int64_t price = forGold ? priceOf(player) : 0;
  if (forGold && lord["vip"].whole() < kVip) return refuse("请提升至VIP2");
  if (!payGold(player, price)) return refuse("元宝不足");
  changeState(player, stateOf(player), "election", [&](Json& election) {
    add(election, uid, forGold ? 1 : voteWeight(lord));
    countIn(election, fmt::format("{}/{}", forGold ? "bought" : "voted", player.uid));
  });
  if (forGold) return ok(price, priceOf(player));
  player.set("getPlayerInfo", "uvote", 0);
  return ok();
}

const Command replies[] = {
    {"getStateElectionInfo", [](Player& player, const Json&) { return view(player); }},
    {"signChiefStateElection", [](Player& player, const Json&) { return enrol(player); }},
    {"voteToStateElection", [](Player& player, const Json& arguments) { return vote(player, arguments.el(1).whole(), false); }},
    {"voteToStateElectionByGold", [](Player& player, const Json& arguments) { return vote(player, arguments.el(1).whole(), true); }},
    {"getStateElectionStep",                               // of the officials; 11 to 13 are those of the imperial season
     [](Player& player, const Json&) {
       const int64_t state = stateOf(player), which = isImperial(state) ? state : 1;
       followReigns(player);
       const Json election = electionOf(player);
       if (runs(player, Enrol)) pushAt(player, election["next_step_ts"].whole(), EventName::STATE_OFFICER_VOTE, 1);
       return ok(Json::array({Json::map({{"scid", which}, {"step", election["step"].whole()}, {"next_step_ts", election["next_step_ts"]}})}));
     }},
};

}  // namespace
}  // namespace server
