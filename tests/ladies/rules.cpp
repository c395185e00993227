// What follows from the records of ladies, without a screen.
#include "game/config/config_data.h"
#include "game/ladies/lady.h"
#include "tests/stage.h"

namespace {

class Ladies : public Stage {};

TEST_F(Ladies, StandInTheOrderOfWhatTheyAreToThePlayer) {
  const Json owned = Json::parse(R"([{"fhid": 4, "h_id": 0, "fh_qua": 3}, {"fhid": 5, "h_id": 0, "fh_qua": 3}, {"fhid": 6, "h_id": 1, "fh_qua": 6},
      {"fhid": 7, "h_id": 2, "fh_qua": 1}, {"fhid": 8, "h_id": 3, "fh_qua": 2}, {"fhid": 9, "h_id": 4, "fh_qua": 6}])");
  const Json heroes = Json::parse(R"([{"h_id": 1, "enable": 21}, {"h_id": 2, "enable": 1}, {"h_id": 3, "enable": 11}])");
  const Json tokens =
      Json::parse(R"([{"itemid": 3001, "count": 10}, {"itemid": 3002, "count": 9}, {"itemid": 3004, "count": 99}, {"itemid": 3010, "count": 0}])");
  std::string order;
  for (const auto& [lady, standing] : listLadies(owned, tokens, heroes)) order += fmt::format("{}:{} ", lady.id(), static_cast<int>(standing));
  EXPECT_EQ(order, "1:0 7:1 6:1 8:1 9:1 4:2 5:2 2:3 ");
}

TEST_F(Ladies, LeadTheirHeroToWhatFitsTheirDays) {
  constexpr int64_t kNow = 1000;
  const struct {
    const char* lady;
    bool seen;
    const char* panel;
    Board::Say say;
    const char* button;
    bool back;
  } kCases[] = {
      {R"({"isborn": 1, "fh_flv": 9, "chip_story_reward": "1|1"})", true, "pnl_children", Board::Nothing, "", false},
      {R"({"isborn": 1, "fh_flv": 9})", false, "pnl_no_children", Board::Birth, "btn_next", false},
      {R"({"fh_flv": 4, "rebackInfo": {"fh_flv": 5}})", true, "pnl_no_children", Board::Nothing, "", true},
      {R"({"fh_flv": 4, "rebackInfo": ""})", true, "pnl_no_children", Board::Advice, "", false},
      {R"({"fh_flv": 5, "reback": {"fh_flv": 6}})", true, "pnl_no_children", Board::Nothing, "btn_marry", true},
      {R"({"fh_flv": 6, "status": 1, "add_fexp_ts": 1000, "rebackInfo": {"fh_flv": 6}})", true, "pnl_no_children", Board::Hope, "btn_birth", false},
      {R"({"fh_flv": 6, "status": 1, "add_fexp_ts": 1001})", true, "pnl_no_children", Board::OnceAndHope, "", false},
      {R"({"fh_flv": 6, "status": 1, "add_fexp_ts": 1001, "rebackInfo": {"fh_flv": 9}})", true, "pnl_no_children", Board::Once, "", true},
      {R"({"fh_flv": 6, "status": 1, "add_fexp_ts": 1001, "rebackInfo": {"fh_flv": 9}})", false, "pnl_no_children", Board::Love, "btn_next", false},
      {R"({"fh_flv": 6, "status": 1, "chip_story_reward": "3001|5"})", true, "pnl_piece", Board::Nothing, "", false},
  };
  for (const auto& [lady, seen, panel, say, button, back] : kCases) {
    SCOPED_TRACE(fmt::format("{} {}", lady, seen));
    const Board got = board({Json::parse(lady)}, kNow, seen);
    EXPECT_EQ(std::tuple(std::string_view(got.panel), got.say, std::string_view(got.button), got.back), std::tuple(panel, say, button, back));
  }
}

TEST_F(Ladies, GiveTheirHeroWhatTheyCan) {
  const Lady lady{Json::parse(R"({"fhid": 10, "fh_qua": 4})")};
  const Couple favoured{lady, 2000203}, other{lady, 2000304};
  EXPECT_TRUE(favoured.isFavoured());
  EXPECT_FALSE(other.isFavoured());
  EXPECT_EQ(abilityLines(other.gains(4)), (std::vector<std::string>{"攻击+160", "防御+160", "基础资质+3"}));
  EXPECT_EQ(shownAbilities(favoured.gains(4), 9).size(), 5);
  ConfigData::take(
      Json::parse(R"({"cfg_female_hero": [{"fhid": 1, "fh_itemid": 3001}], "cfg_female_hero_ability": [{"fhid": 1, "fh_qua": 1, "add_id": 1},
      {"fhid": 1, "fh_qua": 2, "add_id": 2}], "cfg_hero_common_ability": [{"add_id": 1, "add_type": 60, "add_value": 40}, {"add_id": 1, "add_type": 61,
      "add_value": 30}, {"add_id": 2, "add_type": 100, "add_value": 1500}, {"add_id": 2, "add_type": 10, "add_value": 5}]})"));
  const Couple plain{{Json::parse(R"({"fhid": 1, "fh_qua": 1})")}, 7};
  EXPECT_EQ(abilityLines(plain.gains(1)), std::vector<std::string>{"强防+70"});
  EXPECT_EQ(abilityLines(plain.gains(2)), std::vector<std::string>{"攻击+5"});             // aptitude only if she raises it already
}

TEST_F(Ladies, FindTheWayBackToWhatTheyFelt) {
  ConfigData::take(Json::parse(R"({"cfg_female_hero_flv": [{"lv": 3, "need_exp": 1000}, {"lv": 4, "need_exp": 1500}, {"lv": 5, "need_exp": 90}],
      "cfg_female_add_exp_rate": [{"index": 1, "rate": 10000}], "cfg_female_hero": [{"fhid": 90, "fh_allure": 1, "fh_hobby": 1}],
      "cfg_hero": [{"h_id": 900, "h_fit_ftype": 2}]})"));
  const auto way = [](int64_t points, int level) {
    const Json former = Json::map({{"fhid", 90}, {"h_id", 900}, {"fh_flv", level}});
    return wayBack({Json::map({{"fh_flv", 3}, {"fh_flv_exp", points}, {"rebackInfo", former}})});
  };
  EXPECT_EQ(way(200, 5), (WayBack{5, 2300, 600}));
  EXPECT_EQ(way(666, 4), (WayBack{4, 334, 100}));
  EXPECT_EQ(way(670, 4), (WayBack{4, 330, 99}));
  EXPECT_EQ(grown({3, 200}, 800), (Intimacy{3, 1000}));    // a full level ends with the next point
  EXPECT_EQ(grown({3, 200}, 2301), (Intimacy{5, 1}));
}

TEST_F(Ladies, MayHopeForAsManyChildrenAsTheirLevelsAllow) {
  const std::pair<int, const char*> kCases[] = {{0, "亲昵等级8后亲密互动有几率生儿育女"},
                                                {1, "亲昵等级15后亲密互动有几率生育二胎"},
                                                {4, "亲昵等级48后亲密互动有几率生育五胎"},
                                                {5, "当前武将已子孙满堂"}};
  for (const auto& [children, text] : kCases) EXPECT_EQ(plain(hopeOf(children)), text);
}

TEST_F(Ladies, SeeTheirChildrenGrowAYearAnHour) {
  const Lady lady{Json::parse(R"({"born_startts": 1000, "hero_son_born_need_ts": 61200})")};
  EXPECT_EQ(childhood(lady, 0), (Childhood{1, 0, false}));
  EXPECT_EQ(childhood(lady, 1000 + 5400), (Childhood{2, 50, false}));
  EXPECT_EQ(childhood(lady, 1000 + 61200), (Childhood{18, 100, true}));
  const Json girl = Json::parse(R"({"hs_sex": 0, "index": "lady_2"})");
  EXPECT_EQ(childPicture(girl, 4), "hero6/yinger.jpg");
  EXPECT_EQ(childPicture(girl, 12), "hero6/nvhai.jpg");
  EXPECT_EQ(childPicture(girl, 19), "hero3/lady_2.jpg");
}

}  // namespace
