// A mission that is won already: sweep it, or fight there again.
#include "game/campaign/progress.h"
#include "game/campaign/sweep.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/player/player_events.h"
#include "game/player/vip.h"
#include "game/ui/managers.h"
#include "game/ui/question.h"

namespace {

class QuickPve : public Dialog {
 public:
  QuickPve() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_quick"].onTap([this] {
      close();
      if (campaign::canSweep(mission))
        sweep();
      else
        offerVip();
    });
    ui["btn_normal"].onTap([this] {
      close();
      openDialog("PveAtkCfg", mission.row);
    });
  }

 private:
  void open(const Args& given) override {                  // with the mission
    mission = Mission::read(given.el(1));
    refreshOn({EventName::UPDATE_TILI});
    refresh();
  }

  void refresh() override {
    const bool needsStars = mission.isLast() && Uinfo::getUserVip() < campaign::vipThatSweeps();
    ui["lbl_title"].text(mission.name());
    write(ui["pnl_text"],
          runs(needsStars ? "主公成功挑战关卡3星，开启扫荡\n扫荡可直接获得挑战胜利的通关奖励"
                          : "主公成功挑战关卡，开启扫荡\n扫荡可直接获得挑战胜利的通关奖励",
               {LightWindowTxtColor::CUSTOM}),
          {.x = 0.5f, .y = 0.5f, .lineSpace = 10, .lines = Align::Middle});
    campaign::writeStamina(ui["pnl_tili"]);
    ui["btn_quick"].text(campaign::hasCabinet() ? tr("扫荡") : campaign::sweepTitle(mission));
  }

  void sweep() const {
    if (campaign::hasCabinet())
      openDialog("QuickPve1", mission.row);
    else
      campaign::sweep(mission);
  }
  static void offerVip() {
    const Question question{.text = runs("VIP{1}|,可以扫荡", {LightWindowTxtColor::RED, LightWindowTxtColor::CUSTOM}, {campaign::vipThatSweeps()}),
                            .yes = "升级",
                            .no = "关闭"};
    yesno(session(), question, [] { openDialog("VIP"); });
  }

  Mission mission;
};
const DialogEntry<QuickPve> entry{"QuickPve", {.layout = "QuickPve", .sample = {114}}};

}  // namespace
