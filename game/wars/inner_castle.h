#pragma once
#include <optional>

#include "game/core/memo.h"
#include "game/player/towns.h"
#include "game/wars/house.h"
#include "game/world/land.h"

// A city of the imperial season, as the map and the server tell of it: states build it up, and may make it their capital.
struct InnerCastle {
  enum Stage { City, Founded, Capital };                   // Founded: it is to become the capital
  explicit InnerCastle(Land onMap);                        // with what is known now; EventName::TOWN_CHANGED tells when that is more

  Json id() const { return land.castleId(); }
  Json record() const { return town["new_inner_castle"]; } // how it is built up; nothing before the server has told
  int level() const { return land.level(); }
  Stage stage() const;
  int ring() const;                                        // of the centre, from 1 at its edge
  bool isOwn() const;                                      // the player's state holds it
  bool isManned() const;                                   // no soldier is missing
  std::vector<House> houses() const;
  int places(bool outer) const;                            // for houses

  Land land;
  Json town;
};

// What can be done with it as a whole. capital: the castle id of that of his state, if it has one.
enum class CastleWork { None, Build, Capital, Attack, Join, Wait };   // Wait: it is protected for a while
CastleWork workAt(const InnerCastle&, const Json& capital, int64_t now);

// Commands. All who show the city hear what has come of them.
bool mayBuildUp(Tell = Tell::Toast);                       // from a level on
void buildUp(Scope&, const Json& castleId, Memo* skip = nullptr);   // one step, free or for gold; skip: he is not asked again
void harvest(Scope&, const Json& castleId, const House&);

// For Request::store(): that element of the reply is how the city is built up now, or has all of its houses.
OnReply keepCastle(const Json& castleId, int element);
OnReply keepHouses(const Json& castleId, int element);
