#pragma once

// Numbers and names by which the server speaks of what the player has.
// clang-format off
namespace VIPFUNC { enum Id : int { FOOT = 31, ARCHER = 32, CAVALRY = 33, TECH_RESEARCH = 34, WORK_SHOP = 35, EQUIP_MODEL_BACK = 36 }; }
namespace VIP_TALENT_TYPE { enum Id : int { ARMY_SPEED = 37, EMPLY_SPEED = 38 }; }
namespace USER_BUFF_TYPE {
enum Id : int {
  HERO_ATK_ADD = 1, HERO_DEF_ADD = 2, ACT_HERO_ATK_ADD = 3, ACT_HERO_DEF_ADD = 4, MARCH_SPEED = 5, EMPLOY_SOLDIER_ADD = 6, SOLDIER_RECOVER = 7,
  MONSTER_SOLDIER_REDUCE = 8, PVE_EXP_ADD = 9
};
}
namespace BookSkill { enum Id : int { GET_RES_UPDATE = 301, GET_RES_UPDATE_MORE = 302, REBORN_IN_BLOOD = 303 }; }
namespace ExtItems { inline constexpr const char* SCORE = "item_40"; }
// The rooms of a famous city: resources up to WOOD_ROOM, troops up to ARCHER_ROOM.
namespace CPT_BUILDING_TYPE {
enum Id : int {
  CORN_ROOM = 10001, MINE_ROOM = 10002, MINT_ROOM = 10003, WOOD_ROOM = 10004, CAVALRY_ROOM = 10011, FOOT_ROOM = 10012, ARCHER_ROOM = 10013,
  MARCH_ROOM = 11003, SIEGE_ROOM = 11004, GUARD_ROOM = 11005, NINE_DRAGON_ROOM = 11006, FETE_GOD_ROOM = 11007
};
}

// The unrest of the tyrant goes in steps, each with its time.
namespace TyrantStep {
enum Id : int { Announced = 0, Vanguard = 1791, Master = 1792, Slain = -1 };
}
