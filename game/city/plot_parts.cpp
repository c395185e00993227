#include "game/city/plot_parts.h"

#include <algorithm>

#include "engine/animation.h"
#include "engine/ui/layout.h"
#include "game/city/building_manager.h"
#include "game/city/building_team.h"
#include "game/config/ids.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/player/gate.h"
#include "game/player/records.h"
#include "game/player/task.h"
#include "game/player/year.h"
#include "game/ui/effects.h"

double percentDone(int64_t left, int64_t need) { return std::clamp(percentOf(need - left, need, 100), 0.0, 100.0); }

JobPanel::JobPanel(Widget itsUi, int itsPos, TimeText itsStyle) : ui(std::move(itsUi)), pos(itsPos), style(itsStyle) {
  constexpr int kConstruction = 1;                         // of the speed-ups won from monsters
  ui["btn_free"].onTap([pos = pos] {
    BuildingTeam::quickBuild(pos);
    BuildingManager::closeMenu();
  });
  ui["btn_free_build"].onTap([pos = pos] { BuildingTeam::quickBuildByMonster(kConstruction, pos); });
}

void JobPanel::begin(std::string_view icon) {
  for (const char* const button : {"btn_free", "btn_free_build", "btn_free_recruit", "btn_free_tech", "btn_free_lbr", "btn_free_bsm"})
    offer(button, false);
  mark(icon);
  ui.show();
}
void JobPanel::begin(BuildingState work) { begin(work == BuildingState::UNDER_DELETE ? "ui/city_raw/btn_0311.png" : "ui/city_raw/btn_0323.png"); }

void JobPanel::showTime(int64_t left, int64_t need) {
  left = std::max<int64_t>(left, 0);
  ui["lbl_time"].text(timeText(left, style));
  ui["pb"].percent(percentDone(left, need));
}
void JobPanel::jumpTo(int64_t left, int64_t need) {
  ui["lbl_time"].text(timeText(left, style));
  progressToPercent(session(), ui["pb"], percentDone(left, need), 0.3);
}

void JobPanel::tick(BuildingState work, int type, int level, int64_t left) {
  showTime(left, BuildingTeam::getNeedTime(work, type, level));
  offer("btn_free", BuildingTeam::canBuildFree(pos));
  offer("btn_free_build", BuildingTeam::getDropAccFree(pos));
}

void JobPanel::offer(std::string_view button, bool on) {
  if (ui[button].shown() == on) return;
  ui[button].show(on);
  pulse(ui[button], on);
  if (button == "btn_free") highlight(ui[button], ButtonEffect::CIRCLE_YELLOW, on);
}

void JobPanel::onTap(std::string_view button, Fn act) const {
  if (!button.empty()) ui[button].onTap(std::move(act));
}

void JobPanel::raise(Point roof, bool beside) const {
  constexpr Point kMiddle{0, 24}, kBeside{54, 38};         // from the ridge; to the left names of others are nearer
  ui["offers"].place(roof - ui.place() + (beside ? kBeside : kMiddle));
}

Widget putOnMap(const Widget& layer, std::string_view layout, int64_t pos, Point where, int depth) {
  const NodePtr node = layouts::make(layout);
  node->setName(fmt::format("{}_{}", layer.node()->name(), pos));
  node->setPosition(where);
  node->setOrder(depth);
  layer.add(node);
  return Widget(node);
}

void hover(const Widget& sign, bool on) {
  sign.show(on);
  sign.node()->pauseActions(!on);
}

void keepPlaying(const Widget& place, std::string_view animation, bool on) {
  const std::string name = fmt::format("plays {}", animation);
  if (on && place.node()->child(name)) return;
  place.clear();
  if (!on) return;
  const AnimationPtr made = Animation::of(animation);
  made->setName(name);
  made->setSlot({Side::Middle, Side::Middle});
  made->play();
  place.add(made);
}

void drawLevel(const Widget& plate, int level, bool large) {
  const auto digit = [&](int value) { return fmt::format("ui/city_raw2/bnub_{:02}.png", value % 10 + (large ? 10 : 0)); };
  plate["Image_lv_1"].picture(digit(level));
  plate["Image_lv_2"].picture(digit(level / 10)).show(level >= 10);
}

Color lightOfSeason(int building) {
  constexpr struct {
    Color land, crops;
  } kLights[] = {
      {kWhite, kWhite}, {{246, 255, 240}, {176, 255, 150}}, {kWhite, {226, 255, 190}}, {{255, 244, 222}, kWhite}, {{228, 238, 252}, {212, 220, 250}}};
  const auto& [land, crops] = kLights[std::clamp(Year::season(), 0, 4)];
  return building == BuildingType::FIELD_FOOD ? crops : land;
}

bool isWanted(int building) {
  constexpr int kBuild = 1;
  return std::ranges::any_of(Uinfo::getInfoFromLocal(InfoType::TASK), [=](const Json& row) {
    const Task task{row};
    const std::vector<int64_t> need = task.need();
    return task.type() == kBuild && !task.finished() && need.size() == 2 && need[0] == building && need[1] > 1;
  });
}

bool canChangeKinds() {
  constexpr int kTech = 880;
  return allowed({.tech = kTech}, Tell::Silent);
}
