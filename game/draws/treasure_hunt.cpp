// Ancient treasures: how many he has found, the celebrations of his state, the ranking of those who were first, and what their places bring.
#include "game/activities/page.h"
#include "game/activities/slide.h"
#include "game/core/amount.h"
#include "game/draws/lights.h"
#include "game/items/gain.h"
#include "game/player/ranking.h"
#include "game/ui/hold.h"

namespace {

constexpr int64_t kWhole = 30;                             // treasures that are handed in
constexpr int kFrameOf[] = {1, 2, 3, 4, 8, 12, 16, 15, 14, 13, 9, 5, 6, 7, 11, 10};   // of each reward as the server counts them

enum class Offer { Nothing, Lost, Far, Ready, Taken };     // what a step of the ranking has for him

struct Hunt {
  Json reply{};

  explicit operator bool() const { return static_cast<bool>(reply); }
  int64_t found() const { return reply.el(2)["treasure"].whole(); }
  int64_t celebrations() const { return reply.el(2)["cheers"].whole(); }
  int64_t celebrated() const { return reply.el(2)["done"].whole(); }
  bool isRewarded() const { return reply.el(2)["rank_reward"].whole() > 0; }
  Json prizes() const { return reply.el(3); }
  Json steps() const { return reply.el(4); }
  int rank() const { return std::max(0, reply.el(6).as<int>()); }
  int64_t most() const { return reply.el(8).whole(); }     // celebrations; 0: without end
  bool isOver() const { return most() > 0 && celebrated() >= most(); }
  bool calls() const { return celebrations() > 0 || (found() >= kWhole && !isRewarded()); }

  Offer offer(int number) const {
    const RankStep step{steps().el(number)};
    if (rank() > 0 && found() >= kWhole) {
      if (rank() > step.last()) return Offer::Lost;
      return rank() < step.first() ? Offer::Nothing : isRewarded() ? Offer::Taken : Offer::Ready;
    }
    const int64_t open = reply.el(7).whole();
    return number < open ? Offer::Lost : number == open ? Offer::Far : Offer::Nothing;
  }
  void set(const char* field, int64_t value) {
    Json record = reply.el(2);
    record.set(field, value);
    reply.set("2", record);
  }
};

class TreasureHunt : public ActivityPage {
 public:
  TreasureHunt() {
    for (const auto& [button, from, to, up] : kWays)
      ui[button].onTap([this, from, to, up] { slide(shown, ui[from], ui[to], {0, ui.size().height * (up ? 1.f : -1.f)}); });
    ui["btn_happy"].onTap([this] { celebrate(); });
  }

 private:
  struct Way {
    const char *button, *from, *to;
    bool up;
  };
  static constexpr Way kWays[] = {{"btn_goto_happy", "pnl_entry", "pnl_happy", true},  {"btn_goto_rank", "pnl_entry", "pnl_rank", true},
                                  {"btn_reward", "pnl_rank", "pnl_rank_reward", true}, {"btn_back_happy", "pnl_happy", "pnl_entry", false},
                                  {"btn_back_rank", "pnl_rank", "pnl_entry", false},   {"btn_back_reward", "pnl_rank_reward", "pnl_rank", false}};

  void load() override {
    timeLeft(ui["lbl_time"]);
    ui["light"].hide();
    if (!renews())
      for (const char* panel : {"pnl_entry", "pnl_happy", "pnl_rank", "pnl_rank_reward"}) ui[panel].show(panel == std::string_view("pnl_entry"));
    ask(shown, Request("getAct170Info").tell(Tell::Toast), [this](const Reply& reply) {
      hunt = {reply};
      drawRules();
      refresh();
    });
  }

  void drawRules() const {
    constexpr Color kCream = DarkWindowTxtColor::CUSTOM_YELLOW;
    const auto rules = [this](const char* panel, const char* text, Color color, float size) {
      write(ui[panel], runs(text, {color}, {}, size), {.lineSpace = 4});
    };
    rules("pnl_desc",
          "1.探访古代遗迹能得到一定资源和古代珍宝。\n2.成功击飞拥有珍宝的敌国城池可掠夺1枚古代珍宝。\n"
          "3.有古代珍宝的主公城池被击飞会失去数枚古代珍宝，但不损失任何资源，并只有10分钟保护。\n4.率先探访到30份古代珍宝可领取排行奖励。\n"
          "5.每当本国有主公收集到30份古代珍宝，全国国民都能进行一次举国欢庆。每位主公最多可进行50次。",
          LightWindowTxtColor::CUSTOM, 22);
    rules("pnl_desc_happy",
          "每位本国主公探访齐30份古代珍宝全国主公均可举国欢庆一次\n全服前5收集齐珍宝的主公所属国国民均可获得不同档位的举国欢庆礼包。", kCream, 24);
    rules("pnl_desc_rank", "活动开始后，探访齐30份古代珍宝的主公可领奖，越先探访齐珍宝的主公领奖越好", kCream, 24);
  }

  void refresh() override {
    if (!hunt) return;
    drawCounts();
    drawBoard();
    drawRanking();
    drawSteps();
  }

  void drawCounts() const {
    namespace Ink = DarkWindowTxtColor;
    const bool canCelebrate = hunt.celebrations() > 0 && !hunt.isOver();
    const Runs celebrations = hunt.isOver()  ? runs("举国欢庆次数已用完", {Ink::CUSTOM})
                              : canCelebrate ? runs("当前还可以举国欢庆|{1}|次", {Ink::CUSTOM, Ink::GREEN, Ink::CUSTOM}, {hunt.celebrations()})
                                             : runs("当前无法开启举国欢庆", {Ink::CUSTOM});
    for (const char* panel : {"pnl_happy_count", "pnl_count"}) write(ui[panel], celebrations, kCentred);
    ui["btn_happy"].enable(canCelebrate);
    ui["lbl_cap"].text(tr("举国欢庆上限次数({1}/{2})", {hunt.celebrated(), hunt.most()})).show(hunt.most() > 0);
    write(ui["pnl_treasure"],
          hunt.found() < kWhole ? runs("已探访到的古代珍宝（|{1}|/{2}）", {Ink::CUSTOM, Ink::GREEN, Ink::CUSTOM}, {hunt.found(), kWhole})
                                : runs("已经寻访到30枚古代珍宝", {Ink::CUSTOM}),
          kCentred);
    ui["pb_treasure"].percent(percentOf(hunt.found(), kWhole));
  }

  void drawBoard() const {
    for (int number = 1; number <= std::ssize(kFrameOf); ++number) {
      const Items prize = prizeOf(number);
      const Widget frame = frameOf(kFrameOf[number - 1]);
      frame.show(!prize.empty());
      if (!prize.empty()) drawItem(frame, prize.front());
    }
  }
  Widget frameOf(int number) const { return ui[fmt::format("img_frame{}", number)]; }
  Items prizeOf(int number) const { return getRewardTable(hunt.prizes().el(number)["reward"]); }

  void drawRanking() const {
    std::vector<RankRow> rows;
    for (const Json& lord : hunt.reply.el(5)) {
      rows.push_back(readRank(lord));
      rows.back().score = lord["treasure"].whole();
    }
    fillList(ui["list_rank"], "rank_row", mergeOwn(std::move(rows), ownRank(hunt.rank(), hunt.found())),
             [this](const Widget& cell, const RankRow& row) { drawRanked(cell, row, stepOf(row.rank, hunt.steps())); });
  }

  void drawSteps() {
    fillList(ui["list_reward"], "rank_reward", hunt.steps(), [this](const Widget& cell, const Json& step, int number) {
      const Offer offer = hunt.offer(number);
      drawStep(cell, step, number);
      cell["lbl_get"].text(tr("已被抢先领取")).show(offer == Offer::Lost);
      cell["img_get"].show(offer == Offer::Taken);
      cell["btn_get"].text(tr(offer == Offer::Ready ? "领取" : "未达成")).show(offer == Offer::Ready || offer == Offer::Far);
      cell["btn_get"].enable(offer == Offer::Ready).onTap([this] { claim(); });
    });
  }

  void claim() {
    ask(shown, Request("gainAct170RankReward").tell(Tell::Toast).store(gained(2)), [this](const Reply&) {
      hunt.set("rank_reward", 1);
      follow();
    });
  }

  void celebrate() {
    if (!hunt) return;                                     // it would be won unseen
    const auto number = [](const Reply& reply) { return std::max(1, reply.el(2).as<int>()); };
    const auto book = [prizes = hunt.prizes(), number](const Reply& reply) {
      addItems(getRewardTable(prizes.el(number(reply))["reward"]), Show::None);
    };
    ask(shown, Request("gainAct170Reward").tell(Tell::Toast).store(book), [this, number](const Reply& reply) {
      hunt.set("cheers", hunt.celebrations() - 1);
      hunt.set("done", hunt.celebrated() + 1);
      follow();
      light(number(reply));
    });
  }
  void light(int number) {
    constexpr double kRest = 0.1;
    const int to = number <= std::ssize(kFrameOf) ? kFrameOf[number - 1] : 1, from = std::exchange(stood, to);
    runLight(
        shown, ui["light"], [this](int frame) { return frameOf(frame); }, lightOverFrames(from, to),
        [this, won = prizeOf(number)] {
          shown.after(kRest, [this, won, hold = holdTouches()] {
            ui["light"].hide();
            openDialog("when_getNewToys", rewardList(won));
          });
        });
  }

  void follow() {
    if (!hunt.calls()) setRedSpot(aid, false);
    refresh();
  }

  Hunt hunt;
  int stood = 1;                                           // the frame where the light has stopped
};
const DialogEntry<TreasureHunt> entry{"Activity170", {.layout = "Activity170", .host = Host::Page, .sample = {170}}};

}  // namespace
