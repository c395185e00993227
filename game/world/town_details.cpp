// What the window says about towns, the capital and famous cities: who holds them, what they bring, and the wars over them.
#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/items/remedy.h"
#include "game/platform/profile.h"
#include "game/player/boss_unrest.h"
#include "game/player/lord.h"
#include "game/player/refetch.h"
#include "game/player/towns.h"
#include "game/state/season.h"
#include "game/state/state_look.h"
#include "game/ui/managers.h"
#include "game/world/castle_buttons.h"
#include "game/world/city_care.h"
#include "game/world/land_detail.h"
#include "game/world/world.h"

namespace {

using namespace LandType;

constexpr float kSize = 26;

std::string cityName(const Land& land) {                   // as the configuration has it
  const std::string name = Land{land.row["detail"]}.name();
  return CommonUtil::trasnlateSvcStr(name.empty() ? land.townName() : name);
}

std::string holderLine(const Json& holder, const Json& name) {
  return tr("所属:{1}", {isLord(holder) ? quoted(name) : stateLook(holder.as<int>()).name});
}

void writeInfo(const LandDetail& detail, const Runs& text) {
  detail.ui["pnl_lord"].show(!text.empty());
  write(detail.ui["pnl_lord_info"], text, kLeft);
}

void askCastle(const LandDetail& detail, std::function<void(const Json& castle)> then) {
  ask(detail.shown, Towns::question(detail.land.castleId()).wait(Wait::Box).tell(Tell::Silent), [then = std::move(then)](const Reply& reply) {
    if (reply.el(2).size() > 0) then(reply.el(2));
  });
}

// ---- Its lord, for whom it brings more: he applies for it, keeps it in repair, and may leave it

void offerRebuild(const LandDetail& detail, const Json& castle) {
  detail.offer("btn_rebuild_city", [detail, castle] {
    detail.close();
    openDialog("RebuildCity", castle, cityName(detail.land), Json(), detail.land.row, UI_TYPE::CHECK_CST_INFO, WAY_TYPE::BE_HOST);
  });
}

void offerRepair(const LandDetail& detail, const Json& castle) {
  detail.offer("btn_repair_city", [detail, castle] { repairCity(detail.shown, castle, cityName(detail.land), [detail] { detail.again({}); }); });
}

void offerAbandon(const LandDetail& detail, const Json& castle) {
  detail.offer("btn_abandon_city", [detail, castle] {
    leaveCity(detail.shown, castle, {}, [detail] {
      World::refresh();
      detail.close();
    });
  });
}

Runs defenceLine(const Land& place) {
  const int64_t now = place.guards(), all = place.mostGuards();
  return runs("城防兵力:|{1}|/{2}", {DarkWindowTxtColor::CUSTOM, now < all ? DarkWindowTxtColor::RED : DarkWindowTxtColor::GREEN, kWhite}, {now, all},
              kSize);
}

void showLord(const LandDetail& detail, const Json& castle) {
  const Land place{castle};
  const Land& land = detail.land;
  const bool isSeasons = land.type() == NEW_FAMOUS, isBuilt = isSeasons && BattleSeasonOperate::isImperialCity();
  if (!isBuilt && castle["rebuild"].whole() == 0) return offerRebuild(detail, castle);
  const int64_t now = place.guards(), all = place.mostGuards(), left = std::max<int64_t>(0, castle["term_ts"].whole() - getSvcTime());
  const Runs term = runs("剩余任期:|{1}\n", {DarkWindowTxtColor::CUSTOM, DarkWindowTxtColor::GREEN}, {timeText(left, TimeText::RoughWords)}, kSize);
  const bool isNobodys = isBuilt && land.owner() == 0 && all == 0;
  writeInfo(detail, (isSeasons ? Runs() : term) + (isNobodys ? Runs() : defenceLine(place)));
  if (now < all && (!isBuilt || place.keeper().whole() == Uinfo::getUState())) offerRepair(detail, castle);
  if (isHimself(land.keeper())) offerAbandon(detail, castle);
}

void explainLords(const LandDetail& detail) {
  writeInfo(detail,
            runs("图纸产出后主公可花费威望收取\n成功申请城主后每天21点可邮件获得两份图纸奖励，任期10天", {DarkWindowTxtColor::CUSTOM}, {}, 22));
}

void offerHelp(const LandDetail& detail) {                 // the lords of its state defend it together
  detail.offer("btn_set_ally_def", [detail] {
    detail.close();
    openDialog("ShowCityAllyDef", detail.land.row);
  });
}

void tellWeakness(const LandDetail& detail) {
  constexpr int64_t kPercent = 3;                          // of the soldiers, each time
  if (const int64_t steps = detail.land.weakened(); steps > 0) detail.hint(tr("守城武将此时处于懈怠状态，兵力降低{1}%", {steps * kPercent}));
}

}  // namespace

void showTown(const LandDetail& detail) {
  const Land& land = detail.land;
  detail.write(tr("{1} Lv.{2}", {quoted(land.townName()), land.level()}), holderLine(land.keeper(), land.name()));
  tellWeakness(detail);
  detail.offerMail();
  askCastle(detail, [detail](const Json& castle) {
    detail.drop(castle["drop"]);
    detail.protection(Land{castle}.openFrom());
    if (detail.isOwn())
      showLord(detail, castle);
    else
      explainLords(detail);
  });
}

void showCapital(const LandDetail& detail) {
  const Land& land = detail.land;
  detail.write(tr("洛阳"), holderLine(land.keeper(), land.name()));
  tellWeakness(detail);
  detail.offer("btn_cpt_store", [] {
    constexpr int kAfterTheUnrest = 2;                     // a page
    if (Uinfo::checkBossUnrestInfo({.openShop = true}))
      openDialog("CptWarStore", kAfterTheUnrest);
    else
      openDialog("CptWarStore");
  });
  detail.offerWar();
  askCastle(detail, [detail](const Json& castle) {
    detail.drop(castle["drop"]);
    detail.protection(Land{castle}.openFrom());
    explainLords(detail);
  });
}

void showFamousCity(const LandDetail& detail) {
  const Land& land = detail.land;
  const bool isRuin = land.ownLevel() == 0;
  detail.write(isRuin ? tr("名城遗迹") : tr("{1} Lv.{2}", {quoted(land.townName()), land.level()}), tr("所属:{1}", {stateLook(land.state()).name}));
  if (detail.isOwn()) detail.offerNewName();
  if (detail.isOwn() && !isRuin) offerHelp(detail);
  detail.offerWar();
  const bool needsLord = detailButtons(land, askerOf(land)).contains("btn_rebuild_city");
  if (needsLord) offerRebuild(detail, {});
  askCastle(detail, [detail, needsLord, isRuin](const Json& castle) {
    const Land place{castle};
    detail.drop(castle["drop"]);
    detail.ui["lbl_owner"].text(holderLine(place.keeper(), Profile{castle}.name()));
    if (needsLord) offerRebuild(detail, castle);
    if (detail.land.type() == NEW_FAMOUS || (isLord(place.keeper()) && detail.isOwn()))
      showLord(detail, castle);
    else if (!detail.isInSeason()) {
      const Runs people = runs("人口:|{1}", {DarkWindowTxtColor::CUSTOM, DarkWindowTxtColor::GREEN}, {castle["people"].whole()}, kSize);
      const bool isAim = !detail.isOwn() && !isRuin;       // he knows how strong it is before he declares war
      writeInfo(detail, isAim ? people + runs("\n") + defenceLine(place) : people);
    }
    if (detail.isInSeason()) detail.protection(place.openFrom());
  });
}
