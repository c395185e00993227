// The famous generals of the states, against the local game: who can be won, and how.
#include "engine/time.h"
#include "game/heroes/famous_general.h"
#include "game/items/items.h"
#include "tests/stage.h"

namespace {

// Checks how a famous general can be won, first by rule and then on the screen. The table test
// hands server entries straight to FamousGeneral and needs no city. The others start in the open
// StateGeneral window, tap a general found by level and column, answer the question with btn_yes,
// and then compare the jade, the request sent or the text shown.
constexpr int kJade = 74;

class Generals : public Stage {
 protected:
  void SetUp() override {
    enterCity();
    showDialog("StateGeneral");
    pass(0.3);
  }
  Widget general(int level, int column) const { return cell("list_general", level)[fmt::format("hero_{}", column)]; }
};

TEST(FamousGenerals, AreWonByAVisitOrALady) {
  using Way = FamousGeneral::Way;
  // Two rows stand on either side of this moment: open_ts 1001 still lies ahead and gives no way,
  // while 1000 already gives a visit.
  constexpr int64_t kNow = 1000;
  const struct {
    const char* entry;                                     // of the server
    bool hasLady, full;
    Way way;
    const char* state;
  } cases[] = {
      {"", false, false, Way::None, "国家等级未达成"},
      {"", true, false, Way::Lady, ""},
      {R"({"status": 0})", false, false, Way::Visit, ""},
      {R"({"status": 1})", false, false, Way::None, "等待招募"},
      {R"({"status": 2})", false, false, Way::None, "名将已获得"},
      {R"({"status": 0, "open_ts": 1001})", true, false, Way::None, ""},
      {R"({"status": 0, "open_ts": 1000})", false, false, Way::Visit, ""},
      {R"({"status": 0, "fh_id": 16})", true, false, Way::Lady, ""},
      {R"({"status": 2, "fh_id": 16})", true, false, Way::Lady, ""},
      {R"({"status": 0, "fh_id": 16})", true, true, Way::Visit, ""},
      {R"({"status": 1, "fh_id": 16, "htype": 1})", true, false, Way::None, "等待招募"},
      {R"({"status": 2, "fh_id": 16, "htype": 1})", true, false, Way::None, "女将寻访已获得"},
      {R"({"status": 2, "fh_id": 16, "htype": 1})", true, true, Way::None, "名将已获得"},
  };
  // A full house closes only the lady's way: status 0 with fh_id 16 gives Lady, but with full set
  // it falls back to Visit. Status 2 still leaves the lady's way open until htype 1 is there as
  // well.
  for (const auto& [entry, hasLady, full, way, state] : cases) {
    SCOPED_TRACE(fmt::format("{} {} {}", entry, hasLady, full));
    const FamousGeneral general{.entry = Json::parse(entry), .lady = hasLady ? Json::map({{"fhid", 16}}) : Json()};
    EXPECT_EQ(general.way(kNow, full), way);
    EXPECT_STREQ(general.state(kNow, full), state);
  }
}

TEST_F(Generals, OneIsVisitedAndAwaitedInTheHall) {
  // Read before the visit, so that only the difference of 20 counts and not what the player starts
  // with.
  const int64_t jade = getItemNum(kJade);
  EXPECT_TRUE(says("当前已被招降名将 3/6"));
  ASSERT_TRUE(general(1, 3)["btn_visit"].shown());
  tap(general(1, 3)["img_qua_frame"]);
  pass(0.3);
  ASSERT_TRUE(isShow("StateHeroDetail"));
  tap("btn_visit");
  pass(0.3);
  EXPECT_FALSE(isShow("StateHeroDetail"));
  EXPECT_TRUE(says("押赴聚贤馆"));
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(sent("visitSeasonStateHero"), Json::array({1000302}));
  EXPECT_EQ(getItemNum(kJade), jade - 20);
  EXPECT_TRUE(says("已被押赴聚贤馆"));
  tap("btn_close");
  pass(0.3);
  EXPECT_EQ(general(1, 3)["lbl_status"].text(), "等待招募");
}

TEST_F(Generals, ARefusalNamesWhatHeLacks) {
  asPlayer([](server::Player& player) {
    // The items are changed and set back whole, so nothing but the jade is missing and the refusal
    // can have no other reason among them.
    Json items = player.world["items"];
    items.set(std::to_string(kJade), 0);
    player.world.set("items", items);
  });
  tap(general(1, 3)["btn_visit"]);
  pass(0.3);
  tap("btn_yes");
  pass(0.5);
  EXPECT_TRUE(says("玉玺碎片不足"));
}

TEST_F(Generals, ALadyWinsOneAndNoMore) {
  const int64_t jade = getItemNum(kJade);
  tap(general(2, 3)["btn_female_visit"]);
  pass(0.3);
  EXPECT_TRUE(says("使美人计获此名将"));
  tap("btn_yes");
  pass(0.5);
  // Half of what the visit in the hall test costs, 10 against 20.
  EXPECT_EQ(getItemNum(kJade), jade - 10);
  EXPECT_TRUE(says("今日汝以美人计擒吾"));
  tap("btn_close");
  pass(0.3);
  EXPECT_EQ(general(2, 3)["lbl_status"].text(), "等待招募");
}

TEST_F(Generals, WhoComesLaterIsVisitedThen) {
  const Widget later = general(2, 1);
  EXPECT_TRUE(later["pnl_time"].shown());
  EXPECT_FALSE(later["btn_visit"].shown());
  Time::advance(42200);
  // The clock has jumped; the open window now needs a little time to put the button where the
  // countdown was.
  pass(3);
  EXPECT_FALSE(general(2, 1)["pnl_time"].shown());
  EXPECT_TRUE(general(2, 1)["btn_visit"].shown());
}

}  // namespace
