#pragma once
#include "game/buildings/making.h"
#include "game/core/events.h"
#include "game/core/scope.h"

namespace EventName {
inline constexpr Event MATERIALS_CHANGED{"materials_changed"};
}

// The materials workshop: queues that make materials out of blueprints and resources. Its screens share what the server told last.
namespace Materials {
struct People {                                            // who could work in its queues
  Json row{};
  explicit operator bool() const { return static_cast<bool>(row); }
  int64_t city() const { return row["people"].whole(); }
  int64_t state() const { return row["state_people"].whole(); }
  int64_t cityBefore() const { return row["last_user_people"].whole(); }   // when the player left
  int64_t stateBefore() const { return row["last_state_people"].whole(); }
  bool stateHelps() const { return row["center_open"].whole() == 1; }
};
struct News {                                              // what an answer brings; nothing: it stays
  Json people{}, queues{}, reserved{};
};
void fetch(Scope&);
void take(const News&);
void addQueue(const Json& queue);
void forget();                                             // when its screen opens, so that it shows nothing old

People people();
Json queues();                                             // each with what can be collected there first
Json reservedAt(int64_t pos);                              // what that queue makes next
int working();                                             // how many queues
Item productOf(const Json& queue);
}  // namespace Materials
