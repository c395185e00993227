// A military book on offer, with all that it may become, and one that was just won.
#include "game/cabinet/book_ring.h"
#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/ui/colors.h"
#include "game/ui/managers.h"
#include "game/ui/runs.h"

namespace {

// Shows a book that doesn't exist yet: its kind is all that is known, and name, quality, ring and
// the limits in the text are derived from that.
class BookBuyDetail : public Dialog {
 public:
  BookBuyDetail() {
    ui["btn_buy"].onTap([this] {
      close();
      // The dialog closes in either case; buying needs a function from the caller, which may be
      // missing.
      if (buy) buy({});
    });
    for (const char* way : {"btn_close", "shade"}) ui[way].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {                  // the kind of the book, and what buys it
    // A row with nothing but the kind, so level and extra abilities have no values of their own
    // here.
    const Book book{Json::map({{"mb_id", given.el(1)}})};
    buy = given.call(2);
    ui["lbl_book_name"].text(book.name()).color(DarkWindowTxtColorByQua[book.quality()]);
    drawRing(ui["ring"], book, true);
    constexpr Color kInk = DarkWindowTxtColor::CUSTOM, kGreen = DarkWindowTxtColor::GREEN;
    const Json row = ConfigData::row("military_books", book.make());
    // The six bars cut the text into seven parts, one for each colour. The green ones are the list
    // of main abilities, the range of extra ones at the start and their upper limit.
    write(
        ui["pnl_desc"],
        runs(
            "{1}的主属性会从|{2}|中随机生成。附加属性会从上面的属性中激活|{3}~{4}|项。兵书强化会激活更多附属性并提升品质。该兵书最多被激活|{5}|项附加"
            "属性",
            {kInk, kGreen, kInk, kGreen, kInk, kGreen, kInk},
            {book.name(), listText(mainLoreOf(book.make())), row["extra_original_lower_bound"], row["extra_original_upper_bound"],
             row["extra_upper_bound"]},
            24),
        kCentred);
  }

  std::function<void(const Json&)> buy;
};
const DialogEntry<BookBuyDetail> detail{"BookBuyDetail", {.layout = "BookBuyDetail", .sample = {501}}};

// Shows a finished record, unlike the dialog above, so the abilities listed are those the book
// really has. A tap on the background or on the book closes it.
class BookBuySucceed : public Dialog {
 public:
  BookBuySucceed() {
    for (const char* const anywhere : {"pnl_back", "book"}) ui[anywhere].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {                  // its record
    const Book book{given.el(1)};
    const Color color = DarkWindowTxtColorByQua[book.quality()];
    ui["Image_2"].show(!DialogManager.isShow("BattleSeasonShop"));       // there it was exchanged
    drawBook(ui["book"], book);
    ui["aura"].color(color);
    ui["qua"].picture(fmt::format("look/portrait-{}.png", book.quality()));
    ui["lbl_name"].text(book.name()).color(color);
    constexpr float kSize = 27, kSpace = 6;
    // Adds the line break only to a text that has something in it; a book without extra abilities
    // thus leaves no blank line above the closing hint.
    const auto line = [](const std::string& text) { return text.empty() ? text : text + "\n"; };
    const Runs lines{RTE(line(ConfigData::getMainPropertyString(book.row)), kSize, DarkWindowTxtColor::GOLD),
                     RTE(line(textOf(lessonsOf(book))), kSize, DarkWindowTxtColor::GREEN),
                     RTE(tr("强化可以激活更多的属性"), kSize, DarkWindowTxtColor::CUSTOM)};
    const Widget panel = ui["pnl_all_propertys"];
    const float width = panel.size().width;
    // The panel keeps its width and takes the height measured for these lines, so that they fit
    // without shrinking. Measuring and writing must use the same kSpace, or the height would be
    // wrong.
    write(panel.size({width, textSize(lines, width, kSpace).height}), lines, {.shrink = false, .lineSpace = kSpace});
  }
};
const DialogEntry<BookBuySucceed> entry{"BookBuySucceed", {.layout = "BookBuySucceed", .sample = {sampleBook()}}};

}  // namespace
