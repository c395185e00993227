// The developers' console, and what it shows: long texts, outlines, the time of an update.
#include <filesystem>

#include "engine/data/files.h"
#include "engine/data/store.h"
#include "engine/draw/canvas.h"
#include "engine/host/audio.h"
#include "engine/time.h"
#include "game/config/lookups.h"
#include "game/core/session.h"
#include "game/heroes/marches.h"
#include "game/platform/config.h"
#include "game/platform/version_manager.h"
#include "game/player/lord.h"
#include "game/shell/developer_tools.h"
#include "game/shell/game_ui.h"
#include "game/ui/message_manager.h"
#include "game/world/world.h"
#include "tests/stage.h"

namespace {

class ConsoleTest : public Stage {
 protected:
  void run(const char* lines) {
    part("input").text(lines);
    tap("Button_run");
    pass(0.3);
  }
};

TEST_F(ConsoleTest, TheChatOpensItByTheWordOfTheBuild) {
  enterCity();
  const auto say = [this](const char* text) {
    showDialog("ChatUI");
    part("edit").text(text);
    tap("btn_do_send");
    pass(0.1);
    return isShow("TestInGame");
  };
  EXPECT_FALSE(say("openthegat")) << "without a setting there is none";
  setenv("KELVORA_CHAT_CONSOLE", "openthegat", 1);
  EXPECT_FALSE(say("") || say("OpenTheGat"));
  EXPECT_TRUE(say("openthegat"));
  tap("Button_hide");
  EXPECT_FALSE(part("Button_run"));
  tap("Button_show");
  EXPECT_TRUE(part("Button_run"));
  hostOf(Host::Alert).closeDialogByName("TestInGame");
  machine().kind = "android";
  EXPECT_FALSE(say("openthegat")) << "on a phone it is a word like any other";
  unsetenv("KELVORA_CHAT_CONSOLE");
}

TEST_F(ConsoleTest, EachLineIsAnOrder) {
  enterCity();
  openDialog("TestInGame");
  std::string heard;
  session().on({"probe"}, [&](const Json& detail) { heard += detail.write(); });
  run("event probe {\"a\": 1}\n\n  event   probe\nset probe a b");
  EXPECT_EQ(heard, "{\"a\":1}null");
  EXPECT_EQ(store().get("probe"), "a b");
  answer("getProbe", [](const Json& arguments) { return Json::array({1, arguments}); });
  run("ask getProbe [5, \"b\"]");
  EXPECT_EQ(sent("getProbe"), Json::array({5, "b"}));
  EXPECT_TRUE(says("getProbe: [") && says("\"b\""));
  run("show DebugText [\"one\\n\\ntwo\"]\ngo MapModNext");
  EXPECT_TRUE(says("one\n") && says("two\n"));
  EXPECT_EQ(GameUI::getCurUIName(), "MapModNext");
  run("outline btn_close\noutline btn_close");
  constexpr int64_t kOutline = 17224;
  EXPECT_EQ(std::ranges::count(part("btn_close").node()->children(), kOutline, &Node::tag), 1) << "the second takes the place of the first";
  EXPECT_TRUE(says("btn_close: 240 x 78"));

  const struct {
    const char *line, *says;
  } kWrong[] = {{"dance", "第1行: 没有这个指令"},          {"set probe 1\nshow", "第2行: 用法: show NAME [json]"},
                {"show Nothing", "没有窗口叫Nothing"},     {"show DebugText [", "不是合法的json"},
                {"event nobody", "没有人监听事件nobody"},  {"guide nonsense", "引导脚本有误"},
                {"go DebugText", "没有主界面叫DebugText"}, {"outline nothing", "没有控件叫nothing"}};
  for (const auto& [line, words] : kWrong) {
    run(line);
    EXPECT_TRUE(says(words)) << line;
  }
}

TEST_F(ConsoleTest, TriesWhatTheKitHas) {
  enterCity();
  showDialog("Kit");
  openDialog("TestInGame");
  for (const char* look :
       {"shadow", "outLiner", "normal", "title", "green", "forward", "upAndDown", "flashIn", "jumpIn", "jump", "stack", "count", "hold", "tips"})
    run(fmt::format("look light_1 {}", look).c_str());
  EXPECT_TRUE(part("light_1")["light_around2"] && part("light_1")["forward"] && part("info_tip_2"));
  run("look light_1 dance");
  EXPECT_TRUE(says("可用的有： shadow"));

  SoundPlayer::create();
  std::string heard;
  Audio::listen([&](std::string_view file) { heard += file; });
  run("sound harvest_coin\nsound none");
  Audio::listen([](std::string_view) {});
  EXPECT_TRUE(heard.ends_with("res/sound/harvest_coin.mp3"));
  EXPECT_TRUE(says("没有声音叫none"));

  run("try notices\ntry nonotices");
  pass(10.5);
  EXPECT_EQ(times("getNotice"), 0);
  run("try zoom\ntry message\ntry letters\ntry qr\ntry qr\ntry question\ntry inform\ntry notices\ntry notices");
  EXPECT_TRUE(isShow("InfoWindow"));
  EXPECT_EQ(part("qr").size(), (Size{200, 200}));
  pass(10.5);
  EXPECT_TRUE(MessageManager::isBroadcasting());
  pass(10);
  EXPECT_EQ(times("getNotice"), 1) << "while one runs it doesn't ask";
  run("try guide");
}

TEST_F(ConsoleTest, PutsMadeUpLandsAndMarchesOnTheMap) {
  enterCity();
  openDialog("TestInGame");
  const Spot home = Spot::of(Uinfo::getCastleId());
  run("go MapModNext");
  pass(1);
  run(fmt::format("lands {}|{},{}|{} 301\nmarches\ntry map", home.x + 1, home.y, home.x + 2, home.y).c_str());
  const Land* const land = World::landAt({home.x + 2, home.y});
  ASSERT_TRUE(land);
  EXPECT_EQ(land->castleId().whole(), 1000000 + (home.x + 2) * 1000 + home.y);
  EXPECT_EQ(marches().size(), 3);
  EXPECT_EQ(part("updateWithClean").text(), "updateWithClean");
  run("lands 3|4 7");
  EXPECT_TRUE(says("没有这种土地: 7"));
}

TEST_F(ConsoleTest, SwitchesThatOnlyDevelopersTurn) {
  enterCity();
  openDialog("TestInGame");
  const auto logged = [this](const char* words) {
    return std::ranges::any_of(takeLog(), [words](const std::string& line) { return line.find(words) != std::string::npos; });
  };
  run("config\nswitch EVENT_DEBUG\nswitch COMMAND_DEBUG");
  EXPECT_FALSE(says("send: getServerCfg") || logged("[EVENT]"));
  run("config\nswitch COMMAND_DEBUG");
  session().on({"probe"}, [](const Json&) {});
  EXPECT_TRUE(says("send: getServerCfg") && logged("[EVENT]add probe"));
  run("switch EVENT_DEBUG");
  run("switch nothing");
  EXPECT_TRUE(says("MEM_USAGE_LOG"));
}

TEST_F(ConsoleTest, OrdersLookAfterTheClient) {
  enterCity();
  openDialog("TestInGame");
  answer("getServerCfg", Json::parse(R"([1, {"cfg_item": [{"itemid": 11001, "name": "试炼"}]}])"));
  run("config");
  EXPECT_EQ(ConfigData::getItemName(11001), "试炼");
  ASSERT_TRUE(Files::write("db/game.db", "old"));
  run("deletedb\nscramble ab");
  EXPECT_FALSE(std::filesystem::exists(Files::writable("db")));
  EXPECT_TRUE(says("YWI="));                               // without a key it is Base64
  run("version");
  EXPECT_TRUE(says(VersionManager::getVersion()));
  answer("checkUpdate", ok(1));
  run("version\nbutton 100,300 set probe often");
  EXPECT_TRUE(says("发现新版本"));
  tap("Button_hide");
  tap("set probe often");
  EXPECT_EQ(store().get("probe"), "often");
}

TEST_F(Stage, TheProfilerSharesOutTheTimeOfAnUpdate) {
  struct Slow : Node {
    void draw(Canvas&) override { Time::advance(0.005); }
  };
  running.scene()->add(make<Slow>());
  session().every(0, [] { Time::advance(0.002); });
  Config::ENABLE_PROFILING = true;
  showTools();
  Config::ENABLE_PROFILING = false;
  Canvas canvas;
  for (const double start = Time::processor(); Time::processor() < start + 5 && text("lbl_draw") == "draw";) {
    running.paint(canvas);
    running.update();
  }
  EXPECT_EQ(text("lbl_draw"), "draw: 5.00");
  EXPECT_EQ(text("lbl_event"), "event: 0.00");
  EXPECT_TRUE(text("lbl_scheduler").ends_with("/2.00")) << text("lbl_scheduler");
  EXPECT_EQ(text("lbl_world_widget"), "worldWidget: 0");
}

}  // namespace
