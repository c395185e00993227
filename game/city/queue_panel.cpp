// The two building queues at the top left of the city: what is built there, and for how long.
#include <array>
#include <set>

#include "engine/action.h"
#include "game/bars/main_btn_bar.h"
#include "game/city/building_manager.h"
#include "game/city/building_team.h"
#include "game/city/jobs.h"
#include "game/city/plot_parts.h"
#include "game/city/produce_team.h"
#include "game/city/resource_field.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/config/screen.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/player/building.h"
#include "game/player/lord.h"
#include "game/player/records.h"
#include "game/shell/game_ui.h"
#include "game/ui/countdown.h"

namespace {

using BuildingTeam::State;
constexpr Color kResting{254, 254, 132}, kWorking{255, 255, 255};

struct Panel {
  Scope& session;
  Widget ui{};
  std::array<bool, 2> showsName{true, true};               // else the time; each for three seconds
  std::set<int> visited{};                                 // by gotoRandomBuilding_public
};
SessionState<Panel> my;

std::string nameOf(int pos, int building) {
  const std::string name = ConfigData::getBuildingName(building);
  return BuildingManager::isResourceFiled(pos) ? tr("{1}{2}号{3}", {"", pos % 100, name}) : name;
}

void drawWork(const Widget& ui, bool& showedName, const Json& row) {
  constexpr int kTurn = 6;
  const Building site{row};
  const int pos = site.pos(), building = site.type();
  const int64_t left = std::max<int64_t>(0, site.left());
  const bool showsName = left % kTurn < kTurn / 2;
  const std::string text = showsName ? nameOf(pos, building) : timeText(left, TimeText::HourClock);
  const Widget label = ui["lbl_time"], icon = ui["img_1"];
  ui["pb"].percent(percentDone(left, jobAt(pos).value_or(Job()).total));
  label.color(kWorking);
  icon.fade(showedName ? 255 : 0);
  if (showsName) icon.picture(getBuildingSign(building));
  if (std::exchange(showedName, showsName) == showsName) return void(label.text(text));
  icon.node()->run(calmly(fadeTo(0.5, showsName ? 255 : 0)));
  label.node()->run(calmly(sequence(scaleTo(0.25, {1, 0}), call([label, text] { label.text(text); }), scaleTo(0.25, {1, 1}))));
}

void draw(int team) {
  const Widget ui = BuildingTeam::listUI(team);
  const State state = BuildingTeam::listState(team);
  ui["img_2"].picture(state == State::FreeBuild ? "ui_hp/button/btn_0510.png" : fmt::format("ui_hp/button/btn_0{}.png", 94 + team));
  for (const char* const part : {"img_1", "lbl_time"}) ui[part].node()->stopActions();
  ui["lbl_time"].scale(1);
  keepPlaying(ui["asleep"], "sleep", state == State::Free);
  keepPlaying(ui["locked"], "circle_red", state == State::Lock);
  if (state == State::Used || state == State::FreeBuild)
    return drawWork(ui, my->showsName.at(static_cast<size_t>(team - 1)), BuildingTeam::list(team));
  ui["img_1"].fade(0);
  ui["pb"].percent(0);
  ui["lbl_time"].text(tr(state == State::Lock ? "未解锁" : "空闲")).color(kResting);
}

void showPnlLeftTime() {                                   // how long the second queue is still rented
  constexpr double kShown = 1.5;
  const Widget tip = my->ui["infoTip"];
  if (tip.shown()) return;
  ask(my->session, Request("getBuildingTeamInfo").wait(Wait::Box).tell(Tell::Silent).once(), [tip](const Reply& reply) {
    const int64_t end = reply.el(2).el(2)["team_endts"].whole();
    if (!end) return;
    countdown(my->session, tip.show()["lefttime_time"], {.end = end});
    my->session.after(kShown, [tip] { tip.hide(); });
  });
}

bool canBeBuilt(const Json& building) {
  const int pos = Building{building}.pos();
  const bool works = BuildingTeam::workAt(pos) != BuildingState::NONE || !ProduceTeam::jobIn(pos).empty();
  if (works || !BuildingManager::itemAt(pos).shown()) return false;
  return Building{building}.level() == 0 || rows::has(Uinfo::getInfoFromLocal(InfoType::BUILDING_LV_UP), pos);
}
int nextToBuild() {
  for (const Json& building : Uinfo::getInfoFromLocal(InfoType::BUILDING))
    if (const int pos = Building{building}.pos(); !my->visited.contains(pos) && canBeBuilt(building)) return pos;
  for (const ResourceField::Field& field : ResourceField::getAllFieldsInfo2())
    if (field.canUp && !my->visited.contains(field.pos)) return field.pos;
  return 0;
}

void tapped(int team) {
  const State state = BuildingTeam::listState(team);
  if (state == State::Lock) return DialogManager.showDialog("BuildingTeamAdd");
  if (team == 2) showPnlLeftTime();
  if (state == State::Free) return BuildingTeam::gotoRandomBuilding_public();
  const int pos = Building{BuildingTeam::list(team)}.pos();
  if (BuildingTeam::canBuildFree(pos))
    BuildingManager::gotoBuilding(pos);
  else
    BuildingManager::openMenu(pos);
}

void levelUp(const Json& change) {
  constexpr int kWeapons = 50;
  const int64_t before = change["oldLv"].whole(), now = change["lv"].whole();
  if (now >= BuildingTeam::kSecondQueueLevel) BuildingTeam::listUI(2).show();
  if (before < kWeapons && now >= kWeapons) EventCenter::dispatchEvent(EventName::FEATURE_UNLOCK, Json::map({{"type", FeatureType::WEAPON}}));
}

}  // namespace

void BuildingTeam::createPanel() {
  my->ui = GameUI::makeBar("BuildingTeam", ZORDER::INFO_BAR, {"City"});
  for (const int team : {1, 2}) listUI(team)["img_list"].onTap([team] { tapped(team); });
  listUI(2).show(Uinfo::getPlayerLv() >= kSecondQueueLevel);
  my->session.on(EventName::PLAYER_LV_UP, levelUp);
}

void BuildingTeam::drawPanel() {
  if (listState(2) != State::Lock) listUI(2).show();       // a younger lord may have been lent one
  for (const int team : {1, 2}) draw(team);
}

void BuildingTeam::gotoRandomBuilding_public() {
  int pos = nextToBuild();
  if (!pos) {
    my->visited.clear();
    pos = nextToBuild();
  }
  if (!pos) return;
  my->visited.insert(pos);
  BuildingManager::openMenu(pos, true);
}

Widget BuildingTeam::listUI(int team) { return my->ui[fmt::format("pnl_{}", team)]; }
