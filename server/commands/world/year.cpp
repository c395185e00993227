// The time of the year, which is the same for all: a good autumn, whose harvest "outputBonuses" count; and the hours of the day.
#include "engine/time.h"
#include "game/net/pushes.h"
#include "server/clock.h"
#include "server/today.h"

namespace server {
namespace {

constexpr int kDawn = 6, kDusk = 18;

Json now(const Player& player) {
  constexpr int kAutumn = 3;
  const int hour = Time::calendar(player.now()).hour;
  return Json::map({{"open", 1}, {"season", kAutumn}, {"night", hour < kDawn || hour >= kDusk ? 1 : 0}});
}

void awaitTurn(Player&);
const Later turn{"dayOrNight", [](Player& player, const Json&) {
                   player.push(EventName::SEASON_PUSH, now(player));
                   awaitTurn(player);
                 }};
void awaitTurn(Player& player) { turn.at(player, std::min(nextHour(player.now(), kDawn), nextHour(player.now(), kDusk))); }

const Command year{"getCurrentSeasonDay", [](Player& player, const Json&) {
                     awaitTurn(player);
                     return ok(now(player));
                   }};

}  // namespace
}  // namespace server
