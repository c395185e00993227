#include "game/heroes/hero_strip.h"

#include "game/heroes/hero_face.h"
#include "game/player/hero_operate.h"
#include "game/ui/lists.h"

HeroStrip::HeroStrip(const Widget& widget, std::function<void(int hero)> onChosen) : strip(widget), act(std::move(onChosen)) {
  strip["btn_left"].onTap([this] { scrollPage(strip["heroes"], -1); });
  strip["btn_right"].onTap([this] { scrollPage(strip["heroes"], 1); });
}

void HeroStrip::show(const std::vector<int>& all, int now) {
  heroes = all, chosen = now;
  fillList(strip["heroes"], "HeroDetail_item", heroes, [this](const Widget& cell, int hero) {
    const HeroFace face = faceOf(HeroOperate::getHeroByHid(hero));
    drawHero(cell, face);
    cell["name"].text(face.name);
    cell["chosen"].show(hero == chosen);
    cell.onTap([this, hero] {
      if (hero != chosen) act(hero);
    });
  });
}

void HeroStrip::scrollToChosen() const {
  const auto place = std::ranges::find(heroes, chosen) - heroes.begin();
  if (heroes.size() > 1) scrollTo(strip["heroes"], static_cast<int>(place) + 1, static_cast<int>(heroes.size()), 0.5);
}
