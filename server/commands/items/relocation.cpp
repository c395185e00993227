// A relocation order moves the castle to a free spot of its area.
#include "game/config/ids.h"
#include "game/config/spot.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "server/people.h"
#include "server/purse.h"

namespace {

// The new spot stays in the same block of 100 by 100: from 137, near gives 101 to 200, and 100
// still belongs to 1 to 100.
Json move(Player& player) {
  constexpr const char* kOrder = "11000|1";
  const Json all = people(player);
  const Spot home = Spot::of(player.data("getPlayerInfo")["castle_id"]);
  const auto near = [](int at) { return (at - 1) / 100 * 100 + roll(1, 100); };
  Spot next = home;
  while (next == home || rows::find(all, "castle_id", next.castleId())) next = {near(home.x), near(home.y)};
  // Paid once a free spot is found and before the castle moves, so a missing order leaves it where
  // it is.
  if (!pay(player, kOrder)) return refuse("道具数量不足");
  player.set("getPlayerInfo", "castle_id", next.castleId());
  return ok(0, next.castleId());
}

const Command moveCastle{"moveCastle", [](Player& player, const Json&) { return move(player); }};

}  // namespace
