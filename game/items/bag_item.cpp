/*
 * Describes an item and carries out its use. useItem() looks the id up in a table of ranges: a
 * match leads to another window, to the move of the castle or to a message, and an id without a
 * match is used up through useGoods(). There the server's answer updates gains, costs and bag room
 * before the caller's callback runs, while a refusal is either told or leads to the smith.
 */
#include "game/items/bag_item.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/item_kind.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/items/bag_room.h"
#include "game/items/castle_move.h"
#include "game/items/gear.h"
#include "game/items/spend.h"
#include "game/player/building.h"
#include "game/player/gate.h"
#include "game/player/kept.h"
#include "game/ui/managers.h"

namespace {

// Where he is only told something, the item stays on the screen.
void leaveItem() { DialogManager.closeDialogByName("BagDetailItem"); }
void leaveBag() {
  leaveItem();
  DialogManager.closeDialogByName("ModBag");
}

void goToSmith(int plan = 0) {                             // of a piece: the smith shows that one, or says when it can be made
  // Tested before leaveBag(), so without a smith the message appears over the open bag.
  if (!Uinfo::hasBuilding(BuildingType::BLACKSMITH)) return tell(Tell::Window, runs("建造铁匠铺可打造装备"));
  leaveBag();
  for (const Json& times : ConfigData::rows("lv_equip")) {
    const Json model = ConfigData::find("equipModel", times["qua"].whole(), times["type"].whole());
    // Looks for the first level whose model needs this plan. If none does, the loop ends and the
    // smith opens without a model.
    if (!std::ranges::count(getRewardTable(model["item_need"]), plan, &Item::id)) continue;
    openDialog("EquipComb", model["model_id"]);
    // The result isn't used: the smith is already open, and this just tells him the level if his
    // is too low.
    allowed({.level = times["comb_user_lv"].as<int>(), .text = "主公{1}级解锁"});
    return;
  }
  openDialog("EquipComb");
}

// The server sends him to the smith with a text of its own.
void tellRefusal(const Reply& reply) {
  constexpr const char* kAtTheSmith = "请去铁匠铺合成";
  const std::string why = reply.el(2).text();
  // The text is compared both raw and translated, so it is recognised whichever way the server's
  // string comes.
  if (why == kAtTheSmith || CommonUtil::trasnlateSvcStr(why) == tr(kAtTheSmith)) return goToSmith();
  tell(Tell::Window, {RTE(CommonUtil::trasnlateSvcStr(why))});
}

// At once to a random place. Under attack it takes more orders, and what he lacks of them can be bought.
void moveCastle() {
  using namespace CastleMove;
  const std::map<int, int64_t> all = prices();
  const auto price = all.find(kFirstOrder);
  // Without a price nothing is lacking, and the move is asked for at once. With a price of 3 and 1
  // held, 2 are lacking; at 100 gold each he is asked to pay 200.
  const int64_t lacking = price == all.end() ? 0 : price->second - getItemNum(kFirstOrder);
  if (lacking <= 0) return ask(session(), request(FirstTime, Held));
  const Json row = ConfigData::row("item", kFirstOrder);
  const int64_t cost = times(row["price"].whole(), lacking);
  const Deal deal{.cost = gold(cost), .question = {.text = runs("是否用{1}元宝购买{2}个[{3}]并使用?", {}, {cost, lacking, row["name"]})}};
  spend(session(), deal, request(FirstTime, Bought));
}

void useGoods(const Item& item, Fn then) {
  leaveItem();
  // The bag room is read from place 4 of the reply, or from place 3 when 4 is empty.
  const auto room = [](const Reply& reply) { keepBagRoom(reply.el(4) ? reply.el(4) : reply.el(3)); };
  Request request("useItem", item.id, item.count);
  ask(session(), request.wait(Wait::Box).store(spent({item})).store(gained(2)).store(room).refused(tellRefusal),
      [then = std::move(then)](const Reply&) {
        if (then) then();
      });
}

// Where the use of an item leads to, when it isn't used up at once.
struct Way {
  // Both ends belong to the range, so a single item has the same id twice.
  int first, last;
  void (*go)(int item);
};
void goToExperience(int item) {
  leaveItem();
  openDialog("UseItem_hero_exp", item);
}
void goToBroadcast(int) {
  leaveItem();
  openDialog("BroadcastPlayer");
}
void goToState(int) {
  leaveBag();
  openDialog("StateManager");
}
// Searched from the top, and the first range that holds the id wins. Item 2005 goes to the smith
// as the plan to look for.
constexpr Way kWays[] = {{14007, 14009, goToExperience},
                         {14001, 14001, goToBroadcast},
                         {CastleMove::kFirstOrder, CastleMove::kFirstOrder, [](int) { moveCastle(); }},
                         {2001, 2999, [](int id) { goToSmith(id); }},
                         {30001, 39999, [](int) { tell(Tell::Window, runs("集齐图纸可前往资源田解锁新的资源田")); }},
                         {JADE_SEAL, JADE_SEAL, goToState}};

}  // namespace

void describeItem(const Widget& ui, int item) {
  constexpr float kText = 22;
  const Json row = ConfigData::row("item", item);
  drawItem(ui["thing"]["cell"], {item, 1}, {.tip = false});
  shine(ui["thing"], row["qua"].whole());
  ui["lbl_name"].text(row["name"].text()).color(DarkWindowTxtColorByQua[row["qua"].whole()]);
  write(ui["pnl_desc"], {RTE(row["desc"].text(), kText, DarkWindowTxtColor::CUSTOM)});
  const Runs gain{RTE(ItemKind{row}.effect() + "\n", kText, DarkWindowTxtColor::CUSTOM), RTE(" \n", 12)};
  // Without an effect its run and the small gap after it are both dropped, so the limits start at
  // the top.
  write(ui["pnl_desc2"], (ItemKind{row}.effect().empty() ? Runs() : gain) + limitsOf(item, kText));
}

Runs limitsOf(int item, float size) {
  Runs all;
  // desc3 holds several limits parted by '|'; each becomes a run of its own.
  for (const std::string& part : fields(ConfigData::row("item", item)["desc3"].text(), '|')) all.push_back(RTE(part, size, DarkWindowTxtColor::RED));
  return all;
}

void useItem(const Item& item, Fn then) {
  // Just useGoods() receives then. A way drops it, since nothing has been used up when it returns.
  const auto way = std::ranges::find_if(kWays, [&](const Way& each) { return item.id >= each.first && item.id <= each.last; });
  if (way == std::end(kWays))
    useGoods(item, std::move(then));
  else
    way->go(item.id);
}

void keepBagRoom(const Json& room) {
  // An answer without a room leaves the stored one as it is.
  if (BagRoom{room}) changing(InfoType::CAP_ITEM) = room;
}
