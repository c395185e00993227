/*
 * Follows text from raw bytes to the screen: breaking and measuring lines, glyph pages, labels in
 * boxes, rich text with pictures and links, and typing. The layout tests build a layout with
 * laid() and read it back as a string with lines(); they give widths as sample texts, measured by
 * widthOf(), so that no letter's width is written down. Drawing and link tests run a Director, and
 * the typing tests tap a box first, since keys and text go through hostEvents() to the box being
 * edited.
 */
#include <gtest/gtest.h>

#include "engine/director.h"
#include "engine/draw/canvas.h"
#include "engine/host/window.h"
#include "engine/log.h"
#include "engine/signs.h"
#include "engine/time.h"
#include "engine/ui/edit_box.h"
#include "engine/ui/label.h"
#include "engine/ui/rich_text.h"
#include "tests/folder.h"

namespace {

// The text's lines, joined by "/"; a width in letters of size 20, where ASCII ones are measured by themselves.
std::string lines(const TextLayout& layout) {
  std::string all;
  int line = 0;
  for (const TextLayout::Sign& sign : layout.signs()) {
    // One "/" for each line passed, so that a line without signs would show as well.
    for (; line < sign.line; ++line) all += '/';
    // A newline shows as "$", which tells breaks in the text from those the layout made.
    all += layout.runs()[sign.run].node ? "@" : layout.text(sign) == "\n" ? "$" : layout.text(sign);
  }
  return all;
}

// No size is set, so the text isn't broken. An empty text gives 0, which laid() passes on as no
// limit at all.
float widthOf(std::string_view text) { return Label(text, {.size = 20}).size().width; }

TextLayout laid(std::string_view text, float width, Align align = Align::Left) {   // "@" is a picture as wide as three Chinese letters
  std::vector<TextRun> runs;
  // Goes on up to the end itself: "ab@" becomes "ab", a picture and an empty run, and an empty
  // text still gives one run.
  for (size_t at = 0; at <= text.size();) {
    const size_t end = std::min(text.find('@', at), text.size());
    runs.push_back({.text = std::string(text.substr(at, end - at)), .style = {.size = 20}});
    if (end < text.size()) runs.push_back({.node = make<Node>(), .nodeSize = {60, 30}});
    at = end + 1;
  }
  TextLayout layout;
  layout.set(std::move(runs), {.width = width, .align = align});
  return layout;
}

}  // namespace

TEST(Text, BreaksItsLines) {
  const struct {
    // The width of "widest" is the limit for a line. Three letters to a line would split seven
    // into 3, 3 and 1, so the second line gives one up and the result is 3, 2 and 2.
    const char *text, *widest, *expected;
  } cases[] = {
      {"hello world", "hello wor", "hello /world"},
      {"hello hello", "hello", "hello /hello"},            // the space needs no room
      {"一二三四五六七", "一二三", "一二三/四五/六七"},                     // an exact fit stays, but no letter is left alone
      {"abcdefgh", "abc", "abc/def/gh"},                   // longer than a line: cut
      {"a bcdefgh", "a bcd", "a /bcde/fgh"},
      {"一二abc", "一二ab", "一二/abc"},
      {"一二三四。\n五", "一二三", "一二/三四。$/五"},                   // nor with its full stop
      {"一二三", "一", "一/二/三"},
      {"change all of it at once if so", "change all of it at once if", "change all of it at once /if so"},   // nor is a short word
      {"一(12)二", "一(12", "一/(12)/二"},                      // digits and punctuation belong to words
      {"一二三……四", "一二三", "一二/三……/四"},
      {"一二:三", "一二", "一/二:/三"},
      {"ab c\u00a0de", "ab c\u00a0d", "ab /c\u00a0de"},       // a space that ends no line
      {"一【二】三", "一【二", "一/【二】/三"},                      // brackets keep to what they hold
      {"一\n二", "", "一$/二"},
      {"一\n\n二", "", "一$/$/二"},
      {"一二三\n四", "一二三", "一二三$/四"},                         // it needs no room
      {"一二三四", "", "一二三四"},
      {"一二ab@三", "一二ab三", "一二/ab@/三"},                     // a picture belongs to the word beside it
      {"ab @一", "ab ", "ab /@/一"},                         // wider than a line: alone on its own
      {"  一二", "  一", "  一/二"},
      {"", "一", ""},
  };
  for (const auto& [text, widest, expected] : cases) EXPECT_EQ(lines(laid(text, widthOf(widest))), expected) << text;
}

TEST(Text, MeasuresLinesByTheirTallestElement) {
  const float one = laid("一", 0).size().height;
  TextLayout layout;
  const std::vector<TextRun> runs{
      {.text = "一", .style = {.size = 20}}, {.node = make<Node>(), .nodeSize = {40, 50}}, {.text = "\n二", .style = {.size = 20}}};
  layout.set(runs, {.lineSpace = 10});
  // The first line is 20 + 40 wide and as high as the picture; the newline adds no width. The
  // second line is an ordinary one, 10 below.
  EXPECT_EQ(layout.size(), (Size{60, 50 + 10 + one}));
  // Layout boxes count downwards from the top, and a lower sign stands in the middle of its line.
  EXPECT_EQ(layout.signs()[0].box, (Rect{0, (50 - one) / 2, 20, one}));
  EXPECT_EQ(layout.signAt({10, 55}), nullptr);             // between the lines
  // The newline is a sign too, so 二 comes fourth.
  EXPECT_EQ(layout.signAt({10, 65}), &layout.signs()[3]);
}

TEST(Text, TakesAnyBytes) {
  EXPECT_EQ(validText("好\xe5\xa5"), "好\ufffd");            // cut in the middle of a sign
  // The first three bytes become one replacement each, but the three bytes of a surrogate become a
  // single one. The literal is split before "a", or the compiler would take it for part of the hex
  // number.
  EXPECT_EQ(validText("\xff\xc0\xaf"
                      "a\xed\xa0\x80"),
            "\ufffd\ufffd\ufffd"
            "a\ufffd");
  const std::string all = [] {
    std::string bytes;
    // 7 and 256 share no factor, so 512 steps meet each byte value twice, zero included.
    for (int i = 0; i < 512; ++i) bytes += static_cast<char>(i * 7);
    return bytes;
  }();
  EXPECT_GT(Label(all).size().width, 0);
  // Emoji made of several signs are one, marks join their letters, and nothing gets lost between scripts.
  for (const char* one : {"👨‍👩‍👧", "👍🏽", "❤️", "1️⃣", "🇨🇳", "é"}) EXPECT_EQ(laid(one, 0).signs().size(), 1u) << one;
  const TextLayout mixed = laid("ไทย السلام 中́文", 0);
  std::string joined;
  for (int first = 0; const TextLayout::Sign& sign : mixed.signs()) joined += mixed.text(sign), first += sign.bytes;
  // Together the signs must have as many bytes as the run, or a piece was lost where the script
  // changes.
  EXPECT_EQ(joined.size(), mixed.runs()[0].text.size());
}

TEST(Text, IsLaidOutSoonWhateverSomebodyWrites) {
  const auto repeated = [](std::string_view sign, int times) {
    std::string all = "a";
    for (int i = 0; i < times; ++i) all += sign;
    return all;
  };
  // Processor time, so that a busy machine doesn't fail the test.
  const double start = Time::processor();
  // Marks join the letter before them, however many there are.
  EXPECT_EQ(laid(repeated("\u0301", 100'000), 300).signs().size(), 1);
  // A longer text is cut at 20,000 signs.
  EXPECT_EQ(laid(repeated("名", 100'000), 300).signs().size(), 20'000);
  EXPECT_LT(Time::processor() - start, 2);
}

TEST(Text, DoesWithoutABrokenFont) {
  const TestFolder folder;
  const std::string file = folder.path + "/broken.ttf";
  folder.put("broken.ttf", "no font");
  std::string log;
  Log::listen([&](std::string_view line) { log += line; });
  fonts::define("broken", file);
  // Another font steps in, with letters as wide as usual. The second label must not report the
  // file again: the log is joined, so a repeated line would show below.
  for (int i = 0; i < 2; ++i) EXPECT_EQ(Label("一", {.font = fonts::find("broken"), .size = 20}).size().width, 20);
  Log::listen({});
  EXPECT_EQ(log, fmt::format("font file {} can't be read", file));
}

TEST(Text, KeepsAPageOfGlyphs) {
  Director program;
  const auto label = make<Label>("█");
  program.run(label);
  Canvas canvas;
  program.paint(canvas);                                   // there is a first page, whatever has been drawn before
  const int before = atlas().pages();
  for (int i = 0; i < 200; ++i) {                          // 33 fill a page
    // Each quarter of a point is a size of its own, from 390 down to 340.25. That is enough for
    // six pages, so room has to be used again.
    label->setStyle({.size = 390 - static_cast<float>(i) / 4});
    program.paint(canvas);
    // One sign is one rectangle. It must still be drawn when its glyph has just taken the place of
    // another.
    EXPECT_EQ(canvas.vertices().size(), 4u);
  }
  EXPECT_LE(atlas().pages(), before + 1);
}

TEST(Text, IsPressedFlatAsAnyPicture) {                    // by a sign that turns over
  Director program;
  const auto label = make<Label>("█", TextStyle{.size = 100});
  label->setPosition({100, 100});
  program.run(label);
  const auto height = [&program] {
    Canvas canvas;
    program.paint(canvas);
    const auto [low, high] = std::ranges::minmax(canvas.vertices(), {}, &Vertex::y);
    return high.y - low.y;
  };
  const float whole = height();
  label->setScale({1, 0.25f});
  // A quarter of the height, give or take a point for rounding.
  EXPECT_NEAR(height(), whole / 4, 1);
}

TEST(Label, KeepsWithinItsBox) {
  const TextStyle style{.size = 20};
  Label label("一二三四五六七八九十", style);
  EXPECT_EQ(label.size().width, 200);
  const float line = label.size().height;

  label.setSize({100, 0});                                 // the height follows
  // Five letters of 20 fit into 100, so ten need two lines.
  EXPECT_EQ(label.size(), (Size{100, 2 * line}));
  EXPECT_EQ(label.layout().lines(), 2);

  for (const Fit fit : {Fit::Wrap, Fit::Shrink, Fit::Shorten})
    for (const Size box : {Size{150, line}, Size{60, line}, Size{10, 10}}) {
      label.setFit(fit);
      label.setSize(box);
      // The box stays as it was set; it is the text that gives way.
      EXPECT_EQ(label.size(), box);
      if (box.width < 20) continue;                        // less than a letter
      EXPECT_LE(label.textSize().width, box.width + 1);
      EXPECT_LE(label.textSize().height, box.height + 1);
    }
  label.setSize({100, line});
  // Still Fit::Shorten, left from the last round of the loop. Five letters fit, and the sign for
  // the cut takes the place of the fifth.
  EXPECT_EQ(lines(label.layout()), "一二三四…");
  EXPECT_TRUE(label.shortened());
  label.setText("一二三四五");
  // Exactly 100 wide, so nothing is cut.
  EXPECT_FALSE(label.shortened());

  Label words("Stamina Pill", style);                      // shrinks before it breaks a word, unless that doesn't help
  // One letter too narrow for "Stamina": a little smaller, the word stays whole.
  words.setSize({widthOf("Stamin"), 3 * line});
  EXPECT_EQ(lines(words.layout()), "Stamina /Pill");
  EXPECT_LT(words.share(), 1);
  words.setSize({widthOf("Sta"), 9 * line});
  // At less than half the word's width it is broken instead, and the letters keep their size.
  EXPECT_EQ(words.share(), 1);

  Label longName("Stamina Pill", style), shortName("Pill", style);   // names in a row: all as small as a long one
  for (Label* name : {&longName, &shortName}) {
    name->setFit(Fit::Shrink);
    // Each name is sized as if it were this text, so the short one shrinks too, although it would
    // fit.
    name->setLike("Stamina Pill");
    name->setSize({0.8f * widthOf("Stamina Pill"), line});
  }
  EXPECT_LT(longName.share(), 1);
  EXPECT_EQ(shortName.share(), longName.share());
}

TEST(Label, GrowsWithItsLinesInAColumn) {
  const auto column = make<Node>();
  column->setSize({100, 500});
  column->setArrangement({.flow = Flow::Column, .across = Side::Fill});
  const auto label = make<Label>("一二三四五六七", TextStyle{.size = 20});
  column->add(label);
  // The column gives the label its width of 100, five letters, so seven take two lines. The height
  // is right without an update, and shrinks again with the text.
  EXPECT_EQ(label->size(), (Size{100, 2 * lineHeight(label->style())}));
  label->setText("一");
  EXPECT_EQ(label->size(), (Size{100, lineHeight(label->style())}));
}

TEST(RichText, HoldsNodesAndCopies) {
  const auto text = make<RichText>();
  const auto icon = make<Node>();
  icon->setSize({30, 40});
  icon->setAnchor({0.5f, 0.5f});
  text->addRun({.text = "去长安,", .style = {.size = 20}, .tag = 7});
  text->addRun({.node = icon});
  text->addRun({.text = "长长长", .style = {.size = 20}});
  text->setSize({300, 100});
  // The icon is the tallest part of the single line.
  EXPECT_EQ(text->textSize().height, 40);
  text->layOut();
  // The first run has four signs, numbered 0 to 3, so the icon is sign 4.
  const float left = text->layout().signs()[4].box.x;
  // The icon is placed by its middle: half its width to the right, and half its height below the
  // box's upper edge at 100, as nodes count upwards.
  EXPECT_EQ(icon->position(), (Point{left + 15, 100 - 20}));

  EXPECT_EQ(text->partOf(7).count, 4);

  const auto twin = std::static_pointer_cast<RichText>(text->copy());
  // The copy's run must point to the copy's own child and not to the icon of the first text.
  EXPECT_EQ(twin->runs()[1].node, twin->children()[0]);
  twin->takeRun(1);
  EXPECT_TRUE(twin->children().empty());
  // Taking the run out of the copy takes away that child alone.
  EXPECT_EQ(icon->parent(), text.get());
  EXPECT_LT(twin->textSize().height, 40);
}

TEST(RichText, FindsItsSigns) {
  const auto text = make<RichText>(std::vector<TextRun>{{.text = "长长", .style = {.size = 20}}, {.text = "长安a长", .style = {.size = 20}}});
  text->setSize({60, 0});
  const auto found = [&](std::string_view words) {
    std::string all;
    // Each place is written as its first sign and its number of signs.
    for (const RichText::Part& part : text->places(words)) all += fmt::format("{}+{} ", part.first, part.count);
    return all;
  };
  // Places may overlap and may reach over the border between runs: the third 长 belongs to the
  // second run.
  EXPECT_EQ(found("长长"), "0+2 1+2 ");
  EXPECT_EQ(found("安a"), "3+2 ");
  // No words are found nowhere, and 安 and 长 have an "a" between them.
  EXPECT_EQ(found("") + found("安长"), "");
  EXPECT_EQ(lines(text->layout()), "长长长/安a长");
  EXPECT_EQ(text->line(1).first, 3);
  EXPECT_EQ(text->line(1).count, 3);
  // A line that doesn't exist has no signs, rather than being an error.
  EXPECT_EQ(text->line(2).count, 0);
}

TEST(RichText, RunsDownwardsInColumns) {
  const auto text = make<RichText>(std::vector<TextRun>{{.text = "一二三四五\n六", .style = {.size = 20}}});
  const float high = lineHeight({.size = 20});
  text->setDownwards(true);
  text->setLineSpace(10);
  // For columns the height is the limit, here three signs, and the width follows.
  text->setSize({0, 3 * high});
  EXPECT_EQ(lines(text->layout()), "一二三/四五$/六");
  // Three columns of 20 with two gaps of 10. The line space lies between columns here.
  EXPECT_EQ(text->size(), (Size{80, 3 * high}));
  const std::vector<TextLayout::Sign>& signs = text->layout().signs();
  EXPECT_EQ(signs[1].box, (Rect{60, high, 20, high}));     // the first column stands at the right
  EXPECT_EQ(signs[3].box, (Rect{30, 0, 20, high}));
  EXPECT_EQ(signs[6].box, (Rect{0, 0, 20, high}));
}

TEST(RichText, LinksActOnReleaseWhereverTheFingerIs) {
  Director program;
  const auto scene = make<Node>();
  // Letters are 20 wide from x 100 on, so the link covers 140 to 180: a press at 150 hits it, one
  // at 110 doesn't.
  const auto text = make<RichText>(std::vector<TextRun>{{.text = "一二", .style = {.size = 20}}, {.text = "三四", .style = {.size = 20}, .tag = 3}});
  text->setPosition({100, 100});
  scene->add(text);
  program.run(scene);
  int visits = 0;
  bool open = false;
  // The second function says whether the link may act at the moment; while it returns false a tap
  // does nothing.
  text->onLink(3, [&] { ++visits; }, [&] { return open; });
  const auto drag = [&](Point from, Point to) {
    program.touches.press(1, from);
    program.update();
    program.touches.move(1, to);
    program.touches.lift(1);
    program.update();
  };
  drag({150, 110}, {150, 110});                            // not now
  open = true;
  drag({110, 110}, {150, 110});                            // began beside it
  EXPECT_EQ(visits, 0);
  // What counts is where the finger went down, so a release far outside still follows the link.
  drag({150, 110}, {500, 900});
  EXPECT_EQ(visits, 1);
}

struct Typing : testing::Test {
  Director program;
  NodePtr scene = make<Node>();
  std::shared_ptr<EditBox> box = make<EditBox>();
  std::string events;
  Typing() {
    box->setSize({200, 40});
    box->setStyle({.size = 20});
    scene->add(box);
    program.run(scene);
    // One letter for each event, by its number: b when editing begins, c for a change by typing, e
    // at its end, and r for Enter, which comes after the e.
    box->onEdit([this](EditBox::Event event) { events += "bcer"[static_cast<int>(event)]; });
  }
  void tap(Point at) {
    program.touches.press(1, at);
    program.touches.lift(1);
    program.update();
  }
  // Goes past the Director straight to the box being edited. The textInput function is empty when
  // there is none, so tap a box before calling this.
  static void type(std::string_view text) { hostEvents().textInput(text); }
  static void press(std::initializer_list<Key> keys) {
    for (const Key key : keys) hostEvents().key(key);
  }
};

TEST_F(Typing, TellsWhatTheUserDoesAndNothingElse) {
  box->setText("一二");
  EXPECT_EQ(events, "");
  tap({100, 20});
  type("三");
  // A change by the program isn't told, nor is input without any text.
  box->setText("");
  type("");
  EXPECT_EQ(events, "bc");
  press({Key::Backspace});                                 // nothing there
  tap({600, 600});
  EXPECT_EQ(events, "bce");
  EXPECT_FALSE(hostEvents().textInput);
  tap({100, 20});
  press({Key::Enter});
  EXPECT_EQ(events, "bceber");
  tap({100, 20});
  box->remove();                                           // a logout, say
  EXPECT_EQ(events, "bceberbe");
}

TEST_F(Typing, GoesOnToTheNextBox) {
  const auto form = make<Node>(), row = make<Node>();
  const auto second = make<EditBox>(), third = make<EditBox>();
  // The box moves from the scene into the form. The second one lies a level deeper, the third
  // outside the form.
  scene->add(form), form->add(box), form->add(row), row->add(second), scene->add(third);
  tap({100, 20});
  press({Key::Tab});
  type("二");
  // Tab stays in the form while that holds another visible box, so it goes from the second back to
  // the first.
  press({Key::Tab});
  type("一");
  second->setVisible(false);
  // With the second hidden the first is alone in the form, so the search widens to the scene and
  // finds the third.
  press({Key::Tab});
  type("三");
  EXPECT_EQ(box->text() + second->text() + third->text(), "一二三");
}

TEST_F(Typing, KeepsToItsLengthAndKind) {
  box->setMost(4);
  tap({100, 20});
  type("一二👍三\n四五");                                        // counted in characters, and there is one line
  EXPECT_EQ(box->text(), "一二👍三");
  // The limit holds for text set by the program as well.
  box->setText("123456");
  EXPECT_EQ(box->text(), "1234");
  box->setNumeric(true);
  box->setText("");
  // The sign, the letter and the full-width digit are dropped; plain digits remain.
  type("-1a２2");
  EXPECT_EQ(box->text(), "12");
  box->setNumeric(false);
  // 0 means no limit.
  box->setMost(0);
  box->setManyLines(true);
  type("\xe5\xa5\n");
  // The newline now stays, and the sign that was cut off becomes a replacement.
  EXPECT_EQ(box->text(), "12\ufffd\n");
}

TEST_F(Typing, MovesTheCaretByWholeSigns) {
  tap({100, 20});
  type("一👍🏽二");
  // The thumb and its skin colour are two characters but one sign, so a single Backspace removes
  // both.
  press({Key::Left, Key::Backspace});
  EXPECT_EQ(box->text(), "一二");
  // Text still being composed isn't part of the box's text until it is typed.
  hostEvents().composing("pin");
  EXPECT_EQ(box->text(), "一二");
  type("拼");
  EXPECT_EQ(box->text(), "一拼二");
  press({Key::Home, Key::Delete, Key::End, Key::Backspace});
  EXPECT_EQ(box->text(), "拼");
  press({Key::MarkAll});
  // A control character is dropped, and with nothing to put in, the marked text must stay.
  type("\a");
  EXPECT_EQ(box->text(), "拼") << "nothing has come in its place";
  press({Key::MarkAll});
  type("新");
  EXPECT_EQ(box->text(), "新");

  box->setManyLines(true);
  box->setText("一二三\n四");
  // From behind 四 the caret goes up to the same distance from the left, behind 一, so Delete takes
  // 二.
  press({Key::Up, Key::Delete});
  EXPECT_EQ(box->text(), "一三\n四");
  box->setText("一二三四");
  press({Key::End});
  box->setSize({45, 90});                                  // two signs a line
  // Up works on lines the layout made too: from behind 四 to behind 二, where Delete takes 三.
  press({Key::Up, Key::Delete});
  EXPECT_EQ(box->text(), "一二四");
  box->setText("一三\n四");
  // Home goes to the start of the caret's own line. The first Left steps over the newline, the
  // second over 三.
  press({Key::Home, Key::Left, Key::Left});
  box->setMasked(true);
  // Masking must leave the caret where it was: Right passes 三 again and Backspace removes it.
  press({Key::Right, Key::Backspace});
  EXPECT_EQ(box->text(), "一\n四");
}
