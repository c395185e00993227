#include "server/commands/draws/draw.h"

#include "game/core/dice.h"
#include "server/purse.h"

std::vector<Drawn> draw(Player& player, const Json& prizes, int count) {
  std::vector<Drawn> all;
  for (int i = 0; i < count && prizes.size() > 0; ++i) {
    const int place = roll(1, static_cast<int>(prizes.size()));
    all.push_back({place, give(player, prizes.el(place))});
  }
  return all;
}
