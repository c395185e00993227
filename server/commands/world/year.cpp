// The time of the year, which is the same for all: each dawn begins another season, and brings what the map says; and the hours of the day.
#include "server/commands/world/year.h"

#include "engine/time.h"
#include "game/config/ids.h"
#include "game/net/pushes.h"
#include "server/clock.h"
#include "server/today.h"

namespace server {
namespace {

constexpr int kDawn = 6, kDusk = 18;
enum Season { SPRING = 1, SUMMER, AUTUMN, WINTER };

Season seasonAt(int64_t now) {
  constexpr int64_t kHour = 3600, kDay = 24 * kHour;
  constexpr Season kYear[] = {WINTER, SPRING, SUMMER, AUTUMN};
  return kYear[(now + Time::zone(now) - kDawn * kHour) / kDay % std::ssize(kYear)];
}

Json now(const Player& player) {
  const int hour = Time::calendar(player.now()).hour;
  return Json::map({{"open", 1}, {"season", seasonAt(player.now())}, {"night", hour < kDawn || hour >= kDusk ? 1 : 0}});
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

Json seasonYield(const Player& player) {
  constexpr double kOfAll = 0.1, kOfOne = 0.2;
  constexpr int kOwn[] = {0, WOOD, FOOD, 0, IRON};         // by season; autumn has more of all
  const Season season = seasonAt(player.now());
  Json parts = Json::map();
  for (const int resource : {SILVER, WOOD, FOOD, IRON})
    parts.set(std::to_string(resource), season == AUTUMN ? kOfAll : resource == kOwn[season] ? kOfOne : 0);
  return parts;
}

}  // namespace server
