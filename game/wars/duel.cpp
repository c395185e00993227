// How a duel in the capital war went, fight by fight, and what is left of the hero.
#include "engine/time.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/server_time.h"
#include "game/core/time_text.h"
#include "game/heroes/hero_face.h"
#include "game/player/hero_operate.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/wars/capital_war.h"
#include "game/wars/war_report.h"

namespace {

// The list of fights is filled once, in open(), while the hero's panel is redrawn by refresh()
// whenever CAPITAL_WAR_CHANGED comes, so his losses may arrive after the dialog is up.
class Duel : public Dialog {
 public:
  Duel() {
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {                  // the fights, and who has fought
    const int64_t now = deviceTime();
    fillList(ui["list_report"], "report_item", given.el(1), [now](const Widget& cell, const Json& fight) { drawWarReport(cell, fight, now); });
    scrollTo(ui["list_report"], 1, 1);
    // Must be set before refresh(), which looks the current record up by this hero's id.
    hero = {given.el(2)};
    refreshOn({EventName::CAPITAL_WAR_CHANGED});
    refresh();
  }

  void refresh() override {                                // what he has lost is told after the fights
    // When the war knows nothing of him, the record handed to open() or the last one found stays,
    // so the panel keeps its figures.
    if (const WarHero now = CapitalWar::hero(hero.id())) hero = now;
    drawRoundFace(ui["pnl_hero"], hero ? getHeroHeadPath(HeroOperate::getHeroCurSkin(hero.id())) : "");
    ui["lbl_hero"].text(hero ? ConfigData::getHeroName(hero.id()) : "");
    ui["lbl_blood"].text(hero ? countText(hero.soldiers()) : "");
    ui["lbl_city"].text(baseName(hero.base()));
  }

  WarHero hero;
};

Json sample() {
  return Json::parse(R"([{"atk_hid": 2000304, "def_hid": 2000305, "atk_kill": 12840, "def_kill": 3284, "atk_uname": "醉卧沙场君莫笑"}])");
}
const DialogEntry<Duel> entry{"CptWarBattle",
                              {.layout = "cpt_war_battle", .sample = {sample(), Json::parse(R"({"h_id": 2000304, "blood": 13824, "city": 12})")}}};

}  // namespace

void drawWarReport(const Widget& cell, const Json& fight, int64_t heard) {
  cell["time"].text(fmt::format("<{}>", Time::text(heard, "%H:%M:%S")));
  for (const auto& [side, other] : {std::pair{"atk", "def"}, {"def", "atk"}}) {
    // The side's prefix becomes a std::string here because two C strings couldn't be joined with +
    // to make keys such as "atk_uname".
    const std::string own(side), lord = fight[own + "_uname"].text();
    // A side's loss is what the other side killed: with atk_kill 12840 and def_kill 3284 the
    // attacker's label is made from 3284 and the defender's from 12840.
    cell[own + "_hurt"].text("-" + countText(fight[std::string(other) + "_kill"].whole()));
    cell[own + "_hero"].text(ConfigData::getHeroName(fight[own + "_hid"].as<int>()));
    // A fighter without a player's name gets a blank instead of an empty pair of brackets.
    cell[own + "_player"].text(lord.empty() ? " " : fmt::format("[{}]", lord));
  }
}
