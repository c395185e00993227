// What the server will stop for.
#include "game/settings/fore_notices.h"

#include "tests/stage.h"

namespace {

const char* const kAnnounced = R"([1, [
  {"id": 2, "open": 1, "start_ts": 1790000000, "stop_ts": "1789970000,1789985000", "extra": {"name": [
    [{"base": {"state_name": "越海", "ori_ustate": 3}, "consist": ["越海国", "会稽国", "建业国", "柴桑国", "庐江国", "豫章国", "临川国", "鄱阳国"]}],
    [{"base": "甲", "consist": ["甲国"]}, {"base": "乙", "consist": []}]]}},
  {"id": 9, "open": 1}, {"id": 1, "open": 0},
  {"id": 1, "open": 1, "start_ts": 1790000000, "end_ts": 1795000000, "stop_ts": "1789970000"}]])";

TEST_F(Stage, NoticesOfWhatIsAheadAreReadOneByOne) {
  answer("getAnnounce", Json::parse(kAnnounced));
  enterCity();
  pass(1);
  ASSERT_EQ(foreNotices().size(), 2u);
  EXPECT_FALSE(foreNotices()[0].isRead());
  showDialog("ForeNoticeList");
  pass(0.2);
  EXPECT_TRUE(says("越海-吴国") && says("待合并国家") && says("甲国"));
  EXPECT_TRUE(foreNotices()[0].isRead() && !foreNotices()[1].isRead());
  EXPECT_FALSE(cell("list", 1)["btn_more"].shown() || says("鄱阳国"));
  tap(cell("list", 2)["btn_more"]);
  EXPECT_TRUE(says("鄱阳国"));
  tap("btn1");
  tap(cell("list_act", 2));
  pass(0.2);
  EXPECT_TRUE(foreNotices()[1].isRead() && says("赛季玩法"));
  ForeNotice later = foreNotices()[1];
  later.row.set("stop_ts", "1789990000,1789995000");       // announced anew
  EXPECT_FALSE(later.isRead());
}

TEST_F(Stage, NoticesThatTheServerKeepsBackAreNoSecret) {
  answer("getAnnounce", refuse("预告暂不可读"));
  enterCity();
  pass(1);
  EXPECT_TRUE(says("预告暂不可读"));
}

}  // namespace
