#pragma once
#include <array>
#include <string_view>

#include "game/core/scope.h"
#include "game/ui/widget.h"

// An army on its way to the player's castle.
struct CastleAttack {
  Json row{};

  explicit operator bool() const { return static_cast<bool>(row); }
  int type() const { return row["atk_type"].as<int>(); }   // of an activity, as a LandType; else a player's
  Json castleId() const { return row["atk_castle_id"]; }   // where he lives
  std::string lord() const { return row["atk_uname"].text(); }
  int64_t end() const { return row["end_ts"].whole(); }    // then they fight
};

// The armies on their way to the player's castle, one after the other.
class AttackTicker {
 public:
  AttackTicker(Scope&, Widget panel);
  void update(const Json& attacks, std::string_view source);   // all of that source

 private:
  std::vector<Json> attacks() const;
  void tick();
  void next();

  Widget panel, label;
  std::array<Json, 3> bySource;
  Json shown;
  size_t number = 0;                                       // of the one that comes next
  int seconds = 0;                                         // since the last change
};
