// The screen of a fight: who meets whom, the fight itself, then what it brought. It ends in the city, whatever the log says.
#include "engine/action.h"
#include "engine/log.h"
#include "game/battle/field.h"
#include "game/battle/frame.h"
#include "game/battle/overlays.h"
#include "game/battle/sample.h"
#include "game/core/marks.h"
#include "game/core/texts.h"
#include "game/player/gate.h"
#include "game/shell/game_ui.h"
#include "game/ui/colors.h"
#include "game/ui/question.h"

namespace {

constexpr size_t kLongFight = 1000;                        // rounds; then anybody may hurry
constexpr int kFirstMissions = 12;                         // of the campaign: these are watched as they are
constexpr int kVip = 2;

// A fight with all that shows it.
struct Fight {
  Fight(const Json& record, const Widget& ui)
      : director(readLog(record)), frame(ui, director), field(ui["ground"], director), meeting(ui["compare"], director),
        banner(ui["skill"], director) {}
  void tick(double seconds) {
    director.tick(seconds);
    field.tick(seconds * director.speed());
  }

  BattleDirector director;
  BattleFrame frame;
  Battlefield field;
  HeroMeeting meeting;
  SkillBanner banner;
};

class Battle : public Dialog {
 public:
  Battle() {
    ui.add(heart);
    ui["img_play"].onTap([this] { hurry("充值游戏，提升VIP到2级可加速战斗\n(每日登陆游戏都送VIP点数)", [this] { faster(); }); });
    ui["btn_quick"].onTap([this] { skip(); });
  }

 private:
  void open(const Args& given) override {                  // as showBattle() has it
    VariantMark::blockAutoShow.set();
    record = given.el(1);
    result = Json::map({{"fought", given.el(2)}, {"sweep", given.el(3)}, {"plans", given.el(4)}, {"watcher", given.el(5)}});
    then = given.calls(6) ? given.call(6) : nullptr;
    back = given.el(7) ? given.el(7).text() : "City";
    showControls(false);
    if (result["sweep"].flag()) return showResult();
    if (!record) return apologize();
    guarded([this] { fight = std::make_unique<Fight>(record, ui); });
    if (!fight) return;
    if (then)
      start();
    else
      openDialog("BattleBefore", record, Fn(shown.guard([this] { start(); })), !result["fought"].flag());
  }
  void closed() override {
    end();
    life.after(0, [] { EventCenter::dispatchEvent(EventName::BATTLE_CLOSE); });    // once the next screen is there
  }

  bool escape() override {                                 // as the button, where it shows
    if (!fight || !ui["img_bar"].shown()) return false;
    skip();
    return true;
  }

  void start() {
    const BattleLog& log = fight->director.log;
    showControls(log.mission < 1 || log.mission > kFirstMissions);
    mayHurry = log.kind != BattleKind::PVE || !result["fought"].flag() || allowed({.vip = kVip}, Tell::Silent);
    showSpeed();
    GameUI::callPlayBattleMusic();
    guarded([this] { fight->director.begin(); });
    heart->run(eachUpdate([this](Node&, double seconds) {
      if (fight) guarded([&] { fight->tick(seconds); });
      if (fight && !mayHurry && fight->director.round() >= kLongFight) {
        mayHurry = true;
        showSpeed();
      }
      if (fight && fight->director.over()) showResult();
      return fight != nullptr;
    }));
  }

  void guarded(const Fn& step) {                           // whatever a log breaks, the player gets to its result
    try {
      step();
    } catch (...) {
      Errors::handle("battle", Errors::current(), Errors::Harm::Slight);
      end();
      apologize();
    }
  }
  void apologize() {
    insist(shown, {.text = runs("很抱歉，战斗发生了错误： |战报有误"), .no = nullptr}, [this] { showResult(); });
  }
  void end() {
    fighting.end();
    heart->stopActions();
    fight.reset();
  }
  void showResult() {
    end();
    if (const auto last = std::exchange(then, nullptr)) {
      GameUI::switchUI("City");
      return last({});
    }
    const std::function<void(const Json&)> leave = shown.guard([this](const Json& next) { GameUI::switchUI(next ? next.text() : back); });
    openDialog("BattleAfter", record, result, leave);
  }

  void showControls(bool on) const { ui["img_bar"].show(on); }
  void showSpeed() const {
    ui["lbl_play"].text(tr("X {1}", {fight->director.speed()}));
    const bool campaign = fight->director.log.kind == BattleKind::PVE;
    write(ui["pnl_skip"], campaign ? runs(mayHurry ? "当前可以跳过战斗" : "VIP2可跳过战斗", {DarkWindowTxtColor::GOLD}, {}, 20) : Runs{}, kCentred);
  }
  void faster() const {
    constexpr int kFastest = 4;
    const int speed = fight->director.speed();
    fight->director.setSpeed(speed == kFastest ? 1 : 2 * speed);
    showSpeed();
  }
  void skip() {
    hurry("充值游戏，提升VIP到2级可跳过战斗\n(每日登陆游戏都送VIP点数)", [this] { fight->director.skip(); });
  }
  void hurry(const char* otherwise, const Fn& how) {
    if (!fight) return;
    if (mayHurry) return how();
    const auto charge = [this](bool on) { return [this, on] { result.set("charge", on); }; };
    yesno(
        fighting, {.text = runs(otherwise, {kWhite}, {}, 24), .yes = "充值", .by = Asks::Wood},
        [charge] {
          charge(true)();
          tell(Tell::Toast, runs("战斗结束将会导航至充值界面"));
        },
        charge(false));
  }

  const NodePtr heart = make();                            // beats while a fight is on
  std::unique_ptr<Fight> fight;
  Scope fighting;                                          // what is asked meanwhile ends with it
  std::function<void(const Json&)> then;                   // in place of the pages before and after
  std::string back;                                        // the screen after this
  Json record, result;                                     // what the page of the result is to know
  bool mayHurry = false;
};
const DialogEntry<Battle> entry{"Battle", {.layout = "Battle", .host = Host::Main, .sample = {sampleFight()}}};

}  // namespace
