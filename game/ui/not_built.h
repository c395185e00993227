#pragma once
#include "engine/log.h"

void tellSoon();                                           // that it is still to come, if what runs now answers a touch of the player

// Where a part of the game will be called that is still to be built.
inline void notBuilt(std::string_view name) {
  Log::info("{} is not built yet", name);
  tellSoon();
}

// The reply to what he has asked for by a touch answers it as well.
class LateAnswer {
 public:
  explicit LateAnswer(bool touched);
  ~LateAnswer();
  LateAnswer(const LateAnswer&) = delete;
};
