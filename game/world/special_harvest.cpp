// The medal of the special harvest beside the map: when it comes, and the way to the cities that give more.
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/core/time_text.h"
#include "game/net/ask.h"
#include "game/net/pushes.h"
#include "game/player/activity.h"
#include "game/player/info_type.h"
#include "game/player/player_events.h"
#include "game/ui/managers.h"
#include "game/ui/side_column.h"

namespace {

constexpr int kActivity = 145;
enum Step { Over = -1, Announced, Counting, Runs };        // of the server

struct State {
  Scope& session;
  std::optional<int> step{};                               // nothing: there is no medal
  int64_t end = 0;                                         // of the step
  Scope next{};                                            // to ask again
};
SessionState<State> my;

std::optional<std::string> text() {
  switch (my->step.value_or(Over)) {
    case Announced: return tr("活动即将开始");
    case Counting: return tr("倒计时{1}", {timeText(std::max<int64_t>(0, my->end - getSvcTime()))});
    case Runs: return tr("活动进行中");
    default: return {};
  }
}

void hide() {
  my->step = {};
  my->next.end();
  mapSide().redraw();
}

void fetch() {
  const auto ended = [](bool ok) {
    if (!ok) hide();
  };
  ask(my->session, Request("getAct145Info").wait(Wait::Quiet).tell(Tell::Toast).ended(ended), [](const Reply& reply) {
    const Json now = reply.el(2);
    my->step = now["status"].as<int>();
    my->end = now["next_ts"].whole();
    my->next.end();
    const bool isOpen = my->step == Announced || my->end == 0;   // it tells no time yet; else a push says what changes
    if (isOpen && my->step != Over) my->next.after(1, fetch);
    mapSide().redraw();
  });
}

void look() {
  if (Uinfo::getActivityInfo(kActivity)) return fetch();
  hide();
}

const Loads entry{Loads::WORLD, [] {
                    constexpr int kPlace = 30;
                    mapSide().add(my->session,
                                  {.place = kPlace, .picture = "map/title/title_6.jpg", .text = text, .tap = [] { openDialog("SpecialHarvest"); }});
                    my->session.on(EventName::ACT145_PUSH, [](const Json&) { look(); });
                    my->session.on(EventName::INFO_CHANGED, [](const Json& kind) {
                      if (kind.text() == InfoType::ACTIVITY.name) look();
                    });
                    look();
                  }};

}  // namespace
