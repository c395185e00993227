// Pages that are nothing but goals: gold spent, gold recharged today, VIP levels of the whole server, towns conquered.
#include "game/activities/goals.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/player/activity_record.h"
#include "game/player/server_texts.h"

namespace {

// Puts field 3 of a claim's answer where the readers look for the info, in field 2. So readSpent
// and readToday can read the result just like a first answer.
Json infoOf(const Reply&, const Reply& claimed, int) { return Json::array({1, claimed.el(3)}); }

// ---- 124, 123: gold

Tiers readSpent(const Reply& reply) {
  const Json info = reply.el(2);
  Tiers all;
  for (const Json& row : info["cfg"]) {
    const int id = row["id"].as<int>();
    // Whether a step is taken or ready comes from the server's two lists of ids. The gold spent is
    // only shown, never compared with the need here.
    all.push_back({.id = id,
                   .have = info["cost_gold"].whole(),
                   .need = row["gold"].whole(),
                   .claim = claimOf(rows::has(info["received"], id), rows::has(info["enable"], id)),
                   .reward = getRewardTable(row["reward"])});
  }
  return all;
}
constexpr Goals kSpent{.read = readSpent,
                       .aim = [](const Tier& step) { return progress("累计消费{1}元宝|  {2}|/{3}", step); },
                       .look = {.ready = "领取奖励"},
                       .refusal = Tell::Window,
                       .after = infoOf};

Tiers readToday(const Reply& reply) {
  const Json info = reply.el(2);
  // The marks are pairs of id and flag, such as "1|1,2|0": step 1 is taken, step 2 is not. Whole
  // marks are compared, so "11|1" doesn't count for step 1.
  const std::vector<std::string> marks = fields(info["info"].text(), ',');
  const int64_t charged = info["charge"].whole();
  Tiers all;
  for (const Json& row : info["reward"]) {
    const bool isTaken = std::ranges::count(marks, fmt::format("{}|1", row["id"].whole())) > 0;
    // Here the page decides by itself what is ready: a charge of 500 opens the steps of 500 gold
    // and below, unless they are taken.
    all.push_back({.id = row["id"].as<int>(),
                   .have = charged,
                   .need = row["gold"].whole(),
                   .claim = claimOf(isTaken, charged >= row["gold"].whole()),
                   .reward = getRewardTable(row["reward"])});
  }
  return all;
}
constexpr Goals kToday{.read = readToday,
                       .aim = [](const Tier& step) { return progress("今日累计充值{1}元宝  |{2}|/{3}", step); },
                       .look = {.open = "去充值", .leads = "to-red"},
                       .after = infoOf};

// ---- 113: so many lords of a VIP level, claimed by their place from 0

Tiers readVip(const Reply& reply) {
  // Goals, rewards and taken flags are three lists matched by place. Goals read like "3|10,5|4":
  // ten lords of level 3, four of level 5.
  const std::vector<std::string> goals = fields(reply.el(2)["vip_level_num"].text(), ','), rewards = fields(reply.el(2)["rewards"].text(), ';');
  const std::vector<int64_t> taken = numbers(ActivityRecord{reply.el(3)}.value().text());
  Tiers all;
  for (size_t place = 0; place < goals.size(); ++place) {
    const auto [level, count] = numbers<2>(goals[place], '|');
    Tier step{.id = static_cast<int>(place), .need = count, .row = level};
    for (const Json& lords : reply.el(4))
      if (lords["vip"].whole() >= level) step.have = plus(step.have, lords["num"].whole());
    // The list of flags may be shorter than the goals; a place beyond its end counts as not taken.
    step.claim = claimOf(place < taken.size() && taken[place] == 1, step.have >= step.need);
    // A goal without a reward text stays in the list, with an empty reward.
    if (place < rewards.size()) step.reward = getRewardTable(rewards[place]);
    all.push_back(std::move(step));
  }
  return all;
}
// A claim's answer brings only the new flags, so after takes the goals and the lords, fields 2 and
// 4, from the old info and puts the flags in field 3, where readVip expects the record. The step's
// level travels in row for the text.
constexpr Goals kVip{
    .read = readVip,
    .aim = [](const Tier& step) { return progress("全服VIP{1}到达{2}人  |{3}|/{4}", step, {step.row, step.need, step.have, step.need}); },
    .look = {.ready = "领取奖励"},
    .refusal = Tell::Window,
    .after = [](const Reply& info, const Reply& claimed,
                int) { return Json::array({1, info.el(2), Json::map({{"avalue", claimed.el(3)}}), info.el(4)}); },
    .before = nullptr};

// ---- 114: conquests

Tiers readConquests(const Reply& reply) {
  Tiers all;
  for (const Json& row : reply.el(2)["cfg"]) {
    const ActivityRecord done{rows::find(reply.el(2)["act_info"], "atype", row["id"].whole())};
    // The record holds progress and flag in one text: "7|0" is seven conquests with the reward not
    // yet taken, "7|1" the same with it taken.
    const auto [have, taken] = numbers<2>(done.value().text(), '|');
    Tier step{.id = row["id"].as<int>(), .have = have, .need = row["count"].whole(), .reward = getRewardTable(row["reward"]), .row = row};
    step.claim = claimOf(taken == 1, step.have >= step.need);
    all.push_back(std::move(step));
  }
  return all;
}
Runs conquest(const Tier& step) {
  namespace Ink = LightWindowTxtColor;
  // The count turns green as soon as the step is no longer open, so for ready and taken steps
  // alike.
  return runs("{1}  |{2}/{3}", {Ink::CUSTOM, step.claim == Claim::Open ? Ink::CUSTOM : Ink::GREEN},
              {ConfigData::decodeSvcMsg(step.row["desc2"].text()), step.have, step.need});
}
// Has no after, so GoalPage::claim hands the ladder no reader and info keeps the last fetched
// answer.
constexpr Goals kConquests{.read = readConquests, .aim = conquest, .refusal = Tell::Window};

// GoalPage holds its Goals by reference, so a table must outlive the pages made from it. These
// live as long as the program.
const DialogEntry<GoalPage> spent{"Activity124", {.layout = "Activity124", .host = Host::Page, .sample = {124}}, kSpent};
const DialogEntry<GoalPage> today{"Activity123", {.layout = "Activity123", .host = Host::Page, .sample = {123}}, kToday};
const DialogEntry<GoalPage> vip{"Activity113", {.layout = "Activity113", .host = Host::Page, .sample = {113}}, kVip};
const DialogEntry<GoalPage> conquests{"Activity114", {.layout = "Activity114", .host = Host::Page, .sample = {114}}, kConquests};

}  // namespace
