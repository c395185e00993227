#pragma once
#include <cstdint>

// The numbers that server, configuration and client share, as far as several floors need them; the others stand with what they are about.
// A group is a namespace, its members are plain numbers. What the server sends and the sources in res/db hold must agree with them.
// clang-format off

// Cities and fields. In the city a building's type is also its position; the fields take 101 to 416.
namespace BuildingType {
enum Id : int {
  UNKNOWN = 0, FIELD_COIN = 1, FIELD_WOOD = 2, FIELD_FOOD = 3, FIELD_METAL = 4, PALACE = 10, LIBRARY = 11, BLACKSMITH = 12, WAREHOUSE = 13,
  WALL = 14, MARKET = 15, TAVERN = 16, SHOP = 17, WASH = 18, COUNSELLOR = 19, HEROSTAR = 20, BARRACKS_FOOT = 21, BARRACKS_ARCHER = 22,
  BARRACKS_CAVALRY = 23, JU_BAO_PEN = 26, BARRACKS_MILITIA = 27, METERIALS_WORKSHOP = 28, HELP = 29
};
}

// What a building makes, as the server names it.
namespace ProduceType {
inline constexpr const char *SOLIDER_FOOT = "camp_1", *SOLIDER_ARCHER = "camp_2", *SOLIDER_CAVALRY = "camp_3", *SOLIDER_MILITIA = "camp_11",
    *TECH = "tech_1", *EQUIP = "equip", *EQUIPRECAST = "equipRecast", *MATERIALS = "people", *HEROSTAR = "herostar", *WEAPON = "weapon";
}

// Items and soldiers. An item number stands for a thing, or for a kind of things whose count is an id.
enum ItemId : int {
  SILVER = 1, WOOD = 2, FOOD = 3, IRON = 4, GOLD = 10, LORD_EXP = 11, HERO_EXP = 12, STAMINA = 13, VIP_EXP = 14, PRESTIGE = 18, JADE_SEAL = 74,
  SEASON_POINTS = 76, EQUIPMENT = 100, TREASURE = 110, HERO_CARD = 200, LADY_CARD = 250, PORTRAIT = 400, CHAT_BUBBLE = 401, HERO_SKIN = 402,
  BOOK = 700, CITY_SKIN = 800, SEASON_FLAG = 801, SEASON_FRAME = 802, JEWEL = 901
};
namespace ResType { enum Id : int { COIN = 1, WOOD = 2, FOOD = 3, METAL = 4 }; }   // also their item ids
namespace ITEM_TYPE { enum Id : int { FEMALE_HERO_ITEM = 9 }; }   // pieces of ladies
namespace SoldierType { enum Id : int { FOOT = 1, ARCHER = 2, RIDER = 3 }; }   // the records of held soldiers carry 20 more
constexpr int barracksOf(int troop) { return troop + 20; }   // its own, not the militia camp
constexpr int soldierItem(int64_t troop) { return 300 + static_cast<int>(troop); }
constexpr int troopOfItem(int64_t item) { return item > 300 && item <= 303 ? static_cast<int>(item) - 300 : 0; }   // 0: it is no soldiers

// What an army on the map, or a war that many fight together, is about.
namespace BATTLE_TYPE { enum Id : int { ATK_NORMAL = 1, ATK_FAKE = 2, DEFEND = 4, AREA_WAR = 95, CITY_WAR = 98, NATION_WAR = 99, ATK_ACT = 193 }; }

// Items that shorten a work in the city, and by how many seconds.
struct Sooner {
  int item;
  int64_t seconds;
};
inline constexpr Sooner kSooner[] = {{13001, 300}, {13002, 3600}, {13003, 43200}};

namespace TECH_TYPE { enum Id : int { NORMAL_TECH = 1 }; }
namespace UserConfig { enum Id : int { MAX_LEVEL = 200 }; }
