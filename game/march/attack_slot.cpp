/*
 * Draws one place in the set-up of an attack: the hero's card, his state and the buttons beside
 * it. show() does all the drawing after the constructor and remembers the hero's id, his soldiers
 * and whether he goes. The next call measures itself against these, so drawSoldiers() and move()
 * animate only what has changed. statusOf() turns errand and soldiers into one state, which
 * chooses the picture and the wording of the refill button.
 */
#include "game/march/attack_slot.h"

#include "engine/action.h"
#include "engine/ui/layout.h"
#include "game/config/ids.h"
#include "game/core/amount.h"
#include "game/core/texts.h"
#include "game/heroes/hero_face.h"
#include "game/heroes/hero_values.h"
#include "game/platform/user.h"
#include "game/player/portraits.h"
#include "game/ui/colors.h"
#include "game/ui/effects.h"

namespace {

const char* signOf(int status) {
  switch (status) {
    case HERO_STATU::LOW_BLOOD: return "ui_hp/icon/icon_0239.jpg";
    case HERO_STATU::FREE: return "ui_hp/icon/icon_0238.jpg";
    case HERO_STATU::IN_NW: return "ui_hp/icon/icon_0233.jpg";
    case HERO_STATU::IN_CLT: return "ui_hp/icon/icon_0234.jpg";
    case HERO_STATU::IN_DEF: return "ui_hp/icon/icon_0232.jpg";
    case HERO_STATU::IN_BATK: return "ui_hp/icon/icon_0235.jpg";
    default: return "ui_hp/icon/icon_0231.jpg";
  }
}

double healthOf(const Hero& hero) { return percentOf(hero.soldiers(), hero.maxSoldiers()); }

}  // namespace

HERO_STATU::Id statusOf(const Hero& hero) {
  constexpr double kWeak = 10;                             // percent of his soldiers
  constexpr int kStateWar = 97, kGroup = 2;
  if (!hero) return HERO_STATU::NULL_;
  // Weakness is tested before the errand, so a hero with 9 of 100 soldiers is LOW_BLOOD wherever
  // he is.
  if (healthOf(hero) < kWeak) return HERO_STATU::LOW_BLOOD;
  switch (hero.errand()) {
    case 0: return HERO_STATU::FREE;
    case kStateWar: return HERO_STATU::IN_NW;
    case kGroup: return HERO_STATU::IN_BATK;
    case HERO_STATU::IN_CLT: return HERO_STATU::IN_CLT;
    case HERO_STATU::IN_DEF: return HERO_STATU::IN_DEF;
    default: return HERO_STATU::IN_ATK;
  }
}

AttackSlot::AttackSlot(Scope& opening, const Widget& widget, Ears ears) : shown(opening), slot(widget) {
  const NodePtr made = layouts::make("ATK_WINDOW_HERO");
  slot["place"].add(made);
  card = Widget(made);
  card["touch"].onTap(std::move(ears.chosen));
  slot["btn_moveup"].onTap(std::move(ears.up));
  slot["btn_addsoldier"].onTap(std::move(ears.refill));
}

void AttackSlot::show(const Hero& who, int place) {
  card.show(static_cast<bool>(who));
  slot["btns"].show(static_cast<bool>(who));
  // This runs for an empty slot too: statusOf() then gives NULL_, and signOf() falls to its
  // default picture.
  slot["state_r"].show(static_cast<bool>(who)).picture(signOf(statusOf(who)));
  slot["state_l"].picture(who ? "ui_hp/icon/icon_0230.jpg" : "ui_hp/icon/icon_0236.jpg");
  if (!who) {
    // Forgetting the id makes the next hero here start at his own count instead of counting up
    // from an earlier one.
    hero = 0;
    return;
  }
  constexpr int kBest = 6;
  HeroFace face = faceOf(who);
  face.quality = std::clamp(face.quality, 1, kBest);
  // The quality is clamped first because it also names the plate picture: 0 takes plate-1 and 7
  // takes plate-6.
  drawHero(card["portrait"], face);
  setMightIconByHeroType(card["portrait"], who.row);
  setDrillGroundHeroUILogo(card, who.row, {.byRecord = true});
  card["plate"].picture(fmt::format("look/plate-{}.png", face.quality));
  card["name"].text(tr("Lv.{1} {2}", {who.level(), face.name})).color(QUA_CLR[who.quality()]);
  for (const auto& [label, key] : {std::pair("attack", "atk"), {"defence", "def"}}) card[label].text(std::to_string(heroValue(key).of(who.row)));
  card["num_bg"].show(place > 0);
  card["list_pos"].text(std::to_string(place));
  drawButtons(who, place);
  drawSoldiers(who);
  move(place > 0);
  // This must come after drawSoldiers(), which compares the new id with the one drawn before.
  hero = who.id();
}

void AttackSlot::drawButtons(const Hero& who, int place) const {
  const bool isAway = who.errand() != 0, isFull = who.soldiers() >= who.maxSoldiers(), gathers = statusOf(who) == HERO_STATU::IN_CLT;
  slot["lbl_first"].show(place == 1);
  slot["btn_moveup"].show(place > 1);
  slot["lbl_out"].show(place == 0).text(tr(isAway ? "正在出征" : "未出征")).color(isAway ? Colors::BROWN : DarkWindowTxtColor::GRAY);
  slot["btn_addsoldier"].text(tr(gathers ? "查看" : isFull ? "已满" : "补兵"));
  layouts::setStyle(*slot["btn_addsoldier"].node(), isFull || gathers ? "to-wood" : "to-blue");
  highlight(slot["btn_addsoldier"], ButtonEffect::RECT3, !isFull && !gathers && !User::isEnabled(User::Switch::AutoAddSoldier));
}

void AttackSlot::drawSoldiers(const Hero& who) {
  constexpr double kCount = 0.25;
  // Only a gain of the same hero is counted up: from 400 to 900 the label starts at 400. A loss or
  // another hero starts at the new number.
  const int64_t now = who.soldiers(), most = who.maxSoldiers(), before = who.id() == hero && now > soldiers ? soldiers : now;
  soldiers = now;
  layouts::setStyle(*card["hp"].node(), now < most ? "bar-gold" : "bar-green");
  // Without a gain the bar is set at once; with one it stays where it was, and the next line moves
  // it.
  if (before == now) card["hp"].percent(healthOf(who));
  progressToPercent(shown, card["hp"], healthOf(who), kCount);
  countTo(shown, card["label_hp"], before, now, kCount, [most](int64_t number) { return fmt::format("{}/{}", number, most); });
}

void AttackSlot::move(bool goes) {
  constexpr float kAside = 50;
  constexpr double kSeconds = 0.15;
  const Point place{goes ? kAside : 0, 0};
  if (goes && !isGoing) {
    if (const AnimationPtr light = playOnce(shown, card, "chuzhen2")) {
      const Size size = card.size(), own = light->size();
      // The light is fitted to the card, 1.2 times as wide and 1.5 times as high: 100 wide on a
      // card of 200, it is scaled by 2.4.
      light->setScale({1.2f * size.width / own.width, 1.5f * size.height / own.height});
    }
  }
  // The card moves only when the answer changes, so redrawing a hero who already goes does not
  // start the movement again.
  if (goes != isGoing) card.node()->run(moveTo(kSeconds, place));
  isGoing = goes;
}
