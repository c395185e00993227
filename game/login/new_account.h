#pragma once
#include "game/net/ask.h"

// Makes the player's role in a state: 1 to 3, or the states of his branch server. Whatever else happens than success, he is told,
// and refused runs.
void createRole(Scope&, const Json& states, OnReply created, Fn refused);
