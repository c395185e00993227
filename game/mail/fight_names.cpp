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

std::string campName(const Json& fight, const std::string& side, int type) {
  const int level = fight["land_lv_" + side].as<int>();
  const bool attacks = side == "atk";
  Json wild = ConfigData::find("wild", type);
  if (!wild) wild = ConfigData::row("wild", type = LandType::BANDITS);
  if (level == 0) return wild["name"].text();
  if (type == LandType::TYRANT) return ATKER_NAME_2(level);
  if (type == LandType::TURBANS || type == LandType::RIDERS)
    return attacks ? tr("第{1}轮 {2}", {level, wild["name"]}) : tr("{1}{2}", {MONSTER_LV_NAME(level), wild["name"]});
  if (type == LandType::COUNSELLOR) return MONSTER_COUNSELLOR_LV_NAME(level);
  if (!attacks && (type == LandType::SOUTHERNERS || type == LandType::SOUTHERN_ELITE)) return trDb(fight["uname_def"]).text();
  return tr("Lv.{1} {2}", {level, wild["name"]});
}

}  // namespace

Viewer viewerOf(const Json& fight) {
  if (fight["uid_atk"].whole() == ownUid()) return Viewer::Attacker;
  if (fight["uid_def"].whole() == ownUid()) return Viewer::Defender;
  const int state = Uinfo::getUState();
  if (fight["atk_state"].whole() == state) return Viewer::Attacker;
  return fight["def_state"].whole() == state ? Viewer::Defender : Viewer::Other;
}

std::string partyName(const Json& fight, const char* side) {
  const std::string its = side, name = fight["uname_" + its].text();
  if (fight["btype"].whole() == FightKind::RANGE) return name;
  if (const int type = fight["land_type_" + its].as<int>(); type > 200 && type < 300) return campName(fight, its, type);
  const Json town = ConfigData::getNpcCastle(Spot::of(fight["castle_id_" + its]), currentSeason().imperial);
  return town["is_exist"].flag() ? town["area_name"].text() + town["castle_name"].text() : name;
}
