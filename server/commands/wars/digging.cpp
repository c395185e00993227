// While the victors of the war over the capital feast, blueprints are buried around it. The war god leads each player to some, and others of his
// state find them as well; when it has them all, there is a banquet. Elsewhere little lies in the ground.
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/wars/rules.h"
#include "server/commands/wars/capital_war.h"
#include "server/commands/world/lands.h"
#include "server/purse.h"
#include "server/states.h"

namespace server {
namespace {

constexpr const char *kPoints = "warPoints", *kSearch = "search", *kFound = "foundPlans";

int64_t warOf(const Player& player) { return capitalRecord(player)["cid"].whole(); }
bool isFeast(const Player& player) { return capitalRecord(player)["status"].whole() == CapitalPhase::Banquet; }
bool isVictor(const Player& player) { return capitalRecord(player)["state"].whole() == stateOf(player) % kImperial; }
int64_t seizedBy(const Player& player) {                   // the higher the level of the war, the more
  constexpr int64_t kMost = 12;
  return std::min(kMost, capitalRecord(player)["level"].whole() + (isVictor(player) ? 3 : 1));
}

// ---- What he knows and has found

Json searchOf(const Player& player) {                      // each war begins it anew
  const Json known = player.world[kSearch];
  return known["war"].whole() == warOf(player) ? known : Json::map({{"war", warOf(player)}, {"round", 0}, {"task", 0}, {"status", 0}});
}
void keepSearch(Player& player, std::initializer_list<std::pair<const char*, Json>> fields) {
  Json search = searchOf(player);
  for (const auto& [field, value] : fields) search.set(field, value);
  player.world.set(kSearch, search);
}

std::string planOf(int64_t number) { return fmt::format("{}|1", 2019 + number % 6); }

void addFound(Player& player, const std::string& plan) {   // his state hears of it
  const Json row = Json::map({{"war", warOf(player)}, {"state", stateOf(player)}, {"reward", plan}, {"uname", player.profile().name()}});
  player.everybody->change(kFound, [&](Json& found) { found.add(row); });
}

Json finders(const Player& player) {                       // players, and now and then somebody else
  constexpr int64_t kPause = 1800;
  Json all = Json::array();
  for (const Json& found : player.everybody->world[kFound])
    if (found["war"].whole() == warOf(player) && found["state"].whole() == stateOf(player)) all.add(found);
  const int64_t others = (player.now() - capitalRecord(player)["start_ts"].whole()) / kPause;
  for (const Json& who : members(player, stateOf(player)))
    if (who["uid"].whole() != player.uid && all.size() < std::min(seizedBy(player), others))
      all.add(Json::map({{"reward", planOf(who["uid"].whole())}, {"uname", who["uname"]}}));
  return all;
}

// ---- The war god, and the banquet

Json dinner(const Player& player) { return ok(finders(player), 0, seizedBy(player), searchOf(player)); }

int64_t priceOf(const Player& player, int64_t round) {
  constexpr int64_t kElsewhere = 10;
  const Json row = rows::find(player.data("getDigScore"), "round", round);
  return row ? row["score"].whole() : kElsewhere;
}

int64_t priceThere(const Player& player) {                 // where the god of war has told him to dig
  const int64_t round = searchOf(player)["round"].whole();
  return priceOf(player, isVictor(player) ? std::max<int64_t>(0, round - 1) : round);
}

Json askForPlace(Player& player) {
  const Json search = searchOf(player);
  const Visit visit = visitOf(search, isVictor(player));
  if (!isFeast(player)) return refuse("国宴已经结束");
  if (visit.kind == Visit::Named || visit.kind == Visit::UsedUp) return refuse("战神已无话可说");
  if (!payGold(player, visit.price())) return refuse("元宝不足");
  const Realm realm{player};
  Spot place = Spot::capital();
  while (!realm.isFree(place)) place = {roll(240, 260), roll(240, 260)};
  keepSearch(player, {{"round", search["round"].whole() + 1}, {"task", place.castleId()}, {"status", 0}});
  player.world.set(kPoints, std::max(player.world[kPoints].whole(), priceThere(player)));      // who has paid for the secret can dig it up
  return ok();
}

Json congratulate(Player& player) {
  constexpr int64_t kPlans = 2013;                         // golden ones
  if (!isFeast(player)) return refuse("国宴已经结束");
  if (finders(player).size() < seizedBy(player)) return refuse("国宴尚未开席");
  if (searchOf(player)["gift"].flag()) return refuse("您已经恭贺过了");
  keepSearch(player, {{"gift", 1}});
  const std::string gift = fmt::format("{}|1", kPlans + roll(0, 5));
  give(player, gift);
  return ok(gift, 0);
}

// ---- Digging

Json dig(Player& player, const Json& castleId) {
  constexpr int kElsewhere = 100;
  const Json search = searchOf(player);
  const bool isThere = !search["status"].flag() && search["task"].whole() == castleId.whole();
  const int64_t points = player.world[kPoints].whole(), price = isThere ? priceThere(player) : priceOf(player, kElsewhere);
  if (!Realm{player}.takesCastle(placeNamed(castleId))) return refuse("这里无法挖掘");
  if (points < price) return refuse("血战积分不足");
  player.world.set(kPoints, points - price);
  if (isThere) {
    const std::string plan = planOf(roll(0, 5));
    keepSearch(player, {{"status", 1}});
    addFound(player, plan);
    return ok(0, give(player, plan + ",10|20"), 0);
  }
  const std::string found = roll(1, 3) > 1 ? itemText(roll(1, 4), roll(1, 5) * 1000) : "";
  return ok(0, found.empty() ? Json("") : give(player, found), 0);
}

const Command replies[] = {{"getUserStateDinner", [](Player& player, const Json&) { return dinner(player); }},
                           {"acceptDinnerTask", [](Player& player, const Json&) { return askForPlace(player); }},
                           {"celebrateDinnerTask", [](Player& player, const Json&) { return congratulate(player); }},
                           {"diggingInCenter", [](Player& player, const Json& arguments) { return dig(player, arguments.el(1)); }}};

}  // namespace
}  // namespace server
