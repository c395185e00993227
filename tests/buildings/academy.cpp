// The academy against the local game: what it offers, researches, and takes for it.
#include "game/buildings/academy.h"

#include "engine/time.h"
#include "game/city/produce_team.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/items/items.h"
#include "game/player/bonuses.h"
#include "game/player/building.h"
#include "game/player/kept.h"
#include "game/tasks/routes.h"
#include "game/ui/effects.h"
#include "tests/stage.h"

namespace {

Json offered(std::initializer_list<std::pair<int, int>> all) {            // technologies and their stages; below 0: finished
  Json rows = Json::array();
  for (const auto& [tech, stage] : all) rows.add(Json::map({{"tid", tech}, {"tstep", std::max(0, stage)}, {"finished", stage < 0 ? 1 : 0}}));
  return rows;
}
std::string order(const Json& open, const Research& research, int chosen) {
  std::string ids;
  for (const Technology& tech : readTechnologies(open, research, 100, chosen))
    ids += fmt::format("{}{} ", tech.id(), std::array{"*", "!", "+", ""}[tech.state]);
  return ids;
}

using Technologies = Stage;
TEST_F(Technologies, StandInTheOrderOfTheirState) {
  const Json open = offered({{206, -1}, {306, -1}, {307, 0}, {706, 0}, {1001, 0}, {1905, 1}, {604, 2}, {207, 0}});
  const struct {
    const char* what;
    Research research;
    int chosen;
    const char* order;
  } kCases[] = {{"begun, new, the rest", {}, 0, "604+ 1905+ 1001 207 307 706 "},
                {"the chosen one first", {}, 7, "706 604+ 1905+ 1001 207 307 "},
                {"at work, whatever is chosen", {307, 0, 50, 200}, 7, "307* 604+ 1905+ 1001 207 706 "},
                {"ready, though nobody offers it", {804, 0, 50, 100}, 0, "804! 604+ 1905+ 1001 207 307 706 "}};
  for (const auto& [what, research, chosen, expected] : kCases) EXPECT_EQ(order(open, research, chosen), expected) << what;
}

TEST_F(Technologies, AreDescribedPieceByPiece) {
  EXPECT_EQ(plain(techText("减少3%>6%|\\n|加快", kWhite, 24)), "减少3%6%\n加快");
  EXPECT_EQ(techText("减少3%>6%", kWhite, 24).size(), 3u);   // with the arrow
}

TEST_F(Technologies, MoreOfThemComeWithAGrownAcademy) {
  enterCity("beginner");
  ASSERT_EQ(Uinfo::getBuildingLvByType(BuildingType::LIBRARY), 2);
  changing(InfoType::TECH) = offered({{94, -1}, {201, -1}, {301, -1}});
  answer("getTechInfo", Json::array({1, Json::array(), Json::array()}));
  showDialog("ModTech", 1);
  pass(1);
  EXPECT_TRUE(says("太学院3级可以研究更多科技"));
}

class AcademyScreen : public Stage {
 protected:
  void SetUp() override {
    enterCity();
    showDialog("ModTech", 1);
    pass(0.2);
  }
  void act(int row) {
    tap(cell("list", row)["btn"]);
    pass(0.3);
  }
  std::string button(int row) const { return cell("list", row)["btn"].text(); }
  void finish() {                                          // what is at work, and collects it
    if (button(1) == "免费加速") act(1);
    act(1);
    tap("btn_yes");
    pass(0.5);
    EXPECT_EQ(button(1), "研发完成");
    act(1);
  }
};

TEST_F(AcademyScreen, ResearchesStageByStage) {
  EXPECT_TRUE(says("太学院24级"));
  EXPECT_EQ(cell("list", 1)["lbl_lv2"].text(), "Lv.7");
  EXPECT_EQ(button(2), "查看");
  act(2);
  EXPECT_FALSE(part("btn_research").shown());              // one at a time
  EXPECT_TRUE(says("无法同时研究多个科技"));
  tap("btn_close");

  EXPECT_EQ(cell("list", 1)["lbl_tip"].text(), "研究中...");
  const int64_t end = Academy::research().end;
  act(1);                                                  // the researcher helps once
  EXPECT_EQ(end - Academy::research().end, 1200);
  EXPECT_EQ(cell("list", 1)["lbl_tip"].text(), "已使用研究员加速");
  EXPECT_EQ(button(1), "加速");

  const int64_t gold = getItemNum(GOLD), price = ProduceTeam::getquickProduceGold(ProduceType::TECH), known = kept(InfoType::TECH).size();
  finish();
  EXPECT_EQ(getItemNum(GOLD), gold - price);
  EXPECT_EQ(kept(InfoType::TECH).size(), known + 1);

  EXPECT_EQ(button(1), "继续研究");
  EXPECT_EQ(cell("list", 1)["lbl_tip"].text(), "进度 1/3");
  act(1);
  EXPECT_TRUE(says("厚赏之道 Lv.5") && says("研究进度:1/3"));
  const Items cost = getRewardTable(ConfigData::row("tech", 1905)["needitem"]);
  const int64_t silver = getItemNum(SILVER), goods = getItemNum(cost[1].id);
  const std::string time = timeText(static_cast<int64_t>(ConfigData::row("tech", 1905)["needtime"].real() * (1 - Uinfo::getReducePerTech())));
  EXPECT_TRUE(says(time));
  for (int taps = 0; taps < 5 && isShow("TechDetail"); ++taps) tap("btn_research");         // an impatient finger pays once
  pass(0.3);
  EXPECT_FALSE(isShow("TechDetail"));
  EXPECT_EQ(times("addRes2Tech"), 1);
  EXPECT_EQ(getItemNum(SILVER), silver - cost[0].count);
  EXPECT_EQ(getItemNum(cost[1].id), goods - cost[1].count);
  EXPECT_EQ(cell("list", 1)["lbl_name"].text(), "厚赏之道");
  EXPECT_EQ(Academy::research().end - Academy::research().begin, ProduceTeam::getMaxProduceTime(ProduceType::TECH));
  finish();
  EXPECT_EQ(cell("list", 1)["lbl_tip"].text(), "进度 2/3");
}

TEST_F(AcademyScreen, LeadsOnWhereSomethingIsShort) {
  finish();
  changing(InfoType::RESOURCE).set("num_coin", 10);
  act(1);
  tap("btn_research");
  pass(0.2);
  EXPECT_TRUE(says("银币不足，是否通过下面途径前往获取？"));
  EXPECT_EQ(times("addRes2Tech"), 0);
  EXPECT_TRUE(isShow("TechDetail"));
}

TEST_F(AcademyScreen, ShowsWhatEndsWhileItIsOpen) {
  Time::advance(static_cast<double>(ProduceTeam::getLeftTime(ProduceType::TECH)));
  pass(3);
  EXPECT_EQ(button(1), "研发完成");
  EXPECT_EQ(cell("list", 1)["lbl_tip"].text(), "进度 3/3");
}

TEST_F(AcademyScreen, TellsWhatAnAdvisedLevelNeeds) {
  const struct {
    int type, level;
    const char* toast;
  } kCases[] = {{1100, 7, "步兵操典需太学院24级才可研究"}, {51, 2, ""}, {900, 9, ""}};   // offered, finished, unknown
  for (const auto& [type, level, toast] : kCases) {
    DialogManager.closeAllDialog();
    pass(5);
    showDialog("ModTech", 1, type, level);
    pass(0.2);
    if (*toast)
      EXPECT_TRUE(says(toast));
    else
      EXPECT_FALSE(says("更多科技请查看科技树详情"));
  }
  answer("getTechInfo", Json::array({1, Json::array(), Json::array()}));
  showDialog("ModTech", 1, 51, 2);                         // not offered yet, but known to be advised
  pass(0.2);
  EXPECT_TRUE(says("统帅力需太学院8级才可研究"));
}

TEST_F(AcademyScreen, LeadsToWhatATaskAsksFor) {
  finish();
  changing(InfoType::TASK) = Json::parse(R"([{"step": 1220, "type": 25, "finished": 0, "typeneed": "601"},
                                                   {"step": 60, "type": 21, "finished": 0, "typeneed": "706"}])");   // the main one
  showDialog("ModTech", 1);
  pass(1);
  int row = 1;
  while (row < 30 && cell("list", row)["lbl_name"].text() != "行军术") ++row;
  act(row);
  EXPECT_TRUE(part("btn_research").node()->child(ButtonEffect::RECT2));
}

TEST_F(AcademyScreen, PutsWhatTheTreeChoosesFirst) {
  tap("btn_tree");
  pass(0.3);
  const auto node = [this](std::string_view name) {
    for (const NodePtr& each : part("scroll").node()->inside().children())
      if (Widget(each).has("lbl_name") && Widget(each)["lbl_name"].text() == name) return Widget(each);
    return Widget();
  };
  const Point before = node("鲁班术").place(), below = node("仓廪学").place();
  tap(node("鲁班术"));
  pass(0.6);
  EXPECT_TRUE(says("研究进度 2/3") && says("正在研究中"));
  EXPECT_EQ(node("鲁班术").place().y - node("仓廪学").place().y, before.y - below.y + 180);
  tap(part("ModTechDetail_shoDetail")["btn"]);
  EXPECT_TRUE(says("当前有科技正在研究") && isShow("ModTechDetail"));
  tap(node("仓廪学"));                                        // needs an academy of level 25
  pass(0.6);
  EXPECT_TRUE(says("解锁要求：太学院Lv.25"));
  tap(part("ModTechDetail_shoDetail")["btn"]);
  EXPECT_TRUE(says("请先解锁该科技"));
  tap("btn_close");
  pass(0.3);

  finish();
  tap("btn_tree");
  pass(0.3);
  tap(node("步兵操典"));
  pass(0.6);
  tap(part("ModTechDetail_shoDetail")["btn"]);
  pass(0.3);
  EXPECT_FALSE(isShow("ModTechDetail"));
  EXPECT_EQ(cell("list", 1)["lbl_name"].text(), "步兵操典");
}

TEST_F(AcademyScreen, OffersAResearcher) {
  DialogManager.closeAllDialog();
  answer("getTechInfo", Json::parse(R"([1, [], [], [], {"talent_type": 2, "coin_employ": 2001, "gold_employ": 2006}])"));
  showDialog("ModTech", 1, Json(), Json(), 207, true);     // he is led to a technology: nothing comes between
  pass(0.2);
  EXPECT_FALSE(isShow("EmployTalent"));
  showDialog("ModTech", 1);
  pass(0.2);
  EXPECT_TRUE(isShow("EmployTalent"));
  DialogManager.closeAllDialog();
  leadTo({Json::map({{"type", 26}, {"typeneed", "2"}})});  // a task for it
  pass(0.2);
  EXPECT_TRUE(isShow("EmployTalent"));
}

}  // namespace
