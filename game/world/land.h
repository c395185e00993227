#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/basics.h"
#include "engine/json.h"
#include "game/config/spot.h"

namespace LandType {                                       // what stands on a field
enum Id : int {
  NOTHING = 0,
  PLAIN = 101,
  BANDITS = 201,
  TURBANS = 211,
  RIDERS = 212,
  TYRANT = 213,
  SNOWMAN = 214,
  TRAITORS = 215,
  COUNSELLOR = 221,
  SOUTHERNERS = 231,
  SOUTHERN_ELITE = 232,
  POWDER_TRAIN = 251,
  FLEEING_BOSS = 252,
  FIRST_GENERAL = 253,
  LAST_GENERAL = 267,
  SILVER_MINE = 301,
  WOODLAND = 302,
  FARMLAND = 303,
  IRON_MINE = 304,
  GOLD_MINE = 305,
  OLD_SILVER = 311,
  OLD_WOOD = 312,
  OLD_IRON = 314,
  GOAL = 401,                                              // only on the maps of an area, while an activity runs
  OPEN = 410,                                              // an empty field of the centre that a state can occupy
  TOWN = 1001,
  FAMOUS = 1101,
  CAPITAL = 1201,
  STATE_CAPITAL = 1301,
  NEW_FAMOUS = 5101,
  NEW_CAPITAL = 5201,
  CASTLE = 10001
};
constexpr bool isGeneral(int type) { return type >= FIRST_GENERAL && type <= LAST_GENERAL; }     // one of the famous ones, who wander
constexpr bool isHospital(int type) { return type >= 11001 && type <= 11003; }
}  // namespace LandType

// What all lands of one type have in common: a row for each.
struct LandKind {
  enum class Group { Unknown, Castle, Town, Camp, Resource, Open, Mystery };
  enum class Tap { Window, Attack, Gather, Detail, Capital, Mystery };   // what a finger on it opens
  int type = 0;
  Group group = Group::Unknown;
  Tap tap = Tap::Window;
  int side = 1;                                            // fields; towns grow with their level
  const char* look = "";                                   // its picture or animation, where level and state don't decide

  bool isCity() const { return group == Group::Castle || group == Group::Town; }
};
const LandKind& landKind(int type);
std::string landName(int type);                            // "流寇"; "壁垒" where the configuration has none

// A field with what stands there, by the names of the server's record. It goes back to other screens whole.
struct Land {
  Json row{};

  Spot spot() const { return {row["pos_x"].as<int>(), row["pos_y"].as<int>()}; }   // its first field
  Json castleId() const { return row["castle_id"]; }
  int type() const { return row["land_type"].as<int>(); }
  int level() const;                                       // as it is shown
  bool showsRooms() const;                                 // a famous city, while a state holds it in an imperial season: they make its level
  int ownLevel() const { return row["land_lv"].as<int>(); }      // whatever has been built in it
  std::string name() const { return row["castle_name"].text(); }   // of a castle its lord's, of a town its holder's; in the table its own
  std::string townName() const { return row["castle_name2"].text(); }
  Json keeper() const { return row["cqr_uid"]; }           // of a town: a state, or a player whom it has appointed
  int state() const { return row["state"].as<int>(); }
  std::optional<int> owner() const;                        // the state that holds the field in an imperial season. None is not 0
  const LandKind& kind() const { return landKind(type()); }

  int side() const;                                        // it covers so many fields both ways
  Point middle() const;
  std::vector<Spot> fields() const;

  bool isAttacked() const { return !row["atk_state"].text().empty(); }
  bool isAttackedBy(int state) const;
  int64_t protectedUntil() const { return row["protect_ts"].whole(); }
  bool isProtectedForEver() const { return protectedUntil() == 1; }
  int64_t openFrom() const { return row["unlock_ts"].whole(); }  // a town can't be attacked before
  int64_t guards() const { return row["nowleft"].whole(); }      // that defend a town now
  int64_t mostGuards() const { return row["allleft"].whole(); }
  bool isGathered() const { return row["is_battle"].whole() == 2; }   // somebody's hero is at work there
  std::string gatherer() const { return row["in_res_uname"].text(); }
  int64_t left() const { return row["res_count"].whole(); }      // of what can be gathered; lives of a fleeing boss
  int64_t weakened() const { return row["weakenBuff"].whole(); }   // steps by which the defenders of a town have got weaker
  bool isProtected() const;
};
Json placeConfig(const Land&);                             // of a mystery place: "name", "desc", "delay"; name_type 1: it goes by what it yields
int doubleLevy(const Land&);                               // the order with which a levy takes and brings the double there; 0: there is none
