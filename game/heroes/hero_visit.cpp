// Visits to heroes: the good ones always, the divine ones while the way to them is open.
#include "game/config/config_data.h"
#include "game/config/pictures.h"
#include "game/heroes/hero_face.h"
#include "game/heroes/visit_board.h"
#include "game/heroes/visits.h"
#include "game/player/hero_growth.h"
#include "game/ui/colors.h"
#include "game/ui/countdown.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"
#include "game/ui/red_point.h"

namespace {

struct Side {
  int kind;
  const char *panel, *desc, *wait;                         // wait: until the next free visit, or until the way closes
};
constexpr Side kSides[] = {{kGoodHeroes, "pnl_214", "寻访可能巧遇基础资质{1}的良将", "{1} 后免费寻访一次"},
                           {kDivineHeroes, "pnl_213", "寻访可能巧遇基础资质{1}的神将", "{1} 后关闭神将寻访"}};

class HeroVisit : public Dialog {
 public:
  HeroVisit() {
    for (const Side& side : kSides) {
      const int best = VisitBoard(side.kind).best();
      const Hero hero{ConfigData::row("hero", best)};
      ui[side.panel]["figure"].picture(getHeroHeadPath(hero.picture(), 2));
      drawGlory(ui[side.panel]["glory"], hero.quality());
      ui[side.panel]["lbl_desc"].text(tr(side.desc, {ConfigData::getHeroInitInc(best).base}));
      ui[side.panel]["btn_visit"].onTap([kind = side.kind] { openDialog("HeroVisitSub", kind); });
    }
    ui["btn_hall"].onTap([this] {
      close();
      openDialog("HeroStore");
    });
  }

 private:
  void open(const Args&) override {
    refreshOn({EventName::HERO_VISITS_CHANGED});
    refresh();
    fetchVisits(shown);
  }

  void refresh() override {
    for (const Side& side : kSides) draw(side);
  }
  void draw(const Side& side) {
    const VisitKind& kind = visitKind(side.kind);
    const Widget panel = ui[side.panel], tip = panel["lbl_tip"];
    const VisitRecord record = kind.record();
    const bool isOpen = kind.isOpen();
    panel["btn_visit"].show(isOpen);
    panel["pnl_lock"].show(!isOpen);
    redPoint(panel["btn_visit"], isOpen && kind.isFree() ? kCall : 0);
    tip.color(isOpen ? DarkWindowTxtColor::GREEN : DarkWindowTxtColor::RED);
    if (!isOpen) {
      constexpr Color kCyan{110, 232, 240};
      tip.text(tr("待激活"));
      panel["bar"].percent(record.progress().real());
      write(panel["pnl_lockTxt"],
            runs("武将突破|或进行|良将寻访|可加快解锁进度|({1}%)", {kCyan, kWhite, kCyan, kWhite, Colors::GREEN}, {record.progress()}, 20), kCentred);
    } else if (kind.isFree()) {
      tip.text(tr("本次免费"));
    } else {
      countdown(shown, tip, {.end = record.end(), .style = TimeText::LongClock, .pattern = runs(side.wait)});
    }
  }
};
const DialogEntry<HeroVisit> entry{"HeroVisit", {.layout = "HeroVisit", .title = "武将寻访", .help = HelpID::HEROSTORE}};

}  // namespace
