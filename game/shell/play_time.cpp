// The rules against playing too long: the server tells the hours, and when he has to leave.
#include "engine/time.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/platform/user.h"
#include "game/ui/question.h"

namespace {

std::string dateAndTime(int64_t stamp) {
  const Time::Calendar at = Time::calendar(stamp);
  const auto two = [](int number) { return fmt::format("{:02}", number); };
  return tr("{1}年{2}月{3}日 {4}:{5}:{6}", {at.year, two(at.month), two(at.day), two(at.hour), two(at.minute), two(at.second)});
}

struct PlayTime {
  Json row{};
  int64_t hours() const { return row["online_ts"].whole() / 3600; }      // today
  int64_t next() const { return row["next_enable_login_ts"].whole(); }   // when he may come again, once he has to leave
  bool isNearlyOver() const { return row["is_advance_ten_minutes"].flag(); }
};

void tellPlayTime(const Json& told) {
  const PlayTime notice{told};
  const int64_t hours = notice.hours(), next = notice.next();
  if (next > getSvcTime()) {
    User::anti_addiction = true;
    const char* const text =
        "您今日累计游戏时间已经超过{1}小时，您在一段时间内将无法登陆游戏，您下次可以登陆的时间为{2}，请合理安排游戏时间，点击“确定”即可退出游戏";
    return insist(session(), {.text = runs(text, {}, {hours, dateAndTime(next)}), .no = nullptr}, doLogout);
  }
  const char* const soon = "您今日的游戏时间已经很长了，根据防沉迷规则，您将在10分钟后被强制下线，请提前做好准备，以免造成不必要的损失。";
  const char* const longPlayed = "您今日累计游戏时间已经超过{1}小时，请合理安排游戏时间，劳逸结合。点击“确定”即可继续游戏";
  tell(Tell::Window, runs(notice.isNearlyOver() ? soon : longPlayed, {}, {hours}));
}

const Loads listening{Loads::START, [] { onDecoded(session(), EventName::AVOID_LONG_GAME_TIME, tellPlayTime); }};

}  // namespace
