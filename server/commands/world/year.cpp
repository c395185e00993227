// The time of the year, which is the same for all: a good autumn, whose harvest "outputBonuses" count; and the hours of the day.
#include "engine/time.h"
#include "server/clock.h"

namespace server {
namespace {

constexpr int64_t kHour = 3600, kDawn = 6 * kHour, kDusk = 18 * kHour;

Json now(const Player& player) {
  constexpr int kAutumn = 3;
  const int64_t time = player.now() - Time::midnight(player.now());
  return Json::map({{"open", 1}, {"season", kAutumn}, {"night", time < kDawn || time >= kDusk ? 1 : 0}});
}

void awaitTurn(Player&);
const Later turn{"dayOrNight", [](Player& player, const Json&) {
                   player.push(31, now(player));
                   awaitTurn(player);
                 }};
void awaitTurn(Player& player) {
  const int64_t midnight = Time::midnight(player.now()), time = player.now() - midnight;
  turn.at(player, midnight + (time < kDawn ? kDawn : time < kDusk ? kDusk : kDawn + 24 * kHour));
}

const Command year{"getCurrentSeasonDay", [](Player& player, const Json&) {
                     awaitTurn(player);
                     return ok(now(player));
                   }};

}  // namespace
}  // namespace server
