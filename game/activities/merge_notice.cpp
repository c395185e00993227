// Two servers become one: when, and which.
#include "engine/time.h"
#include "game/activities/page.h"
#include "game/config/names.h"
#include "game/net/ask.h"
#include "game/platform/game_server.h"
#include "game/player/activity.h"
#include "game/ui/colors.h"

namespace {

class MergeNotice : public ActivityPage {
  void load() override {
    ask(shown, Request("getAct178Info").tell(Tell::Toast), [this](const Reply& reply) {
      constexpr float kLines = 25;
      const Json other = reply.el(2);
      // The day of the merger is the end of this activity itself; the answer only tells of the
      // other server.
      const Time::Calendar day = Time::calendar(Activity{Uinfo::getActivityInfo(aid)}.end());
      const std::string name = CommonUtil::getShortServerName(GameServer{other}.sign(), GameServer{other}.number(), other["state"].as<int>());
      constexpr const char* kText =
          "为了给各位主公带来更好的游戏体验，让各位主公结识更多的盟友，系统会在{1}月{2}日将本国与{3}进行合并。各位主公将会得到丰厚的补偿奖励。"
          "期待各位主公联手新的盟友再创辉煌！";
      // Month, day and name fill {1}, {2} and {3} in this order: an end on the 8th of March reads
      // "3月8日". The text has no bars, so a single colour is enough for it.
      write(ui["pnl_desc"], runs(kText, {LightWindowTxtColor::CUSTOM}, {day.month, day.day, name}, 24), {.x = 0.5f, .y = 0.5f, .lineSpace = kLines});
    });
  }
};
const DialogEntry<MergeNotice> entry{"Activity178", {.layout = "Activity178", .host = Host::Page, .sample = {178}}};

}  // namespace
