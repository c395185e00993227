// Fields of the centre that states hold in an imperial season.
#include "game/core/rows.h"
#include "game/world/land.h"
#include "server/changes.h"
#include "server/clock.h"
#include "server/commands/state/season.h"
#include "server/commands/world/lands.h"
#include "server/states.h"

namespace server {
namespace {

// Falls back to the open field where the realm has no record for the spot, so callers can read an
// owner from any field.
Json fieldAt(const Realm& realm, Spot spot) {
  const Json land = realm.at(spot);
  return land ? land : realm.openField(spot);
}

// The three states are entered with 0 beforehand, so one without land still appears in the list.
// Each call walks through all 100 * 100 fields of the centre; fields with owner 0 are not counted.
Json counts(Player& player) {
  const Realm realm{player};
  std::map<int64_t, int64_t> held{{1, 0}, {2, 0}, {3, 0}};
  for (int x = 201; x <= 300; ++x)
    for (int y = 201; y <= 300; ++y)
      if (const int64_t owner = fieldAt(realm, {x, y})["state_owner"].whole(); owner > 0) ++held[owner];
  Json all = Json::array();
  for (const auto& [state, count] : held) all.add(Json::map({{"state", state}, {"count", count}}));
  return all;
}

Json giveUp(Player& player, const Json& castleId) {
  const Land land{fieldAt(Realm{player}, placeNamed(castleId))};
  if (land.owner().value_or(0) != player.profile().state()) return refuse("该土地不属于本国");
  if (land.isAttacked()) return refuse("该土地正在争夺中");
  // Owner 0 means that no state holds it. This has to come before counts(), so that the reply
  // already shows the loss.
  holdField(player, land.spot(), 0);
  return ok(Json::map({{"state_area_count", counts(player)}}));
}

constexpr int kSeasons = 2;                                // a step of the map
const Later begins{"seasonBegins", [](Player& player, const Json&) {
                     // If the opening still lies ahead, the timer only sets itself anew for that
                     // time and changes nothing.
                     if (const int64_t opening = entersSeason(player); opening > player.now()) return begins.at(player, opening);
                     Json names = Json::array();
                     for (int64_t state = 1; state <= 3; ++state)
                       names.add(Json::map({{"state", state}, {"independent_name", stateRecord(player, state + kImperial)["reign_title"]}}));
                     // season() reads this same part to tell whether the season runs; part 5 holds
                     // the names that the states bear in it, taken from their imperial records.
                     player.changePart("getMapStep", 4, [](Json& step) { step = kSeasons; });
                     player.changePart("getMapStep", 5, [&](Json& known) { known = names; });
                     player.push(kLandsChanged);
                   }};

Json season(Player& player, const Json&) {
  constexpr int kAnnounced = 10001, kRuns = 10002, kNone = 10003, kMost = 3000;
  const int64_t opening = entersSeason(player);
  // Until begins has set the step, a season with an opening in the future is announced, and
  // otherwise there is none. The fields are counted only once it runs.
  if (player.world["getMapStep"].el(4).whole() != kSeasons)
    return ok(opening > player.now() ? Json::map({{"status", kAnnounced}, {"open_ts", opening}}) : Json::map({{"status", kNone}}));
  return ok(Json::map({{"status", kRuns}, {"state_area_count", counts(player)}, {"state_area_upper_bound", kMost}}));
}

const Command replies[] = {{"returnArea", [](Player& player, const Json& arguments) { return giveUp(player, arguments.el(1)); }},
                           {"getNewInnerInfo", season}};

}  // namespace
}  // namespace server
