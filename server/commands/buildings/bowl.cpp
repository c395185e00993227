// The treasure bowl: the bags of the day, resources for others, and bales.
#include <fmt/format.h>
#include <fmt/ranges.h>

#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "server/commands/city/fields.h"
#include "server/purse.h"

namespace server {
namespace {

// One record in the player's world, bowl, holds the day's bags, which of them are open, the
// special offer, the pause between exchanges and the bales made. The function of that name answers
// the record, or deals and stores a new one when the day has changed, so commands read it through
// there, alter their own fields and write it back with keep. The pause is carried into the next
// day, while purchases and bales start again.
constexpr int kBags = 8, kOffer = 9;                       // it is bought as the ninth bag
enum State { Closed, Open, Bought };

// The shuffle works on a list of its own, so the order in the source stays as it was. If there are
// fewer entries than asked for, all of them come back in random order.
Json drawn(const Json& all, int count) {
  std::vector<Json> list(all.begin(), all.end());
  shuffle(list);
  Json some = Json::array();
  for (const Json& each : list)
    if (some.size() < count) some.add(each);
  return some;
}

Json bagsFor(const Player& player) {                       // that his city can pay for
  constexpr int64_t kGrown = 18;                           // level of the palace
  const int64_t palace = player.levelOf(BuildingType::PALACE);
  // A palace of level 17 still draws from smallBags, one of level 18 from bowlBags.
  return drawn(player.world[palace < kGrown ? "smallBags" : "bowlBags"], kBags);
}

void keep(Player& player, const Json& bowl) { player.world.set("bowl", bowl); }

// As it is today. Once he has bought, the bags are those of the next day.
Json bowl(Player& player) {
  const Json before = player.world["bowl"];
  // Midnights are compared, not hours gone by: a record made at 23:50 is already replaced at
  // 00:10.
  if (before && Time::midnight(before["day"].whole()) == Time::midnight(player.now())) return before;
  Json states = Json::array();
  while (states.size() < kBags) states.add(Closed);
  // After a purchase the record already holds the bags for the next day, and only their order is
  // drawn anew. Whatever is not named here, such as bought and bales, is gone with the old record.
  const Json today = Json::map({{"day", player.now()},
                                {"bags", before["bought"].flag() ? drawn(before["bags"], kBags) : bagsFor(player)},
                                {"states", states},
                                {"offer", drawn(player.world["bowlOffers"], 1).el(1)},
                                {"opens", player.now()},
                                {"trades", before["trades"]}});
  // The draw is stored at once; otherwise each request would deal different bags.
  keep(player, today);
  return today;
}

std::string listed(const Json& all) {                      // "1,2"
  std::string text;
  for (const Json& each : all) addField(text, each.text());
  return text;
}

// Bags and states are listed in the same order on either side of a semicolon, so the third state
// belongs to the third bag. The remaining pause is held at 0 once it is over.
Json record(Player& player, const Json& bowl) {
  const bool isBought = bowl["bought"].flag();
  return Json::map({{"status", isBought ? 2 : 1},
                    {"ts", bowl["opens"]},
                    {"cdtime", std::max<int64_t>(0, bowl["opens"].whole() - player.now())},
                    {"data", listed(bowl["bags"]) + ";" + listed(bowl["states"])},
                    {"price", fmt::format("{}|{}", bowl["offer"].text(), static_cast<int>(isBought ? Bought : Closed))}});
}

Json openBag(Player& player, int64_t number) {
  constexpr int64_t kPause = 600;
  Json now = bowl(player), states = now["states"];
  // The range is tested before the state is looked up, so only numbers 1 to 8 get that far. A
  // purchase closes the remaining bags for the day.
  if (now["bought"].flag() || number < 1 || number > kBags || states.el(number).whole() != Closed) return refuse("无法打开宝袋");
  if (now["opens"].whole() > player.now()) return refuse("打开宝袋冷却中");
  states.set(std::to_string(number), Open);
  now.set("states", states);
  // A bag opened at second 1000 lets the next be opened from 1600 on. A new day's record starts
  // with the present time here, so its first bag needs no waiting.
  now.set("opens", player.now() + kPause);
  keep(player, now);
  return ok(now["bags"].el(number), 0, record(player, now));
}

Json buyBag(Player& player, int64_t number) {
  Json now = bowl(player);
  if (now["bought"].flag()) return refuse("今日已购买");
  const bool isOffer = number == kOffer;
  const std::vector<int64_t> parts = numbers((isOffer ? now["offer"] : now["bags"].el(number)).text(), '|');
  // Short entries are refused here, because the lines below index three parts.
  if (parts.size() < 3) return refuse("没有这个宝袋");
  // The two kinds are written in different orders. A bag "5|10|200" sells 10 of item 5 for 200
  // silver; the offer "200|5|10" sells the same for 200 gold.
  const auto [item, count] = isOffer ? std::pair(parts[1], parts[2]) : std::pair(parts[0], parts[1]);
  const std::string price = itemText(isOffer ? GOLD : SILVER, isOffer ? parts[0] : parts[2]);
  if (!pay(player, price)) return isOffer ? refuse("元宝不足") : tooPoor(player, price);
  const Json gain = give(player, itemText(item, count));
  // One mark covers bags and offer alike, so a single purchase a day is possible, whichever it is.
  now.set("bought", 1);
  // The next day's bags are chosen now, by the present level of the palace, and the answer below
  // already shows them.
  now.set("bags", bagsFor(player));
  keep(player, now);
  return ok(gain, 0, 0, record(player, now));
}

// The exchange: what a levy brings of one for what it brings of the other, and materials for a blueprint.
Json offers(Player& player) {
  constexpr int kMaterials[] = {1001, 1002, 1003}, kBlueprint = 2007, kNeeded = 20;
  // The yields are looked up by the number of the resource, so their positions have to match
  // SILVER, WOOD and FOOD.
  const Json levy = yieldOfALevy(player);
  Json rows = Json::array();
  const auto add = [&](int64_t given, int64_t cost, int64_t wanted, int64_t count) {
    rows.add(
        Json::map({{"tid", rows.size() + 1}, {"ori_res_type", given}, {"ori_res_count", cost}, {"aim_res_type", wanted}, {"aim_res_count", count}}));
  };
  // The six pairs of different resources get the numbers 1 to 6 and the materials 7 to 9. exchange
  // finds an offer by this number, so a change of order changes what a request means.
  for (const int given : {SILVER, WOOD, FOOD})
    for (const int wanted : {SILVER, WOOD, FOOD})
      if (given != wanted) add(given, levy.el(given).whole(), wanted, levy.el(wanted).whole());
  for (const int given : kMaterials) add(given, kNeeded, kBlueprint, 1);
  return rows;
}

// Each exchange adds to the pause. When it has become too long, he has to wait for its end.
Json pauseOf(Player& player) {
  const Json now = bowl(player)["trades"];
  // An ended pause is only read as 0; the stored value stays until the next exchange overwrites
  // it.
  const bool isOver = now["ts"].whole() <= player.now();
  return Json::map({{"ts", now["ts"].whole()}, {"value", isOver ? 0 : now["value"].whole()}});
}

Json exchange(Player& player, int64_t number) {
  constexpr int64_t kEach = 5400, kLongest = 14400;
  // The client sends just a number, and the amounts are worked out again from the present levy.
  const Json offer = rows::find(offers(player), "tid", number), before = pauseOf(player);
  if (!offer) return refuse("无法兑换");
  if (before["value"].whole() == 1) return refuse("资源兑换冷却中");
  const std::string cost = itemText(offer["ori_res_type"].whole(), offer["ori_res_count"].whole());
  if (!pay(player, cost)) return tooPoor(player, cost);
  const Json gain = give(player, itemText(offer["aim_res_type"].whole(), offer["aim_res_count"].whole()));
  // Each exchange adds 5400 seconds to whatever pause is left. Three in a row from none reach
  // 5400, 10800 and 16200; the third passes 14400, sets value to 1 and blocks further ones until
  // the whole pause has run out.
  const int64_t end = std::max(player.now(), before["ts"].whole()) + kEach;
  Json now = bowl(player);
  now.set("trades", Json::map({{"ts", end}, {"value", end - player.now() >= kLongest ? 1 : 0}}));
  keep(player, now);
  return ok(gain.el(1), cost, offers(player), pauseOf(player));
}

// Five bales a day of each resource.
Json bales(Player& player) {
  const Json made = bowl(player)["bales"];
  return Json::map({{"coin", made["coin"].whole()}, {"wood", made["wood"].whole()}, {"food", made["food"].whole()}});
}

Json bale(Player& player, int64_t resource) {
  constexpr const char* kNames[] = {"coin", "wood", "food"};
  if (resource < SILVER || resource > FOOD) return refuse("无法打包");
  // Names are found by distance from SILVER, so the three resources must be numbered in the order
  // coin, wood, food.
  const char* const name = kNames[resource - SILVER];
  Json made = bales(player);
  // The number already made picks the next step: after two bales the third row sets amount and
  // gold. The end of the table is the daily limit.
  const Json step = player.world["bales"].el(made[name].whole() + 1);
  if (!step) return refuse("今日打包次数已用完");
  if (!pay(player, fmt::format("{}|{},10|{}", resource, step["bale_number"].whole(), step["gold"].whole()))) return refuse("资源或元宝不足");
  const Json gain = give(player, step[name]);
  made.set(name, made[name].whole() + 1);
  // made holds all three counts, so replacing bales as a whole keeps those of the other two
  // resources.
  Json now = bowl(player);
  now.set("bales", made);
  keep(player, now);
  return ok(gain, made);
}

bool hasBowl(const Player& player) { return player.levelOf(BuildingType::JU_BAO_PEN) > 0; }
Command::Answer inBowl(Command::Answer answer) {           // where he has one
  // The wrapped answer is moved into the new function, which has to own it for as long as the
  // command exists.
  return [answer = std::move(answer)](Player& player, const Json& arguments) {
    return hasBowl(player) ? answer(player, arguments) : refuse("聚宝盆尚未建造");
  };
}

// The first command stands outside inBowl: without the building it answers with an empty map,
// where the others refuse.
const Command replies[] = {
    {"getTreasureBowlInfo", [](Player& player, const Json&) { return ok(hasBowl(player) ? record(player, bowl(player)) : Json::map()); }},
    {"doDrawCard", inBowl([](Player& player, const Json& arguments) { return openBag(player, arguments.el(1).whole()); })},
    {"doBuyCard", inBowl([](Player& player, const Json& arguments) { return buyBag(player, arguments.el(1).whole()); })},
    {"getResTransactionInfo", inBowl([](Player& player, const Json&) { return ok(pauseOf(player), offers(player)); })},
    {"doResTransactionInfo", inBowl([](Player& player, const Json& arguments) { return exchange(player, arguments.el(1).whole()); })},
    {"getBaleInfo", inBowl([](Player& player, const Json&) { return ok(bales(player), player.world["bales"]); })},
    {"doBale", inBowl([](Player& player, const Json& arguments) { return bale(player, arguments.el(1).whole()); })},
};

}  // namespace
}  // namespace server
