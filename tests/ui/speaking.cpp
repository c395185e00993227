// What the player is told and asked: windows, toasts, waiting, and what is remembered of his answers.
#include "game/core/session.h"
#include "game/ui/guide_hand.h"
#include "game/ui/hold.h"
#include "game/ui/message_manager.h"
#include "game/ui/passing_window.h"
#include "game/ui/question.h"
#include "tests/stage.h"

namespace {

std::string notes;
Fn note(std::string_view what) {
  return [what = std::string(what)] { notes += what + " "; };
}
void asking(Scope& scope, std::string_view name, Question question = {}) {
  question.text = runs(name);
  yesno(scope, question, note(fmt::format("{}-yes", name)), note(fmt::format("{}-no", name)), note(fmt::format("{}-gone", name)));
}

TEST_F(Stage, AQuestionHasExactlyOneAnswer) {
  notes.clear();
  Scope scope;
  asking(scope, "a");
  pass(0.3);
  tap("btn_yes");
  EXPECT_FALSE(isShow("InfoWindow"));
  asking(scope, "b");
  asking(scope, "c");                                      // the same window anew
  asking(scope, "d", {.by = Asks::Wood});                  // another in its place
  pass(0.3);
  tap("btn_no");
  asking(scope, "e", {.by = Asks::Alert});
  scope.end();                                             // who asked has gone, and the question with him
  EXPECT_FALSE(isShow("YesNoOK"));
  yesno(scope, {.text = runs("f"), .no = nullptr}, [&] { tell(Tell::Window, runs("what f led to")); });
  pass(0.3);
  tap("btn1");
  EXPECT_TRUE(says("what f led to"));
  EXPECT_EQ(notes, "a-yes b-gone c-gone d-no ");
}

TEST_F(Stage, AQuestionMayHaveThreeAnswers) {
  notes.clear();
  const auto ask = [this](const char* button, const Fn& third) {
    yesnook(session(), {.text = runs("a"), .yes = "攻", .no = "退", .ok = "守"}, note("attack"), note("retreat"), third);
    pass(0.3);
    EXPECT_TRUE(says("攻") && says("退") && says("守"));
    tap(button);
    EXPECT_FALSE(isShow("InfoWindow"));
  };
  for (const char* const button : {"btn_yes", "btn_no", "btn1"}) ask(button, note("defend"));
  ask("btn1", {});
  EXPECT_EQ(notes, "attack retreat defend attack ");
  asking(session(), "b");
  EXPECT_FALSE(part("btn1"));
  EXPECT_EQ(part("btn_yes").size().width, 178);
}

TEST_F(Stage, WordsAboveAllWindowsHaveNoButton) {
  Scope scope;
  inform(scope, runs("a"), true);
  pass(0.3);
  EXPECT_FALSE(part("btn_yes") || part("btn1") || part("btn_no"));
  tap("Panel_36");
  EXPECT_TRUE(says("a"));
  inform(scope, runs("b"));                              // in the same box
  pass(0.3);
  tap("Panel_36");
  EXPECT_FALSE(isShow("Message"));
  inform(scope, runs("c"), true);
  scope.end();
  EXPECT_FALSE(isShow("Message"));
}

TEST_F(Stage, APassingWindowClosesByItself) {
  notes.clear();
  const auto show = [] { mention(session(), runs("a"), note("read"), note("closed")); };
  show();
  pass(4.9);
  EXPECT_TRUE(says("a"));
  pass(0.2);
  EXPECT_FALSE(isShow("InfoWindow"));
  show();
  pass(0.3);
  tap("btn1");
  pass(5);
  EXPECT_EQ(notes, "closed read closed ");
}

TEST_F(Stage, AWindowHoldsTheLongestReport) {
  std::string report;
  for (int i = 0; i < 1000; ++i) report += "错";
  tell(Tell::Window, runs(report));
  pass(0.3);
  const Widget window = part("Panel_36"), text = part("written");
  EXPECT_LT(window.size().height, running.fit().scene.height);
  EXPECT_LE(text.size().height, part("pnl_info").size().height);
}

TEST_F(Stage, ATickedQuestionIsNotAskedAgain) {
  notes.clear();
  Scope opening;
  Memo skip{opening}, swap{"swap", Keep::Session};
  const auto ask = [&](const char* name, const char* answer) {
    asking(opening, name, {.skip = &skip});
    pass(0.3);
    tap("CheckBox_close");
    tap(answer);
  };
  ask("a", "btn_no");                                      // a "no" is not remembered
  ask("b", "btn_yes");
  asking(opening, "c", {.skip = &skip});
  EXPECT_FALSE(isShow("YesNo_use_gold"));
  opening.end();
  asking(opening, "d", {.skip = &skip});
  EXPECT_TRUE(isShow("YesNo_use_gold"));
  asking(opening, "e", {.choice = &swap, .box = "互换装备"});
  pass(0.3);
  tap("CheckBox_close");
  tap("btn_no");
  EXPECT_TRUE(swap.flag());
  EXPECT_EQ(notes, "a-no b-yes c-yes d-gone e-no ");
}

TEST_F(Stage, AQuestionOpenedByNameAnswersToItsCaller) {
  notes.clear();
  const auto ask = [&](bool ticks, const char* answer) {
    openDialog("YesNo_use_gold", "花费5元宝", note("tick"), note("yes"), note("no"));
    pass(0.3);
    EXPECT_FALSE(part("CheckBox_close").ticked());
    if (ticks) tap("CheckBox_close");
    tap(answer);
    EXPECT_FALSE(isShow("YesNo_use_gold"));
  };
  ask(false, "btn_yes");
  ask(true, "btn_no");
  ask(true, "btn_yes");
  EXPECT_EQ(notes, "yes no yes tick ");
  openDialog("YesNo_use_gold", "花费5元宝");
  tap("btn_yes");
}

TEST_F(Stage, MemosLastAsLongAsTheyShould) {
  rememberFor(7, 1);
  for (const Keep keep : {Keep::Session, Keep::Run, Keep::Device, Keep::Player, Keep::Role}) Memo("seen", keep).set(static_cast<int>(keep) + 1);
  const auto left = [] {
    std::string all;
    for (const Keep keep : {Keep::Session, Keep::Run, Keep::Device, Keep::Player, Keep::Role}) all += Memo("seen", keep).value().text() + " ";
    return all;
  };
  EXPECT_EQ(left(), "1 2 3 4 5 ");
  renewSession();
  EXPECT_EQ(left(), " 2 3 4 5 ");
  rememberFor(7, 2);
  EXPECT_EQ(left(), " 2 3 4  ");
  rememberFor(8, 1);
  EXPECT_EQ(left(), " 2 3   ");
}

TEST_F(Stage, ToastsRiseTogetherAndGoOneByOne) {
  MessageManager::show("one");
  pass(0.2);
  MessageManager::show("two");
  pass(1.95);
  EXPECT_EQ(shownTexts(), "one\ntwo\n");
  pass(0.1);                                               // 2 s after the second came
  EXPECT_EQ(shownTexts(), "two\n");
  pass(0.4);
  EXPECT_EQ(shownTexts(), "");
  for (const char* text : {"1", "2", "3", "4", "5", "6"}) MessageManager::show(text);
  EXPECT_EQ(shownTexts(), "2\n3\n4\n5\n6\n");
  pass(0.5);
  const NodePtr newest = running.scene()->children().back();
  EXPECT_FLOAT_EQ(newest->position().y, running.fit().scene.height / 2);
  MessageManager::purgeMessages();
  EXPECT_EQ(shownTexts(), "");
}

TEST_F(Stage, MessagesWaitUntilTheRewardHasBeenSeen) {
  enterCity();
  tell(Tell::Toast, runs("before"));
  showDialog("RewardWindow", "10|5");
  tell(Tell::Toast, runs("after"));
  pass(3);
  EXPECT_FALSE(says("before") || says("after"));
  showDialog("Storage");                                   // he has gone on to something else
  pass(0.4);
  EXPECT_TRUE(says("before") && says("after"));
}

TEST_F(Stage, TheWaitingBoxServesAllWhoWait) {
  Hold one = showLoading("正在连接服务器...");
  pass(0.9);
  EXPECT_EQ(shownTexts(), "");
  Hold other = showLoading();
  pass(0.2);
  EXPECT_EQ(shownTexts(), "正在连接服务器...\n");
  one.reset();
  EXPECT_TRUE(isShow("Loading"));
  other.reset();
  EXPECT_FALSE(isShow("Loading"));
}

TEST_F(Stage, AnnouncementsTakeTurns) {
  using namespace MessageManager;
  const Runs first = runs("first"), second = runs("second");
  const double width = textSize(first, 0).width, ofSystem = (width + 520) / 50, ofPlayers = (width + 450) / 40;
  showSystemBroadcast(second), showSystemBroadcast(second), stopSystemBroadcast();
  tap("SystemBroadcast");
  pass(0.1);
  EXPECT_FALSE(isBroadcasting());
  showSystemBroadcast(runs("\nfirst")), showSystemBroadcast(second);
  pass(ofSystem - 0.1);
  EXPECT_EQ(shownTexts(), "first\n");
  pass(0.2);
  EXPECT_EQ(shownTexts(), "second\n");
  tap("SystemBroadcast");
  pass(0.1);
  EXPECT_EQ(shownTexts(), "");

  showPlayerBroadcast(first);
  pass(ofPlayers * 2 - 0.1);                               // twice, as nothing waits
  EXPECT_EQ(shownTexts(), "first\n");
  pass(0.2);
  EXPECT_EQ(shownTexts(), "");
  showPlayerBroadcast(first), showPlayerBroadcast(second), showPlayerBroadcast(first);
  pass(ofPlayers + 0.1);
  EXPECT_EQ(shownTexts(), "second\n");
  renewSession();
  EXPECT_EQ(shownTexts(), "");
}

TEST_F(Stage, TheGuideLeavesOneThingInReach) {
  notes.clear();
  Scope scope;
  asking(scope, "a");
  pass(0.3);
  setGuideWithSpecificClick(part("btn_yes"), note("guided"));
  tap("btn_no");
  EXPECT_EQ(notes, "");
  tap("btn_yes");
  EXPECT_EQ(notes, "guided a-yes ");
}

TEST_F(Stage, TheHandStaysAsLongAsItWasLastAskedFor) {
  const NodePtr place = make();
  running.scene()->add(place);
  for (int times = 0; times < 2; ++times) {
    showGuideHand(Widget(place), Hand::Down, true);
    removeGuideHand(Widget(place), 2);
    pass(1.5);
    EXPECT_TRUE(part("guide_hand"));
  }
  pass(1);
  EXPECT_TRUE(place->children().empty());
}

TEST_F(Stage, HeldTouchesReachWindowsAboveOnly) {
  notes.clear();
  Scope scope;
  asking(scope, "a");
  pass(0.3);
  const Hold below = holdTouches();
  Hold above = holdTouches({}, ZORDER::INFO_WINDOW + 1);
  tap("btn_yes");
  EXPECT_EQ(notes, "");
  above.reset();
  tap("btn_yes");
  EXPECT_EQ(notes, "a-yes ");
}

TEST_F(Stage, ATextIsMeasuredWithItsPictures) {
  constexpr float kWide = 500, kHorn = 34;
  const Runs words{RTE("天下太平", 24)};
  EXPECT_GE(textSize(Runs{RIE("ui/images/img_578.png")} + words, kWide).width, textSize(words, kWide).width + kHorn);
}

}  // namespace
