// The rankings of activities and, sliding over them, what their places bring.
#include "engine/time.h"
#include "game/activities/page.h"
#include "game/activities/slide.h"
#include "game/config/ids.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/items/reward_ladder.h"
#include "game/platform/game_server.h"
#include "game/platform/profile.h"
#include "game/platform/user.h"
#include "game/player/activity_record.h"
#include "game/player/ranking.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/ui/empty_list.h"

namespace {

// What each reader makes of its reply, so that the page need not know how the replies differ.
// Claims go with the steps by position; where one is missing, show() takes the step as open. A
// start time of 0 means that claiming is possible at once.
struct Ranking {
  std::string score{};                                     // what it counts
  Runs rules{};
  std::vector<RankRow> rows{};
  Json steps{};                                            // min_rank, max_rank and reward
  std::vector<Claim> claims{};                             // of the steps
  int64_t opens = 0;                                       // from then on they can be claimed
};

// What sets one ranking apart from another. The page sends the question, gives the reply to read
// and draws the result; the other fields adjust texts and cells. Without a claim function the page
// has no buttons for rewards and no red spot.
struct Kind {
  Request (*question)(int aid);
  Ranking (*read)(const Reply&, int aid);
  Request (*claim)(int aid, const Tier& step) = nullptr;   // else their rewards come by mail
  const char* none = "未上榜";                                // for a place that brings nothing
  TimeText time = TimeText::LongClock;
  const char* rules = nullptr;                             // where they are always the same
  std::string (*places)(const RankStep&, int number) = nullptr;   // of a step, where they are called otherwise
};

// ---- by deeds: gold charged, buildings, wars, ...

// The first ten, and himself.
void shorten(std::vector<RankRow>& rows) {
  constexpr size_t kMost = 11;
  if (rows.size() <= kMost) return;
  const auto own = std::ranges::find(rows, true, &RankRow::own);
  // The copy has to come before the resize, which would destroy his row.
  if (own != rows.end() && own - rows.begin() >= std::ptrdiff_t{kMost}) rows[kMost - 1] = *own;
  rows.resize(kMost);
}

// Activity 306 gets a second sentence of its own that depends on the least quality that counts: 2
// gives the blue text, any other value the green one.
Runs rulesOf(int aid, int64_t leastQuality) {
  constexpr int kForging = 306, kBlue = 2;
  const char* const more = aid != kForging         ? "活动结束后未领取奖励将以邮件的方式补发"
                           : leastQuality == kBlue ? "打造蓝色或蓝色以上品质装备才记录打造次数"
                                                   : "打造绿色或绿色以上品质装备才记录打造次数";
  constexpr Color kInk = DarkWindowTxtColor::GREEN;
  return runs("活动首日晚7点开始按排名计算奖励，", {kInk}, {}, 24) + runs(more, {kInk}, {}, 24);
}

Ranking readDeeds(const Reply& reply, int aid) {
  const Json record = reply.el(2), activity = record["act_info"], own = record["me_info"];
  const std::vector<std::string> texts = fields(activity["desc"].text());
  // The description is a list of texts, the second of which is the caption of the score; it stays
  // empty if there is no second.
  Ranking ranking{.score = texts.size() > 1 ? texts[1] : "",
                  .rules = rulesOf(aid, record["act_params"]["base_qua"].whole()),
                  .steps = record["cfg"],
                  .opens = activity["reward_ts"].whole()};
  for (const Json& row : record["rank_info"]) {
    ranking.rows.push_back(readRank(row));
    ranking.rows.back().score = rounded(row["value"].real());
  }
  // His own row is merged in before the list is shortened, because shorten() looks for it there.
  ranking.rows = mergeOwn(std::move(ranking.rows), ownRank(own["rank"].as<int>(), rounded(own["value"].real())));
  shorten(ranking.rows);

  // Claims go by the best rank he ever held, not by the present one, so falling back later does
  // not lose a reward. 0 means that he was never ranked.
  const int64_t best = own["history_rank"].whole();
  // One number for each step, 1 where it is taken. The list may be shorter than the steps; those
  // beyond its end count as not taken.
  const std::vector<int64_t> taken = numbers(ActivityRecord{activity}.value().text());
  for (const Json& step : ranking.steps) {
    const size_t place = ranking.claims.size();
    // A step is reached if the best rank is not behind its last place. With steps that end at 1, 3
    // and 10, a best rank of 3 reaches the second and the third.
    const bool isTaken = place < taken.size() && taken[place] == 1, isReached = best > 0 && best <= RankStep{step}.last();
    ranking.claims.push_back(claimOf(isTaken, isReached));
  }
  return ranking;
}

// One kind for several activities, so the number of the activity goes along with both requests.
constexpr Kind kDeeds{.question = [](int aid) { return Request("getActRankInfo", aid); },
                      .read = readDeeds,
                      .claim = [](int aid, const Tier& step) { return Request("getActRankReward", aid, step.id).store(gained(2)); },
                      .none = "",
                      .time = TimeText::DayClock};

// ---- by power, within his state

Runs prizesOf(const Json& steps) {
  namespace Ink = DarkWindowTxtColor;
  // Steps count from 1, rewards within a step from 0. A step with fewer rewards leaves the name
  // empty instead of reading past the end.
  const auto name = [&steps](int step, size_t place) {
    const Items reward = getRewardTable(steps.el(step)["reward"]);
    return place < reward.size() ? getItemInfo(reward[place]).name : "";
  };
  // The bars make seven pieces for the seven colours. The places 1, 2 to 3 and 4 to 10 are fixed
  // in the text, so it fits only while the first three steps cover just those.
  return runs(
      "活动末日晚7点锁定本国战力排名发放奖励，第1名可获得|{1}以及{2}|；第2、3名可获得|{3}及{4}|；第4~10名可获得|{5}和{6}|"
      "。活动结束后未领取的奖励将以邮件的方式补发",
      {Ink::CUSTOM, Ink::PURPLE, Ink::CUSTOM, Ink::RED, Ink::CUSTOM, Ink::GOLD, Ink::CUSTOM},
      {name(1, 0), name(1, 1), name(2, 0), name(2, 1), name(3, 0), name(3, 1)}, 22);
}

Ranking readPower(const Reply& reply, int) {
  // He starts with rank 0 and the power from his own profile, as the reply has no separate part
  // for him.
  const RankRow own = ownRank(0, User::profile().power());
  Ranking ranking{.score = tr("战力"), .steps = Json::array()};
  for (const Json& row : reply.el(3)) {
    ranking.rows.push_back(readRank(row));
    // The ranking is within one state, so each row gets his.
    ranking.rows.back().state = own.state;
    ranking.rows.back().score = Profile{row}.power();
  }
  ranking.rows = mergeOwn(std::move(ranking.rows), own);
  // The steps are gathered into an array first, because prizesOf() and the page both read them
  // from there.
  for (const Json& step : reply.el(4)) ranking.steps.add(step);
  ranking.rules = prizesOf(ranking.steps);
  for (const int64_t state : numbers(reply.el(5).text()))
    ranking.claims.push_back(state == 1 ? Claim::Taken : state == 0 ? Claim::Ready : Claim::Open);
  return ranking;
}

Request claimByPower(int, const Tier& step) {
  const bool bringsRobe = std::ranges::count(step.reward, static_cast<int>(HERO_SKIN), &Item::id) > 0;
  // The reward is copied into the handler, as the step is only borrowed and the reply comes later.
  return Request("doAct404", step.id).store([reward = step.reward, bringsRobe](const Reply&) {
    addItems(reward, Show::Toasts);
    if (bringsRobe) refetch(session(), {InfoType::ITEM});  // who has it already is given something else
  });
}
// The first step is a single place. From a last place of 10 on the text breaks into two lines: 2
// to 3 stays on one, 4 to 10 takes two.
std::string placesByPower(const RankStep& step, int number) {
  constexpr int64_t kLong = 10;                            // numbers that need two lines
  return number == 1 ? tr("第{1}名", {step.last()}) : tr(step.last() < kLong ? "第{1}~{2}名" : "第{1}~\n{2}名", {step.first(), step.last()});
}
constexpr Kind kPower{
    .question = [](int) { return Request("getAct404Info"); }, .read = readPower, .claim = claimByPower, .none = "无", .places = placesByPower};

// ---- by gold charged, across servers

std::string serverName(const GameServer& server) { return tr("{1}{2}", {tr(server.sign()), server.number()}); }

Ranking readCharges(const Reply& reply, int) {
  // The amount is under "charge" in some rows and under "value" in others; the first is taken
  // where it exists.
  const auto charge = [](const Json& row) { return rounded((row["charge"] ? row["charge"] : row["value"]).real()); };
  // No claims are filled in, as neither kind that uses this reader lets him claim on the page.
  Ranking ranking{.steps = reply.el(2)};
  for (const Json& row : reply.el(3)) {
    ranking.rows.push_back(readRank(row));
    ranking.rows.back().score = charge(row);
    ranking.rows.back().server = serverName({row});
  }
  RankRow own = ownRank(reply.el(4)["rank"].as<int>(), charge(reply.el(4)));
  // The name of his server is taken from the local user data, not from his part of the reply.
  own.server = serverName({User::server});
  ranking.rows = mergeOwn(std::move(ranking.rows), own);
  // Done after the merge, so that his own row loses its flag as well.
  for (RankRow& row : ranking.rows) row.state = 0;         // there is no room for flags
  return ranking;
}

// Two kinds share this question and its reader; they differ only in the rules they show.
Request askCharges(int) { return Request("getAct186Info"); }
constexpr Kind kCharges{.question = askCharges,
                        .read = readCharges,
                        .rules =
                            "1、活动结束前12小时，统计通道关闭，得到最终排名。\n2、活动结束后根据排名发放对应的奖励。\n"
                            "3、累计充值前100的玩家可获得丰厚奖励，周年庆限时主城皮肤，等您来拿。"};
constexpr Kind kServers{.question = askCharges,
                        .read = readCharges,
                        .rules =
                            "1、活动期间，设立跨服充值排行榜，此排行榜为跨服。如出现充值数额相同，则按照时间排序，早的排名靠前\n"
                            "2、开启活动的服务器都参与排行，活动结束后根据排名发放对应的奖励\n3、排行榜上显示角色名、服务器、充值金额\n"
                            "4、根据服务器区分。每组专服，组成一组排行榜。"};

class RankingPage : public ActivityPage {
 public:
  explicit RankingPage(const Kind& itsKind) : kind(itsKind) {
    ui["btn_reward"].onTap([this] { slide(shown, ui["ranking"], ui["rewards"], {0, ui.size().height}); });
    ui["btn_back"].onTap([this] { slide(shown, ui["rewards"], ui["ranking"], {0, -ui.size().height}); });
  }

 private:
  void load() override {
    // The page goes back to the ranking only if renews() says no; otherwise the panel he is
    // looking at stays in front, for instance the rewards.
    if (!renews()) {
      ui["rewards"].hide();
      ui["ranking"].show();
    }
    // An empty ranking clears rows, rewards and start time, so nothing from before is seen while
    // the question is under way.
    show({});
    sayNothing(ui["list_rank"]);
    timeLeft(ui["lbl_time"], "活动倒计时 {1}", kind.time);
    ask(shown, kind.question(aid).tell(Tell::Toast), [this](const Reply& reply) {
      show(kind.read(reply, aid));
      if (kind.claim) setRedSpot(aid, calls());
    });
  }
  void closed() override {
    // The flag is put back as it is read, so one last claim leads to one refetch and not to
    // another at the next closing.
    if (std::exchange(isDone, false)) refetch(session(), {InfoType::ACTIVITY});            // it may be over for him
  }

  void show(const Ranking& ranking) {
    // Not each layout has a place for the caption of the score.
    if (ui.has("lbl_score")) ui["lbl_score"].text(ranking.score);
    write(ui["pnl_rules"], kind.rules ? runs(kind.rules, {DarkWindowTxtColor::CUSTOM_YELLOW}, {}, 23) : ranking.rules, kCentred);
    fillList(ui["list_rank"], "rank_row", ranking.rows,
             [this, steps = ranking.steps](const Widget& cell, const RankRow& row) { drawRanked(cell, row, stepOf(row.rank, steps), kind.none); });
    // Set before the rewards are shown, as drawReward() asks isOpen() for each of them.
    opens = ranking.opens;
    Tiers tiers;
    for (const Json& step : ranking.steps) {
      const size_t place = tiers.size();
      // The id is the position counted from 1, and it is also what the claim requests send.
      tiers.push_back({.id = static_cast<int>(place) + 1,
                       .claim = place < ranking.claims.size() ? ranking.claims[place] : Claim::Open,
                       .reward = getRewardTable(step["reward"]),
                       .row = step});
    }
    rewards.show(std::move(tiers));
  }

  bool isOpen() const { return getSvcTime() >= opens; }
  // The red spot needs both: claiming has begun and at least one step is ready.
  bool calls() const { return isOpen() && anyReady(rewards.tiers()); }

  void drawReward(const Widget& cell, const Tier& step) {
    // Before the start time only the label with the hour is shown. After it, and only for kinds
    // with a claim function, a taken step has its mark and any other its button.
    const bool canClaim = kind.claim && isOpen();
    drawStep(cell, step.row, step.id);
    if (kind.places) cell["lbl_rank"].text(kind.places({step.row}, step.id));
    cell["lbl_get"].show(!isOpen()).text(tr("{1}:{2}\n开启领奖", {Time::text(opens, "%H"), Time::text(opens, "%M")}));
    cell["img_get"].show(canClaim && step.claim == Claim::Taken);
    // The button is the only way to claim(), and it is hidden without a claim function, so claim()
    // can call that function untested.
    cell["btn_get"].show(canClaim && step.claim != Claim::Taken).onTap([this, step] { claim(step); });
    drawClaim(cell["btn_get"], step.claim);
  }
  void claim(const Tier& step) {
    rewards.claim(step.id, kind.claim(aid, step).tell(Tell::Toast), {}, [this] {
      // Once nothing more is ready the red spot goes out, and closed() will fetch the activities
      // again.
      isDone = !calls();
      setRedSpot(aid, !isDone);
    });
  }

  // Has to stand before the reward ladder, whose cells are chosen by the kind while the members
  // are being built in this order.
  const Kind& kind;
  int64_t opens = 0;                                       // when rewards can be claimed
  bool isDone = false;                                     // he has just claimed the last one
  RewardLadder rewards{shown, ui["list_reward"], kind.claim ? "rank_reward" : "rank_reward_mailed",
                       [this](const Widget& cell, const Tier& step) { drawReward(cell, step); }, nullptr};
};
const DialogEntry<RankingPage> deeds{"ActivityRank", {.layout = "ActivityRank", .host = Host::Page, .sample = {301}}, kDeeds};
const DialogEntry<RankingPage> power{"Activity404", {.layout = "Activity404", .host = Host::Page, .sample = {404}}, kPower};
const DialogEntry<RankingPage> charges{"Activity186", {.layout = "Activity186", .host = Host::Page, .sample = {186}}, kCharges};
// Asks about the same activity as the entry above, under another name, layout and set of rules.
const DialogEntry<RankingPage> servers{
    "ActivityAnniversaryRank", {.layout = "ActivityAnniversaryRank", .host = Host::Page, .sample = {186}}, kServers};

}  // namespace
