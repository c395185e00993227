// What a hero would be like on arrival, and where he comes from.
#include "game/config/config_data.h"
#include "game/config/pictures.h"
#include "game/core/texts.h"
#include "game/heroes/aptitude.h"
#include "game/player/hero.h"
#include "game/ui/colors.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

class HeroTip : public Dialog {
  void open(const Args& given) override {
    const Hero hero{ConfigData::row("hero", given.el(1).whole())};
    const int64_t soldiers = hero.maxSoldiers();
    const int quality = hero.quality();
    ui["figure"].picture(getHeroHeadPath(hero.row["index"].text(), 2));
    ui["aura"].color(QUA_CLR[quality]);
    ui["plate"].picture(fmt::format("look/plate-{}.png", quality));
    ui["seal"].picture(getMilitaryTypeByMilitaryVal(hero.troop()));
    ui["name"].text(tr("Lv.{1} {2}", {0, tr(hero.row["h_name"].text())})).color(Colors::hero(quality));
    ui["exp"].percent(0)["count"].text("0/0");
    ui["soldiers"].percent(100)["count"].text(fmt::format("{}/{}", soldiers, soldiers));
    ui["loyalty"].show(hero.ofState() && quality == kBest).percent(0)["count"].text("0/100");
    ui["attack"]["value"].text(tr("攻击:{1}", {hero.row["h_atk"]}));
    ui["defence"]["value"].text(tr("防御:{1}", {hero.row["h_def"]}));
    ui["troops"]["value"].text(tr("兵力:{1}", {soldiers}));
    drawGrowth(ui["pnl_growth"], ConfigData::getHeroInitInc(hero.id()), quality);
    ui["lbl_tips"].text(tr(hero.row["tips"].text()));
  }

  static constexpr int kBest = 6;
};
const DialogEntry<HeroTip> entry{"HeroTip", {.layout = "HeroCommonTip", .title = "武将", .help = HelpID::HERO, .sample = {2000304}}};

}  // namespace
