// Boards of twelve prizes, with rewards for many draws in a day and in all: one takes talismans or gold, that of the season gold.
#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/activities.h"
#include "server/commands/draws/draw.h"
#include "server/commands/heroes/robes.h"
#include "server/endings.h"
#include "server/purse.h"

namespace server {
namespace {

// Rows are numbered as info lists them: 1 to 12 are the cells, 13 to 15 the rewards for a day's
// draws, 16 to 18 those for all draws. kDaily and kTotal are the first rows of the two groups, so
// they have to move along with kCells and kSteps.
constexpr int64_t kTreasures = 160, kSeason = 195, kCells = 12, kDaily = 13, kTotal = 16, kSteps = 3, kTen = 10;
// One draw, then ten at once; the season board has no talismans, so these are charged in full.
constexpr int64_t kPrice = 50, kSeasonPrices[] = {60, 540};

std::string keyOf(int64_t activity) { return std::to_string(activity); }
Json boardOf(const Player& player, int64_t activity) { return player.world["boards"][keyOf(activity)]; }

// Draws and claims of today and in all, and talismans, of which each day brings some.
Json countsOf(const Player& player, int64_t activity) {
  // On a new day the day's fields start at zero and three talismans are added to those left over.
  // This changes a copy only: looking at the board again adds nothing more, and the grant lasts
  // once keep has stored it with today's stamp.
  constexpr int64_t kTalismans = 3;
  Json counts = player.world["ringDraws"][keyOf(activity)] ? player.world["ringDraws"][keyOf(activity)] : Json::map();
  if (Time::midnight(counts["day"].whole()) == Time::midnight(player.now())) return counts;
  for (const char* field : {"day_count", "day_status"}) counts.set(field, 0);
  counts.set("ticket_now", counts["ticket_now"].whole() + kTalismans);
  return counts;
}
void keep(Player& player, int64_t activity, Json counts) {
  counts.set("day", player.now());
  player.set("ringDraws", keyOf(activity), counts);
}
// Prizes are written as item|number, so the twelfth cell is split to see whether it is a robe that
// the player owns.
bool hasLast(const Player& player, int64_t activity) {     // the last prize, if it is a robe: nobody wins that twice
  const auto [item, robe] = numbers<2>(boardOf(player, activity).el(1).el(kCells).text(), '|');
  return item == HERO_SKIN && hasRobe(player, robe);
}
void count(Json& counts, const char* field, int64_t more) { counts.set(field, counts[field].whole() + more); }

// Prizes and step rewards go out as one list, and claim counts its rows in that same order.
Json info(Player& player, int64_t activity, int64_t) {
  const Json board = boardOf(player, activity), counts = countsOf(player, activity);
  Json rows = Json::array();
  for (const Json& prize : board.el(1)) rows.add(Json::map({{"reward", prize}}));
  for (const Json& step : board.el(2)) rows.add(Json::map({{"reward", step.el(2)}}));
  if (activity == kSeason) return ok(rows, counts, kSeasonPrices[0], kSeasonPrices[1]);
  return ok(rows, counts, kPrice, hasLast(player, activity) ? 1 : 0);
}

// Talismans go first and gold covers the rest: ten draws with 3 talismans cost 7 * 50 = 350. They
// are taken from the caller's counts only after the gold is paid, and the caller has to store
// those counts.
bool payFor(Player& player, int64_t activity, int64_t draws, Json& counts) {
  if (activity == kSeason) return payGold(player, kSeasonPrices[draws == kTen ? 1 : 0]);
  const int64_t talismans = std::min(draws, counts["ticket_now"].whole());
  if (!payGold(player, (draws - talismans) * kPrice)) return false;
  count(counts, "ticket_now", -talismans);
  return true;
}

// The number of draws is checked before payFor, so an odd number costs nothing.
Json drawPrizes(Player& player, int64_t activity, int64_t draws) {
  Json counts = countsOf(player, activity);
  if ((draws != 1 && draws != kTen) || !payFor(player, activity, draws, counts)) return refuse("元宝不足");
  std::string cells, rewards;
  for (int64_t done = 0; done < draws; ++done) {
    Json prizes = boardOf(player, activity).el(1);
    // Asked anew for each draw, so a robe won earlier among the ten is out for the others. As it
    // is the last cell, the places of the first eleven stay the same.
    if (hasLast(player, activity)) prizes.remove(kCells);
    const int place = draw(player, prizes).front().place;
    addField(cells, std::to_string(place));
    addField(rewards, prizes.el(place).text());
  }
  for (const char* field : {"day_count", "all_count"}) count(counts, field, draws);
  keep(player, activity, counts);
  return ok(Json::map({{"id", cells}, {"reward", rewards}}), activity == kSeason ? kSeasonPrices[draws == kTen ? 1 : 0] : 0);
}

// ---- rewards for many draws ----

// The next of three that he could take.
bool isReady(const Player& player, int64_t activity, int64_t first) {
  // Steps 1 to 3 are the daily ones, 4 to 6 those for all draws. With one total reward taken, the
  // next is 16 - 13 + 1 + 1 = step 5. The test against kSteps stops a finished daily series from
  // running on into step 4.
  const Json counts = countsOf(player, activity);
  const int64_t taken = counts[first == kDaily ? "day_status" : "all_status"].whole();
  const int64_t need = boardOf(player, activity).el(2).el(first - kDaily + taken + 1).el(1).whole();
  return taken < kSteps && counts[first == kDaily ? "day_count" : "all_count"].whole() >= need;
}
Json claim(Player& player, int64_t activity, int64_t row) {
  const int64_t first = row < kTotal ? kDaily : kTotal;
  const char* const taken = first == kDaily ? "day_status" : "all_status";
  Json counts = countsOf(player, activity);
  // Only the next row in its group passes: after one daily claim that is 13 + 1 = 14. Row 19 would
  // match once all three totals are taken, but isReady refuses it.
  if (row != first + counts[taken].whole() || !isReady(player, activity, first)) return refuse("请按顺序领取奖励！");
  count(counts, taken, 1);
  keep(player, activity, counts);
  return ok(give(player, boardOf(player, activity).el(2).el(row - kDaily + 1).el(2)));
}

// A template, so that each activity has a function that needs nothing but the player. Steps
// already taken are skipped: with one total reward taken it looks at steps 5 and 6.
template <int64_t activity> std::vector<std::string> rest(const Player& player) {   // all that he has reached since the last one that he took
  const Json counts = countsOf(player, activity), steps = boardOf(player, activity).el(2);
  std::vector<std::string> rewards;
  for (const auto& [first, done, taken] : {std::tuple(int64_t{0}, "day_count", "day_status"), {kSteps, "all_count", "all_status"}})
    for (int64_t step = first + counts[taken].whole() + 1; step <= first + kSteps; ++step)
      if (counts[done].whole() >= steps.el(step).el(1).whole()) rewards.push_back(steps.el(step).el(2).text());
  return rewards;
}

RedSpot::Calls anyReady(int64_t activity) {
  return [activity](const Player& player) { return isReady(player, activity, kDaily) || isReady(player, activity, kTotal); };
}
const Unclaimed unclaimed[] = {{kTreasures, "全民寻宝", rest<kTreasures>}, {kSeason, "赛季寻宝", rest<kSeason>}};
// These paths end in the values of kTreasures and kSeason, the keys under which keep stores the
// counts; they must change together.
const Fresh fresh[] = {{kTreasures, {"ringDraws/160"}}, {kSeason, {"ringDraws/195"}}};
const RedSpot redSpots[] = {{kTreasures, anyReady(kTreasures)}, {kSeason, anyReady(kSeason)}};

// Binds a handler to its activity. The one number from the client means draws to drawPrizes and a
// row to claim, while info ignores it.
Command::Answer answer(int64_t activity, Json (*act)(Player&, int64_t activity, int64_t asked)) {
  return [=](Player& player, const Json& arguments) { return act(player, activity, arguments.el(1).whole()); };
}
const Command replies[] = {{"getAct160Info", answer(kTreasures, info)},    {"getAct195Info", answer(kSeason, info)},
                           {"doAct160", answer(kTreasures, drawPrizes)},   {"doAct195", answer(kSeason, drawPrizes)},
                           {"getAct160Reward", answer(kTreasures, claim)}, {"getAct195Reward", answer(kSeason, claim)}};

}  // namespace
}  // namespace server
