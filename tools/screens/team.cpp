// A usual dialog with made-up heroes: what the benchmarks draw, and the ground of other samples.
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/ui/layout.h"
#include "game/ui/colors.h"
#include "game/ui/dialog.h"

namespace {

struct Sample {
  int id;
  const char* name;
  int quality, level, soldiers, most, attack, defence;
  const char* troop;
};
constexpr Sample kHeroes[] = {
    {2000001, "林破云", 4, 92, 11776, 12800, 3420, 2915, "riders"},
    {2000304, "顾长风", 6, 88, 12400, 12400, 3280, 2610, "archers"},
    {2000027, "韩铁山", 2, 80, 4100, 11600, 2190, 3040, "foot"},
};

void drawSoldiers(const Widget& card, const Sample& hero, double soldiers) {
  const bool full = soldiers >= hero.most;
  card["soldiers"].percent(soldiers * 100 / hero.most)["count"].text(fmt::format("{:.0f}/{}", soldiers, hero.most));
  layouts::setStyle(*card["soldiers"].node(), full ? "bar-green" : "bar-gold");
  card["btn_fill"].show(!full);
  card["status"].show(full);
}

void drawHero(const Widget& card, const Sample& hero) {
  card["face"].picture(fmt::format("hero3/{}.jpg", hero.id));
  card["qua"].picture(fmt::format("look/portrait-{}.png", hero.quality));
  card["ground"].picture(fmt::format("look/face-{}.png", hero.quality));
  card["seal"].picture(fmt::format("look/seal-{}.png", hero.troop));
  card["plate"].picture(fmt::format("look/plate-{}.png", hero.quality));
  card["name"].text(fmt::format("Lv.{} {}", hero.level, hero.name)).color(QUA_CLR[hero.quality]);
  card["attack"].text(std::to_string(hero.attack));
  card["defence"].text(std::to_string(hero.defence));
  drawSoldiers(card, hero, hero.soldiers);
  card["btn_fill"].onTap([card, &hero] {
    card.node()->run(
        tween(0.5, hero.soldiers, hero.most, [card, &hero](Node&, double soldiers) { drawSoldiers(card, hero, soldiers); }, ease::cubicOut));
  });
}

class Team : public Dialog {
 public:
  Team() {
    for (int i = 1; const auto& [soldier, count] : {std::pair("changqiangbing", "42K"), {"gongjianbing", "38K"}, {"qibing", "51K"}}) {
      const Widget camp = ui[fmt::format("soldiers_{}", i++)];
      camp["count"].text(count);
      const AnimationPtr figure = Animation::of(soldier);
      figure->setAnchor({0.5f, 0.1f});                     // his feet
      camp["figure"].add(figure);
    }
    for (int i = 1; const Sample& hero : kHeroes) drawHero(ui[fmt::format("hero_{}", i++)], hero);
    ui["hero_4"]["pnl_hero"].hide();
    ui["hero_4"]["pnl_empty"].show();
  }
};
const DialogEntry<Team> entry{"dialog", {.layout = "HeroModNext", .title = "武将"}};

}  // namespace
