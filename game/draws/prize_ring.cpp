// Prizes on a ring: a light runs to the one that is drawn. The number of draws brings rewards of its own, for each day and in all.
#include "game/activities/page.h"
#include "game/config/ids.h"
#include "game/core/amount.h"
#include "game/items/reward_ladder.h"
#include "game/items/spend.h"
#include "game/ui/hold.h"
#include "game/ui/run_light.h"

namespace {

// The numbers are rows of the reply and cells of the page at once: 1 to 12 are the ring, from 13
// the three daily steps, from 16 the three for all draws. The daily steps share cell 13.
constexpr int kCells = 12, kOnce = 12, kDaily = 13, kTotal = 16, kSteps = 3, kTen = 10;    // kOnce: a prize that nobody wins twice

struct Ring {
  const char *info, *draw, *claim;
  int64_t daily[kSteps], total[kSteps];                    // draws, for each of their rewards
  bool isSeason = false;                                   // then it takes gold alone
};
constexpr Ring kTreasures{"getAct160Info", "doAct160", "getAct160Reward", {10, 20, 28}, {38, 88, 158}};
constexpr Ring kSeason{"getAct195Info", "doAct195", "getAct195Reward", {8, 18, 28}, {38, 58, 88}, true};

// Rewards that are taken one after the other.
Tiers readSteps(const Json& rows, int first, const int64_t (&needs)[kSteps], int64_t draws, int64_t taken) {
  Tiers all;
  for (int step = 0; step < kSteps; ++step) {
    const Json row = rows.el(first + step);
    const Claim claim = claimOf(step < taken, draws >= needs[step]);
    all.push_back({.id = first + step, .have = draws, .need = needs[step], .claim = claim, .reward = getRewardTable(row["reward"]), .row = row});
  }
  return all;
}

class PrizeRing : public ActivityPage {
 public:
  // Only a reference to the kind is kept, which is fine for the two constants, as they live as
  // long as the program.
  explicit PrizeRing(const Ring& kind) : kind(kind) {
    ui["img_BG_replace"].show(kind.isSeason);
    ui["pnl_down1"].show(!kind.isSeason);
    ui["pnl_down2"].show(kind.isSeason);
    ui["btn_one"].onTap([this] { draw(1); });
    ui["btn_ten"].onTap([this] { draw(kTen); });
  }

 private:
  void load() override {
    ui["light"].hide();
    if (kind.isSeason)
      clock(ui["lbl_activityTime"]);
    else
      timeLeft(ui["lbl_activityTime"]);
    fetch();
  }
  // Asked for on loading and again after each claim and draw. The steps are worked out from the
  // same reply that becomes the board, so refresh() finds them filled whenever the board is there.
  void fetch() {
    ask(shown, Request(kind.info).tell(kind.isSeason ? Tell::Window : Tell::Silent), [this](const Reply& reply) {
      board = reply;
      const Json counts = reply.el(3);
      daily = readSteps(reply.el(2), kDaily, kind.daily, counts["day_count"].whole(), counts["day_status"].whole());
      total = readSteps(reply.el(2), kTotal, kind.total, counts["all_count"].whole(), counts["all_status"].whole());
      setRedSpot(aid, anyReady(daily) || anyReady(total));
      refresh();
    });
  }

  // ---- what it shows ----

  void refresh() override {
    if (!board) return;
    for (int number = 1; number <= kCells; ++number) drawPrize(cellOf(number), getRewardTable(board.el(2).el(number)["reward"]));
    // Only the treasure ring reads part 5 as the mark of a prize he owns; for the season it is the
    // price of ten draws, so the kind is tested first.
    if (!kind.isSeason && board.el(5).whole() == 1) cover(cellOf(kOnce), "已拥有");
    // One daily step is on show at a time: the first that is not taken. When all are taken the
    // last one remains, with its cover.
    const auto due = std::ranges::find_if(daily, [](const Tier& step) { return step.claim != Claim::Taken; });
    drawDaily(due == daily.end() ? daily.back() : *due);
    for (const Tier& step : total) {
      const Widget cell = cellOf(step.id);
      drawStep(cell, step);
      cell["img_name"].show();
      cell["lbl_acuDay"].text(tr("抽取{1}/{2}次", {step.have, step.need}));
    }
    drawCosts();
  }
  Widget cellOf(int number) const { return ui[fmt::format("cell_{}", number)]; }

  // The cover is taken off first, because the same cell is drawn again after each fetch. Whatever
  // covers a cell must therefore come after this.
  static void drawPrize(const Widget& cell, const Items& prize) {
    cell["img_zhezhaoBG"].hide();
    if (!prize.empty()) drawItem(cell, prize.front());
  }
  static void cover(const Widget& cell, const char* why) {
    cell["img_zhezhaoBG"].show();
    cell["lbl_getState"].text(tr(why));
    // A covered cell also loses its tap, so a reward that was taken cannot be asked for again from
    // here.
    cell.onTap({});
  }
  void drawStep(const Widget& cell, const Tier& step) {
    drawPrize(cell, step.reward);
    cell["img_light"].show(step.claim == Claim::Ready);
    if (step.claim == Claim::Taken) cover(cell, "已领取");
    if (step.claim == Claim::Ready) cell.onTap([this, step] { claim(step); });
  }
  void drawDaily(const Tier& due) {
    drawStep(cellOf(kDaily), due);
    // With 20 needed and 13 drawn today, the text asks for 7 more.
    ui["lbl_down"].text(due.claim == Claim::Taken   ? tr("今日奖励领取完毕")
                        : due.claim == Claim::Ready ? tr("点击领取")
                                                    : tr("今日再抽{1}次可得", {due.need - due.have}));
  }
  void drawCosts() const {
    ui["lbl_rightNum"].text(std::to_string(board.el(3)["all_count"].whole()));
    ui["lbl_leftNum"].text(fmt::format("x{}", board.el(3)["ticket_now"].whole()));
    ui["lbl_tip"].text(tr("每抽取1次消耗1枚天师符或{1}元宝", {board.el(4)}));
    ui["lbl_oneTime_cost"].text(board.el(4).text());
    ui["lbl_tenTime_cost"].text(board.el(5).text());
  }

  // ---- rewards for many draws ----

  void claim(const Tier& step) {
    const auto isEarlier = [&step](const Tier& other) { return other.claim == Claim::Ready && other.id < step.id; };
    // The rewards for all draws stand side by side and could be tapped in any order, but since
    // only their number is kept, a later one must wait for the earlier. Daily ones need no such
    // check, as just one is shown.
    if (step.id >= kTotal && std::ranges::any_of(total, isEarlier)) return tell(Tell::Window, runs("请按顺序领取奖励！"));
    // The reward comes from the step, not from the reply, and is copied, since the step may be
    // gone when the reply arrives.
    const auto book = [reward = step.reward](const Reply&) { addItems(reward, Show::None); };
    ask(shown, Request(kind.claim, step.id).store(book), [this, row = step.row](const Reply&) {
      openDialog("SignInReward150", row, 160);
      fetch();
    });
  }

  // ---- draws ----

  // The season's question is about ten draws, the other one about talismans that are short.
  Deal dealFor(int count) const {
    if (kind.isSeason) return {.question = {.text = count == kTen ? runs("是否消耗{1}元宝进行十次赛季寻宝？", {}, {board.el(5)}) : Runs()}};
    // Talismans are used up first and gold pays for the rest: ten draws with 4 talismans at a
    // price of 20 lack 6 and cost 120. With enough talismans the deal is empty, with neither cost
    // nor question.
    const int64_t lacking = std::max<int64_t>(0, count - board.el(3)["ticket_now"].whole()), price = times(lacking, board.el(4).whole());
    if (lacking == 0) return {};
    const char* const text = count == kTen ? "天师符不足，是否花费{1}元宝补充抽奖次数" : "天师符不足，是否花费{1}元宝购买一次抽奖次数";
    return {.cost = gold(price), .question = {.text = runs(text, {}, {price})}, .shortage = Shortage::Toast, .tooLittle = "元宝不足,请充值！"};
  }
  void useTalismans(int count) {                           // at once: without them the next draw costs gold, which he must be asked for
    Json counts = board.el(3);
    // Stops at 0, as the draws beyond the talismans were paid in gold: 4 left and ten drawn gives
    // 0, not -6.
    counts.set("ticket_now", std::max<int64_t>(0, counts["ticket_now"].whole() - count));
    board.set("3", counts);
  }
  void draw(int count) {
    if (!board) return;
    const Deal deal = dealFor(count);
    const auto book = [](const Reply& reply) { addItems(getRewardTable(reply.el(2)["reward"]), Show::None); };
    Request request(kind.draw, count);
    // For the season the gold spent is read from part 3 of the reply; for the treasures it is the
    // cost worked out in dealFor().
    request.store(book).store(kind.isSeason ? spentOf(GOLD, 3) : spentToday(deal.cost));
    // The prize is already booked when this runs, so the light and the dialogs only show it. One
    // draw sends the light round, ten go straight to the dialog.
    spend(shown, deal, request, [this, count](const Reply& reply) {
      const Items won = getRewardTable(reply.el(2)["reward"]);
      useTalismans(count);
      if (count == 1) return light(reply.el(2)["id"].as<int>(), won);
      openDialog("when_getNewToys2", rewardList(won), 4, true, true);
      fetch();
    });
  }

  // The fetch waits until the light has arrived, so that the board is not drawn anew while it
  // runs.
  void light(int cell, const Items& won) {
    constexpr int kBefore = 23;                            // steps: nearly two rounds
    constexpr double kRest = 0.5;
    const Fn arrived = [this, won] {
      fetch();
      // The hold on touches lives inside the waiting handler and so lasts over the half second
      // until the dialog opens.
      shown.after(kRest, [this, won, hold = holdTouches()] {
        ui["light"].hide();
        openDialog("when_getNewToys", rewardList(won));
      });
    };
    // A number outside the ring has no cell to run to; the prize is then shown without the light.
    if (cell < 1 || cell > kCells) return arrived();
    // A prize in cell 5 gives 23 + 5 = 28.
    runLight(shown, ui["light"], [this](int each) { return cellOf(each); }, lightAround(kCells, kBefore + cell), arrived);
  }

  const Ring& kind;
  Reply board;                                             // the whole answer: prizes, counts, prices
  Tiers daily, total;
};
const DialogEntry<PrizeRing> treasures{"Activity160", {.layout = "Activity160", .host = Host::Page, .sample = {160}}, kTreasures};
// The season has no layout of its own: it takes that of the treasures, and the constructor shows
// the parts that belong to it.
const DialogEntry<PrizeRing> season{"Activity195", {.layout = "Activity160", .host = Host::Page, .sample = {195}}, kSeason};

}  // namespace
