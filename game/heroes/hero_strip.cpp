#include "game/heroes/hero_strip.h"

#include "game/heroes/hero_face.h"
#include "game/player/hero_operate.h"
#include "game/ui/lists.h"

void drawPlace(const Widget& cell, int hero, bool chosen) {
  const HeroFace face = hero ? faceOf(HeroOperate::getHeroByHid(hero)) : HeroFace{.portrait = "ui/icon/icon_08.jpg"};
  drawHero(cell, face);
  cell["seal"].show(hero != 0);
  cell["name"].text(face.name);
  cell["chosen"].show(hero && chosen);
}

std::vector<int> allHeroes() {
  std::vector<int> all;
  for (const Duty duty : {Duty::Army, Duty::Wall, Duty::Resource, Duty::Free})
    for (const int hero : HeroOperate::ids(duty)) all.push_back(hero);
  return all;
}

HeroStrip::HeroStrip(const Widget& widget, std::function<void(int hero)> onChosen) : strip(widget), act(std::move(onChosen)) {
  strip["btn_left"].onTap([this] { scrollPage(strip["heroes"], -1); });
  strip["btn_right"].onTap([this] { scrollPage(strip["heroes"], 1); });
}

void HeroStrip::show(const std::vector<int>& all, int now, size_t places) {
  heroes = all;
  chosen = now;
  std::vector<int> cells = heroes;
  cells.resize(std::max(cells.size(), places));
  fillList(strip["heroes"], "HeroDetail_item", cells, [this](const Widget& cell, int hero) {
    drawPlace(cell, hero, hero == chosen);
    cell.onTap([this, hero] {
      if (hero && hero != chosen) act(hero);
    });
  });
}

void HeroStrip::scrollToChosen() const {
  const auto found = std::ranges::find(heroes, chosen);
  const auto place = found == heroes.end() ? 0 : found - heroes.begin();   // without one to the first
  if (heroes.size() > 1) scrollTo(strip["heroes"], static_cast<int>(place) + 1, static_cast<int>(heroes.size()), 0.5);
}
