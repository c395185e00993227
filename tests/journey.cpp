// The game as a new player meets it, by taps alone, against the local game. Each feature adds its lines where he comes to it.
#include "engine/time.h"
#include "game/core/game_state.h"
#include "game/player/lord.h"
#include "game/world/land_look.h"
#include "game/world/overlays.h"
#include "game/world/world.h"
#include "server/commands/march/raids.h"
#include "server/purse.h"
#include "tests/login/login_stage.h"

namespace {

class Journey : public LoginStage {
 protected:
  // He taps one thing after the other, each as soon as it shows, and then reads something. "row/btn" is the button of that row.
  void play(std::initializer_list<const char*> taps, std::string_view reads) {
    SCOPED_TRACE(reads);
    for (const char* const name : taps) {
      wait([&] { return hearOut(), bool(find(name)); }, name);
      if (HasFatalFailure()) return;
      pass(0.9);                                           // until it rests
      for (int windows = 0; windows < 10; ++windows) {     // what he has done is told and rewarded meanwhile
        while (windows < 10 && hearOut()) pass(0.5), ++windows;
        bringIntoView(name);
        uncover(name);
        if (isFree(find(name))) break;
        pass(0.5);
      }
      tap(find(name));
    }
    wait([&] { return says(reads) || (hearOut(), false); }, reads);
  }
  // The next task as it stands above the buttons: he taps it and does what he is led to. Before that he takes and hears whatever comes up.
  void follow(std::initializer_list<const char*> taps, const char* task) {
    SCOPED_TRACE(task);
    constexpr int kMost = 40;
    for (int quiet = 0, all = 0; quiet < 3 && all < kMost; ++quiet, ++all, pass(1)) {
      if (hearOut()) quiet = -1;                           // what comes next has its say as well
      for (const char* const name : {"btn_main", "btn_close", "btn_city"}) {
        const bool isWay = name != std::string_view("btn_city") || isShow("BattleAfter");
        if (uncover(name); isWay && isFree(find(name))) tap(name), pass(0.5), quiet = -1;
      }
    }
    if (!says(task)) play({"lbl_task_desc"}, task), pass(3);   // another one is done, and the next has its say
    ASSERT_TRUE(says(task));
    play({"lbl_task_desc"}, "");
    play(taps, "");
  }
  void win(int mission) {                                  // on the map of the campaign
    const std::string camp = fmt::format("tile_{}/btn_map", (mission - 1) % 6 + 1);
    play({camp.c_str(), "btn_cfm", "btn_go"}, "");
    for (int seconds = 0; !isShow("BattleAfter") && seconds < 200; ++seconds) pass(1);
  }
  // The row of a list in which a label reads so, or what can be pressed there.
  void choose(const char* list, const char* label, std::string_view word, const char* button = nullptr) {
    int row = 1;
    while (cell(list, row) && cell(list, row)[label].text() != word) ++row;
    ASSERT_TRUE(cell(list, row)) << word;
    tap(button ? cell(list, row)[button] : cell(list, row));
  }
  void later(double seconds) {
    pass(1);                                               // what he has ordered has begun
    Time::advance(seconds);
    pass(3);
  }
  void strike(const char* camp) {
    visit(camp);
    play({"btn_atk_confirm", "btn_cfm"}, "武将已出击");
    pass(90);
  }
  void visit(const char* camp) {                           // one of those around his castle
    play({}, camp);
    do pass(2);
    while (hearOut());                                     // a new level may be told just now
    const std::vector<Land> lands = World::lands();
    const auto isThere = [camp](const Land& land) { return titleOf(land) == camp && overlays::find("look", land.castleId()); };
    const auto found = std::ranges::find_if(lands, isThere);
    ASSERT_NE(found, lands.end()) << camp;
    tap(overlays::find("look", found->castleId()));
  }

 private:
  bool hearOut() {                                         // what comes up by itself: rewards, speeches, cards
    constexpr const char* kComing[] = {"player_lv_up/btn_confirm", "Task_show/btn_get",     "guide_building/btn_get", "guide_talk/Panel_text",
                                       "NewFocusGuide/root",       "GeneralTalk/btn_close", "world_mission_new/root"};
    constexpr int kMost = 20;
    bool again = true, any = false;
    for (int round = 0; again && round < kMost; ++round) {
      again = false;
      for (const char* const name : kComing)
        if (isFree(find(name))) tap(find(name)), pass(0.7), again = any = true;
    }
    return any;
  }
  void wait(const std::function<bool()>& done, std::string_view what) {
    constexpr double kPatience = 10;
    for (double waited = 0; !done() && waited < kPatience; waited += 0.1) pass(0.1);
    ASSERT_TRUE(done()) << what << " in:\n" << shownTexts();
  }

  Widget find(std::string_view name) const {
    const size_t row = name.find('/');
    return row == name.npos ? part(name) : part(name.substr(0, row))[name.substr(row + 1)];
  }
  bool isFree(const Widget& thing) const { return thing && outOfReach(*thing.node()).empty(); }
  void uncover(const char* name) {                         // what lies over it closes at a touch beside it
    constexpr int kMost = 5;
    for (int touches = 0; touches < kMost && find(name) && !isFree(find(name)); ++touches) {
      running.touches.press(1, {10, 10});
      lift();
      pass(0.5);
    }
  }

  // What stands in the city he drags to where no bar covers it.
  void bringIntoView(const char* name) {
    constexpr Rect kOpen{40, 150, 670, 950};
    constexpr int kDrags = 12;
    const Point middle{375, 650};
    for (int drag = 0; drag < kDrags && isOnMap(name); ++drag) {
      const Widget thing = find(name);
      const Point at = thing.node()->toWorld({thing.size().width / 2, thing.size().height / 2});
      if (kOpen.contains(at)) return;
      const auto step = [](float way) { return std::clamp(way, -200.f, 200.f); };
      running.touches.press(1, middle);
      pass(kUpdate);
      for (float share = 0.25f; share <= 1; share += 0.25f) {
        running.touches.move(1, middle + Point{step(middle.x - at.x), step(middle.y - at.y)} * share);
        pass(kUpdate);
      }
      running.touches.lift(1);
      pass(1);
    }
  }
  bool isOnMap(const char* name) const {
    const Node* node = find(name).node().get();
    while (node && node->name() != "map") node = node->parent();
    return node;
  }
};

TEST_F(Journey, LedByHisTasks) {
  // A captive, a minute after the visit to the hall, would now and then speak up between a touch and its end.
  server.answer("getUserStateHero", [](server::Player&, const Json&) { return ok(Json::array()); });
  login("初来乍到");
  until([this] { return isShow("NewAccount"); });
  tap("btn1");
  until([] { return getGameState() == GameState::IN_GAME; });
  follow({"building_bubble_101", "btn_go"}, "赶走抢劫民居的山贼");
  play({}, "成功解锁！");                                       // he has seen them run
  play({"btn_random", "btn_create"}, "给自己取个响亮的名号");         // he is asked by itself
  follow({"fields_101", "btn_upgrade", "btn_free"}, "重建第一座民居");
  follow({"building_bubble_201", "btn_go"}, "救治木场的少年");
  play({}, "叶小刀");                                         // who joins him, and serves at once
  follow({}, "攻克黄风岭·山口");
  win(1);
  follow({"btn_up", "btn_upgrade", "btn_free"}, "将官府升至2级");
  follow({"fields_301", "btn_upgrade", "btn_free"}, "开垦第一块农田");
  follow({"building_21", "btn_upgrade", "btn_free"}, "建造步兵营");
  follow({"btn_hero"}, "看看麾下的武将");
  follow({"hero_1", "btn_level", "btn_more10", "btn_use"}, "将叶小刀升至4级");
  follow({"btn_in", "soldier_employ_operate/btn"}, "招募一批步兵");
  later(600);                                              // too late to hurry them: he is led to new ones
  follow({"building_21"}, "加速募兵");
  follow({"btn_in", "soldier_employ_operate/btn"}, "加速募兵");
  follow({"btn_speedup2", "now/btn", "btn_yes"}, "加速募兵");       // as the light says
  follow({}, "攻克黄风岭·粮道");
  win(2);
  follow({"btn_up", "btn_upgrade", "btn_free"}, "将官府升至3级");
  follow({"building_11", "btn_upgrade", "btn_free"}, "建造太学院");
  follow({"btn_in", "tech_list_item2/btn", "btn_research"}, "研究统帅力");
  pass(250);
  play({"btn_close", "building_11"}, "");                  // it is done
  follow({}, "攻克黄风岭·箭楼");
  win(3);                                                  // a new field calls him home
  follow({}, "击败1级流寇");
  strike("Lv.1 流寇");
  follow({}, "击败2级流寇");                                    // and is told where to see how he has won
  strike("Lv.2 流寇");
  follow({"btn_tocity"}, "回到城中");
  follow({"fields_102", "btn_upgrade", "btn_free"}, "修建第二座民居");
  follow({"fields_201", "btn_upgrade", "btn_free"}, "修好第一座木场");
  follow({"building_22", "btn_upgrade", "btn_free"}, "招募150名弓兵");
  follow({"btn_in", "soldier_employ_operate/btn"}, "招募150名弓兵");
  follow({"btn_up", "btn_upgrade", "btn_free"}, "将官府升至4级");
  follow({"building_12", "btn_upgrade", "btn_free"}, "建造铁匠铺");
  follow({"btn_comb", "btn_quick", "btn_yes", "building_12"}, "打造一把柴刀");
  follow({"hero_1", "slot_1", "btn_wear"}, "为叶小刀佩上兵器");
  follow({}, "攻克黄风岭·前军");
  win(4);
  follow({"btn_up", "btn_upgrade", "btn_free"}, "将太学院升至2级");
  follow({"btn_up", "btn_upgrade"}, "开工修建5级官府");             // his tasks go on while it rises
  follow({"btn_in", "tech_list_item2/btn", "btn_research"}, "研究步兵操典");
  pass(400);
  play({"btn_close", "building_11"}, "");
  follow({"building_17", "btn_upgrade", "btn_free"}, "建造商店");
  follow({}, "攻克黄风岭·险关");
  win(5);
  follow({"hero_1", "btn_level", "btn_more10", "btn_use"}, "将叶小刀升至9级");
  follow({}, "攻克黄风岭·主帅");
  win(6);
  play({"btn_city"}, "将城墙修至2级");                               // the reward comes up by itself, though he has branches by now
  follow({"building_14", "btn_upgrade", "btn_free"}, "将城墙修至2级");
  follow({"btn_up", "btn_upgrade", "btn_free"}, "将城墙修至2级");
  follow({"btn_up"}, "晋升爵位");
  follow({"btn_doTax"}, "征收一次赋税");
  follow({"btn_up", "btn_upgrade"}, "开工修建6级官府");
  follow({"building_16", "btn_upgrade"}, "建造聚贤馆");             // by the second team
  later(600);
  follow({"hero_1", "btn_enable", "btn_replace"}, "让薛半山上阵");
  play({}, "是否替换王二虎?");                                    // the weakest, not whom he has raised
  play({"btn_yes"}, "");
  follow({"hero_2", "btn_level", "btn_more10", "btn_use", "btn_more10", "btn_use"}, "将薛半山升至10级");
  follow({}, "攻克白水渡·滩头");
  win(7);
  follow({"hero_3", "btn_level", "btn_more10", "btn_use"}, "将方子游升至10级");
  follow({"building_23", "btn_upgrade"}, "建造骑兵营");
  later(600);
  follow({}, "攻克白水渡·粮道");
  win(8);
  follow({"btn_up", "btn_upgrade", "btn_free"}, "将太学院升至3级");
  follow({"btn_in"}, "研究点兵术");
  play({}, "每名武将可带3排士兵");
  choose("list", "lbl_name", "点兵术", "btn");
  play({"btn_research"}, "剩余时间");
  pass(300);
  play({"btn_close", "building_11"}, "");
  follow({"btn_in", "soldier_employ_operate/btn"}, "招募150名骑兵");
  follow({"btn_up", "btn_upgrade"}, "开工修建7级官府");
  follow({}, "攻克白水渡·箭楼");
  win(9);
  follow({}, "击败3级流寇");
  strike("Lv.3 流寇");
  follow({}, "攻破邻国主公的城");
  pass(3);
  int64_t castle = 0;                                      // of whom the task has chosen
  asPlayer([&](server::Player& player) { castle = server::preyOf(player)["castle_id"].whole(); });
  tap(overlays::find("look", castle));
  play({"btn_city_war", "kind_1/btn_chose"}, "发起城战");
  play({"btn_cfm", "btn_yes", "btn1"}, "");                  // it ends his peace, and has begun
  later(300);
  follow({"btn_up", "btn_upgrade", "btn_free"}, "将城墙修至3级");
  follow({"hero_1", "btn_level", "btn_more10", "btn_use", "btn_more10", "btn_use", "btn_more10", "btn_use"}, "将叶小刀升至13级");
  follow({}, "攻克白水渡·前军");
  win(10);
  follow({}, "攻克白水渡·险关");
  win(11);
  follow({"hero_3", "btn_level", "btn_more10", "btn_use", "btn_more10", "btn_use"}, "将方子游升至13级");
  follow({}, "攻克白水渡·主帅");
  win(12);
  later(600);                                              // the seventh is done
  follow({"btn_up", "btn_upgrade"}, "开工修建8级官府");
  follow({"fields_401", "btn_upgrade", "btn_free"}, "开采第一座铁矿");
  follow({}, "攻克青石关·山口");                                  // a branch is done already
  win(13);
  later(600);
  follow({"btn_up", "btn_upgrade"}, "开工修建9级官府");
  follow({"building_15", "btn_upgrade"}, "建造坊市");
  later(600);
  follow({}, "采集一次资源");
  visit("Lv.1 林地");
  play({"btn_go"}, "叶小刀");                                  // who is on his way
  pass(70);
  play({"btn_hero_menu", "btn_check"}, "采集");              // he has arrived
  pass(1);
  const std::vector<Land> lands = World::lands();
  const auto wood = std::ranges::find(lands, Uinfo::getPlayerName(), &Land::gatherer);
  ASSERT_NE(wood, lands.end());
  tap(overlays::find("look", wood->castleId()));
  play({}, "采集武将:Lv.15 叶小刀");
  play({"btn_close", "btn_mail"}, "全城百姓给主公的信");
  Time::advance(24 * 3600);                                // and comes back the next day, with the box still open
  play({"btn_tab_3"}, "本次采集：木材*");
  EXPECT_GT(cell("list_mail", 1)["lbl_time"].text(), cell("list_mail", 2)["lbl_time"].text());   // the latest first
}

TEST_F(Journey, GoesOnAfterAClosedClient) {
  login("半途而归");
  until([this] { return isShow("NewAccount"); });
  tap("btn1");
  until([] { return getGameState() == GameState::IN_GAME; });
  play({}, "主公，您终于来了！");
  doLogout();
  Time::advance(24 * 3600);
  until([this] { return bool(part("login_button")); });
  tap("login_button");
  until([] { return getGameState() == GameState::IN_GAME; });
  play({"btn_confirm", "btn_close"}, "主公，您终于来了！");               // the gift of the second day comes first
  follow({"building_bubble_101", "btn_go"}, "赶走抢劫民居的山贼");
  play({}, "成功解锁！");
  play({"btn_random", "btn_create"}, "给自己取个响亮的名号");
  follow({}, "重建第一座民居");
  pass(2);                                                 // the city has come to rest
  choose("city_side", "lbl", "游戏活动", "btn");
  play({}, "七日狂欢");
  choose("list_act", "lbl_name", "七日狂欢");
  play({"btn_day_2"}, "主公达到15级");                          // open since midnight
}

TEST_F(Journey, OfANewLord) {
  login("初来乍到");
  until([this] { return isShow("NewAccount"); });
  tap("btn1");
  until([] { return getGameState() == GameState::IN_GAME; });
  play({"building_bubble_101", "btn_go"}, "赶走抢劫民居的山贼");
  play({"btn_random", "btn_create"}, "重建第一座民居");              // from here on he goes his own way
  pass(2);
  play({"building_10", "btn_up", "btn_upgrade", "btn_free"}, "Lv.2官府建造完成！");
  play({"fields_301", "btn_upgrade", "btn_free"}, "Lv.1农田1号建造完成！");
  play({"building_21", "btn_upgrade", "btn_free"}, "Lv.1步兵营建造完成！");
  play({"building_10", "btn_in", "btn_city", "btn_open", "btn1"}, "已开启");               // a second queue, on trial
  play({"btn_close"}, "今日可征收次数：12/12");
  for (int left = 11; left > 0; --left) play({"btn_doTax"}, fmt::format("今日可征收次数：{}/12", left));
  play({"btn_close", "building_13", "btn_upgrade", "btn_free", "building_13", "btn_in"}, "高级重建家园次数x1");
  play({"btn_close", "fields_101", "btn_upgrade", "btn_free"}, "Lv.1民居1号建造完成！");
  play({"fields_202", "btn_upgrade", "btn_free"}, "Lv.1木场2号建造完成！");
  play({"fields_203", "btn_upgrade"}, "3号木场");
  play({"building_10", "btn_up", "btn_upgrade", "state_10/btn_free"}, "Lv.3官府建造完成！");    // by what building has taught him
  choose("city_side", "lbl", "游戏活动", "btn");
  play({}, "主城升级");
  choose("list_act", "lbl_name", "主城升级");
  play({"btn_get"}, "获得：银币*5000");                        // nobody has taken it before him
  play({"btn_close"}, "");
  play({"building_21", "btn_in", "soldier_employ_operate/btn"}, "招募中");
  play({"btn_close", "building_21", "btn_speedup2"}, "五分钟沙漏");
  pass(0.7);
  tap(cell("list", 1)["btn"]);
  play({}, "成功加速5分钟");
  play({"now/btn", "btn_yes", "building_21"}, "步兵+263");
  play({"building_11", "btn_upgrade", "state_11/btn_free"}, "Lv.1太学院建造完成！");
  play({"building_11", "btn_in", "tech_list_item2/btn", "btn_research"}, "剩余时间");
}

TEST_F(Journey, ToTheFirstBag) {
  login("beginner");
  until([] { return getGameState() == GameState::IN_GAME; });
  play({"state_301/btn_free"}, "Lv.3农田1号建造完成！");
  play({"building_21", "btn_up", "btn_upgrade", "btn_free"}, "Lv.3步兵营建造完成！");
  play({"building_22", "btn_up", "btn_upgrade", "btn_free"}, "Lv.2弓兵营建造完成！");
  play({"building_11", "btn_up", "btn_upgrade", "btn_free"}, "恭喜主公升到10级！");
  play({"btn_bag"}, "x10");
  tap(cell("list_item", 9));                               // a chest
  play({"btn_use"}, "获得：");
}

TEST_F(Journey, ToAStrongerHero) {
  login("beginner");
  until([] { return getGameState() == GameState::IN_GAME; });
  play({"btn_hero", "hero_1", "slot_1", "btn_wear"}, "攻击: +");
  play({"btn_level", "btn_use"}, "Lv.7 李阿牛");
}

TEST_F(Journey, ToTheFirstOwnBlade) {
  login("beginner");
  until([] { return getGameState() == GameState::IN_GAME; });
  play({"building_12", "btn_enter", "btn_list_up", "btn_list_up"}, "请先选择想要打造的装备");
  pass(1);
  tap(cell("list", 1));
  play({"btn_comb", "btn_quick", "btn_yes", "building_12"}, "柴刀 打造完成！");
}

TEST_F(Journey, ThroughTheFirstChapter) {
  server.answer("getUserLoadingInfo", [](server::Player& lord, const Json& arguments) {   // as the tutorial leaves him
    lord.world.set("guided", 250);
    lord.world.set("tasks", Json::array());
    lord.world.set("heroes", Json::parse(R"([{"h_id": 25, "h_lv": 1, "enable": 1}, {"h_id": 2000038, "h_lv": 1, "enable": 1}])"));
    return (*server::Command::find("getUserLoadingInfo"))(lord, arguments);
  });
  login("初战告捷");
  until([this] { return isShow("NewAccount"); });
  tap("btn1");
  until([] { return getGameState() == GameState::IN_GAME; });
  play({"building_10", "btn_up", "btn_upgrade", "btn_free"}, "Lv.2官府建造完成！");
  play({"btn_topve"}, "第1章 黄风岭");
  for (int mission = 1; mission <= 6; ++mission) {
    win(mission);
    if (mission == 3 || mission == 5) {                    // a new field calls him home
      play({"btn_city"}, "");
      pass(3);
      play({mission == 3 ? "fields_105" : "fields_205"}, mission == 3 ? "Lv.0 民居" : "Lv.0 木场");
      play({"btn_close", "btn_topve"}, "第1章 黄风岭");
    } else {
      play({"btn_pvemap"}, "第1章 黄风岭");
    }
    if (mission == 4) play({"tile_7/btn_map", "btn_employ", "btn_main", "btn_close"}, "第1章 黄风岭");     // somebody joins him
  }
  play({"btn_next"}, "白水渡·滩头");
}

TEST_F(Journey, ToBanditsAndHome) {
  login("beginner");
  until([] { return getGameState() == GameState::IN_GAME; });
  play({"btn_toworld"}, "Lv.1 流寇");
  pass(2);
  tap(overlays::find("look", 1122072));
  play({"btn_atk_confirm", "btn_cfm"}, "武将已出击");
  pass(90);
  play({}, "武将已回城");
}

TEST_F(Journey, ToTheGiftInHisMail) {
  login("beginner");
  until([] { return getGameState() == GameState::IN_GAME; });
  play({"btn_mail", "mail_item/pnl_row", "btn_get"}, "奖励已领取");
  play({"btn_close", "btn_tab_4", "mail_item/pnl_row", "btn_reply"}, "主公等级30级可发送邮件");
}

TEST_F(Journey, ToWhatTheCalendarBrings) {
  login("beginner");
  until([] { return getGameState() == GameState::IN_GAME; });
  play({}, "游戏活动");
  choose("city_side", "lbl", "游戏活动", "btn");
  play({}, "主城升级");
  choose("list_act", "lbl_name", "主城升级");
  play({"btn_get"}, "获得：");
}

}  // namespace
