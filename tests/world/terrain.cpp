// The land as nature and the towns have made it.
#include "game/world/terrain.h"

#include "engine/draw/picture.h"
#include "game/config/config_data.h"
#include "tests/stage.h"

namespace {

constexpr struct {
  int x, y;
  uint8_t side, back;
} kNeighbours[] = {
    {-1, 0, Terrain::NW, Terrain::SE}, {0, 1, Terrain::NE, Terrain::SW}, {1, 0, Terrain::SE, Terrain::NW}, {0, -1, Terrain::SW, Terrain::NE}};

TEST_F(Stage, RiversAndRoadsGoOnFromFieldToField) {
  int bridges = 0, free = 0, fields = 0;
  for (int x = 180; x <= 260; ++x)
    for (int y = 180; y <= 260; ++y) {
      SCOPED_TRACE(fmt::format("{} {}", x, y));
      const Terrain land = terrain({x, y});
      ++fields, free += land.isFree();
      for (const auto& [dx, dy, side, back] : kNeighbours) {
        const Terrain next = terrain({x + dx, y + dy});
        if (land.road & side) EXPECT_TRUE(next.road & back);
        if (land.river & side)
          EXPECT_TRUE(next.river & back || next.lake || next.growth >= Terrain::Growth::Hill || next.soil == Terrain::Soil::Rock);
        if (land.river & side && next.river & back) EXPECT_NE(!(land.inflow & side), !(next.inflow & back));
      }
      EXPECT_FALSE(land.lake && (land.river || land.road));
      if (!land.road || !land.river) continue;
      ++bridges;
      constexpr uint8_t kAlong = Terrain::NW | Terrain::SE, kUp = Terrain::NE | Terrain::SW;
      EXPECT_TRUE((land.road == kAlong && land.river == kUp) || (land.road == kUp && land.river == kAlong));
    }
  EXPECT_GT(bridges, 5);
  EXPECT_GT(free, fields / 2);
}

TEST_F(Stage, TownsStandInTheOpenOnARoad) {
  for (const Json& town : ConfigData::rows("npc_castle")) {
    const Spot site = siteOf(town);
    SCOPED_TRACE(fmt::format("{} {}", site.x, site.y));
    EXPECT_NE(terrain(site).road, 0);
    for (int x = site.x - 1; x <= site.x + 1; ++x)
      for (int y = site.y - 1; y <= site.y + 1; ++y) {
        const Terrain land = terrain({x, y});
        EXPECT_FALSE(land.lake || land.river || land.growth != Terrain::Growth::None);
      }
  }
}

TEST_F(Stage, SeasonsAndSightsHaveTheirPictures) {         // their names are put together, so no other test knows them
  for (const char* season : {"spring/", "", "autumn/", "winter/"})
    for (const char* piece : {"grass-1", "grass-2", "meadow", "moss", "sand", "rock", "orchard", "rocks", "reeds", "grove", "forest", "forest-b",
                              "pines", "pines-b", "hill", "peak", "mountain"})
      EXPECT_TRUE(pictures::exists(fmt::format("world/{}{}.png", season, piece))) << season << piece;
  for (int rank = 1; rank <= 3; ++rank)
    for (int sight = 1; sight <= 5; ++sight) EXPECT_TRUE(pictures::exists(fmt::format("cst_{}_{}.png", rank, sight)));
  for (const char* state : {"npc", "wei", "shu", "wu", "blue", "red", "green"})
    for (const char* city : {"city_npc2211", "city_npc2212", "city_npc2213", "city_npc2214", "npc_22_jun"})
      EXPECT_TRUE(pictures::exists(fmt::format("map/{}_{}.png", city, state))) << city << state;
}

}  // namespace
