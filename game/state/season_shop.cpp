// The shop of the season: goods for pieces of the jade seal, so many a week, and others for map papers.
#include "game/config/config_data.h"
#include "game/config/item_kind.h"
#include "game/core/rows.h"
#include "game/items/info_tip.h"
#include "game/items/spend.h"
#include "game/player/lord.h"
#include "game/state/season.h"
#include "game/ui/choice.h"
#include "game/ui/managers.h"

namespace {

using namespace BattleSeasonOperate;

// Each number serves both as the tab's id and as the id of the item paid with on that tab: refresh
// passes tabs.chosen() straight to getItemInfo and to the item table. A tab with a number that is
// no item would break both lookups.
constexpr int kJade = 74, kPaper = 78;

bool isSeasons(int item) { return item == SEASON_FLAG || item == SEASON_FRAME; }

// What a row gives: flags and titles are those of its season.
Item goodOf(const Json& row) {
  // The second field of an Item means two things here. For a flag or frame it is the season from
  // limit2, so a row with limit2 5 gives {SEASON_FLAG, 5}, which is no amount; other goods carry
  // their count there.
  const int item = Item::of(row).id;
  return isSeasons(item) ? Item{item, row["limit2"].whole()} : Item{item, row["count"].whole()};
}

// Filters and sorts anew at each call. Both refresh and open rely on the order being the same,
// since open turns a position in this vector into a row of the list on the screen.
std::vector<Json> jadeGoods() {
  Json all = Json::array();
  // A limit2 of -1 stands for goods of every season. In season 7, rows with -1 or 7 are kept and
  // one with 6 is left out.
  for (const Json& row : ConfigData::rows("state_jade_shop"))
    if (const int64_t season = row["limit2"].whole(); season == -1 || season == currentSeason().number) all.add(row);
  rows::sort(all, {{"level", Up}, {"itemid", Up}});
  return {all.begin(), all.end()};
}

class BattleSeasonShop : public Dialog {
 public:
  BattleSeasonShop() {
    ui["btn_close"].onTap([this] { close(); });
    ui["BtnJade"].onTap([this] { tabs.choose(kJade); });
    ui["BtnPaper"].onTap([this] { tabs.choose(kPaper); });
  }

 private:
  // When renews() holds, the player stays on the tab he had and the item looked for becomes 0, so
  // the list isn't moved to the given thing once more. Otherwise the shop starts with the jade
  // goods.
  void open(const Args& given) override {                  // with a thing that the list is to show
    tabs.start(renews() ? tabs.chosen() : kJade);
    // The list is filled and scrolled in the callback, when the exchange config has come, because
    // drawJade subtracts getExchangeTime from each row's limit.
    requestExchangeConfig(shown, [this, item = renews() ? 0 : given.el(1).whole()] {
      refresh();
      const std::vector<Json> goods = jadeGoods();
      const auto wanted = std::ranges::find_if(goods, [item](const Json& row) { return Item::of(row).id == item; });
      // Rows are counted from 1 here: goods found at offset 2 scroll to row 3. An item that isn't
      // sold leaves find_if at the end, and the list stays where it is.
      if (wanted != goods.end()) scrollTo(ui["ListShopItem"], static_cast<int>(wanted - goods.begin()) + 1, static_cast<int>(goods.size()));
    });
    renewDaily(given);                                     // on Mondays he may buy all of it again
  }

  void paint(int tab, bool on) {
    const Widget button = ui[tab == kJade ? "BtnJade" : "BtnPaper"];
    // The chosen tab's own button is hidden, and ImgChoose stands in its place with the same text.
    button.show(!on);
    ui[tab == kJade ? "ListShopItem" : "ListPaper"].show(on);
    // A tab being switched off must stop here, or the marker would move to the tab that is left.
    if (!on) return;
    ui["ImgChoose"].place(button.place());
    ui["TxtChoose"].text(button.text());
  }

  // Fills both lists whichever tab is chosen, as paint alone decides which of them is seen. The
  // heading, picture and number held are the parts that follow the tab.
  void refresh() override {
    const bool forJade = tabs.chosen() == kJade;
    ui["TxtPaperDesc"].show(!forJade);
    ui["ImgHeld"].picture(getItemInfo({tabs.chosen(), 1}).picture);
    ui["TxtDescJade"].text(tr("{1}：", {ConfigData::row("item", tabs.chosen())["name"]}));
    // Map papers have a counter of their own, getPaperNum, and aren't counted with getItemNum as
    // the jade is.
    ui["TxtJadeNum"].text(countText(forJade ? getItemNum(kJade) : getPaperNum()));
    fillList(ui["ListShopItem"], "PnlItemJade", jadeGoods(), [this](const Widget& cell, const Json& row) { drawJade(cell, row); });
    drawPapers();
  }

  void drawJade(const Widget& cell, const Json& row) {
    const Item good = goodOf(row);
    const bool isOpen = Uinfo::getPlayerLv() >= row["level"].whole();
    drawItem(cell["PnlRes"], good);
    cell["TxtItemName"].text(getItemInfo(good).name);
    cell["TxtJade"].text(numberFormat(row["need_num"].whole()));
    // The condition and the description exclude each other: a lord below the level sees what he
    // needs, others see how often they can still exchange.
    cell["TxtCondition"].show(!isOpen).text(tr("主公等级达到{1}级", {row["level"].whole()}));
    cell["PnlDesc"].show(isOpen);
    // With a limit of 5 and 2 exchanges made, 3 are left. The floor of 0 keeps a negative number
    // out of the text if more were made than the limit now allows.
    const int64_t left = std::max<int64_t>(0, row["limit"].whole() - getExchangeTime(row["id"].as<int>()));
    constexpr Color kWords{255, 233, 212}, kSome{79, 239, 36}, kNone{238, 79, 79};
    // The bars cut the sentence into three pieces, coloured in the order of the list, so the
    // middle colour is that of the number: green while some are left, red at 0. Flags and frames
    // are worded by the season, the rest by the week.
    write(cell["PnlDesc"],
          runs(isSeasons(good.id) ? "本赛季还可兑换|{1}|次" : "本周还可兑换|{1}|次", {kWords, left > 0 ? kSome : kNone, kWords}, {left}, 24), kLeft);
    // The level and the running season decide whether the button is enabled; too few pieces merely
    // grey it, and exchangeJade has the message for that case. The row and the good are captured
    // by value because the tap comes after this call has ended.
    cell["BtnExchange"].enable(isOpen && currentSeason().on).grey(getItemNum(kJade) < row["need_num"].whole()).onTap([this, row, good] {
      exchangeJade(row, good);
    });
  }

  void exchangeJade(const Json& row, const Item& good) {
    const int64_t price = row["need_num"].whole();
    // The pieces are counted again at the tap, since the number may have changed after the cell
    // was drawn.
    if (getItemNum(kJade) < price) return tell(Tell::Window, runs("玉玺碎片不足"));
    const std::string name = getItemInfo(good).name;
    // A good with a row in item_use is announced as exchanged and used at once, so its question
    // names no count; the other question does.
    const bool isUsed = static_cast<bool>(ConfigData::find("item_use", good.id));
    const Runs text = isUsed ? runs("花费{1}玉玺碎片兑换并使用{2}?", {}, {price, name})
                             : runs("花费{1}玉玺碎片兑换{2}x{3}?", {}, {price, name, getItemInfo(good).count});
    // Nothing is asked of the server before the player says yes. The request carries just the
    // row's id, and what celebrate shows is the gain handed back, not the good drawn in the list.
    yesno(shown, {.text = text, .yes = "确认"},
          [this, id = row["id"].as<int>()] { requestExchangeJade(shown, id, [this](const Item& gain) { celebrate(gain); }); });
  }

  // Cuts the rows into lines of three, as one cell of ListPaper holds three papers: 7 rows make
  // lines of 3, 3 and 1.
  void drawPapers() {
    constexpr size_t kInARow = 3;
    std::vector<std::vector<Json>> lines;
    for (const Json& row : ConfigData::rows("state_map_shop")) {
      // A line is begun when there is a row to put in it, so the last one is never empty.
      if (lines.empty() || lines.back().size() == kInARow) lines.emplace_back();
      lines.back().push_back(row);
    }
    fillList(ui["ListPaper"], "PnlPaper", lines, [this](const Widget& line, const std::vector<Json>& goods) {
      for (size_t place = 0; place < kInARow; ++place) {
        const Widget cell = line[fmt::format("PnlPaperItem{}", place + 1)];
        // Places past the end of a short line are hidden, and goods[place] is read after the same
        // test. A line of one paper shows the first place and hides two.
        cell.show(place < goods.size());
        if (place < goods.size()) drawPaper(cell, goods[place]);
      }
    });
  }

  void drawPaper(const Widget& cell, const Json& row) {
    // In this table count is the price in papers, not an amount as in the jade shop, so the good
    // is always a single one.
    const Item good{Item::of(row).id, 1};
    cell["lbl_name"].text(getItemInfo(good).name);
    drawItem(cell["cell"], good, {.count = false});
    drawPrice(cell, {kPaper, row["count"].whole()});
    cell["btn_buy"].enable(currentSeason().on).grey(getPaperNum() < row["count"].whole()).onTap([this, row, good] { exchangePaper(row, good); });
  }

  // Follows the same course as exchangeJade, but pays from getPaperNum and has one wording for all
  // goods.
  void exchangePaper(const Json& row, const Item& good) {
    const int64_t price = row["count"].whole();
    if (getPaperNum() < price) return tell(Tell::Window, runs("紫图兑换券不足"));
    yesno(shown, {.text = runs("花费{1}紫图兑换券兑换{2}?", {}, {price, getItemInfo(good).name}), .yes = "确认"},
          [this, id = row["id"].as<int>()] { requestExchangePaper(shown, id, [this](const Item& gain) { celebrate(gain); }); });
  }

  // Books, jewels and pieces of ladies show themselves for a moment; all else is told.
  void celebrate(const Item& gain) {
    // A jewel's window gets the first element of the record if there is one, else the record
    // itself. The ladies' tokens are known by the detail of their item info, so they are tested
    // after the two plain ids.
    if (gain.id == BOOK)
      reveal("BookBuySucceed", gain.record);
    else if (gain.id == JEWEL)
      reveal("HeroStarTip", gain.record.el(1) ? gain.record.el(1) : gain.record);
    else if (ItemKind{getItemInfo(gain).detail}.isLadyToken())
      reveal("GetPalaceReward", Json(), Json(), rewardList({gain}));
    else
      showAddItemsMessage({gain});
    // The number held and the exchanges left are drawn again after the gain.
    refresh();
  }

  // The timer keeps the bare pointer to the window's name, so callers must pass a string that
  // lives on, such as the literals in celebrate. A name without a spec closes nothing.
  template <class... A> void reveal(const char* window, const A&... about) {
    constexpr double kSeconds = 2;
    openDialog(window, about...);
    life.after(kSeconds, [window] {
      if (const DialogSpec* spec = DialogList::spec(window)) hostOf(spec->host).closeDialogByName(window);
    });
  }

  // The first function changes how a tab looks, on or off; the second fills in the content for the
  // new choice.
  Choice tabs{[this](int tab, bool on) { paint(tab, on); }, [this](int) { refresh(); }};
};
const DialogEntry<BattleSeasonShop> entry{"BattleSeasonShop", {.layout = "BattleSeasonShop"}};

}  // namespace
