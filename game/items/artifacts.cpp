#include "game/items/artifacts.h"

#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/core/rows.h"
#include "game/player/records.h"

Json Artifact::nextStar() const { return ConfigData::find("weapon_upgrade", type(), star() + 1); }
std::string Artifact::name() const { return ConfigData::find("weapon", type())["w_name"].text(); }

Artifact artifactOf(int type) {
  const Json known = rows::find(Uinfo::getInfoFromLocal(InfoType::WEAPON), "type", type);
  return {known ? known : Json::map({{"type", type}})};
}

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

int levelCap(int star) {
  constexpr int kStars = 6, kFirst = 100, kEach = 10;
  return star <= kStars ? kFirst + std::max(star, 0) * kEach : UserConfig::MAX_LEVEL;
}

std::vector<std::string> artifactProps(int type, int level, int star, const char* text) {
  const ConfigData::WeaponProp props = ConfigData::getWeaponProp(type, level, star);
  std::vector<std::string> all;
  for (const auto& [name, value] : {std::pair("攻击", props.atk), {"防御", props.def}, {"兵力", props.blood}})
    if (value > 0) all.push_back(tr(text, {tr(name), value}));
  return all;
}

Source forArtifact(int type) {
  return {.screen = UI_TYPE::STATE_WEAPON, .item = IRON, .way = WAY_TYPE::STATE_WEAPON_UPDATE, .more = std::to_string(type)};
}

void drawArtifact(const Widget& cell, int type) {
  constexpr int kPictures = 20000;
  drawItem(cell, {kPictures + type, 1}, {.tip = false});
}

void drawArtifactStars(const Widget& row, int star) {
  constexpr int kMoon = 5, kMost = 99;
  const int all = std::clamp(star, 0, kMost);
  std::vector<const char*> signs(static_cast<size_t>(all / kMoon), "look/moon.png");
  signs.resize(signs.size() + static_cast<size_t>(all % kMoon), "look/star.png");
  fillList(row, "weapon_star", signs, [](const Widget& sign, const char* picture) { sign.picture(picture); });
}
