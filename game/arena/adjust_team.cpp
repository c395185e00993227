// A line-up of the arena: who fights, in which order. Heroes change their places by dragging; all others wait below.
#include "engine/touch.h"
#include "game/arena/arena.h"
#include "game/battle/log.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/heroes/duty.h"
#include "game/heroes/hero_types.h"
#include "game/net/ask.h"
#include "game/player/hero_operate.h"
#include "game/player/player_events.h"
#include "game/ui/countdown.h"
#include "game/ui/hold.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

constexpr size_t kPlaces = 3;

class BattleArenaAdjustTeam : public Dialog {
 public:
  BattleArenaAdjustTeam() : places(renewCells(ui["pnl_hero_up"], "arena_hero", kPlaces)) {
    for (size_t place = 1; place <= kPlaces; ++place) {
      const Widget& cell = places[place - 1];
      cell.onTap([this, place] {
        if (place > order.heroes().size()) tell(Tell::Toast, runs("请点击上方武将进行上阵操作"));
      });
      cell["hero"].node()->listen(dragging(place));
    }
    ui["btn_challenge"].onTap([this] { save([this] { challenge(); }); });
  }

 private:
  bool attacks() const { return duty == Duty::ArenaAttack; }

  void open(const Args& given) override {                  // which line-up; to attack, also whom
    duty = given.el(1).as<Duty>();
    rival = {given.el(2)};
    order = LineUp(HeroOperate::ids(duty));
    ui["lbl_tip"].text(tr(attacks() ? "选择以下武将可替换攻击武将" : "选择以下武将可替换防守武将"));
    ui["img_defense"].show(!attacks());
    for (const char* part : {"pnl_other", "stamp", "foot", "lbl_zhanliScore"}) ui[part].show(attacks());
    ui["lbl_defense_score"].show(!attacks());
    ui["img_power"].picture(attacks() ? "look/buff-attack.png" : "look/buff-defence.png");
    countdown(shown, {}, {.end = standing().rested}, [this] { refresh(); });
    showRival({});
    if (attacks())
      ask(shown, Request("getPersonalArenaTargetHero", rival.uid()).tell(Tell::Toast), [this](const Reply& reply) { showRival(reply.el(2)); });
    shown.on(EventName::DIALOG_CLOSE, [this](const Json& name) {
      if (name.text() == "HeroDetail") fetchPower(shown);  // whatever was done to him there
    });
    refreshOn({EventName::STANDING_CHANGED, EventName::HERO_CHANGED});
    refresh();
  }
  void closed() override { letGo(); }
  void back() override {
    save([] {});
    fetchStanding(session());
    close();
  }

  // ---- What is seen

  void showRival(const Json& heroes) {
    ui["lbl_oth_zhanli"].text(countText(rival.defence()));
    std::vector<Json> all(kPlaces);
    for (size_t place = 0; place < kPlaces; ++place) all[place] = heroes.el(static_cast<int>(place) + 1);
    fillList(ui["list_oth_team"], "arena_hero", all, [](const Widget& cell, const Json& hero) { drawArenaHero(cell, hero); });
  }

  void refresh() override {
    ui["btn_challenge"].grey(standing().left == 0 || standing().rested > getSvcTime());
    ui["lbl_zhanliScore"].text(countText(standing().attack));
    ui["lbl_defense_score"].text(countText(standing().defence));
    for (size_t place = 0; place < kPlaces; ++place) drawArenaHero(places[place], heroAt(place), true);
    std::vector<Hero> others;
    for (const int id : HeroOperate::getExtraHeros(duty)) others.push_back(HeroOperate::getHeroByHid(id));
    std::ranges::stable_sort(others, std::greater(), [](const Hero& hero) { return std::pair(hero.quality(), hero.level()); });
    fillGrid(ui["sl_down"], "arena_hero", others, [this](const Widget& cell, const Hero& hero) {
      drawArenaHero(cell, hero);
      cell.onTap(
          [this, id = hero.id()] { look(id, attacks() ? HERO_OPEN_TYPE::BATTLE_HERO_ATTACK_DOWN : HERO_OPEN_TYPE::BATTLE_HERO_DEFENSE_DOWN); });
    });
  }
  Hero heroAt(size_t place) const { return place < order.heroes().size() ? HeroOperate::getHeroByHid(order.heroes()[place]) : Hero{}; }

  // ---- What changes

  void look(int hero, int mode) {                          // there he is sent to the line-up, or away
    const std::function<void(const Json&)> change = shown.guard([this](const Json& answer) {
      const int id = answer.el(1).as<int>();               // maybe another one by now
      const bool joins = !order.has(id);
      if (joins)
        order.join(id, answer.el(2).as<int>());
      else
        order.leave(id);
      save([id, joins] { tellServes(id, joins); });
    });
    openDialog("HeroDetail", HeroOperate::getHeroByHid(hero).row, change, mode);
  }
  void save(const Fn& then) {                              // a refusal leaves it as it was
    if (order.heroes() == HeroOperate::ids(duty)) return then();
    const auto restore = [this](bool ok) {
      if (!ok) {
        order = LineUp(HeroOperate::ids(duty));
        refresh();
      }
    };
    ask(shown, saving(duty, order).ended(restore), [then](const Reply&) { then(); });
  }

  void challenge() {
    if (standing().rested > getSvcTime()) return tell(Tell::Toast, runs("cd未冷却"));
    if (standing().left == 0) return tell(Tell::Toast, runs("今日挑战次数已经用完"));
    ask(session(), Request("doPersonalArenaAtk", rival.uid(), rival.rank()).once(), [](const Reply& reply) {
      Json log = reply.el(2);
      log.set("se_type", "pvp0");
      showBattle(log);
    });
  }

  // ---- Dragging: a likeness follows the finger. Where he is let go on another one, the two change places; on his own it was a tap.

  TouchListener dragging(size_t place) {
    TouchListener listener;
    listener.began = [this, place](const Finger& finger) {
      if (likeness || placeAt(finger.at) != place) return false;
      lift(place, finger.at);
      return true;
    };
    listener.moved = [this](const Finger& finger) {
      if (likeness) likeness->setPosition(ui.node()->toLocal(finger.at));
    };
    listener.cancelled = [this](const Finger&) { letGo(); };
    listener.ended = [this, place](const Finger& finger) {
      if (!likeness) return;
      letGo();
      drop(place, placeAt(finger.at));
    };
    return listener;
  }
  size_t placeAt(Point at) const {                         // of a hero, counted from 1; 0: there is nobody
    for (size_t place = std::min(kPlaces, order.heroes().size()); place > 0; --place)
      if (places[place - 1]["hero"]["head"].node()->covers(at)) return place;
    return 0;
  }
  void lift(size_t place, Point at) {
    constexpr double kHeld = 0.5;
    alone = holdTouches();
    const Widget hero = places[place - 1]["hero"];
    likeness = hero["head"].node()->copy();
    likeness->setAnchor({0.5f, 0.5f});
    likeness->setScale(0.8f);
    likeness->setSlot({.apart = true});
    likeness->setPosition(ui.node()->toLocal(at));
    likeness->setVisible(false);
    ui.add(likeness);
    likeness->after(kHeld, [this, hero] {
      likeness->setVisible(true);
      hero["pnl_zhezhao"].show();
    });
  }
  void letGo() {
    alone = {};
    if (const NodePtr last = std::exchange(likeness, nullptr)) last->remove();
    for (const Widget& place : places) place["hero"]["pnl_zhezhao"].hide();
  }
  void drop(size_t from, size_t to) {
    if (from > order.heroes().size()) return;              // an answer has changed the line-up meanwhile
    if (from == to) {
      SoundPlayer::play(SoundType::CLICK);
      return look(order.heroes()[from - 1], attacks() ? HERO_OPEN_TYPE::BATTLE_HERO_ATTACK : HERO_OPEN_TYPE::BATTLE_HERO_DEFENSE);
    }
    if (to == 0) return;
    order.swap(from, to);
    refresh();
  }

  Duty duty = Duty::ArenaAttack;
  Rival rival;
  LineUp order;                                            // as it stands here; the server hears of it when he leaves or fights
  std::vector<Widget> places;
  NodePtr likeness;                                        // of the hero who is dragged
  Hold alone;                                              // no other finger does anything meanwhile
};

const Json kRival = Json::map({{"target_uid", 2008}, {"rank", 9}, {"def_score", 102425}});
const DialogEntry<BattleArenaAdjustTeam> entry{"BattleArenaAdjustTeam",
                                               {.layout = "BattleArenaAdjustTeam", .title = "竞技场", .sample = {Duty::ArenaAttack, kRival}}};

}  // namespace
