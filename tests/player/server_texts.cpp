// What the server says in numbers, and how long armies march.
#include "game/player/server_texts.h"

#include "game/config/config_data.h"
#include "game/core/server_time.h"
#include "game/player/kept.h"
#include "game/player/march_time.h"
#include "game/player/player_ids.h"
#include "game/state/season.h"
#include "tests/stage.h"

namespace {

// Decodes messages of the form [text number, arguments...] against three small texts added to the
// configuration. Each argument is an object whose type decides how it is worded, and the words
// fill {1}, {2} in order. The table covers plain text that passes through unchanged, unknown
// numbers that leave nothing, arguments without a type that are skipped, and messages nested in
// arguments. The imperial city type is changed after the table, because it alters the wording of a
// title the table has already checked.
TEST_F(Stage, ServerTextsNameWhatTheyAreAbout) {
  ConfigData::init();
  ConfigData::take(Json::parse(R"({"cfg_server_translate": [{"id": 901, "desc": "一"}, {"id": 902, "desc": "<{1}>"},
    {"id": 903, "desc": "{1}与{2}"}]})"));
  const std::pair<const char*, const char*> kCases[] = {
      {"[901]", "一"},
      {"[902]", "<{1}>"},
      {"[999, {\"type\": 3, \"uname\": \"a\"}]", ""},
      {"[]", "[]"},
      {"主公", "主公"},
      {"{\"a\": 1}", "{\"a\": 1}"},
      {R"([902, 5, {}, {"type": 22}])", "<\n>"},
      {R"([903, {"type": 17, "chief": 5}, {"type": 17, "chief": 2}])", "与丞相"},
      {R"([902, {"type": 8, "cid": 1123045}])", "<[123,45]>"},
      {R"([903, {"type": 11, "state": 7}, {"type": 12, "state": -2}])", "吴国与群雄"},
      {R"([903, {"type": 0, "value": [903, {"type": 1, "value": "12"}, {"type": 1, "value": "x"}]}, {"type": 3, "uname": "云长"}])", "12与0与云长"},
      {R"([903, {"type": 4, "eid": 125}, {"type": 4, "eid": 0}])", "破军戟与?"},
      {R"([903, {"type": 6, "hid": 2000001}, {"type": 6, "hid": 5, "hname": "阿斗"}])", "林破云与阿斗"},
      {R"([902, {"type": 7, "cid": 1270270, "cname": "新城"}])", "<洛阳新城>"},
      {R"([903, {"type": 7, "cid": 1001001}, {"type": 6, "hid": 5}])", "与"},          // nobody knows them
      {R"([903, {"type": 15, "itemid": 10}, {"type": 16, "itemstr": "1|1000,10|50"}])", "元宝与银币x1000,元宝x50"},
      {R"([903, {"type": 56, "chief": 1, "state": 1}, {"type": 56, "chief": 3, "state": 2}])", "魏王与蜀国军师"},
      {R"([903, {"type": 14, "stype": 3}, {"type": 18, "worldpos": -1}])", "骑兵与未知"},
  };
  for (const auto& [message, text] : kCases) EXPECT_EQ(ConfigData::decodeSvcMsg(message), text) << message;
  // The whole table leaves a single complaint in the log, for the hero nobody knows; the other
  // gaps pass silently.
  EXPECT_EQ(takeErrors(), std::vector<std::string>{"the configuration has no row 5 0 0 in monst"});

  BattleSeasonOperate::setImperialCityType(2);
  EXPECT_EQ(ConfigData::decodeSvcMsg(R"([902, {"type": 56, "chief": 1, "state": 1}])"), "<魏国的国王>");
  std::string deep = "[901]";
  // Wraps the text 400 times into itself. Decoded to the end, the innermost word would stand
  // between 400 brackets; its absence shows that the decoder gives up at some depth.
  for (int i = 0; i < 400; ++i) deep = R"([902, {"type": 0, "value": )" + deep + "}]";
  EXPECT_EQ(ConfigData::decodeSvcMsg(deep).find("一"), std::string::npos);
}

TEST_F(Stage, ArmiesMarchFasterByWhatThePlayerHas) {
  ConfigData::init();
  ConfigData::take(Json::parse(R"({"cfg_tech": [{"tid": 9001, "ttype": 40, "tlv": 1, "tvalue": 1000},
      {"tid": 9002, "ttype": 41, "tlv": 1, "tvalue": 2500, "tech_series_id": 4008}],
    "cfg_vip": [{"vip": 3, "battle_move_rate": 1500, "talent_battle_move_rate": 2000}]})"));
  // A hundred seconds ahead of the server's clock, so what ends then is still running. The case
  // with vip_ts 5 has long run out and gains nothing.
  const std::string later = std::to_string(getSvcTime() + 100);
  const std::string vip = R"({"vip": 3, "vip_ts": )" + later + "}";
  const std::string talent = R"({"vip": 3, "vip_talent": [{"talent_type": 37, "ts": )" + later + "}]}";
  const auto buff = [&](int id, int type) {
    return fmt::format(R"({{"buffid": {}, "type": {}, "int_value": 1000, "end_ts": {}}})", id, type, later);
  };
  const struct {
    std::string player, tech, buffs;
    int land;
    int64_t to, seconds;
    double speed;
  } kCases[] = {
      {"{}", "[]", "[]", 0, 1103104, 56, 0.125},
      {vip, R"([{"tid": 9001}])", "[]", 0, 1103104, 45, 0.15625},
      {talent, "[]", "[" + buff(1, USER_BUFF_TYPE::MARCH_SPEED) + "]", 0, 1103104, 41, 1 / 5.76},
      {R"({"vip": 3, "vip_ts": 5})", "[]", "[" + buff(18405, 0) + "]", 231, 1103104, 56, 0.25},
      {"{}", "[]", "[" + buff(18405, 0) + "," + buff(18406, 0) + "]", 232, 1103104, 56, 0.125},
      {"{}", R"([{"tid": 9002}])", "[]", 201, 1103104, 45, 0.15625},
      {"{}", "[]", "[" + buff(18405, 0) + "]", 231, 1201201, 808, 0.25},               // into the centre by the speed itself
  };
  for (const auto& row : kCases) {
    changing(InfoType::PLAYER) = Json::parse(row.player);
    changing(InfoType::TECH) = Json::parse(row.tech);
    changing(InfoType::BUFF_USER) = Json::parse(row.buffs);
    EXPECT_EQ(battle_getDtTime(row.to, 1100100, row.land), row.seconds) << row.player << row.tech << row.buffs;
    EXPECT_DOUBLE_EQ(battle_getAtkMoveSpeed(row.land), row.speed) << row.player << row.tech << row.buffs;
  }
  // One step takes 8 seconds, and fetching soldiers doubles it.
  EXPECT_EQ(battle_getDtTime(1201202, 1201201, 0, {.fetchesSoldiers = true}), 16);
  EXPECT_EQ(battle_getDtTime({}, {}, 0), 0);
  changing(InfoType::TECH) = Json::parse(R"([{"tid": 9002}])");
  changing(InfoType::WILD_WINS) = Json::parse(R"({"win_count": 51})");
  // The technology that gave 45 seconds on this land no longer helps once 51 wins are counted.
  EXPECT_EQ(battle_getDtTime(1103104, 1100100, 201), 56);
}

}  // namespace
