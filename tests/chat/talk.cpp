// What the players say to each other: who hears it, how it is shown, and where it leads.
#include "engine/ui/scroll_view.h"
#include "game/chat/chat.h"
#include "game/chat/links.h"
#include "game/chat/words.h"
#include "game/config/ids.h"
#include "game/items/items.h"
#include "game/net/frame.h"
#include "game/ui/lists.h"
#include "tests/stage.h"

namespace {

struct TalkTest : Stage {
  TalkTest() {
    enterCity();
    answer("chat", Json());                                // nobody else speaks
  }
  void hear(const Json& message) {
    server.send(0, ProtocolReceive::CHAT, message.write());
    pass(0.1);
  }
  static Json words(const char* text, int64_t ts = 1'700'000'000) {
    return Json::map({{"uid", 2003}, {"uname", "听雨"}, {"ustate", 1}, {"channel", 1}, {"msg", text}, {"ts", ts}, {"data", "{}"}});
  }
  static Json with(Json message, std::initializer_list<std::pair<const char*, Json>> more) {
    for (const auto& [field, value] : more) message.set(field, value);
    return message;
  }
  int count(int channel) const { return static_cast<int>(Chat::lines(channel).size()); }
};

TEST(Talk, GoesToTheChannelsThatItConcerns) {
  const struct {
    const char* message;
    int chosen;
    std::vector<int> channels;
  } cases[] = {{R"({"channel": 100, "world_pos": 3})", 1, {1, 1000, 100}},
               {R"({"channel": 1, "world_pos": 12})", 1, {1000, 1}},
               {R"({"channel": 1, "world_pos": 3})", 1000, {1}},
               {R"({"channel": 0})", 1000, {1000, 0}},
               {R"({"channel": 0})", 0, {0}},
               {R"({"channel": 10000})", 1, {10000}},
               {R"({"channel": 7, "world_pos": 3})", 1, {}}};
  for (const auto& [message, chosen, channels] : cases) EXPECT_EQ(Chat::channelsOf({Json::parse(message)}, chosen, 12), channels) << message;
}

TEST_F(TalkTest, ShowsTheLatestWordsInALine) {
  const struct {
    const char *message, *line;
  } cases[] = {
      {R"({"uid": 7, "ustate": 0, "uname": "云长", "msg": "去[12,34]"})", "[云长]：去[12,34]"},
      {R"({"uid": "7", "ustate": 1, "uname": "云长", "msg": "?", "mtype": 10010, "data": "{\"uname_atk\":\"#5甲|\",\"uname_def\":\"乙\"}"})",
       "【魏】[云长]：#5甲| VS 乙 [点击播放]"},
      {R"({"uid": 7, "uname": "云长", "msg": "看我的兵书", "mtype": 142, "data": "{\"md_id\": 101}"})", "[云长]：我分享了兵书:【竹简兵略·攻】"},
      {R"({"uid": 7, "uname": "云长", "msg": "看我的兵书", "mtype": 142, "data": "{\"md_id\": 987654}"})", "[云长]：看我的兵书"},
      {R"({"uid": 7, "uname": "云长", "msg": "看我的武将", "mtype": 141, "data": "{broken"})", "[云长]：看我的武将"},
      {R"({"uid": 7, "uname": "云长", "msg": "看我的宝物", "mtype": 144, "data": "[[]]"})", "[云长]：看我的宝物"},
      {R"({"uid": 0, "msg": "开战", "mtype": 9999})", "系统：开战"},
      {R"({"uid": 0, "msg": "开战", "mtype": 10000})", "跨服战：开战"},
      {R"({"uid": -1, "msg": "?"})", ""},
      {R"({"msg": "?"})", ""}};
  for (const auto& [message, line] : cases) EXPECT_EQ(plain(chatBrief({Json::parse(message)})), line) << message;
  hear(with(words("去[12,34]"), {{"ustate", 0}}));
  EXPECT_TRUE(says("[听雨]：去[12,34]"));
  hear(Json::parse(R"({"uid": 0, "msg": "一二三四五六七八九十一二三四五六七八九十一二三四五六七八九十"})"));
  EXPECT_TRUE(says("系统：一二三四五六七八九十一二三四五六七八..."));
}

TEST_F(TalkTest, WhatHeSaysGoesToHisStateOrTheWorld) {
  showDialog("ChatUI");
  const auto say = [this](const char* text) {
    part("edit").text(text);
    tap("btn_do_send");
    pass(0.1);
  };
  EXPECT_TRUE(says("请在这里输入内容..."));
  say("\"明日\"辰时[123,456]");
  EXPECT_EQ(sent("chat"), Json::parse(R"([2, 1, 1, "明日辰时[123,456]"])"));
  EXPECT_EQ(text("edit"), "");
  const int before = times("chat");
  say("\"\"");
  EXPECT_EQ(times("chat"), before);
  tap("btn_switch");
  tap("btn_switch1");
  say("邻居们好");
  EXPECT_EQ(sent("chat"), Json::parse(R"([2, 1, 1, "邻居们好"])"));

  tap("btn_title");
  tap("btn_channel_100");
  pass(0.3);
  EXPECT_FALSE(part("pnl_switch").shown());
  EXPECT_TRUE(says("需要消耗一个"));
  const int64_t horns = getItemNum(14001);
  say("天下太平");
  EXPECT_EQ(sent("chat"), Json::parse(R"([2, 100, 0, "天下太平"])"));
  EXPECT_EQ(getItemNum(14001), horns - 1);
  std::string longest;
  for (int letters = 0; letters < 80; ++letters) longest += "字";
  EXPECT_TRUE(Chat::fitsWorld(longest + "\""));
  EXPECT_FALSE(Chat::say(longest + "。", ChannelType::WORLD));
  EXPECT_EQ(getItemNum(14001), horns - 1);
}

TEST_F(TalkTest, WhatOthersWriteIsOnlyText) {
  showDialog("ChatUI");
  std::string endless;
  for (int letters = 0; letters < 5000; ++letters) endless += "长";
  hear(words("[123,456]"));                                // no numbered sentence
  hear(words("#c12zzzz<b>{1}|\\n{\"langKey\":\"1\"}\n\n\n\n第二行"));
  hear(words("مرحبا שלום สวัสดี 👨‍👩‍👧‍👦 Z͑ͫa̴l͠g̈́o"));
  hear(with(words(endless.c_str()), {{"uname", endless}, {"uphoto", 99999}, {"uoffice_lv", -5}, {"new_inner_frame", 1 << 30}, {"chat_bubble", 77}}));
  hear(with(words("a"), {{"uid", -3}}));
  hear(Json::parse("[1, 2]"));
  EXPECT_TRUE(says("[123,456]"));
  EXPECT_TRUE(says("{1}|\\n{\"langKey\":\"1\"}    第二行"));
  EXPECT_LT(shownTexts().size(), 6000u);
  const int rows = count(ChannelType::COUNTRY);
  for (const int type : {10, 11, 12, 13, 14, 15, 20, 21, 141, 142, 143, 144, 10010})
    for (const char* data : {"", "{", "[]", "{\"mid\": -1, \"castle_id\": 1999999, \"aim_pos\": \"x\", \"hid\": 5, \"heroDetail\": [1]}"}) {
      const Json message = with(words("点我"), {{"mtype", type}, {"data", data}});
      EXPECT_FALSE(isLink({message})) << type << data;
      hear(message);
    }
  EXPECT_EQ(count(ChannelType::COUNTRY), std::min(rows + 52, 101));
  takeLog();
  tap(cell("list_channel_1", count(ChannelType::COUNTRY))["pnl_back"]);
  EXPECT_EQ(opened(), "ChatUI ");
}

TEST_F(TalkTest, LinksOpenWhatIsShared) {
  const struct {
    int type;
    const char *data, *opens;
  } cases[] = {{13, R"({"mid": 5, "atkUid": 1, "defUid": 2, "win": 1, "change": 3})", "BattleArenaRecordDetail "},
               {22, "{}", "StateCity "},
               {141, R"({"hid": 2000304, "heroDetail": {"h_id": 2000304, "h_lv": 5, "h_qua": 5}})", "HeroDetail "},
               {143, R"({"hsid": 205, "heroStar": {"hsid": 205, "hstype": 2, "quality": 5}})", "HeroStarTip"},
               {144, R"({"seasonTailsman": {"e_id": 11, "e_qua": 5}})", "SeasonTreasureTip"}};
  for (const auto& [type, data, opens] : cases) {
    const Json message = with(words("看"), {{"mtype", type}, {"data", data}});
    answer("getPersonalArenaReport", Json::parse("[1, {}]"));
    takeLog();
    ASSERT_TRUE(isLink({message})) << type;
    EXPECT_FALSE(isLink({with(message, {{"channel", 100}})}));
    openLink({message}, part("btn_chat"));
    pass(0.1);
    if (const std::string name = opens; name.ends_with(' '))
      EXPECT_TRUE(opened().find(name) != std::string::npos) << type;
    else
      EXPECT_TRUE(isShow(name)) << type;
  }
  openLink({with(words("看"), {{"mtype", 10}, {"data", R"({"mid": 5, "share_uid": 7})"}})}, {});
  pass(0.2);
  EXPECT_EQ(sent("getSharedBattleReportDetail2"), Json::array({5, 7}));
}

TEST_F(TalkTest, OnlyNewWordsAreDrawnAndHundredStay) {
  hear(words("一", 1'700'000'000));
  const int before = count(ChannelType::COUNTRY) - 1;
  hear(words("二", 1'700'000'180));
  EXPECT_EQ(count(ChannelType::COUNTRY), before + 2);
  hear(words("三", 1'700'000'361));
  EXPECT_EQ(count(ChannelType::COUNTRY), before + 4);      // and a row that tells of the pause
  showDialog("ChatUI");
  pass(0.3);                                               // the older ones come one after another
  const auto list = part("list_channel_1").as<ScrollView>();
  EXPECT_FLOAT_EQ(list->percent().y, 100);
  const Widget kept = cell("list_channel_1", before + 4);
  const std::string more = words("又一句", 1'700'000'361).write();
  for (int number = 0; number < 1000; ++number) server.send(0, ProtocolReceive::CHAT, more);
  pass(0.6);
  EXPECT_LE(count(ChannelType::COUNTRY), 101);
  EXPECT_FALSE(kept);                                      // the oldest have gone
  EXPECT_FLOAT_EQ(list->percent().y, 100);

  list->jumpTo({0, 50});                                   // he reads what was said before, and it stays where it is
  const Widget read = cell("list_channel_1", 50);
  const float stands = read.node()->toWorld({}).y;
  for (int number = 0; number < 5; ++number) hear(words("再一句", 1'700'000'361));
  EXPECT_EQ(cell("list_channel_1", 45).node(), read.node());
  EXPECT_NEAR(read.node()->toWorld({}).y, stands, 1);
  tap("btn_close");
  hear(words("又来了", 1'700'000'361));
  showDialog("ChatUI");                                    // for what is new
  pass(0.3);
  EXPECT_FLOAT_EQ(list->percent().y, 100);
}

TEST_F(TalkTest, ServerPushesAreReadAndRunAcross) {
  const auto push = [this](const char* text) { server.send(0, ProtocolReceive::PUSH_SYS, text), pass(0.1); };
  const int before = count(ChannelType::SYSTEM);
  push("no json"), push("{\"infotype\": 2, \"sdata\": 5}"), push("{\"infotype\": 0}");
  EXPECT_EQ(count(ChannelType::SYSTEM), before);
  push(R"({"infotype": 5, "msg": "[7, {\"type\": 3, \"uname\": \"云长\"}]"})");
  EXPECT_TRUE(says("欢迎云长加入我国！"));
  push(R"({"infotype": 1, "sdata": 1700003705, "msg": 30})");
  EXPECT_EQ(Chat::lines(ChannelType::SYSTEM).back().message.text(), "服务器将于1小时1分钟内停服更新,时间约30分钟.请各位主公见谅");
  server.send(0, ProtocolReceive::PUSH_USER, "thirdpay_mol_123_500");
  pass(0.1);
  EXPECT_EQ(sent("logMolPay"), Json::array({123}));
}

TEST_F(Stage, MadeUpPlayersTalkAndAnswer) {
  enterCity();
  EXPECT_GT(Chat::lines(ChannelType::COUNTRY).size(), 8u);
  EXPECT_TRUE(std::ranges::none_of(Chat::lines(ChannelType::COUNTRY), [](const Chat::Line& line) { return line.message.speaker().state() == 2; }));
  int shared = 0;
  for (const Chat::Line& line : Chat::lines(ChannelType::COUNTRY))
    if (line.message.type() > 100) ++shared, openLink(line.message, part("btn_chat")), pass(0.5);
  EXPECT_EQ(shared, 2);                                    // a hero and a jewel, as they are
  EXPECT_TRUE(isShow("HeroDetail") && isShow("HeroStarTip"));
  DialogManager.closeAllDialog();
  showDialog("ChatUI");
  part("edit").text("有人吗？");
  tap("btn_do_send");
  pass(0.2);
  EXPECT_EQ(Chat::lines(ChannelType::COUNTRY).back().message.speaker().uid(), 1001);
  pass(10);
  EXPECT_GT(Chat::lines(ChannelType::COUNTRY).back().message.speaker().uid(), 2000);
  tap("btn_title");
  tap("btn_channel_10000");
  pass(0.3);
  part("edit").text("各服的英雄，久仰");
  tap("btn_do_send");
  pass(0.2);
  ASSERT_FALSE(Chat::lines(ChannelType::CROSS).empty());
  EXPECT_EQ(Chat::lines(ChannelType::CROSS).back().message.speaker().uid(), 1001);
  logIn("beginner");
  enterCity();
  showDialog("ChatUI");
  EXPECT_TRUE(says("主公等级30级可进行聊天"));
  tap("btn_do_send");
  EXPECT_TRUE(says("主公等级30级才能进行聊天"));
}

}  // namespace
