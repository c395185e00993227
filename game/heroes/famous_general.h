#pragma once
#include "engine/json.h"

// A general whom a level of the state brings: free to be visited, on his way to somebody, or won. A lady may win him where a visit can't.
struct FamousGeneral {
  enum Status : int { Free, Waiting, Won };                // as the server counts: any number may come
  enum class Way { None, Visit, Lady };

  int hero = 0;
  Json entry{};                                            // what the server says of him; nothing while the state is too low
  Json lady{};                                             // of the player's, whom he can't resist

  Status status() const { return entry["status"].as<Status>(); }
  bool byLady() const { return entry["htype"].whole() == 1; }
  int64_t opens() const { return entry["open_ts"].whole(); }
  bool isOpen(int64_t now) const { return opens() <= now; }
  Way way(int64_t now, bool ladiesFull) const;
  const char* state(int64_t now, bool ladiesFull) const;   // in words, where there is no way
};
