#pragma once
#include "game/core/events.h"

// What changes around the player. Whoever changes it says so.
namespace EventName {
inline constexpr Event INFO_CHANGED{"info_changed"};       // any of what he has, by the name of its InfoType; at most once an update

// The player himself.
inline constexpr Event PLAYER_INFO_UPDATED{"player_info_updated"}, PLAYER_LV_UP{"player_lv_up"}, VIP_UP{"vip_up"}, UPDATE_TILI{"update_tili"},
    UPDATE_FACE{"update_face"}, PLAYER_BUFFADD{"player_buffadd"}, USER_BUFF_PUSH_CHANGE{"user_buff_push_change"};
// What he has.
inline constexpr Event RESOURCE_INFO_UPDATED{"resource_info_updated"}, ON_GET_NEW_EQUIP{"on_get_new_equip"}, UPDATE_SOLDIER_NUM{"update_soldier_num"},
    REFRESH_SOLDIERS{"refresh_soldiers"}, HERO_BACK{"hero_back"}, HERO_CHANGED{"hero_changed"}, GET_FEMALE_HERO_PIECE{"get_female_hero_piece"},
    FEMALE_GET_OPEN_SHOP_NUM_UPDATE{"female_get_open_shop_num_update"},
    FEMALE_MAX_NUM_UPDATE{"female_max_num_update"};        // a lady is of a better quality: {fh_id, f_qua}
// His city: buildings, fields, and the work on them.
inline constexpr Event BUILDING_INFO_UPDATED{"building_info_updated"}, BUILDING_UNLOCK{"building_unlock"}, BUILDING_START{"building_start"},
    BUILDING_TIME_UPDATE{"building_time_update"}, BUILDING_FINISH{"building_finish"}, DELETE_START{"delete_start"},
    DELETE_TIME_UPDATE{"delete_time_update"}, DELETE_FINISH{"delete_finish"}, TRANSFORM_START{"transform_start"},
    TRANSFORM_TIME_UPDATE{"transform_time_update"}, TRANSFORM_FINISH{"transform_finish"}, BUILDING_TEAM_FETCHED{"building_team_fetched"},
    BUILDING_TEAM_UPDATE{"building_team_update"}, PRODUCE_FETCHED{"produce_fetched"}, PRODUCE_START{"produce_start"},
    PRODUCE_UPDATE{"produce_update"}, PRODUCE_FINISH{"produce_finish"}, PRODUCE_FINAL_END{"produce_final_end"},
    RES_FIELDS_UPDATE{"res_fields_update"}, WALL_UPDATE{"wall_update"}, AUTO_BUILDING{"auto_building"}, ENTER_BUILDING{"enter_building"};
// What he is to do, and the world around him.
inline constexpr Event NOW_UPD_YOUR_TASK{"now_upd_your_task"}, INVOKE_NOT_TASK_GUIDE{"invoke_not_task_guide"}, NEW_SYS_MAIL{"new_sys_mail"},
    WORLD_MISSION_UPD{"world_mission_upd"}, WORLD_MAP_STEP_UPDATE{"world_map_step_update"}, WORLD_TIP_POS_UPDATE{"world_tip_pos_update"},
    CASTLE_MOVED{"castle_moved"};                          // his own, at his wish
// His state.
inline constexpr Event STATE_RED_POINT{"state_red_point"}, ON_STATE_TASK_UPDATED{"on_state_task_updated"},
    REFRESH_STATE_TASK_VIEW{"refresh_state_task_view"}, CHECK_ENTRY_RED_POINT{"check_entry_red_point"};
}  // namespace EventName
