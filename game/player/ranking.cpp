/*
 * Turns rows of ranking data into RankRow values and draws them, along with the reward steps that
 * places fall into, in widget cells. readRank and ownRank build the rows, mergeOwn puts them in
 * order, and stepOf finds the step whose number drawRanked then shows. Rank 0 means no place
 * throughout. drawRanked runs drawRank and drawMedal first and then overwrites some of their texts
 * and colors, so that order matters.
 */
#include "game/player/ranking.h"

#include "game/platform/profile.h"
#include "game/platform/user.h"
#include "game/player/lord.h"
#include "game/player/records.h"
#include "game/state/state_look.h"

RankRow readRank(const Json& row) {
  const Profile who{row};
  const int64_t uid = who.uid();
  // A negative rank such as -1 becomes 0 here, so the code that tests for 0 or looks up a color by
  // rank never meets a negative number from this reader.
  return {.rank = std::max(0, row["rank"].as<int>()),
          .uid = uid,
          .name = who.name(),
          .state = who.state(),
          .score = row["score"].whole(),
          .own = uid > 0 && uid == User::profile().uid(),
          .reward = getRewardTable(row["reward"])};
}

RankRow ownRank(int rank, int64_t score) {
  return {.rank = std::max(0, rank),
          .uid = User::profile().uid(),
          .name = Uinfo::getPlayerName(),
          .state = Uinfo::getUState(),
          .score = score,
          .own = true};
}

Color drawRank(const Widget& cell, const RankRow& row) {
  namespace Dark = DarkWindowTxtColor;
  constexpr Palette kPlaces{Dark::CUSTOM, Dark::PURPLE, Dark::RED, Dark::GOLD};
  const Color color = row.own ? Dark::GREEN : kPlaces[row.rank];
  const std::pair<const char*, std::string> kTexts[] = {{"lbl_rank", row.rank ? std::to_string(row.rank) : tr("无")},
                                                        {"lbl_name", row.name},
                                                        {"lbl_score", std::to_string(row.score)},
                                                        {"lbl_reward", getRewardStr(rewardList(row.reward))}};
  for (const auto& [part, text] : kTexts) cell[part].text(text).color(color);
  cell["img_own"].show(row.own);
  cell["img_state"].show(row.state > 0).picture(stateLook(row.state).flag);
  return color;
}

void drawMedal(const Widget& cell, int rank) {
  constexpr int kMedals = 3;
  const bool hasMedal = rank >= 1 && rank <= kMedals;
  // The path is built even while the picture is hidden, so the rank is clamped to keep it to a
  // medal from 1 to 3: rank 0 names medal-1 and rank 50 names medal-3.
  cell["img_medal"].show(hasMedal).picture(fmt::format("festival/medal-{}.png", std::clamp(rank, 1, kMedals)));
  cell["lbl_rank"].show(!hasMedal);
}

std::vector<RankRow> mergeOwn(std::vector<RankRow> rows, const RankRow& own) {
  // A row that already has this uid wins and the given one is dropped, so he never gets a second
  // row from here.
  if (std::ranges::count(rows, own.uid, &RankRow::uid) == 0) rows.push_back(own);
  // The key puts rows without a place behind all others: ranks 2, 0, 1 give (false, 2), (true, 0),
  // (false, 1) and end as 1, 2, 0. Equal ranks keep the order they came in.
  std::ranges::stable_sort(rows, {}, [](const RankRow& row) { return std::pair(row.rank == 0, row.rank); });
  return rows;
}

int stepOf(int rank, const Json& steps) {
  // Both ends of a step count. With steps 1-1 and 2-5, rank 3 gives 2; rank 0 never enters the
  // loop, and a rank in no step gives 0 as well.
  for (int number = 1; rank > 0 && number <= steps.size(); ++number)
    if (const RankStep step{steps.el(number)}; step.first() <= rank && rank <= step.last()) return number;
  return 0;
}

void drawRanked(const Widget& cell, const RankRow& row, int step, const char* none) {
  constexpr Palette kFirst{DarkWindowTxtColor::CUSTOM_YELLOW, DarkWindowTxtColor::GOLD, DarkWindowTxtColor::GOLD, DarkWindowTxtColor::GOLD};
  drawRank(cell, row);
  drawMedal(cell, row.rank);
  cell["lbl_server"].show(!row.server.empty()).text(row.server);
  for (const char* part : {"lbl_rank", "lbl_name", "lbl_score"}) cell[part].color(kFirst[row.rank]);
  cell["lbl_score"].text(countText(row.score));
  // This replaces the reward list that drawRank has written. Step 0 shows the text for none in
  // gray.
  cell["lbl_reward"].text(step ? tr("第{1}档奖励", {step}) : tr(none)).color(step ? ACT_CLR[step] : DarkWindowTxtColor::GRAY);
}

void drawStep(const Widget& cell, const Json& row, int number) {
  namespace Ink = LightWindowTxtColor;
  constexpr Palette kInks{Ink::CUSTOM, Ink::PURPLE, Ink::RED, Ink::YELLOW, Ink::GREEN, Ink::BLUE};
  constexpr int64_t kLong = 100;                           // numbers that need two lines,
  constexpr float kRoom = 140;                             // where there is less
  const RankStep step{row};
  const int64_t first = step.first(), last = step.last();
  // A range up to 99 fits on one line anywhere. 51-100 is broken after the dash unless the label
  // is at least 140 wide.
  const bool isWhole = last < kLong || cell["lbl_rank"].size().width >= kRoom;
  const std::string text = first == last ? tr("第{1}名", {first}) : tr(isWhole ? "第{1}-{2}名" : "第{1}-\n{2}名", {first, last});
  cell["lbl_rank"].text(text).color(kInks[number]);
  fillItems(cell["pnl_reward"], step.reward(), {.cell = "item_small"});
}
