// What players are told before it comes: a new season. Young lords hear of it on the last day, for it begins for them, too.
#include "server/changes.h"
#include "server/commands/state/season.h"
#include "server/states.h"

namespace server {
namespace {

// Answers the announcement command with at most one notice, that of the next season, or with an
// empty list while it is too early. ahead() finds when that season starts and how long before it
// this player may hear of it, then takes the other dates from the season that holds at that start.
// statesOf() adds to the notice which of the three states fights under which imperial title.
Json statesOf(const Player& player) {                      // who fights for which
  Json all = Json::array();
  for (int64_t state = 1; state <= 3; ++state) {
    const Json base = Json::map({{"state_name", stateRecord(player, state + kImperial)["reign_title"]}, {"ori_ustate", state}});
    all.add(Json::array({Json::map({{"base", base}, {"consist", Json::array({stateRecord(player, state)["reign_title"]})}})}));
  }
  return Json::map({{"name", all}});
}

Json ahead(const Player& player) {
  constexpr int64_t kDay = 86400, kWeek = 7 * kDay, kStop = 1800, kKnowsHisState = 40;
  constexpr int kSeason = 1;
  const Json own = player.data("getPlayerInfo");
  // How many seconds ahead he is told: a week from level 40 on, a day below that if he has a
  // state, otherwise 0, with which no start passes the test two lines down.
  const int64_t early = own["ulevel"].whole() >= kKnowsHisState ? kWeek : own["ustate"].flag() ? kDay : 0;
  const int64_t start = isInSeason(player) ? seasonAt(player, player.now())["next_ts"].whole() : entersSeason(player);
  if (start <= player.now() || start > player.now() + early) return ok(Json::array());
  // Looked up at its start, not at the present moment, when the season before may still be
  // running.
  const Json season = seasonAt(player, start);
  return ok(Json::array({Json::map({{"id", kSeason},
                                    {"open", 1},
                                    {"start_ts", start},
                                    {"end_ts", season["end_ts"]},
                                    {"stop_ts", fmt::format("{},{}", start - kStop, start)},
                                    {"value", fmt::format("session={},time={}", season["season"].whole(), season["harvest_ts"].whole())},
                                    {"extra", statesOf(player)}})}));
}

const Command entry{"getAnnounce", [](Player& player, const Json&) { return ahead(player); }};

}  // namespace
}  // namespace server
