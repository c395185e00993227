#include "game/config/pictures.h"

#include "engine/draw/picture.h"
#include "game/config/building_look.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/item_kind.h"
#include "game/config/lookups.h"

std::string getHeroHeadPath(std::string_view index, int size) {
  if (index.empty()) return "hero3/guotu.jpg";
  return size == 2 || size == 3 ? fmt::format("hero{}/{}.jpg", size, index) : "";
}
std::string getHeroIndex(std::string_view portrait) {
  const std::string_view file = portrait.substr(portrait.rfind('/') + 1);
  return std::string(file.substr(0, file.rfind('.')));
}
std::string getHeroImagePath(int hero) { return getHeroHeadPath(ConfigData::row("monst", hero)["index"].text()); }
std::string getFemaleHeroHeadPath(int lady, int size) { return getHeroHeadPath(ConfigData::row("female_hero", lady)["fh_index"].text(), size); }
std::string getUserHeadPath(int head) { return head + 1 == 16 ? "hero/user_16_gray.jpg" : fmt::format("hero/user_{}.jpg", head + 1); }

std::string getRoleStateFlag(int state) { return fmt::format("ui_hp/icon/icon_0{}.png", 53 - state); }
std::string getItemPath(int item) {
  const bool piece = ItemKind::of(item).isLadyToken();
  return piece ? getHeroHeadPath(ConfigData::getFemaleHeroInfoByPiece(item)["fh_index"].text()) : fmt::format("item/{}.jpg", item);
}
std::string getItemIcon(int item) {
  if (item >= 1001 && item <= 1304) return fmt::format("ui_1334/icon/img_{}.png", item);
  return res_img(300 + item);
}
std::string getFlyingIcon(int item) {
  switch (item) {
    case SILVER: return "ui/images/img_169.png";
    case WOOD: return "ui/images/img_172.png";
    case FOOD: return "ui/images/img_170.png";
    case IRON: return "ui/images/img_173.png";
    case GOLD: return "ui/images/img_174.png";
    case LORD_EXP: return "ui/images/img_478.png";
    default: return "";
  }
}
std::string getItemBgByQua(int quality) { return fmt::format("ui_hp/border/border_0{}.png", quality + 60); }
std::string getEquipImgByIndex(int equip) { return fmt::format("equip/{}.jpg", equip); }
std::string getWashSkillIcon(int skill) { return fmt::format("ui/skill/wash_{:02}.jpg", skill); }
std::string getHeroStarIcon(int jewel) { return fmt::format("herostar/{}.png", jewel); }
std::string getSeasonFlagPath(int season) { return fmt::format("ui_zh/img_season_flag{:02}.png", season); }
std::string getSeasonFramePath(int season) { return fmt::format("ui_hp/frame/frame{:02}.png", season); }

std::string res_img(int landType) {
  constexpr const char* kIcons[] = {"045", "047", "046", "048", "040"};
  return landType >= 301 && landType <= 305 ? fmt::format("ui_hp/icon/icon_{}.png", kIcons[landType - 301]) : "";
}

static std::string grown(int type, std::string_view age) {
  std::string picture = BuildingLook::of(type).picture();
  const size_t end = picture.rfind('.');
  return end == std::string::npos ? "" : picture.insert(end, age);
}
static std::string drawn(const std::string& grown, const std::string& plain) { return pictures::exists(grown) ? grown : plain; }

std::string getFieldPath(int type, int level) {
  constexpr int kGrown = 10, kHigh = 30;
  return grown(type, level < kGrown ? "-low" : level < kHigh ? "" : "-high");
}

std::string_view getAge(int level) {
  constexpr int kTown = 8, kCapital = 20;
  return level < kTown ? "-low" : level < kCapital ? "" : "-high";
}
std::string getBuildingPath(int type, int level) { return drawn(grown(type, getAge(level)), grown(type, "")); }
std::string getTownPath(std::string_view what, int palace) { return fmt::format("city/{}{}.png", what, getAge(palace)); }

std::string getBuildingSign(int building) { return fmt::format("ui/city/icon_{:02}.png", building); }

std::string getSitePath(int building, int level) {
  return drawn(fmt::format("site/{}{}.png", building, getAge(level)), fmt::format("site/{}.png", building));
}

std::string getTreasureImgByIconID(int icon) { return fmt::format("SeasonTreasure/{}.jpg", icon); }

std::string getGeneralTxBgByQua(int quality) { return fmt::format("ui_hp/border/border_0{}.png", quality + 12); }
std::string getHeroStarQua(int quality) { return fmt::format("ui_hp/border/HeroStarBorder_0{}.jpg", quality); }
std::string getHeroStarSuitQua(int quality) { return fmt::format("ui_hp/border/HeroStarSuitMark_0{}.png", quality); }
std::string getMilitaryTypeByMilitaryVal(int troop) { return fmt::format("ui_hp/icon/icon_0{}.png", troop + 15); }
std::string getSoldierTypeIcon3(int troop) { return fmt::format("ui_hp/icon/icon_0{}.png", troop + 200); }
std::string getHeroTypeIconPath(int duty) { return fmt::format("ui_1334/images/img_{}.png", duty == 11 ? 358 : duty == 21 ? 492 : 359); }
