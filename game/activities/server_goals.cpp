// What the whole server recharges, and what the state captures: goals below more that their pages show.
#include "game/activities/goals.h"
#include "game/core/rows.h"
#include "game/items/info_tip.h"
#include "game/player/activity_record.h"
#include "game/state/state_look.h"

namespace {

// ---- 130: the states compare what their lords have recharged

Tiers readCharged(const Reply& reply) {
  // All steps share one amount, cur_gold; they differ only in what they need.
  const Json info = reply.el(2);
  const std::vector<int64_t> taken = numbers(ActivityRecord{info["act_info"]}.value().text());
  Tiers all;
  for (const Json& row : info["cfg"]) {
    Tier step{.id = row["id"].as<int>(),
              .have = info["cur_gold"].whole(),
              .need = row["count"].whole(),
              .reward = getRewardTable(row["reward"]),
              .row = row};
    // The record marks steps by their place in the list, not by id, and all.size() is the place of
    // the row being read. With the marks 1, 0 and three rows, the first is taken and the other two
    // are not; a missing mark counts as not taken.
    const bool isTaken = all.size() < taken.size() && taken[all.size()] == 1;
    step.claim = claimOf(isTaken, step.need <= step.have);
    all.push_back(std::move(step));
  }
  return all;
}
constexpr Goals kCharged{
    .read = readCharged, .aim = [](const Tier& step) { return runs("{1}", {LightWindowTxtColor::CUSTOM}, {step.row["desc"]}); }, .before = nullptr};

class ServerCharge : public GoalPage {
 public:
  ServerCharge() : GoalPage(kCharged) {
    ui["pnl_reward"].onTap([this] {
      // The reward is read at the tap, so it comes from the info held then. As in refresh, the
      // last item of the list stands for the whole.
      if (const Items reward = getRewardTable(info.el(2)["state_reward"]); !reward.empty()) InfoTip::showCommonItem(reward.back(), ui["pnl_reward"]);
    });
  }

 private:
  // The base page draws its goals first; the ranking and the state's reward are added from the
  // same info. The rank shown is the row's place in the list, so the order is the server's.
  void refresh() override {
    GoalPage::refresh();
    fillList(ui["list_rank"], "Activity130_item_rank", info.el(2)["state_pay"], [](const Widget& cell, const Json& state, int rank) {
      cell["lbl_rank"].text(std::to_string(rank));
      cell["img_state"].picture(stateLook(state["ustate"].as<int>()).activity);
      cell["lbl_charge"].text(tr("累计充值元宝数：{1}", {numberFormat(state["pay"].whole())}));
    });
    const Items reward = getRewardTable(info.el(2)["state_reward"]);
    ui["pnl_reward"].show(!reward.empty());
    if (!reward.empty()) drawItem(ui["pnl_reward"], reward.back(), {.tip = false});
  }
  void draw(const Widget& cell, const Tier& step) override {
    GoalPage::draw(cell, step);
    cell["lbl_right"].show().text(fmt::format("{}/{}", numberFormat(step.have), numberFormat(step.need)));
  }
};

// ---- 126: the people help a weak state

struct Class {
  int64_t upTo;                                            // the level of a land
  const char* name;
};
// Must stay sorted by upTo, because classOf searches it by halves.
constexpr Class kClasses[] = {{2, "营地〔many〕"},  {5, "县城〔many〕"},  {9, "郡城〔many〕"}, {12, "州郡〔many〕"},
                              {15, "州府〔many〕"}, {19, "州城〔many〕"}, {21, "名城〔many〕"}};
// Finds the first class whose upper level is not below the given one. Level 5 still belongs to the
// second row, level 6 to the third, and anything above 21 falls past the end and gets the
// capital's name.
const char* classOf(int64_t level) {
  const auto row = std::ranges::lower_bound(kClasses, level, {}, &Class::upTo);
  return row == std::end(kClasses) ? "洛阳" : row->name;
}

// Two variants share one text.
struct Variant {
  int64_t first, second;
  const char* text;
};
constexpr Variant kVariants[] = {
    {1201, 1301, "郡县乃立国之本，今本国衰微，国中百姓自愿集资，还望诸君能自强不息，奋勇当先，攻下县郡，则中兴霸业可期。"},
    {2201, 2301, "州府乃富国之基，今本国衰微，国中百姓自愿集资，还望诸君能自强不息，奋勇当先，攻下州府，则中兴霸业可期。"},
    {3101, 3201, "皇城乃强国之业，今本国衰微，国中百姓自愿集资，还望诸君能自强不息，奋勇当先，攻下皇城，则中兴霸业可期。"}};
// A variant that is not in the table gives an empty text, which clears the label.
std::string callOf(int64_t variant) {
  for (const Variant& row : kVariants)
    if (variant == row.first || variant == row.second) return tr(row.text);
  return "";
}

struct Target {                                            // of "1001,5,2": a kind that nobody reads, the level of the castles, how many
  int64_t level = 0, count = 0;
};
// Takes the three numbers apart and drops the first: "1001,5,2" gives level 5 and count 2.
Target targetOf(const Json& row) {
  const auto [kind, level, count] = numbers<3>(row["type_params"].text());
  return {level, count};
}

// Here the server says how the claim stands; unlike in readCharged, it is not worked out from the
// amounts.
Tier readPolicy(const Json& row) {
  return {.id = row["id"].as<int>(),
          .have = row["dovalue"].whole(),
          .need = targetOf(row).count,
          .claim = claimOf(row["status"].whole()),
          .reward = getRewardTable(row["reward"]),
          .row = row};
}
// Rows of type 0 are the free supply. They arrive among the goals but are drawn in a panel of
// their own.
bool isFree(const Tier& step) { return step.row["type"].whole() == 0; }
Tiers readPolicies(const Reply& reply) {
  Tiers all;
  for (const Json& row : reply.el(2)["cfg"]) all.push_back(readPolicy(row));
  return all;
}
// The ladder's view of the rows, without the free supply; drawSupply and calls use readPolicies,
// which keeps it.
Tiers readCaptures(const Reply& reply) {
  Tiers all = readPolicies(reply);
  std::erase_if(all, isFree);
  return all;
}

Runs capture(const Tier& step) {
  constexpr int64_t kCapital = 29, kHegemony = 3;          // the level of its land; the goal beyond the revival of the state
  const int64_t level = targetOf(step.row).level;
  const bool isLast = step.id == kHegemony;
  // The capital's sentence has no number of castles, so its places shift by one: {1} is the name
  // here, while below {1} is the count and {2} the name.
  if (level == kCapital)
    return progress(isLast ? "血战攻占{1}领取霸业奖励  |{2}|/{3}" : "血战攻占{1}领取中兴奖励  |{2}|/{3}", step,
                    {tr(classOf(level)), step.have, step.need});
  return progress(isLast ? "攻占{1}座{2}领取霸业奖励  |{3}|/{4}" : "攻占{1}座{2}领取中兴奖励  |{3}|/{4}", step,
                  {step.need, tr(classOf(level)), step.have, step.need});
}

// Builds something shaped like the first reply, with the info in second place, so that el(2) reads
// it the same way afterwards. Only cfg is replaced; the other fields are carried over.
Json with(const Json& rows, const Reply& info) {           // without them it stays
  Json now = info.el(2);
  if (rows) now.set("cfg", rows);
  return Json::array({1, now});
}
// The answer to a claim brings the new rows in its third place, while the rest of the info comes
// from the reply already held.
Json withPolicies(const Reply& info, const Reply& claimed, int) { return with(claimed.el(3)["cfg"], info); }
constexpr Goals kPolicies{.read = readCaptures, .aim = capture, .after = withPolicies, .before = nullptr};

class Policies : public GoalPage {
 public:
  Policies() : GoalPage(kPolicies) {}

 private:
  void load() override {
    // Must be saved before the base page loads, since refresh falls back on these rows when the
    // new info has none.
    before = info.el(2)["cfg"];
    GoalPage::load();
  }
  void refresh() override {
    // Puts the saved rows back before anything is drawn, because the goals and the supply are both
    // read from info.
    if (!info.el(2)["cfg"]) info = with(before, info);
    GoalPage::refresh();
    ui["lbl_desc"].text(callOf(ActivityRecord{info.el(2)}.value().whole()));
    drawSupply();
  }
  // Looks at the free supply too, which the page's own reader leaves out; otherwise a supply that
  // is ready would not count.
  bool calls() const override { return anyReady(readPolicies(info)); }
  // The supply lies outside the list of goals, so it is drawn again here after a claim.
  void claimed() override {
    GoalPage::claimed();
    drawSupply();
  }

  void drawSupply() {
    constexpr size_t kPlaces = 3;
    const Tiers all = readPolicies(info);
    // Only the first free row is shown. Without one the panel is hidden and the button is left as
    // it was.
    const auto supply = std::ranges::find_if(all, isFree);
    ui["pnl_free"].show(supply != all.end());
    if (supply == all.end()) return;
    for (size_t place = 0; place < kPlaces; ++place) {
      const Widget cell = ui[fmt::format("pnl_item_{}", place + 1)];
      cell.show(place < supply->reward.size());
      if (place < supply->reward.size()) drawItem(cell, supply->reward[place]);
    }
    ui["img_btn_bg"].show(supply->claim == Claim::Ready);
    ui["img_get"].show(supply->claim == Claim::Taken);
    // Set anew at each drawing, with the id copied, because supply points into a list that lives
    // only as long as this call.
    ui["btn_get"].onTap([this, id = supply->id] { claim(id); });
  }

  Json before;                                             // the rows that it showed last
};

const DialogEntry<ServerCharge> charge{"Activity130", {.layout = "Activity130", .host = Host::Page, .sample = {130}}};
const DialogEntry<Policies> policies{"Activity126", {.layout = "Activity126", .host = Host::Page, .sample = {126}}};

}  // namespace
