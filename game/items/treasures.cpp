/*
 * Makes gear out of catalogue rows, tells what quality and season mean for it, and books what a
 * break-up brings. The row that seasonAbility() finds is what wakesNow() and abilityText() take,
 * and both ask for the current season anew at each call.
 */
#include "game/items/treasures.h"

#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/items/gain.h"
#include "game/player/kept.h"
#include "game/state/season.h"

namespace {

// The reply brings the whole rest of the bag, which replaces the old list. Without that element
// the list becomes empty and usedCell 0.
void keepRest(const Reply& reply) {
  const Json rest = reply.el(3) ? reply.el(3) : Json::array();
  changing(InfoType::SEASONTREASURE) = rest;
  changing(InfoType::CAP_SEASONTREASURE).set("usedCell", rest.size());
  const Items gains = getRewardTable(reply.el(2));
  if (gains.empty())
    tell(Tell::Toast, runs("分解成功"));
  else
    addItems(gains);
}

}  // namespace

Gear treasureOf(const Json& kind) { return {kind ? Json::map({{"utid", 0}, {Gear::kMake, kind["tid"]}, {Gear::kQuality, kind["qua"]}}) : kind}; }

bool isOfOneSeason(int64_t quality) { return quality >= 5; }

bool canHideSkills(int64_t quality) { return quality >= 4; }

Json seasonAbility(const Json& kind) {
  constexpr int kPlace = 3;
  const Json first = ConfigData::find("season_talisman_ability_original", kind["tid"].whole(), kPlace);
  return ConfigData::find("season_talisman_ability", first["ability_id"].whole());
}

bool wakesNow(const Json& ability) {
  // A required season of 0 never counts as awake.
  const int64_t season = ability["season_require"].whole();
  return season > 0 && season == currentSeason().awake();
}
std::string abilityText(const Json& ability) { return ConfigData::getSeasonAddDesc(ability, currentSeason().awake()); }

Request breakUp(const std::string& treasures) { return Request("doSeasonTalismanDisassemble", treasures).store(keepRest); }
