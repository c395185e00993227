#pragma once
#include <string>

#include "engine/json.h"

// What a report says of a fight.
struct Fight {
  struct Side {                                            // the attackers, or the defenders
    Json row{};
    bool attacks = false;

    int64_t uid() const { return row[attacks ? "uid_atk" : "uid_def"].whole(); }
    std::string player() const { return row[attacks ? "uname_atk" : "uname_def"].text(); }
    int level() const { return row[attacks ? "ulv_atk" : "ulv_def"].as<int>(); }
    int state() const { return row[attacks ? "atk_state" : "def_state"].as<int>(); }
    int land() const { return row[attacks ? "land_type_atk" : "land_type_def"].as<int>(); }      // where they come from, a LandType
    int landLevel() const { return row[attacks ? "land_lv_atk" : "land_lv_def"].as<int>(); }
    Json castleId() const { return row[attacks ? "castle_id_atk" : "castle_id_def"]; }
    Json heroes() const { return row[attacks ? "atk_info" : "def_info"]; }
    Json photoType() const { return row[attacks ? "atk_photo_type" : "def_photo_type"]; }
    Json photo() const { return row[attacks ? "atk_photo" : "def_photo"]; }
  };
  Json row{};

  explicit operator bool() const { return static_cast<bool>(row); }
  int kind() const { return row["btype"].as<int>(); }      // of BATTLE_TYPE or FightKind
  bool fell() const { return row["win"].whole() == 1; }    // the attackers have won
  Side side(bool attacks) const { return {row, attacks}; }
  Side attacker() const { return side(true); }
  Side defender() const { return side(false); }
};
enum class Viewer { Attacker, Defender, Other };
Viewer viewerOf(const Fight&);                             // the player: by himself, else by his state
std::string partyName(const Fight::Side&);                 // a player, a town, or who else lives on the map

namespace FightKind {                                      // btype that no march has, beside BATTLE_TYPE
enum Id : int { RANGE = 103, CASTLES = 179 };
}
