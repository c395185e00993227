// Books are read up: up to six of them become bamboo slips, and now and then a new one. The player chooses them, or has the least worth taken.
#include "game/cabinet/book.h"
#include "game/config/abilities.h"
#include "game/config/ids.h"
#include "game/core/flow.h"
#include "game/items/gain.h"
#include "game/items/item_lock.h"
#include "game/player/player_events.h"
#include "game/player/worn.h"
#include "game/ui/colors.h"
#include "game/ui/effects.h"
#include "game/ui/fly_in.h"
#include "game/ui/help_id.h"
#include "game/ui/hold.h"
#include "game/ui/managers.h"

namespace {

// The number of places on the screen as well as the limit of a choice, so the layout needs place_1
// to place_6.
constexpr int kMost = 6;
using Books = std::vector<Book>;

// Those that are not locked, the least worth first.
Books readable() {
  Books all = looseBooks();
  std::erase_if(all, &Book::locked);
  // Compares quality first, then the number of extra abilities, then level; a book of the same
  // quality with two extras comes before one with three, even at a higher level. The uid settles
  // ties. fill() relies on this order.
  std::ranges::sort(all, {}, [](const Book& book) { return std::tuple(book.quality(), book.row["extra"].size(), book.level(), book.uid()); });
  return all;
}
// Compares uids, because the lists are built anew each time and hold other copies of the same
// book.
bool has(const Books& books, const Book& book) { return std::ranges::count(books, book.uid(), &Book::uid) > 0; }

// Gives the message itself, so callers just return. Locked books count as owned here: whoever has
// nothing else passes, and fill() then finds no book to place.
bool hasNone() {
  const bool none = looseBooks().empty();
  if (none) tell(Tell::Toast, runs("您尚未拥有任何兵书"));
  return none;
}

// Works on a copy of the choice: turn() changes it, and the button hands it back to whoever called
// choose(). Closing by the other ways leaves the caller's choice as it was.
class BookList : public Dialog {
 public:
  BookList() {
    ui["btn_ok"].onTap([this] {
      // Taken out before close(), so that the answer is given once, with the list already closed,
      // and a second tap finds nothing to call.
      const auto answer = std::exchange(take, nullptr);
      close();
      if (answer) answer(chosen);
    });
    for (const char* way : {"btn_close", "shade"}) ui[way].onTap([this] { close(); });
  }
  void choose(const Books& from, std::function<void(const Books&)> then) {
    chosen = from;
    take = std::move(then);
    refresh();
    scrollTo(ui["list"], 1, 1);
  }

 private:
  void refresh() override {
    fillList(ui["list"], "booklist_item", readable(), [this](const Widget& cell, const Book& book) {
      drawBook(cell["book"], book);
      const std::string name = book.name();
      cell["lbl_name"].text(book.level() > 0 ? tr("{1}+{2}", {name, book.level()}) : name).color(LightWindowTxtColorByQua[book.quality()]);
      cell["lbl_main"].text(ConfigData::getMainPropertyString(book.row));
      const Runs lines{RTE(textOf(lessonsOf(book)), 24, LightWindowTxtColor::CUSTOM)};
      const float width = cell["pnl_extra"].size().width;
      // The height is measured at the panel's own width first, so that long lists of abilities are
      // written without shrinking.
      write(cell["pnl_extra"].size({width, textSize(lines, width).height}), lines, {.shrink = false});
      cell["check"].tick(has(chosen, book));
      for (const Widget& part : {cell, cell["book"]}) part.onTap([this, cell, book] { turn(cell, book); });
    });
    count();
  }
  void count() const { ui["lbl_count"].text(tr("已选 {1}/{2}", {static_cast<int>(chosen.size()), kMost})); }

  void turn(const Widget& cell, const Book& book) {
    // Removing doubles as the test: if something was erased, the book had been chosen. The limit
    // below therefore stops a seventh book, while one of six can still be taken out.
    const bool isChosen = std::erase_if(chosen, [&](const Book& other) { return other.uid() == book.uid(); }) > 0;
    if (!isChosen && chosen.size() == kMost) return tell(Tell::Toast, runs("选择的兵书超过了6本"));
    if (!isChosen) chosen.push_back(book);
    // Just this tick and the count change, which spares filling the whole list again.
    cell["check"].tick(!isChosen);
    count();
  }

  Books chosen;
  std::function<void(const Books&)> take;
};
const DialogEntry<BookList> picker{"BookList", {.layout = "BookList"}};

// The choice comes from the list or from fill(), and both set it through put(). read() sends it;
// the reply first updates the player's books and items, then burn() plays the flights and empties
// the places at the end.
class BookRead : public Dialog {
 public:
  BookRead() {
    for (int number = 1; number <= kMost; ++number) place(number)["book"].onTap([this] { choose(); });
    ui["btn_auto"].onTap([this] { fill(); });
    ui["btn_read"].onTap([this] { askToRead(); });
  }

 private:
  void open(const Args&) override {
    refreshOn({EventName::INFO_CHANGED});
    put({});
  }
  void put(const Books& books) {
    chosen = books;
    // Places count from 1 and chosen from 0. With two books, places 1 and 2 are drawn and 3 to 6
    // get an empty Book, which clears what was there.
    for (int number = 1; number <= kMost; ++number)
      drawPlace(number, number <= std::ssize(chosen) ? chosen[static_cast<size_t>(number - 1)] : Book());
    refresh();
  }

  // Leaves the places alone, so that an INFO_CHANGED during the flights doesn't bring back books
  // that have already left.
  void refresh() override {
    ui["lbl_slips"].text(countText(getItemNum(kSlips)));
    ui["lbl_paper"].text(countText(getItemNum(kGoldPaper)));
    ui["btn_read"].grey(chosen.empty());
  }
  void drawPlace(int number, const Book& book) const {
    drawBook(place(number)["book"], book);
    place(number)["img_empty"].show(!book);
  }
  Widget place(int number) const { return ui[fmt::format("place_{}", number)]; }

  void choose() {
    if (hasNone()) return;
    // The list starts from the present choice, and its answer replaces that choice as a whole. If
    // it doesn't open, nothing changes.
    if (auto* const list = picker.open()) list->choose(chosen, shown.guard([this](const Books& books) { put(books); }));
  }

  // Keeps what is chosen and fills up the rest: with two books chosen, the first four of the
  // others are added.
  void fill() {
    if (hasNone()) return;
    Books others = readable(), all = chosen;
    std::erase_if(others, [this](const Book& book) { return has(chosen, book); });
    if (others.empty()) return tell(Tell::Toast, runs("没有可放置兵书"));
    for (const Book& book : others)
      if (all.size() < kMost) all.push_back(book);
    put(all);
  }

  void askToRead() {
    if (chosen.empty()) return tell(Tell::Toast, runs("未选择兵书"));
    // One precious book is enough for the question, and the answer goes on to unlocked() as true.
    if (!std::ranges::any_of(chosen, &Book::precious)) return read(false);
    yesno(shown, {.text = runs("当前解读的兵书中存在红色且至少五条属性的兵书，是否解读?")}, [this] { read(true); });
  }

  void read(bool precious) {
    std::vector<int64_t> numbers;
    for (const Book& book : chosen) numbers.push_back(book.uid());
    // Holds its own copy of the books, so that the reply removes those that were sent, whatever
    // has become of chosen by then.
    const auto keep = [books = chosen](const Reply& reply) {
      for (const Book& book : books) Uinfo::removeBook(book.row);
      // Added without a message, because burn() shows the gains after the flights.
      addItems(getRewardTable(reply.el(2)), Show::None);
    };
    // A function and not a finished request, since the password is supplied by unlocked(). The
    // uids travel as one text, such as 12,15,40.
    const auto request = [keep, ids = fmt::format("{}", fmt::join(numbers, ","))](const std::string& password) {
      return Request("recastMilitaryBooks", ids, password).tell(Tell::Toast).store(keep);
    };
    unlocked(shown, precious, request, [this](const Reply& reply) { burn(getRewardTable(reply.el(2))); });
  }

  // One after the other flies into the middle, the last one first.
  void burn(const Items& gains) {
    constexpr double kApart = 0.1, kFlight = 0.3;
    const int count = static_cast<int>(chosen.size());
    const auto flights = [this, count](const Fn& done) {
      // Each flight calls arrived once, and done follows after the last of them, so the count must
      // match the loop below.
      const Fn arrived = whenAll(count, done);
      // With three books, number 3 starts at 0, number 2 at 0.1 and number 1 at 0.2, whose flight
      // of 0.3 ends at 0.5.
      for (int number = 1; number <= count; ++number)
        shown.after(kApart * (count - number), [this, number, arrived] {
          playOnce(shown, place(number), "outer_glow");
          // Has to come before drawPlace() empties the place, or the copy would show no book.
          flyCopy(shown, ui, place(number)["book"], ui["pnl_center"], kFlight, 0.3f, arrived);
          drawPlace(number, {});
        });
    };
    const auto end = [this, gains](const Fn& done) {
      // Not earlier, since chosen.size() and the places belong to the flights until here.
      put({});
      // A book among the gains gets the reward window; slips and the like alone get the short
      // message.
      const bool hasBook = std::ranges::count(gains, static_cast<int>(BOOK), &Item::id) > 0;
      if (hasBook)
        openDialog("RewardWindow", rewardList(gains));
      else
        showAddItemsMessage(gains);
      done();
    };
    // The last function does nothing but own hold, so that touches stay held for as long as play()
    // keeps it.
    play(shown, {flights, end}, [hold = holdTouches()] {});
  }

  Books chosen;                                            // as they were, until they have burnt
};
const DialogEntry<BookRead> entry{"BookRead", {.layout = "BookRead", .title = "兵书解读", .help = HelpID::BOOK, .full = true}};

}  // namespace
