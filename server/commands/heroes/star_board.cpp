// The jewels of heroes: which lie in the bag, which sit in whose grooves, and what flows into them.
#include <set>

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/commands/items/lock.h"
#include "server/heroes.h"
#include "server/jewels.h"
#include "server/pieces.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int kGrooves = 6;

Json inBag(const Player& player, int64_t jewel) { return rows::find(pieces(player, JEWEL, 0), "uhsid", jewel); }

Json bag(const Player& player) {                           // by type
  Json byType = Json::map();
  for (int type = 1; type <= 9; ++type) byType.set(std::to_string(type), Json::array());
  for (const Json& jewel : pieces(player, JEWEL, 0)) {
    Json same = byType[jewel["hstype"].text()];
    same.add(jewel);
    byType.set(jewel["hstype"].text(), same);
  }
  return byType;
}

bool isOpen(const Player& player, int64_t groove) {
  const Json row = ConfigData::find("hero_star_groove", groove);
  const int64_t next = player.data("getPlayerInfo")["mission"]["umid"].whole();
  return row && (player.profile().level() >= row["lv_require"].whole() || next > row["need_mid"].whole());
}

Json grooves(const Player& player, int64_t hero) {
  const Json worn = pieces(player, JEWEL, hero);
  Json all = Json::array();
  for (int place = 1; place <= kGrooves; ++place) {
    const Json jewel = rows::find(worn, "groove", place);
    Json groove = Json::map({{"unlock", isOpen(player, place) ? 1 : 0}, {"uhsid", jewel["uhsid"].whole()}});
    if (jewel) groove.set("hero_star", jewel);
    all.add(groove);
  }
  return all;
}

void move(Player& player, const Json& jewel, int64_t hero, int64_t groove) {
  changePiece(player, JEWEL, jewel["uhsid"].whole(), [&](Json& now) {
    now.set("hid", hero);
    now.set("groove", groove);
  });
}

Json inlay(Player& player, int64_t hero, int64_t groove, int64_t number) {
  const Json jewel = inBag(player, number);
  if (!jewel || jewel["hstype"].whole() == 1 || !heroRow(player, hero)) return refuse("无法装备将星");
  if (!isOpen(player, groove)) return refuse("星槽尚未开启");
  if (const Json old = rows::find(pieces(player, JEWEL, hero), "groove", groove)) move(player, old, 0, 0);
  move(player, jewel, hero, groove);
  return ok();
}

Json takeOut(Player& player, int64_t hero, int64_t groove) {
  const Json jewel = rows::find(pieces(player, JEWEL, hero), "groove", groove);
  if (hero == 0 || !jewel) return refuse("星槽中没有将星");
  move(player, jewel, 0, 0);
  return ok();
}

Json turnLock(Player& player, int64_t number) {
  const Json jewel = changePiece(player, JEWEL, number, [](Json& now) { now.set("itemLock", now["itemLock"].flag() ? 0 : 1); });
  return jewel ? ok() : refuse("没有这颗将星");
}

bool isPrecious(const Json& jewel) { return jewel["quality"].whole() >= 4 && jewel["hsid"].whole() != 104; }

// Into one in the bag or on a hero, from the bag.
Json melt(Player& player, int64_t into, const std::vector<int64_t>& numbers, const Json& password) {
  constexpr int kTopLevel = 10, kMost = 18;
  const Json main = rows::find(pieces(player, JEWEL), "uhsid", into), bag = pieces(player, JEWEL, 0);
  if (!main || main["hstype"].whole() == 1 || main["lv"].whole() >= kTopLevel || numbers.empty() || numbers.size() > kMost) return refuse("无法融合");
  int64_t experience = main["exp"].whole();
  for (const int64_t number : std::set(numbers.begin(), numbers.end())) {
    const Json jewel = rows::find(bag, "uhsid", number);
    if (!jewel || number == into || jewel["itemLock"].flag()) return refuse("无法融合");
    if (isPrecious(jewel) && locked(player, password)) return refuse(kLocked);
    experience += jewel["exp"].whole() + jewel["self_exp"].whole();
  }
  for (const int64_t number : numbers) dropPiece(player, JEWEL, number);
  return ok(changePiece(player, JEWEL, into, [experience](Json& jewel) {
    jewel.set("exp", experience);
    jewel.set("lv", levelOfJewel(jewel["quality"].as<int>(), experience));
  }));
}

const Command replies[] = {
    {"getAllHeroStar", [](Player& player, const Json&) { return ok(bag(player)); }},
    {"getHeroStarGrooveInfo", [](Player& player, const Json& arguments) { return ok(grooves(player, arguments.el(1).whole())); }},
    {"inlayHeroStar",
     [](Player& player, const Json& arguments) { return inlay(player, arguments.el(1).whole(), arguments.el(2).whole(), arguments.el(3).whole()); }},
    {"resetHeroStar", [](Player& player, const Json& arguments) { return takeOut(player, arguments.el(1).whole(), arguments.el(2).whole()); }},
    {"combineHeroStar",
     [](Player& player, const Json& arguments) { return melt(player, arguments.el(1).whole(), numbers(arguments.el(2).text()), arguments.el(3)); }},
    {"lockHeroStar", [](Player& player, const Json& arguments) { return turnLock(player, arguments.el(1).whole()); }},
};

}  // namespace
}  // namespace server
