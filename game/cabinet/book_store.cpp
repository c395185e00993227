// The store of books, for gold or gold paper. The server brings new ones every few hours, or at once for gold.
#include "game/cabinet/book.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/memo.h"
#include "game/core/session.h"
#include "game/items/spend.h"
#include "game/player/lord.h"
#include "game/player/refetch.h"
#include "game/shop/offers.h"
#include "game/ui/choice.h"
#include "game/ui/countdown.h"
#include "game/ui/empty_list.h"
#include "game/ui/guide_hand.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

constexpr int kRenewed = 1001;                             // instead of what was wanted: there are other offers by now
constexpr int64_t kRenewal = 10;                           // gold
constexpr const char* kDetail = "BookBuyDetail";

struct BookOffer {
  enum Tab { Main = 1, Paper } tab;
  int room;                                                // the list that it belongs to, as the server numbers them
  Offer offer;

  bool isBook() const { return offer.goods.id == BOOK; }
  bool isLegend() const { return isBook() && getItemInfo(offer.goods).quality >= Book::kLegendary; }
};

// The main list holds what belongs to the other tab as well.
bool onMainTab(int id) {
  constexpr int kMain = 10, kFirstNew = 21, kLastNew = 23;
  return id < kMain || (id >= kFirstNew && id <= kLastNew);
}

void readOffers(const Json& list, bool isPaper, std::vector<BookOffer>& all) {
  constexpr int kMain = 1, kPaper = 2, kMore = 3;          // rooms
  for (const Json& row : list) {
    const Items goods = getRewardTable(row["goods"]);
    if (goods.empty() || row["status"].whole() == 1) continue;
    const int id = row["id"].as<int>(), told = row["room"].as<int>();
    const bool isMain = !isPaper && onMainTab(id);
    const int ofPaper = told ? told : kPaper, ofBooks = isMain ? kMain : kMore;
    all.push_back({isMain ? BookOffer::Main : BookOffer::Paper,
                   isPaper ? ofPaper : ofBooks,
                   {id, goods.front(), {row["coin_itemid"].as<int>(), row["coin_count"].whole()}}});
  }
}

class BookStore : public Dialog {
 public:
  BookStore() {
    ui["btn_buy_book"].onTap([this] { tabs.choose(BookOffer::Main); });
    ui["btn_transform"].onTap([this] { tabs.choose(BookOffer::Paper); });
    ui["btn_refresh"].onTap([this] { renew(); });
    ui["btn_showSoldier"]["btn"].onTap([this] {
      showsTroops = !showsTroops;
      refresh();
    });
  }

 private:
  // Whether he knows of the legendary books, and what to do once he looks at one; or nothing.
  void open(const Args& given) override {
    learnt = given.calls(2) && !given.el(1).flag() ? given.call(2) : nullptr;
    unasked.emplace(shown);
    next.emplace(shown, [this] {
      DialogManager.closeDialogByName(kDetail);            // of a book that has gone
      fetch();
    });
    renewDaily(given);
    showsTroops = true;
    offers.clear();
    terms = {};
    fetch();
  }
  void closed() override { refetch(session(), {InfoType::CABINET_OPEN_LV}); }               // it tells when the next books come

  void fetch() {
    tabs.start(BookOffer::Main);
    ask(shown, Request("getMilitaryBooksShopInfo").tell(Tell::Toast), [this](const Reply& reply) { take(reply, 2); });
  }

  void take(const Reply& reply, int first) {               // two lists, then the terms
    offers.clear();
    readOffers(reply.el(first + 1), true, offers);
    readOffers(reply.el(first), false, offers);
    terms = reply.el(first + 2);
    next->due(terms["goods_reset_ts"].whole());
    refresh();
  }

  void refresh() override {
    const bool isMain = tabs.chosen() == BookOffer::Main;
    ui["img_title_bg"].picture(isMain ? "ui_hp/images/banner_0105.jpg" : "ui_hp/images/banner_0104.jpg");
    ui["btn_showSoldier"].show(isMain).grey(!showsTroops);
    ui["lbl_gold_count"].text(countText(getItemNum(kGoldPaper)));
    ui["lbl_extra_count"].text(tr("剩余次数{1}", {terms["daily_refresh_upper_bound"].whole() - terms["refresh_count"].whole()}));
    countdown(shown, ui["lbl_refresh_time"],
              {.end = terms["goods_reset_ts"].whole(), .style = TimeText::Words, .pattern = runs("自动刷新倒计时：{1}")});
    ui["pnl_buy"].show(isMain);
    ui["pnl_transform"].show(!isMain);
    std::vector<BookOffer> here;
    std::ranges::copy_if(offers, std::back_inserter(here), [this](const BookOffer& each) { return each.tab == tabs.chosen(); });
    fillGrid(ui[isMain ? "slist_items" : "slist_papers"], "offer", here, [this](const Widget& cell, const BookOffer& each) { draw(cell, each); });
    if (!terms) sayNothing(ui[isMain ? "slist_items" : "slist_papers"]);
  }

  void draw(const Widget& cell, BookOffer book) {
    if (showsTroops && book.tab == BookOffer::Main && book.isBook()) book.offer.tag = boundLesson(static_cast<int>(book.offer.goods.row())).name();
    drawOffer(cell, book.offer);
    const bool isNews = learnt && book.tab == BookOffer::Main && book.isLegend();
    const Size size = cell["cell"].size();
    if (isNews)
      showGuideHand(cell["cell"], Hand::Up, true, Point{size.width, size.height * 0.4f});   // its name stays in sight
    else
      removeGuideHand(cell["cell"]);
    const Fn look = [this, book] { lookAt(book); };
    cell["btn_buy"].onTap(book.isBook() ? look : [this, book] { askToBuy(book); });
    cell.onTap(book.isBook() ? look : Fn());
    if (book.isBook()) cell["cell"].onTap(look);
  }

  void lookAt(const BookOffer& book) {
    if (book.isLegend() && learnt) {
      std::exchange(learnt, nullptr)({});
      refresh();
    }
    openDialog(kDetail, book.offer.goods.row(), std::function<void()>(shown.guard([this, book] { buy(book, {}); })));
  }

  void askToBuy(const BookOffer& book) {
    const Item& price = book.offer.price;
    buy(book, {.text = runs("是否花费{1}{2}购买", {}, {price.count, getItemInfo(price).name}), .skip = &*unasked});
  }

  void buy(const BookOffer& book, const Question& question) {
    const Item price = book.offer.price;
    if (getItemNum(price.id) < price.count) {
      const bool isGold = price.id == GOLD;
      const Runs text = runs(isGold ? "主公，您的元宝不足！\n是否前往购买" : "主公，您的蔡侯金笺不足！\n是否前往购买");
      return yesno(
          shown, {.text = text, .yes = "前往购买", .no = nullptr, .by = Asks::Wood},
          isGold ? Fn([] { openCharge(); }) : [this] { tabs.choose(BookOffer::Paper); });
    }
    const auto keep = [price](const Reply& reply) {
      if (reply.el(2).whole() == kRenewed) return;
      const Items gains = getRewardTable(reply.el(2));
      const auto isBook = [](const Item& gain) { return gain.id == BOOK; };
      reduceItems({price});
      addItems(gains, std::ranges::any_of(gains, isBook) ? Show::None : Show::Toast);
      for (const Item& gain : gains)
        if (isBook(gain)) openDialog("BookBuySucceed", gain.record);
    };
    spend(shown, {.cost = {price}, .question = question}, Request("doMilitaryBooksShopBuy", book.room, book.offer.id).tell(Tell::Toast).store(keep),
          [this](const Reply& reply) { take(reply, 3); });
  }

  void renew() {
    const auto keep = [](const Reply& reply) {             // whether other books had come anyway, and were free, only the server knows
      if (reply.el(2).whole() == kRenewed)
        refetch(session(), {InfoType::PLAYER});
      else
        Uinfo::setGold(kRenewal, Uinfo::Cost);
    };
    ask(shown, Request("refreshMilitaryBooksMainShop").tell(Tell::Toast).store(keep),
        [this](const Reply& reply) { take(reply, reply.el(2).whole() == kRenewed ? 3 : 2); });
  }

  std::vector<BookOffer> offers;
  Json terms;
  std::function<void(const Json&)> learnt;
  std::optional<Memo> unasked;                             // in this opening
  std::optional<Deadline> next;
  bool showsTroops = true;
  Choice tabs{[this](int tab, bool on) { setTabButtonFontColor(ui[tab == BookOffer::Main ? "btn_buy_book" : "btn_transform"], on); },
              [this](int) { refresh(); }};
};
const DialogEntry<BookStore> entry{"BookStore", {.layout = "BookStore", .title = "兵书商店", .help = HelpID::BOOK, .full = true}};

}  // namespace
