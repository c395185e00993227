#pragma once
#include <string>

#include "engine/json.h"

// The player himself, as his record says: name, level, office, state, castle and gold.
namespace Uinfo {
Json getCastleId();                                        // as the server wants it back; nothing without a castle
std::string getPlayerName();
void setName(std::string_view name);                       // the server has agreed
void setPhoto(int photo);
int getPlayerLv(), getOfficeLv();
bool isFirstEntry();                                       // he is of level 1
int getUState();                                           // 1 to 3, 0 without one
int getPchief();                                           // his office in the state, 0 without one
bool isPlayerHigher();                                     // one of its first three
int getMissionId();                                        // the last mission of the campaign that he has won
int64_t getProtectTs();                                    // his castle is safe until then
void setProtectTs(int64_t ts);

// What the main screen plays when his record has changed.
struct Plays {
  bool showGoldChange = true, showExpAndLvChange = true;
};
inline constexpr Plays kSilently{.showGoldChange = false, .showExpAndLvChange = false};
void updatePlayerInfo(Plays = {});                         // tells the screens about his record

enum AddOrCost : int { Cost = -1, Add = 1 };
void setGold(int64_t value, AddOrCost, Plays = {});        // never below 0
void refreshUface(int64_t change);                         // his prestige
}  // namespace Uinfo
