#pragma once
#include <string>
#include <vector>

#include "engine/json.h"

// Small tables of names, in the player's language. What a table lacks is an empty text.
std::string ATKER_NAME(int landType);                      // armies that attack a city
std::string ATKER_NAME_2(int wave);                        // those of land type 213; the last one leads all later waves
std::string MONSTER_LV_NAME(int level);
std::string MONSTER_COUNSELLOR_LV_NAME(int level);
std::string MILITARY_NAME(int troop);
std::string chief_name(int office);
std::string STATE_NAME_ORIGIN(int state);                  // "魏"; 0 is "群雄"
std::string STATE_NAME_COMPELET_ORIGIN(int state);         // "魏国"
std::string ABILITY_NAME(int kind);
std::string EQUIP_TYPE_NAME(int slot);                     // 1 to 6: "武 器", "战 马", ...
std::string HEROSTAR_TYPE(int type);                       // 1 to 9: "卦", "雷", ...
std::string PaperPiece_TYPE(int mission);                  // missions for building plans: 20003 is "木场图纸11"
std::vector<int> HEROSTAR_SUITNUM(int suit);               // how many jewels of a suit make each of its lines work

// What a building makes, and where a thing is made. Anything else is a programming error.
int produceTypeToBuildingType(std::string_view produceType);
std::string buildingTypeToProduceType(int buildingType, const Json& production = {});   // the smithy's follows from the jobs under way

namespace CommonUtil {
std::string getShortServerName(std::string_view sign, int server, int state);   // "S12蜀"
std::string getServerName(std::string_view sign, int server, int state);   // "S12蜀国"
std::string getFormatStateName(const Json& state);         // a record of a state, or a text of the server
}  // namespace CommonUtil
