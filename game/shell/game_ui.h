#pragma once
#include "game/ui/managers.h"

// The shell of the game: loads a session, shows one main screen at a time, and leads out again.
// City, MapModNext and Battle are dialogs of Host::Main; they last until logout.
namespace GameUI {
void load();                                               // the player is logged in: the loading screen, then the city
template <class... A> void switchUI(std::string_view name, A&&... arguments) {   // nothing happens when it shows already
  hostOf(Host::Main).showDialog(name, std::forward<A>(arguments)...);
}
std::string_view getCurUIName();                           // "" while loading
void setAllVisible(bool visible);                          // the main screen and its bars; they also rest below full-screen dialogs
void addBar(Widget bar, std::vector<std::string_view> screens);   // shows with these main screens only
Widget makeBar(std::string_view layout, int order, std::vector<std::string_view> screens);   // the same, at its side of the scene until logout

void switchToMyCastle();                                   // on the map of the world
void switchToWorldCastle(const Json& castleId, bool click = false);

void callPlayBattleMusic(), callPlayCityMusic();
void changeClient();                                       // asks whether the player is to move to another client

void logout();                                             // asks first
void doLogout();                                           // at once, from anywhere: the next update begins with the login screen
void reconnectInGame();                                    // a new line below the same screens

// What a feature makes ready while a session loads. It enters itself: static const GameUI::Loads entry{GameUI::WORLD, [] { ... }};
// clang-format off
enum LoadingStep { MODULES, INFO_BAR, BUILDINGS, CITY, WORLD, TOOLS, BUILDING_TEAM, FIELDS, PRODUCE_TEAM, PLAYER_DATA, GUIDE, EVENTS, CITY_STATE, ENTRY };
struct Loads { Loads(LoadingStep, Fn work); };
// clang-format on
}  // namespace GameUI
