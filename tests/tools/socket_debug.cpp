// The overlay of the line to the game server.
#include "engine/ui/label.h"
#include "engine/ui/list_view.h"
#include "game/core/game_state.h"
#include "game/net/game_socket.h"
#include "game/platform/config.h"
#include "game/platform/user.h"
#include "game/shell/developer_tools.h"
#include "tests/login/login_stage.h"

namespace {

using Traffic::Frame, Traffic::Way;

struct Switched {                                          // the overlay, for one test
  Switched() {
    Config::ENABLE_SOCKET_DEBUG = true;
    showTools();
  }
  ~Switched() { Config::ENABLE_SOCKET_DEBUG = false; }
};

class SocketDebug : public Stage {
 protected:
  std::shared_ptr<ListView> list() const { return part("detail").as<ListView>(); }
  const Label& record(size_t fromLast) const { return dynamic_cast<const Label&>(*list()->item(list()->items().size() - fromLast)); }
  const Switched on;
};

TEST_F(SocketDebug, EachFrameHasATitleAndItsData) {
  constexpr Color kGreen{0, 255, 0}, kCyan{0, 255, 255}, kOrange{228, 136, 80}, kRed{255, 0, 0};
  const std::string large = "[\"" + std::string(5000, 'a') + "\"]";
  const struct {
    Frame frame;
    const char *title, *data;
    Color color;
  } kCases[] = {
      {{Way::Sent, 100, 7, "a", 30, 0, 0, -1, false, "[7]"}, "send[7][a][30b]：", "7", kGreen},
      {{Way::Received, 1100, 7, "a", 900, 320, 0.08, -1, false, "[1]"}, "recv[7][a][320b|900b][80ms][64%]：", "1", kCyan},
      {{Way::Received, 1100, 7, "a", 200, 50, 0.08, 49, false, "[1]"}, "[80(49+31)ms]", "1", kCyan},
      {{Way::Received, 1100, 7, "a", 200, 50, 0.08, 50, false, "[1]"}, "[80(50+30)ms]", "1", kOrange},
      {{Way::Received, 1100, 7, "a", 200, 50, 0.08, -1, false, "[1"}, "recv[7][a][200b][80ms][ERROR]：", "[1", kRed},
      {{Way::Received, 1100, 7, "a", 5008, 50, 0.08, -1, false, large}, "[a]", "aaa ...and more ", kCyan},
      {{Way::Received, 1100, 7, "a", 200, 50, 0.08, -1, true, "[1]"}, "[a]", "******", kCyan},
  };
  for (const auto& [frame, title, data, color] : kCases) {
    Traffic::tell(frame);
    EXPECT_NE(record(2).text().find(title), std::string::npos) << record(2).text();
    EXPECT_NE(record(1).text().find(data), std::string::npos) << record(1).text();
    EXPECT_EQ(record(2).style().color, color) << title;
    EXPECT_FALSE(record(1).visible());
  }
  tap("btn_2");
  EXPECT_EQ(text("btn_2"), "详情(1)");
  EXPECT_TRUE(record(1).visible());
  tap("btn_3");
  EXPECT_TRUE(list()->items().empty());
}

TEST_F(SocketDebug, TheLogIsCutAndWhoReadsStaysThere) {
  const auto add = [](int index) { Traffic::tell({.way = Way::Sent, .index = index, .name = "a", .text = "[7]"}); };
  for (int index = 1; index <= 500; ++index) add(index);
  pass(kUpdate);
  EXPECT_EQ(list()->percent().y, 100);
  list()->jumpTo({0, 50});
  const auto top = [this] {                                // the first title that shows
    for (const NodePtr& item : list()->items())
      if (item->visible() && list()->shows(*item)) return dynamic_cast<const Label&>(*item).text();
    return std::string();
  };
  const std::string before = top();
  for (int index = 501; index <= 503; ++index) add(index);
  pass(kUpdate);
  EXPECT_EQ(top(), before);
  EXPECT_EQ(list()->items().size(), 1000u);
  EXPECT_NE(dynamic_cast<const Label&>(*list()->item(0)).text().find("send[4][a]"), std::string::npos);
  tap("btn_4");
  EXPECT_EQ(text("btn_4"), "半屏");
  EXPECT_EQ(list()->size().width, list()->item(0)->size().width);
  EXPECT_EQ(top(), before);
  list()->jumpTo({0, 100});
  tap("btn_4");
  EXPECT_EQ(list()->percent().y, 100);
}

TEST_F(SocketDebug, TellsHowTheLineStands) {
  ask(session(), Request("a"));
  push(14, "1,2");
  pass(1);
  EXPECT_TRUE(says("状态：已连接, 耗时 "));
  EXPECT_TRUE(says("已发送：1条/") && says("已接收：2条/"));
  GameSocket::close("", true);
  pass(1);
  EXPECT_TRUE(says("状态： 未连接"));
  EXPECT_FALSE(says("已发送："));
}

struct SecretLogin : LoginStage {
  const Switched on;
};
TEST_F(SecretLogin, NoPasswordIsEverShown) {
  tap("btn_2");
  const Widget overlay = part("socket_debug").hide();      // it lies over the way into the game
  login("rich");
  until([] { return getGameState() == GameState::IN_GAME; });
  overlay.show();
  ask(session(), Request("setUserLock", "", kPassword).secret());
  pass(0.3);
  EXPECT_TRUE(says("[loginAccount]") && says("******"));
  EXPECT_FALSE(says(kPassword));
  EXPECT_FALSE(says(User::uidkey));
  for (const std::string& line : takeLog()) EXPECT_EQ(line.find(kPassword), line.npos) << line;
}

}  // namespace
