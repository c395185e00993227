#pragma once
#include "game/items/gear.h"

// Washes a piece for gold by itself: once a second, up to a hundred times. It offers to do so after five such washes in a row.
class AutoWash {
 public:
  struct Hands {                                           // of its screen
    std::function<Gear()> piece;
    std::function<bool()> isBusy;                          // the last wash isn't over
    Fn wash, changed;
  };
  AutoWash(Scope& shown, Hands);
  void forget();                                           // nothing is counted any more, and what he has answered neither
  void count(bool forGold);                                // one wash is done, whoever began it
  void stop();
  int left() const { return rounds; }                      // 0: it doesn't run

 private:
  void offer();
  void start();
  void tick();

  Scope& shown;
  Hands hands;
  Scope timer;
  Memo skip{shown};                                        // he need not be asked again
  bool wants = false;                                      // his last answer
  bool isUnfinished = false;                               // the piece, when it was offered: then it ends with the last skill
  int streak = 0, rounds = 0;
};

bool knowsSecrets();                                       // the academy has found out how hidden skills are woken
void riskSecret(Scope&, const Gear&, Fn wash);             // asks first where a hidden skill may be washed out
