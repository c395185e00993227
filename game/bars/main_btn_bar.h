#pragma once
#include "game/core/events.h"
#include "game/ui/runs.h"

// What opens to the player as he grows: FEATURE_UNLOCK names it as {type}.
// clang-format off
namespace FeatureType {
enum Id : int {
  NEW_BUILDING_TEAM = 1, FRIEND = 4, BAG = 5, HERO = 6, ZONE = 7, MAIL = 8, WORLD = 9, WEAPON = 10, AUTO_BUILD = 11, BATTLE = 12,
  STATEINDEPENDENCE = 13
};
}
// clang-format on
namespace EventName {
inline constexpr Event FEATURE_UNLOCK{"feature_unlock"};
inline constexpr Event MAIL_REFRESH{"mail_refresh"}, CLOSE_MAIL{"close_mail"}, MAP_BTL_END{"map_btl_end"},
    ON_TASK_UPDATED{"on_task_updated"};                    // its red points change
inline constexpr Event BRIEF_CHAT{"brief_chat"};           // somebody has said something
inline constexpr Event HERO_WASH_UPDATE{"hero_wash_update"};   // true when no more free washes of heroes are added, for there are so many
}  // namespace EventName

// The bar below the city and the map of the world: the ways to all functions, and above them what is going on.
namespace MainBtnBar {
void updateOnLevel(int level = 0);                         // brings what the player has reached by now; 0: his own level
void openWorld(Fn then = {}), openPve(Fn then = {});       // by the tutorial: their buttons fly in; then: once they are in place
bool checkFuncOpen(std::string_view function);             // "city", "female", "nation", "pve" or "world"
void showFuncs(), hideFuncs();                             // the frame behind "more"
void callTo(std::string_view button);                      // "!" until it is tapped; "more" calls for those behind it

Widget button(std::string_view name);                      // "btn_toworld", for those who lead him there
void addGuideHand(const Widget& button);                   // until it is tapped
Widget getTaskInfoBar();                                   // where the task bar stands

void setBriefChat(const Runs&);                            // the latest message, in a line
const Runs& briefChat();                                   // others who show it hear BRIEF_CHAT
void hasNewChat(), noNewChat();
void updDefInfo(const Json& attacks, std::string_view source);   // the armies on their way to the player's castle: "group", "act139" or "act179"
}  // namespace MainBtnBar
