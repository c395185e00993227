// The mail box with its pages, what is done with mails, and those that the server writes.
#include "game/config/ids.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/mail/mail_operate.h"
#include "game/platform/user.h"
#include "game/platform/version_manager.h"
#include "game/player/session_loading.h"
#include "game/ui/lists.h"
#include "server/mail.h"
#include "tests/stage.h"

namespace {

struct MailTest : Stage {
  MailTest() { enterCity(); }
  void openBox(int page) {
    showDialog("Mail");
    tap(fmt::format("btn_tab_{}", page));
    pass(0.3);
  }
  void receive(const Json& mail) { push(3, mail.write()); }
  size_t rows(const char* list = "list_mail") const {
    size_t count = 0;
    while (cellAt(part(list), static_cast<int>(count) + 1)) ++count;
    return count;
  }
};

TEST_F(MailTest, NewOnesAreCountedOnceAndAllAreFetchedOnResume) {
  const int64_t before = MailOperate::getUnreadNum(MailDisplayType::WILD), loaded = MailOperate::getMails(MailDisplayType::WILD).size();
  for (int times = 0; times < 2; ++times) receive(Json::map({{"mid", 905}, {"mtype", MailType::COLLECT_BATTLE}, {"isread", 0}}));
  EXPECT_EQ(MailOperate::getUnreadNum(MailDisplayType::WILD), before + 1);
  EXPECT_EQ(MailOperate::getMails(MailDisplayType::WILD).size(), loaded + 1);
  answer("getMailsInfoInit2", Json::parse(R"([1, [], {"4": 7}])"));
  EventCenter::dispatchEvent(EventName::PROCESS_ACTIVE);
  pass(0.2);
  EXPECT_EQ(MailOperate::getUnreadNum(MailDisplayType::PRIVATE), 7);
  EXPECT_EQ(MailOperate::getUnreadNum(MailDisplayType::WILD), 0);
}

TEST_F(MailTest, PagesAreTurnedByPulling) {
  const auto pull = [this](float by) { drag("list_mail", {0, by}), pass(0.4); };
  openBox(MailDisplayType::WILD);
  pull(-1200);
  EXPECT_TRUE(says("已经是最前面了"));
  for (const size_t expected : {10, 8, 8}) {
    scrollTo(part("list_mail"), 10, 10);
    pull(1200);
    EXPECT_EQ(rows(), expected);
  }
  EXPECT_TRUE(says("没有更多的邮件了"));
  EXPECT_EQ(times("getMailsInfoByPage2"), 3);              // one for the page that opened first; the last was not full
  tap(cell("list_mail", 8)["pnl_row"]);
  pass(0.3);
  tap("btn_right");                                        // deletes it
  pass(0.3);
  EXPECT_EQ(rows(), 10u);                                  // the first page again, whole
  for (const size_t expected : {10, 7}) {
    scrollTo(part("list_mail"), 10, 10);
    pull(1200);
    EXPECT_EQ(rows(), expected);
  }
  EventCenter::dispatchEvent(EventName::PROCESS_ACTIVE);   // and so when only the first ones are known anew
  pass(0.4);
  EXPECT_EQ(rows(), 10u);
}

TEST_F(MailTest, ManyAreDeletedAtOnceButNoneThatIsNeeded) {
  openBox(MailDisplayType::SYSTEM);
  tap("btn_opt_1");
  tap(cell("list_mail", 1)["pnl_row"]);                    // with a gift
  EXPECT_TRUE(says("有奖励尚未领取"));
  asPlayer([](server::Player& player) { setOfMail(player, 105, "ts", player.now() - 604800); });         // a week old by now: gone already
  tap("btn_opt_2");
  pass(0.3);
  EXPECT_EQ(sent("delMails"), Json::array({"105,106"}));
  EXPECT_EQ(rows(), 4u);
  EXPECT_EQ(text("btn_opt_1"), "批量删除");

  answer("doReadAllMails", Json::array({0, "忙"}));         // a refusal changes nothing
  tap("btn_opt_2");
  pass(0.3);
  EXPECT_EQ(MailOperate::getUnreadNum(MailDisplayType::SYSTEM), 2);
}

TEST_F(MailTest, ARowPulledAsideIsDeletedOrUnlocked) {
  openBox(MailDisplayType::PRIVATE);
  const auto pulled = [this](int row) {
    const Widget slide = cell("list_mail", row)["pnl_row"];
    const Point from = slide.node()->toWorld({300, 60});
    running.touches.press(1, from);
    for (int step = 1; step <= 6; ++step) running.touches.move(1, from - Point{50.0f * static_cast<float>(step), 0}), pass(kUpdate);
    lift();
    pass(0.3);
    return slide;
  };
  EXPECT_FALSE(cell("list_mail", 2)["btn_swipe"].shown());
  const Widget locked = pulled(2);
  EXPECT_LT(locked.place().x, -180);
  tap(locked);                                             // closes it, and opens no mail
  pass(0.3);
  EXPECT_EQ(locked.place().x, 0);
  EXPECT_FALSE(isShow("MailDetail_pri"));
  for (const char* command : {"unlockMail", "delMail"}) {
    pulled(2);
    tap(cell("list_mail", 2)["btn_swipe"]);
    pass(0.3);
    EXPECT_EQ(sent(command), Json::array({131}));
  }
  EXPECT_EQ(rows(), 1u);
}

TEST_F(MailTest, GiftsAreTakenOnce) {
  const int64_t before = getItemNum(16001);
  openBox(MailDisplayType::SYSTEM);
  tap(cell("list_mail", 1)["pnl_row"]);
  pass(0.2);
  EXPECT_EQ(sent("readMail"), Json::array({101}));
  tap("btn_right");
  EXPECT_TRUE(says("请先去领取奖励"));
  tap("btn1");
  tap("btn_get");
  pass(0.3);
  EXPECT_EQ(getItemNum(16001), before + 1);
  EXPECT_EQ(text("lbl_got"), "奖励已领取");
  EXPECT_FALSE(part("btn_get"));
  tap("btn_right");
  pass(0.3);
  EXPECT_FALSE(isShow("MailDetail_sys"));
  EXPECT_FALSE(MailOperate::getMail(101));
}

TEST_F(MailTest, ANewDayTellsAnewWhatThereIsButAnOpenLetterKnowsItself) {
  openBox(MailDisplayType::SYSTEM);
  tap(cell("list_mail", 1)["pnl_row"]);
  pass(0.2);
  asPlayer([](server::Player& player) {                    // while he reads on
    for (int count = 0; count < 11; ++count) sendMail(player, Json::map({{"mtype", MailType::SYSTEM}, {"title", "?"}}));
  });
  Uinfo::renew();
  pass(0.3);
  EXPECT_FALSE(MailOperate::getMail(101)) << "only the first ten are loaded";
  tap("btn_left");
  pass(0.3);
  EXPECT_EQ(part("btn_left")["lbl_btn"].text(), "解锁");
  tap("btn_get");
  pass(0.3);
  EXPECT_EQ(text("lbl_got"), "奖励已领取");
  EXPECT_FALSE(part("btn_get"));
  tap("btn_close");
  scrollTo(part("list_mail"), 10, 10);
  drag("list_mail", {0, 1200});
  pass(0.4);
  EXPECT_LT(rows(), 10u);                                  // the second page, which a renewal empties
  Uinfo::renew();
  pass(0.3);
  EXPECT_EQ(rows(), 10u);
}

TEST_F(MailTest, OnlyPagesOfTheWebOpenFromItsText) {
  std::string opened;
  machine().open = [&](const std::string& address) { return opened = address, [] { return true; }; };
  for (const auto& [written, address] : {std::pair{"[a](https://a.b/c-d?e=1.2)", "https://a.b/c-d?e=1.2&serv_id={}&usr_name=0"},
                                         {"[读](http://a.b)", "http://a.b?serv_id={}&usr_name=0"},
                                         {"[a](file:///etc/passwd)", ""},
                                         {"[1,2](https://a.b)", ""}}) {
    opened.clear();
    showDialog("MailDetail_sys", Json::map({{"mid", 1}, {"mtype", MailType::SYSTEM}, {"content", written}}));
    const Widget words = part("pnl_text");
    running.touches.press(1, words.node()->toWorld({10, words.size().height - 10}));
    lift();
    EXPECT_EQ(opened, fmt::format(fmt::runtime(address), User::serverId()));
  }
}

TEST_F(MailTest, AnUpdateIsTakenThenRewarded) {
  const std::string now = VersionManager::getVersion();
  struct Case {
    std::string version;
    int taken;
    const char* button;
  };
  for (const Case& each : {Case{"1.999.0", 0, "更新游戏"}, {"999.0.0", 1, "更新游戏"}, {now, 0, "领取奖励"}, {now, 1, ""}}) {
    SCOPED_TRACE(each.version);
    showDialog("MailDetail_update",
               Json::map({{"mid", 102}, {"mtype", MailType::UPDATE}, {"title", each.version}, {"content2", "10|5"}, {"isget", each.taken}}));
    EXPECT_EQ(text("btn_update"), each.button);
    EXPECT_EQ(static_cast<bool>(part("btn_good")), !*each.button);
  }
}

}  // namespace
