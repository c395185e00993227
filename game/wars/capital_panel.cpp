// The capital on the map of the world: whose it is and how long they fight for it, over the land and among the medals beside the map.
#include "engine/ui/layout.h"
#include "game/core/amount.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/core/time_text.h"
#include "game/player/boss_unrest.h"
#include "game/player/lord.h"
#include "game/state/season.h"
#include "game/state/state_look.h"
#include "game/ui/managers.h"
#include "game/ui/side_column.h"
#include "game/world/capital.h"
#include "game/world/overlays.h"
#include "game/world/world.h"

namespace {

using Capital::Phase;

bool isOurs() { return Capital::holder() == Uinfo::getUState(); }

// ---- Over the land

constexpr const char* kName = "capital";

void openCapital(Land land) {
  if (Capital::wars() == 0)
    openDialog("CheckCstInfo", land.row);
  else
    Capital::openDetail(std::move(land));
}

void drawTime(const Widget& panel) {                       // the bar runs empty
  const int64_t left = std::max<int64_t>(0, Capital::end() - getSvcTime()), all = Capital::end() - Capital::start();
  panel["lbl_time"].text(timeText(left));
  panel["time_bar"].percent(percentOf(left, all));
}

const char* callOf(Phase phase) {                          // the picture of the button that leads there
  if (phase == Phase::Banquet) return "ui/city_raw/btn_0345.png";
  if (phase != Phase::War) return "ui_hp/icon/icon_076.png";
  return isOurs() ? "ui/city_raw/btn_0341.png" : "ui/city_raw/btn_0328.png";
}

void draw(const Widget& panel, const Land& land) {
  constexpr float kSmall = 0.54f;
  const Phase phase = Capital::phase();
  const bool isImperial = BattleSeasonOperate::isImperialCity();
  panel.show(phase != Phase::Quiet);
  panel["btn_item"].show(!land.isAttacked()).scale(isImperial ? kSmall : 1);
  panel["btn_item"].picture(stateLook(isImperial ? land.owner().value_or(0) : Capital::holder()).big);
  panel["btn_call"].picture(callOf(phase));
  panel["time_bar"].show(phase == Phase::War || phase == Phase::Banquet);
  drawTime(panel);
  for (const char* button : {"btn_call", "btn_item"}) panel[button].onTap([land] { openCapital(land); });
}

const LandPart overCapital{[](const Land& land) {
  if (land.type() != LandType::CAPITAL && land.type() != LandType::NEW_CAPITAL) return;
  overlays::drop(kName, land.castleId());
  if (Uinfo::checkBossUnrestInfo()) return;
  const NodePtr panel = layouts::make("map_capital_pnl");
  overlays::put(kName, land.castleId(), {land.middle() + Point{0.25f, -0.25f}, overlays::Layer::Panels, 5}, panel);
  draw(Widget(panel), land);
}};

const WorldPart follows{[](const Widget&, Scope& life) {
  const auto panel = [] { return overlays::find(kName, Spot::capital().castleId()); };
  life.every(1, [panel] {
    if (const Widget shown = panel()) drawTime(shown);
  });
  life.on(EventName::CPT_WAR_RFSH_D, [panel](const Json&) {
    const Land* const land = World::landAt(Spot::capital());
    if (const Widget shown = panel(); shown && land) draw(shown, *land);
  });
}};

// ---- Beside the map

std::string left(const char* text) { return tr(text, {timeText(std::max<int64_t>(0, Capital::end() - getSvcTime()))}); }

struct Medal {
  const char* picture;
  const char* text;
  Color ink;
  bool (*isIt)();
  const char* opens;
};
constexpr Color kGreen{104, 255, 51}, kRed{255, 51, 51};
template <int kState> bool feasts() { return Capital::phase() == Phase::Banquet && Capital::holder() == kState; }
constexpr Medal kMedals[] = {
    {"map/title/title_3.jpg", "守卫皇城 {1}", kGreen, [] { return Capital::phase() == Phase::War && isOurs(); }, "capital_war_adv"},
    {"map/title/title_3.jpg", "进攻皇城 {1}", kRed, [] { return Capital::phase() == Phase::War && !isOurs(); }, "capital_war_adv"},
    {"map/title/title_3.jpg", "开启倒计时{1}〔war〕", kGreen, [] { return Capital::opensSoon(); }, "CptWarTip"},
    {"map/effects/cpt_hero_1.jpg", "国宴\n{1}", kGreen, feasts<1>, "CptWarBqt"},
    {"map/effects/cpt_hero_2.jpg", "国宴\n{1}", kGreen, feasts<2>, "CptWarBqt"},
    {"map/effects/cpt_hero_3.jpg", "国宴\n{1}", kGreen, feasts<3>, "CptWarBqt"},
};

const Loads entry{Loads::WORLD, [] {
                    constexpr int kPlace = 5;
                    for (const Medal& medal : kMedals)
                      mapSide().add(session(), {.place = kPlace,
                                                .picture = medal.picture,
                                                .text = [&medal] { return medal.isIt() ? std::optional(left(medal.text)) : std::nullopt; },
                                                .tap = [&medal] { openDialog(medal.opens); },
                                                .ink = medal.ink});
                    session().on(EventName::CPT_WAR_RFSH_D, [](const Json&) { mapSide().redraw(); });
                  }};

}  // namespace
