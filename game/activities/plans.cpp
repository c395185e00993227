// Plans that are bought once, and pay themselves back as the lord rises.
#include "game/activities/goals.h"
#include "game/core/rows.h"
#include "game/items/spend.h"
#include "game/platform/profile.h"
#include "game/player/activity_record.h"
#include "game/player/lord.h"
#include "game/player/server_texts.h"
#include "game/player/vip.h"
#include "game/ui/effects.h"

namespace {

struct Plan {
  Goals goals;
  // The VIP level is not checked before the request goes out. It serves to explain a refusal,
  // together with tooLow and offersGold.
  const char *buy, *question, *command, *isOpen;           // the button; what it asks, then the server; the field that says whether he has it
  int price, vip;
  const char* tooLow;                                      // his VIP level
  bool offersGold = true;                                  // then as well
};

class PlanPage : public GoalPage {
 public:
  explicit PlanPage(const Plan& its) : GoalPage(its.goals), plan(its) {
    ui[plan.buy]["lbl_price"].text(std::to_string(plan.price));
    ui[plan.buy].onTap([this] { buy(); });
  }

 protected:
  void load() override { begin(); }                        // neither has an end
  void refresh() override {
    GoalPage::refresh();
    ui[plan.buy].show(!isOpen());
    // Passes the state both ways, so that the effect ends together with the button once the plan
    // is bought.
    highlight(ui[plan.buy], ButtonEffect::RECT2, !isOpen());
  }
  bool isOpen() const { return info.el(2)[plan.isOpen].flag(); }

  void draw(const Widget& cell, const Tier& step) override {
    drawTier(cell, step, goals.aim(step), goals.look);
    if (isOpen()) cell["btn_get"].enable(step.claim == Claim::Ready);      // else a tap says what is missing
    // Takes a copy of the id, because the tap comes long after this call and the step is just a
    // reference.
    cell["btn_get"].onTap([this, id = step.id] {
      if (isOpen())
        claim(id);
      else
        tell(Tell::Window, runs("开启升级任务，才可享受元宝奖励。"));
    });
  }
  void claimed() override {
    GoalPage::claimed();
    // With no steps at all this holds as well, and the page counts as finished.
    if (std::ranges::all_of(ladder.tiers(), [](const Tier& step) { return step.claim == Claim::Taken; })) allClaimed();
  }

 private:
  // The server decides on the purchase, and a refusal is explained from what is known here. A low
  // VIP level is looked at first: for kGrowth, VIP 3 with 200 gold gets the VIP text, VIP 4 with
  // 200 gold the one about gold. If both suffice, the server's own words are shown.
  void buy() {
    const auto refused = [this](const Reply& reply) {
      const bool isTooLow = Uinfo::getUserVip() < plan.vip;
      if (!isTooLow && getItemNum(GOLD) >= plan.price) return tell(Tell::Window, runs("{1}", {}, {CommonUtil::trasnlateSvcStr(reply.el(2).text())}));
      // For kAscension a low VIP level ends in this short message. A lack of gold alone still
      // leads to the question about the shop.
      if (isTooLow && !plan.offersGold) return tell(Tell::Toast, runs(plan.tooLow));
      yesno(shown, {.text = runs(isTooLow ? plan.tooLow : "主公,您的元宝不足!\n是否前往充值?"), .yes = "前往充值", .no = nullptr, .by = Asks::Wood},
            [] { openCharge(); });
    };
    // After the purchase the steps are fetched anew, since their claims depend on the plan being
    // open.
    spend(shown, {.cost = gold(plan.price), .question = {.text = runs(plan.question)}, .shortage = Shortage::Server},
          Request(plan.command).store(spentOf(GOLD, 2)).refused(refused), [this](const Reply&) { fetch(); });
  }

  const Plan& plan;
};

// ---- 115

Tiers readGrowth(const Reply& reply) {
  const Json info = reply.el(2);
  const int64_t level = Profile{info}.level();
  Tiers all;
  for (const Json& row : info["cfg"]) {
    const bool isTaken = ActivityRecord{rows::find(info["act_info"], "atype", row["id"].whole())}.value().whole() == 1;
    all.push_back({.id = row["id"].as<int>(),
                   .have = level,
                   .need = row["need_level"].whole(),
                   .claim = claimOf(isTaken, level >= row["need_level"].whole() && info["is_open"].flag()),
                   .reward = getRewardTable(row["reward"]),
                   .row = row});
  }
  return all;
}
// The bars part the text into pieces that take the colours in turn: at level 30 of 25, "30" is
// green and "/25" is not. The colour compares the levels alone, so it can be green before the plan
// is bought.
Runs growth(const Tier& step) {
  namespace Ink = LightWindowTxtColor;
  return runs("{1}  |{2}|/{3}", {Ink::CUSTOM, step.have >= step.need ? Ink::GREEN : Ink::RED, Ink::CUSTOM},
              {ConfigData::decodeSvcMsg(step.row["desc2"].text()), step.have, step.need});
}
constexpr Plan kGrowth{.goals = {.read = readGrowth, .aim = growth, .look = {.leads = "to-grey"}, .refusal = Tell::Window},
                       .buy = "btn_buy",
                       .question = "是否花费1000元宝开启可获15倍返还的升级任务？",
                       .command = "startAct115Task",
                       .isOpen = "is_open",
                       .price = 1000,
                       .vip = 4,
                       .tooLow = "主公,您的VIP等级不到4级!\n是否前往充值?"};

// ---- 169: each level brings a second reward from some VIP level on, together with the first or later

struct Taken {
  bool usual = false, vip = false;
};
std::map<int64_t, Taken> takenOf(const Json& info) {       // by step; the last record of each counts
  std::map<int64_t, Taken> all;
  for (const Json& record : info["infoList"]) {
    // "1,0" means that the usual reward has been taken and the VIP one has not.
    const auto [usual, vip] = numbers<2>(ActivityRecord{record}.value().text());
    all[ActivityRecord{record}.part()] = {usual == 1, vip == 1};
  }
  return all;
}

// A step is taken when its VIP reward is. Take level 45, VIP 4, and a step with lv 40 and
// vip_limit 6: it is ready for the usual reward, then open again until VIP 6, then ready for the
// second. Before the plan is bought no step is ready.
Tiers readAscension(const Reply& reply) {
  const Json info = reply.el(2);
  const int64_t level = Uinfo::getPlayerLv();
  std::map<int64_t, Taken> known = takenOf(info);
  Tiers all;
  for (const Json& row : info["cfg"]) {
    // A step without a record gets an entry with both flags false, that is, nothing taken.
    const Taken taken = known[row["id"].whole()];
    const bool isReached = info["isOpen"].flag() && level >= row["lv"].whole();
    Tier step{.id = row["id"].as<int>(), .have = level, .need = row["lv"].whole(), .row = row};
    step.claim = claimOf(taken.vip, isReached && (!taken.usual || Uinfo::getUserVip() >= row["vip_limit"].whole()));
    // Takes the first item of each reward, the usual one before the VIP one. Ascension::draw()
    // relies on this order.
    for (const char* reward : {"award", "vip_award"})
      if (const Items items = getRewardTable(row[reward]); !items.empty()) step.reward.push_back(items.front());
    // While the VIP reward alone is outstanding, the usual one is left out. When both have been
    // taken, both are shown again.
    if (isReached && taken.usual && !taken.vip && step.reward.size() > 1) step.reward.erase(step.reward.begin());
    all.push_back(std::move(step));
  }
  return all;
}

// Works the claim's reply into the record that the page holds. If the step stood at "1,0" and the
// reply brings vipAward, "1,1" is added at the end, where takenOf() lets it win over the older
// record. The flags from before are kept, as a claim may bring just one of the two.
Json withAscension(const Reply& info, const Reply& claimed, int step) {
  Json now = info.el(2), records = now["infoList"];
  const Taken before = takenOf(now)[step];
  const bool usual = before.usual || claimed.el(2)["nomalAward"], vip = before.vip || claimed.el(2)["vipAward"];
  records.add(Json::map({{"atype", step}, {"avalue", fmt::format("{:d},{:d}", usual, vip)}}));
  now.set("infoList", records);
  // Laid out like the server's reply, with the record second, because readAscension() reads it
  // from el(2).
  return Json::array({1, now});
}
constexpr Plan kAscension{.goals = {.read = readAscension,
                                    .aim =
                                        [](const Tier& step) {
                                          return runs("{1}", {LightWindowTxtColor::CUSTOM},
                                                      {ConfigData::decodeSvcMsg(step.row["description"].text())});
                                        },
                                    .look = {.leads = "to-grey", .cell = "reward_common_item_vip"},
                                    .refusal = Tell::Window,
                                    .after = withAscension,
                                    .question = "getAct169"},
                          .buy = "btn_open",
                          .question = "是否花费3000元宝开启可获10倍返还的升级任务？",
                          .command = "openActivity",
                          .isOpen = "isOpen",
                          .price = 3000,
                          .vip = 5,
                          .tooLow = "您的VIP等级不到5级!",
                          .offersGold = false};

class Ascension : public PlanPage {
 public:
  Ascension() : PlanPage(kAscension) {}

 private:
  void draw(const Widget& cell, const Tier& step) override {
    namespace Ink = LightWindowTxtColor;
    PlanPage::draw(cell, step);
    // The last item gets the VIP mark: the second of two, or the one left over when the usual
    // reward has been taken.
    for (int place = 1, last = static_cast<int>(step.reward.size()); place <= last; ++place) {
      const Widget reward = cellAt(cell["pnl_reward"], place);
      reward["img_vip"].show(place == last);
      reward["lbl_vip"].text(fmt::format("VIP{}", step.row["vip_limit"].whole()));
    }
    // Unlike the growth plan, green here means ready to claim, not merely that the level has been
    // reached.
    cell["lbl_right"].show().text(fmt::format("{}/{}", step.have, step.need)).color(step.claim == Claim::Ready ? Ink::GREEN : Ink::CUSTOM);
  }
  // One reply may bring either reward or both, so both fields are looked at and an empty one is
  // passed over.
  Request claiming(int step) const override {
    const auto book = [](const Reply& reply) {
      for (const char* award : {"nomalAward", "vipAward"})
        if (const Items items = getRewardTable(reply.el(2)[award]); !items.empty()) addItems(items);
    };
    return Request("getAct169Award", step).store(book);
  }
};

const DialogEntry<PlanPage> plan{"Activity115", {.layout = "Activity115", .host = Host::Page, .sample = {115}}, kGrowth};
const DialogEntry<Ascension> ascension{"Activity169", {.layout = "Activity169", .host = Host::Page, .sample = {169}}};

}  // namespace
