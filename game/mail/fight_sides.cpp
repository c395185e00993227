/*
 * Fills the two halves of a fight panel. drawSides settles who stands where, drawSide sums up one
 * party for its header and bar, and drawFighter fills one cell of the hero lists. Which side
 * attacked is handed on separately, since left and right do not tell it.
 */
#include "game/mail/fight_sides.h"

#include "game/config/config_data.h"
#include "game/core/amount.h"
#include "game/core/texts.h"
#include "game/core/time_text.h"
#include "game/player/portraits.h"
#include "game/state/state_look.h"
#include "game/ui/colors.h"
#include "game/ui/lists.h"

namespace {

void drawFighter(const Widget& cell, const Fighter& hero, bool owner) {
  const std::string name = hero.face.name.empty() ? "??" : hero.face.name;
  drawHero(cell["portrait"], hero.face);
  cell["lbl_name"].text(tr("Lv.{1} {2}", {hero.face.level, quoted(name)})).color(DarkWindowTxtColorByQua[hero.face.quality]);
  cell["lbl_kill"].text(tr("杀敌{1} 威望+{2}", {numberFormat(hero.killed), numberFormat(hero.prestige)}));
  cell["lbl_owner"].text(fmt::format("[{}]", hero.owner)).show(owner && !hero.owner.empty());
}

void drawSide(const Widget& panel, const FightSide& side, bool attacks) {
  int64_t soldiers = 0, lost = 0;
  for (const Fighter& hero : side.party.heroes) {
    soldiers = plus(soldiers, hero.soldiers);
    lost = plus(lost, hero.lost);
  }
  // A party without a state counts as 0 and, like any state outside 1 to 3, shows its bare name.
  const int state = side.party.state.value_or(0);
  panel["face"].picture(side.head);
  panel["lbl_side"].text(tr(attacks ? "进攻方" : "防守方"));
  panel["lbl_name"].text(state >= 1 && state <= 3 ? tr("[{1}]{2}", {stateLook(state).shortName, quoted(side.party.name)}) : side.party.name);
  // The bar shows the survivors: of 1000 soldiers with 250 lost it gets 750 out of 1000.
  panel["bar"].percent(percentOf(soldiers - lost, soldiers));
  panel["lbl_soldier"].text(tr("兵力 {1}", {countText(soldiers)}));
  panel["lbl_lost"].text(tr("损兵 {1}", {countText(lost)}));
}

}  // namespace

void drawSides(const Widget& ui, const FightSide& attackers, const FightSide& defenders, SidesLook look) {
  const FightSide &left = look.defendersFirst ? defenders : attackers, &right = look.defendersFirst ? attackers : defenders;
  // The left side attacks unless the defenders were put there, and the right one the other way
  // round; so the labels stay true after a swap.
  drawSide(ui["pnl_left"], left, !look.defendersFirst);
  drawSide(ui["pnl_right"], right, look.defendersFirst);
  const auto draw = [owners = look.owners](const Widget& cell, const Fighter& hero) { drawFighter(cell, hero, owners); };
  fillList(ui["list_left"], "mail_b_hero_atk", left.party.heroes, draw);
  fillList(ui["list_right"], "mail_b_hero_def", right.party.heroes, draw);
}

std::string headOf(const Json& kind, const Json& photo) {
  constexpr int kLord = 1, kHero = 1000;
  if (kind.whole() == kLord) return getPlayerHead(photo.as<int>());
  // A row with nothing but headIcon is enough for readFighter to find the hero's portrait. All
  // kinds other than 1 and 1000 get the fixed picture.
  return kind.whole() == kHero ? readFighter(Json::map({{"headIcon", photo}})).face.portrait : "ui/icon/icon_181.png";
}
