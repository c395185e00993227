#pragma once
#include "game/core/events.h"
#include "game/core/scope.h"
#include "game/items/items.h"

namespace EventName {
inline constexpr Event MATERIALS_CHANGED{"materials_changed"};
}

// The materials workshop: queues that make materials out of blueprints and resources. Its screens share what the server told last.
namespace Materials {
enum Status { Idle, Working, Done };
struct Queue {
  Json row{};
  int pos() const { return row["pos"].as<int>(); }
  Status status() const { return row["status"].as<Status>(); }
  int64_t end() const { return row["end_ts"].whole(); }
  int64_t told() const { return row["pro_begin_ts"].whole(); }   // when its progress was
};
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

inline constexpr int kGrades = 4;                          // of materials; a workshop of level 3 makes the first three
const char* gradeName(int grade);                          // "绿色"
inline int qualityOf(int grade) { return grade + 2; }      // for the palettes: the first is green

Items costOf(int grade, bool half = false);                // beside a blueprint
int64_t blueprintQuality(int grade);

// Who works: the people of his city share themselves out among the queues, those of the state help each of them.
struct Workers {
  int64_t city = 0, state = 0;
  int queues = 1;
  double faster = 0;                                       // 0.15 for fifteen percent
};
int64_t progressOf(int grade, const Workers&);             // in ten minutes, of ten thousand
int64_t secondsFor(int64_t progress);
}  // namespace Materials
