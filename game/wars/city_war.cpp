#include "game/wars/city_war.h"

#include "game/config/names.h"
#include "game/core/rows.h"
#include "game/core/time_text.h"
#include "game/heroes/attack.h"
#include "game/player/lord.h"
#include "game/state/season.h"
#include "game/state/state_look.h"
#include "game/ui/managers.h"
#include "game/wars/war_group.h"
#include "game/world/areas.h"
#include "game/world/land_look.h"
#include "game/world/world.h"

namespace {

using namespace LandType;

bool isInSeason(const Json& castle, bool imperial) { return imperial && Spot::of(castle).isCentral(); }
bool isArmy(const Land& land) { return land.type() == TURBANS || land.type() == RIDERS || land.type() == TYRANT; }

Land sideOf(const Json& war, const char* side, const Json& castle, bool isSeasons) {
  const auto told = [&](const char* field) { return war[fmt::format("{}_{}", side, field)]; };
  const Spot spot = Spot::of(castle);
  const int type = told("land_type").as<int>();
  Json row = Json::map({{"castle_id", castle},
                        {"pos_x", spot.x},
                        {"pos_y", spot.y},
                        {"land_type", type == NOTHING && isSeasons ? int{OPEN} : type},
                        {"land_lv", std::max<int64_t>(1, told("land_lv").whole())},
                        {"castle_name", told("name")},
                        {"state", told("state")}});
  if (const Json owner = told("state_owner")) row.set("state_owner", owner);
  return {row};
}

// Armies of an unrest come in waves; the tyrant's have ranks.
std::string armyName(const Land& army, const Json& details) {
  const std::vector<std::string> parts = fields(details.text(), ',');
  const int64_t number = parts.size() > 1 ? Json(parts[1]).whole() : 0;
  if (army.type() == TYRANT) return ATKER_NAME_2(static_cast<int>(std::clamp<int64_t>(number, 1, 4)));
  return number > 0 ? tr("第{1}轮{2}", {number, ATKER_NAME(army.type())}) : ATKER_NAME(army.type());
}

std::string nameOf(const Land& land) {                     // fields have none
  const std::string name = land.name();
  return name.empty() && land.owner() ? tr("{1}势力", {stateLook(*land.owner()).name}) : CommonUtil::trasnlateSvcStr(name);
}

struct Parts {                                             // of the layout, for the own side and for the other
  const char *frame, *name, *place, *forces, *number;
};
constexpr Parts kOwn{"frm_cst_1", "area_name", "area_pos", "name_atk", "num_atk"},
    kOther{"frm_cst_2", "area_name_2", "area_pos_2", "name_def", "num_def"};

void drawSide(const Widget& cell, const Parts& parts, const Land& land, const Json& soldiers, bool looksOn) {
  constexpr float kSmall = 0.5f;
  const bool isOwn = &parts == &kOwn;
  drawLand(cell[parts.frame]["place"].scale(kSmall), land);
  cell[parts.name].text(nameOf(land));
  cell[parts.place].show(!isArmy(land)).text(tr("[{1}.{2}]", {land.spot().x, land.spot().y}));
  cell[parts.forces].text(looksOn ? stateLook(land.state()).shortName : isOwn ? tr("本国兵力") : tr("敌国兵力"));
  cell[parts.number].text(countText(soldiers.whole()));
  cell[parts.frame].onTap([spot = land.spot(), stands = !isArmy(land)] {
    if (stands) World::visit(spot, {}, World::Opens::Everything);
  });
}

AttackKind kindOf(const Land& army, const Land& target) {
  if (army.type() == TURBANS || army.type() == RIDERS) return AttackKind::Help;
  if (target.type() != OPEN) return AttackKind::CityWarJoined;
  return target.owner() == Uinfo::getUState() ? AttackKind::LandWarDefended : AttackKind::LandWarJoined;
}

std::string joinText(const CityWar& war, const Land& enemy) {
  if (enemy.type() == TURBANS || enemy.type() == RIDERS) return tr("参加驻防");
  const bool defends = enemy.type() == TYRANT ? war.defender.state() == Uinfo::getUState() : !war.attacks(Uinfo::getUState());
  return defends ? tr("参加防守") : tr("参加进攻");
}

void drawWays(const Widget& cell, const CityWar& war, const Land& enemy, Fn joined) {
  const CityWarWays ways = waysIn(war, Uinfo::getUState(), Uinfo::getCastleId(), BattleSeasonOperate::isImperialCity());
  cell["desc_unable"].show(!ways.join && !ways.call).text(tr(isOfOthers(war, Uinfo::getUState()) ? "这是别国之间的战争" : "闪电战无法支援参战部队"));
  cell["btn_support"].show(ways.call).onTap([war, enemy] {
    Json attacker = war.attacker.row;
    if (isArmy(enemy)) attacker.set("castle_name", enemy.name());
    openDialog("city_war_call_support", attacker, war.defender.row, war.group());
  });
  cell["lbl_join"].text(joinText(war, enemy));
  cell["btn_jion"].show(ways.join).onTap([war, kind = kindOf(enemy, war.defender), joined = std::move(joined)] {
    const int64_t begins = kind == AttackKind::Help ? 0 : war.end();       // who defends against the unrest waits for its next wave
    attack({.kind = kind, .land = war.defender.row, .group = war.group(), .begins = begins, .done = joined});
  });
}

}  // namespace

CityWar readCityWar(const Json& row, bool imperial) {
  const bool isSeasons = isInSeason(row["aim_pos"], imperial);
  return {row, sideOf(row, "atk", row["ori_pos"], isSeasons), sideOf(row, "def", row["aim_pos"], isSeasons)};
}

bool isOfOthers(const CityWar& war, int state) {            // two other states fight
  return war.attacker.state() > 0 && war.defender.state() > 0 && war.attacker.state() != state && war.defender.state() != state;
}

CityWarWays waysIn(const CityWar& war, int state, const Json& castle, bool imperial) {
  if ((war.isBlitz() && war.defender.state() != state) || isOfOthers(war, state)) return {};
  const bool isOwners = war.attacker.owner() && war.defender.owner() && (war.attacker.owner() == state || war.defender.owner() == state);
  if (isInSeason(war.defender.castleId(), imperial) && isOwners) return {.join = true, .call = true};
  const bool isHisCastle = war.defender.castleId().whole() == castle.whole();
  return {.join = !isHisCastle, .call = isHisCastle || war.attacker.castleId().whole() == castle.whole()};
}

void drawCityWar(Scope& scope, const Widget& cell, const CityWar& war, const char* time, Fn joined) {
  const bool attacks = war.attacks(Uinfo::getUState());
  const Land own = attacks ? war.attacker : war.defender;
  Land enemy = attacks ? war.defender : war.attacker;
  if (isArmy(enemy)) enemy.row.set("castle_name", armyName(enemy, war.row["atk_info_ex"]));
  const bool looksOn = isOfOthers(war, Uinfo::getUState());
  drawSide(cell, kOwn, own, war.row[attacks ? "atknum" : "defnum"], looksOn);
  drawSide(cell, kOther, enemy, war.row[attacks ? "defnum" : "atknum"], looksOn);
  cell["img_arw_1"].show(attacks);
  cell["img_arw_2"].show(!attacks);
  cell["pnl_clickTip"].show(isArmy(enemy)).onTap([cell, heroes = war.row["atk_hero"]] {
    openDialog("CityWarDetailTip", cell["pnl_clickTip"], heroes);
  });
  drawWays(cell, war, enemy, std::move(joined));
  drawFightTime(scope, cell["time"], war.end(), time);
}
