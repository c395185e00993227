#include "game/world/territory.h"

#include <algorithm>

#include "engine/animation.h"
#include "game/core/events.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/net/pushes.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/state/season.h"
#include "game/ui/countdown.h"
#include "game/world/areas.h"
#include "game/world/overlays.h"
#include "game/world/projection.h"
#include "game/world/world.h"

namespace {

void begin();
struct State {
  Scope& session;
  int64_t opening = 0;
  Deadline opens{session, begin};
};
SessionState<State> my;

void begin() {                                             // the world is another one from now on
  refetch(my->session, {InfoType::WORLD_MAP_STEP}, [](bool ok) {
    if (ok) EventCenter::dispatchEvent(EventName::WORLD_MAP_STEP_UPDATE);
  });
}

void cityHasGrown(const Json& levels) {                    // "1250230,6,2": which, its level, that of its palace
  const std::vector<int64_t> told = numbers(levels.text());
  if (!told.empty() && World::landAt(Spot::of(told[0]))) World::refresh();
}

const Loads entry{Loads::WORLD, [] {
                    Territory::fetch();
                    my->session.on(EventName::PROCESS_ACTIVE, [](const Json&) { Territory::fetch(); });
                    my->session.on(EventName::CPT_CITY_LV_CHANGE, cityHasGrown);
                  }};

bool isEmpty(const Land* land) { return !land || land->kind().group == LandKind::Group::Open; }
bool isOwn(const Land* land) { return land && Uinfo::getUState() > 0 && land->owner() == Uinfo::getUState(); }

void flashOne(Spot spot) {
  const AnimationPtr light = Animation::of("not_war");
  light->setAnchor({0.5f, 0.5f});
  light->onComplete([light = light.get()] { light->remove(); });
  light->play({}, Animation::Rounds::Once);
  overlays::put("flash", spot.castleId(), {middleOf(spot), overlays::Layer::Frames}, light);
}

}  // namespace

std::vector<Spot> fieldsAround(const std::vector<Spot>& inside) {
  std::vector<Spot> all;
  for (const Spot spot : inside)
    for (int x = spot.x - 1; x <= spot.x + 1; ++x)
      for (int y = spot.y - 1; y <= spot.y + 1; ++y)
        if (!std::ranges::count(inside, Spot{x, y}) && !std::ranges::count(all, Spot{x, y})) all.push_back({x, y});
  return all;
}

bool Territory::mayOccupy(Spot spot) {
  const Land* const here = World::landAt(spot);
  return !isOwn(here) &&
         std::ranges::any_of(fieldsAround(here ? here->fields() : std::vector{spot}), [](Spot next) { return isOwn(World::landAt(next)); });
}

void Territory::flash() {
  std::vector<Spot> free;
  for (const Land& land : World::lands())
    if (isOwn(&land))
      for (const Spot spot : fieldsAround(land.fields()))
        if (const Land* const next = World::landAt(spot); isEmpty(next) && !isOwn(next) && spot.isCentral() && !std::ranges::count(free, spot))
          free.push_back(spot);
  std::ranges::for_each(free, flashOne);
}

void Territory::fetch(Fn then) {
  const auto take = [](const Reply& reply) {
    const Json told = reply.el(2);
    if (told["status"]) BattleSeasonOperate::setImperialCityTypeByStatus(told["status"].as<int>());
    if (told["open_ts"]) {
      my->opening = told["open_ts"].whole();
      my->opens.due(my->opening + 1);
    }
  };
  ask(my->session, Request("getNewInnerInfo").wait(Wait::Quiet).store(take), [then = std::move(then)](const Reply&) {
    if (then) then();
  });
}
int64_t Territory::opening() { return my->opening; }
