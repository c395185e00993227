// What a hero would be like on arrival, and where he comes from.
#include "game/config/config_data.h"
#include "game/core/texts.h"
#include "game/heroes/hero_sheet.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

class HeroTip : public Dialog {
  void open(const Args& given) override {
    Hero hero{ConfigData::row("hero", given.el(1).whole())};
    hero.row.set("h_lv", 0);
    hero.row.set("h_blood", hero.maxSoldiers());
    drawSheet(ui, hero, ConfigData::getHeroInitInc(hero.id()));
    ui["lbl_tips"].text(tr(hero.row["tips"].text()));
  }
};
const DialogEntry<HeroTip> entry{"HeroTip", {.layout = "HeroCommonTip", .title = "武将", .help = HelpID::HERO, .sample = {2000304}}};

}  // namespace
