#pragma once
// clang-format off

// Steps of the guide, who speaks in them, and the panels that guide by themselves.
namespace GuideType {
enum Id : int {
  SAY = 1, GO_TO_BUILDING = 2, GO_AND_CLICK = 3, NEW_BUILDING = 4, NEW_FEATURE = 5, OPEN_MOD = 6, AUTO_JUMP = 7, HIDE_BUILDING = 10,
  SHOW_BUILDING = 11, REFRESH_RESFIELD = 12, MULTI_OPEN_BUILDING = 13, REFRESH_CITY = 14, REFRESH_WORLD = 15, CLOSE_ALL_DIALOG = 16,
  ENABLE_AUTO_BUILD = 17, CLOSE_CUR_DIALOG = 18
};
}
namespace Role { enum Id : int { NPC = 0, MONSTER = 1, HERO = 2, HERO_MA_DAI = 3, HERO_ZHANG_LIANG = 4, HERO_ZHANG_JIAO = 5 }; }
namespace PANEL_GUIDE_TYPE {
enum Id : int {
  NONE = 0, PANEL_OFFICE = 1, PANEL_TECH = 2, PANEL_EQUIP_COMB = 3, PANEL_WASH = 4, PANEL_CITY = 5, PANEL_WORLD = 6, PANEL_MAPPVE = 7,
  PANEL_WEAPON = 8, PANEL_HERO_WASH = 9, PANEL_CHARGE = 10, PANEL_ACT1003 = 11, PANEL_VIP_GIFT = 12
};
}
