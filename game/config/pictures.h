#pragma once
#include <string>
#include <string_view>

// The names of pictures. No screen makes one up itself.
std::string getHeroHeadPath(std::string_view index, int size = 3);   // a portrait by the index of a hero, a robe or a lady: 2 large, 3 small
std::string getHeroIndex(std::string_view portrait);       // whose portrait that is
std::string getHeroImagePath(int hero);                    // as he came, whatever he wears; monsters too
std::string getFemaleHeroHeadPath(int lady, int size = 3);
std::string getUserHeadPath(int head);                     // a player's own
std::string getRoleStateFlag(int state);                   // of a role in the list of servers; all others are stateLook()'s

std::string getItemPath(int item);                         // goods; the token of a lady shows her
std::string getItemIcon(int item);                         // small, for resources and materials; "" for all others
std::string getFlyingIcon(int item);                       // large, for what flies into the bars; "" for all others
std::string getItemBgByQua(int quality);                   // the frame of an item
std::string getEquipImgByIndex(int equip);
std::string getWashSkillIcon(int skill);
std::string getHeroStarIcon(int jewel);
std::string getSeasonFlagPath(int season);
std::string getSeasonFramePath(int season);
std::string res_img(int landType);
std::string getFieldPath(int type, int level);             // a field of the city, which grows with its level
std::string_view getAge(int level);                        // of a building: in a village, a town or a capital; a part of what follows
std::string getBuildingPath(int type, int level);          // a building of the city
std::string getTownPath(std::string_view what, int palace);   // the wall
std::string getBuildingSign(int building);                 // a building or a field, as small as beside a name
std::string getSitePath(int building, int level);          // a building or a field, large, for its own screens
std::string getTreasureImgByIconID(int icon);

std::string getGeneralTxBgByQua(int quality);              // the frame of a portrait
std::string getHeroStarQua(int quality), getHeroStarSuitQua(int quality);
std::string getMilitaryTypeByMilitaryVal(int troop);       // the seal of a troop
std::string getSoldierTypeIcon3(int troop);                // the same, large
std::string getHeroTypeIconPath(int duty);                 // where a hero serves
