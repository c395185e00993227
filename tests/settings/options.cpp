// Switches, the line on his card, and the title that he wears.
#include "engine/ui/check_box.h"
#include "game/net/frame.h"
#include "game/platform/lang_manager.h"
#include "game/platform/user.h"
#include "game/ui/lists.h"
#include "tests/stage.h"

namespace {

using User::Switch;

class Options : public Stage {
 protected:
  Widget row(std::string_view name) const {
    for (int number = 1; const Widget made = cell("list", number); ++number)
      if (made.has("lbl_name") && made["lbl_name"].text() == name) return made["check"];
    return {};
  }
};

TEST_F(Options, CountWhenSaved) {
  enterCity();
  showDialog("Option");
  pass(0.2);
  EXPECT_TRUE(row("音乐").ticked() && row("募兵完成通知").ticked());
  EXPECT_FALSE(row("夜间推送").ticked() || says("语言设置"));
  tap(row("夜间推送"));
  tap("btn_close");
  showDialog("Option");
  EXPECT_FALSE(row("夜间推送").ticked());
  tap(row("音乐"));
  tap("btn_save");
  pass(0.2);
  EXPECT_FALSE(User::isEnabled(Switch::Music));
  EXPECT_EQ(times("setAppPush"), 0);                       // the server keeps no such switch
  showDialog("Option");
  tap(row("夜间推送"));
  tap(row("被人攻打通知"));
  tap("btn_save");
  pass(0.2);
  EXPECT_EQ(sent("setAppPush"), Json::array({1, 0, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}));
  EXPECT_TRUE(User::isEnabled(Switch::NightPush) && !User::isEnabled(Switch::Attacked));
}

TEST_F(Options, ChangeTheLanguageFromTheNextStartOn) {
  LangManager::readLangMap();
  LangManager::setLang("zh_cn");
  enterCity();
  showDialog("Option");
  EXPECT_TRUE(row("简体中文").ticked() && !row("English").ticked());
  for (int twice = 0; twice < 2; ++twice) tap(row("English"));
  EXPECT_TRUE(!row("简体中文").ticked() && row("English").ticked());
  tap("btn_save");
  EXPECT_TRUE(says("语言设置已保存，将在游戏重启后生效。"));
  EXPECT_EQ(store().get("lang"), "en_us");
  LangManager::readLangMap();
  LangManager::setLang("");
}

TEST_F(Options, AreThoseOfTheServerButForWhatHeTouched) {
  enterCity();
  answer("getAppPushInfo", Json());
  showDialog("Option");
  tap(row("夜间推送"));
  const auto asked = std::ranges::find(server.asked(), "getAppPushInfo", &server::LocalGame::Question::command);
  server.send(asked->index, ProtocolReceive::GAME, R"([1, {"push_soldier": 1}])");
  pass(0.2);
  EXPECT_TRUE(row("夜间推送").ticked() && row("募兵完成通知").ticked());
  EXPECT_FALSE(row("战前自动补兵").ticked() || User::isEnabled(Switch::NightPush));
}

TEST_F(Options, LeadToTheTermsOfThePlatform) {
  Json page;
  machine().operations["needShowGerenXinxiTiaokuan"] = [](const Json&) { return Json(1); };
  machine().operations["showPrivacy"] = [&](const Json& given) { return page = given.el(1), Json(); };
  enterCity();
  showDialog("Option");
  scrollTo(part("list"), 27, 27);                          // they stand last
  for (const auto& [name, number] : {std::pair{"隐私权政策", 1}, {"服务条款", 0}}) {
    tap(row(name));
    EXPECT_EQ(page, Json(number));
    EXPECT_FALSE(row(name).ticked());
  }
  for (const char* name : {"needShowGerenXinxiTiaokuan", "showPrivacy"}) machine().operations.erase(name);
}

TEST_F(Stage, TheGateLeadsToAllThatIsHisOwn) {
  enterCity();
  showDialog("OptionGate");
  EXPECT_TRUE(says("兑换") && !says("用户中心"));
  tap(cell("list", "个性签名")["btn"]);
  part("text_input").text("行到水穷处");
  server.change([](Json& reply) { reply = refuse("含有敏感词"); });
  tap("btn_save");
  pass(0.2);
  EXPECT_TRUE(says("含有敏感词") && isShow("SetSign"));         // what he wrote isn't lost
  server.change({});
  tap("btn1");
  tap("btn_save");
  pass(0.2);
  EXPECT_TRUE(says("签名档已保存") && !isShow("SetSign"));
  showDialog("other_player_info", 1001);
  pass(0.3);
  EXPECT_TRUE(says("行到水穷处"));
}

TEST_F(Stage, ATitleIsWornOnceItsWindowCloses) {
  logIn("season");
  enterCity();
  showDialog("ChooseFrame");
  pass(0.2);
  EXPECT_TRUE(cell("scv_frame", 2)["img_tick"].shown());
  tap("btn_close");
  EXPECT_EQ(times("setNewInnerFrame"), 0);
  showDialog("ChooseFrame");
  pass(0.2);
  tap(cell("scv_frame", 3));                               // not his
  tap(cell("scv_frame", 2));
  EXPECT_FALSE(cell("scv_frame", 2)["img_tick"].shown() || cell("scv_frame", 3)["img_tick"].shown());
  tap("btn_close");
  pass(0.2);
  EXPECT_EQ(sent("setNewInnerFrame"), Json::array({0}));
}

}  // namespace
