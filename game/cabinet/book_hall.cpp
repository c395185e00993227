// The hall of books: what a hero reads, all books that nobody has, and the ways to better ones.
#include "game/cabinet/book.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/memo.h"
#include "game/heroes/hero_strip.h"
#include "game/player/hero_operate.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/worn.h"
#include "game/ui/colors.h"
#include "game/ui/guide_hand.h"
#include "game/ui/help_id.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/question.h"

namespace {

constexpr int kLegendsFrom = 160;                          // the player's level
bool readsLegends() { return Uinfo::getPlayerLv() >= kLegendsFrom; }

// What is shown follows from hero: choose() changes it, and refresh() draws the strip, the figure,
// both slots and the grid of loose books from it. Taps on a book, worn or loose, end in show(),
// which opens BookTip for this hero.
class BookClub : public Dialog {
 public:
  BookClub() : strip(ui["strip"], [this](int other) { choose(other); }) {
    ui["slot_1"]["title"].text(tr("兵书"));
    ui["slot_2"]["title"].text(tr("传世兵书"));
    for (const int slot : {1, 2}) place(slot)["book"].onTap([this, slot] { tapSlot(slot); });
    ui["btn_read"].onTap([] { openDialog("BookRead"); });
    // The store is told whether legends are known already, and gets a function to call back, which
    // sets the mark and takes the guide hand away.
    ui["btn_store"].onTap([this] { openDialog("BookStore", knowsLegends.flag(), std::function<void()>(shown.guard([this] { learnOfLegends(); }))); });
    ui["btn_pve"].onTap([this] {
      openDialog("MapPve");
      DialogManager.closeDialogByName("Cabinet");
      close();
    });
  }

 private:
  void open(const Args& given) override {
    refreshOn({EventName::HERO_CHANGED, EventName::INFO_CHANGED});
    // A 0 leaves the hero of the last opening in place.
    if (const int wanted = given.el(1).as<int>()) hero = wanted;
    teachLegends();
    refresh();
    // Comes after refresh(), which has given the strip its heroes and the chosen one.
    strip.scrollToChosen();
  }
  // Done at closing and not at opening, so that the marks of new books can be seen while the hall
  // is open.
  void closed() override { Uinfo::setAllBookOldStatus(); }

  void refresh() override {
    const std::vector<int> heroes = allHeroes();
    // The kept hero may no longer be among them, and at first it is 0: the first of the list then
    // takes his place. With no heroes it becomes 0, for which picture and name stay empty.
    if (!std::ranges::count(heroes, hero)) hero = heroes.empty() ? 0 : heroes.front();
    strip.show(heroes, hero);
    const int64_t quality = HeroOperate::getHeroByHid(hero).quality();
    ui["figure"].picture(hero ? getHeroHeadPath(HeroOperate::getHeroCurSkin(hero), 2) : "");
    ui["aura"].color(DarkWindowTxtColorByQua[quality]);
    ui["plate"].picture(fmt::format("look/plate-{}.png", quality));
    ui["lbl_hero_name"].text(hero ? ConfigData::getHeroName(hero) : "").color(Colors::hero(quality));
    for (const int slot : {1, 2}) drawSlot(slot);
    fillGrid(ui["list_book"], "book_item", looseBooks(), [this](const Widget& cell, const Book& book) {
      drawBook(cell, book);
      // The cell goes along because BookTip is opened beside it.
      cell.onTap([this, cell, book] { show(cell, book); });
    });
  }

  // An empty slot has two looks: at level 159 the second slot shows the lock and no name, from 160
  // on the plus and the text that no book is worn. A worn book hides both pictures.
  void drawSlot(int slot) const {
    const Book book = wornBook(hero, slot);
    const bool isOpen = slot == 1 || readsLegends();
    const Widget here = place(slot);
    drawBook(here["book"], book);
    here["aura"].color(DarkWindowTxtColorByQua[book.quality()]).show(static_cast<bool>(book));
    here["place"].picture(isOpen ? "look/plus.png" : "look/lock.png").show(!book);
    here["lbl_name"].text(book ? book.name() : isOpen ? tr("未装备兵书") : "").color(DarkWindowTxtColorByQua[book ? book.quality() : 1]);
  }

  // A worn book is shown whatever the player's level. Of the empty slots only the second, while
  // still closed, has something to say: the level that opens it.
  void tapSlot(int slot) const {
    if (const Book book = wornBook(hero, slot)) return show(place(slot)["book"], book);
    if (slot == 2 && !readsLegends()) tell(Tell::Window, runs("主公等级{1}级开启传世兵书栏", {}, {kLegendsFrom}));
  }
  void show(const Widget& beside, const Book& book) const { openDialog("BookTip", beside, Json::map({{"book_info", book.row}}), hero); }

  void choose(int other) {
    hero = other;
    refresh();
    // Needed after each choice, since refresh() alone doesn't move the strip.
    strip.scrollToChosen();
  }

  // Until the player has looked at a legendary book in the store.
  void teachLegends() {
    // An old hand goes first, so that none is left below the level or once legends are known, and
    // a later opening doesn't add a second one.
    removeGuideHand(ui["btn_store"]);
    if (!readsLegends() || knowsLegends.flag()) return;
    openDialog("guide_n2", tr("恭喜主公！传世兵书栏位已开启，此栏位只能装备传世兵书哦。淘书可以淘到传世兵书了，快去看看吧。"),
               std::function<void()>(shown.guard([this] { showGuideHand(ui["btn_store"], Hand::Down, true); })));
  }
  void learnOfLegends() {
    knowsLegends.set();
    removeGuideHand(ui["btn_store"]);
  }

  Widget place(int slot) const { return ui[fmt::format("slot_{}", slot)]; }

  HeroStrip strip;
  Memo knowsLegends{"is_first_open_good_book", Keep::Role};
  int hero = 0;                                            // until logout, so that the hall opens where it was left
};
const DialogEntry<BookClub> entry{"BookClub", {.layout = "BookClub", .title = "兵书阁", .help = HelpID::BOOK, .full = true}};

}  // namespace
