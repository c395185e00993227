/*
 * Works out, as sets of widget names, which buttons a land offers to the player who taps it.
 * askerOf() gathers how things stand for him, and the two public functions combine that with the
 * land's record. castleButtons() deals with his own castle and the capital first; other lands
 * start from usual() and pass through helpers that add and erase names, so the order of the calls
 * matters. detailButtons() builds its own set for the window about a town, with no share in that
 * chain. The names are views of string literals, so a set may outlive the call that made it.
 */
#include "game/world/castle_buttons.h"

#include "game/player/boss_unrest.h"
#include "game/player/lord.h"
#include "game/state/season.h"
#include "game/world/areas.h"
#include "game/world/capital.h"
#include "game/world/land_detail.h"
#include "game/world/war_groups.h"

namespace {

using namespace LandType;
using Buttons = std::set<std::string_view>;

// Leaves exactly one of the two buttons, whichever were there before.
void choose(Buttons& all, bool joins) {                    // he joins a war, or begins one
  all.erase(joins ? "btn_asb_create" : "btn_asb_jion");
  all.insert(joins ? "btn_asb_jion" : "btn_asb_create");
}

// Castles, and what stands on the fields, without a season.
Buttons usual(const Land& land) {
  using enum LandKind::Group;
  constexpr int kOldCamp = 103, kOldCastle = 10002;
  const int type = land.type();
  if (type == PLAIN) return {"btn_warpto"};
  if (type == kOldCamp) return {"btn_attack"};
  if (type == CASTLE || type == kOldCastle) return {"btn_detail", "btn_city_war"};
  // Relies on the mines being numbered in one run, from silver to gold.
  if (type >= SILVER_MINE && type <= GOLD_MINE) return {"btn_detail", "btn_clt"};
  if (land.kind().group == Town || isHospital(type)) return {"btn_detail"};
  return {};
}

// Both buttons can stand side by side: a foreign town that is a war target and is attacked by
// another state can be joined or attacked anew. Once his own state attacks, the last line leaves
// only joining.
void addTownWar(Buttons& all, const Land& land, const Asker& asker) {
  const bool isOwn = land.state() == asker.state, isAttacked = land.isAttacked();
  // Has to come before the return below, which ends the matter for his own towns.
  if (isOwn && isAttacked) all.insert("btn_asb_jion");
  if (isOwn || land.isProtectedForEver()) return;
  if (asker.isWarTarget) all.insert("btn_asb_jion");
  if (isAttacked || (!asker.isWarTarget && land.ownLevel() > 0)) all.insert("btn_asb_create");
  if (land.isAttackedBy(asker.state)) choose(all, true);
}

// In an unrest, or in the season against a foreign capital, he gets one button, by whether his
// state fights already. Without either, the capital offers no war.
void addCapitalWar(Buttons& all, const Land& land, const Asker& asker) {
  const bool fights = land.isAttackedBy(asker.state), isOwn = land.owner() == asker.state;
  if (asker.unrest || (asker.imperial && !isOwn)) return choose(all, fights);
  // Reached only if the capital is his own state's, so he can join its defence but not begin a
  // war.
  if (asker.imperial && land.isAttacked()) choose(all, true);
}

void addFieldWar(Buttons& all, const Land& land, const Asker& asker) {   // for a field that a state can hold
  // A land without an owner counts as 0, as does a player without a state; the second test keeps
  // these two from matching.
  const bool isOwn = land.owner().value_or(0) == asker.state && asker.state > 0;
  all.insert(isOwn ? "btn_go_back" : "btn_occupy");
  if (isOwn && land.isAttacked()) all.insert("btn_ground_battle");
}

void addSeason(Buttons& all, const Land& land, const Asker& asker) {
  using enum LandKind::Group;
  const LandKind::Group group = land.kind().group;
  if (group == Mystery) all.insert({"btn_get_res", "btn_ground_battle"});
  // Mystery places have their buttons anywhere; everything below is for the centre only.
  if (!land.spot().isCentral()) return;
  if (land.type() == PLAIN) all.insert("btn_occupy");
  if (group == Open) all.insert("btn_warpto");
  if (group == Resource) all.erase("btn_detail");
  if (group == Open || group == Resource) addFieldWar(all, land, asker);
}

// The call for help needs an office, a castle of the plain type, and that none has been sent yet.
Buttons ownCastle(const Land& land, const Asker& asker) {
  Buttons all{"btn_gocity", "btn_set_citySkin"};
  if (land.isAttacked()) all.insert("btn_city_war");
  const bool hasCalled = land.row["sms_count"].whole() > 0;
  if (asker.office > 0 && !hasCalled && land.type() == CASTLE) all.insert("btn_crsd");
  return all;
}

// Offers something only in the season, before the first war over the capital has been counted, and
// if the record names an owner.
Buttons warOverCapital(const Land& land, const Asker& asker) {
  if (!asker.imperial || !asker.isFirstWar || !land.owner()) return {};
  if (land.owner() == asker.state) return land.isAttacked() ? Buttons{"btn_nw_info"} : Buttons{};
  return {land.isAttackedBy(asker.state) ? "btn_nw_info" : "btn_nw_atk"};
}

// A lordless city can be rebuilt, unless the season holds it: all of the centre, and a NEW_FAMOUS
// city for as long as it is fought for.
Buttons ownCity(const Land& land, const Asker& asker) {
  Buttons all;
  const bool isFoughtFor = asker.isWarTarget || land.isAttacked();
  if (isFoughtFor) all.insert("btn_nw_info");
  const bool isSeasons = asker.imperial && (land.spot().isCentral() || (land.type() == NEW_FAMOUS && isFoughtFor));
  if (!isLord(land.keeper()) && !isSeasons) all.insert("btn_rebuild_city");
  return all;
}

}  // namespace

Asker askerOf(const Land& land) {
  return {.castle = Spot::of(Uinfo::getCastleId()),
          .state = Uinfo::getUState(),
          .office = Uinfo::getPchief(),
          .imperial = BattleSeasonOperate::isImperialCity(),
          .unrest = Uinfo::checkBossUnrestInfo(),
          .banquet = Capital::phase() == Capital::Phase::Banquet,
          .canMove = Areas::isOpenForCastles(Spot::of(land.castleId()).area()),
          .isWarTarget = WarGroups::at(land.castleId()).size() > 0,
          .isFirstWar = Capital::wars() == 0};
}

std::set<std::string_view> castleButtons(const Land& land, const Asker& asker) {
  const int type = land.type();
  const Spot spot = Spot::of(land.castleId());
  if (spot == asker.castle) return ownCastle(land, asker);
  Buttons all = usual(land);
  // Returns early, so neither the banquet nor the season adds anything to the capital itself.
  if (spot == Spot::capital()) {
    addCapitalWar(all, land, asker);
    return all;
  }
  if (type == TOWN || type == FAMOUS || type == NEW_FAMOUS || type == STATE_CAPITAL) addTownWar(all, land, asker);
  if (type == CASTLE && land.state() == asker.state) all.insert("btn_set_ally_def");
  // After usual(), which offers the move on every plain without asking whether the area is open.
  if (!asker.canMove) all.erase("btn_warpto");
  if (asker.banquet && spot.isCentral() && (type == PLAIN || type == OPEN)) all.insert("btn_dig");
  if (asker.imperial) addSeason(all, land, asker);
  return all;
}

std::set<std::string_view> detailButtons(const Land& land, const Asker& asker) {
  if (land.kind().tap == LandKind::Tap::Capital) return warOverCapital(land, asker);
  // A player without a state must not pass for one of the owners of a town that has none.
  if (asker.state > 0 && land.state() == asker.state) return ownCity(land, asker);
  if (land.isAttackedBy(asker.state)) return {"btn_nw_info"};
  Buttons all;
  if (asker.isWarTarget) all.insert("btn_nw_info");
  // A town that is a target but not yet attacked gets only the information. One that is no target
  // can be attacked if it has a level of its own.
  if (land.isAttacked() || (!asker.isWarTarget && land.ownLevel() > 0)) all.insert("btn_nw_atk");
  return all;
}
