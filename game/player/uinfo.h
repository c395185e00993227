#pragma once
#include <string>
#include <vector>

#include "game/config/ids.h"
#include "game/core/scope.h"
#include "game/core/server_time.h"
#include "game/items/items.h"
#include "game/player/info_type.h"
#include "game/player/player_events.h"
#include "game/player/player_ids.h"
#include "game/player/property_info.h"

// What the server says about the player: fresh at each login, loaded before the game is entered. To bring it up to date: refetch().
namespace Uinfo {
// Loads it, once after each login. progress: how far, in percent, and what the loading screen says.
void init(std::function<void(int percent, const std::string& caption)> progress, Fn onFinish);

// Records as the server sent them; info_type.h says of which kinds the whole reply. of: one hero or one position, of kinds that have such parts.
Json getInfoFromLocal(InfoType::Id, const Json& of = {});

void setSvcTime(int64_t svcTime, int64_t preTime);         // as a reply says, and when it was asked for by the clock of the device
void initTimeZone(int64_t milliseconds);                   // of the server, against UTC
int64_t getSvcTimeZone();                                  // in hours, a part of one counts as a whole

// The player.
Json getCastleId();                                        // as the server wants it back; nothing without a castle
std::string getPlayerName();
void setName(std::string_view name);                       // the server has agreed
void setPhoto(int photo);
int getPlayerLv(), getUserVip(), getOfficeLv();
int getUState();                                           // 1 to 3, 0 without one
int getPchief();                                           // his office in the state, 0 without one
int getMissionId();                                        // the last mission of the campaign that he has won
int64_t getProtectTs();                                    // his castle is safe until then
void setProtectTs(int64_t ts);
void setGold(int64_t value, int addOrCost, bool showGoldChange = true, bool showExpAndLvChange = true);   // 1 gains, -1 spends; never below 0
void updatePlayerInfo(bool showGoldChange = true, bool showExpAndLvChange = true);   // tells the screens about his record

// What he has. Counts of plain items: getItemNum(), in items.h.
void getItemNumByServer(Scope&, int item, std::function<void(int64_t count)> then = {});
int64_t getExtItemNum(std::string_view item);              // ExtItems
void setExtItemNum(std::string_view item, int64_t count);
using PropertyInfo::getBuildingLvByType, PropertyInfo::hasBuilding;
Json getBinfoByPos(int pos);                               // a building or a field
Json getPortrait(int64_t photo);                           // photo, note and quality of a special one
Json getBubble(int64_t bubble);                            // bubble and note of what frames his words in the chat
void setAllBookOldStatus();                                // all books have been seen

void setMilitarySoldierBuff(Json list);                    // faster hiring
void setMunitionSoldierBuff(Json list);
Runs getMillitarySoldierBuffAdd();                         // how much faster and how long

void synchronizate_StateIndependenceGuideStep(Scope&);     // he has seen a step of the guide to an independent state

// The world around him.
struct Switches {
  bool BOARD = false, CAPITAL_OPEN = false, CDKEY = false, CHARGE_DISCOUNT = false, HEROSTARBUILDING_OPEN = false;
};
Switches& FUNCTION_ENABLE();                               // what the server has switched on
Json getActivityInfo(int aid);                             // open or announced, else nothing
bool checkActIsOpen(int aid);
bool isActivityOn(int aid);                                // between its start and its end
struct Loot {
  int item = 0;
  std::optional<bool> isCertain{};                         // nothing: the server has not told
};
std::vector<Loot> getMonstLoot(int landType, int level);
struct Dig {
  int round = 100;                                         // anywhere but at his target
  int64_t target = 0;                                      // a castle id
  bool done = false;
};
Dig getMyDig();                                            // where he looks for treasure
int64_t getDigCost(int round);

// Bonuses, as screens foretell them: the server decides. Rates are fractions, 0.15 for fifteen percent.
int getMaxTidByTtype(int type);                            // his highest technology of that kind, or 0
int64_t getMaxValueByTtype(int type);                      // the best value among them

int64_t getBuffSumByType(int type);                        // buffs of the server
int64_t getUserBuff(int type);                             // his own: USER_BUFF_TYPE
int64_t getUserBuffEndTime(int type);                      // when the first of them ends or has ended, 0 without one

bool hasThisAbility(int hero, int skill, int quality = 5); // BookSkill, by the two books that he wears

int64_t getReducePerComb(int quality);                     // seconds less to forge equipment
double getReducePerBuild(), getReducePerTech();            // of the time
double getReducePerWorkShop();                             // more output
double getIncreasePerCollect(int landType, int hero = 0, bool imperial = false);

// VIP.
Json activeVip();                                          // the row of his level, or nothing when his time is over
void setVip(const Json& record);                           // level and experience

// Gear and books of heroes, after a reply has moved or changed one.
void refreshEquipOne(const Json& piece);                   // in place of the old one, worn or in the bag
void setWornEquip(std::initializer_list<int> heroes, const Json& pieces);   // all that these wear now
void refreshSeasonTreasureOne(const Json& piece);
Json getAllUserEquip();                                    // in the bag, then worn

void addBook(Json book);                                   // unread
void removeBook(const Json& book);
void putOnBook(int hero, const Json& book, int slot);      // 1 or 2; the one that was there becomes free
void putOffBook(int hero, const Json& book);
void refreshBookInfo(int hero, const Json& book);          // hero 0: it belongs to nobody

// The famous city near his castle, in the centre of the world. Its houses serve him while his state holds it.
Json getMyPlayerCptBelong();                               // its record, as player/towns.h keeps it, or nothing
void updatePlayerCpt(const Json& castleId);                // asks for the one near that castle
void checkRefreshCpt();                                    // the same for his own castle, once in a session that plays the new imperial city

// The unrest of the bosses goes in steps.
bool checkBossUnrestInfo(bool openShop = false);           // it runs, or with openShop its shop is still open
int getBossUnrestStep();
int64_t getBossUnrestStepTime();

void setTaxCount(int count);
}  // namespace Uinfo
