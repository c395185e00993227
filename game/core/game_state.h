#pragma once
#include <string_view>

// Which phase the client is in. Forward through the start, then login, loading, in_game and back to login.
namespace GameState {
inline constexpr std::string_view INIT = "init", CHECK_LANG = "check_lang", CHECK_LANG_END = "check_lang_end", CHECK_VERSION = "check_version",
                                  LOGIN = "login", LOADING = "loading", IN_GAME = "in_game";
}
std::string_view getGameState();                           // "" before the start
void setGameState(std::string_view);
