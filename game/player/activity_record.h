#pragma once
#include "engine/json.h"
#include "game/core/server_time.h"

// What the server keeps of the player for an activity, or for a part of it: how far he is, or what he has taken.
struct ActivityRecord {
  Json row{};

  int64_t part() const { return row["atype"].whole(); }
  Json value() const { return row["avalue"]; }
};

// Something that the calendar brings for a while, as the server sends it.
struct Activity {
  Json row{};

  explicit operator bool() const { return id() > 0; }
  int id() const { return row["aid"].as<int>(); }
  int64_t start() const { return row["startts"].whole(); }
  int64_t end() const { return row["endts"].whole(); }
  Json value() const { return row["avalue"]; }             // which edition it is, or what else its page needs
  bool isEndless() const { return row["noend"].whole() == 1; }
  bool calls() const { return row["redspot"].whole() > 0; }   // something can be claimed or done there
  bool hasBegun() const { return start() <= getSvcTime(); }
};
