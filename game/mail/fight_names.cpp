/*
 * Finds out what to call each side of a fight and which side the player belongs to. partyName goes
 * from the special to the general: a fight of kind RANGE has its player, land types 201 to 299 go
 * to campName, then a town is looked up by its castle, and the player's name is what remains.
 */
#include "game/mail/fight_names.h"

#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/names.h"
#include "game/core/texts.h"
#include "game/mail/mail.h"
#include "game/player/lord.h"
#include "game/state/season.h"
#include "game/world/land.h"

namespace {

std::string campName(const Fight::Side& side) {
  const int level = side.landLevel();
  int type = side.land();
  Json wild = ConfigData::find("wild", type);
  // An unknown type becomes BANDITS, in the variable as well, so the comparisons below fit the row
  // that is used.
  if (!wild) wild = ConfigData::row("wild", type = LandType::BANDITS);
  // Level 0 means a name without any level, and comes before all special wordings.
  if (level == 0) return wild["name"].text();
  if (type == LandType::TYRANT) return ATKER_NAME_2(level);
  if (type == LandType::TURBANS || type == LandType::RIDERS)
    return side.attacks ? tr("第{1}轮 {2}", {level, wild["name"]}) : tr("{1}{2}", {MONSTER_LV_NAME(level), wild["name"]});
  if (type == LandType::COUNSELLOR) return MONSTER_COUNSELLOR_LV_NAME(level);
  if (!side.attacks && (type == LandType::SOUTHERNERS || type == LandType::SOUTHERN_ELITE)) return trDb(side.player()).text();
  return tr("Lv.{1} {2}", {level, wild["name"]});
}

}  // namespace

Viewer viewerOf(const Fight& fight) {
  if (fight.attacker().uid() == ownUid()) return Viewer::Attacker;
  if (fight.defender().uid() == ownUid()) return Viewer::Defender;
  // The uid goes first: a player who defends against his own state is still the defender. If
  // neither side is his and both are of his state, he counts with the attackers.
  const int state = Uinfo::getUState();
  if (fight.attacker().state() == state) return Viewer::Attacker;
  return fight.defender().state() == state ? Viewer::Defender : Viewer::Other;
}

std::string partyName(const Fight::Side& side) {
  if (Fight{side.row}.kind() == FightKind::RANGE) return side.player();
  if (side.land() > 200 && side.land() < 300) return campName(side);
  const Json town = ConfigData::getNpcCastle(Spot::of(side.castleId()), currentSeason().imperial);
  return town["is_exist"].flag() ? tr("{1}{2}〔area, town〕", {town["area_name"], Land{town}.name()}) : side.player();
}
