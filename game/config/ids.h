#pragma once
#include "game/core/events.h"

// clang-format off
// The numbers that server, configuration and client share. A group is a namespace, its members are plain numbers.
// What the server sends and the sources in res/db hold must agree with them.

// Cities and fields. In the city a building's type is also its position; the fields take 101 to 416.
namespace BuildingType {
enum Id : int {
  UNKNOWN = 0, FIELD_COIN = 1, FIELD_WOOD = 2, FIELD_FOOD = 3, FIELD_METAL = 4, PALACE = 10, LIBRARY = 11, BLACKSMITH = 12, WAREHOUSE = 13,
  WALL = 14, MARKET = 15, TAVERN = 16, SHOP = 17, WASH = 18, COUNSELLOR = 19, HEROSTAR = 20, BARRACKS_FOOT = 21, BARRACKS_ARCHER = 22,
  BARRACKS_CAVALRY = 23, JU_BAO_PEN = 26, BARRACKS_MILITIA = 27, METERIALS_WORKSHOP = 28, HELP = 29
};
}
namespace HARVEST_TYPE { enum Id : int { NONE = 0, GREEN = 1, GOLD = 2 }; }
// Rooms of a famous city: resources up to WOOD_ROOM, troops up to ARCHER_ROOM.
namespace CPT_BUILDING_TYPE {
enum Id : int {
  CORN_ROOM = 10001, MINE_ROOM = 10002, MINT_ROOM = 10003, WOOD_ROOM = 10004, CAVALRY_ROOM = 10011, FOOT_ROOM = 10012, ARCHER_ROOM = 10013,
  MARCH_ROOM = 11003, SIEGE_ROOM = 11004, GUARD_ROOM = 11005, NINE_DRAGON_ROOM = 11006, FETE_GOD_ROOM = 11007
};
}
namespace AREA_TYPE { enum Id : int { HUANGCHENG = 1, ZHOUCHENG = 2, JUNCHENG = 3 }; }   // the centre, the ring around it, the rim

// Items and soldiers. An item number stands for a thing, or for a kind of things whose count is an id.
enum ItemId : int {
  SILVER = 1, WOOD = 2, FOOD = 3, IRON = 4, GOLD = 10, LORD_EXP = 11, HERO_EXP = 12, STAMINA = 13, VIP_EXP = 14, PRESTIGE = 18,
  EQUIPMENT = 100, TREASURE = 110, HERO_CARD = 200, LADY_CARD = 250, PORTRAIT = 400, CHAT_BUBBLE = 401, HERO_SKIN = 402, BOOK = 700, CITY_SKIN = 800,
  SEASON_FLAG = 801, SEASON_FRAME = 802, JEWEL = 901
};
namespace ResType { enum Id : int { COIN = 1, WOOD = 2, FOOD = 3, METAL = 4 }; }   // also their item ids
namespace UPDATE_ITEM_ID { enum Id : int { USER_GOLD = 10 }; }
namespace SpecialItemid { enum Id : int { JADESEAL = 74 }; }
namespace ITEM_TYPE { enum Id : int { FEMALE_HERO_ITEM = 9 }; }   // pieces of ladies
namespace EQUIPTYPE { enum Id : int { EQUIP = 1, SEASONTREASURE = 2 }; }
namespace EQUIPCOMBTYPE { enum Id : int { EQUIPCOMB_GOLD = 1, EQUIPCOMB_BLACKSMITH = 2, EQUIPRECAST_GOLD = 3, EQUIPRECAST_BLACKSMITH = 4 }; }
namespace SoldierType { enum Id : int { FOOT = 1, ARCHER = 2, RIDER = 3 }; }   // the records of held soldiers carry 20 more
namespace TECH_TYPE { enum Id : int { NORMAL_TECH = 1 }; }

// What a building makes, as the server names it.
namespace ProduceType {
inline constexpr const char *SOLIDER_FOOT = "camp_1", *SOLIDER_ARCHER = "camp_2", *SOLIDER_CAVALRY = "camp_3", *SOLIDER_MILITIA = "camp_11",
    *TECH = "tech_1", *EQUIP = "equip", *EQUIPRECAST = "equipRecast", *MATERIALS = "people", *HEROSTAR = "herostar", *WEAPON = "weapon";
}
namespace ExtItems { inline constexpr const char* SCORE = "item_40"; }

// Heroes: where one serves, what a march makes of him, what his screen was opened for.
namespace HERO_FROM_TYPE {
enum Id : int {
  DOWN = 0, UP = 1, RES = 11, DEFEND = 21, BATTLE_ATTACK = 101, BATTLE_DEFENSE = 102, BATTLE_ATTACK_DOWN = 103, BATTLE_DEFENSE_DOWN = 104
};
}
namespace HERO_STATU { enum Id : int { LOW_BLOOD = -2, NULL_ = -1, FREE = 0, IN_ATK = 1, IN_NW = 2, IN_CLT = 3, IN_DEF = 4, IN_BATK = 5 }; }
namespace HERO_OPEN_TYPE {
enum Id : int {
  HERO_FREE = 0, HERO_PANEL = 1, RES_HERO_PANEL = 11, RES_HERO_STORE = 12, DEFEND_HERO_PANEL = 21, DEFEND_HERO_STORE = 22, HERO_STORE = 31,
  DEFEND_WALL = 41, BATTLE_HERO = 100, BATTLE_HERO_ATTACK = 101, BATTLE_HERO_DEFENSE = 102, BATTLE_HERO_ATTACK_DOWN = 103,
  BATTLE_HERO_DEFENSE_DOWN = 104, HERO_SHARE = 200
};
}
namespace HeroItemType { enum Id : int { HERO_SPEED_UP = 1, HERO_RECALL = 2 }; }
inline constexpr std::array RES_HERO_OPEN_LV{0, 75, 80, 85}, DEFEND_HERO_OPEN_LV{0, 100, 105, 110};   // the levels that open the places
inline constexpr std::array hero_clt_time{1, 2, 3, 4, 6, 9};       // hours of gathering, by quality from 1
namespace ABILITY_TYPE {
enum Id : int {
  ABILITY_TYPE_ATK = 10, ABILITY_TYPE_DEF = 20, ABILITY_TYPE_BLOOD_ONE_COLOUM = 30, ABILITY_TYPE_BLOOD_4_COLOUM = 40,
  ABILITY_TYPE_FORCIABLE_ATK = 50, ABILITY_TYPE_FORCIABLE_DEF = 60, ABILITY_TYPE_FEMALE_FORCIABLE_DEF = 61, ABILITY_TYPE_EXTRA_INC = 100
};
}
namespace BookSkill { enum Id : int { GET_RES_UPDATE = 301, GET_RES_UPDATE_MORE = 302, REBORN_IN_BLOOD = 303 }; }

// The player.
namespace UserConfig { enum Id : int { MAX_LEVEL = 200 }; }
namespace USER_BUFF_TYPE {
enum Id : int {
  HERO_ATK_ADD = 1, HERO_DEF_ADD = 2, ACT_HERO_ATK_ADD = 3, ACT_HERO_DEF_ADD = 4, MARCH_SPEED = 5, EMPLOY_SOLDIER_ADD = 6, SOLDIER_RECOVER = 7,
  MONSTER_SOLDIER_REDUCE = 8, PVE_EXP_ADD = 9
};
}
namespace VIPFUNC { enum Id : int { FOOT = 31, ARCHER = 32, CAVALRY = 33, TECH_RESEARCH = 34, WORK_SHOP = 35, EQUIP_MODEL_BACK = 36 }; }

// Mails and chat.
namespace MailType {
enum Id : int {
  BATTLE_NORMAL = 1, SYSTEM = 2, PRIVATE = 3, IVT = 4, BATTLE_STATE = 5, COLLECT = 6, UPDATE = 7, BATTLE_CITY = 8, COLLECT_BATTLE = 9
};
}
namespace MailDisplayType { enum Id : int { SYSTEM = 1, BATTLE = 2, WILD = 3, PRIVATE = 4 }; }
namespace ChannelType { enum Id : int { SYSTEM = 0, COUNTRY = 1, WORLD = 100, REGION = 1000 }; }
namespace MsgType { inline constexpr const char *PLAYER = "player", *SYSTEM = "system", *GM = "gm"; }

// Guides, help pages and red points.
namespace GuideType {
enum Id : int {
  SAY = 1, GO_TO_BUILDING = 2, GO_AND_CLICK = 3, NEW_BUILDING = 4, NEW_FEATURE = 5, OPEN_MOD = 6, AUTO_JUMP = 7, HIDE_BUILDING = 10,
  SHOW_BUILDING = 11, REFRESH_RESFIELD = 12, MULTI_OPEN_BUILDING = 13, REFRESH_CITY = 14, REFRESH_WORLD = 15, CLOSE_ALL_DIALOG = 16,
  ENABLE_AUTO_BUILD = 17, CLOSE_CUR_DIALOG = 18
};
}
namespace FeatureType {
enum Id : int {
  NEW_BUILDING_TEAM = 1, FRIEND = 4, BAG = 5, HERO = 6, ZONE = 7, MAIL = 8, WORLD = 9, WEAPON = 10, AUTO_BUILD = 11, BATTLE = 12,
  STATEINDEPENDENCE = 13
};
}
namespace Role { enum Id : int { NPC = 0, MONSTER = 1, HERO = 2, HERO_MA_DAI = 3, HERO_ZHANG_LIANG = 4, HERO_ZHANG_JIAO = 5 }; }
namespace PANEL_GUIDE_TYPE {
enum Id : int {
  NONE = 0, PANEL_OFFICE = 1, PANEL_TECH = 2, PANEL_EQUIP_COMB = 3, PANEL_WASH = 4, PANEL_CITY = 5, PANEL_WORLD = 6, PANEL_MAPPVE = 7,
  PANEL_WEAPON = 8, PANEL_HERO_WASH = 9, PANEL_CHARGE = 10, PANEL_ACT1003 = 11, PANEL_VIP_GIFT = 12
};
}
namespace HelpID {
enum Id : int {
  TASK = 1001, STATE_TEAM = 1101, STATE_LOG = 1102, STATE_EXP = 1103, STATE_TASK = 1104, STATE_SHOP = 1106, STATE_CHIEF = 1107, STATE_NOTICE = 1108,
  STATE_GENERAL = 1109, FRIEND = 1110, FEMALE_HERO = 1201, VIP = 2001, STORAGE = 3001, TECH = 3002, BAG = 3003, RESFIELD = 3004, SHOP = 3005,
  HEROSTORE = 3006, HERO = 3007, SOLDIER = 3008, TREASURE_BOWL = 3009, EQUIPCOMB = 3010, WALL = 3011, SACRIFIVE = 3012, WASH = 3013, OFFICE = 3015,
  COUNSELLOR = 3016, METERIALS_WORKSHOP = 3017, BOOK = 3021, TREASURE_BOWL_CHANGE = 3022, TREASURE_BOWL_PACKAGE = 3023, MAIL = 4001, MAPPVE = 5001,
  WILD_ENEMY = 6001, AUTO_BATTLE_WILD = 6002, FACE = 6003, STATE_CITY = 6005, COLLECT = 6006, CENTER_BATTLE = 6014, WEAPON = 7001, ACT_METAL = 8001,
  ACTIVITY106 = 8004, ACTIVITY109 = 8007, Activity111 = 8009, Activity139 = 8011, Activity401 = 8013, Activity402 = 8015, Activity421 = 8016,
  PLAYER = 9001, HEROSTAR = 10001, HEROSTARMELT = 10001, HEROSTARWATCH = 10001, BATTLE_SEASON = 11001, HEROSTARLOTTERYDRAW = 12001
};
}
namespace RED_POINT_TYPE {
enum Id : int {
  RED_STATE_BUILD = 1, RED_STATE_OFFICE = 2, RED_STATE_TASK = 3, RED_STATE_VOTE = 4, RED_STATE_WEEK_REWARD = 5
};
}

// Where a purchase or a jump starts from, and what it is for. The server keeps both.
namespace UI_TYPE {
enum Id : int {
  PLAYER_DETAIL = 1, CHAT = 2, BUILDING = 3, CHECK_CST_INFO = 4, PLAYERINFOBAR = 5, STATE_OFFICE = 6, BE_HOST = 7, STATE_CITY = 8, HERO = 9,
  RES_HERO = 10, DEFENSE_HERO = 11, GET_HERO_BACK = 12, MAP_PVE = 13, STATE_GENERAL = 14, BUY_PEOPLE = 15, MOD_ATK_CFG = 16, ACT = 17,
  ATTACK_RES_PIECE = 18, STATE_DEVELOP = 19, STATE_WEAPON = 20, WORLD = 21, STATE_IN_CITY = 22
};
}
namespace WAY_TYPE {
enum Id : int {
  BUILDING_UPDATE_SPEEDUP = 0, BUYSOLDIER_SPEEDUP = 1, RESOURCEFIELD_UPDATE_SPEEDUP = 2, BUILDING_DESTROY_SPEEDUP = 3,
  RESOURCEFIELD_DESTROY_SPEEDUP = 4, TECH_SPEEDUP = 5, EQUIP_COMB_SPEEDUP = 6, WORLD_TALK_DEFIANCE = 7, BUY_TALENT = 8, GET_FEMALE = 9,
  BE_HOST = 10, OFFICE_UP = 11, HERO_VISIT = 12, GOLD_HERO_VISIT = 13, WASH = 14, GET_HERO_BACK = 15, HERO_WASH = 16, GOLD_WASH = 17,
  WIDTH_BUILDING = 18, GET_FAMOUS_HERO = 19, BUY_PACKET = 20, BUY_PRODUCE_LIST = 21, BUY_PEOPLE = 22, ADD_SOLDIER = 23, SHOP_NORMAL_BUY = 24,
  ATTACK_WILD = 25, ATTACK_RES = 26, BUILDING_UPDATE_RES = 27, STATE_LEVEL_UPDATE = 28, TECH_UPDATE = 29, EQUIP_COMB = 30,
  SEND_GIFT_TO_GOLD_HERO = 31, ADD_BUY_SOLDIER_TIME = 32, START_BUY_SOLDIER = 33, START_PRODUCE = 34, WAIT_PRODUCE = 35, STATE_WEAPON_UPDATE = 36,
  BUY_HERO_IN_PVE = 37, CHANGE_DEFENSE_HERO_NAME = 39, CHANGE_CITY_NAME = 40, CHANGE_NAME = 41, NORMAL_PLAYERINFOBAR_RES = 42,
  BUY_LONG_WARP_ITEM = 43, BE_AVOID_ATTACKED = 44, BUY_BUILD_TEAM = 45, BUY_VIP_SHOP_ITEM = 46, OPEN_MAP_PVE_RES = 47, BUY_VIP_SHOP_OTHER_ITEM = 49,
  DEFAULT = 100
};
}
namespace WORLD_TYPE { inline constexpr const char* Game_World = "game_world"; }

// Kinds of player state, under the names of their getters.
namespace InfoType {
struct Id {
  const char* name;
  bool operator==(const Id& other) const { return std::string_view(name) == other.name; }
};
inline constexpr Id ACTIVITY{"activity"}, ALLHEROSEASONTREASURE{"allHeroSeasonTreasure"}, ALL_FEMALE_HERO{"all_female_hero"}, ALL_HERO{"all_hero"},
    ALL_HERO_BOOKS{"allbook"}, AllEQUIP{"allequip"}, BAG{"bag"}, BATTLE_ARENA_HERO{"battle_arena_hero"}, BUFF_SVC{"buff_svc"}, BUFF_USER{"buff_user"},
    BUILDING{"building"}, BUILDING_LV_UP{"buildingLvUp"}, BUILDING_TEAM{"buildingteam"}, CABINET_OPEN_LV{"cabinet_open_lv"},
    DEFEND_HERO{"defend_hero"}, DIG_TREASURE{"dig_treasure"}, DOWN_HERO{"down_hero"}, DRILLGROUND_HERO{"drillGround_hero"}, EQUIP{"equip"},
    EXT_ITEMS{"ext_items"}, FEMALE_HERO{"female_hero"}, FEMALE_HERO_PIECE{"female_hero_piece"}, HERO{"hero"},
    HEROSEASONTREASURE{"heroSeasonTreasure"}, HERO_SKINS{"hero_skin"}, HERO_SON{"hero_son"}, HERO_STAR{"heroStar"}, ITEM{"item"},
    Language{"language"}, MISSION_STATE{"mission_state"}, MONST_LOOT{"monst_loot"}, MY_DIG{"my_dig"}, NOTTASKGUIDE{"nottaskguide"}, PLAYER{"player"},
    PRODUCE_TEAM{"produceteam"}, PVE_HERO{"pve_hero"}, RESOURCE{"res"}, RESOURCE_BUILDING{"resbuilding"}, RES_HERO{"res_hero"},
    SEASONTREASURE{"seasonTreasure"}, SOLDIERS{"soldiers"}, STATE{"state"}, STATEBUFF{"statebuff"}, STATEINDEPENDENCE{"stateIndependence"},
    TASK{"task"}, USER_CONST_FUNC{"user_const_func"}, USER_LOADING{"user_loading"}, WEAPON{"weapon"}, WORLD_MAP_STEP{"world_map_step"};
// Without a member in the vocabulary of the server.
inline constexpr Id ALL_BUFF{"all_buff"}, BAG_LOCK{"bag_lock"}, HERO_BOOK{"book"}, BUFF_SOLDIER_MILITARY{"buff_soldierMilitary"},
    BUFF_SOLDIER_MUNITION{"buff_soldierMunition"}, CAP_EQUIP{"cap_equip"}, CAP_ITEM{"cap_item"}, CAP_SEASONTREASURE{"cap_seasonTreasure"},
    DEFEND_INFO{"defend_info"}, ENABLE_HERO{"enable_hero"}, FIXED_INCOME{"fixed_income"}, FRIEND_APPLY{"friend_apply"}, MAIL{"mail"},
    MAIL_SHARE{"mail_share"}, MERC{"merc"}, PHOTO_EX{"photo_ex"}, STATE_RANK{"state_rank"}, SVC_FUNC{"svc_func"}, TECH{"tech"},
    USER_PHOTO{"user_photo"}, WILD_WINS{"wild_wins"}, WORLD_MISSION{"world_mission"};
}

// Messages between modules; the texts never leave the client.
namespace EventName {
inline constexpr Event ACT139_ITEM_PUSH{"act139_item_push"}, ACT139_PUSH{"act139_push"}, ACT145_PUSH{"act145_push"}, ACT168_PUSH{"act168_push"},
    ACT179_PUSH{"act179_push"}, ACT184_PUSH{"act184_push"}, ACT193_PUSH{"act193_push"}, ACT198_PUSH{"act198_push"}, ACTIVITY{"activity"},
    ACT_BOSS_BLOOD_CHANGE{"act_boss_blood_change"}, ACT_CHARGE{"act_charge"}, AREA_MAP{"area_map"}, AREA_NEW_ARMY_PATH{"AREA_NEW_ARMY_PATH"},
    AREA_REMOVE_ARMY_PATH{"AREA_REMOVE_ARMY_PATH"}, AUTO_ATK_WILD{"auto_atk_wild"}, AUTO_BUILDING{"auto_building"}, AUTO_DEFENSE{"auto_defense"},
    AVOID_LONG_GAME_TIME{"avoid_long_game_time"}, BATTLE_ARENA_ADJUST_HERO{"battle_arena_adjust_hero"},
    BATTLE_ARENA_RECORDS_UPDATE{"battle_arena_records_update"}, BATTLE_CLOSE{"battle_close"},
    BE_BROTHER_PEOPLE_NUM_CHANGED{"be_brother_people_num_changed"}, BE_BROTHER_REWARD_PUSH{"be_brother_reward_push"},
    BLACKSMITH_EMPLOYED{"blacksmith_employed"}, BUFF_PUSH{"buff_push"}, BUILDING_FINISH{"building_finish"},
    BUILDING_INFO_UPDATED{"building_info_updated"}, BUILDING_START{"building_start"}, BUILDING_STOP{"building_stop"},
    BUILDING_TEAM_FETCHED{"building_team_fetched"}, BUILDING_TEAM_UPDATE{"building_team_update"}, BUILDING_TIME_UPDATE{"building_time_update"}, BUILDING_UNLOCK{"building_unlock"},
    CAPITAL_CITY_RES_UPDATE{"capital_city_res_update"}, CASTLE_ATK_DEF_INFO{"castle_atk_def_info"}, CHAT_DATA{"chat_data"},
    CHECK_ENTRY_RED_POINT{"check_entry_red_point"}, CHECK_GAME_CHEAT{"check_game_cheat"}, CLOSE_MAIL{"close_mail"}, CPT_CITY_AREA{"cpt_city_area"},
    CPT_CITY_LV_CHANGE{"cpt_city_lv_change"}, CPT_WAR_CHG{"capital_war_change"}, CPT_WAR_COUNT_INFO_CHG{"capital_war_count_info_change"},
    CPT_WAR_MY_HERO_CHG{"cpt_war_my_hero_chg"}, CPT_WAR_REPORT{"cpt_war_report"}, CPT_WAR_RFSH{"cpt_war_rfsh"}, CPT_WAR_RFSH_D{"cpt_war_rfsh_d"},
    CPT_WAR_UPD{"cpt_war_upd"}, CPT_WAR_UPD_LOCAL_HERO{"cpt_war_upd_local_hero"}, CPT_WAR_WAR_CITY_CHG{"cpt_war_war_city_chg"},
    DEFEND_HERO_INFO{"defend_hero_info"}, DELETE_FINISH{"delete_finish"}, DELETE_START{"delete_start"}, DELETE_TIME_UPDATE{"delete_time_update"},
    DIALOG_CLOSE{"dialog_close"}, DIALOG_SHOW{"dialog_show"}, ENTER_BUILDING{"enter_building"}, EXP_EVERYDAY{"exp_everyday"},
    FEATURE_UNLOCK{"feature_unlock"},
    FEMALE_GET_OPEN_SHOP_NUM_UPDATE{"female_get_open_shop_num_update"}, FEMALE_MAX_NUM_UPDATE{"female_max_num_update"},
    FEMALE_SPECIAL_MAX_NUM_UPDATE{"female_special_max_num_update"}, FLY_AWAY{"fly_away"}, FRIEND_APPLY{"friend_apply"},
    GAMEUI_SWITCH{"gameui_switch"}, GAME_SOCKET_CLOSE{"game_socket_close"}, GAME_UI_VISIBLE_CHANGED{"game_ui_visible_changed"}, GENERAL{"general"},
    GENERAL_GONE{"general_gone"}, GET_CABINET_OPEN_LV{"get_cabinet_open_lv"}, GET_FEMALE_HERO_PIECE{"get_female_hero_piece"},
    GET_NEW_MONST_LOOT{"get_new_monst_loot"}, GET_SYS_STAGING_DATA{"get_sys_staging_data"}, GUIDE_FREE_QUICK_BUILD{"guide_free_quick_build"},
    GUIDE_TASK{"guide_task"}, GUIDE_WORLD{"guide_world"}, HERO_BACK{"hero_back"}, HERO_WASH_UPDATE{"hero_wash_update"},
    INVOKE_NOT_TASK_GUIDE{"invoke_not_task_guide"}, ITEMS_UPDATE{"items_update"}, LOADING_ENTRY_CITY{"loading_entry_city"}, LOGOUT{"logout"},
    MAIL_REFRESH{"mail_refresh"}, MAP_BTL_END{"map_btl_end"}, MAP_CLOSE{"map_close"}, MOVE_CASTLE_ATWAR{"move_castle_atwar"},
    MUSIC_ENABLE{"music_enable"}, MYS_PLACE_UPDATED{"mys_place_updated"}, NATION_WAR_END{"nation_war_end"},
    NEW_CAPITAL_ELECTION_VOTE{"new_capital_election_vote"}, NEW_CAPITAL_UPDATE{"new_capital_update"}, NEW_CRSD{"new_crsd"}, NEW_MAIL{"new_mail"},
    NEW_SYS_MAIL{"new_sys_mail"}, NOW_UPD_YOUR_TASK{"now_upd_your_task"}, ON_GET_NEW_EQUIP{"on_get_new_equip"}, ON_MAP_UPDATED{"on_map_updated"},
    ON_STATE_TASK_UPDATED{"on_state_task_updated"}, ON_TASK_UPDATED{"on_task_updated"}, ON_WALL_CHANGE{"on_wall_change"}, PAY_SUCCESS{"pay_success"},
    PLAYER_BUFFADD{"player_buffadd"}, PLAYER_CITY_WARP{"player_city_warp"}, PLAYER_INFO_UPDATED{"player_info_updated"}, PLAYER_LV_UP{"player_lv_up"},
    POS_MAP{"pos_map"}, PROCESS_ACTIVE{"process_active"}, PROCESS_DEACTIVE{"process_deactive"}, PRODUCE_CANCEL{"produce_cancel"},
    PRODUCE_FINAL_END{"produce_final_end"}, PRODUCE_FETCHED{"produce_fetched"}, PRODUCE_FINISH{"produce_finish"}, PRODUCE_START{"produce_start"}, PRODUCE_UPDATE{"produce_update"},
    PUSH_BUILDING_OPEN_PVE{"push_building_open_pve"}, PUSH_BUILDING_OPEN_TASK{"push_building_open_task"}, PUSH_CITY_BATTLE{"push_city_battle"},
    PUSH_GOLD_UPDATE{"push_gold_update"}, PUSH_SIMPLE_TIP{"push_simple_tip"}, PUSH_STARDUST_UPDATE{"push_stardust_update"},
    PUSH_STATE_BATTLE{"push_state_battle"}, PUSH_STATE_CHANGE_NAME{"push_state_change_name"}, PUSH_STATE_TASK_CHANGE{"push_state_task_change"},
    PUSH_STATE_TASK_UPDATE{"push_state_task_update"}, PUSH_ZHANLI{"push_zhanli"}, QUICKEN_ITEM_UPDATE{"quicken_item_update"},
    REBUILD_HELP{"rebuild_help"}, REDSPOT_UPDATE{"redspot_update"}, REFRESH_REDSPOT{"refresh_redspot"}, REFRESH_SOLDIERS{"refresh_soldiers"},
    REFRESH_STATE_TASK_VIEW{"refresh_state_task_view"}, REFRESH_WASH_PREVIEW{"refresh_wash_preview"}, RESFIELD_UPDATE{"resfield_update"},
    RESOURCE_INFO_UPDATED{"resource_info_updated"}, RESOURCE_UPDATE{"resource_update"}, RESOURCE_UPDATE_ABS{"resource_update_abs"},
    RES_FIELDS_UPDATE{"res_fields_update"}, SEASON_PUSH{"season_push"}, SEASON_UPDATE{"season_update"}, SOLDIER_UPDATE{"soldier_update"},
    STATE_INDEPENDENCE{"state_independence"}, STATE_LV_UP{"state_lv_up"}, STATE_OFFICER_VOTE{"state_officer_vote"},
    STATE_OFFICIALPOS_REFRESH{"state_officialpos_refresh"}, STATE_RED_POINT{"state_red_point"}, TASK_FINISH{"task_finish"},
    TASK_LEVEL_UP_PUSH{"task_level_up_push"}, TASK_NEW{"task_new"}, TASK_NO_NEW{"task_no_new"}, TASK_PUSH{"task_push"}, TASK_UPDATE{"task_update"},
    TRANSFORM_FINISH{"transform_finish"}, TRANSFORM_START{"transform_start"}, TRANSFORM_TIME_UPDATE{"transform_time_update"},
    TREAT_MOVE{"treat_move"}, UPDATE_ACT{"update_act"}, UPDATE_FACE{"update_face"},
    UPDATE_FREE_UNLOCK_BUILDING_TEAM{"update_free_unlock_building_team"}, UPDATE_HERO_INFO_BY_SON{"update_hero_info_by_son"},
    UPDATE_SOLDIER_NUM{"update_soldier_num"}, UPDATE_TILI{"update_tili"}, UPD_TASK_INFO{"upd_task_info"}, USER_BUFF_PUSH{"user_buff_push"},
    USER_BUFF_PUSH_CHANGE{"user_buff_push_change"}, USER_SOLDIERMILITARYBUFF_PUSH{"user_soldiermilitarybuff_push"},
    USER_SOLDIERMUNITIONBUFF_PUSH{"user_soldiermunitionbuff_push"}, VIP_ACTIVE{"vip_active"}, VIP_CHIEF{"vip_chief"}, VIP_UP{"vip_up"},
    WALL_UPDATE{"wall_update"}, WILD_BATTLE_WIN_LV{"wild_battle_win_lv"}, WORLD_BOSS_UPD{"world_boss_upd"},
    WORLD_MAP_STEP_UPDATE{"world_map_step_update"}, WORLD_MISSION_UPD{"world_mission_upd"}, WORLD_TIME_CLICK{"world_time_click"},
    WORLD_TIP_POS_UPDATE{"world_tip_pos_update"};
inline constexpr Event HERO_CHANGED{"hero_changed"};        // what the player's heroes are or do
}
