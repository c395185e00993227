#pragma once
#include "game/core/events.h"

// What the server says unasked: a push has a number, and becomes an event. Those that are known stand in a table of pushes.cpp; a new
// one is entered by whoever follows it: const Push entry{700, EventName::STORY_PUSH, Carries::Value};
enum class Carries { Nothing, Value, Text };               // Value: its second element. Text: the same, which is JSON written as a text
struct KnownPush {
  int number;
  Event event;
  Carries carries = Carries::Nothing;
};
const KnownPush* findPush(int number);                     // nothing for one that nobody knows
struct Push {
  Push(int number, Event, Carries = Carries::Nothing);
};
int numberOf(Event);                                       // by which the server pushes it
namespace EventName {
inline constexpr Event ACT139_ITEM_PUSH{"act139_item_push"}, ACT139_PUSH{"act139_push"}, ACT145_PUSH{"act145_push"}, ACT168_PUSH{"act168_push"},
    ACT179_PUSH{"act179_push"}, ACT184_PUSH{"act184_push"}, ACT193_PUSH{"act193_push"}, ACT198_PUSH{"act198_push"}, ACTIVITY{"activity"},
    ACT_BOSS_BLOOD_CHANGE{"act_boss_blood_change"}, ACT_CHARGE{"act_charge"}, AREA_MAP{"area_map"}, AREA_NEW_ARMY_PATH{"AREA_NEW_ARMY_PATH"},
    AREA_REMOVE_ARMY_PATH{"AREA_REMOVE_ARMY_PATH"}, AUTO_DEFENSE{"auto_defense"}, AVOID_LONG_GAME_TIME{"avoid_long_game_time"},
    BE_BROTHER_PEOPLE_NUM_CHANGED{"be_brother_people_num_changed"}, BE_BROTHER_REWARD_PUSH{"be_brother_reward_push"}, BUFF_PUSH{"buff_push"},
    CASTLE_ATK_DEF_INFO{"castle_atk_def_info"}, CHECK_GAME_CHEAT{"check_game_cheat"}, CPT_CITY_AREA{"cpt_city_area"},
    CPT_CITY_LV_CHANGE{"cpt_city_lv_change"}, CPT_WAR_CHG{"capital_war_change"}, CPT_WAR_COUNT_INFO_CHG{"capital_war_count_info_change"},
    CPT_WAR_MY_HERO_CHG{"cpt_war_my_hero_chg"}, CPT_WAR_REPORT{"cpt_war_report"}, CPT_WAR_RFSH{"cpt_war_rfsh"}, CPT_WAR_UPD{"cpt_war_upd"},
    CPT_WAR_UPD_LOCAL_HERO{"cpt_war_upd_local_hero"}, CPT_WAR_WAR_CITY_CHG{"cpt_war_war_city_chg"}, DEFEND_HERO_INFO{"defend_hero_info"},
    EXP_EVERYDAY{"exp_everyday"}, FLY_AWAY{"fly_away"}, FRIEND_APPLY{"friend_apply"}, GENERAL{"general"}, GENERAL_GONE{"general_gone"},
    GET_CABINET_OPEN_LV{"get_cabinet_open_lv"}, GET_NEW_MONST_LOOT{"get_new_monst_loot"}, GET_SYS_STAGING_DATA{"get_sys_staging_data"},
    ITEMS_UPDATE{"items_update"}, MAP_CLOSE{"map_close"}, MOVE_CASTLE_ATWAR{"move_castle_atwar"}, MYS_PLACE_UPDATED{"mys_place_updated"},
    NEW_CAPITAL_ELECTION_VOTE{"new_capital_election_vote"}, NEW_CAPITAL_UPDATE{"new_capital_update"}, NEW_CRSD{"new_crsd"}, NEW_MAIL{"new_mail"},
    ON_WALL_CHANGE{"on_wall_change"}, POS_MAP{"pos_map"}, PUSH_BUILDING_OPEN_PVE{"push_building_open_pve"},
    PUSH_BUILDING_OPEN_TASK{"push_building_open_task"}, PUSH_CITY_BATTLE{"push_city_battle"}, PUSH_GOLD_UPDATE{"push_gold_update"},
    PUSH_SIMPLE_TIP{"push_simple_tip"}, PUSH_STARDUST_UPDATE{"push_stardust_update"}, PUSH_STATE_BATTLE{"push_state_battle"},
    PUSH_STATE_CHANGE_NAME{"push_state_change_name"}, PUSH_STATE_TASK_CHANGE{"push_state_task_change"},
    PUSH_STATE_TASK_UPDATE{"push_state_task_update"}, PUSH_ZHANLI{"push_zhanli"}, QUICKEN_ITEM_UPDATE{"quicken_item_update"},
    REBUILD_HELP{"rebuild_help"}, REDSPOT_UPDATE{"redspot_update"}, RESFIELD_UPDATE{"resfield_update"}, RESOURCE_UPDATE{"resource_update"},
    RESOURCE_UPDATE_ABS{"resource_update_abs"}, SEASON_PUSH{"season_push"}, SOLDIER_UPDATE{"soldier_update"},
    STATE_INDEPENDENCE{"state_independence"}, STATE_LV_UP{"state_lv_up"}, STATE_OFFICER_VOTE{"state_officer_vote"},
    STATE_OFFICIALPOS_REFRESH{"state_officialpos_refresh"}, TASK_LEVEL_UP_PUSH{"task_level_up_push"}, TASK_PUSH{"task_push"},
    TREAT_MOVE{"treat_move"}, UPDATE_FREE_UNLOCK_BUILDING_TEAM{"update_free_unlock_building_team"},
    UPDATE_HERO_INFO_BY_SON{"update_hero_info_by_son"}, UPD_TASK_INFO{"upd_task_info"}, USER_BUFF_PUSH{"user_buff_push"},
    USER_SOLDIERMILITARYBUFF_PUSH{"user_soldiermilitarybuff_push"}, USER_SOLDIERMUNITIONBUFF_PUSH{"user_soldiermunitionbuff_push"},
    VIP_CHIEF{"vip_chief"}, WILD_BATTLE_WIN_LV{"wild_battle_win_lv"}, WORLD_BOSS_UPD{"world_boss_upd"};
inline constexpr Event CHAT_DATA{"chat_data"};             // not one of the numbered ones: a message of the chat, or a word for this player
}  // namespace EventName
