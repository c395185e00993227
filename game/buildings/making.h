#pragma once
#include "game/items/item.h"

// How materials are made out of blueprints and resources; the local game reckons by the same rules.
namespace Materials {
enum Status { Idle, Working, Done };
struct Queue {
  Json row{};
  int pos() const { return row["pos"].as<int>(); }
  Status status() const { return row["status"].as<Status>(); }
  int64_t end() const { return row["end_ts"].whole(); }
  int64_t told() const { return row["pro_begin_ts"].whole(); }   // when its progress was
};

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
