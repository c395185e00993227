// Something back for what he spends: each goal names a part of the game, and leads there.
#include "game/activities/page.h"
#include "game/config/ids.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/items/item_flights.h"
#include "game/items/reward_ladder.h"
#include "game/player/building.h"
#include "game/player/gate.h"
#include "game/player/stamina.h"

namespace {

// Only the kinds that the code below treats in a special way have names; the numbers are the
// server's task numbers.
enum Kind { Stamina = 6, Recruits = 7, Packs = 8, Stars = 14 };
constexpr Gate kVisits{.level = 88, .text = "主公{1}级时，解锁寻访武将功能"};
// A gate that asks for a building of at least the given level, 1 unless stated; the book store
// asks for level 4.
constexpr Gate built(int building, int level = 1) { return {.building = building, .buildingLevel = level, .text = "暂未开启"}; }
using namespace BuildingType;
// Where each kind of spending leads. Stamina has no row, because it opens no dialog from here:
// lead handles it by itself.
constexpr struct Way {
  int kind;
  const char* dialog;
  Gate gate;                                               // as in the city
} kWays[] = {{1, "HeroVisit", kVisits},
             {2, "HeroVisit", kVisits},
             {3, "PalaceCourtyard", built(MARKET)},
             {4, "BookStore", built(COUNSELLOR, 4)},
             {5, "ModWash", built(WASH)},
             {Recruits, "SoldierEmploy", built(BARRACKS_ARCHER)},
             {Packs, "Shop", built(SHOP)},
             {9, "Shop", built(SHOP)},
             {10, "TreasureBowl", built(JU_BAO_PEN)},
             {Stars, "HeroStarWatch", built(HEROSTAR)}};

// The task number serves as the tier's id, so goal.id, the claim's argument and the key into kWays
// are all the same number.
Tiers readGoals(const Json& rows) {
  Tiers all;
  for (const Json& row : rows)
    all.push_back({.id = row["task"].as<int>(),
                   .have = row["cost"].whole(),
                   .need = row["cost_config"].whole(),
                   .claim = claimOf(row["gain"].whole()),
                   .reward = getRewardTable(row["reward"]),
                   .row = row});
  return all;
}

class SpendingGoals : public ActivityPage {
 public:
  SpendingGoals() {
    constexpr Color kStraw{250, 242, 190};
    write(ui["pnl_desc"], runs("1.活动期间玩家完成目标就可领取相应奖励\n2.活动期间不重置", {kStraw}, {}, 22), kCentred);
  }

 private:
  void load() override {
    timeLeft(ui["lbl_time"], "活动倒计时{1}", TimeText::Clock);
    ask(shown, Request("getAct182Info").tell(Tell::Silent), [this](const Reply& reply) {
      // An empty reply leaves the list and the red spot as they are.
      if (reply.el(2).size() == 0) return;
      goals.show(readGoals(reply.el(2)));
      setRedSpot(aid, anyReady(goals.tiers()));
    });
  }

  void draw(const Widget& cell, const Tier& goal) {
    namespace Ink = LightWindowTxtColor;
    // Packs show a label in place of their items.
    const bool isPacks = goal.id == Packs, isOpen = goal.claim == Claim::Open;
    write(cell["pnl_desc"],
          runs("{1}(|{2}|/{3})", {Ink::CUSTOM, goal.have >= goal.need ? Ink::GREEN : Ink::RED, Ink::CUSTOM},
               {goal.row["desc1"], goal.have, goal.need}, 24),
          kLeft);
    cell["lbl_share"].show(isPacks);
    cell["pnl_item"].show(!isPacks);
    // For packs the list is filled with nothing, so no items are drawn in the hidden panel.
    fillItems(cell["pnl_item"], isPacks ? Items() : goal.reward, {.cell = "reward_small"});
    drawClaim(cell["btn_get"], goal.claim, {.open = "前往", .leads = "to-blue"});
    // An open goal leads to its part of the game, the others go to claim. Both values are copied,
    // so the tap acts on the state that was drawn.
    cell["btn_get"].onTap([this, isOpen, kind = goal.id] {
      if (isOpen)
        lead(kind);
      else
        claim(kind);
    });
  }

  void claim(int kind) {
    const auto book = [kind](const Reply& reply) {
      const Items reward = getRewardTable(reply.el(2));
      // The reward of Stars is fetched anew from the server, while the others are added from the
      // reply. They are added without a display, since showItemsGet shows the reward in either
      // case.
      if (kind == Stars)
        refetchGains();
      else
        addItems(reward, Show::None);
      MessageManager::showItemsGet(reward);
    };
    goals.claim(kind, Request("gainAct182Reward", kind).store(book), {}, [this] { setRedSpot(aid, anyReady(goals.tiers())); });
  }

  // Opens what belongs to the kind, then closes the list of activities. A gate that is shut
  // returns early, so the list stays open. A kind without a row skips the dialog and only closes
  // the list, after stamina has had its own call.
  void lead(int kind) {
    const auto leave = [] { DialogManager.closeDialogByName("ActivityList"); };
    const auto* const way = std::ranges::find(kWays, kind, &Way::kind);
    if (way != std::end(kWays)) {
      if (!allowed(way->gate)) return;
      // This dialog needs data from the server first, so the list is closed in the reply and not
      // at once; way points into a constant table and stays valid until then.
      if (kind == Stars)
        return ask(shown, Request("getStargazeInfo"), [leave, way](const Reply& reply) {
          openDialog(way->dialog, reply.el(2));
          leave();
        });
      // Recruits hands over the building at its gate's position; the other dialogs get an empty
      // value.
      openDialog(way->dialog, kind == Recruits ? Uinfo::getBinfoByPos(way->gate.building) : Json());
    }
    if (kind == Stamina) PlayerInfo::buyTili(session());
    leave();
  }

  RewardLadder goals{shown, ui["list_reward"], "Activity182_reward_item", [this](const Widget& cell, const Tier& goal) { draw(cell, goal); },
                     nullptr};
};
const DialogEntry<SpendingGoals> entry{"Activity182", {.layout = "Activity182", .host = Host::Page, .sample = {182}}};

}  // namespace
