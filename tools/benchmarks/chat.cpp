#include "tools/benchmarks/chat.h"

#include "engine/time.h"
#include "engine/ui/scroll_view.h"
#include "game/net/frame.h"
#include "game/net/pushes.h"
#include "game/ui/managers.h"
#include "tools/benchmarks/session.h"
#include "tools/login.h"

namespace {

constexpr int kWidth = 750, kHeight = 1334, kMessages = 1000, kUpdates = 600;

void hear(int number) {
  const Json message = Json::map({{"uid", 2000 + number % 40},
                                  {"uname", "夜雨秉烛"},
                                  {"ulevel", 86},
                                  {"ustate", 1},
                                  {"channel", 1},
                                  {"chat_bubble", number % 6},
                                  {"msg", "八点整，云梦泽[212,348]，骑兵先行，弓兵跟上，别忘了补满兵力再出发！"},
                                  {"ts", Time::wall()}});
  EventCenter::dispatchEvent(EventName::CHAT_DATA, Json::array({ProtocolReceive::CHAT, message.write()}));
}

// What an update costs on the average, and at most.
template <class Act> void measure(Session& session, const char* what, int updates, Act act) {
  double all = 0, longest = 0, paint = 0;
  for (int number = 0; number < updates; ++number) {
    const double begin = Time::processor();
    act(number);
    session.program.update();
    const double took = Time::processor() - begin;
    all += took;
    longest = std::max(longest, took);
    paint += session.draw();
  }
  fmt::print("{}  update_ms {:.3f}  longest_ms {:.2f}  paint_ms {:.3f}  memory_mb {}\n", what, all * 1000 / updates, longest * 1000,
             paint * 1000 / updates, memoryInMb());
}

}  // namespace

void benchChat() {
  Session session(kWidth, kHeight);
  session.showLogin();
  tapLogin();
  session.enterGame();
  for (int number = 0; number < kMessages; ++number) hear(number);
  measure(session, "opened", 30, [](int update) {
    if (update == 0) openDialog("ChatUI");
  });
  measure(session, "a message each", kMessages, hear);
  const auto list = DialogList::shown("ChatUI")->root()["list_channel_1"].as<ScrollView>();
  measure(session, "scrolled", kUpdates, [&](int update) { list->jumpTo({0, 100 - 100.f * static_cast<float>(update) / kUpdates}); });
}
