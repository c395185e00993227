// The store of books: others every eight hours, or at once for gold.
#include "game/cabinet/lessons.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

constexpr const char *kStore = "bookStore", *kRenewal = "books renewed";   // {main, paper, reset}; what is counted each day
constexpr int kRenewed = 1001;                             // instead of what was wanted
constexpr int64_t kPause = 28800, kPrice = 10, kRenewals = 3;

Json offer(int64_t room, int64_t id, const std::string& goods, int64_t coin, int64_t price) {
  return Json::map({{"room", room}, {"id", id}, {"goods", goods}, {"coin_itemid", coin}, {"coin_count", price}});
}
std::string anyBook(int quality) { return itemText(BOOK, 100 * quality + roll(1, 4)); }

Json mainOffers() {                                        // from the tenth on they stand beside those for paper
  constexpr int kPrices[] = {80, 240, 600, 2400};          // by quality, from 3 on
  Json all = Json::array();
  for (int id = 1; id <= 6; ++id) {
    const int luck = roll(1, 20), quality = luck == 20 ? 6 : luck > 15 ? 5 : luck > 8 ? 4 : 3;
    all.add(offer(1, id, anyBook(quality), GOLD, kPrices[quality - 3]));
  }
  all.add(offer(1, 7, itemText(kSlips, 200), GOLD, 300));
  all.add(offer(1, 8, itemText(kSlips, 100), kGoldPaper, 5));
  all.add(offer(1, 9, itemText(kSlips, 100), GOLD, 160));
  all.add(offer(3, 10, itemText(kGoldPaper, 10), GOLD, 180));
  return all;
}
Json paperOffers() {
  return Json::array(
      {offer(2, 1, anyBook(6), kGoldPaper, 60), offer(2, 2, anyBook(5), kGoldPaper, 18), offer(2, 3, itemText(kSlips, 500), kGoldPaper, 20)});
}

void bringOthers(Player& player, int64_t next) {
  const Json papers = player.world[kStore]["paper"];
  player.world.set(kStore, Json::map({{"main", mainOffers()}, {"paper", papers && papers.size() ? papers : paperOffers()}, {"reset", next}}));
}

bool renewedItself(Player& player) {                       // whether it was due
  if (player.world[kStore]["reset"].whole() > player.now()) return false;
  player.world.remove(kStore);
  bringOthers(player, player.now() + kPause);
  return true;
}

bool isClosed(const Player& player) {
  constexpr int kFrom = 4;
  return player.levelOf(BuildingType::COUNSELLOR) < kFrom;
}

template <class... A> Json show(const Player& player, const A&... before) {
  const Json store = player.world[kStore];
  return ok(
      before..., store["main"], store["paper"],
      Json::map({{"daily_refresh_upper_bound", kRenewals}, {"refresh_count", doneToday(player, kRenewal)}, {"goods_reset_ts", store["reset"]}}));
}

Json renew(Player& player) {
  if (renewedItself(player)) return show(player, kRenewed);
  if (doneToday(player, kRenewal) >= kRenewals) return refuse("今日刷新次数已用完");
  if (!payGold(player, kPrice)) return refuse("元宝不足");
  countToday(player, kRenewal);
  bringOthers(player, player.world[kStore]["reset"].whole());
  return show(player);
}

Json sell(Player& player, int64_t room, int64_t id) {
  if (renewedItself(player)) return show(player, kRenewed);
  const char* const list = room == 2 ? "paper" : "main";
  const Json wanted = rows::find(player.world[kStore][list], "id", id);
  if (!wanted || wanted["status"].whole() == 1) return refuse("商品已售出");
  const std::string price = itemText(wanted["coin_itemid"].whole(), wanted["coin_count"].whole());
  if (!pay(player, price)) return tooPoor(player, price);
  player.change(fmt::format("{}/{}", kStore, list), "id", id, [](Json& offer) { offer.set("status", 1); });
  return show(player, give(player, wanted["goods"]));
}

template <class Answer> Command::Answer whileOpen(Answer answer) {
  return [answer](Player& player, const Json& arguments) { return isClosed(player) ? refuse("兵书阁尚未开放") : answer(player, arguments); };
}

const Command replies[] = {
    {"getMilitaryBooksShopInfo", whileOpen([](Player& player, const Json&) {
       renewedItself(player);
       return show(player);
     })},
    {"refreshMilitaryBooksMainShop", whileOpen([](Player& player, const Json&) { return renew(player); })},
    {"doMilitaryBooksShopBuy",
     whileOpen([](Player& player, const Json& arguments) { return sell(player, arguments.el(1).whole(), arguments.el(2).whole()); })},
};

}  // namespace
}  // namespace server
