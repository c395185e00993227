// Heroes are chosen for an attack: who goes and in which order, what it costs, and how long the way is.
#include <set>

#include "game/config/lookups.h"
#include "game/core/amount.h"
#include "game/core/flow.h"
#include "game/core/memo.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/heroes/line_up.h"
#include "game/heroes/refill.h"
#include "game/items/remedy.h"
#include "game/march/attack_kinds.h"
#include "game/march/attack_slot.h"
#include "game/march/bandit_task.h"
#include "game/march/left_menu.h"
#include "game/march/target_panel.h"
#include "game/net/ask.h"
#include "game/player/hero_operate.h"
#include "game/player/lord.h"
#include "game/player/march_food.h"
#include "game/player/march_time.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/player/soldier_operate.h"
#include "game/player/stamina.h"
#include "game/shell/game_ui.h"
#include "game/state/state_look.h"
#include "game/ui/effects.h"
#include "game/ui/help_id.h"
#include "game/ui/hold.h"
#include "game/ui/managers.h"
#include "game/ui/menu.h"
#include "game/world/land_question.h"

namespace {

// Both numbers are tied to the layout's slot_ and kind_ names, which count from 1. kWays must also
// fit kWarWays, which drawWays() indexes with it.
constexpr int kSlots = 4, kWays = 3;

// Outlives the dialog: sendThem() keeps the order of the heroes here, and lineUp() sorts by it the
// next time.
struct State {
  Scope& session;
  LastOrder last{};
};
SessionState<State> my;

Runs word(const char* text) { return runs(text, {DarkWindowTxtColor::CUSTOM}); }

// The constructor connects the touches; open() clears what belongs to one attack and asks for
// target, heroes and, for a city war, the prices. These answers can come in different orders, so
// refresh() draws what is known so far and is called again after each change.
class AttackSetUp : public Dialog {
 public:
  AttackSetUp() {
    for (int slot = 1; slot <= kSlots; ++slot) {
      const AttackSlot::Ears ears{
          .chosen = [this, slot] { toggle(slot); }, .up = [this, slot] { moveUp(slot); }, .refill = [this, slot] { refillAt(slot); }};
      slots.emplace_back(shown, ui[fmt::format("slot_{}", slot)], ears);
    }
    for (int each = 1; each <= kWays; ++each)
      for (const char* part : {"btn_chose", "img_type"}) ui[fmt::format("kind_{}", each)][part].onTap([this, each] { chooseWay(each); });
    ui["btn_cancel"].onTap([this] { close(); });
    ui["btn_cfm"].onTap([this] { confirm(); });
    ui["btn_chooseAtkGeneral"].onTap([this] { goToHall(); });
    ui["btn_atk_type"].onTap([this] { chooseMode(); });
  }

 private:
  // The kind, its {land, group}, and what follows. From the hall of worthies also the way to a city war that he had chosen.
  void open(const Args& given) override {
    const Json about = given.el(2);
    order = {.kind = given.el(1).as<AttackKind>(),
             .land = about["land"],
             .group = about["group"],
             .begins = about["begins"].whole(),
             .done = [done = given.call(3)] { done({}); }};
    // 0 means not chosen yet; for a city war refresh() then offers the three ways before the
    // heroes.
    way = about["way"].as<int>();
    wars = {};
    target = {};
    line = LineUp();
    going.clear();
    isReady = false;
    help(order.kind == AttackKind::Camp ? HelpID::WILD_ENEMY : 0);
    refreshOn({EventName::HERO_CHANGED, EventName::RESOURCE_INFO_UPDATED});
    findTarget();
    refresh();
    // The result is ignored: the line-up is made from the heroes at hand even if fetching them
    // failed.
    refetch(shown, {InfoType::HERO}, [this](bool) { lineUp(); });
    if (order.kind == AttackKind::CityWar) askForWars();
  }

  void refresh() override {
    const AttackRules rules = rulesOf(order);
    const bool choosesWay = order.kind == AttackKind::CityWar && way == 0;
    title({tr(rules.title)});
    ui["btn_cfm"].text(tr(rules.go));
    highlight(ui["btn_cfm"], ButtonEffect::RECT6,
              order.kind == AttackKind::Camp && target.land.type() == LandType::BANDITS && taskWantsBandits(target.land.level()));
    ui["pnl_hero"].show(isReady && !choosesWay);
    ui["pnl_cw_type"].show(wars && choosesWay);
    if (ui["pnl_cw_type"].shown()) drawWays();
    // Comes before the button is greyed, because drawHeroes() takes out heroes who can no longer
    // go and goers() reads what is left.
    if (isReady) drawHeroes();
    ui["btn_cfm"].grey(isReady && goers().empty());
    drawCost(rules.cost);
  }

  // ---- Where to

  void findTarget() {
    ui["pnl_tgt_info"].hide();
    // For these two kinds no target is shown, and target stays as open() has left it.
    if (order.kind == AttackKind::CityWarJoined || order.kind == AttackKind::WorldBoss) return;
    if (order.kind != AttackKind::StateWar) return aimAt({order.land});
    // The land of a state war's order describes the war, so the place itself is asked for by its
    // aim_pos. If nothing is found, the panel stays hidden.
    askLands(shown, {.fields = {Spot::of(order.land["aim_pos"])}}, [this](const std::vector<Land>& found) {
      if (!found.empty()) aimAt(found.front());
    });
  }
  // In a city war this runs before the prices are asked for, so drawWays() already finds the
  // length of the way. The cost is drawn again because food depends on the target.
  void aimAt(const Land& land) {
    target = attackTarget(order, land);
    drawTarget(ui["pnl_tgt_info"].show(), target);
    drawCost(rulesOf(order).cost);
  }

  // ---- Who goes

  Hero heroOf(int id) const {
    Hero hero = HeroOperate::getHeroByHid(id);
    if (hero && order.kind == AttackKind::WorldBoss) {     // against him all can fight, with all their soldiers
      hero.row.set("in_attack", 0);
      hero.row.set("h_blood", hero.maxSoldiers());
    }
    return hero;
  }
  bool canGo(int id) const { return statusOf(heroOf(id)) == HERO_STATU::FREE; }
  // Takes the order from line, since going is a set sorted by id. With 12, 7, 9 in line and 7 and
  // 12 going, the result is 12, 7, and that is how they are sent.
  std::vector<int> goers() const {
    std::vector<int> all;
    for (const int id : line.heroes())
      if (going.contains(id)) all.push_back(id);
    return all;
  }
  int64_t soldiers() const {
    int64_t all = 0;
    for (const int id : goers()) all = plus(all, heroOf(id).soldiers());
    return all;
  }

  void lineUp() {
    std::vector<int> heroes = HeroOperate::ids(Duty::Army);
    // Sorted before the cut to four, because the order decides who gets a slot at all.
    my->last.sort(heroes);
    heroes.resize(std::min<size_t>(heroes.size(), kSlots));
    line = LineUp(heroes);
    isReady = true;
    chooseAsUsual();
  }
  void chooseAsUsual() {
    std::vector<int> free = line.heroes();
    std::erase_if(free, [this](int id) { return !canGo(id); });
    // With the single mode on, the first hero with full soldiers goes, or the first who can go if
    // nobody is full. This is just the default: toggle() still lets the player add others.
    if (onlyOne.flag() && !free.empty()) {
      const auto full = std::ranges::find_if(free, [this](int id) { return heroOf(id).soldiers() >= heroOf(id).maxSoldiers(); });
      free = {full == free.end() ? free.front() : *full};
    }
    // Adds to those already going and removes nobody, so chooseMode() clears going itself when it
    // switches to one hero.
    going.insert(free.begin(), free.end());
    refresh();
  }
  void chooseMode() {
    const auto take = [this](int chosen) {
      onlyOne.set(chosen == 1);
      if (chosen == 1) going.clear();
      // Tested before chooseAsUsual() adds anybody, so the message appears only if all four were
      // going already.
      if (going.size() == kSlots) tell(Tell::Toast, runs("本次战斗最大出击武将数为|{1}|人！", {kWhite, Colors::GOLD, kWhite}, {kSlots}));
      chooseAsUsual();
    };
    openMenu(shown, ui["btn_atk_type"], {.lines = {kModes[0], kModes[1]}, .chosen = onlyOne.flag() ? 1 : 2, .take = take});
  }

  void drawHeroes() {
    std::vector<int> heroes = line.heroes();
    // A hero may have changed his duty since the line-up was made, so line is built anew without
    // him, and the slots behind him move up.
    std::erase_if(heroes, [](int id) { return HeroOperate::getHeroByHid(id).duty() != Duty::Army; });
    line = LineUp(heroes);
    std::erase_if(going, [this](int id) { return !canGo(id); });
    int place = 0;
    for (size_t slot = 0; slot < slots.size(); ++slot) {
      const int id = slot < heroes.size() ? heroes[slot] : 0;
      // Counts just the heroes who go: with slots 1 and 3 chosen they show places 1 and 2, and the
      // others get 0.
      slots[slot].show(heroOf(id), going.contains(id) ? ++place : 0);
    }
    ui["lbl_atk_type"].text(tr(onlyOne.flag() ? kModes[0] : kModes[1]));
  }

  // Slots count from 1 and the list from 0. An empty slot gives 0 as its hero.
  int heroAt(int slot) const { return slot <= std::ssize(line.heroes()) ? line.heroes()[static_cast<size_t>(slot) - 1] : 0; }
  void toggle(int slot) {
    const int id = heroAt(slot);
    // erase() tells whether he was going. If so, he is now out; if not, he joins, provided he is
    // free.
    if (!going.erase(id) && canGo(id)) going.insert(id);
    refresh();
  }
  void moveUp(int slot) {
    line.moveUp(static_cast<size_t>(slot));
    refresh();
  }
  void refillAt(int slot) {
    const int id = heroAt(slot);
    // A hero in this status can't be refilled here, so the player is taken to the list of heroes
    // in the left menu instead.
    if (statusOf(heroOf(id)) == HERO_STATU::IN_CLT) {
      close();
      GameUI::switchUI("MapModNext");
      return LeftMenu::turnTo(LeftMenu::Page::Heroes);     // there he is listed
    }
    // Once refilled he is chosen at once, if nothing else holds him back.
    refill(shown, heroOf(id), {.screen = UI_TYPE::MOD_ATK_CFG, .done = [this, id] {
                                 if (canGo(id)) going.insert(id);
                                 refresh();
                               }});
  }
  void goToHall() {
    close();
    // Passes on the same keys that open() reads, so that the order and the chosen way survive the
    // detour through the hall.
    openDialog("HeroStore", Json(), order.kind, "setBattleGeneral",
               Json::map({{"land", order.land}, {"group", order.group}, {"begins", order.begins}, {"way", way}}), order.done);
  }

  // ---- What it costs

  int64_t food() const {
    const int64_t all = soldiers();
    // Nobody chosen means no food, which lets confirm() pass its food check and go on to say that
    // heroes are missing.
    if (all == 0 || target.land.type() == LandType::SNOWMAN) return 0;
    return marchFood(battle_getDtTime(target.land.castleId(), {}, target.land.type()), all);
  }
  // The soldiers are shown for every kind; food or stamina is added behind them as the rules say.
  // For a city war the price may come in tokens, so the word follows the item that warCost()
  // returns.
  void drawCost(AttackRules::Cost cost) const {
    constexpr float kSize = 25;
    Runs text = runs("出征兵力:|{1}", {DarkWindowTxtColor::CUSTOM, kWhite}, {soldiers()}, kSize);
    const auto add = [&text](const char* what, const Item& item) {
      text = text + Runs{{.text = "   ", .size = kSize}} + word(what) + costRuns({item}, {.size = kSize, .need = kWhite});
    };
    if (cost == AttackRules::Cost::Food) add("消耗粮草:", {FOOD, food()});
    if (cost == AttackRules::Cost::Stamina) {
      const Item price = warCost(way, wars);
      add(price.id == STAMINA ? "消耗体力:" : "消耗城战令:", price);
    }
    write(ui["pnl_hero"]["pnl_lb_info"], text, kCentred);
  }

  void askForWars() {
    Request question("getChiefAtkUserGroupTiliCostInfo");
    question.failed([this] { close(); });
    ask(shown, std::move(question), [this](const Reply& reply) {
      // An empty answer still has to count as an answer, because refresh() shows the ways only
      // when wars is set.
      wars = reply.el(2) ? reply.el(2) : Json::map();
      refresh();
    });
  }
  void drawWays() const {
    const std::string own = fmt::format("world/army-{}.png", stateLook(Uinfo::getUState()).animation);
    for (int each = 1; each <= kWays; ++each) {
      const Widget cell = ui[fmt::format("kind_{}", each)];
      const Item price = warCost(each, wars);
      const std::optional<int64_t> time = warTime(each, target.path.seconds);
      cell["lbl_desc"].text(tr(kWarWays[each - 1].title));
      cell["lbl_tili_title"].text(tr(price.id == STAMINA ? "体力" : "城战令"));
      cell["lbl_tili"].text(fmt::format("x{}", price.count));
      // A way that is too far shows a time of 0 under its mask, and chooseWay() ignores a tap on
      // it.
      cell["lbl_time"].text(timeText(time.value_or(0), TimeText::ShortClock));
      cell["mask_shutdown"].show(!time);
      for (int army = 1; army <= kWays; ++army) cell[fmt::format("army_{}", army)].show(army <= each).picture(own);
    }
    write(ui["pnl_cw_type"]["pnl_lb_info"],
          word("·三种城战胜利均可击飞敌城；") + Runs{{.text = "\n"}} + word("·三种城战胜利能抢夺的敌城资源和人口数量相同；") + Runs{{.text = "\n"}} +
              word("·奔袭战、远征战行军结束前，发起者可求助其他玩家增援；"),
          kCentred);
  }
  void chooseWay(int chosen) {
    const Item price = warCost(chosen, wars);
    if (!warTime(chosen, target.path.seconds)) return;
    // Tokens need no check, as warCost() names them only when he has enough. If stamina is short,
    // checkTili() gets this same choice to repeat, and price and distance are then worked out
    // afresh.
    if (price.id == STAMINA && !PlayerInfo::checkTili(shown, price.count, [this, chosen] { chooseWay(chosen); })) return;
    way = chosen;
    refresh();
  }

  // ---- They go

  void confirm() {
    // Food is checked before the heroes are counted, and the boss skips all the questions. If
    // nobody goes, one hero with too few soldiers is enough to change the advice from choosing to
    // refilling.
    const std::vector<int> heroes = goers();
    const Source source{.screen = UI_TYPE::MOD_ATK_CFG, .item = FOOD, .way = WAY_TYPE::ATTACK_WILD};
    if (rulesOf(order).needsFood && !checkRes({{FOOD, food()}}, source)) return tell(Tell::Toast, runs("粮草不足"));
    if (heroes.empty()) {
      const bool areWeak = std::ranges::any_of(line.heroes(), [this](int id) { return statusOf(heroOf(id)) == HERO_STATU::LOW_BLOOD; });
      return tell(Tell::Toast, runs(areWeak ? "请给武将补兵" : "请选择出击武将"));
    }
    if (order.kind == AttackKind::WorldBoss) return sendThem();
    // Each step goes on by calling next, so a question that isn't confirmed ends the chain and
    // nothing is sent. Filling up comes before askIfFew(), which then asks only about those who
    // are still not full.
    play(shown, {[this](const Fn& next) { askIfLate(next); }, [this](const Fn& next) { fillUp(next); }, [this](const Fn& next) { askIfFew(next); },
                 [this](const Fn& next) { askForPeace(next); }, [this](const Fn&) { sendThem(); }});
  }

  void askIfLate(const Fn& next) {
    // With the war at 1000 and the time at 900, a way of 100 seconds is in time and one of 150
    // raises the question. 0 means that no beginning is known.
    if (order.begins == 0 || getSvcTime() + target.path.seconds <= order.begins) return next();
    yesno(shown, {.text = runs("路途太远，大军赶到时战斗已经结束，是否依然出征？")}, next);
  }

  std::vector<int> notFull() const {
    std::vector<int> all = goers();
    std::erase_if(all, [this](int id) { return heroOf(id).soldiers() >= heroOf(id).maxSoldiers(); });
    return all;
  }
  void fillUp(const Fn& next) {
    constexpr double kCounting = 0.5;
    refillAll(shown, goers(), [this, next](bool anybody) {
      if (!anybody) return next();
      // The hold on touches lives in the delayed call, so the player can't change the choice in
      // the half second before the next step.
      shown.after(kCounting, [next, hold = holdTouches()] { next(); });
    });
  }
  void askIfFew(const Fn& next) {
    const std::vector<int> heroes = notFull();
    if (heroes.empty()) return next();
    yesno(shown, {.text = runs("{1}兵力未满，是否依然出征？", {}, {ConfigData::getHeroName(heroes.front())})}, next);
  }
  void askForPeace(const Fn& next) {
    const char* const question = rulesOf(order).endsPeace;
    // rulesOf() gives no question to defenders or to kinds that leave protection alone; a
    // protection that has run out needs none either.
    if (!question || getSvcTime() >= Uinfo::getProtectTs()) return next();
    yesno(shown, {.text = runs(question)}, next);
  }
  void sendThem() {
    // Read again and not handed on from confirm(), since the heroes may have been refilled or
    // changed during the questions. Their order is remembered even if the server then refuses.
    const std::vector<int> heroes = goers();
    my->last.keep(heroes);
    send(shown, order, LineUp(heroes).text(), way, [this] { close(); });
  }

  // The first entry is the single mode. The menu counts its lines from 1, so chosen == 1 in
  // chooseMode() means this entry.
  static constexpr const char* kModes[] = {"默认单武将", "默认多武将"};
  AttackOrder order{};
  Target target{};
  int way = 0;                                             // to a city war, from 1
  Json wars{};                                             // see warCost()
  std::vector<AttackSlot> slots;
  LineUp line;                                             // all who could go
  // Says who goes but not in which order; the order is in line.
  std::set<int> going;
  bool isReady = false;                                    // the server has told how they are
  Memo onlyOne{"march_with_one", Keep::Role};
};
const DialogEntry<AttackSetUp> entry{
    "ModAtkCfg",
    {.layout = "ModAtkCfg",
     .title = "{1}",
     .help = HelpID::WILD_ENEMY,
     .full = true,
     .sample = {AttackKind::Camp,
                Json::map({{"land", Json::map({{"land_type", 201}, {"land_lv", 6}, {"pos_x", 264}, {"pos_y", 255}, {"castle_id", 1264255}})}})}}};

}  // namespace
