// Mails that come while he plays.
#include "game/core/session.h"
#include "game/player/kept.h"
#include "tests/stage.h"

namespace {

TEST_F(Stage, MailsComeInAndAreFetchedOnResume) {
  enterCity();
  Json& box = changing(InfoType::MAIL);
  box = Json::parse(R"([1, [{"mid": 4, "mtype": 2}], {"1": 2}])");
  for (int times = 0; times < 2; ++times) push(3, R"({"mid": 5, "mtype": 9, "isread": 1})");   // the same once more
  EXPECT_EQ(box, Json::parse(R"([1, [{"mid": 5, "mtype": 9, "isread": 1}, {"mid": 4, "mtype": 2}], {"1": 2, "3": 1}])"));
  answer("getMailsInfoInit2", Json::parse(R"([1, [], {"4": 7}])"));
  EventCenter::dispatchEvent(EventName::PROCESS_ACTIVE);
  pass(0.2);
  EXPECT_EQ(box.el(3), Json::parse(R"({"4": 7})"));
}

}  // namespace
