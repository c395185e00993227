// What players are told before it comes: a new season each week, and a merging of states that nobody has decided yet.
#include "engine/time.h"
#include "server/today.h"

namespace server {
namespace {

Json ahead(const Player& player) {
  constexpr int64_t kHour = 3600, kWeek = 7 * 24 * kHour;
  int64_t monday = Time::midnight(player.now());
  while (weekOf(monday) == weekOf(player.now())) monday = Time::midnight(monday + 26 * kHour);    // a day may have 25
  const int64_t stop = monday + 2 * kHour;
  const auto notice = [&](int kind, bool isOpen) {
    return Json::map({{"id", kind},
                      {"open", isOpen ? 1 : 0},
                      {"start_ts", monday + 10 * kHour},
                      {"end_ts", monday + 8 * kWeek},
                      {"stop_ts", fmt::format("{},{}", stop, stop + 4 * kHour + kHour / 2)},
                      {"value", fmt::format("session=2,time={}", monday + 8 * kWeek - 24 * kHour)},
                      {"extra", player.world["statesAhead"]}});
  };
  return player.world["statesAhead"] ? ok(Json::array({notice(1, true), notice(2, false)})) : ok(Json::array());
}

const Command entry{"getAnnounce", [](Player& player, const Json&) { return ahead(player); }};

}  // namespace
}  // namespace server
