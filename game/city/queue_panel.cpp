#include "game/city/queue_panel.h"

#include <array>
#include <set>

#include "engine/animation.h"
#include "engine/director.h"
#include "engine/named_screen.h"
#include "game/city/BuildingManager.h"
#include "game/city/BuildingTeam.h"
#include "game/city/ProduceTeam.h"
#include "game/city/ResourceField.h"
#include "game/config/lookups.h"
#include "game/config/screen.h"
#include "game/core/not_built.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/player/Uinfo.h"
#include "game/ui/GameUI.h"
#include "game/ui/actions.h"
#include "game/ui/countdown.h"

namespace {

using BuildingTeam::State;
constexpr Color kResting{254, 254, 132}, kWorking{255, 255, 255};

struct Row {
  Widget ui{};
  AnimationPtr sleep{}, lock{};
  bool showsName = true;                                   // else the time; each for three seconds
};
struct Panel {
  Scope& session;
  Widget ui{};
  std::array<Row, 2> rows{};
  bool tip = false;
  std::set<int> visited{};                                 // by gotoRandomBuilding_public
};
SessionState<Panel> my;

AnimationPtr addEffect(const Widget& row, const char* name, float scale) {       // over its seal
  const Rect seal = row["img_1"].node()->box();
  const AnimationPtr effect = Animation::of(name);
  effect->setSlot({.apart = true});
  effect->setAnchor({0.5f, 0.5f});
  effect->setScale(scale);
  effect->setPosition({seal.x + seal.width / 2, seal.y + seal.height / 2});
  row.add(effect);
  return effect;
}
void run(const AnimationPtr& effect, bool on) {
  if (on == effect->visible() && on == effect->playing()) return;
  effect->setVisible(on);
  on ? effect->play() : effect->stop();
}

std::string nameOf(int pos, int building) {
  const std::string name = ConfigData::getBuildingName(building);
  return BuildingManager::isResourceFiled(pos) ? tr("{1}{2}号{3}", {"", pos % 100, name}) : name;
}

void drawWork(Row& row, const Json& job) {
  constexpr int kTurn = 6;
  const int building = job["building_type"].as<int>();
  const int64_t left = std::max<int64_t>(0, job["finish_left_ts"].whole());
  const int64_t total = ConfigData::getBuildingTime(building, job["building_level"].as<int>());
  const bool showsName = left % kTurn < kTurn / 2;
  const std::string text = showsName ? nameOf(job["building_pos"].as<int>(), building) : timeText(left, TimeText::HourClock);
  const Widget label = row.ui["lbl_time"], icon = row.ui["img_1"];
  row.ui["pb"].percent(total > 0 ? 100 - 100.0 * static_cast<double>(left) / static_cast<double>(total) : 100);
  label.color(kWorking);
  if (showsName) icon.picture(fmt::format("ui/city/icon_{:02}.png", building));
  if (std::exchange(row.showsName, showsName) == showsName) return void(label.text(text));
  icon.node()->run(fadeTo(0.5, showsName ? 255 : 0));
  label.node()->run(sequence(scaleTo(0.25, {1, 0}), call([label, text] { label.text(text); }), scaleTo(0.25, {1, 1})));
}

void draw(int team) {
  Row& row = my->rows.at(static_cast<size_t>(team - 1));
  const State state = BuildingTeam::listState(team);
  row.ui["img_2"].picture(state == State::FreeBuild ? "ui_hp/button/btn_0510.png" : fmt::format("ui_hp/button/btn_0{}.png", 94 + team));
  for (const char* const part : {"img_1", "lbl_time"}) row.ui[part].node()->stopActions();
  row.ui["lbl_time"].scale(1);
  run(row.sleep, state == State::Free);
  run(row.lock, state == State::Lock);
  if (state == State::Used || state == State::FreeBuild) {
    row.ui["img_1"].fade(row.showsName ? 255 : 0);
    return drawWork(row, BuildingTeam::list(team));
  }
  row.ui["img_1"].fade(0);
  row.ui["pb"].percent(0);
  row.ui["lbl_time"].text(tr(state == State::Lock ? "未解锁" : "空闲")).color(kResting);
}

// How long the second queue is still rented.
void showPnlLeftTime() {
  constexpr double kShown = 1.5;
  if (my->tip) return;
  ask(my->session, Request("getBuildingTeamInfo").wait(Wait::Box).tell(Tell::Silent).once(), [](const Reply& reply) {
    const int64_t end = reply.el(2).el(2)["team_endts"].whole();
    if (!end) return;
    my->tip = true;
    countdown(my->session, my->ui["infoTip"].show()["lefttime_time"], {.end = end});
    my->session.after(kShown, [] {
      my->tip = false;
      my->ui["infoTip"].hide();
    });
  });
}

bool canBeBuilt(const Json& building) {
  const int pos = building["building_pos"].as<int>();
  for (const Json& made : ProduceTeam::listData())
    if (made["buildingPos"].whole() == pos && made["get"].whole() != 1) return false;
  return !BuildingTeam::isUnderBuilt(pos) && (building["building_level"].whole() == 0 || rows::has(Uinfo::kept(InfoType::BUILDING_LV_UP), pos));
}
int nextToBuild() {
  for (const Json& building : Uinfo::kept(InfoType::BUILDING))
    if (const int pos = building["building_pos"].as<int>(); !my->visited.contains(pos) && canBeBuilt(building)) return pos;
  for (const ResourceField::Field& field : ResourceField::getAllFieldsInfo2())
    if (field.canUp && !my->visited.contains(field.pos)) return field.pos;
  return 0;
}

void tapped(int team) {
  const State state = BuildingTeam::listState(team);
  if (state == State::Lock) return DialogManager.showDialog("BuildingTeamAdd");
  if (team == 2) showPnlLeftTime();
  if (state == State::Free) return BuildingTeam::gotoRandomBuilding_public();
  const int pos = BuildingTeam::list(team)["building_pos"].as<int>();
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
  for (int team = 1; team <= 2; ++team) {
    Row& row = my->rows.at(static_cast<size_t>(team - 1));
    row.ui = my->ui[fmt::format("pnl_{}", team)];
    row.sleep = addEffect(row.ui, "sleep", 0.8f);
    row.lock = addEffect(row.ui, "circle_red", 0.5f);
    row.ui["img_list"].onTap([team] { tapped(team); });
  }
  listUI(2).show(Uinfo::getPlayerLv() >= kSecondQueueLevel);
  my->session.on(EventName::PLAYER_LV_UP, levelUp);
}

void BuildingTeam::drawPanel() {
  if (!my->ui) return;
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

Widget BuildingTeam::listUI(int team) { return my->rows.at(static_cast<size_t>(team - 1)).ui; }

namespace {

void showAlone(const char* rows) {
  const NodePtr scene = make();
  scene->setSize(WIN_SIZE());
  director().run(scene);
  GameUI::switchUI("City");
  Uinfo::kept(InfoType::PLAYER) = Json::map({{"ulevel", 30}});
  BuildingTeam::create();
  BuildingTeam::take(Json::parse(rows));
}
const NamedScreen working{
    "BuildingTeam",
    [] {
      showAlone(R"([{"team_id": 1, "isused": 1, "building_pos": 14, "building_type": 14, "building_level": 25, "finish_left_ts": 5405},
                {"team_id": 2, "isused": 1, "do_free": 1, "building_pos": 103, "building_type": 1, "building_level": 12, "finish_left_ts": 122}])");
    }},
    resting{"BuildingTeam_resting", [] { showAlone(R"([{"team_id": 1}])"); }};

}  // namespace
