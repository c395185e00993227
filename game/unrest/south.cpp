// The south has come for the torn map of the hundred beasts: its story, and the race of the states for the pieces.
#include "game/core/server_time.h"
#include "game/items/gain.h"
#include "game/items/reward_ladder.h"
#include "game/net/ask.h"
#include "game/player/lord.h"
#include "game/player/ranking.h"
#include "game/state/state_look.h"
#include "game/ui/countdown.h"
#include "game/ui/empty_list.h"
#include "game/ui/managers.h"
#include "game/unrest/unrest.h"

namespace {

// Tells the story of the southern invasion in two dialogs, one before it begins and one from then
// on, and shows the race of the states in a third. Each is opened with the activity record and
// works out the step from it through Unrest; this function writes the countdown to the end of that
// step. The race also asks the server: take() spreads the reply over the members, and refresh()
// draws everything from them. A claimed reward is marked in those same members and drawn again,
// without a second question.
void countStep(Scope& shown, const Widget& label, const Unrest& south, const char* text) {
  countdown(shown, label, {.end = south.until(), .style = TimeText::Words, .pattern = runs(text)});
}

class SouthAnnounced : public Dialog {
 public:
  SouthAnnounced() {
    for (const char* way : {"btn_close", "shade"}) ui[way].onTap([this] { close(); });
    ui["lbl_desc"].text(
        tr("    南蛮诸部骤然起兵，象群踏破边关，烽烟直抵中原。\n    蛮人潜入都城，盗走百兽图，图卷在乱军之中被撕成碎片。\n    "
           "各路主公请整军备战，待蛮军出没之时，夺回散落各地的碎片！"));
  }

 private:
  void open(const Args& given) override {
    const Unrest south{given.el(1)};
    // Emptied first, so that a step other than Announced leaves no old or sample text behind.
    ui["lbl_time"].text("");
    if (south.step() == SouthStep::Announced) countStep(shown, ui["lbl_time"], south, "活动开始倒计时:{1}");
  }
};
const DialogEntry<SouthAnnounced> announced{"south_enemy_invade_not_start",
                                            {.layout = "south_enemy_invade_not_start", .sample = {Json::map({{"avalue", "1,1700100000"}})}}};

// Serves the running invasion and its aftermath with one layout; the step chooses picture and
// text.
class SouthHere : public Dialog {
 public:
  SouthHere() {
    for (const char* way : {"btn_close", "btn_ok", "shade"}) ui[way].onTap([this] { close(); });
    ui["btn_rank"].onTap([this] { openDialog("south_enemy_invade_rank", activity); });
  }

 private:
  void open(const Args& given) override {
    // Kept because the rank button hands it on long after open() has returned.
    activity = given.el(1);
    // Relies on the order of the steps: Ends and whatever is numbered after it count as over.
    const bool isOver = Unrest{activity}.step() >= SouthStep::Ends;
    ui["img_people"].picture(isOver ? "ui_hp/images/img_0359.png" : "ui_hp/images/img_0340.png");
    ui["lbl_desc"].text(isOver ? tr("活动结束后国家奖励将通过邮件的形式发放，请各位玩家注意查收。个人奖励直接在活动页面领取。")
                               : tr("    百兽图被南蛮军撕毁，碎片散落四方，请各位主公出兵讨伐。\n    "
                                    "击败南蛮军可夺回碎片，并有几率获得强力道具；率先拼合百兽图的国家可获得额外奖励。\n    "
                                    "活动期间城池被击飞，将失去活动道具效果，随机获得一种负面效果，且没有免战保护。"));
  }

  Json activity;
};
const DialogEntry<SouthHere> here{"south_enemy_invade_start",
                                  {.layout = "south_enemy_invade_start", .sample = {Json::map({{"avalue", "10,1700100000"}})}}};

// Two panels share the dialog, the ranking and the rewards for ranks, and turnTo() shows one of
// them at a time. The race with its boxes is drawn from the same reply.
class SouthRace : public Dialog {
 public:
  SouthRace() {
    for (const char* way : {"btn_close", "shade"}) ui[way].onTap([this] { close(); });
    ui["btn_reward"].onTap([this] { turnTo(false); });
    ui["btn_back"].onTap([this] { turnTo(true); });
  }

 private:
  void open(const Args& given) override {
    // The members outlive a closing, so they are emptied before the first refresh(); otherwise the
    // last visit's standings would show until the reply comes.
    states = {};
    own = {};
    ranks.clear();
    places.clear();
    goals.clear();
    countTime({given.el(1)});
    turnTo(true);
    refresh();
    ask(shown, Request("getAct184Info").wait(Wait::Box).tell(Tell::Toast), [this](const Reply& reply) { take(reply); });
  }

  void countTime(const Unrest& south) {
    ui["lbl_time"].text("");
    // No step matches more than one of these lines; a step that matches none leaves the label
    // empty.
    const int step = south.step();
    if (step == SouthStep::Runs || step == SouthStep::RunsOn) countStep(shown, ui["lbl_time"], south, "活动倒计时:{1}");
    if (step == SouthStep::Ends) countStep(shown, ui["lbl_time"], south, "活动结束倒计时:{1}");
    if (step == SouthStep::Settles) countStep(shown, ui["lbl_time"], south, "活动结算倒计时:{1}");
  }

  void turnTo(bool ranking) const {
    ui["pnl_rank"].show(ranking);
    ui["pnl_reward"].show(!ranking);
  }

  // Rank rewards and state goals arrive in the same form. The whole row is kept too, since
  // RankStep reads the first and last rank from it.
  static Tiers tiersOf(const Json& rows) {
    Tiers all;
    for (const Json& row : rows)
      all.push_back({.id = row["id"].as<int>(),
                     .need = row["fragment"].whole(),
                     .claim = claimOf(row["is_gain"].whole()),
                     .reward = getRewardTable(row["reward"]),
                     .row = row});
    return all;
  }

  void take(const Reply& reply) {
    states = reply.el(2);
    // Has to be set before mergeOwn() below, which works the player's own rank into the list.
    own = ownRank(reply.el(3)["rank"].as<int>(), reply.el(3)["fragment"].whole());
    ranks.clear();
    for (const Json& row : reply.el(4)) {
      ranks.push_back(readRank(row));
      // The score shown here is the number of pieces, so it replaces whatever readRank() has put
      // there.
      ranks.back().score = row["fragment"].whole();
    }
    ranks = mergeOwn(std::move(ranks), own);
    places = tiersOf(reply.el(5));
    goals = tiersOf(reply.el(6));
    refresh();
  }

  void refresh() override {
    drawRace();
    drawRanks();
    drawPlaces();
  }

  // ---- The race of the states

  double wayOf(int64_t pieces) const {                     // from 0 to 1, along the bar
    // The last goal is the full length of the bar, which needs the goals in rising order. With a
    // last goal of 2000, 500 pieces give 0.25 and 3000 are held at 1. Without goals the result is
    // 0 and nothing is divided.
    const int64_t whole = goals.empty() ? 0 : goals.back().need;
    return whole > 0 ? std::clamp(static_cast<double>(pieces) / static_cast<double>(whole), 0.0, 1.0) : 0;
  }
  int64_t piecesOf(int state) const { return states[std::to_string(state)]["fragment"].whole(); }
  // Moves sideways only and keeps the height from the layout: a way of 0.25 over a width of 400
  // gives x = 100.
  void moveAlong(const Widget& mark, double way) const { mark.place({static_cast<float>(way) * ui["marks"].size().width, mark.place().y}); }

  void drawRace() {
    constexpr int kGoals = 4, kStates = 3;                 // for which there is room
    // The bar and the boxes follow the player's own state, while the icons show all three.
    const int64_t pieces = piecesOf(Uinfo::getUState());
    ui["pb_reward"].percent(100 * wayOf(pieces));
    for (int state = 1; state <= kStates; ++state) {
      const Widget icon = ui[fmt::format("icon{}", state)];
      moveAlong(icon.picture(stateLook(state).south), wayOf(piecesOf(state)));
      // States with equally many pieces stand on the same spot; the player's own then lies on top.
      icon.node()->setOrder(state == Uinfo::getUState() ? 1 : 0);
    }
    for (int place = 1; place <= kGoals; ++place) {
      const Widget mark = ui[fmt::format("tier_{}", place)];
      // With three goals the fourth mark is hidden. Goals beyond the fourth get no mark, though
      // the last one still sets the length of the bar.
      mark.show(place <= std::ssize(goals));
      if (place > std::ssize(goals)) continue;
      const Tier& goal = goals[static_cast<size_t>(place - 1)];
      moveAlong(mark, wayOf(goal.need));
      drawBox(place, goal, pieces >= goal.need);
    }
  }

  void drawBox(int place, const Tier& goal, bool isReached) {
    const auto part = [&](const char* name) { return ui[fmt::format("{}{}", name, place)]; };
    // Both are needed: a reward can be marked Ready while the state still lacks the pieces for it.
    const bool isReady = isReached && goal.claim == Claim::Ready;
    part("val").text(std::to_string(goal.need));
    part("check").show(isReached && goal.claim == Claim::Taken);
    part("btn-0").picture(isReady ? "ui_hp/images/img_0343.png" : "ui_hp/images/img_0344.png").grey(!isReady);
    // goal is captured by value, because take() may replace the ladder while the box is on screen.
    // A box that can't be claimed shows its contents instead.
    part("btn").onTap([this, goal, box = part("btn-0"), isReady] {
      if (!isReady) return openDialog("BoxRewardsTip", box, rewardList(goal.reward));
      claim("gainAct184StateReward", goals, goal.id);
    });
  }

  // ---- The players

  void drawRanks() const {
    // Rank 0 stands for no rank, also before the reply has come.
    ui["lbl_my_rank_text"].text(own.rank ? std::to_string(own.rank) : tr("无"));
    fillList(ui["list_rank"], "rank_row", ranks, [this](const Widget& cell, const RankRow& row) { drawRanked(cell, row, placeOf(row.rank), "无"); });
    // states is empty until take() has run, which tells a list still waiting for its reply from
    // one that has been answered.
    if (!states) sayNothing(ui["list_rank"]);
  }
  // Both ends of a range count. With ranges 1 to 1, 2 to 3 and 4 to 10, rank 3 gives 2, while rank
  // 11 and rank 0 give 0, for no reward.
  int placeOf(int rank) const {                            // which reward, from 1
    const auto holds = [rank](const Tier& tier) { return RankStep{tier.row}.first() <= rank && rank <= RankStep{tier.row}.last(); };
    const auto found = std::ranges::find_if(places, holds);
    return rank > 0 && found != places.end() ? static_cast<int>(found - places.begin()) + 1 : 0;
  }

  void drawPlaces() {
    fillList(ui["list_reward"], "rank_reward", places, [this](const Widget& cell, const Tier& tier) {
      cell["lbl_rank"].text(tr("第{1}名-\n第{2}名", {RankStep{tier.row}.first(), RankStep{tier.row}.last()}));
      fillItems(cell["pnl_reward"], tier.reward, {.cell = "item_small"});
      drawClaim(cell["btn_get"].onTap([this, id = tier.id] { claim("gainAct184PersonalReward", places, id); }), tier.claim);
    });
  }

  // Works for both ladders. The handler keeps a reference to ladder, so callers must pass a
  // member, never a local.
  void claim(const char* command, Tiers& ladder, int id) {
    ask(shown, Request(command, id).tell(Tell::Toast).store(gained(2, Show::Toasts)), [this, &ladder, id](const Reply&) {
      // Looked up by id only now, since the ladder may have been refilled during the wait; a tier
      // that has gone is passed over. Until the reply comes the reward stays as it was.
      if (const auto tier = std::ranges::find(ladder, id, &Tier::id); tier != ladder.end()) tier->claim = Claim::Taken;
      refresh();
    });
  }

  Json states;
  RankRow own{};
  std::vector<RankRow> ranks;
  Tiers places, goals;                                     // rewards for ranks, and of the state
};
const DialogEntry<SouthRace> race{"south_enemy_invade_rank",
                                  {.layout = "south_enemy_invade_rank", .sample = {Json::map({{"avalue", "10,1700100000"}})}}};

}  // namespace
