// The honour of the state: three gifts for what it does in a day, and who did most of it this week.
#include "engine/ui/page_view.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/items/gain.h"
#include "game/items/info_tip.h"
#include "game/items/reward_ladder.h"
#include "game/platform/profile.h"
#include "game/player/lord.h"
#include "game/player/records.h"
#include "game/state/season.h"
#include "game/state/state_info.h"
#include "game/ui/effects.h"
#include "game/ui/help_id.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

// Gifts are numbered from 1 to this, and kGift has to have as many rows. The number is also an
// offset into the record: element 5 + gift tells whether it was taken, and 8 + gift what is in it.
constexpr int kGifts = 3;

struct Gift {
  const char *title, *aim, *picture;
};
constexpr Gift kGift[] = {{"初级荣誉礼包", "每日初级荣誉目标", "ui_hp/icon/icon_0430.png"},
                          {"中级荣誉礼包", "每日中级荣誉目标", "ui_hp/icon/icon_0431.png"},
                          {"高级荣誉礼包", "每日高级荣誉目标", "ui_hp/icon/icon_0432.png"}};
struct Aim {                                               // where the record has its count, and what the target calls it
  const char* text;
  int element;
  const char* target;
};
// StateInfo::canClaimHonourReward tests the same three pairs of element and target. A change to
// one must be made in the other, or a gift could show all its counts in green and still not be
// claimable.
constexpr Aim kAims[] = {{"国家建设次数 ", 3, "build"}, {"国家国战次数 ", 4, "group"}, {"国家城战次数 ", 5, "city"}};

struct Ranking {
  const char *title, *count;
};
// Type 1 in the record is the first row here, type 2 the second and so on, so the order is bound
// to the server's numbers.
constexpr Ranking kRankings[] = {{"每周城战次数排行", "城战次数"}, {"每周国战次数排行", "国战次数"}, {"每周建设次数排行", "建设次数"}};

// What the week brings to a rank: votes where officials are elected, points while the season is fought.
Runs rewardOf(int rank, bool hasVotes, bool hasPoints) {
  // Ranks start at 1, so the first number of each table is a filler. Rank 1 brings 20 votes and 10
  // points, rank 5 brings 8 and 4, and a rank above 5 would read past the end.
  constexpr int kVotes[] = {0, 20, 15, 12, 10, 8}, kPoints[] = {0, 10, 8, 6, 5, 4};
  constexpr Color kWord = DarkWindowTxtColor::CUSTOM, kNumber = DarkWindowTxtColor::GREEN;
  constexpr float kLetters = 20;
  Runs line;
  if (hasVotes) line = runs("选票|x{1}", {kWord, kNumber}, {kVotes[rank]}, kLetters);
  // The space before the points is needed only when votes stand before them. With neither, the
  // line stays empty.
  if (hasPoints) line = line + runs(hasVotes ? " 赛季积分|x{1}" : "赛季积分|x{1}", {kWord, kNumber}, {kPoints[rank]}, kLetters);
  return line;
}

class StateHonour : public Dialog {
 public:
  StateHonour() {
    const auto pages = ui["page_view"].as<PageView>();
    ui["btn_left"].onTap([this] { turn(-1); });
    ui["btn_right"].onTap([this] { turn(1); });
    // A page turned by hand reaches showArrows here, so the arrows follow it as they do the
    // buttons.
    pages->onTurn([this](int page) { showArrows(page); });
  }

 private:
  void open(const Args&) override {
    renewDaily();
    // Draws what is already known, and again when the ranks have come. The page to start with is
    // chosen after the reply, as it depends on the new claims.
    refresh();
    ask(shown, Request("getStateRankInfo").store([](const Reply& reply) { StateInfo::initStateRankInfo(reply); }), [this](const Reply&) {
      refresh();
      showGift(bestGift());
      scrollTo(ui["list_rank"], 1, std::ssize(kRankings));
    });
  }

  static Json record() { return Uinfo::getInfoFromLocal(InfoType::STATE_RANK); }
  // In a state that is independent no votes are shown or given.
  static bool elects() { return !StateInfo::isIndependent(); }
  // Ready is asked first, then the mark of a gift taken: for gift 2 that is element 7. Open is all
  // the rest, which are gifts whose aims aren't reached.
  static Claim claimOf(int gift) {
    if (StateInfo::canClaimHonourReward(gift, record())) return Claim::Ready;
    return record().el(5 + gift).whole() == 1 ? Claim::Taken : Claim::Open;
  }

  void refresh() override {
    ui["img_vote"].show(elects());
    ui["lbl_vote"].show(elects()).text(tr("已拥有选票数:{1}", {Uinfo::getInfoFromLocal(InfoType::PLAYER)["uvote"].whole()}));
    fillList(ui["page_view"], "StateHonour_reward_item", kGift,
             [this](const Widget& page, const Gift& gift, int number) { drawGift(page, gift, number); });
    showRankings();
  }

  // ---- The gifts

  void drawGift(const Widget& page, const Gift& gift, int number) {
    const Claim claim = claimOf(number);
    page["lbl_title"].text(tr(gift.title));
    page["lbl_desc"].text(tr(gift.aim));
    page["img_icon"].picture(gift.picture);
    page["img_claimed"].show(claim != Claim::Open).picture(claim == Claim::Taken ? "ui_hp/icon/icon_0229.png" : "ui_hp/icon/icon_0228.png");
    highlight(page["btn_icon"], ButtonEffect::CIRCLE_YELLOW, claim == Claim::Ready);
    // place counts the three groups of labels and goes up in the last line that uses it, so the
    // second aim fills lbl_aim2, lbl_count2 and lbl_target2.
    for (int place = 1; const Aim& aim : kAims) {
      // Targets lie in element 12, one set for each gift, while the count is the same for all
      // three gifts.
      const int64_t count = record().el(aim.element).whole(), target = record().el(12).el(number)[aim.target].whole();
      page[fmt::format("lbl_aim{}", place)].text(tr(aim.text));
      page[fmt::format("lbl_count{}", place)]
          .text(std::to_string(count))
          .color(count >= target ? LightWindowTxtColor::GREEN : LightWindowTxtColor::RED);
      page[fmt::format("lbl_target{}", place++)].text(fmt::format("/{}", target));
    }
    // The claim is read again at the tap and not captured, because the record may have changed
    // since the page was drawn.
    page["btn_icon"].onTap([this, number, icon = page["btn_icon"]] {
      if (claimOf(number) == Claim::Ready)
        take(number);
      else
        explain(number, icon);
    });
  }

  static void explain(int gift, const Widget& icon) {
    constexpr int kScores = 120;                           // the lord's level from which points count
    Items reward = getRewardTable(record().el(8 + gift));
    // Season points are dropped from the list below level 120 or while no season is being fought.
    // If nothing else is in the gift, no tip appears.
    if (Uinfo::getPlayerLv() < kScores || !currentSeason().inBattle) std::erase_if(reward, [](const Item& item) { return item.id == SEASON_POINTS; });
    if (!reward.empty()) InfoTip::showRewardWithCount(reward, icon);
  }

  void take(int gift) {
    // Marks the gift in the record held here, so it shows as taken without another request. Taking
    // gift 1 sets element 6 to 1, and initStateRankInfo stores the changed copy and lets the red
    // points be looked at again.
    const auto mark = [gift](const Reply&) {
      Json now = record();
      now.set(std::to_string(5 + gift), 1);
      StateInfo::initStateRankInfo(now);
    };
    ask(shown, Request("getStateDayReward", gift).once().store(gained(2)).store(mark), [this](const Reply&) { refresh(); });
  }

  static int bestGift() {                                  // one that can be claimed, else the next one to reach
    // Goes through all gifts for a ready one before it looks for an open one. Taken, open, ready
    // gives 3; taken, open, open gives 2; with all taken it stays at the last.
    for (const Claim wanted : {Claim::Ready, Claim::Open})
      for (int gift = 1; gift <= kGifts; ++gift)
        if (claimOf(gift) == wanted) return gift;
    return kGifts;
  }

  void turn(int pages) { showGift(ui["page_view"].as<PageView>()->page() + pages); }
  void showGift(int gift) {
    // turn adds its step unchecked, so a step back from page 1 arrives here as 0 and is dropped.
    if (gift < 1 || gift > kGifts) return;
    ui["page_view"].as<PageView>()->turnTo(gift);
    showArrows(gift);
  }
  void showArrows(int gift) {
    ui["btn_left"].enable(gift > 1);
    ui["btn_right"].enable(gift < kGifts);
  }

  // ---- The rankings

  void showRankings() {
    // A ranking without a single row is left out of the list, so what is passed on is the type and
    // not the place in the list.
    std::vector<int> types;
    for (int type = 1; type <= std::ssize(kRankings); ++type)
      if (rows::find(record().el(2), "type", type)) types.push_back(type);
    fillList(ui["list_rank"], "StateHonour_rank_item", types, [](const Widget& cell, int type) { drawRanking(cell, type); });
  }

  static void drawRanking(const Widget& cell, int type) {
    constexpr int kPlaces = 5;
    // The table with a column for rewards is used if there are votes or points to win; otherwise
    // the plain one is shown and the other hidden.
    const bool hasPoints = currentSeason().inBattle, hasReward = elects() || hasPoints;
    cell["lbl_title"].text(tr(kRankings[type - 1].title));
    cell["pnl_new"].show(hasReward);
    cell["pnl_old"].show(!hasReward);
    const Widget table = cell[hasReward ? "pnl_new" : "pnl_old"];
    table["lbl_head3"].text(tr(kRankings[type - 1].count));
    // Rows of all types lie mixed in one list, and the rank is the place among those of this type.
    // In types 1, 2, 1 the third row is rank 2 of type 1, so the order of the reply must be kept.
    std::vector<Json> best;
    for (const Json& row : record().el(2))
      if (row["type"].whole() == type) best.push_back(row);
    for (int rank = 1; rank <= kPlaces; ++rank) {
      const Widget line = table[fmt::format("entry_{}", rank)];
      // Lines without a row are hidden, and this test also guards the index into best. Three rows
      // show entries 1 to 3 and hide 4 and 5.
      const bool isTaken = rank <= std::ssize(best);
      line.show(isTaken);
      if (!isTaken) continue;
      const Json& row = best[static_cast<size_t>(rank) - 1];
      line["lbl_name"].text(Profile{row}.name());
      line["lbl_count"].text(row["count"].text());
      // kPlaces keeps rank within the tables of rewardOf.
      if (hasReward) write(line["pnl_reward"], rewardOf(rank, elects(), hasPoints), kCentred);
    }
  }
};
const DialogEntry<StateHonour> entry{"StateHonour", {.layout = "StateHonour", .title = "国家荣誉"}};

}  // namespace
