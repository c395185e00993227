// A book made stronger, a level at a time. Now and then it teaches more, which flies from the ring around it into its lines.
#include <deque>

#include "game/cabinet/book_ring.h"
#include "game/city/plot_parts.h"
#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/core/flow.h"
#include "game/core/rows.h"
#include "game/items/gain.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/player/hero_operate.h"
#include "game/player/player_events.h"
#include "game/player/worn.h"
#include "game/ui/colors.h"
#include "game/ui/effects.h"
#include "game/ui/fly_in.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

constexpr int kLines = 6;

int highestOf(const Book& book) { return ConfigData::row("military_books", book.make())["upgrade_upper_bound"].as<int>(); }

bool isGone(const Book& book) {                            // read up for slips, which this screen leads to
  return !book.hero() && !std::ranges::count(looseBooks(), book.uid(), &Book::uid);
}

// The next level from which it teaches more, or 0.
int nextLesson(const Book& book) {
  for (int level = book.level() + 1; level <= highestOf(book); ++level)
    if (ConfigData::find("military_books_upgrade", level)["ability_upgrade"].flag()) return level;
  return 0;
}

// The line of what it teaches anew or better than before, of several the last; 0 where nothing has changed.
int changedLine(const Book& before, const Book& now) {
  const std::vector<Lesson> known = lessonsOf(before), all = lessonsOf(now);
  const auto last = std::find_if(all.rbegin(), all.rend(), [&](const Lesson& lesson) { return !std::ranges::count(known, lesson); });
  return static_cast<int>(all.rend() - last);
}

class BookStrength : public Dialog {
 public:
  BookStrength() {
    ui["btn_upgrade"].onTap([this] { strengthen(); });
  }

 private:
  void open(const Args& given) override {                  // its record
    book = painted = {given.el(1)};
    results.clear();
    shine(false);
    if (!book) return close();
    refreshOn({EventName::HERO_CHANGED, EventName::INFO_CHANGED});
    shown.on(EventName::INFO_CHANGED, [this](const Json& kind) {
      if (kind.text() == InfoType::HERO_BOOK.name && isGone(book)) close();
    });
    refresh();
    fanOut(shown, ui["ring"]);
  }

  void refresh() override {
    drawHead();
    drawCost();
    drawRing(ui["ring"], painted);
    drawBook(ui["ring"]["book"], book);
    drawLines();
  }

  void drawHead() const {
    ui["plate"].picture(fmt::format("look/plate-{}.png", book.quality()));
    ui["lbl_book_name"].text(book.name()).color(DarkWindowTxtColorByQua[book.quality()]);
    ui["lbl_lv"].text(tr("强化等级{1}", {book.level()}));
    const int next = nextLesson(book);
    ui["pnl_desc"].show(next);
    ui["img_extra"].show(next == book.level() + 1);
    ui["lbl_desc"].text(tr("兵书使用竹简进行强化，强化将增加基础属性。强化到{1}级可加强附属性", {next}));
  }

  int64_t price() const { return ConfigData::find("military_books_upgrade", book.level() + 1)["need"].whole(); }
  bool isFull() const { return book.level() >= highestOf(book); }
  void drawCost() const {
    const int64_t held = getItemNum(kSlips);
    ui["btn_upgrade"].grey(isFull());
    write(ui["pnl_need"],
          isFull() ? runs("兵书已经达到满级", {DarkWindowTxtColor::GOLD})
                   : Runs{RIE("ui_1334/icon/icon_90.png"), RTE(" ")} +
                         runs("消耗竹简：{1}|/{2}〔cost, held〕",
                              {DarkWindowTxtColor::CUSTOM, price() > held ? DarkWindowTxtColor::RED : DarkWindowTxtColor::GREEN}, {price(), held}),
          kCentred);
  }

  void drawLines() const {
    constexpr Color kLit{56, 223, 44};
    ui["lbl_main"].text(ConfigData::getMainPropertyString(painted.row));
    std::vector<Lesson> lessons = lessonsOf(painted);
    lessons.resize(kLines);
    int place = 0;
    for (const Lesson& lesson : lessons) {
      const Color color = works(lesson, painted.hero()) ? kLit : Colors::GRAY;
      write(line(++place).show(lesson.id), {RTE(lesson.row()["desc"].text(), 22, color)}, kCentred);
    }
  }
  Widget line(int place) const { return ui[fmt::format("pnl_extra_{}", place)]; }

  void strengthen() {
    if (isFull()) return tell(Tell::Toast, runs("强化已达上限"));
    if (getItemNum(kSlips) < price())
      return yesno(shown, {.text = runs("主公，您的竹简不足！\n是否前往获得"), .yes = "前往获得", .no = nullptr, .by = Asks::Wood},
                   [] { openDialog("BookRead"); });
    const auto keep = [](const Reply& reply) {
      const Book result{reply.el(2)};
      reduceItems({{kSlips, reply.el(3).whole()}});
      Uinfo::refreshBookInfo(result.hero(), result.row);
      if (result.hero()) HeroOperate::refreshOneHeroFromServer(result.hero());
    };
    ask(shown, Request("upgradeMilitaryBook", book.uid()).tell(Tell::Toast).store(keep), [this](const Reply& reply) {
      book = {reply.el(2)};
      results.push_back(book);
      refresh();
      if (!isShowing) showNext();
    });
  }

  // One result after the other, however fast they come.
  void showNext() {
    shine(!results.empty());
    if (!isShowing) return;
    const Book result = results.front();
    results.pop_front();
    const int changed = changedLine(painted, result);
    play(shown, {[this, result, changed](const Fn& done) {
                   if (changed)
                     fly(result, changed, done);
                   else
                     done();
                 },
                 [this, result, changed](const Fn& done) {
                   painted = result;
                   refresh();
                   if (changed) flash(line(changed), {});
                   flash(ui["lbl_main"], done);
                 },
                 [this](const Fn& done) {
                   done();
                   showNext();
                 }});
  }

  void fly(const Book& result, int changed, const Fn& then) {
    constexpr double kFlight = 1;
    const std::vector<Lesson> lore = loreOf(painted.make());
    const auto lesson = std::ranges::find(lore, lessonsOf(result)[static_cast<size_t>(changed - 1)].id, &Lesson::id);
    if (lesson == lore.end()) return then();               // it has become another kind, which teaches other things
    const Widget from = ringPlace(ui["ring"], static_cast<int>(lesson - lore.begin()) + 1);
    flash(from, [this, from, then] { flyCopy(shown, ui, from, ui["pnl_extra"], kFlight, 0.5f, then); });
  }
  void shine(bool on) {
    isShowing = on;
    keepPlaying(ui["ring"]["shine"], "Book_of_war_systems", on);
  }
  void flash(const Widget& part, Fn then) { playOnce(shown, part, "outer_glow", std::move(then)); }

  Book book, painted;                                      // as it is, and as the ring and the lines show it
  std::deque<Book> results;                                // that are still to be shown
  bool isShowing = false;
};
const DialogEntry<BookStrength> entry{"BookStrength",
                                      {.layout = "BookStrength", .title = "兵书强化", .help = HelpID::BOOK, .full = true, .sample = {sampleBook()}}};

}  // namespace
