/*
 * Finds the player's record of an artifact type and turns types, values and star counts into the
 * texts and pictures that the artifact windows draw.
 */
#include "game/items/artifacts.h"

#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/core/rows.h"
#include "game/player/records.h"

Artifact artifactOf(int type) {
  const Json known = rows::find(Uinfo::getInfoFromLocal(InfoType::WEAPON), "type", type);
  // A type without a record still gives an artifact that knows its type, so callers needn't test
  // for one.
  return {known ? known : Json::map({{"type", type}})};
}

std::vector<std::string> artifactProps(int type, int level, int star, const char* text) {
  const ConfigData::WeaponProp props = ConfigData::getWeaponProp(type, level, star);
  std::vector<std::string> all;
  // Values of zero are left out. NextStar::gain() relies on this order.
  for (const auto& [name, value] : {std::pair("攻击", props.atk), {"防御", props.def}, {"兵力", props.blood}})
    if (value > 0) all.push_back(tr(text, {tr(name), value}));
  return all;
}

Source forArtifact(int type) {
  return {.screen = UI_TYPE::STATE_WEAPON, .item = IRON, .way = WAY_TYPE::STATE_WEAPON_UPDATE, .more = std::to_string(type)};
}

void drawArtifact(const Widget& cell, int type) {
  // Type 4 is drawn as item 20004.
  constexpr int kPictures = 20000;
  drawItem(cell, {kPictures + type, 1}, {.tip = false});
}

void drawArtifactStars(const Widget& row, int star) {
  constexpr int kMoon = 5, kMost = 99;
  // The clamp keeps a negative star from becoming a huge size below. Star 13 gives two moons, then
  // three stars.
  const int all = std::clamp(star, 0, kMost);
  std::vector<const char*> signs(static_cast<size_t>(all / kMoon), "look/moon.png");
  signs.resize(signs.size() + static_cast<size_t>(all % kMoon), "look/star.png");
  fillList(row, "weapon_star", signs, [](const Widget& sign, const char* picture) { sign.picture(picture); });
}
