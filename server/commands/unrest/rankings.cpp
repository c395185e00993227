// Who does most against those who unsettle the land, and what that brings him and his state.
#include "game/core/rows.h"
#include "game/items/claim.h"
#include "server/commands/unrest/unrest.h"
#include "server/endings.h"
#include "server/people.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int kTop = 10;

// All who have a score by now, the best first. The stronger somebody was when he began, the more he does.
Json ranks(const Player& player, Unrest::Id id) {
  // The scores of lords nobody plays are worked out from the time that has passed, so their ranks
  // move without anything being stored.
  constexpr int64_t kSlowly = 2680;                        // seconds, until his power is worth a point
  const int64_t gone = foughtFor(player, id);
  Json all = Json::array();
  const auto add = [&all](const Json& who, int64_t points) {
    // Who has no points is left out. Looking him up later gives rank 0, which the callers take as
    // unranked.
    if (points > 0) all.add(Json::map({{"uid", who["uid"]}, {"uname", who["uname"]}, {"ustate", who["ustate"]}, {"score", points}}));
  };
  for (const Json& who : others(player)) {
    const Player* const other = lord(player, who["uid"].whole());        // who does it himself
    // Whole numbers are divided from left to right: 1000000 at the start gives 800, and after
    // 26800 seconds 8000 points. A beginning below 1250 gives nothing at all.
    add(who, other ? scoreOf(*other, id) : who["began"].whole() / 1250 * gone / kSlowly);
  }
  add(player.data("getPlayerInfo"), scoreOf(player, id));
  // Equal scores go by the lower uid, so the order stays the same from call to call and no rank is
  // shared.
  rows::sort(all, {{"score", Down}, {"uid", Up}});
  Json ranked = Json::array();
  for (Json row : all) {
    row.set("rank", ranked.size() + 1);
    ranked.add(row);
  }
  return ranked;
}

// Places count from 1, and a list shorter than ten is taken whole.
Json top(const Json& all) {
  Json best = Json::array();
  for (int64_t rank = 1; rank <= std::min<int64_t>(kTop, all.size()); ++rank) best.add(all.el(rank));
  return best;
}

// ---- The traitors

Json traitors(Player& player, const Json&) {
  const Json tiers = player.world["traitorRewards"];
  Json all = Json::array();
  for (Json row : ranks(player, Unrest::Traitors)) {
    row.set("reward", stepAt(tiers, row["rank"].whole())["reward"].text());
    all.add(row);
  }
  const Json own = rows::find(all, "uid", player.uid);
  const int64_t rank = own["rank"].whole();
  // The neighbours above and below him are sent too. The first and the last lack one, and an empty
  // map stands in for it.
  const auto at = [&all](int64_t place) { return all.el(place) ? all.el(place) : Json::map(); };
  // Without a score there is no own row, so the client gets 0 and two empty maps.
  return rank ? ok(top(all), own, at(rank - 1), at(rank + 1)) : ok(top(all), 0, Json::map(), Json::map());
}

const Ending places{Unrest::Traitors, [](Player& player, const Json&) {
                      // The place is worked out again from the scores as they stand when this
                      // ending runs.
                      const int64_t rank = rows::find(ranks(player, Unrest::Traitors), "uid", player.uid)["rank"].whole();
                      rewardPlace(player, "叛军来袭", rank, player.world["traitorRewards"]);
                    }};

// ---- The tyrant

// When his time is over he falls as well, to the state that has done most. From then on his store is open for a day.
constexpr int64_t kStoreIsOpen = 86400;
const Ending falls{Unrest::Tyrant,
                   [](Player& player, const Json& activity) {
                     const std::string fell = std::to_string(TyrantStep::Master);
                     // Nothing happens if the tyrant's row now has another start, or if his fall
                     // is already noted under the Master step.
                     if (!(unrestNow(player, Unrest::Tyrant).row["startts"] == activity["startts"]) || deed(player, Unrest::Tyrant, fell)) return;
                     // The fall is noted before anything is handed out, so that a second run stops
                     // at the check above.
                     keepDeed(player, Unrest::Tyrant, fell, player.now());               // for the others as well
                     std::map<int64_t, int64_t> done;
                     for (const Json& who : ranks(player, Unrest::Tyrant)) done[who["ustate"].whole()] += who["score"].whole();
                     // States are held in rising order and the first of the largest wins, so a tie
                     // goes to the lower number. If nobody has scored, no state is rewarded.
                     const auto most = std::ranges::max_element(done, {}, [](const auto& state) { return state.second; });
                     if (most != done.end()) rewardVictors(player, most->first, TyrantStep::Master);
                   },
                   kStoreIsOpen};

// ---- The south

int claimOf(const Player& player, const char* kind, const Json& tier, bool reached) {
  // The key is the kind and the tier's id, such as "goal3". Both claim and the ending write the
  // same form, so the three must change together.
  const bool isTaken = static_cast<bool>(deed(player, Unrest::South, fmt::format("{}{}", kind, tier["id"].whole())));
  return static_cast<int>(::claimOf(isTaken, reached));
}

// One reckoning of the contest for the south, used by the view, the claims and the ending, so that
// all of them agree on what is ready.
struct Race {
  Json all{}, states = Json::map(), own{}, places = Json::array(), goals = Json::array();
};
Race race(const Player& player) {
  Race now{.all = ranks(player, Unrest::South)};
  const Json me = player.data("getPlayerInfo");
  for (int state = 1; state <= 3; ++state) {
    // A state begins with the pieces the world gives it and adds the scores of its lords: 200 with
    // scores of 30 and 12 makes 242.
    int64_t pieces = player.world["southPieces"].el(state).whole();
    for (const Json& who : now.all) pieces += who["ustate"].whole() == state ? who["score"].whole() : 0;
    now.states.set(std::to_string(state), Json::map({{"fragment", pieces}}));
  }
  now.own = rows::find(now.all, "uid", player.uid);
  const bool isOver = unrestNow(player, Unrest::South).step() >= SouthStep::Ends;      // until then places change
  const int64_t rank = now.own["rank"].whole(), pieces = now.states[me["ustate"].text()]["fragment"].whole();
  for (Json tier : player.world["southPlaces"]) {
    const bool isHis = rank >= tier["rank_min"].whole() && rank <= tier["rank_max"].whole();
    // Rewards for places wait for the end, while those for goals below are ready as soon as the
    // state has enough pieces.
    tier.set("is_gain", claimOf(player, "place", tier, isOver && isHis));
    now.places.add(tier);
  }
  for (Json tier : player.world["southGoals"]) {
    tier.set("is_gain", claimOf(player, "goal", tier, pieces >= tier["fragment"].whole()));
    now.goals.add(tier);
  }
  return now;
}

// Clients read the score of this contest as fragment, so it is set under that name as well.
Json inPieces(Json row) {
  row.set("fragment", row["score"]);
  return row;
}

Json south(Player& player, const Json&) {
  const Race now = race(player);
  Json best = Json::array();
  for (const Json& row : top(now.all)) best.add(inPieces(row));
  return ok(now.states, now.own ? inPieces(now.own) : Json::map({{"rank", 0}, {"fragment", 0}}), best, now.places, now.goals);
}

// The tiers must come fresh from race, since is_gain already tells whether this one was taken. The
// deed is kept before the reward is given, so that the next reckoning shows it as taken.
Json claim(Player& player, const char* kind, const Json& tiers, int64_t id) {
  const Json tier = rows::find(tiers, "id", id);
  if (tier["is_gain"].as<Claim>() != Claim::Ready) return refuse("未达成");
  keepDeed(player, Unrest::South, fmt::format("{}{}", kind, id), 1);
  give(player, tier["reward"]);
  return ok(tier["reward"]);
}

// What his state has reached and he hasn't taken; and the first one that has put the map together gets more.
const Ending goals{Unrest::South, [](Player& player, const Json&) {
                     // All goals are judged by this one reckoning, though the loop marks them as
                     // taken while it runs.
                     const Race last = race(player);
                     std::string rest;
                     for (const Json& goal : last.goals) {
                       // Goals he has claimed himself are passed over, and those not reached too.
                       // The rest go into a single letter.
                       if (goal["is_gain"].as<Claim>() != Claim::Ready) continue;
                       keepDeed(player, Unrest::South, fmt::format("goal{}", goal["id"].whole()), 1);
                       addField(rest, goal["reward"].text());
                     }
                     sendGift(player, "南蛮入侵", "本国夺回的百兽图碎片已达成目标，国家奖励已随信送到，请主公收下。", rest);
                     const auto piecesOf = [&last](const std::string& state) { return last.states[state]["fragment"].whole(); };
                     const int64_t own = piecesOf(std::to_string(player.profile().state()));
                     // A state that is level with the best counts as first too, so in a tie the
                     // lords of both get the extra gift.
                     const bool isFirst = std::ranges::all_of(last.states.fields(), [&](const std::string& each) { return piecesOf(each) <= own; });
                     // The last goal in the list stands for the whole map, so the order of
                     // southGoals matters.
                     if (isFirst && own >= last.goals.el(last.goals.size())["fragment"].whole())
                       sendGift(player, "南蛮入侵", "本国率先拼合百兽图，额外奖励已随信送到，请主公收下。", player.world["southFirst"].text());
                   }};

// Each claim runs race again, so it is judged by the scores of that moment and not by what the
// client last saw.
const Command replies[] = {
    {"getAct198RankInfo", traitors},
    {"getAct184Info", south},
    {"gainAct184PersonalReward",
     [](Player& player, const Json& arguments) { return claim(player, "place", race(player).places, arguments.el(1).whole()); }},
    {"gainAct184StateReward",
     [](Player& player, const Json& arguments) { return claim(player, "goal", race(player).goals, arguments.el(1).whole()); }},
    {"getAct179Rank", [](Player& player, const Json&) { return ok(top(ranks(player, Unrest::Tyrant))); }},
    {"get193ActInfo",
     [](Player& player, const Json&) {
       // All share these 120 snowmen. What he and the other lords who are played have scored is
       // taken off, while lords without a player of their own take none.
       constexpr int64_t kAll = 120;
       const Unrest snowmen = unrestNow(player, Unrest::Snowmen);
       int64_t left = kAll - scoreOf(player, Unrest::Snowmen);
       for (const Json& who : others(player))
         if (const Player* const other = lord(player, who["uid"].whole())) left -= scoreOf(*other, Unrest::Snowmen);
       // Scores may add up to more than there were: 50 and 80 would leave -10, which is shown as
       // 0.
       left = std::max<int64_t>(0, left);
       const bool haveCome = snowmen.step() == 1;          // while they are only announced, clients show the time for that status alone
       return ok(Json::map({{"status", snowmen.row ? 1 : 0}, {"count", haveCome ? left : 0}, {"nextRreshTime", snowmen.until()}}));
     }},
};

}  // namespace
}  // namespace server
