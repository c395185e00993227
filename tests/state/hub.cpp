// The hub of the state and what stands nearest to it: building, log, notice.
#include "engine/time.h"
#include "engine/ui/scroll_view.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/player/kept.h"
#include "game/player/player_events.h"
#include "game/state/state_info.h"
#include "tests/stage.h"

namespace {

struct StateHubTest : Stage {
  StateHubTest() { enterCity(); }
  void tapWay(const char* row, int number) {
    tap(cell(row, number)["btn_icon"]);
    pass(0.3);
  }
};

TEST_F(StateHubTest, LeadsOnFromTheLevelsThatOpenIt) {
  showDialog("StateManager");
  tapWay("list_btn_2", 4);
  EXPECT_TRUE(isShow("StateLog"));
  DialogManager.closeDialogByName("StateLog");
  const auto honourCalls = [this] { return cell("list_btn_2", 2)["red_point"].shown(); };
  EXPECT_TRUE(honourCalls());

  changing(InfoType::PLAYER).set("ulevel", 44);
  changing(InfoType::STATE).set("2", Json::parse(R"({"lv": 2, "state_desc": "今夜子时，城下集合。"})"));
  pass(0.2);
  EXPECT_FALSE(honourCalls()) << "nothing calls to a closed door";
  tapWay("list_btn_1", 1);
  EXPECT_TRUE(says("主公等级Lv.45方可进入国家任务"));
  tap("btn1");
  tapWay("list_btn_2", 1);
  EXPECT_TRUE(says("国家等级Lv.3开放国家名将"));
  EXPECT_FALSE(part("pnl_task_info"));
}

TEST_F(StateHubTest, FetchesTheTasksForWhoGrowsUpToThem) {
  const auto rise = [&](int from, int to) {
    const int before = times("getStateTaskInfo");
    changing(InfoType::PLAYER).set("ulevel", to);
    EventCenter::dispatchEvent(EventName::PLAYER_LV_UP, Json::map({{"oldLv", from}, {"lv", to}}));
    pass(0.2);
    return times("getStateTaskInfo") - before;
  };
  EXPECT_EQ(rise(44, 45), 1);
  EXPECT_EQ(rise(46, 47), 0);
}

TEST_F(StateHubTest, IsBuiltForResourcesAndPrestige) {
  showDialog("StateManager");
  tap("btn_up_state");
  pass(0.3);
  EXPECT_TRUE(says("国家经验x960 个人威望x40"));
  const int64_t silver = getItemNum(SILVER), prestige = getItemNum(PRESTIGE);
  for (int built = 0; built < 3; ++built) {
    tap("btn_add");
    pass(0.4);
  }
  EXPECT_TRUE(says("今日建设次数已满"));
  EXPECT_EQ(getItemNum(PRESTIGE), prestige + 40 + 45 + 50);
  EXPECT_LT(getItemNum(SILVER), silver);
  tap("btn_close");
  pass(0.2);
  EXPECT_EQ(text("lbl_build"), "10次");
}

TEST_F(StateHubTest, CallsToBuildOnceADay) {
  constexpr double kDay = 86400;
  std::string calls;
  session().on(EventName::STATE_RED_POINT, [&](const Json& call) {
    if (call["type"].whole() == RED_POINT_TYPE::RED_STATE_BUILD) calls += call["hasRed"].flag() ? "on " : "off ";
  });
  Time::advance(kDay);
  pass(2);
  showDialog("StateDevelop");
  pass(0.3);
  EXPECT_TRUE(StateInfo::hasBuildStateRedPoint());
  tap("btn_add");
  pass(0.4);
  EXPECT_EQ(calls, "on off ");                             // the main screen hears of it
}

TEST_F(StateHubTest, SaysWhatTheNextBuildingTakes) {
  const std::string full = std::to_string(ConfigData::getFullExpOfState(9));
  const struct {
    std::string record;                                    // what the server says of the state
    const char* says;
  } kCases[] = {{R"([1, {"lv": 9, "exp": )" + full + R"(}, 0, 0, {}, 0, 200, 50, 0, 0, 20])", "获得:个人威望x5\n"},
                {R"([1, {"lv": 9, "exp": 5}, 0, 0, {}, 0, 200, 50, 0, 0, 20])", "获得:国家经验x160 个人威望x5\n"},
                {R"([1, {"lv": 3, "exp": 5}, 10, 0, {}, 0, 200, 50, 0, 0, 20])", "消耗:今日建设次数已满\n今日国家可使用建设令数量（0/20）"},
                {R"([1, {"lv": 3, "exp": 5}, 0, 0, {}, 4, 200, 50, 0, 3, 20])", "消耗:国家建设令*4\n获得:国家经验x200 个人威望x50\n"},
                {R"([1, {"lv": 3, "exp": 5}, 0, 0, {}, 4, 200, 50, 0, 20, 20])", "获得:国家经验x60 个人威望x5\n今日国家可使用建设令已达上限"}};
  for (const auto& row : kCases) {
    answer("getStateBuildInfo", Json::parse(row.record));
    showDialog("StateDevelop");
    pass(0.3);
    EXPECT_TRUE(says(row.says)) << row.record;
    tap("btn_close");
    pass(0.1);
  }
  answer("getStateBuildInfo", Json::parse(R"([1, {"lv": 3, "exp": 5}, 0, 0, {}, 0, 200, 50, 0, 0, 20])"));
  changing(InfoType::RESOURCE) = Json::map();
  showDialog("StateDevelop");
  pass(0.3);
  tap("btn_add");
  pass(0.3);
  EXPECT_EQ(times("doStateBuild"), 0);                     // he is shown ways to more silver
}

TEST_F(StateHubTest, KeepsALog) {
  answer("getStateNoteByPage", [](const Json& asked) {
    const std::string inner = R"([101, {"type": 3, "uname": "听雨"}, {"type": 1, "value": 7}])";
    const auto line = [](const std::string& text) { return Json::map({{"msg", text}, {"ts", 1'700'000'000}}); };
    if (asked.el(2).whole() > 2) return Json::array({1, Json::array()});
    return asked.el(2).whole() == 1 ? Json::array({1, Json::array({line(inner), line("普通文字")})})
                                    : Json::array({1, Json::array({line("第二页")})});
  });
  showDialog("StateLog");
  pass(0.3);
  EXPECT_TRUE(says("听雨建设了国家，国家经验+7。"));
  EXPECT_TRUE(says("普通文字"));
  drag("log_list", {0, 500});
  pass(1);
  EXPECT_TRUE(says("第二页"));
  drag("log_list", {0, 500});
  pass(1);
  EXPECT_FALSE(says("第二页"));                               // beyond the last page
  for (const char* const before : {"第二页", "普通文字"}) {
    drag("log_list", {0, -500});
    pass(1);
    EXPECT_TRUE(says(before));
  }
}

TEST_F(StateHubTest, ShowsWhatTheKingWrites) {
  showDialog("StateManager");
  tap("img_state_notice");
  pass(0.2);
  part("text_input").text("123!!!");
  tap("btn_send");
  pass(0.2);
  EXPECT_TRUE(says("报告主公,请输入有意义的公告"));
  EXPECT_EQ(times("changeStateDesc"), 0);
  tap("btn1");
  pass(0.2);
  part("text_input").text("今夜设宴");
  tap("btn_send");
  pass(0.4);
  EXPECT_FALSE(isShow("StateNotice"));
  EXPECT_EQ(text("lbl_notice"), "今夜设宴");

  changing(InfoType::PLAYER).set("uchief", 2);             // no longer the king
  pass(0.2);
  EXPECT_FALSE(part("btn_notice"));
  tap("img_state_notice");
  pass(0.2);
  EXPECT_FALSE(isShow("StateNotice"));
}

TEST_F(StateHubTest, HasRoomForALongNotice) {
  changing(InfoType::Language) = 1;                        // the server translates it
  std::string notice;
  for (int line = 0; line < 20; ++line) notice += "各位将军带足兵马粮草";                // the longest that a king can write
  answer("getStateBuildInfo", Json::array({1, Json::map({{"lv", 6}, {"state_desc", notice}}), 0}));
  showDialog("StateManager");
  pass(0.3);
  const Widget list = part("sl_notice"), button = part("btn_translate");
  EXPECT_LE(list.node()->toWorld({list.size().width, 0}).x, button.node()->toWorld({0, 0}).x);
  drag("sl_notice", {0, 1000});
  pass(1);
  const auto view = list.as<ScrollView>();
  EXPECT_GT(view->contentSize().height, list.size().height);
  EXPECT_EQ(view->percent().y, 100);
}

}  // namespace
