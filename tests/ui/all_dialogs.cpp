// Every dialog with its sample: nothing is reported, no part is missing, no text is cut, a finger can hit every button.
#include "engine/draw/canvas.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "game/config/config_data.h"
#include "game/core/texts.h"
#include "game/platform/lang_manager.h"
#include "game/shell/game_ui.h"
#include "game/ui/lists.h"
#include "server/web/back_end.h"
#include "tests/stage.h"

namespace {

void findCutTexts(const Node& root, std::string& cut) {
  if (!root.visible()) return;
  const auto* button = dynamic_cast<const Button*>(&root);
  if (const auto* label = button ? &button->caption() : dynamic_cast<const Label*>(&root); label && label->shortened())
    cut += fmt::format("{} \"{}\" ", root.name(), label->text());
  for (const NodePtr& child : root.children()) findCutTexts(*child, cut);
}

std::string lettersOf(const TextNode& text) {
  std::string all;
  for (const TextRun& run : text.layout().runs()) all += run.text;
  return all;
}

// The letters of each text, where they show: inside of all that clips them. And the pictures that may hide some.
struct Letters {
  Rect box;
  std::string text;
  bool isGround = false;                                   // a button without a title: other texts may lie on it, not below
  const Image *picture = nullptr, *button = nullptr;       // what it is, where it has no letters
};
Rect overlap(const Rect& a, const Rect& b) {
  const float left = std::max(a.x, b.x), low = std::max(a.y, b.y);
  return {left, low, std::min(a.x + a.width, b.x + b.width) - left, std::min(a.y + a.height, b.y + b.height) - low};
}
Rect onScreen(const Node& node, Rect here) {
  const Point a = node.toWorld({here.x, here.y}), b = node.toWorld({here.x + here.width, here.y + here.height});
  return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
}
void findOwnLetters(const Node& root, const Rect& seen, std::vector<Letters>& all) {
  const bool isInText = dynamic_cast<const TextNode*>(root.parent()) && root.order() == 0;     // as a sign of it
  if (const auto* image = dynamic_cast<const Image*>(&root); image && image->picture() && root.opacity() == 255 && !isInText)
    all.push_back({overlap(seen, onScreen(root, {0, 0, image->size().width, image->size().height})), image->picture()->name(), true, image});
  const auto* button = dynamic_cast<const Button*>(&root);
  const TextNode* const text = button ? &button->caption() : dynamic_cast<const TextNode*>(&root);
  if (text && text->layout().signs().size() > 0) {
    const Size size = text->textSize();
    const float air = size.height / static_cast<float>(text->layout().lines()) / 5;      // above and below the letters
    const Point corner = text->corner();
    const float left = corner.x + (button ? button->size().width * 0.1f : 0);
    const Rect shown = overlap(seen, onScreen(root, {left, corner.y - size.height + air, size.width, size.height - 2 * air}));
    if (shown.width > 0 && shown.height > 0) all.push_back({shown, lettersOf(*text)});
  } else if (button && button->picture()) {                // many are round, so their corners are free
    constexpr float kCorner = 12;
    const Size size = button->size();
    const Rect box = onScreen(root, {kCorner, 0, size.width - 2 * kCorner, size.height});
    all.push_back({overlap(seen, box), button->name(), button->name() != "btn_close", nullptr, button});
  }
}
void findLetters(const Node& root, Rect seen, std::vector<Letters>& all) {   // in the order in which they are drawn
  if (!root.visible() || root.opacity() == 0) return;
  const auto* control = dynamic_cast<const Control*>(&root);
  if (control && (control->clips() || dynamic_cast<const ScrollView*>(control)))
    seen = overlap(seen, onScreen(root, {0, 0, control->size().width, control->size().height}));
  const auto above = std::ranges::find_if(root.children(), [](const NodePtr& child) { return child->order() >= 0; });
  for (auto child = root.children().begin(); child != above; ++child) findLetters(**child, seen, all);
  findOwnLetters(root, seen, all);
  for (auto child = above; child != root.children().end(); ++child) findLetters(**child, seen, all);
}

Rect solidOf(const Image& image) {                         // where nothing below it shines through
  constexpr float kSharp = 8;                              // pixels of a point: smaller pictures have soft edges
  const Picture& picture = *image.picture();
  const Rect box{0, 0, image.size().width, image.size().height};
  Canvas canvas;
  canvas.clear(kSharp);
  canvas.at = image.world();
  if (picture.centre().width > 0)
    canvas.ninePatch(picture, box, picture.centre());
  else
    canvas.picture(picture, box);
  return canvas.pieces().back().solid;
}
// Some of a text, or much of a button: its own signs belong to it, and others may have a corner.
bool hides(const Letters& above, const Letters& below) {
  constexpr float kTouch = 3, kCorner = 0.25f;
  for (const Node* node = above.picture; below.button && node; node = node->parent())
    if (node == below.button) return false;
  const Rect both = overlap(below.box, overlap(above.box, solidOf(*above.picture)));
  if (both.width <= kTouch || both.height <= kTouch) return false;
  return !below.button || both.width * both.height > kCorner * below.box.width * below.box.height;
}

// Texts that nobody likes to read: smaller than four fifths of their size, or with another one in them.
void findCrampedTexts(const Node& root, std::string& cramped) {
  if (!root.visible()) return;
  constexpr float kLeast = 0.79f;
  const auto* button = dynamic_cast<const Button*>(&root);
  const TextNode* const text = button ? &button->caption() : dynamic_cast<const TextNode*>(&root);
  if (text && !lettersOf(*text).empty() && text->share() < kLeast)
    cramped += fmt::format("{} \"{}\" at {:.0f}%\n", root.name(), lettersOf(*text), text->share() * 100);
  for (const NodePtr& child : root.children()) findCrampedTexts(*child, cramped);
}
std::string crampedTexts(const Node& root, bool stacked) {
  constexpr float kTouch = 3;
  std::string all;
  findCrampedTexts(root, all);
  if (stacked) return all;
  for (const NodePtr& layer : root.children()) {           // one may well cover another: messages, a guide
    std::vector<Letters> letters;
    findLetters(*layer, {-1e4f, -1e4f, 2e4f, 2e4f}, letters);
    for (const Letters& one : letters)
      if (!one.picture && (one.box.x < -kTouch || one.box.x + one.box.width > root.size().width + kTouch))
        all += fmt::format("\"{}\" leaves the screen\n", one.text);
    for (auto one = letters.begin(); one != letters.end(); ++one)
      for (auto other = one + 1; !one->picture && other != letters.end(); ++other) {
        const Rect both = overlap(one->box, other->box);
        if (both.width <= kTouch || both.height <= kTouch) continue;
        if (other->picture && hides(*other, *one)) all += fmt::format("\"{}\" lies under {}\n", one->text, other->text);
        if (!other->picture && !one->isGround) all += fmt::format("\"{}\" and \"{}\" meet\n", one->text, other->text);
      }
  }
  return all;
}

// Pictures that are drawn so much larger than they were painted that their lines look soft. Light has none, and grounds have few.
void findSoftPictures(const Node& root, std::string& soft) {
  constexpr float kMost = 1.5f, kGround = 500;
  constexpr std::string_view kSmooth[] = {"fx/", "look/glow", "look/rays", "festival/ground-"};
  if (!root.visible() || root.opacity() == 0) return;
  const auto* image = dynamic_cast<const Image*>(&root);
  if (const PicturePtr picture = image ? image->picture() : nullptr; picture && picture->centre().width == 0) {
    const Point corner = root.toWorld({0, 0}), right = root.toWorld({image->size().width, 0}), top = root.toWorld({0, image->size().height});
    const float width = std::hypot(right.x - corner.x, right.y - corner.y), height = std::hypot(top.x - corner.x, top.y - corner.y);
    const float scale = std::max(width / picture->size().width, height / picture->size().height);
    const bool hasLines = std::ranges::none_of(kSmooth, [&](std::string_view start) { return picture->name().starts_with(start); });
    if (scale > kMost && width < kGround && hasLines) soft += fmt::format("{} {} at {:.2f}\n", root.name(), picture->name(), scale);
  }
  for (const NodePtr& child : root.children()) findSoftPictures(*child, soft);
}

// Pictures behind a whole screen that end where a tall frame still shows something. Wood goes on there by itself.
void findShortGrounds(const Node& root, const ScreenFit& fit, std::string& ends) {
  if (!root.visible() || fit.offset.y <= 0) return;
  const auto* image = dynamic_cast<const Image*>(&root);
  if (const Rect box = image && image->picture() ? onScreen(root, {0, 0, image->size().width, image->size().height}) : Rect{};
      box.width >= fit.scene.width && box.height >= fit.scene.height && !image->picture()->name().starts_with("look/wood"))
    if (box.y > -fit.offset.y || box.y + box.height < fit.scene.height + fit.offset.y) ends += image->picture()->name() + " ";
  if (const auto* control = dynamic_cast<const Control*>(&root); control && control->clips()) return;
  for (const NodePtr& child : root.children()) findShortGrounds(*child, fit, ends);
}

void findPictures(const Node& root, std::string_view name, std::vector<NodePtr>& all) {
  for (const NodePtr& child : root.children()) {
    if (!child->visible() || child->opacity() < 255) continue;
    const auto* image = dynamic_cast<const Image*>(child.get());
    if (image && image->picture() && image->picture()->name() == name) all.push_back(child);
    findPictures(*child, name, all);
  }
}

// What takes a finger, and is smaller than one.
void findSmallButtons(const Node& root, std::string& small) {
  constexpr float kFinger = 60;
  if (!root.visible()) return;
  const auto* view = dynamic_cast<const ScrollView*>(&root);
  const bool isWhole = view && view->size().height < view->most();   // as low as the little that is in it: there is nothing to scroll
  if (const auto* control = dynamic_cast<const Control*>(&root); control && control->touchable() && !isWhole)
    if (const Size size = control->size(); std::min(size.width, size.height) < kFinger)
      small += fmt::format("{} {}x{} ", control->name(), size.width, size.height);
  for (const NodePtr& child : root.children()) findSmallButtons(*child, small);
}

// As when its rows come into sight later: they must not hold what has gone since.
void drawListsAgain(const Node& root) {
  for (const NodePtr& child : std::vector(root.children())) {
    drawAgain(Widget(child));
    drawListsAgain(*child);
  }
}

void open(const std::string& name) { DialogList::open(name, Args(DialogList::spec(name)->sample)); }
void close(const std::string& name) {
  if (DialogList::shown(name)) hostOf(DialogList::spec(name)->host).closeDialogByName(name);
}

class AllDialogs : public Stage, public testing::WithParamInterface<Size> {
 protected:
  AllDialogs() {                                           // without the web back-end a question about it would lie over half of them
    setenv("no_proxy", "127.0.0.1", 1);
    machine().operations["getMainServer"] = [address = web.address()](const Json&) { return Json(address); };
  }
  // What no finger gets to. Other things than buttons often lie below some: a dark ground, a wheel. What is clipped may come into sight.
  void findLostButtons(const Node& root, std::string& lost) const {
    if (!root.visible()) return;
    const auto* control = dynamic_cast<const Control*>(&root);
    if (control && control->touchable())
      if (const std::string why = dynamic_cast<const Button*>(control) ? outOfReach(root) : outOfSight(root); !why.empty())
        lost += fmt::format("{}: {} ", root.name(), why);
    if (control && (control->clips() || dynamic_cast<const ScrollView*>(control))) return;
    for (const NodePtr& child : root.children()) findLostButtons(*child, lost);
  }
  std::vector<NodePtr> pictures(std::string_view name) const {
    std::vector<NodePtr> all;
    findPictures(*running.scene(), name, all);
    return all;
  }
  // Of several tabs one is lit, and then the one that he taps. Those that aren't open yet are pale.
  void turnTabs(const std::function<void()>& look) {
    const auto isLit = [this](Point at) {
      const std::vector<NodePtr> lit = pictures("look/tab-chosen.png");
      EXPECT_EQ(lit.size(), 1U);
      return lit.size() == 1 && lit[0]->covers(at);
    };
    for (const NodePtr& tab : pictures("look/tab.png")) {
      const Point middle = tab->toWorld({tab->size().width / 2, tab->size().height / 2});
      if (isLit(middle) || !tab->shownInScene()) continue;
      SCOPED_TRACE(tab->name());
      tap(Widget(tab));
      pass(0.2);
      EXPECT_TRUE(isLit(middle));
      look();
    }
  }
  void setFrame() {
    running.setFrame(GetParam());
    running.scene()->setSize(running.fit().scene);
  }
  void openEach(const std::function<void(const std::string& name)>& look) {
    setFrame();
    for (const std::string& name : DialogList::names()) {
      SCOPED_TRACE(name);
      open(name);
      pass(0.2);
      look(name);
      if (std::string_view(DialogList::spec(name)->layout) != "Kit") turnTabs([&] { look(name); });    // there nothing is behind them
      for (const Host host : {Host::Window, Host::Page, Host::Tip, Host::Alert, Host::Info, Host::Main}) hostOf(host).closeAllDialog();
    }
  }

 private:
  server::WebBackEnd web{{.mainServer = server.address()}};
};

TEST_P(AllDialogs, OpenWithTheirSample) {
  openEach([this](const std::string& name) {
    for (const std::string& error : takeErrors()) ADD_FAILURE() << error;
    std::string cut, small, lost, soft, ends;
    findCutTexts(*running.scene(), cut);
    EXPECT_EQ(cut, "");
    findSmallButtons(*running.scene(), small);
    EXPECT_EQ(small, "");
    if (name != "LoginView" && name != "WorkShop") findLostButtons(*running.scene(), lost);   // a notice and a guide come first there
    EXPECT_EQ(lost, "");
    findSoftPictures(*running.scene(), soft);
    EXPECT_EQ(soft, "");
    if (name != "Battle" && name != "MapPve") findShortGrounds(*running.scene(), running.fit(), ends);   // a frame and a sky lie there
    EXPECT_EQ(ends, "");
    drawListsAgain(*running.scene());
  });
}

// Words are longer in English.
class DialogsInEnglish : public AllDialogs {
 protected:
  DialogsInEnglish() {
    speak("en_us");
    logIn("rich");                                         // the server speaks it, too
  }
  ~DialogsInEnglish() override { speak("zh_cn"); }

 private:
  static void speak(const char* language) { LangManager::setLang(language), LangManager::install(), ConfigData::init(); }
};

TEST_P(DialogsInEnglish, HaveRoomForTheirTexts) {
  openEach([this](const std::string& name) {
    const bool isStack = name == "Activity112" || name == "Counsellor" || name == "MapModNext";   // cards cover each other, a land goes on
    std::string cramped = crampedTexts(*running.scene(), isStack);
    findCutTexts(*running.scene(), cramped);
    EXPECT_EQ(cramped, "");
  });
}

TEST_P(DialogsInEnglish, CityAndMapHaveRoomForTheirTexts) {
  setFrame();
  for (const char* const lord : {"rich", "season", "war"}) {
    logIn(lord);
    enterCity();
    for (const char* const screen : {"City", "MapModNext"}) {
      GameUI::switchUI(screen);
      pass(3);
      DialogManager.closeAllDialog();
      std::string cramped = crampedTexts(*running.scene(), true);
      findCutTexts(*running.scene(), cramped);
      EXPECT_EQ(cramped, "") << screen << " of " << lord;
    }
  }
}

// Most of these have no other way out.
TEST_F(Stage, SomeDialogsCloseAtATouchBesideThem) {
  for (const char* name :
       {"cst_nw_info", "GetSoldierFromCpt", "new_capital_mng_ui", "NewFeatureGuideOnDialog", "ShopCount", "StateGuideManager", "cpt_goto_city_ui"}) {
    open(name);
    pass(0.3);
    running.touches.press(1, {10, 10});
    running.touches.lift(1);
    pass(0.3);
    EXPECT_FALSE(isShow(name)) << name;
  }
}

// As before an answer has come. What they would show is missing then, and no more than that.
TEST_F(Stage, DialogsOpenWithNothing) {
  for (const std::string& name : DialogList::names()) {
    SCOPED_TRACE(name);
    DialogList::open(name, {});
    pass(0.2);
    close(name);
    for (const std::string& error : takeErrors()) EXPECT_TRUE(error.starts_with("the configuration has no row")) << error;
  }
}

TEST_F(Stage, EachDialogOpensOverOthers) {                 // over every other would take minutes by now
  const std::vector<std::string> names = DialogList::names();
  for (const size_t further : {1, 7, 23, 61, 97})
    for (size_t i = 0; i < names.size(); ++i) {
      const std::string &below = names[i], &above = names[(i + further) % names.size()];
      SCOPED_TRACE(fmt::format("{} over {}", above, below));
      open(below);
      open(above);
      pass(kUpdate);
      close(above);
      close(below);
      for (const std::string& error : takeErrors()) ADD_FAILURE() << error;
    }
}

// One player, who opens each dialog. On a slow line he closes it before the first answer, and opens it again.
class Visit : public Stage {
 public:
  std::map<std::string, std::string> openEach(double late) {                 // what each one says
    std::map<std::string, std::string> said;
    enterCity("season");
    server.answerLate(late);
    for (const std::string& name : DialogList::names()) {
      if (DialogList::spec(name)->host == Host::Main) continue;
      open(name);
      pass(0.1);
      if (late > 0) close(name);
      open(name);
      passLong(6);
      std::vector<Letters> letters;
      if (const Dialog* const dialog = DialogList::shown(name)) findLetters(*dialog->root().node(), {-1e4f, -1e4f, 2e4f, 2e4f}, letters);
      for (const Letters& each : letters)
        if (!each.picture) said[name] += each.text + '\n';
      for (const Host host : {Host::Window, Host::Page, Host::Tip, Host::Alert, Host::Info}) hostOf(host).closeAllDialog();
      passLong(1);
    }
    return said;
  }

 private:
  void TestBody() override {}
};

TEST(ImpatientPlayer, SeesAsMuchAsAPatientOne) {
  auto patient = Visit().openEach(0), impatient = Visit().openEach(1);
  patient.erase("ChatUI");                                 // people talk there meanwhile, build a little, and logs grow by a line
  for (const auto& [name, said] : patient)
    EXPECT_GE(std::ranges::count(impatient[name], '\n') * 10 + 10, std::ranges::count(said, '\n') * 9) << name << " says only\n" << impatient[name];
}

INSTANTIATE_TEST_SUITE_P(Frames, DialogsInEnglish, testing::Values(Size{750, 1334}, Size{640, 960}));
INSTANTIATE_TEST_SUITE_P(Frames, AllDialogs, testing::Values(Size{750, 1334}, Size{750, 1700}, Size{640, 960}),
                         [](const auto& frame) { return fmt::format("{}x{}", frame.param.width, frame.param.height); });

}  // namespace
