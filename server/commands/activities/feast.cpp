// The feast before the march, at noon and in the evening: one cup at each.
#include "engine/time.h"
#include "server/activities.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

constexpr const char* kDrunk = "feastDrunk";               // when he last drank

// How the day goes on: from which hour, and what clients are told.
enum State { Far = 0, Noon = 1, Evening = 2, NoonSoon = 3, EveningSoon = 4, EveningFar = 5 };
constexpr std::pair<int, State> kDay[] = {{0, Far}, {11, NoonSoon}, {12, Noon}, {14, EveningFar}, {17, EveningSoon}, {18, Evening}, {20, Far}};

State stateAt(int64_t time) {
  State state = Far;
  for (const auto& [hour, next] : kDay)
    if (Time::calendar(time).hour >= hour) state = next;
  return state;
}
bool isFeast(State state) { return state == Noon || state == Evening; }
bool hasDrunk(const Player& player) {
  const int64_t last = player.world[kDrunk].whole();
  return Time::midnight(last) == Time::midnight(player.now()) && stateAt(last) == stateAt(player.now());
}
bool mayDrink(const Player& player) { return isFeast(stateAt(player.now())) && !hasDrunk(player); }

Json info(const Player& player) {
  constexpr int kOfTheKing = 42;
  const State state = stateAt(player.now());
  return ok(state, isFeast(state) && hasDrunk(player) ? 1 : 0, kOfTheKing);
}
Json drink(Player& player) {
  if (!mayDrink(player)) return refuse(hasDrunk(player) ? "主公已经喝过了" : "宴会还未开始");
  player.world.set(kDrunk, player.now());
  const Json reward = player.world["feast"];
  give(player, reward);
  return ok(reward);
}

const RedSpot redSpot{147, mayDrink, [](const Player& player) { return std::min(nextHour(player.now(), 12), nextHour(player.now(), 18)); }};
const Command replies[] = {{"getAct147Info", [](Player& player, const Json&) { return info(player); }},
                           {"gainAct147Reward", [](Player& player, const Json&) { return drink(player); }}};

}  // namespace
}  // namespace server
