// The tips of military books: one of the player beside the one that his hero reads, what others show him, and one among rewards; what an ability
// does.
#include "game/cabinet/book.h"
#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/config/screen.h"
#include "game/heroes/hero_values.h"
#include "game/net/ask.h"
#include "game/player/female_hero_operate.h"
#include "game/player/hero_operate.h"
#include "game/player/share.h"
#include "game/player/worn.h"
#include "game/ui/colors.h"
#include "game/ui/managers.h"
#include "game/ui/screen_fit.h"

namespace {

// Opens from a corner of the widget towards the middle of the screen, and stays on it. Without one in the middle.
void standBy(const Widget& tip, const Widget& beside) {
  const Size screen = WIN_SIZE(), own = tip.size(), size = beside.size();
  if (!beside) return;
  const Point middle = beside.node()->toWorld({size.width / 2, size.height / 2});
  const float x = middle.x + (middle.x < screen.width / 2 ? own.width : -own.width) / 2;
  const float y = middle.y + (middle.y < screen.height / 2 ? own.height + size.height : -own.height - size.height) / 2;
  standAt(tip, {x, y});
}

// What it is and what it teaches, in a book_panel.
void drawPanel(const Widget& panel, const Book& book) {
  constexpr size_t kLines = 6;
  drawBook(panel["book"], book);
  panel["book"]["lock"].hide();                            // a button tells it, where it is the player's own
  panel["lbl_name"].text(book.name()).color(DarkWindowTxtColorByQua[book.quality()]);
  panel["lbl_main"].text(ConfigData::getMainPropertyString(book.row));
  std::vector<Lesson> lessons = lessonsOf(book);
  lessons.resize(kLines);
  int place = 0;
  for (const Lesson& lesson : lessons) {
    const Widget line = panel[fmt::format("property_{}", ++place)];
    line["name"].text(lesson.title());
    line["detail"].text(lesson.detail());
    line.show(lesson.id);
  }
  panel["lbl_recast"].hide();
  panel["pnl_buttons"].hide();
}

void offerSlips(const Widget& panel, const Book& book) {
  panel["lbl_recast"].text(tr("强化兵书被解读可额外获得{1}竹简", {book.slips()})).show(book.level() > 0);
}

// The figures of a hero whose books have changed. His own screen tells them itself.
void followHero(int hero) {
  HeroOperate::refreshOneHeroFromServer(hero, [hero, before = HeroOperate::getHeroByHid(hero).row] {
    if (!DialogManager.isShow("HeroDetail")) tellChanges(changesOf(before, HeroOperate::getHeroByHid(hero).row));
  });
}

class BookTip : public Dialog {
 public:
  BookTip() {
    own["btn_put_on_normal"].onTap([this] {
      move(Request("setHeroMilitaryBook", book.uid(), hero), [book = book, hero = hero] { Uinfo::putOnBook(hero, book.row, book.slot()); });
    });
    own["btn_put_off_normal"].onTap(
        [this] { move(Request("resetHeroMilitaryBook", book.uid()), [book = book, hero = hero] { Uinfo::putOffBook(hero, book.row); }); });
    own["btn_strength_normal"].onTap([this] {
      close();
      openDialog("BookStrength", book.row);
    });
    own["btn_share_normal"].onTap([this] { shareItem(life, "shareMilitaryBookLog", book.uid()); });
    for (const char* const button : {"btn_lock_normal", "btn_unlock_normal"}) own[button].onTap([this] { turnLock(); });
  }

 private:
  // Beside a widget: {book_info} with a book, or with all that a hero reads. Then the hero who may read it, and as the sixth what says that it
  // is another player's.
  void open(const Args& given) override {
    const Json info = given.el(2)["book_info"];
    beside = given.widget(1);
    hero = given.el(3).as<int>();
    isShared = static_cast<bool>(given.el(6));
    book = {Book{info} ? info : info.el(1)};
    other = isShared ? Book{info.el(2)} : wornBook(hero, book.slot());
    isWorn = !isShared && hero && other.uid() == book.uid();
    if (isWorn) other = {};
    if (!book) return close();
    refresh();
  }

  void refresh() override {
    drawPanel(own, book);
    second.show(static_cast<bool>(other));
    if (other) drawPanel(second, other);
    second["img_equiped"].show(!isShared);
    if (!isShared) offer();
    standBy(ui, beside);
  }

  void offer() const {
    own["pnl_buttons"].show();
    own["btn_put_on_normal"].show(hero && !isWorn).text(tr(other ? "更换" : "穿戴"));
    own["btn_put_off_normal"].show(isWorn);
    own["btn_lock_normal"].show(book.locked());
    own["btn_unlock_normal"].show(!book.locked());
    offerSlips(own, book);
    offerSlips(second, other);
  }

  void move(Request request, const Fn& move) {
    const auto keep = [move, hero = hero](const Reply&) {
      move();
      followHero(hero);
    };
    ask(shown, request.tell(Tell::Toast).store(keep).ended([this](bool) { close(); }));
  }

  void turnLock() {
    Book turned = book;
    turned.row.set("lock_military", book.locked() ? 0 : 1);
    const auto keep = [turned](const Reply&) { Uinfo::refreshBookInfo(turned.hero(), turned.row); };
    ask(shown, Request("lockMilitaryBook", book.uid()).tell(Tell::Silent).store(keep), [this, turned](const Reply&) {
      book = turned;
      refresh();
    });
  }

  const Widget own = ui["pnl_normal"], second = ui["pnl_good"];
  Widget beside;
  Book book, other;                                        // that was tapped, and what stands beside it
  int hero = 0;
  bool isShared = false, isWorn = false;
};
const DialogEntry<BookTip> entry{"BookTip",
                                 {.layout = "BookTip", .host = Host::Tip, .sample = {Json(), Json::map({{"book_info", sampleBook()}}), 2000304}}};

class BookRewardTip : public Dialog {
  void open(const Args& given) override {                  // beside a widget: the record of a book
    drawPanel(ui, {given.el(2)});
    standBy(ui, given.widget(1));
  }
};
const DialogEntry<BookRewardTip> reward{"BookRewardTip", {.layout = "BookRewardTip", .host = Host::Tip, .sample = {Json(), sampleBook()}}};

class PropertyTip : public Dialog {
  // Beside a widget: an ability of books, its quality, the hero who reads such a book or 0, and whether that has it already.
  void open(const Args& given) override {
    const Lesson lesson{given.el(2).as<int>(), given.el(3).as<int>()};
    const int hero = given.el(4).as<int>();
    const Json row = lesson.row();
    if (!row) return close();
    const bool sleeps = hero && row["skilltype"].whole() == 1 &&
                        !(given.el(5).flag() && HeroOperate::getHeroByHid(hero) && wakes(lesson, hero, FemaleHeroOperate::getFemaleInfoByHid(hero)));
    ui["lbl_title"].text(sleeps ? tr("【{1}】(未激活)", {lesson.name()}) : tr("【{1}】", {lesson.name()}));
    ui["lbl_title"].color(DarkWindowTxtColorByQua[lesson.quality]);
    const Runs text{RTE(row["tips"].text(), 22, Colors::WHITE)};
    const float width = ui["pnl_desc"].size().width;
    write(ui["pnl_desc"].size({width, textSize(text, width).height}), text, {.shrink = false});
    standBy(ui, given.widget(1));
  }
};
const DialogEntry<PropertyTip> ability{"PropertyTip", {.layout = "PropertyTip", .host = Host::Tip, .sample = {Json(), 351, 5, 2000304}}};

}  // namespace
