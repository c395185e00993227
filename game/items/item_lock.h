#pragma once
#include "game/net/ask.h"

// The lock on what is precious: with a password set, the server wants it for what destroys such things or gives them away.
// Sends the request with the password as its last argument, "" where it needs none. precious: the player is asked for it, once a session.
// givenUp: he has not told it.
void unlocked(Scope&, bool precious, std::function<Request(const std::string& password)> request, OnReply done = {}, Fn givenUp = {});
// The same in two steps, for those who ask something between them.
void askPassword(Scope&, bool precious, std::function<void(const std::string& password)> then, Fn givenUp = {});
void askWith(Scope&, const std::string& password, Request, OnReply done = {});         // the request carries it already
void lockAgain();                                          // the password has changed

// As the server has told it; until then there is neither a lock nor none.
struct ItemLock {
  Json row{};

  bool isSet() const { return row["is_lock"].whole() != 0; }
  bool isMissing() const { return row["is_lock"] && !isSet(); }
  int64_t reset() const { return row["reset_ts"].whole(); }   // when it opens by force; 0 unless he has asked for that
};
ItemLock itemLock();
