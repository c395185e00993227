// The local game speaks the language that a client has sent at the login.
#include "game/chat/chat.h"
#include "game/chat/chat_types.h"
#include "game/mail/mail_operate.h"
#include "game/net/traffic.h"
#include "game/platform/lang_manager.h"
#include "server/language.h"
#include "tests/login/login_stage.h"
#include "tests/server/asking.h"

namespace {

constexpr const char* kOwn = "确定";                       // a word that the client has as well

struct English {
  English() { LangManager::setLang("en_us"); }
  ~English() { LangManager::setLang(""); }
};

struct InEnglish : English, AskingStage {
  std::string heard;
  InEnglish() {
    Traffic::watch([this](const Traffic::Frame& frame) {
      if (frame.way == Traffic::Way::Received) heard += frame.text + "\n";
    });
  }
  ~InEnglish() override { Traffic::watch({}); }
};

// What is left in Chinese of all that he has heard, but for his own word.
std::string chinese(std::string heard) {
  std::string left;
  for (size_t at = heard.find(kOwn); at != heard.npos; at = heard.find(kOwn, at)) heard.erase(at, std::string_view(kOwn).size());
  for (const char letter : heard)
    if (static_cast<uint8_t>(letter) >= 0x80) left += letter;
  return left;
}

TEST_F(InEnglish, HearsLettersChatAndErrorsButHisOwnWordsAsTheyAre) {
  enterCity();
  EXPECT_EQ(ask("sendFriendInviteByUname", "Nobody").el(2).text(), "No such player");
  EXPECT_EQ(ask("sendFriendInviteByUname", "EverMerry").el(1).whole(), 1);               // he has read it so
  EXPECT_EQ(chinese(ask("getRandName").el(2).text()), "");

  heard.clear();
  Chat::say(kOwn, ChannelType::COUNTRY);
  ask("sendMailToUser", 2003, kOwn, 0);
  pass(200);
  EXPECT_EQ(chinese(heard), "");
  const std::string letter = MailOperate::getMails(MailDisplayType::PRIVATE).el(1).write();
  EXPECT_NE(letter.find(kOwn), letter.npos) << letter;
  EXPECT_NE(heard.find(fmt::format("\"msg\":\"{}\"", kOwn)), heard.npos) << heard;

  ask("changeUserNameOnly", kOwn, 2);
  EXPECT_EQ(ask("getPlayerInfo").el(2)["uname"].text(), kOwn);
}

TEST(Language, KnowsAJoinedNameAsItIsRead) {
  const std::string name = server::joined("照", "江月");
  EXPECT_EQ(server::Language("en_us").speak(name), "Brightmoon");
  for (const char* heard : {"Brightmoon", "照江月"}) EXPECT_TRUE(server::isCalled(name, heard)) << heard;
  EXPECT_FALSE(server::isCalled(name, "Bright"));
}

// Words that look like sentences, like rows, or like the signs that the language itself uses.
TEST(Language, NoWordsHoldItUpOrCarryOthersAway) {
  server::Language english("en_us");
  const auto often = [](std::string_view word, int times) {
    std::string all;
    while (times-- > 0) all += word;
    return all;
  };
  for (const char* word : {"获得", "王|", "王\u2060"}) english.speak(often(word, 20'000) + "胜利");        // each could stand in each other
  const std::string first =
                        "\x01"
                        "1\x01",
                    second = "{1}|\"\\皇城";
  EXPECT_EQ(english.speak(fmt::format("皇城血战结束，{}占据皇城！", server::written(first))),
            "The Imperial War is over: " + first + " holds the Imperial City!");
  const Json row = Json::array({server::written(first) + "|" + server::written(second)});
  EXPECT_EQ(Json::parse(english.speak(row.write())), Json::array({first + "|" + second}));
  EXPECT_EQ(english.speak(server::written(often("王", 400))), often("王", 333));
}

TEST(Language, TraditionalChineseReachesTheNamesInItsSentences) {
  server::Language traditional("zh_tw");
  EXPECT_EQ(traditional.speak("聚宝盆升至#5Lv.1#"), "聚寶盆升至#5Lv.1#");
}

struct LoginInEnglish : English, LoginStage {};

TEST_F(LoginInEnglish, ServersAndTheirNewsAreInHisLanguage) {
  login("somebody");
  EXPECT_TRUE(says("Yunzhong"));
}

}  // namespace
