// Marches on the map: the menu at its left edge, the lines, and what bandits leave behind.
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/items/items.h"
#include "game/march/area_marches.h"
#include "game/shell/game_ui.h"
#include "tests/stage.h"

namespace {

// Plays the server's side of the map with pushes and checks what the player then sees. tellMarches
// sends the player's own armies, which fill the rows that openHeroes brings into view. Marches of
// others come one at a time by push 201 and go by push 202 or when their time is over. The rest
// looks at attacks on his castle, the chest that bandits leave and the list of wars. The
// constructor puts every test that uses the class on the map first.
class MarchesOnTheMap : public Stage {
 protected:
  MarchesOnTheMap() {
    enterCity();
    GameUI::switchUI("MapModNext");
    pass(0.5);
  }
  void openHeroes() {
    tap("btn_hero_menu");
    pass(0.6);
  }
  // The first map in this push is for attacks on him and has an empty group, so no warning comes
  // up; the armies themselves are the last element.
  void tellMarches(const char* groups) {
    push(7, Json::array({1, Json::map({{"group", Json::array()}}), 1, Json::array({Json::parse(groups)})}).write());
    pass(0.2);
  }
};

TEST_F(MarchesOnTheMap, ListThemselvesWithWhatCanBeDone) {
  openHeroes();
  // The buttons follow from where the army is: on its way out it can be called back and hurried,
  // on its way home just hurried, and once it has camped it can be looked at. A muster or a war of
  // the state has callback and check but no speedup. The time runs to ts_battle on the way out and
  // to ts_end when finished is set.
  const struct {
    const char *groups, *title, *time, *buttons;
  } kRows[] = {
      {R"({"battle": [{"bid": 7, "aim_pos": 1250250, "hero_ids": "2000304", "ts_start": 1, "ts_battle": NOW, "ts_end": 9}]})", "出击", "01:01:01",
       "callback speedup "},
      {R"({"battle": [{"bid": 7, "finished": 1, "aim_pos": 1250250, "hero_ids": "2000304", "ts_start": 1, "ts_battle": 2, "ts_end": NOW}]})", "返回",
       "01:01:01", "speedup "},
      {R"({"battle": [{"bid": 7, "finished": 2, "aim_pos": 1250250, "hero_ids": "2000304,77", "ts_end": NOW}]})", "驻扎", "01:01:01",
       "check "},                                          // nobody knows one of them
      {R"({"go_help_defend": [{"whid": 7, "aim_castle_id": 1255262, "ori_castle_id": 1240240, "hid": "2000304", "ts_start": 1, "ts_end": NOW}]})",
       "返回", "01:01:01", "speedup "},
      {R"({"group": [{"hid": "2000304", "aim_pos": 1250250, "stu": 1, "create_ts": 1, "end_ts": 5}]})", "国战", "国战中", "callback check "},
      {R"({"battle": [{"bid": 7, "aim_pos": 1250250, "hero_ids": "2000304,2000201", "ts_start": 1, "ts_battle": NOW, "ts_end": 9}]})", "出击",
       "01:01:01", "callback speedup "},
      {R"({"group_act": [{"hid": "2000304", "aim_pos": 1250250, "stu": 0, "create_ts": 1, "end_ts": 5}]})", "出击", "集结", "callback check "},
  };
  for (const auto& [groups, title, time, buttons] : kRows) {
    SCOPED_TRACE(groups);
    std::string filled = groups;
    // NOW is no JSON, so it is replaced before parsing. 3661 seconds ahead are one hour, one
    // minute and one second, which the row shows as 01:01:01. Rows without NOW show a word there.
    if (const size_t at = filled.find("NOW"); at != std::string::npos) filled.replace(at, 3, std::to_string(getSvcTime() + 3661));
    tellMarches(filled.c_str());
    const Widget first = cell("atk_rows", 1);
    EXPECT_EQ(first["title"].text(), title);
    EXPECT_EQ(first["time"].text(), time);
    std::string shown;
    // Collects the visible buttons in this order, so the texts in the table must keep to it.
    for (const char* button : {"callback", "check", "speedup"})
      if (first[std::string("btn_") + button].shown()) shown += std::string(button) + " ";
    EXPECT_EQ(shown, buttons);
  }
}

TEST_F(MarchesOnTheMap, AreHurriedAndCalledBackFromTheirRow) {
  openHeroes();
  const int64_t gold = getItemNum(GOLD);
  tap(cell("atk_rows", 1)["btn_callback"]);
  pass(0.3);
  tap(cell("list_buy", 2)["btn_buy"]);                     // the better item, which he lacks
  pass(0.3);
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(sent("callMarchBack").el(2).whole(), 4);
  EXPECT_EQ(getItemNum(GOLD), gold - 120);
  // Called back with the item, the first hero is soon gone from the top of the list, and row 1 is
  // a gatherer. For him the button asks a plain question instead of offering items.
  pass(2);
  EXPECT_EQ(cell("atk_rows", 1)["title"].text(), "采集");
  tap(cell("atk_rows", 1)["btn_callback"]);
  pass(0.3);
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(cell("atk_rows", 1)["title"].text(), "返回");
  tap("btn_speedup");
  pass(0.3);
  tap(cell("list_buy", 1)["btn_use"]);
  pass(0.3);
  EXPECT_EQ(sent("fastMarchTime").el(2).whole(), 1);
}

TEST_F(MarchesOnTheMap, WithoutANumberHaveArrived) {
  openHeroes();
  // This battle has no bid, so there is nothing to name in a request to hurry it; the row takes
  // the army as arrived although its time is a minute ahead. Doubled braces are single ones after
  // formatting.
  tellMarches(
      fmt::format(R"({{"battle": [{{"aim_pos": 1250250, "hero_ids": "2000304", "ts_start": 1, "ts_battle": {}}}]}})", getSvcTime() + 60).c_str());
  tap(cell("atk_rows", 1)["btn_speedup"]);
  pass(0.3);
  EXPECT_TRUE(says("武将已抵达"));
  EXPECT_FALSE(isShow("MapHeroSpeed"));
}

TEST_F(MarchesOnTheMap, OfOthersShareTheirWay) {
  for (const auto& [id, name] : {std::pair{7, "甲甲"}, {8, "乙乙"}}) {
    const int64_t now = getSvcTime();
    push(201, Json::map({{"bid", id},
                         {"type", 2},
                         {"castle_id_atk", 1252262},
                         {"castle_id_def", 1258262},
                         {"atk_state", 2},
                         {"atk_uname", name},
                         {"finished", 0},
                         {"ts_start", now - 30},
                         {"ts_battle", now + 30}})
                  .write());
  }
  // Two marches on the same way share one label, and the later one has it. When that is called
  // back the earlier one shows again.
  EXPECT_TRUE(!says("甲甲") && says("乙乙"));
  // The push names bid and type in one text: 8 is the second march, 2 its type.
  push(202, Json("8,2").write());                          // called back
  EXPECT_TRUE(says("甲甲") && !says("乙乙"));
}

TEST_F(MarchesOnTheMap, AgainstHisCastleWarnHim) {
  EXPECT_FALSE(part("img_red"));
  const Json attack = Json::map({{"bid", 7}, {"atk_castle_id", 1261264}, {"atk_uname", "白云"}, {"atk_type", 98}, {"end_ts", getSvcTime() + 60}});
  push(7, Json::array({1, Json::map({{"group", Json::array({attack})}}), 0}).write());
  EXPECT_TRUE(part("img_red"));
  pass(5);
  EXPECT_TRUE(says("军情：白云"));
  // The push brings the whole list of attacks, so an empty one ends the warning.
  push(7, Json::array({1, Json::map({{"group", Json::array()}}), 0}).write());
  EXPECT_FALSE(part("img_red"));
}

TEST_F(MarchesOnTheMap, TellWhatBanditsLeftBehind) {
  // The chest comes with any report that has something in it, the words just for more than silver:
  // for a further item, or, with nothing in get, for the minutes of recruiting. An empty record
  // shows neither.
  const struct {
    const char *loot, *words;
    bool chest;
  } kLoot[] = {
      {R"({"mid": 9, "get": [{"itemid": 1, "count": 500}], "dropFreeAcc": 0})", "", true},
      {R"({"mid": 9, "get": [{"itemid": 1, "count": 5}, {"itemid": 2001, "count": 1}], "dropFreeAcc": 2})", "本次流寇掉落", true},
      {R"({"mid": 9, "get": [], "dropFreeAcc": 2})", "本次剿寇触发募兵加速5min", true},
      {"{}", "", false},
  };
  for (const auto& [loot, words, chest] : kLoot) {
    SCOPED_TRACE(loot);
    push(45, loot);
    pass(0.5);
    EXPECT_EQ(static_cast<bool>(part("btn_monst_loot")), chest);
    // Compares the first character with the end of the text, so "" means that no message may be
    // there.
    EXPECT_EQ(static_cast<bool>(part("message_frame")), *words != 0);
    if (*words) EXPECT_TRUE(says(words));
  }
  // The last row left no chest, so one is pushed again. takeLog empties the record of opened
  // dialogs, so that opened tells of this tap alone.
  push(45, kLoot[0].loot);
  takeLog();
  tap("btn_monst_loot");
  EXPECT_EQ(opened(), "Mail ");
  EXPECT_FALSE(part("btn_monst_loot"));
}

TEST_F(MarchesOnTheMap, OfOthersShowWhileTheyAreNear) {
  // No other march is told for this part of the map, so the name can come just from the pushes
  // below.
  answer("getAllMarchInWorldPos", [](const Json&) { return Json::parse("[1, []]"); });
  push(5);
  pass(0.3);
  const auto march = [](int64_t id, int64_t seconds) {     // it is half way
    return Json::map({{"bid", id},
                      {"type", 1},
                      {"castle_id_atk", 1255254},
                      {"castle_id_def", 1255270},
                      {"atk_state", 2},
                      {"atk_uname", "白云"},
                      {"finished", 0},
                      {"ts_start", getSvcTime() - seconds},
                      {"ts_battle", getSvcTime() + seconds},
                      {"ts_end", getSvcTime() + 100}});
  };
  push(201, march(7, 50).write());
  pass(0.2);
  EXPECT_TRUE(says("白云"));
  push(202, Json("7,1").write());
  EXPECT_FALSE(says("白云"));
  // Half way with 3 seconds to go: after the 5 seconds below it has arrived and must vanish
  // without a push 202.
  push(201, march(8, 3).write());
  pass(0.2);
  EXPECT_TRUE(says("白云"));
  pass(5);
  EXPECT_FALSE(says("白云"));
}

TEST(AreaMarches, AreNearAlongTheirWhole) {
  // A castle id holds the place: 1100100 is x 100, y 100, and 1110100 is x 110, y 100. This march
  // runs along y = 100.
  const Json march = Json::map({{"castle_id_atk", 1100100}, {"castle_id_def", 1110100}}),
             nowhere = Json::map({{"castle_id_atk", 1100100}, {"castle_id_def", 1100100}});
  // What counts is the distance to the line, also beyond its ends: 4 fields beside it is near, 6
  // is not, and x 200 at 3 fields beside it is near again. With start and end the same there is no
  // line, so nothing is near.
  EXPECT_TRUE(passesNear(march, {105, 104}));
  EXPECT_FALSE(passesNear(march, {105, 106}));
  EXPECT_TRUE(passesNear(march, {200, 103}));
  EXPECT_FALSE(passesNear(nowhere, {100, 100}));
}

TEST_F(MarchesOnTheMap, WarsOfTheStateAreListed) {
  const auto war = [](int64_t id, int64_t kind, int64_t seconds) {
    return Json::map({{"gtid", id},
                      {"g_type", kind},
                      {"state", 1},
                      {"aim_state", 2},
                      {"aim_pos", 1250270},
                      {"land_type", 1101},
                      {"land_lv", 3},
                      {"castle_name", fmt::format("城{}", id)},
                      {"end_ts", getSvcTime() + seconds}});
  };
  // The second war is of kind 98, which this list leaves out. The third ends in 3 seconds: it is
  // still there when the list opens and must be gone later.
  answer("getAllCenterGroups", Json::array({1, Json::array({war(1, 99, 60), war(2, 98, 60), war(3, 103, 3)})}));
  answer("getGroupsByGtid", Json::array({1, war(4, 99, 90)}));
  tap("btn_battle_menu");
  pass(0.3);
  tap("btn_join");
  pass(0.8);
  EXPECT_TRUE(says("城1") && says("城3"));
  EXPECT_FALSE(says("城2"));
  // The push brings the number alone; the war itself is fetched with getGroupsByGtid, whose answer
  // was fixed above.
  push(27, R"({"gtid": 4})");
  pass(0.2);
  EXPECT_TRUE(says("城4"));
  pass(5);
  EXPECT_FALSE(says("城3"));
  tap("btn_back");
  pass(0.8);
  tap("btn_battle_menu");                                  // the invitation comes once
  pass(0.8);
  EXPECT_TRUE(says("城1"));
}

}  // namespace
