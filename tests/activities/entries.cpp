// The ways beside the city to what is new.
#include "game/core/server_time.h"
#include "tests/stage.h"

namespace {

class CityWays : public Stage {
 protected:
  Widget way(std::string_view name) const {
    for (int row = 1; const Widget made = cell("city_side", row); ++row)
      if (made["lbl"].text() == name) return made;
    return {};
  }
};

TEST_F(CityWays, LeadToWhatIsAnnounced) {
  answer("getAnnounce",
         ok(Json::array({Json::map({{"id", 1}, {"open", 1}, {"stop_ts", "1700000000,1700016200"}}), Json::map({{"id", 9}, {"open", 1}})})));
  answer("getActivityForce", ok(Json::map({{"is_open", 1}, {"open_ts", getSvcTime() - 9}})));
  answer("getAllActivity", ok(Json::array({Json::map({{"aid", 185}, {"avalue", 2}, {"endts", getSvcTime() + 9000}})})));
  enterCity();
  pass(2);
  DialogManager.closeAllDialog();
  tap("btn_fold");
  EXPECT_TRUE(way("预告") && way("客户端转移") && way("周年庆"));
}

TEST_F(CityWays, FoldAndCallFromThere) {
  constexpr int kButtons = 112;
  enterCity();
  EXPECT_TRUE(way("VIP充值") && !way("彗星降世"));
  EXPECT_TRUE(part("btn_fold")["red_point"].shown());      // one of those behind it calls
  tap("btn_fold");
  ASSERT_TRUE(way("彗星降世"));
  EXPECT_FALSE(part("btn_fold")["red_point"].shown());
  pass(0.3);                                               // it unfolds softly
  EXPECT_GE(part("btn_fold").node()->toWorld({0, 0}).y, kButtons);
  tap("btn_fold");
  EXPECT_FALSE(way("彗星降世"));
  tap(way("VIP充值")["plate"]);                              // its name leads there, too
  EXPECT_TRUE(isShow("VIP"));
}

}  // namespace
