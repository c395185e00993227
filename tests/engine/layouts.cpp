/*
 * Checks how layout files become trees of nodes. The fixture puts a theme and layouts into a
 * folder of its own, and the tests make nodes from them and look parts up by name. A mistake in a
 * file gives a complaint with file and line and still a node, never a failure of the caller. The
 * loaded layouts, the translation and the complaints are shared by the whole program, so they are
 * reset around the tests. The last test does the same with the client's own layouts and draws each
 * of them.
 */
#include <gtest/gtest.h>

#include "engine/director.h"
#include "engine/draw/canvas.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/loading_bar.h"
#include "tests/folder.h"

namespace {

// Layouts of their own, in place of the package's.
struct Layouts : testing::Test {
  TestFolder folder;
  Layouts() {
    // What an earlier test loaded would otherwise be used in place of the files put here.
    layouts::forget();
    folder.put("package/theme.json",
               R"({"colors": {"red": "#ff0000"}, "styles": {"big": {"font": 40}, "loud": {"style": "big", "color": "red"}, "wide": {"size": 99}}})");
  }
  ~Layouts() override {
    // The translation set by a test refers to that test's local variables, so it must not outlive
    // it.
    layouts::setTranslation(nullptr);
    layouts::forget();
  }
  void put(std::string_view name, std::string_view text) const { folder.put(fmt::format("package/layouts/some/{}.json", name), text); }
};

// The part must exist, as the result of the search is used unasked; one of another type ends the
// test with an exception.
template <class T> T& part(Node& root, std::string_view name) { return dynamic_cast<T&>(*root.find(name)); }

TEST_F(Layouts, FillsFragmentsAndRepeats) {
  // "with" names what may be filled in and its value if the user gives none: a title of "none" and
  // a width of 50.
  put("Cell", R"({"with": {"title": "none", "wide": 50},
    "panel": "cell", "size": ["$wide", 20], "parts": [{"label": "title", "text": "<$title>"}]})");
  put("Page", R"({"row": "page", "parts": [
    {"use": "Cell", "title": "first", "tag": 7},
    {"repeat": 2, "use": "Cell", "name": "cell_$n", "wide": 30, "title": "no $n"},
    {"repeat": [{"of": "x", "title": "y"}], "use": "Cell", "name": "$of", "title": "$title"},
    {"repeat": 2, "panel": "box_$n", "width": 10, "parts": [
      {"repeat": ["a", "b"], "label": "$it$n", "text": "$it", "style": "loud", "font": "serif"}]}]})");
  const NodePtr page = layouts::make("Page");
  EXPECT_EQ(layouts::complaints(), std::vector<std::string>{});
  // The widths stand in the order of the parts: the first cell with the default 50, two cells of
  // 30, one more of 50 and two boxes of 10, together 180.
  EXPECT_EQ(page->size(), (Size{50 + 30 + 30 + 50 + 10 + 10, 20}));
  EXPECT_EQ(page->find("cell")->tag(), 7);
  for (const auto& [cell, text] : {std::pair{"cell", "<first>"}, {"cell_1", "<no 1>"}, {"cell_2", "<no 2>"}, {"x", "<y>"}})
    EXPECT_EQ(part<Label>(*page->find(cell), "title").text(), text);

  // The style has a size of 99, but the size given by the layout wins.
  layouts::setStyle(*page->find("cell"), "wide");
  EXPECT_EQ(page->find("cell")->size(), (Size{50, 20}));

  const auto& loud = part<Label>(*page->find("box_2"), "b2");   // the inner number goes before the outer one
  EXPECT_EQ(loud.text(), "b");
  // Three sources meet here: 40 comes from "big", on which "loud" is built, red from "loud" itself
  // and the font from the label.
  EXPECT_EQ(loud.style(), (TextStyle{.font = fonts::find("serif"), .size = 40, .color = {255, 0, 0}}));
}

TEST_F(Layouts, TranslatesRootFirstAndOnce) {
  std::string seen;
  // The function notes each text it is asked for, which shows both the order and any repeated
  // question.
  layouts::setTranslation([&](std::string_view text) { return seen += fmt::format("{} ", text), fmt::format("[{}]", text); });
  put("Page", R"({"button": "root", "text": "a", "parts": [
    {"panel": "p", "parts": [{"text": "b"}, {"label": "empty", "text": ""}]},
    {"label": "last", "text": "c"}]})");
  // The second round must give the same texts without asking again, so the notes hold a, b and c
  // once. The empty text is never asked for.
  for (int i = 0; i < 2; ++i) {
    const NodePtr page = layouts::make("Page");
    EXPECT_EQ(part<Button>(*page, "root").title(), "[a]");
    EXPECT_EQ(part<Label>(*page, "last").text(), "[c]");
    EXPECT_EQ(part<Label>(*page, "empty").text(), "");
  }
  EXPECT_EQ(seen, "a b c ");
}

TEST_F(Layouts, TellsWhatIsWrongAndWhere) {
  put("Other", R"({"with": {"must": null}, "panel": "p"})");
  // The number before the colon is the line within the file, so some texts have line breaks in
  // them.
  const std::pair<const char*, const char*> cases[] = {
      {"{\"panel\": \"p\",\n \"parts\": [\n {\"label\": \"l\", \"colr\": \"red\"}]}", "3: a label has no \"colr\""},
      {"{\"panel\": \"p\",\n \"parts\": [{\"label\": \"l\" \"text\": 1}]}", "2: Missing a comma or '}' after an object member."},
      {R"({"label": "l", "color": "rde"})", "1: no colour is called \"rde\""},
      {R"({"label": "l", "style": "lout"})", "1: no style is called \"lout\""},
      {R"({"label": "l", "font": "sams 20"})", "1: no font is called \"sams\""},
      {R"({"image": "i", "tag": "x"})", "1: a number is wanted here"},
      {R"({"image": "i", "nine": [1, 2]})", "1: 4 numbers are wanted here"},
      {R"({"row": "i", "spread": "wide"})", "1: \"wide\" is none of: start, middle, end, between"},
      {R"({"text": "$who"})", "1: nothing here is called $who"},
      {R"({"size": [1, 2]})", "1: no kind of widget is named here"},
      {R"({"use": "Lost"})", "1: no layout is called \"Lost\""},
      {R"({"use": "Other"})", "1: Other.json needs \"must\""},
      {R"({"panel": "p", "parts": [{"use": "Page"}]})", "1: \"Page\" uses itself"},
      {"", "1: The document is empty."},
      {"\xef\xbb\xbf[]", "1: a map is wanted here"},
  };
  for (const auto& [text, complaint] : cases) {
    SCOPED_TRACE(text);
    put("Page", text);
    // Each case writes the same file anew. Without this the layout of the case before would be
    // used and its complaint would still be in the list.
    layouts::forget();
    // Even a layout that can't be read gives a node.
    EXPECT_TRUE(layouts::make("Page"));
    EXPECT_EQ(layouts::complaints(), std::vector{fmt::format("Page.json:{}", complaint)});
  }
  std::string deep;
  // The parts are never closed, yet the complaint is about the depth, which is reached long before
  // the missing end.
  for (int i = 0; i < 10000; ++i) deep += R"({"panel": "p", "parts": [)";
  put("Page", deep);
  layouts::forget();
  layouts::make("Page");
  EXPECT_EQ(layouts::complaints().back(), "Page.json:1: nested too deep");
  layouts::make("Nowhere");
  EXPECT_EQ(layouts::complaints().back(), "Nowhere.json:0: there is no such layout");
}

// Every layout of the client is without mistakes, has its pictures, and comes to rest: what always changes a little is drawn for ever.
TEST(AllLayouts, LoadAndRest) {
  layouts::forget(), pictures::forget();
  pictures::onMissing([](std::string_view name) { ADD_FAILURE() << "there is no picture " << name; });
  const std::vector<std::string> names = layouts::names();
  EXPECT_FALSE(names.empty());
  Director program;
  Canvas canvas;
  for (const std::string& name : names) {
    // A layout has one update before it is painted and one after. If it still needs drawing then,
    // something in it keeps changing.
    program.run(layouts::make(name));
    program.update();
    program.paint(canvas);
    program.update();
    EXPECT_FALSE(program.needsDrawing()) << name;
  }
  // Otherwise a missing picture in a later test would be reported through this function.
  pictures::onMissing(nullptr);
  for (const std::string& complaint : layouts::complaints()) ADD_FAILURE() << complaint;
}

}  // namespace
