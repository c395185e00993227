/*
 * Keeps what has changed on the map, mostly in the world of everybody, so that all players see the
 * same. Records of lands, fires and towns lie under their places, with those of the season apart
 * from the rest. Fires end by a timer, while an until of a land is merely stored for whoever reads
 * it.
 */
#include "server/changes.h"

#include "game/core/rows.h"
#include "server/clock.h"

namespace server {
namespace {

constexpr const char* kChanges = "lands";                  // by their places: {"fields": {..}, "until": ..}; older games had them for each player
constexpr const char* kFires = "fires";                    // by their places, while they burn

const char* townsOf(const Player& player) { return isInSeason(player) ? "imperialTowns" : "towns"; }
// Castle 12 is "12", in the season "i12", so one table holds both maps without a clash.
std::string placeOf(const Player& player, Spot spot) { return (isInSeason(player) ? "i" : "") + std::to_string(spot.castleId()); }

const Later firesDie{"fireDies", [](Player& player, const Json& city) {
                       // The player here is everybody, on whom burn set the timer, and the text is
                       // the place with its "i", if it had one.
                       player.change(kFires, [&](Json& all) { all.remove(city.text()); });
                       player.push(kLandsChanged);
                       player.push(kWallChanged, 1);
                     }};

}  // namespace

bool isInSeason(const Player& player) { return player.world["getMapStep"].el(4).whole() == 2; }

void changeFields(Json& land, const Json& fields) {
  for (const std::string& field : fields.fields()) land.set(field, fields[field]);
}

// The record is written as a whole: unlike in keepTown, fields of an earlier change are not merged
// in.
void changeLand(Player& player, Spot spot, const Json& fields, int64_t until) {
  player.everybody->set(kChanges, placeOf(player, spot), Json::map({{"fields", fields}, {"until", until}}));
}

Json changesAt(const Player& player, Spot spot) {
  // The shared record goes first; his own, under the bare number, answers for older games.
  const Json known = player.everybody->world[kChanges][placeOf(player, spot)];
  return known ? known : player.world[kChanges][std::to_string(spot.castleId())];
}

void burn(Player& player, Spot city) {
  constexpr int64_t kBurns = 1800;
  const std::string place = placeOf(player, city);
  Player& everybody = *player.everybody;
  everybody.set(kFires, place, 1);
  // The place goes along as text, so the right fire goes out even if the season has changed within
  // the half hour.
  firesDie.at(everybody, player.now() + kBurns, place);
  everybody.push(kWallChanged, 1);
}
bool burns(const Player& player, Spot city) { return static_cast<bool>(player.everybody->world[kFires][placeOf(player, city)]); }

Json keptTowns(const Player& player) { return player.everybody->world[townsOf(player)]; }

void keepTown(Player& player, Spot spot, const Json& fields) {
  // Fields that aren't named keep their values, whereas forgetTown leaves just what it is given.
  player.everybody->change(fmt::format("{}/{}", townsOf(player), spot.castleId()), [&](Json& town) { changeFields(town, fields); });
}

void forgetTown(Player& player, Spot spot, const Json& but) { player.everybody->set(townsOf(player), std::to_string(spot.castleId()), but); }

// This works on the world of the player it is given, so the shared lands are freed when that is
// everybody. A record with a state_owner goes entirely, with its other fields.
void freeFields(Player& player) {
  const Json all = player.world[kChanges];
  Json left = Json::map();
  for (const std::string& id : all.fields())
    if (!all[id]["fields"]["state_owner"]) left.set(id, all[id]);
  player.world.set(kChanges, left);
}

}  // namespace server
