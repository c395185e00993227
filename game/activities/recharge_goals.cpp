// Rewards for what he recharges: step by step, the next one of eight above all others, and day by day.
#include "engine/time.h"
#include "game/activities/goals.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/items/remedy.h"
#include "game/platform/platform.h"
#include "game/player/activity_record.h"

namespace {

// They follow what he pays while they are open.
class RechargePage : public GoalPage {
 public:
  explicit RechargePage(const Goals& its) : GoalPage(its) {
    ui["btn_charge"].onTap([] { openCharge(); });
  }

 protected:
  void load() override {
    timeLeft(ui["lbl_time"], "活动倒计时  {1}", TimeText::Clock);
    // The sum paid is known from the server's reply, so a payment leads to a new request rather
    // than to a sum worked out here.
    shown.on({EventName::PAY_SUCCESS, EventName::PROCESS_ACTIVE}, [this](const Json&) { fetch(); });
    begin();
  }
};

// ---- 106 and 158: a step is known by its place

Tiers readCharged(const Json& info, const char* reward) {
  const std::vector<int64_t> taken = numbers(info["info"].text(), ';');
  const int64_t charged = info["charge"].whole();
  Tiers all;
  for (const Json& row : info["reward"]) {
    // The place is the number of steps so far, so each row must add one: leaving a row out would
    // shift the ids sent to the server and the flags read from the list.
    const size_t place = all.size();
    const bool isTaken = place < taken.size() && taken[place] == 1;
    all.push_back({.id = static_cast<int>(place) + 1,
                   .have = charged,
                   .need = row["gold"].whole(),
                   .claim = claimOf(isTaken, charged >= row["gold"].whole()),
                   .reward = getRewardTable(row[reward])});
  }
  return all;
}

constexpr Goals kSteps{.read = [](const Reply& reply) { return readCharged(reply.el(2), "item"); },
                       .aim = [](const Tier& step) { return progress("累计充值{1}元宝|  {2}|/{3}", step); },
                       .look = {.ready = "领取奖励", .window = true},
                       .before = nullptr};

class Recharges : public RechargePage {
 public:
  Recharges() : RechargePage(kSteps) {}

 private:
  void refresh() override {
    namespace Ink = DarkWindowTxtColor;
    RechargePage::refresh();
    write(ui["pnl_coin"], runs("今日已充值：|{1}|元宝", {Ink::CUSTOM, Ink::GOLD, Ink::CUSTOM}, {info.el(2)["charge"]}, 28), kLeft);
  }
  void claim(int step) override {
    const auto book = [](const Reply& reply) {
      constexpr int kSnowball = 21;                        // the server books these itself
      // Adding the snowballs here as well would count them twice. The other items are booked
      // without the usual display, because the toasts below announce them.
      Items gain = getRewardTable(reply.el(2));
      std::erase_if(gain, [](const Item& item) { return item.id == kSnowball; });
      addItems(gain, Show::None);
    };
    // A refusal offers to leave: yes closes the page.
    const auto giveUp = [this](const Reply& reply) {
      yesno(shown, {.text = runs("{1}，是否退出活动？", {}, {CommonUtil::trasnlateSvcStr(reply.el(2).text())})}, [this] { close(); });
    };
    ask(shown, Request("gainChargeReward", step).store(book).refused(giveUp), [this](const Reply& reply) {
      // Reads the reply again, unfiltered, so the snowballs are announced too.
      for (const Item& item : getRewardTable(reply.el(2)))
        tell(Tell::Toast, runs("获得{1}*{2}", {}, {getItemInfo(item).name, getItemInfo(item).count}));
      fetch();
    });
  }
};

// The open ones from the next on, then the taken ones from the last back.
bool nextFirst(const Tier& a, const Tier& b) {
  const auto place = [](const Tier& step) { return step.claim == Claim::Taken ? std::pair(1, -step.id) : std::pair(0, step.id); };
  return place(a) < place(b);
}
constexpr Goals kBoard{.read = [](const Reply& reply) { return readCharged(reply.el(2), "reward"); },
                       .before = nextFirst,
                       .list = "scv_award",
                       .cell = "Activity158_item"};

class RechargeBoard : public RechargePage {
 public:
  RechargeBoard() : RechargePage(kBoard) {
    ui["btn_get"].onTap([this] { claim(ladder.tiers().front().id); });
  }

 private:
  // A sum that is reached is written as one piece in one colour. Before that, the bar splits it,
  // so that what he has stands out from what he needs.
  static void writeSum(const Widget& panel, const Tier& step, Color reached, Color rest) {
    const bool isReached = step.have >= step.need;
    write(panel, runs(isReached ? "{1}/{2}" : "{1}|/{2}", {reached, rest}, {step.have, step.need}, 24), kCentred);
  }

  void load() override {
    ui["pnl_next"].hide();                                 // until there is one to claim
    RechargePage::load();
  }
  void refresh() override {
    namespace Ink = LightWindowTxtColor;
    RechargePage::refresh();
    write(ui["pnl_coin"], runs("累计充值：|{1}|元宝", {Ink::CUSTOM, Ink::YELLOW, Ink::CUSTOM}, {info.el(2)["charge"]}, 24), kCentred);
    ui["pnl_next"].show(!ladder.tiers().empty());
    // front() below needs at least one step.
    if (ladder.tiers().empty()) return;
    const Tier& next = ladder.tiers().front();
    fillItems(ui["pnl_top"], next.reward, {.cell = "item_small"});
    ui["lbl_nextRewardInfo"].text(tr("累计充值{1}元宝可领取以下奖励", {next.need}));
    writeSum(ui["lbl_acuGold"], next, Ink::GREEN, Ink::CUSTOM);
    // When the front step is taken, so are all the others, and neither button is shown.
    ui["btn_get"].show(next.claim == Claim::Ready);
    ui["btn_charge"].show(next.claim == Claim::Open);
  }
  void draw(const Widget& cell, const Tier& step) override {
    cell["lb_cost"].text(tr("累计充值{1}元宝", {step.need}));
    fillItems(cell["pnl_reward"], step.reward, {.cell = "item_small"});
    writeSum(cell["lbl_acuGoldInfo"], step, Colors::GREEN, Colors::WHITE);
    cell["img_gettedBG"].show(step.claim == Claim::Taken);
  }
  // Fits the front step alone, which is the one that btn_get passes. Its reward is copied before
  // asking, since the steps may have been read anew by the time the reply comes.
  void claim(int step) override {
    const Items reward = ladder.tiers().front().reward;
    ask(shown, Request("gainAct158Reward", step).store([reward](const Reply&) { addItems(reward); }), [this](const Reply&) { fetch(); });
  }
};

// ---- 144: a reward for each day on which he recharges enough; the day after opens on the next one

struct Reached {                                           // "1,1790000000": the reward waits since then; "2,..": it has been taken
  int64_t status = 0, at = 0;
};
// The record's text holds both numbers: the state first, then the time.
Reached reachedOn(const Json& row) {
  const auto [status, at] = numbers<2>(ActivityRecord{row}.value().text());
  return {status, at};
}

// The second element of the reply holds the days, the third what he has recharged today. That one
// sum goes into every step, whatever its day.
Tiers readDays(const Reply& reply) {
  Tiers all;
  for (const Json& row : reply.el(2)) {
    const int64_t status = reachedOn(row).status;
    const bool isFree = row["day"].whole() == 0;
    // Day 0 costs nothing, so it is either waiting (status 1) or counts as taken, and it is never
    // open.
    all.push_back({.id = row["day"].as<int>(),
                   .have = reply.el(3).whole(),
                   .need = row["need_gold"].whole(),
                   .claim = isFree && status != 1 ? Claim::Taken : claimOf(status),
                   .reward = getRewardTable(row["reward"]),
                   .row = row});
  }
  return all;
}

enum class Unlocks { Now, Tomorrow, OnItsDay };
// Day 3 looks at day 2. Not reached yet: it opens on its day. Reached on an earlier date: now,
// whether the reward has been taken or not. Reached today: tomorrow if the reward has been taken,
// else still on its day.
Unlocks unlocks(const Json& rows, int day, int64_t now) {
  if (day <= 1) return Unlocks::Now;
  const Reached before = reachedOn(rows::find(rows, "day", day - 1));
  if (before.status == 0) return Unlocks::OnItsDay;
  // Compares dates, not hours: a day reached at 23:50 lets the next one open at 00:10.
  if (Time::midnight(before.at) != Time::midnight(now)) return Unlocks::Now;
  return before.status == 2 ? Unlocks::Tomorrow : Unlocks::OnItsDay;
}

Runs dayAim(const Tier& step) {
  constexpr const char* kAims[] = {
      "免费领取",           "第一天充值满{1}元宝", "第二天充值满{1}元宝", "第三天充值满{1}元宝", "第四天充值满{1}元宝", "第五天充值满{1}元宝",
      "第六天充值满{1}元宝"};
  namespace Ink = LightWindowTxtColor;
  // On day 1 today's sum is enough for 1/1, even while the step is still open. Later days go by
  // their claim, since the sum does not say which of them it counts for.
  const bool isDone = step.claim != Claim::Open || (step.id == 1 && step.have >= step.need);
  // Keeps the index inside the table: a day below 0 gets the free text, one above 6 the text of
  // the sixth day.
  const size_t day = std::min(static_cast<size_t>(std::max(0, step.id)), std::size(kAims) - 1);
  return runs(isDone ? "{1}  |1/1" : "{1}  |0/1", {Ink::CUSTOM, isDone ? Ink::GREEN : Ink::GRAY}, {tr(kAims[day], {step.need})});
}

constexpr Goals kDays{.read = readDays, .aim = dayAim, .refusal = Tell::Window, .after = [](const Reply& info, const Reply& claimed, int) {
                        // Laid out like the reply that readDays() expects: the claim brings the
                        // new days, and today's sum is kept from the old reply, as a claim does
                        // not change it.
                        return Json::array({1, claimed.el(3), info.el(3)});
                      }};

class DailyRecharge : public RechargePage {
 public:
  // Runs after the constructor of RechargePage and gives the button an action of its own, which
  // fetches again when he comes back from the shop.
  DailyRecharge() : RechargePage(kDays) {
    ui["btn_charge"].onTap([this] { charge(); });
  }

 private:
  void charge() {                                          // what he has paid may come late
    recharge([this] { fetch(); });
  }

  void refresh() override {
    namespace Ink = DarkWindowTxtColor;
    RechargePage::refresh();
    write(ui["pnl_coin"], runs("今日充值: |{1}|元宝", {Ink::CUSTOM, Ink::GOLD, Ink::CUSTOM}, {info.el(3).whole()}, 28), kLeft);
  }
  void draw(const Widget& cell, const Tier& step) override {
    const Unlocks when = unlocks(info.el(2), step.id, getSvcTime());
    const std::string locked = when == Unlocks::Tomorrow ? tr("明日解锁") : tr("第{1}天解锁", {step.id});
    drawTier(cell, step, dayAim(step), {.open = "今日未充值", .leads = when == Unlocks::Now ? "to-red" : "to-grey"});
    // Must follow drawTier(), whose text "今日未充值" would otherwise stand on a day that cannot be
    // recharged for yet. Day 3 then reads "第3天解锁".
    if (step.claim == Claim::Open && when != Unlocks::Now) cell["btn_get"].text(locked);
    // What the button does is settled when the cell is drawn: a ready step is claimed, one that is
    // unlocked leads to the shop, and a locked one repeats when it opens.
    cell["btn_get"].onTap([this, id = step.id, when, locked, isReady = step.claim == Claim::Ready] {
      if (isReady) return claim(id);
      if (when == Unlocks::Now)
        charge();
      else
        tell(Tell::Toast, runs("{1}", {Colors::GREEN}, {locked}));
    });
  }
};

const DialogEntry<Recharges> steps{"Activity106", {.layout = "Activity106", .host = Host::Page, .sample = {106}}};
const DialogEntry<RechargeBoard> board{"Activity158", {.layout = "Activity158", .host = Host::Page, .sample = {158}}};
// Shares its layout with Activity106, so a change to the widgets there concerns both pages.
const DialogEntry<DailyRecharge> days{"Activity144", {.layout = "Activity106", .host = Host::Page, .sample = {144}}};

}  // namespace
