// The player's castle moves: by relocation orders, or because an officer calls.
#include "game/config/config_data.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/items/castle_orders.h"
#include "server/changes.h"
#include "server/commands/march/raids.h"
#include "server/commands/tasks/welcome.h"
#include "server/commands/world/lands.h"
#include "server/commands/world/summons.h"
#include "server/purse.h"

namespace server {
namespace {

using namespace CastleMove;

bool isOpen(const Player& player, int area) {
  constexpr int64_t kForCastles = 2;
  return rows::find(areasOf(player), "world_pos", area)["open"].whole() >= kForCastles;
}

int openArea(const Player& player, const std::vector<int>& among) {
  for (;;)
    if (const int area = among[roll(0, static_cast<int>(among.size()) - 1)]; isOpen(player, area)) return area;
}

Spot placeFor(const Player& player, const Realm& realm, Way way, Spot wish) {
  const int home = player.home().area();
  if (way == There) return wish;
  if (way == FirstTime) return realm.anywhere(home);
  if (way == ToTheCentre) return realm.anywhere(openArea(player, {6, 7, 8, 11, 13, 16, 17, 18}));
  return realm.anywhere(openArea(player, {0, 1, 2, 3, 4, 5, 6, 7, 9, 10, 11, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24}));
}

void settle(Player& player, Spot spot) {
  sendHelpHome(player);
  player.set("getPlayerInfo", "castle_id", spot.castleId());
  player.everybody->push(kLandsChanged);
}

// His heroes would not find their way home.
Json whyNotNow(const Player& player) {
  const Json heroes = player.world["heroes"];
  const bool isAway = std::ranges::any_of(heroes, [](const Json& hero) { return hero["in_attack"].flag(); });
  return isAway ? refuse("当前有武将出征中，无法迁城。") : Json();
}

bool livesOnTheRim(const Player& player) {                 // who does may come back to the middle
  constexpr int kAreas = 5;
  const int area = player.home().area(), column = area / kAreas, row = area % kAreas;
  return column == 0 || column == kAreas - 1 || row == 0 || row == kAreas - 1;
}

constexpr const char* kAtWar = "move_castle_at_war";       // of his record: {num, list}: how many moves cost so many orders

// While somebody marches against his castle in an imperial season.
bool isAtWar(const Player& player) {
  return isInSeason(player) && player.data("getPlayerInfo")[kAtWar]["num"].whole() > 0 && player.data("getCastleDefInfo")["group"].size() > 0;
}
int64_t ordersFor(const Player& player, int order) {
  return isAtWar(player) ? std::max<int64_t>(1, rows::find(player.data("getPlayerInfo")[kAtWar]["list"], "itemid", order)["count"].whole()) : 1;
}
Json countMove(Player& player) {                           // answers what the next ones cost
  Json atWar = player.data("getPlayerInfo")[kAtWar];
  if (!isAtWar(player)) return atWar;
  atWar.set("num", atWar["num"].whole() - 1);
  player.set("getPlayerInfo", kAtWar, atWar);
  return atWar;
}

// What he lacks of the orders is bought with gold, if he says so.
Json move(Player& player, Way way, Payment payment, Spot wish) {
  const int order = way == Anywhere ? kOrder : way == There ? kOrderThere : kFirstOrder;
  const Realm realm{player};
  if (const Json refusal = whyNotNow(player)) return refusal;
  if (way == There && !realm.takesCastle(wish)) return refuse("该位置无法迁城");
  if (way == There && !isOpen(player, wish.area())) return refuse("该区域尚未开放");
  if (way == ToTheCentre && !livesOnTheRim(player)) return refuse("您的城池已在州城");
  const int64_t needed = way == ToTheCentre ? 0 : ordersFor(player, order), own = std::min(needed, held(player, order));
  const int64_t gold = (needed - own) * ConfigData::row("item", order)["price"].whole();
  if (gold > 0 && (payment != Bought || !payGold(player, gold))) return refuse("道具数量不足");
  pay(player, itemText(order, own));
  const Json atWar = countMove(player);
  const Spot spot = placeFor(player, realm, way, wish);
  settle(player, spot);
  return ok(gold, spot.castleId(), atWar);
}

// To a goal of the world that lies around the centre.
Json moveToTheRing(Player& player) {
  const std::string price = fmt::format("{}|1", kFirstOrder);
  if (const Json refusal = whyNotNow(player)) return refusal;
  if (!pay(player, price)) return refuse("道具数量不足");
  const Spot spot = placeFor(player, Realm{player}, ToTheCentre, {});
  settle(player, spot);
  return ok(spot.castleId(), price);
}

// Beside whoever has called, as near as there is room.
Json follow(Player& player, const Json& castleId) {
  const Realm realm{player};
  const Spot friends = placeNamed(castleId);
  if (realm.at(friends)["sms_count"].whole() <= 0) return refuse("召唤已结束");
  if (const Json refusal = whyNotNow(player)) return refusal;
  const std::optional<Spot> spot = realm.near(friends);
  if (!spot) return refuse("附近没有空地");
  takePlace(player, realm.at(friends)["uid"].whole());
  settle(player, *spot);
  return ok(spot->castleId());
}

const Command replies[] = {
    {"moveCastle",
     [](Player& player, const Json& arguments) {
       return move(player, arguments.el(1).as<Way>(), arguments.el(2).as<Payment>(), {arguments.el(3).as<int>(), arguments.el(4).as<int>()});
     }},
    {"couldReturnToMapMiddle", [](Player& player, const Json&) { return ok(livesOnTheRim(player) && !isNewcomer(player) ? 1 : -1); }},
    {"gotoMiddleCircle", [](Player& player, const Json&) { return moveToTheRing(player); }},
    {"ACSummons", [](Player& player, const Json& arguments) { return follow(player, arguments.el(1)); }},
};

}  // namespace
}  // namespace server
