// Fights without a scene: the server decides them, and their logs are told from beginning to end.
#include "game/battle/director.h"
#include "game/battle/sample.h"
#include "game/core/session.h"
#include "game/shell/game_ui.h"
#include "server/fight.h"
#include "tests/stage.h"

namespace {

using namespace server;

class Fights : public Stage {
 protected:
  Troops troops(int64_t soldiers, int64_t strength, std::initializer_list<int64_t> kinds) {
    Troops made{.leader = Json::map({{"t", 10001}, {"n", "叶知秋"}, {"s", 1}, {"uid", 7}}), .heroes = Json::array()};
    for (const int64_t troop : kinds)
      made.heroes.add(Json::map({{"h_id", 2000303 + troop},
                                 {"h_lv", 30},
                                 {"h_qua", 5},
                                 {"h_military", troop},
                                 {"h_atk", strength},
                                 {"h_def", strength},
                                 {"h_blood", soldiers},
                                 {"h_blood_max", soldiers}}));
    return made;
  }
};

Json newer(Json log) {                                     // the same fight in the second form of logs
  const Json heroes = log["hero_info"];
  Json sides = Json::map();
  for (const char* side : {"atk", "def"}) {
    Json all = Json::array();
    for (Json hero : heroes[fmt::format("{}_hero", side)]) {
      Json columns = Json::array();
      for (const Json& column : hero["soliders"]) columns.add(Json::array({column["bloodBefore"], column["bloodMax"]}));
      hero.set("soldiers", columns), hero.set("maxHp", hero["h_blood_max"]);
      for (const char* field : {"soliders", "h_blood_before", "h_blood_max", "h_blood"}) hero.remove(field);
      all.add(hero);
    }
    sides.set(side, all);
  }
  log.set("version", 1), log.set("hero", sides), log.set("type", log["battle_type"]);
  log.remove("hero_info"), log.remove("battle_type");
  return log;
}

// Writes down what it hears, with its time.
struct Told : BattleListener {
  using BattleListener::BattleListener;
  void meets() override { say("meet"); }
  void enters(int side) override { say("enter", side, director.army(side)->hero); }
  void movesUp(int side) override { say("up", side, static_cast<int64_t>(director.army(side)->front)); }
  void strikes(int side) override { say("strike", side); }
  void usesSkill(int side, int skill) override { say("skill", side, skill); }
  void skillHits(int side, int skill) override { say("hits", side, skill); }
  void loses(int side, const Hit& hit) override {
    say(hit.blow == Blow::Critical ? "CRIT" : hit.blow == Blow::Miss ? "miss" : "loss", side, hit.loss);
  }
  void leaves(int side) override { say("leave", side, director.army(side)->hero); }
  void ends() override { say("end"); }
  void say(std::string_view what, int side = -1, int64_t value = -1) {
    heard += fmt::format("{:.2f} {}{}{} ", director.clock.now(), what,
                         side < 0    ? ""
                         : side == 0 ? " A"
                                     : " D",
                         value < 0 ? "" : fmt::format(" {}", value));
  }
  std::string heard{};
};
std::string play(const Json& log, double update = kUpdate) {
  BattleDirector director{readLog(log)};
  Told told(director);
  director.begin();
  while (!director.over()) director.tick(update);
  return told.heard;
}

TEST_F(Fights, BetterHeroesWinAndTheLogAddsUp) {
  int won = 0;
  for (int64_t number = 1; number <= 40; ++number) {
    const Json log = fight("wild", troops(3000, 300, {1, 2, 3}), troops(3000, 200, {1, 2, 3}), number);
    won += log["win"].as<int>();
    for (const auto& [side, other, heroes] : {std::tuple("atk", "def", "def_hero"), std::tuple("def", "atk", "atk_hero")}) {
      int64_t dealt = 0, lost = 0;
      for (const Json& round : log["roundInfos"]) dealt += round[side]["moveInfo"].el(1)["info"]["value"].whole();
      for (const Json& hero : log["hero_info"][heroes]) lost += hero["h_blood_before"].whole() - hero["h_blood"].whole();
      EXPECT_EQ(dealt, lost) << other;
    }
  }
  EXPECT_GE(won, 26);                                      // with an eighth more power
  const auto once = [&] { return fight("wild", troops(900, 90, {2}), troops(900, 90, {3}), 5).write(); };
  EXPECT_EQ(once(), once());
}

TEST_F(Fights, RowsOfBothSidesAreDrawnByTheLargest) {
  const Json sides = fight("wild", troops(9000, 100, {1}), troops(1000, 100, {2}), 1)["hero_info"];
  const Json full = sides["atk_hero"].el(1)["soliders"].el(1)["bloodBefore"];
  for (const char* const side : {"atk_hero", "def_hero"})
    for (const Json& row : sides[side].el(1)["soliders"]) EXPECT_EQ(row["bloodMax"], full) << side;
}

TEST_F(Fights, EachLogIsToldToItsEndAtAnyPaceInBothForms) {
  for (int64_t number = 1; number <= 20; ++number) {
    const Json log = fight("wild", troops(3000, 300, {1, 2, 3, 1}), troops(3000, 260, {3, 2, 1, 2}), number);
    const std::string told = play(log);
    EXPECT_TRUE(told.ends_with("end "));
    EXPECT_EQ(play(log, 0.7), told);
    EXPECT_EQ(play(newer(log)), told);
  }
}

TEST_F(Fights, ARoundIsPlayedAsItsLogSays) {
  const auto log = [](const char* rounds) {
    return Json::parse(fmt::format(R"({{"battle_type": "wild", "hero_info": {{
      "atk_hero": [{{"h_blood_before": 650, "h_blood_max": 800, "soliders": [{{"bloodBefore": 400, "bloodMax": 400}}, {{"bloodBefore": 250, "bloodMax": 400}}]}}],
      "def_hero": [{{"soliders": [{{"bloodBefore": 100, "bloodMax": 100}}]}}, {{"soliders": [{{"bloodBefore": 90, "bloodMax": 100}}]}}]}}, "roundInfos": {}}})",
                                   rounds));
  };
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"none", "[]", "0.00 end "},
      {"both strike, a column falls, the other comes up, no round is left",
       R"([{"atk": {"heroPos": 0, "moveInfo": [{"info": {"value": 20, "st": 1}}]}, "def": {"heroPos": 0, "moveInfo": [{"info": {"value": 900}}]}},
           {"atk": {"heroPos": 0, "moveInfo": [{"info": {"value": 0, "st": 2}}]}, "def": {"heroPos": 0}}])",
       "0.00 meet 0.00 enter A 0 0.00 enter D 0 2.95 CRIT D 20 2.95 strike A 2.95 loss A 900 2.95 strike D 3.95 up A 1 5.30 miss D 0 5.30 strike A "
       "5.30 strike D 6.30 end "},
      {"a skill goes alone, its hits are plain; the last hero ends it",
       R"([{"atk": {"heroPos": 0, "skill": 3, "moveInfo": [{"info": {"value": 100, "st": 1}}]}, "def": {"heroPos": 0, "skill": 2}},
           {"atk": {"heroPos": 0}, "def": {"heroPos": 1, "skill": 2, "moveInfo": [{"info": {"value": 5}}]}},
           {"atk": {"heroPos": 0, "moveInfo": [{"info": {"value": 90}}]}, "def": {"heroPos": 1}}, {"atk": {"heroPos": 0}, "def": {"heroPos": 1}}])",
       "0.00 meet 0.00 enter A 0 0.00 enter D 0 2.95 skill A 3 3.95 loss D 100 3.95 hits A 3 5.95 leave D 0 5.95 meet 5.95 enter D 1 8.90 skill D 2 "
       "9.90 loss A 5 9.90 hits D 2 "
       "11.90 loss D 90 11.90 strike A 11.90 strike D 12.90 leave D 1 14.10 end "},
      {"who is followed by another falls at once",
       R"([{"atk": {"heroPos": 0}, "def": {"heroPos": 0}}, {"atk": {"heroPos": 0}, "def": {"heroPos": 1}}])",
       "0.00 meet 0.00 enter A 0 0.00 enter D 0 2.95 strike A 2.95 strike D 3.95 leave D 0 3.95 meet 3.95 enter D 1 6.90 strike A 6.90 strike D 7.90 "
       "end "}};
  for (const auto& [name, rounds, told] : cases) EXPECT_EQ(play(log(rounds)), told) << name;
  for (const char* broken : {R"([{"atk": {"heroPos": 4}, "def": {"heroPos": 0}}])", R"([{"atk": {"heroPos": 0}, "def": {"heroPos": -1}}])",
                             R"([{"atk": {}, "def": {}}, {"atk": {}, "def": {"heroPos": 1}}, {"atk": {}, "def": {"heroPos": 0}}])"})
    EXPECT_THROW(play(log(broken)), std::runtime_error) << broken;
  BattleDirector faster{readLog(log(R"([{"atk": {}, "def": {}}])"))};
  faster.setSpeed(4);
  faster.begin();
  faster.tick(0.98);
  EXPECT_FALSE(faster.over());
  faster.tick(0.02);
  EXPECT_TRUE(faster.over());
}

TEST_F(Fights, WhoWonDependsOnWhoLooks) {
  constexpr int64_t kMe = 7;
  const std::pair<const char*, FightView> cases[] = {
      {R"({"win": 1, "battle_type": "pve"})", {true, true}},
      {R"({"win": 0, "battle_type": "wild_atk"})", {false, true}},
      {R"({"win": 1, "version": 1, "type": "wild_atk"})", {false, false}},
      {R"({"win": 1, "hero_info": {"atk_hero": [{"uid": 8}], "def_hero": [{"uid": "7"}]}})", {false, false}},
      {R"({"result": 0, "atk_uid": 8, "def_uid": 7})", {false, true}},
      {R"({"win": 1, "uid_atk": 7, "uid_def": 8})", {true, true}},
      {R"({"win": 1, "oth_info": {"atk_uid": 7, "def_uid": 8, "share_uid": 8}})", {false, false}}};
  for (const auto& [record, view] : cases) EXPECT_EQ(fightView(Json::parse(record), kMe), view) << record;
}

TEST_F(Fights, NumbersOfALogAreCutToWhatCanBeShown) {
  const std::tuple<int64_t, int64_t, int> columns[] = {{200, 400, 5}, {1, 400, 1}, {400, 400, 9}, {900, 400, 9}, {5, 0, 1}};
  for (const auto& [soldiers, most, figures] : columns) EXPECT_EQ((Column{soldiers, most}.figures()), figures) << soldiers;
  const Fighter strange =
      readFighter(Json::parse(R"({"headIcon": "../../secret", "soldierType": 9, "soliders": [{"bloodBefore": -5}], "h_blood_max": -1})"));
  EXPECT_EQ(strange.face.troop, 3);
  EXPECT_EQ(strange.face.portrait, "hero3/guotu.jpg");
  EXPECT_EQ(strange.columns.size(), 1);
  EXPECT_EQ(strange.most, 0);
}

TEST_F(Fights, AReportIsWatchedAgain) {
  enterCity();
  answer("getBattleLog", Json::array({1, sampleFight().write()}));
  replay(session(), 12);
  pass(0.3);
  EXPECT_EQ(sent("getBattleLog"), Json::array({12}));
  EXPECT_EQ(GameUI::getCurUIName(), "Battle");
}

}  // namespace
