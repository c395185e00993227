// Orders of gold and packs for real money: each is kept under its number. Nobody can pay here, so nothing follows. Then what such orders have
// brought before: the month card, with which gold comes by letter each day.
#include "engine/time.h"
#include "game/config/mail_types.h"
#include "server/activities.h"
#include "server/clock.h"
#include "server/mail.h"
#include "server/today.h"

namespace server {
namespace {

Json keep(Player& player, const Json& gold, const Json& kind, const Json& wish) {
  const Json order = Json::map({{"gold", gold.whole() / 10}, {"kind", kind.whole()}, {"for", wish.whole()}});
  return ok(player.change("orders", [&](Json& orders) { orders.add(order); }).size());
}

constexpr const char* kDaysLeft = "getMcardLeftDay";
void expectCard(Player&);
const Later card{"monthCard", Missed::All, [](Player& player, const Json&) {
                   const int64_t left = player.data(kDaysLeft).whole() - 1;
                   if (left < 0) return;
                   player.setData(kDaysLeft, left);
                   sendMail(player, Json::map({{"mtype", MailType::SYSTEM},
                                               {"title", "月卡"},
                                               {"content", fmt::format("今日的100元宝已随信送到，月卡还剩{}天。", left)},
                                               {"content2", "10|100"}}));
                   expectCard(player);
                 }};
void expectCard(Player& player) {
  if (player.data(kDaysLeft).whole() > 0) card.at(player, nextHour(player.now(), 0));
}

// Each pack is there until its hour, and again on the next day. Whoever had all of it gets more when its time has come. The shop leads to their page
// by their number there, so those come first that it shows: what he can buy now.
Json packs(const Player& player, bool areAll) {
  Json open = Json::array(), others = Json::array();
  for (Json pack : player.data("getAct1004Info")["cfg"]) {
    pack.set("end_ts", hourOf(player.now(), pack["until"].as<int>()));
    if (pack["buy_ts"] && pack["buy_ts"].whole() <= player.now()) pack.set("buy_num", 0);
    if (pack["end_ts"].whole() > player.now()) (pack["buy_num"].whole() < pack["buy_num_limit"].whole() ? open : others).add(pack);
  }
  if (areAll)
    for (const Json& pack : others) open.add(pack);
  return Json::map({{"cfg", open}});
}
Json banner(const Player& player) {                        // of the shop, as long as the activity runs that sells them
  constexpr int kSale = 1004;
  return activityOf(player, kSale) ? ok(Json::array({1, packs(player, false)})) : ok(Json::array({0}));
}

const Command replies[] = {
    {"getTradeCode", [](Player& player, const Json& arguments) { return keep(player, arguments.el(2), arguments.el(4), arguments.el(5)); }},
    {"getAct1004TradeCode", [](Player& player, const Json& arguments) { return keep(player, arguments.el(2), arguments.el(4), {}); }},
    {kDaysLeft,
     [](Player& player, const Json&) {
       expectCard(player);                                 // for games that are older than its letters
       return player.world[kDaysLeft];
     }},
    {"getActGiftInfo", [](Player& player, const Json&) { return banner(player); }},
    {"getAct1004Info", [](Player& player, const Json&) { return ok(packs(player, true)); }}};

}  // namespace
}  // namespace server
