// The traitors hold a lord of his state hostage in one of their camps. Who beats another one learns in which; he is free when that one falls.
#include "game/core/dice.h"
#include "game/world/land.h"
#include "server/commands/unrest/unrest.h"
#include "server/commands/world/lands.h"
#include "server/people.h"

namespace server {
namespace {

constexpr const char *kHeld = "heldAt", *kWho = "held";

int64_t campNear(Player& player, Spot camp) {              // another one; 0: there is none
  constexpr int kNear = 12;
  const Realm lands{player};
  for (int x = camp.x - kNear; x <= camp.x + kNear; ++x)
    for (int y = camp.y - kNear; y <= camp.y + kNear; ++y)
      if (const Spot spot{x, y}; spot != camp && Land{lands.at(spot)}.type() == LandType::TRAITORS) return spot.castleId();
  return 0;
}

Json hostage(Player& player) {                             // the same until he is free
  if (const Json known = person(player, deed(player, Unrest::Traitors, kWho).whole())) return known;
  Json fellows = Json::array();
  for (const Json& who : people(player))
    if (who["ustate"] == player.profile().state()) fellows.add(who);
  const Json who = fellows.el(roll(1, static_cast<int>(fellows.size())));
  keepDeed(player, Unrest::Traitors, kWho, who["uid"]);
  return who;
}

}  // namespace

Json traitorsNews(Player& player, Spot camp) {
  constexpr int64_t kFreed = 50;                           // points
  const int64_t known = deed(player, Unrest::Traitors, kHeld).whole();
  const bool isHere = known == camp.castleId();
  const int64_t held = isHere ? 0 : known ? known : campNear(player, camp);
  keepDeed(player, Unrest::Traitors, kHeld, held);
  if (isHere) {
    keepDeed(player, Unrest::Traitors, kWho, 0);
    score(player, Unrest::Traitors, kFreed);
    return Json::map({{"hostageStatus", Json::array({1})}});
  }
  return Json::map({{"act198Info", held ? Json::array({hostage(player)["uname"], held}) : Json::array()}});
}

}  // namespace server
