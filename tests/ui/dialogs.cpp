// How dialogs, pages and tips come and go.
#include "engine/ui/panel.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/net/pushes.h"
#include "game/player/lord.h"
#include "game/shell/game_ui.h"
#include "game/ui/managers.h"
#include "game/ui/question.h"
#include "game/ui/screen_fit.h"
#include "game/world/world.h"
#include "tests/stage.h"

namespace {

std::string notes;

class Probe : public Dialog {
  const char* sign;

 public:
  explicit Probe(const char* const& row) : sign(row) {
    if (ui.has("btn_close")) ui["btn_close"].onTap([this] { close(); });
    notes += "make ";
  }
  ~Probe() override { notes += "end "; }

 private:
  void open(const Args& args) override {
    notes += fmt::format("open {}{} ", sign, args.el(1).text());
    shown.every(1, [this] { notes += fmt::format("{}s ", sign); });
    args.call(2)("answer");
    if (args.el(1).text() == "never") close();
    refreshOn({EventName::RESOURCE_UPDATE});
  }
  void refresh() override { notes += "refresh "; }
  void closed() override { notes += "closed "; }
};
const char *const kMail = "mail", *const kTip = "tip";
const DialogEntry<Probe> mail{"Probe", {.layout = "Kit", .title = "邮件", .full = true}, kMail};
const DialogEntry<Probe> tip{"ProbeTip", {.layout = "item_cell", .host = Host::Tip}, kTip};

TEST_F(Stage, DialogsAreMadeOnceAndOpenedAnewEachTime) {
  notes.clear();
  Scope scope;
  scope.on(EventName::DIALOG_SHOW, [](const Json& name) { notes += fmt::format("({} ", name.text()); });
  scope.on(EventName::DIALOG_CLOSE, [](const Json& name) { notes += fmt::format("{}) ", name.text()); });
  showDialog("Probe", 1, [](const Json& answer) { notes += answer.text() + " "; });
  EXPECT_TRUE(DialogManager.hasFullScreenDialog());
  EXPECT_EQ(text("lbl_title_com"), "邮件");
  showDialog("Probe", 2);
  pass(1);
  EventCenter::dispatchEvent(EventName::RESOURCE_UPDATE), EventCenter::dispatchEvent(EventName::RESOURCE_UPDATE);
  pass(kUpdate * 2);
  tap("btn_close");
  pass(2);
  EXPECT_FALSE(isShow("Probe") || DialogManager.hasFullScreenDialog());
  showDialog("Probe", "never");
  EXPECT_FALSE(isShow("Probe"));
  DialogManager.doCleanup();
  pass(0.1);
  EXPECT_EQ(notes, "make (Probe open mail1 answer (Probe open mail2 mails refresh closed Probe) (Probe open mailnever closed Probe) end ");
  showDialog("Nowhere");
  EXPECT_EQ(takeErrors(), std::vector<std::string>{"dialogs: nothing is called Nowhere"});
}

TEST_F(Stage, ATouchOutsideClosesATipAndWorksWhatLiesBelow) {
  showDialog("Probe");
  TipManager.showDialog("ProbeTip");
  pass(0.1);
  tap("icon");
  EXPECT_TRUE(isShow("ProbeTip"));
  tap("btn_close");
  EXPECT_FALSE(isShow("ProbeTip") || isShow("Probe"));
}

TEST_F(Stage, ATipStandsWhollyOnTheScreen) {
  const Size screen = running.fit().scene;
  TipManager.showDialog("ProbeTip");
  const Widget probe = part("item_cell");
  for (const Point corner : {Point{}, Point{screen.width, 0}, Point{0, screen.height}, Point{screen.width, screen.height}}) {
    standAt(probe, corner);
    const Rect box = probe.node()->box();
    EXPECT_TRUE(box.x >= 0 && box.y >= 0 && box.x + box.width <= screen.width && box.y + box.height <= screen.height) << corner.x << " " << corner.y;
  }
}

TEST_F(Stage, WoodCoversWhatLiesBesideTheScene) {
  running.setFrame({3840, 1080});
  adaptLoginScene();
  const float beside = running.fit().offset.x, wide = running.fit().visible.width;
  const auto ground = make<Panel>();
  std::string taps;
  ground->setPosition({-beside, 0});
  ground->setSize({wide, 1334});
  ground->setTouchable(true);
  ground->onTap([&] { taps += "tap "; });
  running.scene()->add(ground);
  for (const float x : {5 - beside, -5.f, 375.f, 755.f, wide - beside - 5}) {
    running.touches.press(1, {x, 600});
    running.touches.lift(1);
    pass(kUpdate);
  }
  EXPECT_EQ(taps, "tap ");
}

TEST_F(Stage, EscapeLeavesEveryDialog) {
  constexpr std::string_view kOnTheWayIn[] = {"ChooseAccount",     "ChooseAccount2", "Loading",    "LoginView",    "NewAccount",
                                              "NewAccountCombine", "ServerNotice",   "TestInGame", "UpdateNotice", "VersionManager"};
  constexpr std::string_view kWaiting[] = {"ChangeNameFree", "NewFocusGuide", "guide_n1", "guide_n2"};        // for an answer
  constexpr int kSteps = 4;                                // a part of it may close first
  for (const char* const lord : {"rich", "beginner"}) {
    enterCity(lord);
    for (const std::string& name : DialogList::names()) {
      const DialogSpec& spec = *DialogList::spec(name);
      const bool isProbe = name.starts_with("Probe") || std::string_view(spec.layout) == "Kit";
      if (isProbe || spec.host == Host::Main || spec.host == Host::Page) continue;
      if (std::ranges::count(kOnTheWayIn, name) + std::ranges::count(kWaiting, name) > 0) continue;
      for (const Host host : {Host::Window, Host::Tip, Host::Alert, Host::Info}) hostOf(host).closeAllDialog();
      DialogList::open(name, Args(spec.sample));
      pass(0.7);
      for (int step = 0; step < kSteps && isShow(name); ++step) {
        for (const std::string_view guide : kWaiting) DialogManager.closeDialogByName(guide);
        leaveTopDialog();
        pass(0.5);
      }
      EXPECT_FALSE(isShow(name)) << name << " of the " << lord;
      takeErrors();                                        // of samples that lead nowhere
    }
  }
}

TEST_F(Stage, EscapeGoesBackStepByStep) {
  enterCity();
  for (const char* dialog : {"ModHelp", "ChatBubbleChoose", "HeroStarWatchPreview"}) showDialog(dialog);    // each calls its way out differently
  std::string answers;
  const auto say = [&answers](const char* word) { return [&answers, word] { answers += word; }; };
  yesno(session(), {.text = runs("?")}, say("yes "), say("no "), say("gone "));
  pass(0.3);
  for (const char* left : {"InfoWindow", "HeroStarWatchPreview", "ChatBubbleChoose", "ModHelp"}) {
    EXPECT_TRUE(isShow(left));
    EXPECT_TRUE(leaveTopDialog());
    pass(0.5);
    EXPECT_FALSE(isShow(left));
  }
  EXPECT_EQ(answers, "gone ");                             // it never answers for him
  for (const auto& [question, isClosed] :
       {std::pair{Question{.text = runs("?"), .no = nullptr}, false}, {Question{.no = nullptr, .by = Asks::Wood}, true}}) {
    yesno(session(), question, say("yes "));
    EXPECT_TRUE(leaveTopDialog());
    EXPECT_EQ(hostOf(Host::Info).order().empty(), isClosed);
  }
  tell(Tell::Window, runs("?"));
  yesno(session(), {.text = runs("!"), .by = Asks::Alert}, say("yes "));     // lies above it
  EXPECT_TRUE(leaveTopDialog() && isShow("InfoWindow") && !isShow("YesNoOK"));
  EXPECT_TRUE(leaveTopDialog() && !isShow("InfoWindow"));
  insist(session(), {.text = runs("?")}, say("yes "), say("no "));
  EXPECT_TRUE(leaveTopDialog() && isShow("InfoWindow"));
  tap("btn_no");
  EXPECT_EQ(answers, "gone no ");
  openDialog("TaskShow", Json::parse(R"({"step": 153, "finished": 1, "doValue": 150, "needValue": "2|150"})"));
  pass(0.3);
  EXPECT_TRUE(leaveTopDialog() && !isShow("TaskShow"));
  EXPECT_EQ(times("getTaskReward") + times("getBranchTaskReward"), 1);
  openDialog("GetNewHero", 2000304);                       // who is in the army already: he can only be welcomed
  pass(0.3);
  EXPECT_TRUE(leaveTopDialog() && !isShow("GetNewHero"));
  DialogManager.closeAllDialog();
  hostOf(Host::Info).closeAllDialog();
  openDialog("guide_n1", "?");
  pass(0.3);
  EXPECT_TRUE(leaveTopDialog() && isShow("guide_n1"));     // who speaks is not left for the login
  DialogManager.closeAllDialog();
  showDialog("ModFriend");
  tap("btn_add");
  EXPECT_TRUE(leaveTopDialog() && isShow("ModFriend") && !part("pnl_add"));    // a window within one
  DialogManager.closeAllDialog();
  const auto closes = [this](std::initializer_list<const char*> taps, const char* opened) {
    for (const char* const name : taps) tap(name), pass(1);
    EXPECT_TRUE(part(opened)) << opened;
    EXPECT_TRUE(leaveTopDialog()) << opened;
    pass(1);
    EXPECT_FALSE(part(opened)) << opened;
  };
  closes({"building_10"}, "building_menu");
  closes({"btn_more"}, "pnl_funcs");
  EXPECT_FALSE(leaveTopDialog());                          // the city: now he is asked about the login
  GameUI::switchUI("MapModNext");
  pass(1);
  closes({"btn_hero_menu"}, "btn_back");
  World::choose(Spot::of(Uinfo::getCastleId()), World::Opens::Everything);
  pass(1);
  closes({}, "btn_gocity");
  EXPECT_FALSE(leaveTopDialog());
  GameUI::switchUI("City");
  DialogList::open("BattleAfter", Args(DialogList::spec("BattleAfter")->sample));
  pass(0.3);
  EXPECT_TRUE(leaveTopDialog());                           // where he has come from
  pass(0.3);
  EXPECT_TRUE(isShow("MapPve") && !isShow("BattleAfter"));
}

}  // namespace
