// The artifacts of the state, a row each with what can be done now.
#include "engine/time.h"
#include "engine/ui/layout.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/artifacts.h"
#include "game/items/spend.h"
#include "game/player/getters.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/ui/countdown.h"
#include "game/ui/effects.h"
#include "game/ui/help_id.h"
#include "game/ui/hold.h"
#include "game/ui/managers.h"
#include "game/ui/message_manager.h"

namespace {

// The order of the rows in the list, and the types whose clocks are watched.
constexpr int kTypes[] = {1, 2, 3, 4, 5, 6};
constexpr float kText = 23;
constexpr double kRun = 0.18;

// The record that a reply carries there, in place of the old one.
OnReply artifactIn(int element) {
  return [element](const Reply& reply) {
    // A reply without a record at that place leaves the old one as it is.
    if (reply.el(element)["type"]) rows::put(changing(InfoType::WEAPON), "type", reply.el(element));
  };
}

bool isFull(const Artifact& artifact) { return artifact.level() >= UserConfig::MAX_LEVEL; }

std::string stepsText(const Artifact& artifact) { return tr("改造 {1}/{2}", {artifact.steps(), artifact.nextStar()["step"]}); }

// Expects the percent already multiplied. Seven times gets the colour of quality 5; a factor
// missing from the table, such as 5, is told in white but still counts as critical.
void tellRise(int64_t percent, int64_t times) {
  constexpr std::pair<int, int> kQualities[] = {{2, 2}, {3, 3}, {4, 4}, {7, 5}, {10, 6}};
  const auto* const known = std::ranges::find(kQualities, times, &std::pair<int, int>::first);
  SoundPlayer::play(times > 1 ? SoundType::PRAY_LUCKY : SoundType::PRAY);
  if (times > 1) MessageManager::show_CRITICAL({times});
  MessageManager::show(tr("进度提升{1}%", {percent}), known == std::end(kQualities) ? Colors::WHITE : Colors::hero(known->second));
}

// The records are kept outside the dialog, under InfoType::WEAPON. Replies put new ones there, and
// INFO_CHANGED makes refresh draw all rows from them, so the button handlers need not redraw. The
// dialog itself keeps only when it last asked and how each bar stood.
class Artifacts : public Dialog {
 private:
  void open(const Args& given) override {
    opener = given.el(2).text();
    refreshOn({EventName::INFO_CHANGED});
    fetch(openly(InfoType::WEAPON).wait(Wait::Block), [this, jumps = given.el(1).flag()] {
      if (jumps) scrollTo(ui["list"], 1, std::ssize(kTypes));
    });
    // Shows the records already kept while the question is still on its way.
    refresh();
  }
  void closed() override {
    // Stops the queries, which would otherwise go on by themselves.
    more.due(0);
    refetch(session(), {InfoType::ALL_HERO});              // they are stronger by them
  }

  void back() override {
    constexpr int kActivity = 103;
    close();
    // Leads back to the activities only if the dialog was opened from there; otherwise closing is
    // all.
    if (opener == "actityBinTie") openDialog("ActivityList", kActivity);
  }

  void fetch(const Request& question, Fn then = {}) {
    // Noted on sending, not on the reply, so an end that falls in between still counts as news in
    // nextFetch.
    asked = getSvcTime();
    ask(shown, question, [this, then = std::move(then)](const Reply& reply) {
      // The bonus is not kept in any field, so refresh can't draw it; every reply that carries it
      // must do so itself.
      drawBonus(reply.el(3)["act2buff"]);
      if (then) then();
    });
  }

  void refresh() override {
    ui["lbl_res"].text(tr("{1}:{2}", {ConfigData::getItemName(IRON), numberFormat(getItemNum(IRON))}));
    fillList(ui["list"], "Weapon_item", kTypes, [this](const Widget& cell, int type) { draw(cell, artifactOf(type)); });
    // Every redraw sets the deadline anew, because a changed record may bring an earlier end.
    more.due(nextFetch());
  }

  // When the server has more to tell than last time: with a new day, or as soon as something is forged or has cooled down.
  int64_t nextFetch() const {
    // Midnight is the latest. Asked at 1000 with midnight at 5000, an artifact forged at 1300 and
    // another cooled at 900 give 1300, as 900 was over when the server was asked.
    int64_t next = Time::nextMidnight(asked);
    for (const int type : kTypes)
      for (const int64_t end : {artifactOf(type).forged(), artifactOf(type).cooled()})
        if (end > asked) next = std::min(next, end);
    return next;
  }

  void drawBonus(const Json& bonus) const {                // of an activity
    const Json row = ConfigData::find("act_buff", bonus["bid"].whole());
    // Without uses left, the line falls back to the general text on what the artifacts do.
    const bool lasts = bonus["left_count"].whole() > 0;
    ui["lbl_buff"]
        .text(lasts ? tr("{1}:{2}（剩余{3}次）", {row["name"], row["desc"], bonus["left_count"]})
                    : tr("国器所加属性将影响所有武将的攻击、防御、带兵数！"))
        .color(lasts ? Colors::GOLD : Colors::LIGHT_YELLOW);
  }

  void draw(const Widget& cell, const Artifact& artifact) {
    using enum ArtifactStage;
    // Worked out afresh on each drawing from the level and the time, so a row moves to its next
    // stage without any stored state.
    const ArtifactStage stage = stageOf(artifact, Uinfo::getPlayerLv(), getSvcTime());
    // An artifact that isn't forged yet has no level or properties to show, only its name.
    const bool locked = stage == Locked, plain = locked || stage == Unforged || stage == Forging;
    drawPicture(cell, artifact.type(), locked);
    drawArtifactStars(cell["pnl_star"], artifact.star());
    cell["lbl_name"]
        .text(plain ? artifact.name() : fmt::format("Lv.{} {}", artifact.level(), artifact.name()))
        .color(locked ? LightWindowTxtColor::GRAY : LightWindowTxtColor::PURPLE);
    const auto props = plain ? std::vector<std::string>() : artifactProps(artifact.type(), artifact.level(), artifact.star(), "{1}+{2}");
    cell["lbl_prop"].text(listText(props, " "));

    cell["pnl_lock"].show(locked);
    // Two stages share this panel and its button, as two others share the next panel with its
    // clock. The drawing method of the stage must therefore set text, style and handler each time.
    cell["pnl_collect"].show(stage == Unforged || stage == WantsStar);
    cell["pnl_produce"].show(stage == Forging || stage == Cooling);
    cell["pnl_upgrade"].show(stage == Rising);
    cell["lbl_time"].text("");                             // ends the clock of another stage
    switch (stage) {
      case Locked: return drawLocked(cell, artifact);
      case Unforged: return drawUnforged(cell, artifact);
      case Forging: return drawForging(cell, artifact);
      case Cooling: return drawCooling(cell, artifact);
      case WantsStar: return drawStar(cell, artifact);
      case Rising: return drawRising(cell, artifact);
    }
  }

  static void drawPicture(const Widget& row, int type, bool locked) {
    constexpr int kFaint = 130, kClear = 255;
    const Widget cell = row["cell"];
    drawArtifact(cell, type);
    // Comes after drawArtifact, so that the frame of a locked one has the last word.
    if (locked) cell["qua"].picture(getItemBgByQua(0));
    cell["icon"].fade(locked ? kFaint : kClear);
    cell["lock"].show(locked);
    row["aura"].show(!locked);
  }

  static void drawLocked(const Widget& cell, const Artifact& artifact) {
    cell["lbl_open"].text(tr("主公达到Lv.{1}开启", {ConfigData::row("weapon", artifact.type())["open_lv"]}));
  }

  // ---- forged once ----

  void drawUnforged(const Widget& cell, const Artifact& artifact) {
    // Without configured pieces this is an empty item.
    const Item plan = planOf(artifact.type());
    const int64_t held = getItemNum(plan.id);
    std::string materials;
    for (const Item& item : getRewardTable(ConfigData::row("weapon", artifact.type())["item_need"]))
      materials += amountText(getItemInfo(item).name, numberFormat(item.count), '*') + " ";
    write(cell["pnl_need"], {RTE(materials + "\n", kText, LightWindowTxtColor::CUSTOM),
                             RTE(tr("图纸数量：{1}/{2}", {held, plan.count}), kText, LightWindowTxtColor::GREEN)});
    // Whether the pieces suffice is settled when the row is drawn. With too few, the button leads
    // to the dialog for pieces instead of asking the server.
    drawButton(cell["btn_collect"], tr("打造"), "to-gold", [this, type = artifact.type(), enough = held >= plan.count] {
      if (!enough) return openDialog("WeaponPiece", type);
      ask(shown, Request("doWeaponLv", type).store(spent(3)).store(artifactIn(4)));
    });
  }

  void drawForging(const Widget& cell, const Artifact& artifact) {
    constexpr int64_t kGold = 2;                           // for each second
    cell["lbl_state"].text(tr("打造中"));
    cell["lbl_timeTitle"].text(tr("剩余时间"));
    runClock(cell, artifact.forged(), ConfigData::row("weapon", artifact.type())["make_ts"]);
    // Keeps the end rather than the price, so the gold is reckoned on the press: with 90 seconds
    // left it is 180, however long ago the row was drawn.
    drawButton(cell["btn_quick"], tr("加速"), "to-purple", [this, type = artifact.type(), end = artifact.forged()] {
      hurry("advanceWeaponCreate", type, left(end) * kGold, "加速国器打造需要{1}元宝，是否确认？");
    });
  }

  // ---- another star ----

  void drawStar(const Widget& cell, const Artifact& artifact) {
    const bool first = artifact.star() == 0;
    constexpr Color kInk = LightWindowTxtColor::CUSTOM, kCap = LightWindowTxtColor::GREEN;
    const char* const text = first ? "国器进阶后等级上限提升至\n|Lv.{1}" : "国器改造后等级上限提升至\n|Lv.{1}";
    // Announces the cap of the star to come: from star 0 it is levelCap(1) = 110.
    Runs all = runs(text, {kInk, kCap}, {levelCap(artifact.star() + 1)}, kText);
    // The first star shows no count of steps.
    if (!first) all.push_back(RTE("   " + stepsText(artifact), kText, kInk));
    write(cell["pnl_need"], all);
    drawButton(cell["btn_collect"], tr(first ? "进阶" : "改造"), first ? "to-purple" : "to-gold", [this, type = artifact.type(), first] {
      // The other dialog calls this when the step is taken; the guard is there because it holds
      // this.
      const Fn take = shown.guard([this, type] { takeStep(type); });
      openDialog(first ? "WeaponUpgrade" : "WeaponTransform", type, take);
    });
  }

  void takeStep(int type) {
    // Taken before the request, whose reply replaces the record; afterwards it could no longer be
    // told which step this was.
    const Artifact before = artifactOf(type);
    // With 5 steps needed and 4 done, this one completes the star. Steps before the last pass
    // without a message, except for star 0, which has one of its own.
    const bool isLast = before.steps() >= before.nextStar()["step"].whole() - 1;
    const char* const news = before.star() == 0 ? "进阶成功" : isLast ? "改造成功" : nullptr;
    ask(shown, Request("doWeaponUpgrade", type).store(artifactIn(2)).store(spent(3)), [news](const Reply&) {
      if (news) tell(Tell::Toast, runs(news));
    });
  }

  void drawCooling(const Widget& cell, const Artifact& artifact) {
    constexpr int64_t kSeconds = 120;                      // for each piece of gold
    cell["lbl_state"].text(stepsText(artifact));
    cell["lbl_timeTitle"].text(tr("冷却时间"));
    runClock(cell, artifact.cooled(), artifact.nextStar()["ts"]);
    drawButton(cell["btn_quick"], tr("清除"), "to-purple", [this, type = artifact.type(), end = artifact.cooled()] {
      // Rounds up to whole pieces: 120 seconds cost 1, 121 cost 2, and none left cost 0.
      hurry("advanceWeaponTs", type, (left(end) + kSeconds - 1) / kSeconds, "清除改造冷却时间需要{1}元宝，是否确认？");
    });
  }

  // ---- level by level ----

  void drawRising(const Widget& cell, const Artifact& artifact) {
    const Items cost = getRewardTable(artifact.row["need"]);
    // Only the first item of the cost is shown and compared with the iron held, though the whole
    // cost goes on to rise.
    const int64_t price = cost.empty() ? 0 : cost.front().count, times = artifact.row["crit"].whole();
    // The three exclude one another: the highest level outranks missing iron, which outranks a
    // critical rise.
    const bool full = isFull(artifact), poor = !full && price > getItemNum(IRON), lucky = !full && !poor && times > 1;
    const std::string name = lucky ? tr("{1}倍暴击", {times}) : tr(full ? "已满级" : poor ? "获取镔铁" : "升级");
    const Fn press = [this, type = artifact.type(), cost] { rise(type, cost); };
    cell["pnl_cost"].show(!full);
    cell["lbl_cost"].text(numberFormat(price));
    cell["lbl_exp"].text(tr("升级进度：{1}%", {artifact.percent()})).show(!full);
    // Without the usual click, since tellRise plays a sound of its own once the reply is there.
    drawButton(cell["btn_upgrade"], name, lucky ? "to-green" : "to-gold", press, SoundType::NONE);
    // Only the highest level disables the button. With too little iron it still calls rise, which
    // hands the cost to spend.
    cell["btn_upgrade"].enable(!full);
    moveBar(cell["bar_exp"], artifact);
  }

  void rise(int type, const Items& cost) {
    Request request("doWeaponLv", type);
    request.store(spent(5)).store(artifactIn(6));
    spend(shown, {.cost = cost, .source = forArtifact(type)}, request, [this](const Reply& reply) {
      constexpr int64_t kMost = 100;
      // A missing factor reads as 0 and is raised to 1, or the product below would tell a rise of
      // nothing.
      const int64_t gain = std::clamp<int64_t>(reply.el(2).whole(), 0, kMost), times = std::clamp<int64_t>(reply.el(3).whole(), 1, kMost);
      drawBonus(reply.el(4)["act2buff"]);
      // A gain of 5 percent at three times is told as 15.
      tellRise(gain * times, times);
      // The empty callback owns the hold, so touches stay blocked until the timer lets go of it,
      // about as long as the bar runs.
      shown.after(kRun, [hold = holdTouches()] {});
    });
  }

  // It runs to where it has come since; through its end, with a new level.
  void moveBar(const Widget& bar, const Artifact& artifact) {
    const auto percent = static_cast<double>(isFull(artifact) ? 0 : artifact.percent());
    // Reads the state last drawn and stores the new one in the same step. The first time there is
    // none, so its level is 0 and the bar is set without a run.
    const Artifact before{std::exchange(drawn[artifact.type()], artifact.row)};
    if (before.level() == artifact.level() && before.percent() < artifact.percent()) return progressToPercent(shown, bar, percent, kRun);
    if (before.level() == 0 || before.level() >= artifact.level()) return void(bar.percent(percent));
    // From 90 percent of level 4 to 20 percent of level 5, the bar runs up to 100 and is then set
    // to 20. A redraw with nothing gained was dealt with above and doesn't run.
    progressToPercent(shown, bar, 100, kRun, {}, [bar, percent] { bar.percent(percent); });
  }

  // ---- what the rows share ----

  static void drawButton(const Widget& button, std::string_view text, const char* style, const Fn& press, SoundType sound = SoundType::CLICK) {
    // Buttons change their role with the stage, so style, text and handler are set together.
    layouts::setStyle(*button.node(), style);
    button.text(text).onTap(press, sound);
  }

  void runClock(const Widget& cell, int64_t end, const Json& total) {
    // At the end of the clock a redraw finds the next stage by the time alone, even before the
    // server has answered.
    countdown(shown, cell["lbl_time"], {.end = end, .style = TimeText::LongClock, .bar = cell["bar_time"], .total = total.whole()},
              [this] { refresh(); });
  }

  // Not below 0, so a press after the end can't give a negative price.
  static int64_t left(int64_t end) { return std::max<int64_t>(0, end - getSvcTime()); }

  void hurry(const char* command, int type, int64_t price, const char* question) {
    Request request(command, type);
    // Both commands answer alike, with the record second and the gold third; another command used
    // here must do the same.
    request.wait(Wait::Box).store(artifactIn(2)).store(spentOf(GOLD, 3));
    spend(shown, {.cost = gold(price), .question = {.text = runs(question, {}, {price})}, .source = forArtifact(type)}, request);
  }

  std::string opener;
  int64_t asked = 0;
  Deadline more{life, [this] { fetch(openly(InfoType::WEAPON).quiet()); }};
  // By type, and separate from the kept records, which already hold the new state when the bar is
  // drawn.
  std::map<int, Json> drawn;                               // how the bars stand
};

// One that is forged makes his heroes stronger, whether he looks on or not.
struct Forge {
  Scope& session;
  // Empty until the loader below fills it, so awaitForged must not run before that.
  std::optional<Deadline> end{};
};
SessionState<Forge> forge;

// Waits for the earliest forging still to end, two seconds late: at 1000, one that ended at 999 is
// still due at 1001. With none, the deadline gets 0.
void awaitForged() {
  constexpr int64_t kLater = 2;                            // seconds: the server's clock may be a little behind
  int64_t next = 0;
  for (const int type : kTypes)
    if (const int64_t end = artifactOf(type).forged() + kLater; end > getSvcTime() && (next == 0 || end < next)) next = end;
  forge->end->due(next);
}

const Loads forging{Loads::TOOLS, [] {
                      // Has to exist before the listener and the first call below, which both use
                      // it. When it is due, it sets itself to the next artifact.
                      forge->end.emplace(forge->session, [] {
                        refetch(forge->session, {InfoType::ALL_HERO});
                        awaitForged();
                      });
                      forge->session.on(EventName::INFO_CHANGED, [](const Json& kind) {
                        // Other kinds of information change too; only the artifacts move this
                        // deadline.
                        if (kind.text() == InfoType::WEAPON.name) awaitForged();
                      });
                      awaitForged();
                    }};

const DialogEntry<Artifacts> entry{"WeaponMod", {.layout = "WeaponMod", .title = "国器", .help = HelpID::WEAPON, .full = true, .sample = {true}}};

}  // namespace
