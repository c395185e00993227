// Pills that raise a hero: so many at once, or one after the other while a finger holds the button.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/amount.h"
#include "game/core/session.h"
#include "game/heroes/hero_face.h"
#include "game/heroes/hero_level.h"
#include "game/heroes/hero_strip.h"
#include "game/items/spend.h"
#include "game/player/hero_operate.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/ui/count_steps.h"
#include "game/ui/managers.h"
#include "game/ui/touch.h"

namespace {

int64_t priceOf(const Pill& pill) { return ConfigData::find("shop", pill.item, 1)["price"].whole(); }

// The server sells those that he lacks.
Request feed(const Pill& pill, int64_t count, int hero) {
  const auto fetch = [hero](const Reply&) {                // his new values, and the gold that it took
    HeroOperate::refreshOneHeroFromServer(hero);
    refetch(session(), {InfoType::ITEM, InfoType::PLAYER});
  };
  return Request("useItem", pill.item, count, hero).tell(Tell::Toast).store(spent({{pill.item, count}})).store(gained(2, Show::None)).store(fetch);
}

// What both dialogs have: the hero, all others at the thumb, and the three kinds of pills.
class PillDialog : public Dialog {
 protected:
  PillDialog() : cells(renewCells(ui["pills"], "UseItem_hero_exp_c", std::size(kPills))), strip(ui["strip"], [this](int hero) { begin(hero); }) {
    for (size_t kind = 0; kind < cells.size(); ++kind) {
      cells[kind]["lbl_exp"].text(tr("经验+{1}", {kPills[kind].exp}));
      cells[kind].onTap([this, kind] {
        chosen = kind;
        start();
      });
    }
  }

  void enter(int hero) {
    const std::vector<int> all = allHeroes();
    if (all.empty()) {
      tell(Tell::Toast, runs("没有可用的武将"));
      return close();
    }
    risen.reset();
    refreshOn({EventName::HERO_CHANGED, EventName::INFO_CHANGED});
    shown.on(EventName::PLAYER_LV_UP, [this](const Json&) { start(); });     // there is more room now
    begin(std::ranges::count(all, hero) ? hero : all.front());
    strip.scrollToChosen();
  }

  virtual void start() = 0;                                // another hero or another kind of pills

  void closed() override {                                 // who has risen may stand elsewhere in his list
    if (risen) refetch(session(), {HeroOperate::listOf(*risen)});
  }

  Request meal(int64_t count, std::function<void(bool ok)> then) {
    return feed(pill(), count, id).ended(shown.guard([this, before = hero().level(), then = std::move(then)](bool ok) {
      if (hero().level() > before) risen = hero().duty();
      then(ok);
    }));
  }

  void warn(int64_t count) const {                         // that some of it is lost, or that he is at the end
    const HeroLevel now = HeroLevel::of(hero());
    const int lord = Uinfo::getPlayerLv();
    const int64_t exp = count * pill().exp, room = now.room(lord);
    if (room == 0 || exp > room)
      tell(Tell::Toast, runs("武将等级不得高于主公"));
    else if (now.after(exp, lord).level >= UserConfig::MAX_LEVEL)
      tell(Tell::Toast, runs("该武将已是最高级"));
  }

  void drawHero(const HeroLevel& level) {
    ::drawHero(ui["hero"], faceOf(hero()));
    drawAbove(ui["hero_above"], hero());
    ui["lbl_name"].text(ConfigData::getHeroName(id)).color(Colors::hero(level.quality));
    ui["lbl_lv"].text(fmt::format("Lv.{}", level.level));
    ui["bar_exp"].percent(level.percent());
    strip.show(allHeroes(), id);
  }
  void drawPercent(const HeroLevel& level) const { ui["lbl_percent"].text(fmt::format("{}%", static_cast<int>(level.percent()))); }

  void drawPills(int64_t used) const {                     // of the chosen kind
    for (size_t kind = 0; kind < cells.size(); ++kind) {
      const int item = kPills[kind].item;
      drawItem(cells[kind]["cell"], {item, std::max<int64_t>(0, getItemNum(item) - (kind == chosen ? used : 0))}, {.tip = false});
      cells[kind]["chosen"].show(kind == chosen);
    }
  }

  Hero hero() const { return HeroOperate::getHeroByHid(id); }
  const Pill& pill() const { return kPills[chosen]; }

  std::vector<Widget> cells;
  size_t chosen = 0;
  int id = 0;

 private:
  void begin(int hero) {
    id = hero;
    start();
  }
  HeroStrip strip;
  std::optional<Duty> risen;
};

class PillsByNumber : public PillDialog {
 public:
  PillsByNumber() {
    ui["btn_use"].onTap([this] { use(); });
    ui["shade"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {                  // with a kind of pills, or with nothing and a hero
    chosen = 0;
    enter(Hero{given.el(2)}.id());
  }

  void start() override {
    constexpr int64_t kMost = 999;
    const int64_t room = HeroLevel::of(hero()).room(Uinfo::getPlayerLv()), all = (room + pill().exp - 1) / pill().exp;
    steps.start(std::min(all, kMost), std::min<int64_t>(all, 1));
    recount();
  }

  void recount() {
    warn(steps.count());
    refresh();
  }

  void refresh() override {
    if (!hero()) return close();                           // he has left the player
    const HeroLevel now = HeroLevel::of(hero()), reached = now.after(steps.count() * pill().exp, Uinfo::getPlayerLv());
    drawHero(reached);
    if (reached.level > now.level) ui["lbl_lv"].text(fmt::format("Lv.{} → Lv.{}", now.level, reached.level));    // he isn't there yet
    drawPercent(reached);
    drawPills(steps.count());
    ui["btn_use"].text(missing() > 0 ? "" : tr("使用")).grey(steps.count() == 0);
    ui["pnl_gold"].show(missing() > 0);
    ui["lbl_gold"].text(std::to_string(times(missing(), priceOf(pill()))));
  }

  int64_t missing() const { return std::max<int64_t>(0, steps.count() - getItemNum(pill().item)); }

  void use() {
    if (steps.count() == 0) return recount();              // it says why
    const int64_t price = times(missing(), priceOf(pill()));
    const Runs question = price > 0 ? runs("当前经验丹数量不足，需要额外花费{1}元宝进行购买", {}, {price}) : Runs();
    const auto eaten = [this](bool ok) {
      if (ok) start();
    };
    spend(shown, {.question = {.text = question, .skip = &noQuestion}, .shortage = Shortage::Server},
          [this, eaten] { ask(shown, meal(steps.count(), eaten)); });
  }

  CountSteps steps{ui, [this] { recount(); }};
  Memo noQuestion{shown};
};
const DialogEntry<PillsByNumber> byNumber{"UseItem_hero_exp", {.layout = "UseItem_hero_exp", .sample = {14009}}};

class PillsHeld : public PillDialog {
 public:
  PillsHeld() {
    for (const Widget& cell : cells) {
      onHold(cell["btn_one"], [this] { step(); }, 0.5, [this] { release(); });
      cell["btn_buy"].onTap([this] { buy(); });
    }
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {
    used = 0;
    enter(Hero{given.el(1)}.id());
  }

  void start() override {
    warn(1);
    refresh();
  }

  void refresh() override {
    if (!hero()) return close();
    const HeroLevel now = level(), next = now.after(pill().exp, Uinfo::getPlayerLv());
    const bool rises = next.level > now.level, isFull = now.room(Uinfo::getPlayerLv()) == 0;
    drawHero(now);
    drawPercent(next);
    drawPills(used);
    ui["bar_add"].percent(rises ? 100 : next.percent());
    ui["lbl_up"].show(rises).text(tr("可升至{1}级", {next.level}));
    for (size_t kind = 0; kind < cells.size(); ++kind) {
      const bool holds = used > 0 || getItemNum(kPills[kind].item) > 0;    // the button stays under the finger
      cells[kind]["btn_one"].show(kind == chosen && holds);
      cells[kind]["btn_buy"].show(kind == chosen && !holds).grey(isFull);
      cells[kind]["btn_buy"]["lbl_price"].text(std::to_string(priceOf(kPills[kind])));
    }
  }

  HeroLevel level() const { return HeroLevel::of(hero()).after(used * pill().exp, Uinfo::getPlayerLv()); }

  void step() {                                            // only counted; the server hears of all together
    if (ended) return;
    const bool isFull = level().level >= std::min<int>(Uinfo::getPlayerLv(), UserConfig::MAX_LEVEL), isShort = getItemNum(pill().item) <= used;
    ended = isFull || isShort;
    if (ended) return tell(Tell::Toast, runs(isShort ? "道具数量不足" : "英雄已满级"));
    ++used;
    refresh();
  }
  void release() {
    ended = false;
    if (used > 0) ask(shown, mealOf(used));
  }
  Request mealOf(int64_t count) {
    return meal(count, [this](bool) {
      used = 0;
      start();
    });
  }

  void buy() {
    if (HeroLevel::of(hero()).room(Uinfo::getPlayerLv()) == 0) return warn(1);            // he would pay for nothing
    const int64_t price = priceOf(pill());
    const Question question{.text = runs("您将花费{1}元宝升级{2},是否继续?", {}, {price, ConfigData::getHeroName(id)}), .skip = &noQuestion};
    Request request = purchase(pill().item, Show::None, noQuestion.flag() ? 0 : 1).wait(Wait::Block);
    request.store([meal = mealOf(1)](const Reply&) { ask(session(), meal); });
    spend(shown, {.cost = gold(price), .question = question}, request);
  }

  int64_t used = 0;                                        // while the finger is down, and until the answer
  bool ended = false;                                      // this hold; it has said why
  Memo noQuestion{shown};
};
const DialogEntry<PillsHeld> held{"UseItem_heroDown_exp", {.layout = "UseItem_heroDown_exp", .sample = {Json::map({{"h_id", 2000201}})}}};

}  // namespace
