// Ways to more of a resource or a material: packs from the bag and the shop, and for resources the office.
#include "engine/ui/layout.h"
#include "game/config/config_data.h"
#include "game/config/item_kind.h"
#include "game/config/pictures.h"
#include "game/items/info_tip.h"
#include "game/items/remedy.h"
#include "game/items/spend.h"
#include "game/player/building.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/ui/actions.h"
#include "game/ui/effects.h"
#include "game/ui/managers.h"

namespace {

// What is shown together: a tab each, and the packs that hold it.
struct Group {
  // Both ends belong to the group. Tab n stands for the id first + n - 1, so a group can span at
  // most kTabs ids.
  int first, last;
  const char* title;
  std::array<int, 3> packs;                                // the same for the whole group; resources have their own
};
// For resources the packs are bases to which the id is added; for materials they are complete ids.
// Places left at 0 mean no pack, as in the last group.
constexpr Group kGroups[] = {{SILVER, IRON, "获取资源", {10000, 10004, 10008}},
                             {1001, 1003, "获取绿色材料", {17201, 17001, 17002}},
                             {1101, 1104, "获取金色材料", {17202, 17011, 17012}},
                             {1201, 1204, "获取红色材料", {17203, 17021, 17022}},
                             {1301, 1304, "获取紫色材料", {17204}}};
constexpr int kFirstVipPack = 17201, kVipPacks = 4;

bool isResource(int id) { return id >= SILVER && id <= IRON; }

// A material is offered itself before its packs: 1002 gives 1002, 17201, 17001, 17002, and 1302
// gives just 1302 and 17204. A resource n isn't listed itself and gives 10000 + n, 10004 + n and
// 10008 + n.
std::vector<int> offersFor(const Group& group, int id) {
  std::vector<int> all;
  if (!isResource(id)) all.push_back(id);
  for (const int pack : group.packs)
    if (pack) all.push_back(isResource(id) ? pack + id : pack);
  return all;
}

// Without an offer under key 1, an item that has other rows in the shop gets the highest level,
// and one with no rows gets 0, so draw() shows it as open to everybody.
int64_t levelFor(int item) {                               // of the lord, from which on the shop sells it
  const Json offer = ConfigData::find("shop", item, 1);
  if (offer) return offer["min_user_lv"].whole();
  return ConfigData::rows("shop", item).size() > 0 ? UserConfig::MAX_LEVEL : 0;
}

class GetResource : public Dialog {
 public:
  GetResource() {
    ui["btn_close"].onTap([this] { close(); });
    for (int number = 1; number <= kTabs; ++number)
      tab(number).onTap([this, number] {
        show(group->first + number - 1);
        Actions::listFadeInItem(ui["items"]);
      });
    ui["office"]["btn"].onTap([this] { openDialog("Office", "res", again()); });
  }

 private:
  static constexpr int kTabs = 4;

  void open(const Args& given) override {
    const int id = given.el(1).as<int>();
    group = std::ranges::find_if(kGroups, [id](const Group& each) { return id >= each.first && id <= each.last; });
    const bool hasShop = Uinfo::hasBuilding(BuildingType::SHOP);
    if (!hasShop) tell(Tell::Window, runs("报告主公，商店建筑尚未完成"));
    // Leaves before then is stored, so closed() has no callback of this request to call. It also
    // keeps a group past the end of the table from being read below.
    if (!hasShop || group == std::end(kGroups)) return close();
    wanted = id;
    source = readSource(given.el(3), given.el(4));
    then = given.call(2);
    refreshOn({EventName::INFO_CHANGED});
    // Asking for iron too early opens the first tab instead.
    show(id > lastTab() ? group->first : id);
    Actions::dialogAction(shown, ui["frame"], DIALOG_ACTION::SCALE, 0.2, {ui["list"]}, [this] { Actions::listFadeInItem(ui["items"]); });
  }
  void closed() override {
    // Emptied before the call, so each callback runs once, even if it opens this dialog again.
    if (const auto act = std::exchange(then, nullptr)) act({});
  }

  // At palace level 9 the resource tabs end at IRON - 1, from level 10 at IRON. The other groups
  // keep their last id.
  int lastTab() const {                                    // iron comes later than the others
    constexpr int kIronFrom = 10;
    return group->last == IRON && Uinfo::getBuildingLvByType(BuildingType::PALACE) < kIronFrom ? IRON - 1 : group->last;
  }
  Widget tab(int number) const { return ui[fmt::format("btn_tab_{}", number)]; }

  // Changing the tab returns the counts to SixDigits; buy() and use() switch them to FourDigits
  // before they redraw.
  void show(int id) {
    now = id;
    digits = Short::SixDigits;
    refresh();
  }

  void refresh() override {
    ui["lbl_title"].text(tr(group->title));
    for (int number = 1; number <= kTabs; ++number) drawTab(tab(number), group->first + number - 1);
    fillList(ui["items"], "getresource_item", offersFor(*group, now), [this](const Widget& cell, int item) { draw(cell, item); });
    const bool hasOffice = Uinfo::hasBuilding(BuildingType::PALACE);
    ui["office"].show(isResource(now));
    ui["office"]["btn"].show(hasOffice);
    ui["office"]["lbl_lock"].text(tr("需要主公Lv{1}才可解锁", {1})).show(!hasOffice);
  }

  void drawTab(const Widget& tab, int id) const {
    constexpr Color kStraw{214, 189, 138};
    tab.show(id <= lastTab());
    // Groups with fewer than four ids leave tabs over, whose ids belong to no member of the group:
    // 1004 in the green one.
    if (id > lastTab()) return;
    layouts::setStyle(*tab.node(), id == now ? "button-gold" : "button-wood");
    tab["img_icon"].picture(getItemIcon(id));
    tab["lbl_count"].text(numberFormat(getItemNum(id), digits)).color(id == now ? kWhite : kStraw);
  }

  void draw(const Widget& cell, int item) {
    const Json price = ConfigData::find("shop", item, 1)["price"];
    const int64_t held = getItemNum(item), level = levelFor(item);
    const ItemView view = getItemInfo({item, held});
    // An item without an offer has the price 0 and so counts as not sold.
    const bool isOpen = Uinfo::getPlayerLv() >= level, isSold = price.whole() > 0, isUsable = ItemKind{view.detail}.usage() != 0;
    // A VIP pack that can't be bought here and isn't held leads to its offer. Holding none of
    // 17202, he sees btn_go; holding two, he sees btn_use with x2 instead.
    const bool isVipPack = item >= kFirstVipPack && item < kFirstVipPack + kVipPacks, leads = !isSold && isUsable && isVipPack && held == 0;
    const bool isUsed = isUsable && !leads;
    // The use panel shows the number itself, so the icon then goes without it.
    drawItem(cell["cell"], {item, held}, {.count = !isUsed});
    cell["lbl_name"].text(view.name);
    cell["lbl_desc"].text(ItemKind{view.detail}.effect());
    cell["pnl_btns"].show(isOpen);
    cell["img_lock"].show(!isOpen);
    cell["lbl_lock"].text(tr("需要主公Lv.{1}才可解锁", {level})).show(!isOpen);
    cell["pnl_buy"].show(isSold)["lbl_price"].text(price.text());
    cell["pnl_use"].show(isUsed)["lbl_count"].text("x" + numberFormat(held));
    cell["pnl_go"].show(leads);
    cell.onTap([cell, item, held] { InfoTip::showCommonItem({item, held}, cell); });
    cell["btn_buy"].onTap([this, cell, item] { buy(cell, item); });
    cell["btn_use"].grey(held < 1).onTap([this, item] { use(item); });
    cell["btn_go"].onTap([this, item] { openOffer(item); });
  }

  void buy(const Widget& cell, int item) {
    const int64_t price = ConfigData::find("shop", item, 1)["price"].whole();
    const Question question{.text = runs("购买{1}需要{2}元宝，是否确认", {}, {getItemInfo({item}).name, price}), .skip = &sure};
    // After the purchase the list is redrawn first, so that the shaken labels already carry the
    // new numbers.
    spend(shown, {.cost = gold(price), .question = question, .source = sourceFor(item)}, purchase(item), [this, cell, item](const Reply&) {
      digits = Short::FourDigits;
      refresh();
      label_shock(cell["lbl_count"]);
      label_shock(cell["cell"]["count"]);                  // one of them shows
      shake({{item}});
    });
  }

  void use(int item) {
    // Checked anew at the tap, since the button is only greyed when nothing is held.
    if (getItemNum(item) < 1) return tell(Tell::Toast, runs("道具数量不足"));
    // One item is booked as spent and element 2 of the reply as gained; the same element tells
    // below which tabs to shake.
    Request request = Request("useItem", item, 1).wait(Wait::Box).pays().tell(Tell::Toast).store(spent({{item, 1}})).store(gained(2));
    ask(shown, request, [this](const Reply& reply) {
      digits = Short::FourDigits;
      refresh();
      shake(getRewardTable(reply.el(2)));
    });
  }

  void shake(const Items& gains) const {                   // the tabs of what he has more of
    // Gains outside the visible tabs are passed over. In the group from 1101, a gain of 1103
    // shakes tab 3.
    for (const Item& gain : gains)
      if (gain.id >= group->first && gain.id <= lastTab()) label_shock(tab(gain.id - group->first + 1)["lbl_count"]);
  }

  Fn again() {                                             // for screens that bring more
    return shown.guard([this] { refresh(); });
  }
  void openOffer(int pack) {
    constexpr int kFirstOffer = 200, kApart = 5;
    // Offers lie five apart: pack 17201 leads to 200, 17204 to 215.
    const int offer = kFirstOffer + kApart * (pack - kFirstVipPack);
    openShop(Shelf::OFFERS, {.then = again()}, Json::map({{"type", "vip"}, {"id", offer}}));
  }

  Source sourceFor(int item) const {                       // a pack is no longer what he was sent here for
    // If he came for 1002, buying 1002 keeps the source that was passed in, while buying pack
    // 17201 is put down to the info bar.
    Source from = item == wanted ? source : Source{.screen = UI_TYPE::PLAYERINFOBAR, .way = WAY_TYPE::NORMAL_PLAYERINFOBAR_RES};
    from.item = item;
    return from;
  }

  // refresh() and lastTab() read it unchecked, so it must point at an entry of kGroups before
  // show() is called.
  const Group* group = kGroups;
  int wanted = 0, now = 0;                                 // what he came for, and the open tab
  Short digits{};
  Source source{};
  std::function<void(const Json&)> then{};
  Memo sure{shown};
};
const DialogEntry<GetResource> entry{"GetResource", {.layout = "GetResource", .sample = {SILVER}}};

}  // namespace
