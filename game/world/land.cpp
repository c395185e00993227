#include "game/world/land.h"

#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/texts.h"

namespace {

using enum LandKind::Group;
using Tap = LandKind::Tap;
using namespace LandType;

constexpr LandKind kKinds[] = {
    {CASTLE, Castle, Tap::Window},
    {TOWN, Town, Tap::Window},
    {FAMOUS, Town, Tap::Window, 2},
    {NEW_FAMOUS, Town, Tap::Window, 2},
    {STATE_CAPITAL, Town, Tap::Detail, 2},
    {CAPITAL, Town, Tap::Capital, 3},
    {NEW_CAPITAL, Town, Tap::Capital, 3},
    {BANDITS, Camp, Tap::Attack},
    {COUNSELLOR, Camp, Tap::Attack},
    {TYRANT, Camp, Tap::Attack},
    {POWDER_TRAIN, Camp, Tap::Attack},
    {TURBANS, Camp, Tap::Attack, 1, "army_09"},
    {RIDERS, Camp, Tap::Attack, 1, "army_10"},
    {SNOWMAN, Camp, Tap::Attack, 1, "army_11"},
    {TRAITORS, Camp, Tap::Attack, 1, "army_traitor"},
    {SOUTHERNERS, Camp, Tap::Attack, 1, "army_south"},
    {SOUTHERN_ELITE, Camp, Tap::Attack, 1, "army_south"},
    {FLEEING_BOSS, Camp, Tap::Attack, 1, "boss_01"},
    {SILVER_MINE, Resource, Tap::Gather, 1, "301.png"},
    {WOODLAND, Resource, Tap::Gather, 1, "302.png"},
    {FARMLAND, Resource, Tap::Gather, 1, "303.png"},
    {IRON_MINE, Resource, Tap::Gather, 1, "304.png"},
    {GOLD_MINE, Resource, Tap::Gather, 1, "305.png"},
    {OLD_SILVER, Resource, Tap::Gather, 1, "306.png"},
    {OLD_WOOD, Resource, Tap::Gather, 1, "306.png"},
    {OLD_IRON, Resource, Tap::Gather, 1, "306.png"},
    {OPEN, Open, Tap::Window},
    {501, Mystery, Tap::Mystery, 1, "MYS_501.png"},
    {503, Mystery, Tap::Mystery, 1, "MYS_503.png"},
    {511, Mystery, Tap::Mystery, 1, "MYS_511.png"},
    {512, Mystery, Tap::Mystery, 1, "MYS_512.png"},
    {513, Mystery, Tap::Mystery, 1, "MYS_513.png"},
    {601, Mystery, Tap::Mystery, 1, "world/treasure.png"},
};
constexpr LandKind kGeneral{FIRST_GENERAL, Camp, Tap::Attack, 1, "npc_01"}, kUnknown{};

}  // namespace

Json placeConfig(const Land& land) { return ConfigData::find("fake_res", land.row["resid"].whole()); }

const LandKind& landKind(int type) {
  if (type >= FIRST_GENERAL && type <= LAST_GENERAL) return kGeneral;
  const auto found = std::ranges::find(kKinds, type, &LandKind::type);
  return found == std::end(kKinds) ? kUnknown : *found;
}

std::string landName(int type) {
  const Json row = ConfigData::find(isHospital(type) ? "building" : "wild", type);
  return row ? row["name"].text() : tr("壁垒");
}

bool Land::showsRooms() const { return type() == NEW_FAMOUS && row["new_inner_castle_lv"] && owner() != 0 && state() != 0; }
int Land::level() const { return showsRooms() ? row["new_inner_castle_lv"]["castle_lv"].as<int>() : ownLevel(); }

std::optional<int> Land::owner() const {
  const Json state = row["state_owner"];
  return state ? std::optional(state.as<int>()) : std::nullopt;
}

int Land::side() const {
  if (type() != TOWN) return kind().side;
  const int level = ownLevel();
  return level == 9 || level == 19 || (level >= 20 && level != 25) ? 2 : 1;
}

Point Land::middle() const {
  const Spot at = spot();
  const float beyond = side() == 2 ? 0.5f : 0;             // three fields lie around theirs, two beside it
  return {static_cast<float>(at.x) + beyond, static_cast<float>(at.y) + beyond};
}

std::vector<Spot> Land::fields() const {
  const int many = side(), first = many == 3 ? -1 : 0;
  std::vector<Spot> all;
  for (int x = first; x < first + many; ++x)
    for (int y = first; y < first + many; ++y) all.push_back({spot().x + x, spot().y + y});
  return all;
}

bool Land::isAttackedBy(int state) const { return rows::has(row["atk_state"], state); }

bool Land::isProtected() const { return isProtectedForEver() || protectedUntil() > getSvcTime(); }

int doubleLevy(const Land& land) {
  constexpr struct {
    int64_t highest;
    int order;
  } kOrders[] = {{4, 15011}, {8, 15012}, {9, 15013}, {14, 15014}, {18, 15015}, {19, 15016}, {21, 15017}};
  if (land.type() != TOWN && land.type() != FAMOUS) return 0;
  const auto found = std::ranges::find_if(kOrders, [&](const auto& row) { return land.ownLevel() <= row.highest; });
  return found == std::end(kOrders) ? 0 : found->order;
}
