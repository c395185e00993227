#pragma once
#include <string>

#include "engine/basics.h"
#include "engine/json.h"

// How states are shown: 1 to 3, all else is neutral. In the new imperial city they go by their colours, and by names of their own.
struct StateFlags {
  const char *flag = "", *big = "", *half = "";            // in lists and tips; large; in the player's bar
  const char *camp = "", *button = "";                     // where an army gathers; on the button of the state
  const char *town = "", *hub = "";                        // over famous towns; in the hub of the state
  const char *activity = "", *south = "";                  // on the pages of activities, and in the ranking against the south
};
struct StateLook : StateFlags {
  std::string name{}, shortName{};                         // "魏国", "魏"
  std::string animation{};                                 // "wei", in the imperial city "blue": in names of animations and flags
  Color color{};                                           // on dark wood: STATE_CLR_DARK
};
StateLook stateLook(int state);

void resetStateName(const Json& names);                    // [{state, independent_name}, ...]; nothing keeps what there is
void updateStateName(int state, std::string_view name);    // as the server writes it
void restoreStateNames();
