// All that runs now or is announced, as clients ask for it: activities by the clock, unrest, and the rare harvest.
#include "server/activities.h"
#include "server/clock.h"
#include "server/commands/unrest/unrest.h"
#include "server/commands/wars/levies.h"
#include "server/endings.h"

namespace server {
namespace {

const Later turns{"unrestTurns", [](Player& player, const Json&) {
                    player.push(kActivitiesChanged);
                    awaitWaves(player);
                  }};

Json activities(Player& player, const Json&) {
  followUnrest(player);
  auto [now, announced, turn] = timetableOf(player);       // which tells of its turns itself
  int64_t next = 0;
  for (const Unrest::Id id : Unrest::kAll) {
    const Json row = unrestNow(player, id).row;
    if (!row) continue;
    const bool isAhead = id == Unrest::Snowmen && row["startts"].whole() > player.now();
    (isAhead ? announced : now).add(row);
    const int64_t end = stepEnds(player, id);
    next = next ? std::min(next, end) : end;
  }
  if (const Json harvest = rareHarvest(player)) now.add(harvest);
  for (const int64_t when : {rareHarvestTurns(player), nextRedSpot(player, now)})
    if (when && (!next || when < next)) next = when;
  turns.at(player, next);                                  // then his client asks again
  awaitWaves(player);
  return ok(withRedSpots(player, unfinished(player, now)), announced);
}

Json openNow(Player& player, const Json& arguments) {
  for (const Json& row : activities(player, {}).el(2))
    if (row["aid"].whole() == arguments.el(1).whole()) return ok(row);
  return ok();
}

Json moreStamina(Player& player, const Json&) {
  constexpr int64_t kActivity = 148;
  return ok(activityOf(player, kActivity) ? 1 : 0);
}

Json notice(Player& player, const Json& arguments) {       // of what bandits bring
  const Json told = player.world["dropNotices"][arguments.el(1).text()];
  return told ? ok(told) : refuse("活动已关闭");
}

const Ending merged{178, [](Player& player, const Json&) { // the other lords came to stay: nothing else has changed
                      sendGift(player, "合服补偿", "两国已经合并，感谢主公一路相伴，补偿奖励已随信送到，请主公收下。",
                               player.world["mergeGift"].text());
                    }};

const Command replies[] = {
    {"getAllActivity", activities}, {"checkActOpen", openNow}, {"checkAct148IsOpen", moreStamina}, {"getActWildDropInfo", notice}};

}  // namespace
}  // namespace server
