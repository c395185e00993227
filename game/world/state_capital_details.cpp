// What the window says about the capitals of states: their people and guards, and how their state develops them.
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/heroes/hero_face.h"
#include "game/items/spend.h"
#include "game/player/hero.h"
#include "game/player/refetch.h"
#include "game/state/season.h"
#include "game/state/state_look.h"
#include "game/ui/countdown.h"
#include "game/ui/managers.h"
#include "game/world/land.h"
#include "game/world/land_detail.h"
#include "game/world/land_look.h"

namespace {

constexpr int kDevelop = 1, kHurry = 2;                    // what the server is asked to do

void drawGuard(const Widget& cell, const Json& guard) {
  const int id = Hero{guard}.id();
  const HeroFace face = faceOfMonster(id);
  drawHero(cell["head"], face);
  cell["name"].text(tr("Lv{1} {2}", {guard["lv"], face.name}));
  cell["away"].show(guard["fight_ts"].whole() > getSvcTime());
}

void drawGuards(const LandDetail& detail, const Json& guards) {
  std::vector<Json> known;
  for (const Json& guard : guards)
    if (ConfigData::find("monst", Hero{guard}.id())) known.push_back(guard);
  detail.ui["pnl_guards"].show(!known.empty());
  detail.ui["lbl_guards_tip"].text(tr("敌方名城等级越高，出动的禁卫越强 "));
  fillGrid(detail.ui["list_guards"], "cpt_hero_unit", known, drawGuard, {.columns = 3});
}

void show(const LandDetail&, const Json& city);

Request develop(const LandDetail& detail, int how) {
  Request request("doCenterCaptialBuild", detail.land.castleId(), how);
  return request.store([](const Reply&) { refetch(session(), {InfoType::RESOURCE, InfoType::ITEM, InfoType::PLAYER}); });
}

void offerDevelopment(const LandDetail& detail, const Json& city) {
  const auto done = [detail](const Reply& reply) { show(detail, reply.el(2)); };
  detail.ui["btn_fundcity"].text(tr("开发"));
  detail.offer("btn_fundcity", [detail, city, done] {
    const Runs text = runs("开发国都将提升国家人口，消耗{1}", {}, {getRewardStr(city["need_item"])});
    spend(detail.shown, {.cost = getRewardTable(city["need_item"]), .question = {.text = text, .yes = "确认"}}, develop(detail, kDevelop), done);
  });
  const int64_t end = city["ts"].whole();
  const Widget hurry = detail.ui["btn_fundcity_2"];
  hurry.show(end > getSvcTime());
  if (!hurry.shown()) return;
  detail.offer("btn_fundcity_2", [detail, end, done] {
    const int64_t price = (std::max<int64_t>(0, end - getSvcTime()) + 11) / 12;              // five a minute
    if (price == 0) return;
    const Runs text =
        runs("是否花费|{1}元宝|清空开发CD", {LightWindowTxtColor::CUSTOM, LightWindowTxtColor::RED, LightWindowTxtColor::CUSTOM}, {price}, 28);
    spend(detail.shown, {.cost = gold(price), .question = {.text = text, .yes = "确认"}}, [detail, end, done] {
      if (end > getSvcTime()) ask(detail.shown, develop(detail, kHurry).pays(), done);     // else others may have begun anew, and that costs more
    });
  });
  countdown(detail.shown, hurry, {.end = end, .style = TimeText::ShortClock, .pattern = runs("开发{1}")}, [hurry] { hurry.hide(); });
}

void show(const LandDetail& detail, const Json& city) {
  const Land place{city};
  const std::string own = CommonUtil::trasnlateSvcStr(place.name());
  const Json town = ConfigData::getNpcCastle(detail.land.spot(), currentSeason().imperial);
  const int64_t people = city["people"].whole(), needed = city["need_people"].whole();
  detail.ui["lbl_name"].text(tr("Lv.{1} {2}", {place.ownLevel(), quoted(own.empty() ? Land{town}.name() : own)}));
  detail.ui["img_state"].picture(stateLook(city["state"].as<int>()).flag);
  detail.ui["pnl_people"].show();
  detail.ui["lbl_people"].text(tr("{1}/{2}", {people, needed}));
  detail.ui["pb_people"].percent(percentOf(people, needed, 100));
  if (!detail.isOwn()) return;
  offerDevelopment(detail, city);
  detail.offer("btn_chg_npcname", [detail, place] {
    openDialog("chg_city_hero_name", place.castleId(), Hero{place.row}.name(), place.row["h_photo"], [detail] { detail.again({}); });
  });
}

}  // namespace

void showStateCapital(const LandDetail& detail) {
  const int level = detail.land.level();
  detail.write(titleOf(detail.land), level > 1 ? tr("都城禁卫：Lv.1-Lv.{1} 禁卫", {level}) : tr("都城禁卫：Lv.1 禁卫"));
  detail.hint(detail.isOwn() ? tr("国都每隔4小时会出动禁卫收复失地") : tr("国都受禁卫保护，无法攻打"));
  if (detail.isOwn()) detail.offerNewName();
  ask(detail.shown, Request("getCenterCapitalInfoByPos", detail.land.castleId()).wait(Wait::Quiet), [detail](const Reply& reply) {
    drawGuards(detail, reply.el(3));
    show(detail, reply.el(2));
  });
}

void showNeutralCapital(const LandDetail& detail) {        // of no state yet: it can be won
  constexpr int kGuard = 50001;
  const std::string name = quoted(detail.land.name());
  const Json guard = ConfigData::find("monst", kGuard);
  detail.write(titleOf(detail.land), guard ? tr("守将:Lv.{2} {1}守将", {name, Hero{guard}.level()}) : tr("守将: {1}守将", {name}));
  detail.hint(tr("群雄都城会互相增援，国战胜利后占领"));
  detail.offerWar();
}
