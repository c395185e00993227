// Two compasses. Who has lit all that lies on the lucky one may turn the supreme one, which brings a treasure piece by piece.
#include <cmath>

#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "game/activities/page.h"
#include "game/config/ids.h"
#include "game/config/screen.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/draws/wheel.h"
#include "game/items/item_flights.h"
#include "game/items/spend.h"
#include "game/player/activity.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/ui/choice.h"
#include "game/ui/help_id.h"

namespace {

// The values count: they are sent to the server as they are, and less 1 they are the index into
// stood and unasked.
enum Tab { Lucky = 1, Supreme };
enum Payment { Free = 1, One, Ten };                       // as the server counts them

// What the activity is about this time.
struct Edition {
  int number;
  const char *hero, *treasure, *ground, *wheel;
};
constexpr Edition kEditions[] = {
    {1, "曹孟德", "倚天剑", "ui_hp/img_activity/img_activity_020_01.jpg", "ui_hp/img_activity/img_activity_020_02.png"},
    {2, "关云长", "赤兔马", "ui_hp/img_activity/img_activity_018_01.jpg", "ui_hp/img_activity/img_activity_018_02.png"},
    {5, "周公瑾", "大都督印", "ui_hp/img_activity/img_activity_019_01.jpg", "ui_hp/img_activity/img_activity_019_02.png"}};
// An unknown number gets the first edition, so there is something to show in any case. The result
// refers to the constant table and may be kept as a pointer.
const Edition& editionOf(int64_t number) {
  const auto found = std::ranges::find(kEditions, number, &Edition::number);
  return found == std::end(kEditions) ? kEditions[0] : *found;
}

Items bought(const char* turns) { return getRewardTable(Uinfo::getInfoFromLocal(InfoType::FIXED_INCOME)[turns]); }

// Ten turns bring a list each.
Json prizesOf(const Reply& reply) {
  Json all = Json::array();
  for (const Json& prize : reply.el(4)) {
    // An entry with an itemid is a prize itself, anything else a list of prizes. Both [a] and [[a,
    // b], [c]] come out flat, as [a] and [a, b, c].
    if (prize["itemid"])
      all.add(prize);
    else
      for (const Json& one : prize) all.add(one);
  }
  return all;
}

struct Prize {
  Json row{};
  bool isTreasure() const { return row["item_type"].whole() == 42102; }
  bool isPartOfAnother() const { return row["is_combination"].flag(); }
};

// The treasure has a window of its own, after all others. Ten turns also tell what was bought beside them.
void present(const Json& prizes, bool areTen) {
  constexpr int kColumns = 4;
  constexpr float kAbove = 80;
  // treasure stays empty unless one is found, and next below tests just that.
  Json others = Json::array(), treasure;
  for (const Json& prize : prizes) {
    if (Prize{prize}.isTreasure())
      treasure = Json::array({prize});
    else if (!Prize{prize}.isPartOfAnother())
      others.add(prize);
  }
  // Holds its own copy of the treasure, because it runs when the other windows are done and this
  // function has long returned.
  const Fn next = [treasure] {
    if (treasure) openDialog("when_getNewToys", treasure);
  };
  // With the treasure alone, one turn goes straight to its window. Ten turns go on even without
  // other prizes, since the list also shows what was bought.
  if (others.size() == 0 && !areTen) return next();
  // A single prize needs no list: it flies from a point a little above the middle of the screen,
  // and next follows it.
  if (others.size() != 1)
    return openDialog("when_getNewToys2", others, kColumns, true, true, next, areTen ? 421 : 0, Uinfo::getInfoFromLocal(InfoType::FIXED_INCOME));
  const auto [width, height] = WIN_SIZE();
  for (const Item& item : getRewardTable(others))
    MessageManager::showItemMoveOne(item, {.from = Point{width / 2, height / 2 + kAbove}, .count = true, .name = true, .then = next});
}

class Compass : public ActivityPage {
 public:
  Compass() {
    // Matches the tips in drawTip(): at 6 o'clock the lit things and the free turns are reset, and
    // the supreme compass closes.
    dayBegins = 6;
    // The first load starts on the lucky tab, so the other one has to get its unchosen colours
    // here.
    paint(Supreme, false);
    ui["btn_lucky"].onTap([this] { choose(Lucky); });
    ui["btn_honour"].onTap([this] { choose(Supreme); });
    ui["btn_run"].onTap([this] { turn(isFree() ? Free : One); });
    ui["btn_run_ten"].onTap([this] { turn(Ten); });
    ui["btn_help"].onTap([] { openDialog("ModHelpAct", HelpID::Activity421); });
  }

 private:
  void load() override {
    namespace Ink = DarkWindowTxtColor;
    // Empty until the reply is here; choose(), refresh() and turn() do nothing meanwhile, so no
    // old state is shown or paid for.
    info = {};
    edition = &editionOf(Activity{Uinfo::getActivityInfo(aid)}.value().whole());
    timeLeft(ui["lbl_time"], "活动倒计时  {1}", TimeText::Clock);
    ui["img_BG"].picture(edition->ground);
    write(ui["pnl_title"],
          runs("{1}形象、紫装{2}登场！\n|点亮所有道具，将开启|至尊罗盘", {Ink::CUSTOM_YELLOW, Ink::CUSTOM, Ink::PURPLE},
               {tr(edition->hero), tr(edition->treasure)}, kText),
          kCentredLines);
    // The tab is read when the request is made: a renewal returns to the one the player was on, a
    // first load to the lucky one. info must be set before tabs.start(), because choosing a tab
    // draws from it.
    need(Request("getAct421Info"), [this, tab = renews() ? tabs.chosen() : Lucky](const Reply& reply) {
      info = reply.el(3);
      tabs.start(tab);
    });
  }
  void choose(Tab tab) {
    if (info) tabs.choose(tab);
  }

  // ---- what a tab shows ----

  void paint(int tab, bool on) const {
    constexpr Color kOther{196, 177, 168};
    setTabButtonFontColor(ui[tab == Lucky ? "btn_lucky" : "btn_honour"], on);
    ui[tab == Lucky ? "lbl_btnLucky" : "lbl_btnHonor"].color(on ? LightWindowTxtColor::CUSTOM : kOther);
  }

  void refresh() override {
    if (!info) return;
    // The lucky compass is open at all times, the supreme one only once the server reports that
    // everything is lit. The closed one can still be looked at.
    const bool isLucky = tabs.chosen() == Lucky, isOpen = isLucky || info["islightall"].whole() == 1;
    ui["img_wheel"].picture(isLucky ? "ui_hp/img_activity/img_activity_018_03.png" : edition->wheel);
    // refresh() runs again after each turn and each change of tab, and would otherwise pile new
    // marks on the old ones.
    ui["pnl_sign"].clear();
    // The lucky compass lists its lit sectors under "light", the supreme one what has been got
    // under "get"; the same panel carries either kind of mark.
    for (const int64_t sector : numbers(info[isLucky ? "light" : "get"].text()))
      if (isLucky)
        light(sector);
      else
        tick(sector);
    drawTip(isLucky);
    ui["pnl_lock"].show(!isOpen);
    ui["pnl_open"].show(isOpen);
    ui["lbl_lock"].show(!isOpen);
    ui["lbl_free"].show(isFree());
    for (const char* part : {"img_gold", "lbl_gold"}) ui[part].show(!isFree());
    ui["lbl_gold"].text(std::to_string(priceOf(One)));
    ui["lbl_gold_ten"].text(std::to_string(priceOf(Ten)));
  }
  void drawTip(bool isLucky) const {
    namespace Ink = DarkWindowTxtColor;
    ui["lbl_tip"].text(tr(isLucky ? "每日6点所有道具状态和免费次数将会重置" : "每日6点至尊罗盘入口将会关闭"));
    write(ui["pnl_tip"],
          isLucky
              ? runs("免费次数:{1}|/{2}", {Ink::GREEN, Ink::CUSTOM}, {info["free"], info["sum_free"]}, kText)
              : runs("{1}碎片:{2}|/{3}", {Ink::GREEN, Ink::CUSTOM}, {tr(edition->treasure), info["piece_weapon"], info["piece_weapon_need"]}, kText),
          kCentred);
  }
  void light(int64_t sector) const {
    const NodePtr lit = layouts::make("lit_sector");
    lightSector(Widget(lit), static_cast<int>(sector));
    ui["pnl_sign"].add(lit);
  }
  void tick(int64_t sector) const {
    constexpr float kFromMiddle = 155;
    // Sectors count from 1, and half of one is taken off to hit the middle: sector 1 lies half a
    // sector to the right of the top. Sine for x and cosine for y make the angle run clockwise
    // from there.
    const auto angle = static_cast<float>((static_cast<double>(sector) - 0.5) * 2 * std::numbers::pi / kSectors);
    const NodePtr mark = make<Image>("ui_1334/img_activity/img_19_09.png");
    const Size room = ui["pnl_sign"].size();
    mark->setAnchor({0.5f, 0.5f});
    mark->setPosition({room.width / 2 + kFromMiddle * std::sin(angle), room.height / 2 + kFromMiddle * std::cos(angle)});
    ui["pnl_sign"].add(mark);
  }

  // ---- turning it ----

  bool isFree() const { return tabs.chosen() == Lucky && info["free"].whole() > 0; }
  // Depends on the chosen tab: ten turns of the supreme compass are found under "gold_senior_10",
  // one under "gold_senior". Free is answered first, as it has no key.
  int64_t priceOf(Payment payment) const {
    if (payment == Free) return 0;
    const std::string kind = tabs.chosen() == Lucky ? "gold_normal" : "gold_senior";
    return info[payment == One ? kind : kind + "_10"].whole();
  }
  Runs question(Payment payment) const {
    const Items package = bought("act421_one");
    // A single paid turn is worded as the purchase of an item with the turn as a gift. Ten turns,
    // or a package that is not configured, get the plain question.
    if (payment == Ten || package.empty()) return runs("是否花费{1}元宝转动{2}次？", {}, {priceOf(payment), payment == Ten ? 10 : 1});
    const Item& item = package.front();
    return runs("是否花费{1}元宝购买{2}*{3}，并获赠{4}次旋转次数？", {}, {priceOf(payment), getItemInfo(item).name, item.count, 1});
  }

  void turn(Payment payment) {
    if (!info) return;
    const int tab = tabs.chosen();
    // The buttons are hidden behind the lock, but the rule is checked here as well, before a
    // request is built.
    if (tab == Supreme && info["islightall"].whole() != 1) return tell(Tell::Toast, runs("至尊罗盘未开启！"));
    Request request("doAct421", tab, static_cast<int>(payment));
    // Prizes are added without a message, because present() shows them once the wheel has stopped.
    request.store([](const Reply& reply) { addItems(getRewardTable(prizesOf(reply)), Show::None); }).store(spentOf(GOLD, 5));
    // After a refusal the page is loaded anew, so that prices, free turns and lit sectors are
    // those of the server again.
    request.failed([this] { load(); });
    const OnReply done = [this, payment](const Reply& reply) { land(payment, reply); };
    // Must leave before the lines below: a free turn asks no question, costs nothing and buys no
    // package that would need a refetch.
    if (payment == Free) return ask(shown, request, done);
    request.store([](const Reply&) { refetch(session(), {InfoType::ITEM}); });   // for what is bought beside the turns
    // Each tab has its own memo, so a player who no longer wants to be asked on one compass is
    // still asked on the other.
    spend(shown,
          {.cost = gold(priceOf(payment)),
           .question = {.text = question(payment), .skip = &unasked[tab - 1]},
           .shortage = Shortage::Window,
           .tooLittle = "当前元宝数量不足",
           .checkFirst = true},
          request, done);
  }

  void land(Payment payment, const Reply& reply) {
    constexpr int kFirst = 23, kSpread = 16;
    // Taken over at once, but drawn only in landed: a sector that lit up earlier would give the
    // result away while the wheel still turns.
    info = reply.el(2);
    setRedSpot(aid, info["free"].whole() > 0);
    const Fn landed = [this, prizes = prizesOf(reply), areTen = payment == Ten] {
      present(prizes, areTen);
      refresh();
    };
    // Ten turns have no single sector to stop at, so the wheel stays where it is.
    if (payment == Ten) return landed();
    // A reference, so the new angle is also what the tab returns to when it is chosen again.
    double& angle = stood[tabs.chosen() - 1];
    angle = sectorAngle(kFirst, reply.el(3).el(1).as<int>(), kSpread);
    wheel.spin(angle, landed);
  }

  static constexpr float kText = 24;
  Json info;
  // Points into the constant table from the start, so refresh() and drawTip() need no check for
  // null.
  const Edition* edition = &kEditions[0];
  Wheel wheel{shown, ui};
  double stood[2] = {};                                    // where the pointer of each tab has stopped
  Memo unasked[2] = {Memo("lucky compass", Keep::Session), Memo("supreme compass", Keep::Session)};
  // The first function colours a tab, the second runs for the chosen one. There is one wheel for
  // both tabs, so its pointer is first put back to where this tab last stopped.
  Choice tabs{[this](int tab, bool on) { paint(tab, on); },
              [this](int tab) {
                wheel.point(stood[tab - 1]);
                refresh();
              }};
};
const DialogEntry<Compass> entry{"Activity421", {.layout = "Activity421", .host = Host::Page, .sample = {421}}};

}  // namespace
