#pragma once
#include "game/ui/managers.h"

namespace EventName {
inline constexpr Event LOADING_ENTRY_CITY{"loading_entry_city"};   // the player stands in his city for the first time
inline constexpr Event GAME_UI_VISIBLE_CHANGED{"game_ui_visible_changed"}, BATTLE_CLOSE{"battle_close"};
inline constexpr Event CLIENT_TRANSFER{"client_transfer"}; // the player can move to another client
}  // namespace EventName

// The shell of the game: loads a session, and shows one main screen at a time.
// City, MapModNext and Battle are dialogs of Host::Main; they last until logout.
namespace GameUI {
void load();                                               // the player is logged in: the loading screen, then the city
template <class... A> void switchUI(std::string_view name, A&&... arguments) {   // nothing happens when it shows already
  hostOf(Host::Main).showDialog(name, std::forward<A>(arguments)...);
}
void fadeTo(std::string_view name, Fn then = {});          // the same behind clouds. then: there, also when it shows already
std::string_view getCurUIName();                           // "" while loading
void setAllVisible(bool visible);                          // the main screen and its bars; they also rest below full-screen dialogs
void addBar(Widget bar, std::vector<std::string_view> screens);   // shows with these main screens only
Widget makeLayer(std::string_view layout, int order);      // at its side of the scene until logout, over all main screens
Widget makeBar(std::string_view layout, int order, std::vector<std::string_view> screens);   // both

void switchToMyCastle();                                   // on the map of the world
void switchToWorldCastle(const Json& castleId, bool click = false);

void callPlayBattleMusic(), callPlayCityMusic();
void changeClient();                                       // asks whether the player is to move to another client

void logout();                                             // asks first; doLogout() doesn't
}  // namespace GameUI
