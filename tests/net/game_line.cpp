// The line to the game server, against the local game.
#include <random>

#include "engine/time.h"
#include "game/core/game_state.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/net/connect_manager.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/net/traffic.h"
#include "tests/stage.h"

namespace {

class GameLine : public Stage {
 protected:
  GameLine() {
    ConnectManager::create([this] { heard += "reconnect "; });
    session().on(EventName::GAME_SOCKET_CLOSE, [this](const Json& event) { reason = event["reason"].text(); });
  }
  void question(const char* command, Wait wait = Wait::Quiet) {
    ask(session(), Request(command).wait(wait).ended([this, command](bool ok) { heard += fmt::format("{}:{} ", command, ok); }));
  }
  int indexOf(std::string_view command) {
    Sockets::update();
    return std::ranges::find(server.asked(), command, &server::LocalGame::Question::command)->index;
  }
  std::string taken() { return std::exchange(heard, {}); }
  std::string heard, reason;
  const Leaves noted{[this] { heard += "logout "; }};
};

}  // namespace

TEST_F(GameLine, RepliesFindTheirQuestions) {
  for (const char* command : {"a", "b", "c"}) {
    answer(command, Json());
    question(command, Wait::Block);
  }
  const int a = indexOf("a"), b = indexOf("b"), c = indexOf("c");
  pass(4);
  EXPECT_TRUE(part("shield").node());
  EXPECT_TRUE(isShow("Loading"));
  for (const int index : {c, a, c}) server.send(index, ProtocolReceive::GAME, "[1]");
  server.send(b, ProtocolReceive::ERROR, "[5, \"closed\"]");
  pass(0.1);
  EXPECT_EQ(taken(), "c:true a:true b:false ");
  EXPECT_FALSE(part("shield").node());
  EXPECT_FALSE(isShow("Loading"));
  EXPECT_EQ(takeErrors().size(), 1u) << "one report for all that came in the wrong order";
  question("d");
  pass(0.1);
  EXPECT_EQ(taken(), "d:true ");
  answer("e", Json());
  question("e");
  pass(0.1);
  server.send(indexOf("e"), ProtocolReceive::ERROR, "[-3, {\"value\": 3600}]");
  pass(0.1);
  EXPECT_EQ(taken(), "e:false ");
  EXPECT_TRUE(says("服务器维护中"));
}

TEST_F(GameLine, BrokenFramesAreBorne) {
  std::mt19937 random(1);
  const auto noise = [&] {
    std::string bytes;
    for (int size = static_cast<int>(random() % 300); size > 0; --size) bytes += static_cast<char>(random());
    return bytes;
  };
  const std::string deep = std::string(10'000, '[') + std::string(10'000, ']');
  answer("a", Json());
  for (const int opcode : {1000, 1010, 1021, 1100, 2000, 2010, 2011, 2012, 0, -5, 77}) {
    question("a");
    for (const std::string& text : {noise(), noise(), deep, std::string("{}"), std::string("[]"), std::string("[14]"), std::string("[[[7]]]")})
      server.send(static_cast<int>(server.asked().size()), opcode, text);
    pass(0.1);
  }
  takeErrors();
  taken();
  question("b");
  pass(0.1);
  EXPECT_EQ(taken(), "b:true ");
}

TEST_F(GameLine, AWatcherSeesAllFramesButNoSecret) {
  std::string seen;
  Traffic::watch([&](const Traffic::Frame& frame) {
    constexpr const char* kWays[] = {">", "<", "closed"};
    EXPECT_EQ(frame.bytes > 0, frame.way != Traffic::Way::Closed);
    seen += fmt::format("{}{} {} {}{};", kWays[static_cast<int>(frame.way)], frame.name, frame.text, frame.served, frame.secret ? " secret" : "");
  });
  const auto taken = [&] { return std::exchange(seen, {}); };
  answer("a", Json());
  ask(session(), Request("a", 7));
  pass(0.5);
  EXPECT_EQ(taken(), R"(>a [100,"a","[7]"] -1;)");
  ByteArray2 reply;
  reply.writeInt(indexOf("a")).writeInt(ProtocolReceive::GAME).writeStringUInt("[1]").writeInt(60);
  MessageHandler::onMessageReceived(reply);
  EXPECT_EQ(taken(), "<a [1] 60;");
  push(14, "1,2");
  EXPECT_EQ(taken(), R"(< [14,"1,2"] -1;)");

  answer("lock", Json::array({1, "plum"}));
  ask(session(), Request("lock", "plum").secret());
  pass(0.1);
  EXPECT_EQ(taken(), ">lock  -1 secret;<lock  -1 secret;");
  server.send(999, ProtocolReceive::GAME, "[1, \"plum\"]");
  pass(0.1);
  EXPECT_EQ(taken(), "<  -1 secret;") << "nobody waits for it, so it may be anything";
  EXPECT_EQ(takeErrors().size(), 1u);
  GameSocket::send(ProtocolSend::LOGIN, Json::array({"name", "plum"}));
  EXPECT_EQ(taken(), ">nil  -1 secret;");
  GameSocket::close("", true);
  EXPECT_EQ(taken(), "closed  -1;");
}

TEST_F(GameLine, ASilentServerEndsTheLine) {
  answer("never", Json());
  pass(200);
  EXPECT_EQ(reason, "") << "a quiet line beats";
  question("never", Wait::Block);
  pass(60);
  question("never");
  pass(8);
  EXPECT_EQ(taken(), "");
  pass(5);
  EXPECT_EQ(reason, "<50>服务器响应超时:never");
  EXPECT_EQ(taken(), "never:false never:false ");
  tell(Tell::Window, runs("a notice"));
  EXPECT_FALSE(says("和服务器连接已断开"));
  tap("btn1");
  pass(0.5);
  EXPECT_TRUE(says("和服务器连接已断开[<50>服务器响应超时:never]"));
  tap("btn1");
  pass(kUpdate);
  EXPECT_EQ(taken(), "logout ");
  question("refused");
  pass(0.1);
  EXPECT_EQ(taken(), "refused:false ");
}

TEST_F(GameLine, AQuestionThatNoFrameHoldsEndsTheLine) {
  Json texts = Json::array();
  for (int i = 0; i < 300; ++i) texts.add(std::string(0xffff, 'a'));
  GameSocket::send(ProtocolSend::LOGIN, texts);
  EXPECT_EQ(reason, "网络请求发送失败: 数据过长");
  EXPECT_EQ(takeErrors().size(), 1u);
}

TEST_F(GameLine, AnUnansweredHeartBeatEndsTheLine) {
  server.beat(false);
  pass(146);
  EXPECT_EQ(reason, "");
  pass(6);
  EXPECT_EQ(reason, "心跳失败：服务器长时间无响应");
}

TEST_F(GameLine, PushesWaitForTheSession) {
  std::string order;
  session().on(EventName::RESOURCE_UPDATE, [&](const Json& payload) { order += payload.text() + " "; });
  session().on(EventName::ITEMS_UPDATE, [&](const Json& payload) { order += payload.el(2).text() + " "; });
  session().on(EventName::POS_MAP, [&](const Json& payload) { order += payload ? "something " : "nothing "; });
  const auto pushes = [this] {
    server.push(14, "1,2");
    server.push(52, "[7, 8]");
    server.push(5, 1);
    server.push(14);
  };
  pushes();
  pass(0.1);
  EXPECT_EQ(std::exchange(order, {}), "1,2 8 nothing ");
  EXPECT_EQ(takeErrors().size(), 1u);

  setGameState(GameState::LOADING);
  for (int i = 0; i < 2000; ++i) server.push(14, i);
  pass(0.1);
  EXPECT_EQ(order, "");
  setGameState(GameState::IN_GAME);
  MessageHandler::dispatchBuffer();
  EXPECT_TRUE(order.starts_with("0 1 2 ") && order.ends_with(" 1998 1999 "));
}

TEST_F(GameLine, TriesToConnectFourTimes) {
  ConnectManager::disconnect("", true);
  const auto connect = [this](const std::string& address) {
    ConnectManager::connect(session(), address, [this] { heard += "open "; }, [this](int, const std::string&) { heard += "failed "; });
  };
  connect("here:none");
  pass(2.9);
  EXPECT_EQ(taken(), "");
  EXPECT_TRUE(isShow("Loading"));
  pass(0.5);
  EXPECT_EQ(taken(), "failed ");
  EXPECT_FALSE(isShow("Loading"));
  connect("here:none");
  pass(0.5);
  ConnectManager::disconnect("", true);
  pass(5);
  connect(server.address());
  pass(0.2);
  connect(server.address());
  EXPECT_EQ(taken(), "open open ") << "the same line is open already";
}

TEST_F(GameLine, LongStaysInTheBackgroundReconnect) {
  const struct {
    const char* system;
    std::string_view state;
    int away;
    const char* outcome;
  } cases[] = {{"android", GameState::IN_GAME, 1680, "refresh "}, {"android", GameState::IN_GAME, 1681, "reconnect "},
               {"android", GameState::LOADING, 1681, "logout "},  {"android", GameState::LOGIN, 1681, ""},
               {"ios", GameState::IN_GAME, 1, "reconnect "},      {"ios", GameState::LOGIN, 1, "logout "}};
  session().on(EventName::PROCESS_ACTIVE, [this](const Json&) { heard += "refresh "; });
  for (const auto& each : cases) {
    logIn("rich");
    machine().kind = each.system;
    setGameState(each.state);
    EventCenter::dispatchEvent(EventName::PROCESS_DEACTIVE);
    Time::advance(each.away);
    EventCenter::dispatchEvent(EventName::PROCESS_ACTIVE, Json::map({{"realActive", true}}));
    pass(kUpdate);
    EXPECT_EQ(taken(), each.outcome) << each.system << " " << each.state << " " << each.away;
  }
}

// The server has closed the line meanwhile, which may show before the player is back, or only when he asks something.
TEST_F(GameLine, WhoHasLostItInALongAbsenceGetsAnother) {
  constexpr int kShort = 1600, kLong = 1700;
  const auto leave = [] { EventCenter::dispatchEvent(EventName::PROCESS_DEACTIVE); };
  const auto come = [] { EventCenter::dispatchEvent(EventName::PROCESS_ACTIVE, Json::map({{"realActive", true}})); };
  const auto lose = [] { GameSocket::close("gone"); };
  const auto sleep = [](int seconds) { return [seconds] { Time::advance(seconds); }; };
  const struct {
    const char* what;
    std::vector<Fn> course;
    const char* outcome;
    bool isTold;
  } kCases[] = {{"lost on waking, before he is back", {leave, sleep(kLong), lose, come}, "reconnect ", false},
                {"lost while he was away for a little", {leave, sleep(kShort), lose, come}, "", true},
                {"asleep under his eyes", {sleep(kLong), lose}, "reconnect ", false},
                {"asleep for a little", {sleep(kShort), lose}, "", true},
                {"a dead line that tells late", {sleep(kLong), [this] { pass(75); }, lose}, "reconnect ", false},
                {"long after he has come back", {sleep(kLong), [this] { pass(100); }, lose}, "", true},
                {"the screen was locked on waking", {sleep(kLong), leave, lose, sleep(60), come}, "reconnect ", false},
                {"the new one breaks, too", {sleep(kLong), lose, lose}, "reconnect ", true},
                {"the new one breaks as soon as he is back", {leave, sleep(kLong), come, lose}, "reconnect ", true}};
  for (const auto& [what, course, outcome, isTold] : kCases) {
    SCOPED_TRACE(what);
    renewSession();
    ConnectManager::create([this] { heard += "reconnect "; });
    logIn("rich");
    setGameState(GameState::IN_GAME);
    pass(1.1);
    for (const Fn& step : course) step();
    pass(0.1);
    EXPECT_EQ(taken(), outcome);
    EXPECT_EQ(static_cast<bool>(says("和服务器连接已断开[gone]")), isTold);
  }
}
