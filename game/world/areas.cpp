#include "game/world/areas.h"

#include <cmath>

#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/platform/profile.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/world/land_question.h"

namespace {

constexpr int kView = 1, kCastles = 2;

void fetch() {                                             // until the server tells: without them the whole map is closed
  constexpr double kPause = 5;
  refetch(session(), {InfoType::WORLD_AREAS}, [](bool ok) {
    if (!ok) session().after(kPause, fetch);
  });
}
const Loads entry{Loads::WORLD, fetch};

}  // namespace

Json Areas::record(int area) { return rows::find(Uinfo::getInfoFromLocal(InfoType::WORLD_AREAS), "world_pos", area); }
bool Areas::isOpen(int area) { return record(area)["open"].whole() >= kView; }
bool Areas::isOpenForCastles(int area) { return record(area)["open"].whole() >= kCastles; }
std::string Areas::name(int area) { return ConfigData::find("world_area", area).text(); }
int Areas::at(Point place) {                               // the nearest one, when it lies outside of the world
  const auto field = [](float at) { return static_cast<int>(std::ceil(std::clamp(at, 1.f, 500.f))); };
  return Spot{field(place.x), field(place.y)}.area();
}
Point Areas::middle(int area) { return {static_cast<float>(area / 5) * 100 + 50.5f, static_cast<float>(area % 5) * 100 + 50.5f}; }

int holderOf(const Land& land) { return land.state() >= 1 && land.state() <= 3 ? land.state() : 0; }

AreaLands readArea(const Reply& reply) {
  const Json ruling = reply.el(3);
  AreaLands found;
  if (ruling) found.seat = Land{ruling}.spot();
  if (ruling["world_pos"]) {
    found.area = ruling["world_pos"].as<int>();
    found.holder = Profile{ruling}.state();
  }
  Json rows = reply.el(2);
  if (ruling && !ruling["world_pos"]) {                    // the capital, which rules the centre
    found.area = Spot::kCentre;
    rows.add(ruling);
    for (const Json& more : reply.el(4)) rows.add(more);
  }
  found.lands = readLands(rows);
  std::erase_if(found.lands, [](const Land& land) { return !land.spot().isInWorld(); });
  for (Land& land : found.lands) {
    if (found.isSeat(land)) found.holder = land.state();
    if (const Json gate = rows::find(reply.el(5), "castle_id", land.castleId().whole())) land.row.set("unlock_ts", gate["unlock_ts"]);
  }
  return found;
}

Request townsOf(int area) { return area == Spot::kCentre ? Request("getCenterAreaMap").wait(Wait::Quiet) : landsOf(area, LandType::TOWN); }
Request landsOf(int area, LandType::Id type) { return Request("getAreaMap", std::to_string(area), type).wait(Wait::Quiet); }
