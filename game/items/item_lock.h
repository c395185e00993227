#pragma once
#include "game/net/ask.h"

// The lock on what is precious: with a password set, the server wants it for what destroys such things or gives them away.
// Sends the request with the password as its last argument. precious: the player is asked for it, once a session; else what is known goes along.
void unlocked(Scope&, bool precious, std::function<Request(const std::string& password)> request, OnReply done = {});
void lockAgain();                                          // the password has changed
