// The market and the palace behind it, where ladies are met.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

constexpr const char *kMarket = "getAllMarketInfo", *kPalace = "getMarketInnerInfo";
constexpr int64_t kCarries = 14, kWhole = 10000, kOpen = 2;
// The client sends these numbers. Only Free is told apart; any other value is paid in gold.
enum Payment { Free = 1, Gold };

// Finds are kept as one text with commas, so their number is that of its fields.
int64_t findsIn(const Json& market) { return std::ssize(fields(market["reward"].text(), ',')); }

// Free visits are worked out from the time passed whenever the market is read, so callers that
// look at "cur_count" have to come through here first.
Json marketOf(Player& player) {                            // with the free visits that have come meanwhile
  return player.change(kMarket, [&](Json& market) {
    // At least 1, as it divides below.
    const int64_t pause = std::max<int64_t>(1, market["add_cd_ts"].whole());
    const int64_t missing = market["max_count"].whole() - market["cur_count"].whole(), last = market["last_update_ts"].whole();
    const int64_t came = std::clamp<int64_t>((player.now() - last) / pause, 0, missing);
    market.set("cur_count", market["cur_count"].whole() + came);
    // Keeps the part of a pause that has already passed: with a pause of 600, last 1000 and now
    // 2500, two visits come and the time moves to 2200, leaving 300 for the next. Once the visits
    // are full the time is now, so that waiting longer saves nothing up.
    market.set("last_update_ts", came == missing ? player.now() : last + came * pause);
  });
}

// Putting by "point" keeps each place once, however often he comes there. The market is read again
// for the new entry, so what goOn has just changed isn't lost.
void learn(Player& player, int64_t place) {
  Json places = player.world[kMarket].el(3);
  rows::put(places, "point", Json::map({{"point", place}}));
  player.world.set(kMarket, Json::array({1, player.data(kMarket), places}));
}

// Something of that place; where it is a lady's token, seldom she herself.
std::string findAt(int64_t place) {
  constexpr int kSeldom = 20, kTokens = 3;
  const std::vector<int64_t> all = numbers(ConfigData::row("market_point", place)["tips"].text());
  // Each entry is equally likely, so an item that is listed twice comes twice as often.
  const int64_t item = all[static_cast<size_t>(roll(1, static_cast<int>(all.size())) - 1)];
  const Json ladies = ConfigData::rows("female_hero"), lady = rows::find(ladies, "fh_itemid", item);
  // In one case of twenty she comes herself, with her id in the place of the count. Otherwise
  // there are 1 to 3 of her tokens, and of any other thing a single one.
  if (lady && roll(1, kSeldom) == 1) return itemText(LADY_CARD, lady["fhid"].whole());
  return itemText(item, lady ? roll(1, kTokens) : 1);
}

// From the first place to one of three, on to the one behind it, and back.
Json goOn(Player& player, const Json& market) {
  constexpr int64_t kFirst = 1, kBehind = 10, kLast = 20, kProgress = 200;
  // Places 11 to 13 follow the first, and 21 to 23 lie behind them: a round may go 1, 12, 22 and
  // back to 1.
  const int64_t from = market["cur_point"].whole(), to = from == kFirst ? kBehind + roll(1, 3) : from < kLast ? from + kBehind : kFirst;
  std::string finds = market["reward"].text();
  addField(finds, findAt(to));
  // Each step adds 200 of 10000, so the palace opens after 50 steps from nothing; the progress
  // stops there.
  const int64_t progress = std::min(kWhole, market["inner_open_progress"].whole() + kProgress), status = progress == kWhole ? kOpen : 1;
  player.change(kMarket, [&](Json& now) {
    now.set("cur_point", to);
    now.set("reward", finds);
    now.set("inner_open_progress", progress);
    now.set("inner_open_status", status);
  });
  // After the change above, since learn writes the whole market entry from what is stored.
  learn(player, to);
  return Json::map({{"ori_point", from}, {"next_point", to}, {"reward", finds}, {"inner_progress", progress}, {"inner_status", status}});
}

// Refusals come in order: room for the finds, then free visits or gold. Only then does he set out,
// and no step can fail halfway.
Json visit(Player& player, int64_t payment, int64_t count) {
  constexpr int64_t kMany = 10;
  constexpr const char* kPresent = "4001|2";               // for whoever pays for many
  Json market = marketOf(player), steps = Json::array();
  // Each step brings one find and he carries 14: with 10 in hand he may take 4 more steps, but not
  // 5.
  if (count < 1 || findsIn(market) + count > kCarries) return refuse("请先领取奖励");
  if (payment == Free && market["cur_count"].whole() < count) return refuse("免费次数不足");
  if (payment != Free && !payGold(player, count * market["visit_cell_gold"].whole())) return refuse("元宝不足");
  if (payment == Free) player.set(kMarket, "cur_count", market["cur_count"].whole() - count);
  // Read anew for each step, because the one before has moved him and added to his finds.
  for (int64_t number = 0; number < count; ++number) steps.add(goOn(player, player.data(kMarket)));
  const bool isMany = payment != Free && count >= kMany;
  if (isMany) give(player, kPresent);
  return ok(player.data(kMarket), steps, Json(), isMany ? kPresent : "");
}

// Emptying the finds makes room for new visits. His place and the progress towards the palace
// stay.
Json goHome(Player& player) {
  const Json gains = give(player, player.data(kMarket)["reward"]);
  player.set(kMarket, "reward", "");
  return ok(gains);
}

// ---- The palace ----

Json palaceOf(Player& player) {                            // each day others receive there
  const Json palace = player.data(kPalace);
  if (palace["next_update_ts"].whole() > player.now()) return palace;
  // The pair announced the day before becomes today's. The new pair is drawn from the other
  // ladies, so nobody receives on two days in a row: after "3,7" neither 3 nor 7 can be announced
  // next.
  const std::vector<int64_t> next = numbers(palace["next_fhids"].text());
  std::vector<int64_t> others;
  for (const Json& lady : ConfigData::rows("female_hero"))
    if (lady["is_market_inner"].flag() && !std::ranges::count(next, lady["fhid"].whole())) others.push_back(lady["fhid"].whole());
  shuffle(others);
  // Should fewer than two be left, the missing ids become 0.
  others.resize(2);
  return player.change(kPalace, [&](Json& now) {
    now.set("fhid", next.empty() ? 0 : next[0]);
    now.set("fhid_ex", next.size() < 2 ? 0 : next[1]);
    now.set("next_fhids", fmt::format("{},{}", others[0], others[1]));
    now.set("next_update_ts", nextHour(player.now(), 0));
  });
}

Json seek(Player& player, int64_t id) {                    // she is the first of today's ladies
  constexpr int64_t kPrice = 2000;
  if (!ConfigData::find("female_hero", id)["is_market_inner"].flag()) return refuse("该女将无法寻访");
  if (!payGold(player, kPrice)) return refuse("元宝不足");
  // Brings the palace up to today first. Otherwise the next reading would see that the day is over
  // and replace the lady he has just paid for.
  palaceOf(player);
  player.change(kPalace, [&](Json& palace) {
    // If she is already the second, the two change places: 3 and 7 become 7 and 3. Otherwise she
    // takes the place of the first, who is gone for today.
    if (palace["fhid_ex"].whole() == id) palace.set("fhid_ex", palace["fhid"]);
    palace.set("fhid", id);
  });
  return ok();
}

Json receive(Player& player, int64_t id) {                 // she gives five presents, seldom herself
  constexpr int kSeldom = 10;
  const Json palace = palaceOf(player), lady = ConfigData::find("female_hero", id);
  // Reached only by walking the market, until goOn has set the status to open.
  if (marketOf(player)["inner_open_status"].whole() != kOpen) return refuse("皇宫内院暂未开启");
  if (!lady || (palace["fhid"].whole() != id && palace["fhid_ex"].whole() != id)) return refuse("该女将今日不见客");
  if (!payGold(player, palace["need_gold"].whole())) return refuse("元宝不足");
  // A lady whom he already has turns into pieces, as her card goes through the same giving as
  // other items. In nine cases of ten there are 10 to 30 tokens.
  std::string presents = roll(1, kSeldom) == 1 ? itemText(LADY_CARD, id) : itemText(lady["fh_itemid"].whole(), roll(10, 30));
  // The comma can stand in front, since the text already holds her card or her tokens.
  for (const Json& item : palace["minor_items"]) presents += fmt::format(",{}|{}", item.whole(), roll(1, 5));
  return ok(palace["need_gold"], give(player, presents));
}

const Command replies[] = {
    {kMarket,
     [](Player& player, const Json&) {
       // Called for the free visits that it adds; the answer is the whole entry, with the places
       // he knows.
       marketOf(player);
       return player.world[kMarket];
     }},
    {"doMarketVisit",
     [](Player& player, const Json& arguments) {
       // A single visit is answered with the market alone, without the list of steps. A refusal,
       // whose first field isn't 1, goes back unchanged.
       const Json reply = visit(player, arguments.el(1).whole(), 1);
       return reply.el(1).whole() == 1 ? ok(reply.el(2)) : reply;
     }},
    {"doMarketVisitByCount", [](Player& player, const Json& arguments) { return visit(player, arguments.el(1).whole(), arguments.el(2).whole()); }},
    {"getMarketReward", [](Player& player, const Json&) { return goHome(player); }},
    {kPalace, [](Player& player, const Json&) { return ok(palaceOf(player)); }},
    {"doMarketInnerForceVisit", [](Player& player, const Json& arguments) { return seek(player, arguments.el(1).whole()); }},
    {"doMarketInnerInfoVisit", [](Player& player, const Json& arguments) { return receive(player, arguments.el(1).whole()); }},
};

}  // namespace
}  // namespace server
