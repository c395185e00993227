#pragma once
#include <algorithm>
#include <string>

#include "game/items/item.h"

// One of the six artifacts of the state, as the server sent it. It is forged once, then raised level by level; some levels want another star
// first, which comes in steps.
struct Artifact {
  Json row{};

  int type() const { return row["type"].as<int>(); }
  int level() const { return row["lv"].as<int>(); }        // 0 before it is forged
  int star() const { return row["star"].as<int>(); }
  int64_t steps() const { return row["step"].whole(); }    // done on the way to the next star
  int64_t percent() const { return std::clamp<int64_t>(row["exp"].whole(), 0, 100); }   // of the way to the next level
  int64_t forged() const { return row["create_ts"].whole(); }
  int64_t cooled() const { return row["ts"].whole(); }
  Json nextStar() const;                                   // what it takes; nothing after the last one
  std::string name() const;
};

enum class ArtifactStage { Locked, Unforged, Forging, Cooling, WantsStar, Rising };
ArtifactStage stageOf(const Artifact&, int playerLevel, int64_t now);

Item planOf(int type);                                     // the pieces that forging takes
int levelCap(int star);                                    // as it is announced before that star
