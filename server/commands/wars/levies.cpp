// Towns make goods for the people of the state that holds them. Each player levies for himself, and waits again; in the evening three famous cities
// make something rare instead, for whoever comes first.
#include "server/commands/wars/levies.h"

#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/world/land.h"
#include "game/world/terrain.h"
#include "server/activities.h"
#include "server/changes.h"
#include "server/clock.h"
#include "server/commands/world/lands.h"
#include "server/commands/world/towns.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

// The usual wait between two levies of the same town.
constexpr int64_t kHour = 3600, kPeriod = 4 * kHour;
constexpr const char *kLevied = "levies", *kTaken = "rareShares";      // when he last did, by castle id; which rare ones he has had

bool isFamous(const Land& town) { return town.type() == LandType::FAMOUS || town.type() == LandType::NEW_FAMOUS; }

// A town of level 5 costs 200 prestige; level 0 is priced like level 1, at 40.
std::string priceOf(const Land& town) { return itemText(PRESTIGE, std::max<int64_t>(1, town.row["land_lv"].whole()) * 40); }

// ---- What is rare

constexpr int64_t kMaking = 1800, kShares = 20, kMostAnEvening = 3, kEvening = 3 * kHour;
// With an evening of three hours the rounds begin at 19, 20 and 21 o'clock.
constexpr int kFirstHour = 19;

// A round is known by the time its hour began: at 20:45 it is 20:00, and from 22:00 on it is 0.
int64_t roundAt(const Player& player) {                    // when the making began that counts now; 0 for none
  const int hour = Time::calendar(player.now()).hour;
  return hour >= kFirstHour && hour < kFirstHour + kEvening / kHour ? hourOf(player.now(), hour) : 0;
}

// Nothing of the choice is stored, so each call has to find the same cities for the whole round.
// That is why the lot is drawn from the spot and the number of the hour, not from the player or
// the minute.
std::vector<Land> rareCities(Player& player) {             // one of each state, other ones each hour
  const int64_t round = roundAt(player);
  std::map<int, std::pair<float, Land>> best;
  if (round == 0) return {};
  for (const Json& place : Realm{player}.places()) {
    const Land town{place};
    const float lot = lotOf(town.spot(), static_cast<int>(round / kHour % 1000));
    // contains() has to be asked first, because best[] would add an empty entry for a state that
    // isn't there yet. The lowest lot of each state wins.
    if (isFamous(town) && town.state() > 0 && (!best.contains(town.state()) || lot < best[town.state()].first)) best[town.state()] = {lot, town};
  }
  std::vector<Land> all;
  for (const auto& [state, city] : best) all.push_back(city.second);
  return all;
}

// In the round of 21:00 whatever is later than 18:00 counts, so that of 19:00 is still in and
// yesterday's are out. takeShare() stores this shortened list, which keeps it from growing.
Json tookShares(const Player& player, int64_t round) {     // of this evening
  Json all = Json::array();
  for (const Json& each : player.world[kTaken])
    if (each.whole() > round - kEvening) all.add(each);
  return all;
}

constexpr const char* kGiven = "rareGiven";                // by a town, to those who are played: the round, and how many
// A count from an earlier round reads as 0, so the town's record needs no clearing between rounds.
int64_t givenBy(const Land& town, int64_t round) { return town.row[kGiven].el(1).whole() == round ? town.row[kGiven].el(2).whole() : 0; }
// Shares start to go when the making ends, half an hour into the round: at 20:40 ten of the 20 are
// gone, besides those the town gave to players, and by 20:50 none is left.
int64_t sharesLeft(const Player& player, const Land& town, int64_t round) {              // others come as well, one a minute
  constexpr int64_t kMinute = 60;
  const int64_t others = std::max<int64_t>(0, player.now() - round - kMaking) / kMinute;
  return std::max<int64_t>(0, kShares - others - givenBy(town, round));
}

// True already while the goods are being made; takeShare() checks the time itself. The search
// through all places comes last, as it costs the most.
bool makesRare(Player& player, const Land& town) {
  const int64_t round = roundAt(player);
  if (round == 0 || !isFamous(town) || sharesLeft(player, town, round) == 0) return false;
  const Json taken = tookShares(player, round);
  // One share a round, whichever city it comes from.
  if (taken.size() >= kMostAnEvening || rows::has(taken, round)) return false;
  return std::ranges::any_of(rareCities(player), [&](const Land& city) { return city.spot() == town.spot(); });
}

Json rareNow(Player& player) {
  Json cities = Json::array();
  const int64_t round = roundAt(player);
  for (const Land& city : rareCities(player))
    cities.add(Json::map({{"castle_id", city.castleId()},
                          {"land_type", city.type()},
                          {"land_lv", city.row["land_lv"]},
                          {"state", city.state()},
                          {"sp_pro_update_ts", round},
                          {"sp_pro_need_ts", kMaking}}));
  constexpr int kOver = -1, kCounts = 1, kRuns = 2;
  const bool isReady = round > 0 && player.now() >= round + kMaking;
  const int64_t evening = hourOf(player.now(), kFirstHour);
  // Reached from 22:00 until midnight. Earlier in the day the answer counts down to 19:00 instead,
  // with no cities.
  if (round == 0 && player.now() >= evening) return ok(Json::map({{"status", kOver}}));
  // At 20:10 next_ts is 20:30, when the goods are ready; at 20:40 it is 21:00, when the next round
  // begins.
  return ok(Json::map(
      {{"status", isReady ? kRuns : kCounts}, {"next_ts", round > 0 ? round + (isReady ? kHour : kMaking) : evening}, {"sp_castle_info", cities}}));
}

// ---- Levies

Json levy(Player& player, const Json& castleId) {
  const Land town = landAt(player, castleId);
  Json record = Json::map();
  addOutput(player, town, record);
  if (!isHis(player, town)) return refuse("该据点不属于本国");
  // While the town makes something rare that this player can still get, he can't make an ordinary
  // levy there.
  if (record["sp_pro_drop"] || record["end_ts"].whole() > player.now()) return refuse("尚未生产完成");
  const int order = doubleLevy(town);
  std::string price = priceOf(town);
  const int64_t prestige = numbers(price, '|')[1];
  // If he lacks the order or twice the prestige, the levy goes on as a single one at the plain
  // price.
  const bool isDouble = order && held(player, order) > 0 && held(player, PRESTIGE) >= 2 * prestige;
  if (isDouble) price = fmt::format("{}|{},{}|1", static_cast<int>(PRESTIGE), 2 * prestige, order);
  if (!pay(player, price)) return refuse("威望不足");
  // Set only after the payment, so a refused levy doesn't start the wait again.
  player.set(kLevied, town.castleId().text(), player.now());
  const std::vector<int64_t> goods = numbers(yieldOf(town));
  // roll() has to stay within the list, hence the 1 taken off its size.
  const int64_t good = goods[static_cast<size_t>(roll(0, static_cast<int>(goods.size()) - 1))];
  return ok(give(player, itemText(good, isDouble ? 2 : 1)), price);
}

Json takeShare(Player& player, const Json& castleId) {
  const Land town = landAt(player, castleId);
  const int64_t round = roundAt(player);
  if (!isHis(player, town)) return refuse("该据点不属于本国");
  if (!makesRare(player, town)) return refuse("特殊物资已被领完");
  if (player.now() < round + kMaking) return refuse("尚未生产完成");
  Json taken = tookShares(player, round);
  taken.add(round);
  player.world.set(kTaken, taken);
  // The count lies with the town, not the player, so each share taken leaves one fewer for the
  // others.
  keepTown(player, town.spot(), Json::map({{kGiven, Json::array({round, givenBy(town, round) + 1})}}));
  return ok(give(player, fmt::format("{}|1", roll(2019, 2024))), "");
}

const Command replies[] = {{"gainCqrCastle", [](Player& player, const Json& arguments) { return levy(player, arguments.el(1)); }},
                           {"gainCqrCastleSpecialOutput", [](Player& player, const Json& arguments) { return takeShare(player, arguments.el(1)); }},
                           {"getAct145Info", [](Player& player, const Json&) {
                              const Json now = rareNow(player);
                              // After the last round there is no next_ts; it reads as 0 and no
                              // push is set.
                              if (const int64_t next = now.el(2)["next_ts"].whole(); next > player.now())
                                pushAt(player, next, EventName::ACT145_PUSH);
                              return now;
                            }}};

}  // namespace

// levy() relies on this for its own checks: end_ts tells whether the wait is over, and sp_pro_drop
// whether the town is busy with rare goods.
void addOutput(Player& player, const Land& town, Json& record) {
  constexpr int64_t kTwiceAsFast = 116;                    // the activity
  // Who has never levied here gets a start four hours back, so the town is ready for him at once.
  const int64_t now = player.now(), last = player.world[kLevied][town.castleId().text()].whole(), start = last > 0 ? last : now - kPeriod;
  // Worked out on each call, so the activity also shortens a wait that is already running: a levy
  // at 12:00 is ready again at 14:00 instead of 16:00.
  const int64_t end = start + kPeriod / (activityOf(player, kTwiceAsFast) ? 2 : 1);
  for (const auto& [field, value] :
       {std::pair<const char*, Json>{"need_item", priceOf(town)}, {"start_ts", start}, {"ready_ts", end}, {"end_ts", end}})
    record.set(field, value);
  if (!makesRare(player, town)) return;
  const int64_t round = roundAt(player);
  for (const auto& [field, value] : {std::pair<const char*, Json>{"sp_pro_drop", "2019,2020,2021,2022,2023,2024"},
                                     {"sp_pro_update_ts", round},
                                     {"sp_pro_need_ts", kMaking},
                                     {"sp_pro_limit_count", sharesLeft(player, town, round)},
                                     {"sp_pro_show_info", "145"}})
    record.set(field, value);
}

Json rareHarvest(const Player& player) {
  constexpr int64_t kActivity = 145;
  const int64_t now = player.now(), evening = hourOf(now, kFirstHour);
  // Shown from 18:00 until 22:00, though startts stays at 19:00.
  if (now < evening - kHour || now >= evening + kEvening) return {};     // it is announced an hour before
  return Json::map({{"aid", kActivity}, {"startts", evening}, {"endts", evening + kEvening}, {"avalue", ""}});
}
// Within those hours this is 22:00, otherwise the next 18:00.
int64_t rareHarvestTurns(const Player& player) {
  const Json now = rareHarvest(player);
  return now ? now["endts"].whole() : nextHour(player.now(), kFirstHour - 1);
}

}  // namespace server
