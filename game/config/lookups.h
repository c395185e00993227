#pragma once
#include <string>
#include <utility>

#include "engine/json.h"
#include "game/config/spot.h"

// What features often ask of the configuration. Where there is no rule to it, ConfigData::row() serves.
namespace ConfigData {
std::string getBuildingName(int building);
std::string getWildName(int landType);
std::string getItemName(int item);
std::string getTechName(int tech);
std::string getOfficeName(int level);
std::string getSoldierName(int soldier);
std::string getHeroName(int hero);                         // also of monsters
std::string getFemaleHeroName(int lady);

Json getDrawInfo(int building);
Json getFeatureInfo(int feature);
Json getHeroInfo(int hero);                                // also of monsters
Json getFemaleHeroInfo(int lady);
Json getFemaleHeroInfoByPiece(int item);                   // whom that item helps to win; nothing for other items
Json getBuildingInfo(int building, int level);             // nothing above the highest level
int64_t getBuildingTime(int building, int level);          // in seconds

int64_t getExpOfPlayerLvUp(int level);                     // to reach it from the one below
int64_t getFullExpOfPlayerLvUp(int level);                 // to reach it from the first
int64_t getFullExpOfState(int level);                      // that a state needs to rise above that level, from the first
int64_t getCampAddNext(int level);                         // what the next level of a barracks holds more
int getDrillGroundItemCnt();

int64_t getUnlockHeroPieceNum(int quality);                // pieces that win a lady of that quality
int64_t getBreakHeroPieceNum(int quality);                 // and that raise her to the next; 0 at the highest
int getHeroSkinNum(int hero);                              // robes that there are for him
Json getSkinInfo(int skin, const Json& ownedSkins, const Json& otherSkins);   // with what the player's record of it says

int getFatherHidBySon(int hero);                           // 0: no player's child
int getFatherHidByDaughter(int lady);
int64_t getFemaleHeroMatch(int lady, int hero);
std::pair<int, std::string> getFemaleLoveActionDesc(int lady, int hero, int earlier = 0, bool piece = false);   // earlier: 0 draws one
std::string getHeroSonDesc(int lady, int hero, int son);

// The four kinds of hired officers.
struct Talent {
  const char* letter;
  std::string name;
  int building, level;                                     // where he is hired
  std::string text;
};
Talent getTalentCfg(int kind);
std::string getTalentImagePath(int talent);
std::string getTalentNameLv(int talent);                   // "Lv.5 铁匠"

struct WeaponProp {
  int64_t atk = 0, def = 0, blood = 0;
};
WeaponProp getWeaponProp(int type, int64_t level, int star);

// imperial: the season in which the centre has towns of its own.
Json getNpcCastle(Spot, bool imperial);                    // is_exist tells whether there is one
Json translateLogHero(Json battleLog, bool imperial);      // with the names of both sides and of their heroes
}  // namespace ConfigData
