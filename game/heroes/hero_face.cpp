#include "game/heroes/hero_face.h"

#include "engine/action.h"
#include "engine/animation.h"
#include "engine/draw/mask.h"
#include "engine/ui/image.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/texts.h"
#include "game/player/hero_operate.h"
#include "game/player/portraits.h"
#include "game/ui/colors.h"

HeroFace faceOf(const Hero& hero) {
  return {.id = hero.id(),
          .level = hero.level(),
          .quality = hero.quality(),
          .troop = hero.troop(),
          .name = ConfigData::getHeroName(hero.id()),
          .portrait = getHeroHeadPath(HeroOperate::getHeroCurSkin(hero.id()))};
}

HeroFace faceOfMonster(int id) {
  const Hero known{ConfigData::row("monst", id)};
  return {.id = id,
          .level = known.level(),
          .quality = known.quality(),
          .troop = known.troop(),
          .name = ConfigData::getHeroName(id),
          .portrait = getHeroImagePath(id)};
}

std::string lookOfShared(const Hero& hero) { return (hero.row["index"] ? hero : Hero{ConfigData::find("hero", hero.id())}).picture(); }

std::string nameWithLevel(const HeroFace& hero) { return tr("Lv.{1} {2}〔two lines〕", {hero.level, quoted(hero.name)}); }

void drawHero(const Widget& cell, const HeroFace& hero, HeroLook look) {
  cell["face"].picture(hero.portrait).grey(look.grey);
  drawQuality(cell, hero.quality);
  if (cell.has("seal")) cell["seal"].picture(getMilitaryTypeByMilitaryVal(hero.troop));
  if (cell.has("lbl_lv")) cell["lbl_lv"].text(tr("Lv.{1}", {hero.level}));
  if (cell.has("lbl_name")) cell["lbl_name"].text(hero.name);
}

// Twice, while the light moves anyway: at rest nothing is drawn anew.
static void breathe(const Node* glory) {
  constexpr double kIn = 1.1, kOut = 1.4;
  const Node* const place = glory->parent();               // none in a damaged layout
  const NodePtr figure = place && place->parent() ? place->parent()->child("figure") : nullptr;
  if (!figure) return;
  const float size = std::abs(figure->scale().x);
  const auto breath = [&](double seconds, float height) { return scaleTo(seconds, {figure->scale().x, size * height}, ease::sineOut); };
  figure->run(sequence(breath(kIn, 1.011f), breath(kOut, 1), breath(kIn, 1.011f), breath(kOut, 1)));
}

void drawGlory(const Widget& place, int quality, std::string_view kind) {
  constexpr int kGlorious = 5, kBest = 6;
  constexpr double kApart = 8;                             // from one flaring up to the next; it rests between them
  const std::string name = fmt::format("{}_{}", kind, std::min(quality, kBest));
  if (place.has(name)) return;
  place.clear();
  if (quality < kGlorious) return;
  const AnimationPtr glory = Animation::of(name);
  glory->setName(name);
  glory->setSlot({Side::Middle, Side::Middle});
  glory->setScale(place.node()->size().height / glory->size().height);
  place.add(glory);
  const auto flare = [glory = glory.get()] {
    glory->play();
    breathe(glory);
  };
  flare();
  glory->every(kApart, flare);
}

void drawAbove(const Widget& above, const Hero& hero) {
  above["figure"].picture(getHeroHeadPath(HeroOperate::getHeroCurSkin(hero.id()), 2));
  above["aura"].color(QUA_CLR[hero.quality()]);
  drawGlory(above["glory"], hero.quality());
}

void drawRoundFace(const Widget& holder, const std::string& portrait) {
  constexpr const char* kName = "round";
  const NodePtr node = holder.node();
  if (!node) return;
  if (!node->child(kName)) {
    const auto fill = [size = node->size()](const char* name) {
      constexpr float kRim = 5;
      const auto image = make<Image>("look/disc-wood.png");
      image->setName(name);
      image->setKeepsSize(true);
      image->setPosition({size.width / 2, size.height / 2});
      image->setSize({size.width - 2 * kRim, size.height - 2 * kRim});
      image->setAnchor({0.5f, 0.5f});
      return image;
    };
    const auto mask = make<Mask>();
    mask->setName(kName);
    mask->setSize(node->size());
    mask->setStencil(fill("hole"), 0.9f);
    const auto ground = fill("ground");
    ground->setPicture("look/face-plain.png");
    mask->add(ground);
    mask->add(fill("face"));
    node->add(mask);
  }
  holder[kName].show(!portrait.empty());
  if (!portrait.empty()) holder[kName]["face"].picture(portrait);
}
