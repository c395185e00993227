// Wheels that are turned a few times a day: for signing in, and in the festival for what was recharged.
#include "engine/animation.h"
#include "game/activities/page.h"
#include "game/draws/wheel.h"
#include "game/items/gain.h"

namespace {

// What differs between the wheels: the two requests and a picture whose {} takes the stage. The
// pages keep a reference, so each description must outlive its page, as the constants below do.
struct DailyWheel {
  const char *info, *turn, *picture;
  bool isFestival = false;
};
constexpr DailyWheel kSignIn{"getAct194Info", "getAct194DailyReward", "ui_zh/img_activity_wheel_0{}.png"};
constexpr DailyWheel kFestival{"getAct607Info", "getAct607DailyReward", "ui_zh/img_activity600_wheel_0{}.png", true};

class DailyWheelPage : public ActivityPage {
 public:
  explicit DailyWheelPage(const DailyWheel& kind) : kind(kind) {
    ui["btn_run"].onTap([this] { turn(); });
    if (kind.isFestival)
      decorate();
    else
      ui["lbl_tip"].text(tr("活动期间玩家每日签到可获得随机奖励\n\nVIP等级越高每日签到次数越多"));
  }

 private:
  void decorate() const {
    constexpr float kBelowTop = 234;                       // in the middle of the wheel
    namespace Ink = LightWindowTxtColor;
    write(ui["pnl_tip"], runs("活动每日|0点重置|，每日可参与一次", {Ink::CUSTOM, Ink::GREEN, Ink::CUSTOM}, {}, 23), kCentred);
    const AnimationPtr rays = Animation::of("qd_cc_bgeff");
    rays->setSlot({Side::Middle, Side::Top, {.top = kBelowTop}});
    ui["img_bg"].add(rays);
    rays->play();
  }

  void load() override {
    // Empty until the reply comes, which keeps refresh() and turn() from working with old counts.
    info = {};
    timeLeft(ui["lbl_time"], "活动倒计时  {1}", TimeText::Clock);
    need(Request(kind.info), [this](const Reply& reply) {
      info = reply.el(2);
      refresh();
    });
  }

  void refresh() override {
    if (!info) return;
    constexpr int kStages[] = {0, 3101, 5001};             // others keep the picture
    const auto stage = std::ranges::find(kStages, info["step"].whole());
    // The place in the list, counted from 1, is the number in the file name: 0 gives 1, 3101 gives
    // 2 and 5001 gives 3.
    if (stage != std::end(kStages)) ui["img_wheel"].picture(fmt::format(fmt::runtime(kind.picture), stage - kStages + 1));
    ui["lbl_count"].text(fmt::format("{}/{}", info["left"].whole(), info["maxCount"].whole()));
    ui["btn_run"].grey(info["left"].whole() <= 0);
  }

  void turn() {
    if (!info) return;
    // A grey button can still lead here, and so can the wheel itself; the player is then told the
    // reason.
    if (info["left"].whole() <= 0) return tell(Tell::Toast, runs(whyNot()));
    ask(shown, Request(kind.turn).store(gained(3, Show::None)), [this](const Reply& reply) {
      constexpr int kFirst = 338, kSpread = 16;
      // The count falls at once, while the prizes, already stored silently, are announced only
      // when the wheel stops.
      count(reply.el(4).whole());
      wheel.spin(sectorAngle(kFirst, reply.el(2)["id"].as<int>(), kSpread), [won = getRewardTable(reply.el(3))] { showAddItemsMessage(won); });
    });
  }
  const char* whyNot() const {
    constexpr int kCharge = 300;
    if (!kind.isFestival) return "签到次数已用完";
    // No turn is left in either case: with 300 or more recharged it has been used, with less it
    // was never earned.
    return info["charge"].whole() >= kCharge ? "今日已领取" : "今日充值未达标";
  }
  void count(int64_t left) {
    info.set("left", left);
    if (kind.isFestival) info.set("maxCount", left);
    // The festival keeps its red spot while a turn is left. Signing in shows it only before the
    // first turn of the day: with 2 of 3 left it is gone.
    setRedSpot(aid, kind.isFestival ? left > 0 : left == info["maxCount"].whole());
    refresh();
  }

  const DailyWheel& kind;
  Json info;
  Wheel wheel{shown, ui, {.starts = [this] { turn(); }}};
};
const DialogEntry<DailyWheelPage> signIn{"Activity194", {.layout = "Activity194", .host = Host::Page, .sample = {194}}, kSignIn};
const DialogEntry<DailyWheelPage> festival{"Activity607", {.layout = "Activity607", .host = Host::Page, .sample = {607}}, kFestival};

}  // namespace
