#include "game/bars/info_bar.h"

#include "game/bars/main_btn_bar.h"
#include "game/config/lookups.h"
#include "game/config/screen.h"
#include "game/core/amount.h"
#include "game/core/game_state.h"
#include "game/core/session.h"
#include "game/core/time_text.h"
#include "game/items/remedy.h"
#include "game/platform/user.h"
#include "game/player/building.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/portraits.h"
#include "game/player/resources.h"
#include "game/player/soldier_operate.h"
#include "game/player/stamina.h"
#include "game/player/vip.h"
#include "game/shell/game_ui.h"
#include "game/state/state_look.h"
#include "game/ui/effects.h"
#include "game/ui/question.h"

namespace {

using namespace EventName;

struct State {
  Scope& session;
  Widget ui{};
  Profile player{};                                        // as he was drawn last
};
SessionState<State> my;

constexpr int kTroops[] = {SoldierType::FOOT, SoldierType::RIDER, SoldierType::ARCHER};

void drawTili() {
  const int64_t tili = PlayerInfo::getTili();
  my->ui["pb_tili"].percent(static_cast<double>(tili));
  addTipToProgressBar(my->ui["pb_tili"], "ui/images/img_589.png");
  my->ui["tili_num"].text(fmt::format("{}/100", tili));
}

void drawPlayer() {
  const Widget& ui = my->ui;
  const Profile& player = my->player;
  const int level = player.level();
  const int64_t exp = player.experience(), needed = ConfigData::getExpOfPlayerLvUp(level + 1);
  const double percent = percentOf(exp, needed, 100);
  ui["lbl_lv"].text(fmt::format("Lv.{}", level));
  ui["lbl_office"].text(ConfigData::getOfficeName(player.office()));
  ui["pb_exp"].show(!player.risesByFriends()).percent(percent);
  ui["lbl_exp"].text(fmt::format("{:.0f}%", std::floor(percent)));
  loadPlayerHead(ui["face"], kOwnHead, HeadForm::Bar);
  ui["img_group"].picture(stateLook(Uinfo::getUState()).half);
  drawTili();
  ui["lbl_gold"].text(std::to_string(getItemNum(GOLD)));
  ui["lbl_vip"].text(fmt::format("v{}", Uinfo::getUserVip()));
}

void drawResources() {
  constexpr int kIronFrom = 10;                            // level of the palace
  for (const int type : {ResType::COIN, ResType::WOOD, ResType::FOOD, ResType::METAL})
    my->ui[fmt::format("lbl_num_{}", type)].text(numberFormat(PropertyInfo::getResInfoByType(type)));
  my->ui["res_touch_4"].show(Uinfo::getBuildingLvByType(BuildingType::PALACE) >= kIronFrom);
}

void drawSoldiers() {
  int slot = 0;
  for (const int troop : kTroops) {
    const int64_t count = SoldierOperate::getSoldierNum(troop);
    my->ui[fmt::format("mlt_img_{}", ++slot)].show(count >= 0);
    my->ui[fmt::format("mlt_num_{}", slot)].text(numberFormat(count));
  }
}

void tellGrowth(const Profile& before, const Profile& now) {
  const auto total = [](const Profile& player) { return player.experience() + ConfigData::getFullExpOfPlayerLvUp(player.level()); };
  if (const int64_t gained = plus(total(now), -total(before)); gained > 0) tell(Tell::Toast, runs("主公经验+{1}！", {}, {gained}));
  if (now.level() > before.level()) tell(Tell::Toast, runs("恭喜主公升到{1}级！", {}, {now.level()}));
}

void updated(const Json& change) {
  const Profile now{change["info"]}, before = std::exchange(my->player, now);
  drawPlayer();
  if (change["showExpAndLvChange"].flag()) tellGrowth(before, now);
  if (now.level() > before.level()) EventCenter::dispatchEvent(PLAYER_LV_UP, Json::map({{"oldLv", before.level()}, {"lv", now.level()}}));
}

void listen() {
  Scope& session = my->session;
  session.on(PLAYER_INFO_UPDATED, updated);
  session.on({RESOURCE_INFO_UPDATED, BUILDING_INFO_UPDATED}, [](const Json&) { drawResources(); });
  session.on(UPDATE_SOLDIER_NUM, [](const Json&) { drawSoldiers(); });
  session.on(UPDATE_TILI, [](const Json&) {
    if (getGameState() == GameState::IN_GAME) drawTili();
  });
  session.on(FEATURE_UNLOCK, [](const Json& feature) {
    if (feature["type"].whole() == FeatureType::ZONE) PlayerInfoBar::showTili(true);
  });
}

void bindTaps() {
  const Widget& ui = my->ui;
  ui["pnl_headClick"].onTap([] { openDialog("PlayerDetail"); });
  ui["tili_touch"].onTap([] { PlayerInfo::buyTili(my->session); });
  ui["img_vip"].onTap([] { openCharge(); });
  for (const int type : {ResType::COIN, ResType::WOOD, ResType::FOOD, ResType::METAL})
    ui[fmt::format("res_touch_{}", type)].onTap(
        [type] { openGetResource(type, {.screen = UI_TYPE::PLAYERINFOBAR, .way = WAY_TYPE::NORMAL_PLAYERINFOBAR_RES}); });
}

void create() {
  my->ui = GameUI::makeBar("InfoBar", ZORDER::INFO_BAR, {"City"});
  my->player = User::profile();
  drawPlayer();
  drawResources();
  drawSoldiers();
  bindTaps();
  listen();
}
const Loads entry{Loads::INFO_BAR, create};

}  // namespace

Widget PlayerInfoBar::part(std::string_view name) { return my->ui[name]; }

void PlayerInfoBar::showVip(bool visible) {
  if (my->ui) my->ui["img_crest"].picture(fmt::format("vip/crest-{}.png", Uinfo::getUserVip())).show(visible);
}

void PlayerInfoBar::showTili(bool visible) {
  if (my->ui) my->ui["pb_tili"].show(visible);
}
