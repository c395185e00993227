#pragma once
#include <string>

#include "engine/json.h"

// Where a hero serves. The line-ups of the arena are no duties: their heroes serve elsewhere too.
enum class Duty : int { Free = 0, Army = 1, Resource = 11, Wall = 21, ArenaAttack = 101, ArenaDefence = 102 };

// A robe: a row of the configuration, or what the player has of it.
struct Skin {
  static constexpr std::string_view kId = "skid";
  Json row{};

  explicit operator bool() const { return static_cast<bool>(row); }
  int id() const { return row[kId].as<int>(); }
  int hero() const { return row["hid"].as<int>(); }
  bool owned() const { return static_cast<bool>(row["status"]); }
  bool worn() const { return row["status"].whole() == 1; }
  std::string picture() const { return row["index"].text(); }   // of the portrait
};

// What the server says about a hero; nothing for one that isn't there.
struct Hero {
  Json row{};

  static constexpr std::string_view kId = "h_id", kSoldiers = "h_blood";   // for rows::find() and the like
  explicit operator bool() const { return static_cast<bool>(row); }
  int id() const { return (row[kId] ? row[kId] : row["hid"]).as<int>(); }
  bool ofState() const { return id() > 1000000 && id() < 2000000; }   // these may turn disloyal
  int level() const { return row["h_lv"].as<int>(); }
  int quality() const { return row["h_qua"].as<int>(); }
  int troop() const { return row["h_military"].as<int>(); }
  Duty duty() const { return row["enable"].as<Duty>(); }
  std::string name() const { return row["h_name"].text(); }     // of the configuration; getHeroName() knows those of the player
  std::string picture() const { return row["index"].text(); }   // of his portrait
  int64_t experience() const { return row["h_exp"].whole(); }
  int64_t neededExperience() const { return row["h_max_exp"].whole(); }   // for the next level
  int64_t loyalty() const { return row["loyalty"].whole(); }
  int64_t attack() const { return row["h_atk"].whole(); }
  int64_t defence() const { return row["h_def"].whole(); }
  int errand() const { return row["in_attack"].as<int>(); }     // on which he is away, of HERO_STATU; 0 at home
  int breaks() const { return row["mighty_type"].as<int>(); }   // that have made him mighty
  int64_t columns() const { return row["max_column"].whole(); } // that lead his soldiers in the arena
  int64_t soldiers() const { return row[kSoldiers].whole(); }
  int64_t maxSoldiers() const { return row["h_blood_max"].whole(); }
};
