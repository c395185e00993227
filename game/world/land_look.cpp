#include "game/world/land_look.h"

#include "engine/ui/image.h"
#include "game/config/lookups.h"
#include "game/config/names.h"
#include "game/core/rows.h"
#include "game/core/texts.h"
#include "game/player/boss_unrest.h"
#include "game/player/castle.h"
#include "game/player/records.h"
#include "game/player/wild_wins.h"
#include "game/state/season.h"
#include "game/state/state_look.h"
#include "game/ui/colors.h"
#include "game/world/sketch.h"

namespace {

using enum LandKind::Group;
using namespace LandType;

bool isCapital(int type) { return type == CAPITAL || type == NEW_CAPITAL; }

std::string campLook(int level) {
  constexpr int kLooks = 8;
  return fmt::format("army_{:02}", std::max(1, level > kLooks ? level % kLooks + 1 : level));
}

std::string roomsLook(int level) {
  constexpr const char* kSteps[] = {"npc_11_ying", "npc_11_ying2", "npc_11_xian", "npc_11_fu", "npc_22_jun", "city_npc2212"};
  return level >= 1 && level <= 6 ? kSteps[level - 1] : "";
}

// The famous cities of the centre stand in rows, 20 fields apart: no two beside each other have the same sight.
std::string famousLook(Spot spot) {
  constexpr const char* kSights[] = {"city_npc2211_", "npc_22_jun_", "city_npc2213_", "city_npc2212_", "city_npc2214_"};
  return kSights[static_cast<size_t>(std::abs(spot.x / 20 * 2 + spot.y / 20)) % std::size(kSights)];
}

std::string townLook(const Land& land) {
  const int level = land.level();
  if (land.side() > 1) return level > 19 ? famousLook(land.spot()) : level > 18 ? "city_npc2212_" : "npc_22_jun_";
  if (level <= 4) return "npc_11_ying_";
  if (level <= 10) return "npc_11_xian_";
  return level <= 14 ? "npc_11_jun_" : "npc_11_fu_";
}

std::string cityLook(const Land& land) {                   // the movement that shows it
  const std::string& state = stateLook(land.state()).animation;
  const bool isHeld = state != "npc";
  const int level = land.level();
  switch (land.type()) {
    case CAPITAL:
    case NEW_CAPITAL: return isHeld ? "city_npc331_" + state : "city_npc331";
    case STATE_CAPITAL: return "city_npc2212_" + state;
    case TOWN: return townLook(land) + state;
    default: break;
  }
  if (land.showsRooms() && BattleSeasonOperate::isImperialCity()) {
    const std::string rooms = roomsLook(level);
    return rooms.empty() ? "npc_11_ying_npc" : rooms + "_" + state;
  }
  return level == 0 ? "city_npc2210" : famousLook(land.spot()) + state;
}

NodePtr animation(std::string_view name, std::string_view movement = {}) {
  const AnimationPtr made = Animation::of(name);
  made->play(movement);
  return made;
}

NodePtr picture(std::string_view name) { return make<Image>(name); }

// Bars over him who flees, as many as he has lives; the first ones are still full.
void addLives(Node& boss, int level, int64_t left) {
  constexpr int kLives[] = {1, 2, 2, 3, 3, 4, 4};
  constexpr float kWide = 90, kHigh = 6, kAbove = 182;
  const int lives = kLives[std::clamp(level, 1, 7) - 1];
  const float wide = kWide / static_cast<float>(lives);
  for (int i = 0; i < lives; ++i) {
    const auto bar = make<Image>("ui/img_activity/img_26_04.png");
    bar->setKeepsSize(true);
    bar->setSize({wide, kHigh});
    bar->setPosition({boss.size().width / 2 - kWide / 2 + wide * (static_cast<float>(i) + 0.5f), kAbove});
    boss.add(bar);
    if (i >= left) continue;
    const auto full = make<Image>("ui/img_activity/img_26_05.png");
    full->setKeepsSize(true);
    full->setSize({wide - 2, kHigh - 2});
    full->setPosition({wide / 2, kHigh / 2});
    bar->add(full);
  }
}

NodePtr campNode(const Land& land) {
  const NodePtr camp = animation(*land.kind().look ? land.kind().look : campLook(land.level()));
  if (land.type() == FLEEING_BOSS) addLives(*camp, land.level(), land.left());
  return camp;
}

std::string levelled(int level, std::string_view name) { return tr("Lv.{1} {2}", {level, quoted(name)}); }

std::string townTitle(const Land& land) {
  const int type = land.type(), level = land.level();
  const std::string kind = CommonUtil::trasnlateSvcStr(land.townName());
  if (type == TOWN) return levelled(level, kind);
  if (type == STATE_CAPITAL) return levelled(level, level == 0 ? landName(type) : CommonUtil::trasnlateSvcStr(land.name()));
  if (!isCapital(type)) return level == 0 ? tr("名城遗迹") : levelled(level, kind);
  if (Uinfo::checkBossUnrestInfo())
    return Uinfo::getBossUnrestStep() == TyrantStep::Vanguard ? tr("Lv.{1} 董卓军前锋吕布", {level}) : tr("Lv.{1} 董卓", {level});
  return level == 0 ? tr("洛阳遗迹") : tr("Lv.{1} 洛阳", {level});
}

std::string campTitle(const Land& land) {
  const int type = land.type(), level = land.level();
  const std::string name = ConfigData::getWildName(type);
  switch (type) {
    case TURBANS:
    case RIDERS: return tr("{1}{2}", {MONSTER_LV_NAME(level), name});
    case COUNSELLOR: return MONSTER_COUNSELLOR_LV_NAME(level);
    case SOUTHERNERS:
    case SOUTHERN_ELITE:
    case TRAITORS: return name;
    default: return levelled(level, name);
  }
}

std::string resourceTitle(const Land& land) {
  if (land.isGathered()) return tr("[{1}]{2}", {stateLook(land.state()).shortName, quoted(land.gatherer())});
  const std::string name = ConfigData::getWildName(land.type());
  return land.type() > GOLD_MINE ? name : levelled(land.level(), name);
}

std::string mysteryTitle(const Land& land) {               // a picture beside it tells of what there is so much
  const Json config = placeConfig(land);
  const std::vector<int64_t> yields = numbers(land.row["output"].text(), '|');
  return config["name_type"].whole() == 1 && yields.size() == 2 ? std::to_string(yields[1]) : config["name"].text();
}

// An empty field, in the colour of the state that holds it.
NodePtr groundNode(int state) {
  constexpr float kWidth = 200, kHeight = 100;
  constexpr std::array<Point, 4> kCorners{{{0, kHeight / 2}, {kWidth / 2, 0}, {kWidth, kHeight / 2}, {kWidth / 2, kHeight}}};
  const auto ground = make<Sketch>();
  const Color color = kGroundColors[state];
  ground->setSize({kWidth, kHeight});
  ground->square(kCorners, {.color = color, .strength = 0.5f});
  for (size_t i = 0; i < kCorners.size(); ++i) ground->line(kCorners[i], kCorners[(i + 1) % kCorners.size()], {.color = color, .radius = 3});
  return ground;
}

}  // namespace

std::string titleOf(const Land& land) {
  switch (land.kind().group) {
    case Castle: return levelled(land.level(), land.name());
    case Town: return townTitle(land);
    case Camp: return campTitle(land);
    case Resource: return resourceTitle(land);
    case Mystery: return mysteryTitle(land);
    default: return landName(land.type());
  }
}

Color titleColorOf(const Land& land) {
  constexpr Color kYellow{255, 255, 0}, kTown{255, 204, 0}, kTooStrong{255, 90, 70};
  if (land.type() == TOWN) return kTown;
  if (land.type() == COUNSELLOR || land.type() == TRAITORS || land.kind().group == Mystery) return kYellow;
  if (land.type() == BANDITS && land.level() > WildWins{Uinfo::getInfoFromLocal(InfoType::WILD_WINS)}.level() + 1) return kTooStrong;
  if (land.kind().group == Resource && land.isGathered() && land.state() > 0) return STATE_CLR_DARK[land.state()];
  return kWhite;
}

int lookSide(const Land& land) {
  constexpr int kLarge = 5;                                // from this level on it fills its ground
  return land.showsRooms() && BattleSeasonOperate::isImperialCity() && land.level() < kLarge ? 1 : land.side();
}

NodePtr landLook(const Land& land) {
  const LandKind& kind = land.kind();
  const NodePtr look = kind.group == Castle ? castleLook(land.level(), land.state(), std::max(1, land.row["city_skin"].as<int>()))
                       : kind.group == Town ? animation("city_npc_jz", cityLook(land))
                       : kind.group == Camp ? campNode(land)
                       : kind.group == Resource || kind.group == Mystery ? picture(kind.look)
                       : kind.group == Open && land.owner()              ? groundNode(*land.owner())
                                                                         : make();
  look->setAnchor({0.5f, 0});
  return look;
}

void drawLand(const Widget& place, const Land& land) {
  constexpr float kRoom = 195;                             // between its ground and the ribbon above: towns are larger on the map
  const NodePtr look = landLook(land);
  look->setScale(std::min(1.f, kRoom / std::max(1.f, look->size().height)));
  place.clear().add(look);
}
