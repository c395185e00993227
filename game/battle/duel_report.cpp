#include "game/battle/duel_report.h"

#include "game/core/amount.h"
#include "game/core/texts.h"
#include "game/player/portraits.h"
#include "game/state/state_look.h"
#include "game/ui/colors.h"
#include "game/ui/lists.h"

namespace {

void drawSide(const Widget& info, const Widget& heroes, const Party& party) {
  int64_t soldiers = 0, lost = 0;
  for (const Fighter& hero : party.heroes) {
    soldiers = plus(soldiers, hero.soldiers);
    lost = plus(lost, hero.lost);
  }
  const int state = party.state.value_or(0);
  loadPlayerHead(info["player"]["face"], party.photo);
  info["desc_1"].text(state >= 1 && state <= 3 ? tr("[{1}]{2}", {stateLook(state).shortName, quoted(party.name)}) : party.name);
  info["desc_2"].text(tr("兵力 {1}", {soldiers}));
  info["desc_3"].text(tr("损兵 {1}", {lost}));
  fillList(heroes, "duel_hero", party.heroes, [](const Widget& cell, const Fighter& hero) {
    drawHero(cell["head"], hero.face);
    cell["name"].text(nameWithLevel(hero.face)).color(LightWindowTxtColorByQua[hero.face.quality]);
    cell["done"].text(tr("杀敌{1} 威望+{2}〔lines〕", {hero.killed, hero.prestige}));
  });
}

}  // namespace

void drawDuel(const Widget& report, const BattleLog& log, bool attacking) {
  const size_t left = attacking ? 0 : 1;
  report["lbl_side_left"].text(tr(attacking ? "进攻方" : "防守方"));
  report["lbl_side_right"].text(tr(attacking ? "防守方" : "进攻方"));
  drawSide(report["pnl_battle_info_left"], report["pnl_battle_hero_left"], log.parties[left]);
  drawSide(report["pnl_battle_info_right"], report["pnl_battle_hero_right"], log.parties[1 - left]);
}
