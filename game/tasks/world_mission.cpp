/*
 * Finds the current goal of the world in the player's local records and shows it as a medal beside
 * the map. An update redraws the medal or, when the step has changed, tries to open a banner; the
 * medal keeps its old look until that banner is done and calls draw(). The step drawn last is what
 * each update is compared with.
 */
#include "game/tasks/world_mission.h"

#include "game/core/texts.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/shell/game_ui.h"
#include "game/ui/effects.h"
#include "game/ui/managers.h"
#include "game/world/world.h"

namespace {

constexpr const char* kBanner = "world_mission_new";

bool isSecret(const Task& mission) { return mission.type() == 100070 || mission.type() == 100080; }

std::string progressText(const Task& mission) {
  constexpr int kTowns = 35;
  if (mission.finished()) return tr("当前进度 (已完成)");
  const int64_t need = mission.needed();
  if (need < 1) return mission.guide()["type"].whole() == kTowns ? tr("世界目标") : mission.text();
  // Capped at the need, so 40 of 30 reads 30/30.
  return tr("当前进度 ({1}/{2})", {std::min(mission.reached(), need), need});
}

// Beside the map: how near it is. A new one is announced as soon as the player looks at the map.
class Medal {
 public:
  Medal(Widget medal, Scope& life) : ui(std::move(medal)) {
    ui["btn_worldmission"].onTap([] { openDialog("world_mission_detail", worldMission().row); });
    life.on(EventName::WORLD_MISSION_UPD, [this](const Json&) { update(); });
    life.on({EventName::GAMEUI_SWITCH, EventName::DIALOG_CLOSE}, [this](const Json&) { announce(); });
    draw();
  }

 private:
  void update() {
    const int step = worldMission().step();
    // While no screen has a name yet, a changed step is drawn at once and not announced.
    isNew = step > 0 && step != known && !GameUI::getCurUIName().empty();
    if (isNew)
      announce();
    else
      draw();
  }

  // Called again after a change of screen and after a dialog closes, so a goal that arrives
  // elsewhere waits for the map.
  void announce() {
    if (!isNew || GameUI::getCurUIName() != "MapModNext" || DialogManager.isShow("ModTask")) return;
    // Cleared first, so that a DIALOG_CLOSE from the banner finds nothing left to announce.
    isNew = false;
    openDialog(kBanner, worldMission().step(), ui["btn_worldmission"], [this] { draw(); });
  }

  void draw() {
    const Task mission = worldMission();
    known = mission.step();
    ui.show(mission && !isSecret(mission));
    std::string progress = progressText(mission);
    // The blank before the bracket becomes a line break, which puts the count under its caption.
    if (const size_t numbers = progress.find(" ("); numbers != progress.npos) progress[numbers] = '\n';
    ui["desc_worldmission"].text(progress);
    ui["btn_worldmission"].picture(missionPicture(known));
    highlight(ui["btn_worldmission"], ButtonEffect::CIRCLE_YELLOW, mission.finished());
  }

  Widget ui;
  int known = 0;                                           // the one that shows
  bool isNew = false;
};
const WorldPart entry{[](const Widget& screen, Scope& life) { life.keep(std::make_unique<Medal>(screen["pnl_worldmission"], life)); }};

}  // namespace

Task worldMission() {
  Task last;
  // The last row that is not empty wins.
  for (const Json& row : Uinfo::getInfoFromLocal(InfoType::WORLD_MISSION))
    if (row.size() > 0) last = {row};
  return last;
}

// Steps below 100000, such as 0, get the picture of 100000.
std::string missionPicture(int step) { return fmt::format("map/mission/title_{}.jpg", std::max(step, 100000)); }
