// What those who run the servers tell the player.
#include <httplib.h>

#include <thread>

#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/shell/game_ui.h"
#include "tests/login/login_stage.h"

namespace {

class News : public Stage {
 protected:
  News() {
    setenv("no_proxy", "127.0.0.1", 1);
    web.set_keep_alive_max_count(1);                       // or its end waits for the connections
    web.Post("/gamemain/server_list.php", [this](const httplib::Request& request, httplib::Response& reply) {
      const bool asksNews = request.get_param_value("func") == "servernews";
      if (asksNews) ++asked;
      reply.set_content(asksNews ? news : "", "text/plain");
    });
    machine().operations["getMainServer"] = [port = web.bind_to_any_port("127.0.0.1")](const Json&) {
      return Json(fmt::format("http://127.0.0.1:{}", port));
    };
    thread = std::thread([this] { web.listen_after_bind(); });
  }
  ~News() override {
    web.stop();
    thread.join();
  }

  std::string news;
  std::atomic<int> asked = 0;                              // for them

 private:
  httplib::Server web;
  std::thread thread;
};

TEST_F(News, IsReadWhateverTheWebSays) {
  enterCity();
  constexpr std::pair<const char*, const char*> kCases[] = {
      {R"({"news": [{"news": "先"}, {"news": "#1后#"}]})", "后"}, {R"({"news": []})", "暂无系统公告"}, {R"({"else": 1})", "获取服务器公告失败"}};
  for (const auto& [reply, read] : kCases) {
    news = reply;
    showDialog("ServerNotice");
    until([&, words = read] { return bool(says(words)); });
    EXPECT_FALSE(says("先")) << "only the latest shows";
    tap("btn_notice_close");
  }
}

TEST_F(News, TellsWhenARestingServerOpensAgain) {
  news = R"({"news": [{"news": "先"}, {"news": "后\n一行"}]})";
  enterCity();
  answer("getRandName", Json());
  for (const int64_t opens :
       {getSvcTime() + 3600, int64_t{90061}}) {   // or the seconds until then. Questions under way come back one after the other
    ask(session(), Request("getRandName"));
    pass(0.1);
    server.send(server.asked().back().index, ProtocolReceive::ERROR, fmt::format(R"([-3, {{"value": {}}}])", opens));
    pass(0.1);
  }
  EXPECT_TRUE(says(" 1D:01:01:01"));
  until([this] { return bool(says("先")); });
  EXPECT_TRUE(says("后\n一行"));
  EXPECT_EQ(asked, 1);
  tap("img_top");
  until([this] { return bool(says("获取服务器列表失败")); });
  tell(Tell::Window, runs("!"));                           // whatever else he is told, it comes back: there is no other way on
  tap("btn1");
  until([this] { return bool(says("获取服务器列表失败")); });
  EXPECT_FALSE(isShow("UpdateNotice"));
}

TEST_F(LoginStage, AServerThatRestsSaysSoAtTheLogin) {
  enterAccount("rich");
  choose();
  server.rest(getSvcTime() + 3600);
  tap("login_button");
  until([this] { return isShow("UpdateNotice"); });
  EXPECT_TRUE(says("服务器维护中，预计01:00:00") || says("服务器维护中，预计00:59:"));
  tap("scv_notice");
  until([this] { return !isShow("UpdateNotice") && says("进入游戏"); });
}

TEST_F(Stage, TheNextClientIsFetchedFromTheWebOnly) {
  std::string opened;
  machine().open = [&](const std::string& address) { return opened = address, [] { return true; }; };
  Json offer = Json::parse(R"({"is_open": 1, "reward": "10|500,13003|2", "address": "file:///etc/passwd"})");
  offer.set("open_ts", getSvcTime() - 9), offer.set("open_ts2", getSvcTime() + 60);
  answer("getActivityForce", [&](const Json&) { return ok(offer); });
  enterCity();
  pass(1);
  EXPECT_TRUE(says("元宝x500") && says("12小时加速x2"));
  tap("btn_download");
  EXPECT_EQ(opened, "");
  offer.set("address", "https://next.example");
  DialogManager.closeAllDialog();
  GameUI::changeClient();
  pass(0.5);
  tap("btn_download");
  EXPECT_EQ(opened, "https://next.example");
}

}  // namespace
