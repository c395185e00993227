// Letters from other players and to them.
#include "game/config/ids.h"
#include "game/items/items.h"
#include "game/mail/mail_operate.h"
#include "game/player/lord.h"
#include "game/ui/lists.h"
#include "tests/stage.h"

namespace {

struct LetterTest : Stage {
  LetterTest() {
    answer("checkChatTranslateSupport", Json::array({1, 1}));
    enterCity();
  }
};

Json letter(const char* words) {
  return Json::map({{"mid", 900},
                    {"mtype", MailType::PRIVATE},
                    {"ts", 1'700'000'000},
                    {"date", "2026-03-01 00:07:00"},
                    {"title", "私人信件"},
                    {"content", Json::map({{"msg", words}, {"uinfo", Json::map({{"uid", 2003}, {"uname", "#5云|{1}"}, {"ulevel", 9}})}}).write()},
                    {"remail", R"({"msg": "?", "uinfo": {"uname": "B"}})"},
                    {"rets", 1'700'000'000 - 3 * 3600}});
}

TEST_F(LetterTest, LettersOfOthersAreShownAsTheyWrote) {
  answer("chatTranslate", [](const Json& asked) { return ok("「" + asked.el(1).text() + "」"); });
  push(3, letter("看#P[12,34]#和#P[9,x]|{1}<b>{\"langKey\":\"1\"}"));
  showDialog("Mail");
  tap("btn_tab_4");
  pass(0.2);
  EXPECT_TRUE(says("Lv.9#5云|{1}"));
  EXPECT_TRUE(says("03-01 00:07"));
  tap(cell("list_mail", 1)["pnl_row"]);
  pass(0.2);
  EXPECT_TRUE(says("<b>{\"langKey\":\"1\"}"));
  EXPECT_EQ(text("lbl_re_time"), "02-28 21:07");           // three hours before, on the server's clock
  tap("btn_translate");
  pass(0.2);
  EXPECT_TRUE(says("「看"));
  tap("btn_translateRevert");
  EXPECT_FALSE(says("「看"));
  answer("delMail", Json::array({1}));                     // the server of the test has never had it
  tap("btn_black");
  pass(0.3);
  EXPECT_EQ(sent("blockChatUid"), Json::array({2003}));
  EXPECT_FALSE(isShow("MailDetail_pri"));
  showDialog("personal_mail", Json::map({{"uid", 2003}}));
  EXPECT_FALSE(isShow("personal_mail"));
}

TEST_F(LetterTest, TheLightOfAPortraitStaysWithIt) {
  Json mail = letter("雪");
  mail.set("content", Json::map({{"msg", "雪"}, {"uinfo", Json::map({{"uid", 2003}, {"uname", "A"}, {"uphoto", 15}})}}).write());
  push(3, mail);
  showDialog("Mail");
  const auto lights = [this] { return cell("list_mail", 1)["img_icon"].node()->children().size(); };
  tap("btn_tab_4");
  pass(0.2);
  EXPECT_EQ(lights(), 1u);
  tap("btn_tab_1");
  pass(0.2);
  EXPECT_EQ(lights(), 0u);
}

TEST_F(LetterTest, LettersToOtherStatesCostGoldAndAreAnswered) {
  const int64_t gold = getItemNum(GOLD);
  const auto write = [this](int64_t uid, int state, const char* words) {
    showDialog("personal_mail", Json::map({{"uid", uid}, {"uname", "A"}, {"ustate", state}}));
    part("edit").text(words);
    tap("btn_send");
    pass(0.3);
  };
  write(2003, 1, "12,34 !");
  EXPECT_TRUE(says("请不要发送无意义的信息"));
  tap("btn1");
  write(2003, 1, "今晚八点");
  EXPECT_EQ(sent("sendMailToUser"), Json::array({2003, "今晚八点", 0}));
  EXPECT_EQ(getItemNum(GOLD), gold);
  write(2002, 2, "罢兵？");
  tap("btn_yes");
  pass(0.3);
  EXPECT_EQ(getItemNum(GOLD), gold - 2);
  EXPECT_FALSE(isShow("personal_mail"));
  pass(200);
  EXPECT_EQ(Json::parse(MailOperate::getMails(MailDisplayType::PRIVATE).el(1)["remail"].text())["uinfo"]["uname"], Json(Uinfo::getPlayerName()));
  showDialog("ModFriend");                                 // and whoever has got one wants to be his friend
  pass(0.3);
  EXPECT_TRUE(says("长乐王"));
}

}  // namespace
