#pragma once
#include <string_view>

// Kinds of player state, under the names of their getters.
namespace InfoType {
struct Id {
  const char* name;
  bool operator==(const Id& other) const { return std::string_view(name) == other.name; }
};
inline constexpr Id ACTIVITY{"activity"}, ALLHEROSEASONTREASURE{"allHeroSeasonTreasure"}, ALL_FEMALE_HERO{"all_female_hero"}, ALL_HERO{"all_hero"},
    ALL_HERO_BOOKS{"allbook"}, AllEQUIP{"allequip"}, BAG{"bag"}, BATTLE_ARENA_HERO{"battle_arena_hero"}, BUFF_SVC{"buff_svc"}, BUFF_USER{"buff_user"},
    BUILDING{"building"}, BUILDING_LV_UP{"buildingLvUp"}, BUILDING_TEAM{"buildingteam"}, DEFEND_HERO{"defend_hero"}, DIG_TREASURE{"dig_treasure"},
    DOWN_HERO{"down_hero"}, DRILLGROUND_HERO{"drillGround_hero"}, EQUIP{"equip"}, EXT_ITEMS{"ext_items"}, FEMALE_HERO{"female_hero"},
    FEMALE_HERO_PIECE{"female_hero_piece"}, HERO{"hero"}, HEROSEASONTREASURE{"heroSeasonTreasure"}, HERO_SON{"hero_son"}, HERO_STAR{"heroStar"},
    ITEM{"item"}, Language{"language"}, MISSION_STATE{"mission_state"}, MONST_LOOT{"monst_loot"}, MY_DIG{"my_dig"}, NOTTASKGUIDE{"nottaskguide"},
    PLAYER{"player"}, PRODUCE_TEAM{"produceteam"}, PVE_HERO{"pve_hero"}, RESOURCE{"res"}, RESOURCE_BUILDING{"resbuilding"}, RES_HERO{"res_hero"},
    SEASONTREASURE{"seasonTreasure"}, STATEBUFF{"statebuff"}, STATEINDEPENDENCE{"stateIndependence"}, TASK{"task"},
    USER_CONST_FUNC{"user_const_func"}, USER_LOADING{"user_loading"}, WEAPON{"weapon"};
// Of these the server's whole reply is kept, status first: what it carries stands in el(2), el(3), ... Of all others only its second element.
inline constexpr Id CABINET_OPEN_LV{"cabinet_open_lv"}, HERO_SKINS{"hero_skin"}, MAIL{"mail"}, SOLDIERS{"soldiers"}, STATE{"state"},
    STATE_RANK{"state_rank"}, WORLD_MAP_STEP{"world_map_step"};
// Without a member in the vocabulary of the server.
inline constexpr Id ALL_BUFF{"all_buff"}, BAG_LOCK{"bag_lock"}, HERO_BOOK{"book"}, BUFF_SOLDIER_MILITARY{"buff_soldierMilitary"},
    BUFF_SOLDIER_MUNITION{"buff_soldierMunition"}, CAP_EQUIP{"cap_equip"}, CAP_ITEM{"cap_item"}, CAP_SEASONTREASURE{"cap_seasonTreasure"},
    DEFEND_INFO{"defend_info"}, ENABLE_HERO{"enable_hero"}, FIXED_INCOME{"fixed_income"}, FRIEND_APPLY{"friend_apply"}, MAIL_SHARE{"mail_share"},
    MERC{"merc"}, PHOTO_EX{"photo_ex"}, SVC_FUNC{"svc_func"}, TECH{"tech"}, USER_PHOTO{"user_photo"}, WILD_WINS{"wild_wins"},
    WORLD_AREAS{"world_areas"}, WORLD_MISSION{"world_mission"};
}  // namespace InfoType
