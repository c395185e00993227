/*
 * Picks prizes by chance from lists whose places count from 1, each roll over the whole list, so a
 * prize can come twice. draw() gives each one to the player at once, while leftDraws() names
 * rewards and books nothing. An empty list yields no prizes.
 */
#include "server/commands/draws/draw.h"

#include "game/core/dice.h"
#include "server/purse.h"

namespace server {

std::vector<Drawn> draw(Player& player, const Json& prizes, int count) {
  std::vector<Drawn> all;
  for (int i = 0; i < count && prizes.size() > 0; ++i) {
    const int place = roll(1, static_cast<int>(prizes.size()));
    all.push_back({place, give(player, prizes.el(place))});
  }
  return all;
}

std::vector<std::string> leftDraws(const Json& prizes, int64_t count) {
  std::vector<std::string> rewards;
  for (int64_t i = 0; i < count && prizes.size() > 0; ++i) rewards.push_back(prizes.el(roll(1, static_cast<int>(prizes.size()))).text());
  return rewards;
}

Json placeRewards(const Json& steps) {
  Json all = Json::array();
  // A step of [4, 10, reward] becomes min_rank 4 and max_rank 10.
  for (const Json& step : steps) all.add(Json::map({{"min_rank", step.el(1)}, {"max_rank", step.el(2)}, {"reward", step.el(3)}}));
  return all;
}

}  // namespace server
