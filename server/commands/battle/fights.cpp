// What is left of fights: their logs.
#include "server/commands/battle/fights.h"

#include "game/core/rows.h"
#include "server/fight.h"
#include "server/people.h"

namespace {

// Reports that a player had on his first day tell of fights against others.
Json early(const Player& player, int64_t number) {
  const Json others = people(player), owned = player.world["heroes"];
  std::vector<int64_t> army;
  for (const Json& hero : owned)
    if (hero["enable"].whole() == 1) army.push_back(hero["h_id"].whole());
  return fight("castle", troopsOf(player, army), troopsOf(others.el(1 + std::abs(number) % others.size())), number);
}

const Command replies[] = {{"getBattleLog", [](Player& player, const Json& arguments) {
                              const int64_t number = arguments.el(1).whole();
                              const Json kept = rows::find(player.world["fights"], "number", number);
                              return ok(kept ? kept["log"] : Json(early(player, number).write()));
                            }}};

}  // namespace

int64_t nextFight(const Player& player) {
  constexpr int64_t kFirst = 100000;                       // those of reports that were there before have lower ones
  const Json all = player.world["fights"];
  return all.size() ? all.el(all.size())["number"].whole() + 1 : kFirst;
}

void keepFight(Player& player, int64_t number, const Json& log) {
  constexpr int64_t kMost = 20;
  Json all = player.world["fights"] ? player.world["fights"] : Json::array();
  all.add(Json::map({{"number", number}, {"log", log.write()}}));
  if (all.size() > kMost) all.remove(1);
  player.world.set("fights", all);
}
