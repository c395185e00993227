// The frame of full-screen dialogs, pages on small devices, and what is made ready ahead.
#include <filesystem>

#include "engine/data/files.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/net/pushes.h"
#include "game/platform/config.h"
#include "game/shell/developer_tools.h"
#include "game/shell/texture_manager.h"
#include "game/ui/red_point.h"
#include "tests/stage.h"

namespace {

class Asked : public Dialog {
  void open(const Args& args) override { title({args.el(1)}); }
};
const DialogEntry<Asked> help{"ProbeHelp", {.layout = "Kit", .title = "帮助{1}", .help = 8016}};
const DialogEntry<Asked> page{"ProbePage", {.layout = "item_cell", .host = Host::Page}};

TEST_F(Stage, TheTitleBarTakesTheButtonsOfItsDialog) {
  showDialog("ProbeHelp", 3);
  EXPECT_EQ(text("lbl_title_com"), "帮助3");
  const Widget bar = part("img_bottom_com");
  EXPECT_TRUE(bar.has("btn_4"));
  EXPECT_EQ(part("btn_3").place().x, 542);
  tap("btn_help");
  EXPECT_TRUE(isShow("ModHelpAct"));                       // a page about an activity
  tap("btn_close"), tap("btn_close");
  EXPECT_FALSE(isShow("ProbeHelp"));
}

TEST_F(Stage, ASmallDeviceGivesClosedPagesBack) {
  ActivityManager.releaseClosed(true);
  ActivityManager.showDialog("ProbePage");
  ActivityManager.closeAllDialog();
  EXPECT_FALSE(ActivityManager.getDialogByName("ProbePage"));
  ActivityManager.releaseClosed(false);
  ActivityManager.showDialog("ProbePage");
  ActivityManager.closeAllDialog();
  EXPECT_TRUE(ActivityManager.getDialogByName("ProbePage"));
}

TEST_F(Stage, DevelopersSeeThePicturesAndWalkThroughTheDialogs) {
  Config::ENABLE_MEM_DEBUG = true;
  showTools();
  Config::ENABLE_MEM_DEBUG = false;
  for (const bool isLogged : {false, true}) {
    Config::MEM_USAGE_LOG = isLogged;
    tap("btn_info");
    EXPECT_TRUE(says(" pictures, "));
    EXPECT_EQ(std::filesystem::exists(Files::writable("mem.txt")), isLogged);
    tap("btn_close");
  }
  Config::MEM_USAGE_LOG = false;
  tap("btn_test");
  ASSERT_EQ(DialogManager.order().size(), 1u);
  const std::string first = DialogManager.order().back()->name();
  pass(2.1);
  ASSERT_EQ(DialogManager.order().size(), 1u);
  EXPECT_NE(DialogManager.order().back()->name(), first);
}

TEST_F(Stage, OnlyTheLastPreloadIsAnsweredAndALogoutEndsIt) {
  std::string notes;
  Config::LOAD_TEXTURE_VERSION.clear();                    // an earlier test may have loaded a game
  TextureManager::preload([&] { notes += "first "; });
  renewSession();
  pass(2);
  TextureManager::preload([&] { notes += "second "; });
  TextureManager::preload([&] { notes += "third "; });
  pass(2);
  EXPECT_EQ(notes, "third ");
  TextureManager::preload([&] { notes += "at once"; });
  EXPECT_EQ(notes, "third at once");
}

TEST_F(Stage, ARedPointAsksAgainOnItsEvents) {
  showDialog("ProbeHelp");
  Scope scope;
  int count = 0;
  redPoint(scope, part("tab_1"), {EventName::RESOURCE_UPDATE}, [&] { return count; });
  const auto shown = [&] { return part("tab_1").has("lbl_count") ? part("tab_1")["lbl_count"].text() : ""; };
  EXPECT_EQ(shown(), "");
  for (const auto& [now, says] : {std::pair{-1, "!"}, {7, "7"}, {120, "99+"}}) {
    count = now;
    EventCenter::dispatchEvent(EventName::RESOURCE_UPDATE);
    EXPECT_EQ(shown(), says);
  }
  count = 0;
  EventCenter::dispatchEvent(EventName::RESOURCE_UPDATE);
  EXPECT_FALSE(part("tab_1")["red_point"].shown());
}

}  // namespace
