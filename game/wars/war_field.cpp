// The field of the capital war: seven bases on their roads, the player's heroes at them, and what he orders them to do.
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "game/bars/main_btn_bar.h"
#include "game/config/ids.h"
#include "game/config/pictures.h"
#include "game/core/server_time.h"
#include "game/core/time_text.h"
#include "game/heroes/hero_face.h"
#include "game/net/ask.h"
#include "game/player/hero.h"
#include "game/player/hero_operate.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/soldier_operate.h"
#include "game/state/season.h"
#include "game/state/state_look.h"
#include "game/ui/actions.h"
#include "game/ui/countdown.h"
#include "game/ui/effects.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/wars/war_orders.h"
#include "game/wars/war_report.h"
#include "game/world/capital.h"
#include "game/world/land_look.h"

namespace {

constexpr float kWide = 750;                               // the field, as high and wide as a phone
constexpr int kBases[] = {1, 2, 3, 11, 12, 13, WarBase::kCapital};

std::string partOf(int base) { return "p_" + std::to_string(base); }

// ---- A base

NodePtr lookOf(const WarBase& base) {
  constexpr float kScale = 0.73f, kCapitalScale = 0.48f, kCapitalGround = 85;            // they stand around the middle of their ground
  if (base.id == WarBase::kCapital) {
    const NodePtr city = landLook({Json::map({{"land_type", LandType::CAPITAL}, {"land_lv", 1}, {"state", base.state}})});
    city->setPosition({0, -kCapitalGround});
    city->setScale(kCapitalScale);
    return city;
  }
  const auto picture = make<Image>(base.isCamp() ? stateLook(base.id).camp : fmt::format("war/pass-{}.png", stateLook(base.state).animation));
  picture->setAnchor({0.5f, 0.27f});
  picture->setScale(kScale);
  return picture;
}

void drawBase(const Widget& cell, const WarBase& base) {
  cell["name"].text(baseName(base.id));
  cell["soldiers_frm"].show(!base.isCamp());
  cell["def_num"].text(numberFormat(base.defenders));
  cell["atk_num"].text(numberFormat(base.attackers));
  cell["icon_bt"].show(base.isFought());
  const Widget frame = cell["castle_frm"];
  const int64_t look = base.state + 1;                     // 0: nothing has been drawn yet
  if (frame.node()->tag() == look) return;
  frame.node()->setTag(look);
  frame.clear().add(lookOf(base));
  pulse(frame, base.id == Uinfo::getUState());             // the camp of his own state
  const bool hasHalo = base.state > 0 && !base.isCamp();
  cell["halo"].show(hasHalo);
  constexpr float kWider = 1.2f;
  if (hasHalo) cell["halo"].picture(fmt::format("base_halo_{}.png", base.state)).scale(base.id == WarBase::kCapital ? kWider : 1);
}

// ---- A hero

std::string stateOf(const WarHero& hero) {
  const int64_t left = hero.until() - getSvcTime();
  if (hero.soldiers() <= 0) return left > 0 ? tr("救援{1}", {left}) : tr("救援");
  return hero.base() < WarBase::kCapital ? tr("点我参战") : tr("待战{1}", {hero.soldiers()});
}

void drawFace(const Widget& cell, int hero, bool isDown) {
  drawRoundFace(cell["hero"], getHeroHeadPath(HeroOperate::getHeroCurSkin(hero)));
  cell["hero"].grey(isDown);
  highlight(cell["hero_bg"], ButtonEffect::CIRCLE_ORANGE, isDown);
}

class WarField : public Dialog {
 public:
  WarField() {
    for (const char* part : {"btn_close", "root"}) ui[part].onTap([this] { close(); });
    for (const char* part : {"btn_help", "img_text"}) ui[part].onTap([] { openDialog("CptWarHelp", CapitalWar::level()); });
    for (const char* part : {"btn_chat", "pnl_brief"}) ui[part].onTap([] { openDialog("ChatUI"); });
    ui["btn_bound"].onTap([] { openDialog("CptWarList"); });
    ui["btn_heroes"].onTap([] { openDialog("CptMngMyHero"); });
    ui["btn_jion"].onTap(Capital::sendHeroes);
    ui["pnl_atk_btn"].onTap([this] { choose(0); });
    for (const int camp : {1, 2, 3})
      ui[partOf(camp)]["touch"].onTap([camp] {
        if (camp == Uinfo::getUState()) Capital::sendHeroes();
      });
    for (const int base : kBases) pulse(ui[partOf(base)]["icon_bt"]);
  }

 private:
  void open(const Args&) override {
    using namespace EventName;
    chosen = 0;
    end = -1;
    CapitalWar::follow(shown);
    refreshOn({CAPITAL_WAR_CHANGED, CPT_WAR_RFSH_D, INFO_CHANGED, BRIEF_CHAT});
    shown.on(CAPITAL_WAR_ARRIVAL, [this](const Json& hero) { announce(CapitalWar::hero(hero.as<int>())); });
    isOn = Capital::phase() == Capital::Phase::War;
    shown.on(CPT_WAR_RFSH_D, [this](const Json&) {
      if (std::exchange(isOn, Capital::phase() == Capital::Phase::War) && !isOn) close();
    });
    shown.on(PROCESS_ACTIVE, [this](const Json&) { CapitalWar::follow(shown); });          // a phone has slept through what was told
    shown.every(1, [this] { drawStates(); });
    refresh();
  }
  void closed() override { ask(life, Request("leaveCenter").wait(Wait::Quiet)); }

  // ---- What it shows

  void refresh() override {
    drawEdges();
    drawReport();
    cells.clear();
    for (const int id : kBases) {
      const auto known = CapitalWar::bases().find(id);
      const Widget cell = ui[partOf(id)];
      drawBase(cell, known == CapitalWar::bases().end() ? WarBase{.id = id} : known->second);
      drawHeroes(cell["seats"], id);
    }
    drawResting();
    drawOrders();
  }

  void drawEdges() {
    const Json level = CapitalWar::level();
    ui["lbl_title"].text(level ? tr("Lv.{1} 皇城血战", {level["level"]}) : "");
    if (std::exchange(end, Capital::end()) != Capital::end()) countdown(shown, ui["time_count"], {.end = end});
    ui["gold_num"].text(std::to_string(getItemNum(GOLD)));
    for (const int troop : {SoldierType::FOOT, SoldierType::ARCHER, SoldierType::RIDER}) {
      const int64_t count = SoldierOperate::getSoldierNum(troop);
      ui[fmt::format("mlt_{}", troop)].show(count >= 0).text(numberFormat(count));
    }
    const Widget brief = ui["pnl_brief"];
    write(brief, oneLine(MainBtnBar::briefChat(), brief.size().width), kLeft);
  }

  void drawReport() const {
    const CapitalWar::Fight& fight = CapitalWar::lastFight();
    ui["pnl_report"].show(static_cast<bool>(fight.row));
    if (fight.row) drawWarReport(ui["pnl_report"], fight.row, fight.time);
  }

  void drawHeroes(const Widget& seats, int base) {         // in one line, within the field
    std::vector<WarHero> here;
    for (const WarHero& hero : CapitalWar::heroes())
      if (hero.base() == base) here.push_back(hero);
    fillList(seats, "cw_hero", here, [this](const Widget& cell, const WarHero& hero) {
      drawFace(cell, hero.id(), hero.soldiers() <= 0);
      cell["info"].text(stateOf(hero));
      cell.onTap([this, id = hero.id()] { choose(id); });
      cells[hero.id()] = cell;
    });
    const float half = seats.size().width / 2, at = ui[partOf(base)].place().x;
    seats.place({std::clamp(at, half, std::max(half, kWide - half)) - at, seats.place().y});
  }

  void drawResting() const {                               // at home, and free to come
    std::vector<int> resting;
    for (const int id : HeroOperate::ids(Duty::Army))
      if (!CapitalWar::hero(id) && HeroOperate::getHeroByHid(id).errand() == 0) resting.push_back(id);
    ui["btn_jion"].grey(resting.empty());
    fillList(ui["hero_rest"], "cw_hero", resting, [](const Widget& cell, int id) {
      drawFace(cell, id, false);
      cell["info"].text(tr("点我参战"));
      cell.onTap(Capital::sendHeroes);
    });
  }

  void drawStates() const {                                // they count down
    for (const auto& [id, cell] : cells) cell["info"].text(stateOf(CapitalWar::hero(id)));
  }

  // ---- Orders

  void choose(int hero) {
    chosen = hero;
    const WarHero told = CapitalWar::hero(hero);
    if (told) sayPlace(told);
    if (told && told.soldiers() <= 0) {
      chosen = 0;
      rescue(shown, told);
    }
    drawOrders();
  }

  // Above the darkened field the chosen hero and the bases that he can reach are drawn once more. While he can do the same, the buttons stay:
  // a finger may lie on one.
  void drawOrders() {
    const WarHero hero = CapitalWar::hero(chosen);
    const bool canGo = hero.soldiers() > 0;                // he may have lost the last ones meanwhile
    const std::vector<WarOrder> now = canGo ? ordersAt(hero.base(), Uinfo::getUState(), CapitalWar::bases()) : std::vector<WarOrder>();
    const Widget layer = ui["map_up"];
    if (std::exchange(offeredTo, hero.id()) != hero.id() || now != orders) {
      orders = now;
      layer.clear();
      for (const WarOrder& order : orders)
        if (order.kind != WarOrder::Duel) raise(ui[partOf(order.base)])["seats"].hide();
      if (const Widget cell = cells[hero.id()]) raise(cell);
      for (const WarOrder& order : orders) layer.add(buttonFor(order));
    }
    ui["pnl_atk_btn"].show(canGo);
    if (canGo) layer["cw_hero"]["info"].text(stateOf(hero));
    for (const WarOrder& order : orders)
      if (order.kind != WarOrder::Duel) drawBase(layer[partOf(order.base)], CapitalWar::bases().at(order.base));
  }

  Widget raise(const Widget& from) const {
    const NodePtr copy = from.node()->copy();
    const Widget layer = ui["map_up"];
    copy->setSlot({});
    layer.add(copy);
    copy->setPosition(layer.node()->toLocal(from.node()->parent()->toWorld(from.place())));
    return Widget(copy);
  }

  NodePtr buttonFor(WarOrder order) {
    constexpr float kBelow = 60, kBelowHero = 136;
    const WarOrderLook& look = lookOf(order.kind);
    const NodePtr button = layouts::make("war_order");
    layouts::setStyle(*button, look.style);
    const Widget made(button);
    made.text(tr(look.caption)).place(ui[partOf(order.base)].place() - Point{0, order.kind == WarOrder::Duel ? kBelowHero : kBelow});
    made["price_tag"].show(look.price > 0);
    made["price"].text(std::to_string(look.price));
    made.onTap([this, order] { give(shown, CapitalWar::hero(chosen), order, [this] { choose(0); }); });
    return button;
  }

  // ---- What heroes call out

  void announce(const WarHero& hero) {
    if (hero.place() > 0 && hero.base() >= WarBase::kCapital) say(hero.id(), tr("第{1}位上阵", {hero.place()}));
  }

  void sayPlace(const WarHero& hero) {
    const int id = hero.id();
    if (hero.base() <= WarBase::kCapital) return say(id, tr("整装待发！"));
    const auto fights = [this, id](const Reply&) { say(id, tr("鏖战中...")); };
    ask(shown, Request("getCenterWarHeroSeq", hero.entry()).refused(fights),
        [this, id](const Reply& reply) { say(id, tr("第{1}位上阵", {reply.el(2).whole()})); });
  }

  void say(int hero, const std::string& text) {
    constexpr float kAbove = 92, kHalf = 85;
    refresh();                                             // he may have just come
    const Widget cell = cells[hero], layer = ui["map_talk"];
    if (!cell) return;
    const std::string name = fmt::format("of {}", hero);
    if (const NodePtr before = layer.node()->child(name)) before->remove();
    const NodePtr bubble = layouts::make("bubble_cpt_hero");
    bubble->setName(name);
    write(Widget(bubble)["text_layer"], runs("{1}", {kBlack}, {text}, 20), kCentred);
    layer.add(bubble);
    const Point at = layer.node()->toLocal(cell.node()->toWorld({cell.size().width / 2, kAbove}));
    bubble->setPosition({std::clamp(at.x, kHalf, kWide - kHalf), at.y});
    bubble->setCascade(true, false);
    bubble->setOpacity(100);
    bubble->run(sequence(fadeIn(0.2), wait(1), fadeOut(0.5), call([bubble = bubble.get()] { bubble->remove(); })));
  }

  int chosen = 0;                                          // the hero who waits for an order
  int offeredTo = 0;                                       // whom the buttons are for
  std::vector<WarOrder> orders;
  int64_t end = -1;                                        // that the clock shows
  bool isOn = false;                                       // the war, when it was last looked at
  std::map<int, Widget> cells;                             // of the heroes at the bases
};
const DialogEntry<WarField> entry{"capital_war_adv", {.layout = "capital_war_adv", .full = true}};

}  // namespace
