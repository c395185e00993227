// Before a fight: who meets whom. It begins when the player wants it, or by itself after ten seconds.
#include "game/battle/frame.h"
#include "game/battle/sample.h"
#include "game/config/config_data.h"
#include "game/core/texts.h"
#include "game/player/mission.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/runs.h"

namespace {

class BattleBefore : public Dialog {
 public:
  BattleBefore() {
    ui["btn_go"].onTap([this] { close(); });
  }
  bool escape() override {                                 // there is no other way on
    close();
    return true;
  }

 private:
  void open(const Args& given) override {
    constexpr int kWait = 10;
    log = readLog(given.el(1));
    begin = given.call(2);
    ui["btn_go"].text(tr(given.el(3).flag() ? "观看" : "开 战"));
    left = kWait;
    refresh();
    shown.every(1, [this] {
      if (--left > 0)
        ui["timer"].text(std::to_string(left));
      else
        close();
    });
  }
  void closed() override {
    std::exchange(begin, [](const Json&) {})({});
  }                                                        // whoever closes it: the fight goes on

  void refresh() override {
    const bool campaign = log.kind == BattleKind::PVE;
    const Mission mission{campaign ? ConfigData::find("mission", log.mission) : Json()};
    const std::string chapter = mission ? chapterName(mission.chapter()) : "";
    ui["title_back"].show(!chapter.empty());
    ui["lbl_title"].text(chapter);
    write(ui["pnl_desc_info"], campaign ? runs("副本战斗不会损耗兵力", {{214, 186, 140}}, {}, 26) : Runs{}, kCentred);
    ui["timer"].text(std::to_string(left));
    for (int side = 0; side < 2; ++side) {
      const std::string number = std::to_string(side + 1);
      drawParty(ui["flag" + number], ui["playername" + number], log.parties[side]);
      drawLeader(ui["leader" + number], log.parties[side]);
      fillList(ui["hero_list_" + number], side == 0 ? "PVE_HERO_ITEM" : "PVE_HERO_ITEM_2", log.parties[side].heroes,
               [](const Widget& cell, const Fighter& hero, int place) {
                 drawHero(cell["head"], hero.face);
                 cell["name"].text(hero.face.name);
                 cell["level"].text(tr("LV.{1}", {hero.face.level}));
                 cell["troops"].text(std::to_string(hero.soldiers));
                 if (cell.has("number")) cell["number"].text(std::to_string(place));
               });
    }
  }

  BattleLog log;
  std::function<void(const Json&)> begin = [](const Json&) {};
  int left = 0;
};
const DialogEntry<BattleBefore> entry{"BattleBefore", {.layout = "BattleBefore", .full = true, .sample = {sampleFight("pve")}}};

}  // namespace
