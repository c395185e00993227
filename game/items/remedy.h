#pragma once
#include "game/config/ids.h"
#include "game/items/items.h"
#include "game/net/ask.h"

// clang-format off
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
// clang-format on

// Where the wish for something arose, and what for: shops go on from there, and the makers learn what is wanted.
struct Source {
  int screen = 0, building = 0;                            // UI_TYPE, and for BUILDING which one
  int item = GOLD, way = WAY_TYPE::DEFAULT;
  std::string more{};                                      // the ids that the way is about: "125?2000001"
  Fn then{};                                               // what he wanted to do, once he has bought or levied more
};
std::string getResourceDetailInfo(const Source&);          // as the makers read it
void setOccasion(const Scope&, std::string words);         // what he looks at as long as that lasts: they read it first
Source readSource(const Json& screen, const Json& way);    // as shops and other remedies are opened with it

void openCharge(int64_t page = 0);                         // where gold is bought; 0: its first page
void openGetResource(int item, const Source&);             // all ways to more of a resource or a material
bool isSupplied(int item);                                 // whether there are such ways
namespace Shelf {
enum Id : int { LAST_SEEN = 0, OFFERS = 1, GIFTS = 2, MILITARY = 3, OTHER = 4, ROBES = 5 };
}
void openShop(Shelf::Id, const Source& = {}, const Json& goods = {});   // goods: {type, id} of what he came for; source.then follows a purchase

// The player has too little of it: shows him the ways to more.
void remedy(const Item& missing, const Source& = {});
OnReply remedyOf(int element, Fn then = {});               // for Request::on(100, ...), which names what a building costs
bool checkRes(const Items& cost, const Source& = {});      // whether he has it all; else with the remedy
bool isWithinReach(const Items& cost);                     // he has it all, or there is a remedy for what he lacks
namespace Uinfo {
int getTaxCount();                                         // levies left today
void setTaxCount(int count);
}  // namespace Uinfo
bool checkSoldierNum(int troop, int64_t count, const Source& = {});   // too few will do, none won't
