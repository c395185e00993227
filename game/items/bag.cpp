// The bag: items, equipment that no hero wears, and the treasures of a season.
#include <set>

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/bag_room.h"
#include "game/items/gear.h"
#include "game/items/item_lock.h"
#include "game/items/spend.h"
#include "game/player/building.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/state/season.h"
#include "game/ui/actions.h"
#include "game/ui/choice.h"
#include "game/ui/help_id.h"
#include "game/ui/hold.h"
#include "game/ui/managers.h"
#include "game/ui/red_point.h"

namespace {

// The goods grid has at least 5 x 6 = 30 places.
constexpr int kColumns = 5, kRows = 6;
// The values index kTabs, so both must keep the same order.
enum Kind { GoodsKind, GearKind, TreasureKind };

struct Tab {
  const char *name, *memo;
  InfoType::Id store, capacity;
  int bag;                                                 // as the server counts them
  const char *detail, *question;                           // for its pieces, and for more room
};
constexpr Tab kTabs[] = {{"item", "MY_ITEM", InfoType::ITEM, InfoType::CAP_ITEM, 2, "", ""},
                         {"equip", "MY_EQUIP", InfoType::BAG, InfoType::CAP_EQUIP, 1, "BagDetailEquip", "购买10格装备容量需要{1}元宝，是否确认"},
                         {"treasure", "MY_SEASONTREASURE", InfoType::SEASONTREASURE, InfoType::CAP_SEASONTREASURE, 3, "BagDetailSeasonTreasure",
                          "购买10格宝物容量需要{1}元宝，是否确认"}};

// Items with a dialog of their own.
const char* dialogOf(int item) {
  if (item == 15009) return "BeBrothers";
  if (item == 14001) return "BroadcastPlayer";
  return item >= 14007 && item <= 14009 ? "UseItem_hero_exp" : "BagDetailItem";
}

// What lies in a place of the bag: an item, a piece of gear, or nothing.
struct Thing {
  Item item{};
  Gear gear{};
};

std::vector<Thing> goods() {                               // empty places fill the last row and one more
  Items all;
  const Json held = Uinfo::getInfoFromLocal(InfoType::ITEM);
  // The store maps ids, as text, to counts. An id that the config doesn't know, or doesn't show in
  // the bag, is skipped.
  for (const std::string& id : held.fields())
    if (const Json row = ConfigData::find("item", Json(id).whole()); row["show_in_bag"].whole() == 1)
      all.push_back({Item::of(row).id, held[id].whole()});
  // false sorts before true, so the seal comes first as long as item_use has no row for it. With
  // such a row it takes its place by id like the others.
  const auto place = [](const Item& item) { return std::pair(item.id != JADE_SEAL || ConfigData::find("item_use", item.id), item.id); };
  std::ranges::sort(all, {}, place);                       // the seal leads
  std::vector<Thing> things;
  for (const Item& item : all) things.push_back({.item = item});
  // 12 items need 3 rows, 4 with the spare one, and get the minimum of 30 places. 31 items need 7
  // rows and get 8, so 40 places.
  things.resize(kColumns * std::max<size_t>(kRows, (all.size() + kColumns - 1) / kColumns + 1));
  return things;
}

std::vector<Thing> pieces(const Tab& tab) {                // up to the room that he has
  Json rows = Uinfo::getInfoFromLocal(tab.store);
  // Best quality first; equal quality goes by make, which puts pieces of one make next to each
  // other.
  rows::sort(rows, {{Gear::kQuality, Down}, {Gear::kMake, Up}});
  std::vector<Thing> things;
  for (const Json& row : rows) things.push_back({.gear = {row}});
  // The clamp keeps a negative room from turning into a huge size. The max below keeps pieces
  // beyond the room in sight: 3 pieces with room for 10 fill 10 places, 12 pieces still fill 12.
  const int64_t cells = std::clamp<int64_t>(BagRoom{Uinfo::getInfoFromLocal(tab.capacity)}.most(), 0, 9999);
  things.resize(std::max(things.size(), static_cast<size_t>(cells)));
  return things;
}

// One window with three tabs over the player's local records. A tap goes through choose() to the
// Choice member, which calls show(): that draws what is stored and asks the server for the tab's
// store once per opening. Later changes come in by INFO_CHANGED and lead to refresh(), which reads
// the records anew. Most methods ask now() for the tab instead of being told it.
class Bag : public Dialog {
 public:
  Bag() {
    for (int kind = GoodsKind; kind <= TreasureKind; ++kind) button(kind).onTap([this, kind] { choose(kind); });
    ui["btn_addCap"].onTap([this] { buyCells(); });
    ui["btn_addCap2"].onTap([this] { buyCells(); });
    ui["btn_lock"]["btn"].onTap([this] {
      knowsLock = true;
      // Setting the flag redraws nothing, so the point is cleared here by hand; the flag keeps it
      // from coming back at the next INFO_CHANGED.
      redPoint(ui["btn_lock"]["btn"], 0);
      openLock();
    });
    ui["btn_shop"]["btn"].onTap([] { openShop(); });
    ui["btn_preview"]["btn"].onTap([] { openDialog("SeasonTreasure_Preview"); });
    ui["btn_decompose"]["btn"].onTap([] { openDialog("SeasonTreasure_decompose"); });
  }

 private:
  void open(const Args&) override {
    fetched.clear();
    knowsLock = false;
    shown.on(EventName::INFO_CHANGED, [this](const Json& kind) {
      // The tab is looked up when the event comes, not when the handler is set. Changes to the
      // stores of the other tabs are ignored, as show() draws those afresh anyway.
      const Tab& tab = kTabs[now()];
      if (kind.text() == tab.store.name || kind.text() == tab.capacity.name) refresh();
    });
    redPoint(shown, ui["btn_lock"]["btn"], {EventName::INFO_CHANGED}, [this] { return itemLock().isMissing() && !knowsLock ? kCall : 0; });
    // A value below the first tab, when none is chosen yet, becomes GoodsKind; otherwise the
    // chosen tab stays.
    tabs.start(std::max<int>(now(), GoodsKind));
    Actions::listFadeInItem(list(now()), 0.05, 0.15, kColumns);
  }

  void choose(int kind) {
    // Just the treasures are asked about. If they are closed, treasuresOpen() tells him and the
    // old tab remains.
    if (kind != TreasureKind || treasuresOpen(Tell::Window)) tabs.choose(kind);
  }

  // What is known stands there at once; what the server says follows.
  void show(int kind) {
    // Must come before refresh(), which fills it again through isNew(). Its keys don't name the
    // tab, so ids left from another tab could be mixed up with this one's.
    fresh.clear();
    refresh();
    scrollTo(list(kind), 1, 1);
    if (fetched.contains(kind)) return;
    refetch(shown, {kTabs[kind].store}, [this, kind](bool ok) {
      // A failed fetch isn't noted, so choosing the tab again tries once more. Drawing isn't done
      // here but left to the INFO_CHANGED handler.
      if (ok) fetched.insert(kind);
    });
  }

  void refresh() override {
    const int kind = now();
    for (int each = GoodsKind; each <= TreasureKind; ++each) ui[fmt::format("pnl_{}", kTabs[each].name)].show(each == kind);
    // Faded out of season; choose() gives the reason on a tap.
    button(TreasureKind).fade(currentSeason().on ? 255 : 150);
    ui["btn_preview"].show(kind == TreasureKind);
    ui["btn_decompose"].show(kind == TreasureKind);
    drawCapacity();
    fillGrid(list(kind), "bag_item_one", kind == GoodsKind ? goods() : pieces(kTabs[kind]),
             [this](const Widget& cell, const Thing& thing) { draw(cell, thing); });
  }

  void drawCapacity() {
    const BagRoom room{Uinfo::getInfoFromLocal(kTabs[now()].capacity)};
    const std::string used = fmt::format("{}/{}", room.used(), room.most());
    ui["pnl_cap"].show(now() == GearKind);
    ui["pnl_cap2"].show(now() == TreasureKind);
    if (now() == GearKind) ui["lbl_cap"].text(tr("装备容量 {1}", {used}));
    if (now() == TreasureKind) ui["lbl_cap2"].text(tr("宝物容量 {1}", {used}));
    ui["btn_addCap"].show(room.canGrow());
    ui["btn_addCap2"].show(room.canGrow());
  }

  void draw(const Widget& cell, const Thing& thing) {
    const auto& [item, gear] = thing;
    // Id 0 means that no item lies here: the place holds gear or is empty.
    if (item.id) {
      drawItem(cell, item, {.tip = false});
      cell.onTap([id = item.id] { openDialog(dialogOf(id), id); });
    } else {
      drawGear(cell, gear);
      // The row is captured by value because the list of things is a temporary that is gone after
      // fillGrid(). A place without gear gets an empty handler.
      cell.onTap(gear ? Fn([this, row = gear.row] { openDialog(kTabs[now()].detail, row); }) : Fn());
    }
    cell["count"].show(item.id);
    cell["new"].show(isNew(item.id ? item.id : gear.make(), gear.uid()));
  }

  // Until the tab is looked at again; of several pieces of a make the first one.
  bool isNew(int id, int64_t piece) {
    Memo seen{fmt::format("{}_{}", kTabs[now()].memo, id), Keep::Role};
    // The memo is set at the first drawing, so fresh has to carry the mark through later redraws
    // of the same look. Of two pieces of make 7 with uids 31 and 32, the first drawn stores 31,
    // and 32 fails the comparison below. Id 0 is never entered, so empty places aren't new.
    if (id && !fresh.contains(id) && !seen.flag()) {
      fresh[id] = piece;
      seen.set(1);
    }
    return fresh.contains(id) && fresh[id] == piece;
  }

  // The next price is only known once the bag has been fetched again.
  void buyCells() {
    const Tab& tab = kTabs[now()];
    const int64_t price = BagRoom{Uinfo::getInfoFromLocal(tab.capacity)}.price();
    yesno(shown, {.text = runs(tab.question, {}, {price})}, [this, &tab] {
      // The refetch belongs to the session, not to this window. The hold on touches lives inside
      // its callback and lasts as long as that does.
      const auto grown = [&tab](const Reply&) { refetch(session(), {tab.store}, [hold = holdTouches()](bool) {}); };
      ask(shown, Request("doBagLvUp", tab.bag).tell(Tell::Silent).store(spentOf(GOLD, 2)).store(grown));
    });
  }

  static void openLock() {
    const ItemLock lock = itemLock();
    // A reset of 0 means none is running. One whose time has passed counts as if no lock were
    // there, so a new password is asked for.
    const bool wasForced = lock.reset() > 0 && lock.reset() < getSvcTime();
    if (lock.isMissing() || wasForced) return openDialog("BagLockBase", "setPassword");
    // A reset still to come can be cancelled; without one the password can be changed. If the lock
    // is neither missing nor set, nothing opens.
    if (lock.isSet()) openDialog("BagLockBase", lock.reset() > 0 ? "cancelQzUnlock" : "changePassword");
  }

  static void openShop() {
    if (Uinfo::hasBuilding(BuildingType::SHOP))
      openDialog("Shop");
    else
      tell(Tell::Window, runs("商城未建造"));
  }

  int now() const { return tabs.chosen(); }
  Widget button(int kind) const { return ui[fmt::format("btn_{}", kTabs[kind].name)]; }
  Widget list(int kind) const { return ui[fmt::format("list_{}", kTabs[kind].name)]; }

  // The first callback colours a tab's button, the second shows its content, so both start() and
  // choose() end in show().
  Choice tabs{[this](int kind, bool on) { setTabButtonFontColor(button(kind), on); }, [this](int kind) { show(kind); }};
  std::set<int> fetched;                                   // tabs
  std::map<int, int64_t> fresh;                            // what is new in this one, and the piece that shows it
  bool knowsLock = false;                                  // he has looked at it in this opening
};
const DialogEntry<Bag> entry{"ModBag", {.layout = "Bag", .title = "背包", .help = HelpID::BAG, .full = true}};

}  // namespace
