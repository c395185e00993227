/*
 * Works out from the configuration and the server's record what an artifact is called, needs and
 * can do next.
 */
#include "game/items/artifact.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"

Json Artifact::nextStar() const { return ConfigData::find("weapon_upgrade", type(), star() + 1); }
std::string Artifact::name() const { return ConfigData::find("weapon", type())["w_name"].text(); }

// The first condition that holds decides, so a lock outranks everything and a running clock
// outranks a missing star.
ArtifactStage stageOf(const Artifact& artifact, int playerLevel, int64_t now) {
  using enum ArtifactStage;
  if (playerLevel < ConfigData::find("weapon", artifact.type())["open_lv"].whole()) return Locked;
  if (artifact.level() == 0) return Unforged;
  if (now < artifact.forged()) return Forging;
  if (now < artifact.cooled()) return Cooling;
  const Json next = ConfigData::find("weapon_need", artifact.type(), int64_t{artifact.level()} + 1);
  return artifact.star() < next["star_need"].whole() ? WantsStar : Rising;
}

Item planOf(int type) {
  const Items pieces = getRewardTable(ConfigData::find("weapon", type)["piece_need"]);
  return pieces.empty() ? Item() : pieces.front();
}

// Star 2 gives 100 + 2 * 10 = 120, a negative star 100; beyond star 6 the general maximum holds.
int levelCap(int star) {
  constexpr int kStars = 6, kFirst = 100, kEach = 10;
  return star <= kStars ? kFirst + std::max(star, 0) * kEach : UserConfig::MAX_LEVEL;
}
