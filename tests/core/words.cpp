// Colours, marks and links in texts.
#include "engine/data/files.h"
#include "engine/ui/image.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/scroll_view.h"
#include "game/config/ids.h"
#include "game/items/items.h"
#include "game/ui/chat_text.h"
#include "tests/stage.h"

namespace {

// "text/rrggbb", a link in brackets.
std::string written(const Runs& runs) {
  std::string all;
  for (const Run& run : runs) {
    const std::string one = fmt::format("{}/{:02x}{:02x}{:02x}", run.text, run.color.red, run.color.green, run.color.blue);
    // A run is taken for a link when it has something to do on a tap, whatever its colour.
    all += (all.empty() ? "" : " ") + (run.tap ? "<" + one + ">" : one);
  }
  return all;
}

TEST(Words, ColoursHaveAnAnswerForEveryNumberAndText) {
  EXPECT_EQ(Colors::hero(7), Colors::WHITE);
  EXPECT_EQ(Colors::state(4), Colors::WHITE);
  EXPECT_EQ(Colors::paperLowColor(1), LightWindowTxtColor::CUSTOM);
  // A number with a colour of its own must not fall back to the yellow.
  EXPECT_NE(Colors::paperLowColor(4), LightWindowTxtColor::YELLOW);
  EXPECT_EQ(Colors::paperDarkColor(7), DarkWindowTxtColor::CUSTOM);
  EXPECT_EQ(DarkWindowTxtColorByQua[-1], DarkWindowTxtColor::GRAY);
  EXPECT_EQ(ACT_CLR[8], DarkWindowTxtColor::CUSTOM);
  // Cut down to 32 bits this index would be 0; it has to count as out of range instead.
  EXPECT_EQ(QUA_CLR[int64_t{1} << 40], (Color{155, 155, 155}));
  EXPECT_EQ(Colors::HexToRGB("FF8000"), (Color{255, 128, 0}));
  // A pair that is no hex number counts as 0 and the other two are still read. A text of the wrong
  // length gives white altogether.
  EXPECT_EQ(Colors::HexToRGB("GG8000"), (Color{0, 128, 0}));
  EXPECT_EQ(Colors::HexToRGB("FF80"), Colors::WHITE);
  EXPECT_EQ(Colors::HexToRGB2("#00FF00"), (Color{0, 255, 0}));
  // This variant insists on the leading "#".
  EXPECT_EQ(Colors::HexToRGB2("00FF00"), Colors::WHITE);
}

// Each language has its own blanks, its own order, and words that mean two things only to others.
TEST_F(Stage, WholeTextsReadAsTheirLanguageWritesThem) {
  // The same calls are made twice, before and after the English texts are loaded, so the two lists
  // differ only by language.
  const auto all = [] {
    const auto run = [](const char* text) { return Runs{RTE(text)}; };
    // 93784 seconds are 1 day, 2 hours, 3 minutes and 4 seconds. The part in 〔〕 tells two meanings
    // of one word apart and is not shown, but it stays in texts that are no key. The value "{1}"
    // given to placed must come out as written and not be filled again.
    return std::vector<std::string>{amountText("A", 5),
                                    amountText("A", 5, '*'),
                                    listText({"a", "b", "c"}),
                                    listText({"a", "b"}, "和"),
                                    listText({"a"}),
                                    timeText(93'784, TimeText::Words),
                                    timeText(93'784, TimeText::DayClock),
                                    timeText(7200, TimeText::Ago),
                                    tr("装备〔gear〕"),
                                    tr("装备"),
                                    tr("张三〔魏〕"),                // what others wrote stays
                                    CommonUtil::trasnlateSvcStr(R"({"langArgs":["停服〔all day〕"],"langKey":"{1}"})"),
                                    plain(costRuns(gold(5))),
                                    plain(placed("{1}的采集点{2}被[{3}]{4}{5}攻陷", {}, {run("A"), run("(1)"), run("B"), run("{1}"), run("(2)")}))};
  };
  const std::string gold = numberFormat(getItemNum(GOLD));
  EXPECT_EQ(all(), (std::vector<std::string>{"Ax5", "A*5", "a、b、c", "a和b", "a", "1天2小时3分钟4秒", " 1D:02:03:04", "2小时前", "装备", "装备",
                                             "张三〔魏〕", "停服〔all day〕", "5/" + gold, "A的采集点(1)被[B]{1}(2)攻陷"}));
  Texts::load(Json::parse(*Files::read("lang/en_us/Lang.json")));
  // English puts the stock before the price, sets blanks around the filled places, and writes "x"
  // even where "*" was asked for.
  EXPECT_EQ(all(), (std::vector<std::string>{"A x5", "A x5", "a, b and c", "a and b", "a", "1d 2h 3m 4s", "1d 02:03:04", "2h ago", "Gear", "Equip",
                                             "张三〔魏〕", "停服〔all day〕", gold + "/5", "The site of A (1) fell to [B] {1} (2)"}));
  // The texts are shared with the other tests, so the English ones must not stay loaded.
  Texts::load({});
}

TEST(Words, MarksColourRunsAndLinkPlaces) {
  // The colour of all text that no mark has coloured, and so easy to tell from the marked ones.
  constexpr Color kInk{1, 2, 3};
  // One text is read by three functions with their own palettes. Only links turns "#P[10,20]" into
  // something to tap, and only notice splits at a bar. A colour that breaks off, as in "#cff0",
  // leaves nothing, and broken UTF-8 bytes pass through unchanged.
  const struct {
    const char *text, *dark, *links, *notice;
  } cases[] = {
      {"", "", "", ""},
      {"abc#2def#xyz", "abc/010203 def/80aaff xyz/010203", "abc/010203 def/00a0ff xyz/010203", "abc/010203 def/2a4d7b xyz/010203"},
      {"a##b#", "a/010203 b/010203", "a/010203 b/010203", "a/010203 b/010203"},
      {"#P[10,20]", "[10,20]/c580ff", "<[10,20]/cc66ff>", "[10,20]/cb66ff"},
      {"#pnowhere", "nowhere/8aff44", "pnowhere/010203", "nowhere/00ff00"},
      {"#cff0000red", "red/ff0000", "red/ff0000", "red/ff0000"},
      {"#3x#czz0000red", "x/8aff44 zz0000red/8aff44", "x/00ff33 zz0000red/010203", "x/035101 zz0000red/035101"},
      {"#cff0", "", "", ""},
      {"#3one|two\\n", "one|two\\n/8aff44", "one|two\\n/00ff33", "one/035101 two\\n/035101"},
      {"<div fontSize=900><pos info=1|1>x</div", "<div fontSize=900><pos info=1|1>x</div/010203", "<div fontSize=900><pos info=1|1>x</div/010203",
       "<div fontSize=900><pos info=1/010203 1>x</div/010203"},
      {"\xe5\xbc#2\xe5", "\xe5\xbc/010203 \xe5/80aaff", "\xe5\xbc/010203 \xe5/00a0ff", "\xe5\xbc/010203 \xe5/2a4d7b"},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.text);
    EXPECT_EQ(written(delegateMsg(each.text, 22, kInk)), each.dark);
    EXPECT_EQ(written(delegateMsg2(each.text, 22, kInk)), each.links);
    EXPECT_EQ(written(delegateMsg3(each.text, 24, kInk)), each.notice);
  }
  // The bar and the written-out \n behind it come out as a single line break at the head of the
  // run.
  EXPECT_EQ(delegateMsg3("|\\nnext").front().text, "\nnext");
}

TEST(Words, PlacesAreFoundInAnyWriting) {
  // A pair may be parted by a full-width comma or by two marks in a row, but not by a blank. A
  // missing closing bracket does no harm, "1.2.3" gives its first two numbers, and a number too
  // large for an integer is no place.
  const std::pair<const char*, const char*> cases[] = {{"打[123,456]", "打#P[123,456]#"},
                                                       {"12，34 1500.。1001", "#P12，34# #P1500.。1001#"},
                                                       {"999,5", "999,5"},
                                                       {"500,501 0.1", "500,501 0.1"},
                                                       {"[[1,2", "[#P[1,2#"},
                                                       {"1.2.3", "#P1.2#.3"},
                                                       {"99999999999999999999,1", "99999999999999999999,1"},
                                                       {"3, 4", "3, 4"},
                                                       {"[", "["},
                                                       {"", ""}};
  for (const auto& [text, marked] : cases) EXPECT_EQ(delegateLocation(text), marked);
  EXPECT_EQ(getLocation("1500.1001 7,7"), (Spot{1500, 1001}));
  EXPECT_FALSE(getLocation("700,700 10,10"));              // the first one counts
  EXPECT_EQ(bareLocation("[120,340] [0,1]"), "120,340 0,1");
  EXPECT_EQ(bareLocation("[0,340] [1,1]"), "[0,340] [1,1]");
}

class WordsOnStage : public Stage {
 protected:
  Widget panel(const NodePtr& node, Size size) {
    // tap looks the panel up by this name.
    node->setName("panel");
    node->setSize(size);
    running.scene()->add(node);
    return Widget(node);
  }
};

TEST_F(WordsOnStage, ALinkTakesTouchesOnlyWhilePlacesAreOpen) {
  // The links are one shared setting. The functions put in below refer to locals of this test, so
  // the old ones have to be back before it returns.
  const PlaceLinks before = placeLinks();
  std::string log;
  // Captured by reference and asked at the time of the touch, so the same written link can change
  // its mind between the two taps.
  bool open = false;
  placeLinks() = {.visit = [&](int x, int y, bool) { log += fmt::format("{},{} ", x, y); }, .open = [&] { return open; }};
  const Widget under = panel(make<Image>(), {400, 100});
  under.onTap([&] { log += "below "; });
  write(under, delegateMsg2(delegateLocation("[123,456][7,8]")), kCentred);
  tap("panel");                                            // its middle is in the first link
  open = true;
  tap("panel");
  // While places are closed the touch falls through to the panel; once open, the link takes it and
  // the panel hears nothing.
  EXPECT_EQ(log, "below 123,456 ");
  placeLinks() = before;
}

TEST_F(WordsOnStage, TextsFitTheirPanels) {
  const Widget box = panel(make(), {200, 50});
  const std::string many(300, 'x');
  EXPECT_EQ(write(box, {RTE("少", 30)})->runs()[0].style.size, 30);
  // The long text forces the whole line-up to shrink, so the short run goes down from 20 to 16
  // along with it.
  EXPECT_EQ(write(box, {RTE(many, 30), RIE("ui/a.png", Size{9, 9}), RTE("小", 20)})->runs()[2].style.size, 16);
  // Writing a second time replaces the first text; otherwise there would be two children.
  EXPECT_EQ(box.node()->children().size(), 1);

  const Widget scroll = panel(make<ScrollView>(), {200, 50});
  const auto text = writeScrolling(scroll, {RTE(many, 30)});
  scroll.node()->layOut();
  // In a scrolling panel the text is not squeezed into the 50 of height but grows beyond it.
  EXPECT_GT(text->size().height, 100);
  EXPECT_NEAR(scroll.as<ScrollView>()->contentSize().height, text->size().height, 5);   // and the tails of the last letters
  // The place is reckoned from the height of the panel, 50 less that of the text, so a short text
  // does not simply sit at 0.
  EXPECT_EQ(writeScrolling(scroll, {RTE("短")})->position().y, 50 - textSize({RTE("短")}, 0).height);
}

}  // namespace
