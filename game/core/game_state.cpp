/*
 * Keeps the phase as a view: whatever is set must outlive it.
 */
#include "game/core/game_state.h"

namespace {
std::string_view now;
}

std::string_view getGameState() { return now; }
void setGameState(std::string_view state) { now = state; }
