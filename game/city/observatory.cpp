// The observatory gathers star dust by itself. What can be collected hangs over it; until then its panel tells how long that takes.
#include "engine/ui/layout.h"
#include "game/city/building_manager.h"
#include "game/city/city.h"
#include "game/city/plot_parts.h"
#include "game/city/signs.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/net/pushes.h"
#include "game/player/building.h"
#include "game/player/player_events.h"
#include "game/shell/game_ui.h"
#include "game/ui/countdown.h"
#include "game/ui/effects.h"
#include "game/ui/message_manager.h"

namespace {

constexpr int kPos = BuildingType::HEROSTAR;

struct State {
  Scope& session;
  int64_t stored = 0, end = 0, interval = 0;               // end: of the next portion, in the time of the server
  Widget panel{}, work{};                                  // its own, and that of building work, which lies at the same place
  std::optional<Deadline> next{};
};
SessionState<State> my;

void collect();
void draw() {
  if (my->stored > 0)
    BuildingManager::add_BuildingBubble(kPos, "herostar/3.png", collect);
  else
    BuildingManager::remove_BuildingBubble(kPos);
  my->next->due(my->stored > 0 ? 0 : my->end);
}

void fetch() {
  if (!my->panel || !Uinfo::hasBuilding(kPos)) return;
  ask(my->session, Request("getObservatoryInfo").wait(Wait::Quiet).once(), [](const Reply& reply) {
    const Json dust = reply.el(2);
    const auto number = [&](const char* field) { return dust[field].whole(); };
    const bool enough = number("observatory_store") + number("observatory_daily") >= number("observatory_output_daily_upper_bound");   // today
    my->stored = number("observatory_store");
    my->interval = number("observatory_output_interval");
    my->end = number(enough ? "observatory_daily_reset" : "observatory_last") + my->interval;
    my->panel["lbl_time"].color(enough ? Color{255, 80, 80} : kWhite);
    draw();
  });
}

void collect() {
  const auto ended = [](bool ok) {
    if (!ok || my->stored == 0) fetch();
  };
  const auto keep = [](const Reply& reply) { addItems(getRewardTable(reply.el(2)["output"]), Show::None); };
  ask(my->session, Request("gainObservatoryOutput").wait(Wait::Quiet).once().store(keep).ended(ended), [](const Reply& reply) {
    --my->stored;
    draw();
    playOnce(my->session, BuildingManager::itemAt(kPos), "harvest");
    SoundPlayer::play(SoundType::HARVEST);
    const int64_t times = reply.el(2)["crit"].whole();
    if (times >= 2) MessageManager::show_CRITICAL({times});
    MessageManager::show(tr("收集{1}个星尘", {reply.el(2)["output"].el(1)["count"]}));
  });
}

void showTime() {
  const int64_t left = my->end - getSvcTime();
  const bool waits = my->stored == 0 && left > 0 && !my->work.shown() && BuildingManager::itemAt(kPos).shown();
  my->panel.show(waits);
  if (!waits) return;
  my->panel["lbl_time"].text(timeText(left, TimeText::HourClock));
  my->panel["pb"].percent(percentDone(left, my->interval));
}

void begin() {
  const Widget map = City::map();
  const std::string work = fmt::format("state_{}", kPos);
  if (my->panel || !map.has(work)) return;
  my->work = map[work];
  const NodePtr panel = layouts::make("BuildingState");
  panel->setName("stardust");
  panel->setPosition(my->work.place());
  map["state"].add(panel);
  my->panel = Widget(panel);
  my->panel["img_type"].picture("ui/city_raw/btn_0348.png");
  my->next.emplace(my->session, fetch);
  my->session.every(1, showTime);
  fetch();
}

const Loads entry{Loads::CITY_STATE, [] {
                    using namespace EventName;
                    begin();
                    my->session.on(BUILDING_UNLOCK, [](const Json&) { begin(); });
                    my->session.on(PUSH_STARDUST_UPDATE, [](const Json&) { fetch(); });
                    my->session.on(BUILDING_FINISH, [](const Json& row) {
                      if (Building{row}.pos() == kPos) fetch();
                    });
                  }};

}  // namespace
