// Before a fight of the campaign: the player's heroes place against place with those who hold the mission, and the order to attack.
#include "game/heroes/line_up.h"

#include "game/battle/log.h"
#include "game/campaign/progress.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/amount.h"
#include "game/core/marks.h"
#include "game/core/session.h"
#include "game/heroes/hero_face.h"
#include "game/heroes/refill.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/platform/user.h"
#include "game/player/bonuses.h"
#include "game/player/hero_operate.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/player/stamina.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/question.h"

namespace {

// Outlives the dialog: the last order is found again at the next fight, and the scope carries the
// fetches made after a battle.
struct State {
  Scope& session;
  LastOrder last{};
};
SessionState<State> my;

// Indexed with mission.kind(), so the order must match the enum.
constexpr const char* kCommands[] = {"atkMission", "atkMissionWeaponPiece", "atkMissionResPiece"};       // by Mission::Kind
// Indexed with the advantage plus 1: -1 gives the first picture, 0 the second and 1 the third.
constexpr const char* kBuffs[] = {"ui_hp/icon/icon_0109.png", "ui_hp/icon/icon_0107.png", "ui_hp/icon/icon_0108.png"};   // worse, alike, better
constexpr Color kEnemy{255, 154, 128}, kOwn{143, 216, 255};

// Draws both sides. The own side alone gets the mark of the first place and the button to move up,
// which the first hero lacks as there is nobody before him.
void drawPlace(const Widget& cell, const HeroFace& hero, int place, bool isEnemy) {
  drawHero(cell["head"], hero);
  cell["back"].picture(isEnemy ? "battle/list-red.png" : "battle/list-blue.png");
  cell["lbl_pos"].text(std::to_string(place));
  cell["name"].text(hero.name).color(isEnemy ? kEnemy : kOwn);
  cell["level"].text(tr("LV.{1}", {hero.level}));
  cell["img_first"].show(!isEnemy && place == 1);
  cell["btn_up"].show(!isEnemy && place > 1);
}

// order is what the player arranges here. It starts from the army in the order last used, changes
// with btn_up, and is stored and sent by attack and send.
class PveAtkCfg : public Dialog {
 public:
  PveAtkCfg() {
    ui["btn_cancel"].onTap([this] { close(); });
    ui["btn_cfm"].onTap([this] { attack(); });
    ui["btn_chooseAtkGeneral"].onTap([this] {
      close();
      openDialog("HeroStore", Json(), Json(), "setPvpBattleGeneral", mission.row);
    });
  }

 private:
  void open(const Args& given) override {                  // with the mission
    mission = Mission::read(given.el(1));
    // Returns before order is built and before the first refresh, so nothing below has to deal
    // with an empty mission.
    if (!mission) {
      close();
      return tell(Tell::Window, runs("错误：未知的任务ID！"));
    }
    std::vector<int> heroes = HeroOperate::ids(Duty::Army);
    // Puts the present army into the remembered order, so the player doesn't have to arrange it
    // anew for each fight.
    my->last.sort(heroes);
    order = LineUp(heroes);
    title({chapterName(Mission::of(mission.id()).chapter())});
    refreshOn({EventName::UPDATE_TILI});
    refresh();
  }

  void refresh() override {
    showGain();
    const int64_t tili = std::min<int64_t>(PlayerInfo::getTili(), 99999);
    const Color held = tili < mission.stamina() ? DarkWindowTxtColor::RED : DarkWindowTxtColor::GREEN;
    write(ui["pnl_tili"],
          placed("消耗体力:|{1}|/|{2}〔cost, held〕", {DarkWindowTxtColor::CUSTOM, kWhite, held},
                 {{RTE(std::to_string(mission.stamina()), 25, kWhite)}, {RTE(std::to_string(tili), 25, held)}}),
          kRight);
    const std::vector<int> monsters = mission.monsters();
    fillList(ui["list_monst"], "pve_hero_item", monsters, [](const Widget& cell, int monster, int place) {
      drawPlace(cell, faceOfMonster(monster), place, true);
      cell["img_buff"].hide();
    });
    // monsters is a local of refresh, so the lambda takes a copy. The own list has to know the
    // enemy in the same place to show who has the advantage.
    fillList(ui["list_hero"], "pve_hero_item", order.heroes(), [this, monsters](const Widget& cell, int id, int place) {
      const Hero hero = HeroOperate::getHeroByHid(id);
      drawPlace(cell, faceOf(hero), place, false);
      // With five heroes against three monsters, places 4 and 5 meet nobody. They show no picture,
      // and monsters[place - 1] isn't read for them.
      const bool isMet = place <= std::ssize(monsters);
      const int buff = isMet ? advantage(hero.troop(), faceOfMonster(monsters[place - 1]).troop) : 0;
      cell["img_buff"].show(isMet).picture(kBuffs[buff + 1]);
      // place is the one at the time of drawing. The refresh after the move draws the list again,
      // so the buttons get their new numbers.
      cell["btn_up"].onTap([this, place] {
        order.moveUp(place);
        refresh();
      });
    });
  }

  // Missions of the other kinds get an empty reward, so nothing is found and the line is written
  // empty.
  void showGain() const {                                  // what the lord can expect
    constexpr int kPoints = 100;
    const bool first = mission.id() == campaign::next();
    const Items reward = mission.kind() == Mission::Main ? mission.reward(first) : Items();
    const auto exp = std::ranges::find(reward, static_cast<int>(LORD_EXP), &Item::id);
    // The bonus counts in ten-thousandths: 200 points with a bonus of 1500 give 200 + 200 * 1500 /
    // 10000 = 230. The product is formed before the division, as 1500 / 10000 alone would be 0 in
    // whole numbers.
    Runs text;
    if (exp != reward.end() && User::profile().risesByFriends())
      text = runs("主公预计获得友谊积分：{1}", {DarkWindowTxtColor::CUSTOM}, {kPoints});
    else if (exp != reward.end())
      text = runs("主公预计获得经验：|{1}", {DarkWindowTxtColor::CUSTOM, DarkWindowTxtColor::GREEN},
                  {plus(exp->count, times(exp->count, Uinfo::getUserBuff(USER_BUFF_TYPE::PVE_EXP_ADD)) / 10000)});
    write(ui["pnl_exp"], text, kLeft);
  }

  // The steps go from the stamina over the refill and the question to the order itself. The
  // line-up is remembered before the later steps, so it is kept even if the player then turns
  // back.
  void attack() {
    if (!PlayerInfo::checkTili(shown, mission.stamina())) return;
    my->last.keep(order.heroes());
    if (order.heroes().empty()) return tell(Tell::Window, runs("请选择武将"));
    // The result of the refill is ignored on purpose: askIfEmpty looks at the soldiers themselves
    // afterwards and asks if somebody still has none.
    refillAll(shown, order.heroes(), [this](bool) { askIfEmpty([this] { send(); }); });
  }
  // Asks once, naming the first hero without soldiers, even if there are several. If all have
  // some, next runs at once.
  void askIfEmpty(const Fn& next) {                        // who has no soldiers doesn't fight
    const auto isEmpty = [](int id) { return HeroOperate::getHeroByHid(id).soldiers() == 0; };
    const auto hero = std::ranges::find_if(order.heroes(), isEmpty);
    if (hero == order.heroes().end()) return next();
    yesno(shown, {.text = runs("{1}兵力未满，是否依然出征？", {}, {ConfigData::getHeroName(*hero)})}, next);
  }
  void send() {
    // Set before the request goes out. ended takes it back if the request fails, so the mark
    // remains after a success.
    VariantMark::blockAutoShow.set();
    // Holds a copy of the mission and works through my->session, so it needs nothing of the
    // dialog. A victory is recorded when win is 1 and the log has stars; stamina and heroes are
    // fetched again after a defeat too.
    const auto book = [mission = mission](const Reply& reply) {
      const Json log = reply.el(2);
      if (log["win"].whole() == 1 && log["star"]) campaign::won(mission, log["star"].as<int>());
      PlayerInfo::refreshTili(my->session);
      refetch(my->session, {InfoType::HERO});
      EventCenter::dispatchEvent(EventName::REFRESH_SOLDIERS);
    };
    const auto ended = [](bool ok) {
      if (!ok) VariantMark::blockAutoShow.forget();
    };
    // Asked in the session's scope and not the dialog's, and the callback captures the id instead
    // of this, so the battle can be shown without the dialog. The id is added to the log before
    // showBattle gets it.
    ask(session(), Request(kCommands[mission.kind()], mission.id(), order.text()).store(book).ended(ended), [id = mission.id()](const Reply& reply) {
      Json log = reply.el(2);
      log.set("mid", id);
      showBattle(log);
    });
  }

  Mission mission;
  LineUp order;
};
const DialogEntry<PveAtkCfg> entry{"PveAtkCfg", {.layout = "PveAtkCfg", .title = "{1}", .full = true, .sample = {120}}};

}  // namespace
