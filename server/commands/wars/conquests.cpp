#include "server/commands/wars/conquests.h"

#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/changes.h"
#include "server/commands/draws/treasures.h"
#include "server/commands/march/attacks.h"
#include "server/commands/wars/inner_castles.h"
#include "server/commands/world/castellans.h"
#include "server/commands/world/lands.h"
#include "server/commands/world/towns.h"
#include "server/deeds.h"
#include "server/game_time.h"
#include "server/people.h"
#include "server/states.h"

namespace server {
namespace {

// A castle that has fallen is built up again somewhere else in its area.
void flyAway(Player& player, const Land& castle) {
  const int64_t uid = castle.row["uid"].whole();
  if (!rows::find(people(player), "uid", uid)) return;     // who is played sees to it himself: endure()
  const Spot place = Realm{player}.anywhere(castle.spot().area());
  changePerson(player, uid, [place](Json& who) { who.set("castle_id", place.castleId()); });
}

void noteFall(Player& player, const Land& town, int64_t victor) {      // in the logs of both states
  constexpr int kTaken = 106, kLost = 107;                 // sentences
  const int64_t season = isImperial(stateOf(player)) ? kImperial : 0;
  const Json place = Json::map({{"type", 7}, {"cid", town.castleId()}});
  note(player, season + victor, kTaken, {place});
  if (town.state() > 0) note(player, season + town.state(), kLost, {place, Json::map({{"type", 11}, {"state", victor}})});
}

void conquerTown(Player& player, int64_t state, const Land& town, bool hasFought, const std::vector<Player*>& allies) {
  constexpr int64_t kPeace = 4 * 3600;
  noteFall(player, town, state);
  keepTown(player, town.spot(), Json::map({{"state", state}, {"cqr_uid", state}, {"lord", ""}, {"protect_ts", player.now() + kPeace}}));
  if (town.type() == LandType::NEW_FAMOUS) changeHands(player, town);
  const bool isOwn = state == player.profile().state();
  if (isOwn) did(player, Deed::TookTown, levelAsTown(town));
  if (!takesLord(town) || (!isOwn && allies.empty())) return;
  electCastellan(isOwn ? player : *allies[0], town, hasFought);
  Json fought = hasFought ? Json::array({player.uid}) : Json::array();
  for (const Player* ally : allies) fought.add(ally->uid);
  keepTown(player, town.spot(), Json::map({{"fought", fought}}));        // each of them can stand for its lord
}

}  // namespace

bool isGuarded(const Land& land) { return land.type() == LandType::STATE_CAPITAL && land.state() > 0; }
bool isTown(const Land& land) { return land.kind().group == LandKind::Group::Town && land.kind().tap != LandKind::Tap::Capital && !isGuarded(land); }

int64_t levelAsTown(const Land& town) {
  constexpr int64_t kFamous = 21, kCapital = 29;
  const int type = town.type();
  if (type == LandType::CAPITAL || type == LandType::NEW_CAPITAL) return kCapital;
  return type == LandType::FAMOUS || type == LandType::NEW_FAMOUS ? kFamous : town.row["land_lv"].whole();
}

void conquer(Player& player, const War& war, const Land& land, bool hasFought, const std::vector<Player*>& allies) {
  if (war.kind() == BATTLE_TYPE::AREA_WAR) return holdField(player, Spot::of(war.aim()), war.state());
  if (land.type() == LandType::SNOWMAN) return beatCamp(player, land);
  if (land.type() == LandType::CASTLE && hasFought) {
    did(player, Deed::BeatLord, land.row["land_lv"].whole());
    robTreasure(player, land.row);
    return flyAway(player, land);
  }
  burn(player, land.spot());
  if (land.type() != LandType::CASTLE) conquerTown(player, war.state(), land, hasFought, allies);   // lords among themselves only bleed
}

void winBack(Player& player) {
  constexpr int64_t kHour = 3600, kPatrol = 4, kStates = 3, kBorne = 10;
  constexpr const char* kWonBack = "wonBack";              // by state: in which hour
  const int64_t hour = gameTime() / kHour;
  if (isInSeason(player) || hour % kPatrol != 0) return;
  for (int64_t state = 1; state <= kStates; ++state) {
    const std::vector<Spot> lost = lostTowns(player, state);
    int64_t left = state == player.profile().state() ? 1 : std::ssize(lost) / kBorne;
    const std::string name = std::to_string(state);
    if (left == 0 || player.everybody->world[kWonBack][name].whole() == hour) continue;      // for another lord
    player.everybody->set(kWonBack, name, hour);
    for (const Spot spot : lost) {
      if (left == 0) break;
      const Land town = landAt(player, spot.castleId());
      if (town.isProtected() || town.isAttacked() || hasLord(town)) continue;    // where a lord has settled in, he stays
      noteFall(player, town, state);
      keepTown(player, spot, Json::map({{"state", state}, {"cqr_uid", state}, {"lord", ""}}));
      tellAllMaps(player, spot);
      --left;
    }
  }
}

void tellAllMaps(const Player& player, Spot spot) {
  player.everybody->push(kLandsChanged);
  player.everybody->push(kAreaChanged);
  if (spot.isCentral()) player.everybody->push(kRegionsChanged);
}

}  // namespace server
