// The small windows of an artifact: pieces that are missing to forge it, and a step to its next star.
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/items/artifacts.h"
#include "game/items/gear.h"
#include "game/items/spend.h"
#include "game/player/gate.h"
#include "game/player/mission.h"
#include "game/player/player_events.h"
#include "game/ui/managers.h"

namespace {

constexpr int kQuality = 6;

void drawThing(const Widget& thing, int type) {
  drawArtifact(thing["cell"], type);
  shine(thing, kQuality);
}

// Shows how many pieces of a type's plan the player holds against the count that planOf() asks
// for. It refreshes on INFO_CHANGED, so pieces that come in while it is open either redraw the
// numbers or, once there are enough, close it.
class MissingPieces : public Dialog {
 public:
  MissingPieces() {
    ui["btn_get"].onTap([this] {
      // Closing comes first: after openDialog() it would take the map away as well.
      DialogManager.closeAllDialog();
      openDialog("MapPve", mission());
    });
    ui["btn_buy"].onTap([this] { buy(); });
    for (const char* part : {"btn_close", "shade", "frame"}) ui[part].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {
    // Arguments count from 1, so the sample {4} opens the window for type 4.
    type = given.el(1).as<int>();
    refreshOn({EventName::INFO_CHANGED});
    refresh();
  }

  void refresh() override {
    const Item plan = planOf(type);
    const int64_t held = getItemNum(plan.id);
    // An exact match is enough: 10 held of 10 closes at once. The return leaves the widgets
    // undrawn, as there is nothing more to collect.
    if (held >= plan.count) {
      tell(Tell::Toast, runs("图纸碎片数量已足够，赶快去打造吧"));
      return close();
    }
    drawThing(ui["thing"], type);
    ui["lbl_name"].text(artifactOf(type).name()).color(DarkWindowTxtColorByQua[kQuality]);
    write(ui["pnl_count"],
          runs("当前碎片数量:|{1}|/{2}", {DarkWindowTxtColor::CUSTOM, DarkWindowTxtColor::GREEN, DarkWindowTxtColor::CUSTOM}, {held, plan.count}),
          kCentred);
    drawWays(held);
  }

  void drawWays(int64_t held) const {
    const Mission stage = Mission::of(mission()), before = Mission::of(stage.need());
    // need() is the mission that has to be passed before this one. Silent asks without a message,
    // because lbl_tip below gives the reason and takes the place of btn_get.
    const bool isOpen = allowed({.mission = stage.need()}, Tell::Silent);
    ui["lbl_tip"].text(tr("通关第{1}章{2},解锁“{3}”副本", {stage.chapter(), before.name(), stage.name()})).show(!isOpen);
    ui["btn_get"].show(isOpen);
    // With no piece in hand buying isn't offered, even when the mission is open: the first one has
    // to come from elsewhere.
    ui["btn_buy"].show(isOpen && held > 0);
  }

  void buy() {
    constexpr int64_t kPrice = 50;
    Request request("buyWeaponPiece", type);
    // The numbers are places in the reply: the gains are read from 2 and the gold spent from 3.
    // The toast below reads the same place 3, so it shows what the server took, not kPrice.
    request.wait(Wait::Box).store(gained(2)).store(spentOf(GOLD, 3));
    spend(shown, {.cost = gold(kPrice), .question = {.text = runs("购买图纸碎片需要50元宝，是否确认？")}}, request,
          [](const Reply& reply) { tell(Tell::Toast, runs("元宝-{1}", {}, {reply.el(3)})); });
  }

  // Type 4 gives mission 50004.
  int mission() const { return 50000 + type; }             // where they are won

  int type = 1;
};
const DialogEntry<MissingPieces> pieces{"WeaponPiece", {.layout = "WeaponPiece", .sample = {4}}};

// A step to the next star: what it costs and brings. Who opens it takes the step.
class StarStep : public Dialog {
 public:
  StarStep() {
    ui["btn_ok"].onTap([this] {
      // The price is worked out again at the tap. If something is lacking the window stays open
      // and the step isn't taken; forArtifact() names this type as the place where the shortage
      // arose.
      if (!checkRes(cost(), forArtifact(type))) return;
      close();
      take({});
    });
    ui["btn_close"].onTap([this] { close(); });
  }

 protected:
  // refresh() calls this after the button is set, with the artifact just looked up, so a subclass
  // draws its own part and leaves price and button alone.
  virtual void draw(const Artifact&) const = 0;

 private:
  void open(const Args& given) override {
    type = given.el(1).as<int>();
    // The second argument is the opener's callback. The window itself sends nothing to the server.
    take = given.call(2);
    refresh();
  }

  void refresh() override {
    const Items price = cost();
    // An empty price has no front(), hence the test before it. The label names just the first
    // item, while the grey state and checkRes() take the whole list.
    ui["btn_ok"].text(price.empty() ? "" : fmt::format("{} {}", getItemInfo(price.front()).name, numberFormat(price.front().count)));
    ui["btn_ok"].grey(!isWithinReach(price));
    draw(artifactOf(type));
  }

  Items cost() const { return getRewardTable(artifactOf(type).nextStar()["item_step"]); }

  int type = 1;
  std::function<void(const Json&)> take;
};

std::string propText(const Artifact& artifact) { return listText(artifactProps(artifact.type(), artifact.level(), artifact.star(), "{1}:+{2}"), ""); }

class FirstStar : public StarStep {
  void draw(const Artifact& artifact) const override {
    drawThing(ui["thing"], artifact.type());
    ui["lbl_lv"].text(tr("Lv.{1}", {artifact.level()}));
    ui["lbl_name"].text(artifact.name()).color(DarkWindowTxtColorByQua[kQuality]);
    ui["lbl_prop"].text(propText(artifact));
    // The 1 is fixed and not read from the artifact, so this window suits a step from no star to
    // the first.
    write(ui["pnl_tip"], runs("国器进阶后等级上限提升至|Lv.{1}", {DarkWindowTxtColor::CUSTOM, DarkWindowTxtColor::GREEN}, {levelCap(1)}), kCentred);
  }
};
const DialogEntry<FirstStar> first{"WeaponUpgrade", {.layout = "WeaponUpgrade", .sample = {2}}};

class NextStar : public StarStep {
  void draw(const Artifact& artifact) const override {
    constexpr int kSteps = 5;
    const Json next = artifact.nextStar();
    drawSide(ui["now"], artifact, artifact.star(), 0);
    // Both sides get the same artifact, and drawSide() writes its present values on each. The
    // right side differs by one more star and by the green gain: "+120" on the left, "+120" and
    // "+30" on the right.
    drawSide(ui["next"], artifact, artifact.star() + 1, gain(artifact));
    ui["lbl_time"].text(timeText(next["ts"].whole(), TimeText::LongClock));
    // next["step"] decides how many of the five pictures show, steps() how many are lit. With 4
    // steps and 2 done, 1 and 2 are lit, 3 and 4 are dark and 5 is hidden.
    for (int step = 1; step <= kSteps; ++step)
      ui[fmt::format("step_{}", step)].picture(step <= artifact.steps() ? "look/star.png" : "look/star-off.png").show(step <= next["step"].whole());
  }

  static void drawSide(const Widget& side, const Artifact& artifact, int star, int64_t more) {
    drawThing(side["thing"], artifact.type());
    drawArtifactStars(side["pnl_star"], star);
    Runs text{RTE(propText(artifact), 24, DarkWindowTxtColor::GOLD)};
    if (more > 0) text.push_back(RTE(fmt::format("+{}", more), 24, DarkWindowTxtColor::GREEN));
    write(side["pnl_prop"], text, kCentred);
  }

  // Of the last value that it has.
  static int64_t gain(const Artifact& artifact) {
    const auto at = [&](int star) { return ConfigData::getWeaponProp(artifact.type(), artifact.level(), star); };
    const ConfigData::WeaponProp now = at(artifact.star()), next = at(artifact.star() + 1);
    // Blood, then defence, then attack is the reverse of the order in artifactProps(), so the gain
    // belongs to the value written last, right before it. With defence going from 50 to 70 and no
    // blood it is 20, whatever attack does.
    return next.blood > 0 ? next.blood - now.blood : next.def > 0 ? next.def - now.def : next.atk - now.atk;
  }
};
const DialogEntry<NextStar> further{"WeaponTransform", {.layout = "WeaponTransform", .sample = {2}}};

}  // namespace
