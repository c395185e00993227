// Medals beside the map: what unsettles the land, how long still, and the way there.
#include "game/config/names.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/core/time_text.h"
#include "game/net/pushes.h"
#include "game/player/activity.h"
#include "game/player/local_cache.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/ui/managers.h"
#include "game/ui/side_column.h"
#include "game/unrest/current_unrest.h"
#include "game/unrest/unrest.h"
#include "game/world/land.h"
#include "game/world/world.h"

namespace {

// Hangs medals beside the map from the table kMedals and writes below each how long its unrest
// still lasts, with times already past written as zero. The text function of a medal reads the
// current record, and an empty result means that no medal shows; a tap goes through openThere() to
// the fitting dialog. The load entry at the end adds the medals, remembers the records and then
// subscribes. Changed activity records lead to a redraw by follow(), while pushes from the server
// fetch anew and refresh the world.
std::string left(const char* text, int64_t end) { return tr(text, {timeText(std::max<int64_t>(0, end - getSvcTime()))}); }

// What is written below, and whether there is a medal at all.
std::optional<std::string> textOf(const Unrest& now) {
  const bool isOver = now.end() <= getSvcTime();
  // The unrests end differently: bandits, snowmen and traitors lose their medal when their time is
  // over, the tyrant and the south only when their last step has been told as well.
  switch (now.id()) {
    case Unrest::Bandits:
      if (isOver || now.step() < 1 || now.step() > 3) return {};
      return tr("{1}{2}", {ATKER_NAME(now.army()), left("{1}", now.until())});
    case Unrest::Tyrant:
      // Past its end but not yet slain, the medal stays: with an end of 1000 and the clock at
      // 1060, left() writes the time for 0.
      if (isOver && now.step() == TyrantStep::Slain) return {};
      return now.step() == TyrantStep::Announced ? left("开启倒计时{1}〔tyrant〕", now.start()) : left("倒计时{1}〔tyrant〕", now.end());
    case Unrest::South:
      if (isOver && now.step() == SouthStep::Over) return {};
      return now.step() == SouthStep::Announced ? left("开启倒计时{1}〔south〕", now.start()) : left("倒计时{1}〔south〕", now.until());
    case Unrest::Snowmen:
      if (isOver) return {};
      return now.isAnnounced() ? left("距离雪人刷新{1}", now.start()) : left("雪人已刷新{1}", now.end());
    case Unrest::Traitors:
      if (isOver) return {};
      return now.start() > getSvcTime() ? left("开启倒计时{1}〔rebels〕", now.start()) : left("活动倒计时{1}〔rebels〕", now.end());
    default: return {};
  }
}

void openThere(Unrest::Id id) {
  // Read anew at the tap, as the record may have changed since the medal was drawn.
  const Unrest now = unrest(id);
  if (!now.row || (id == Unrest::South && now.step() == SouthStep::Closed)) return tell(Tell::Window, runs("活动尚未开启"));
  switch (id) {
    case Unrest::Bandits: return openDialog("ActivityBanditsInvaded");
    case Unrest::Tyrant: return openDialog("BossUnrestDetail");
    case Unrest::South:
      // Both dialogs get the row as their argument and work out the step from it themselves.
      return now.step() == SouthStep::Announced ? openDialog("south_enemy_invade_not_start", now.row)
                                                : openDialog("south_enemy_invade_start", now.row);
    case Unrest::Snowmen: return openDialog("ActivitySnowman");
    case Unrest::Traitors: return openDialog("BetrayedArmyRank", now.row);
  }
}

// Some change their picture on the way: these have two medals, of which one shows.
struct Medal {
  int place;
  Unrest::Id of;
  const char* picture;
  // The default accepts every record and serves unrests with a single picture. A plain function
  // pointer is enough because the lambdas capture nothing, and it lets the table be constexpr.
  bool (*isIt)(const Unrest&) = [](const Unrest&) { return true; };
};
// Decides between the two pictures of the south; any step not listed here shows the second.
bool isMarching(const Unrest& south) {
  return south.step() == SouthStep::Announced || south.step() == SouthStep::Runs || south.step() == SouthStep::RunsOn;
}
// The conditions of a pair are exact opposites, so one of the two fits whatever the record says,
// and both can share a place. Change one only together with the other, or both medals show, or
// neither.
constexpr Medal kMedals[] = {
    {10, Unrest::Bandits, "map/title/title_4.jpg", [](const Unrest& now) { return now.army() != LandType::RIDERS; }},
    {10, Unrest::Bandits, "map/title/title_5.jpg", [](const Unrest& now) { return now.army() == LandType::RIDERS; }},
    {40, Unrest::Tyrant, "map/title/title_9.jpg", [](const Unrest& now) { return now.step() != TyrantStep::Slain; }},
    {40, Unrest::Tyrant, "map/title/title_10.jpg", [](const Unrest& now) { return now.step() == TyrantStep::Slain; }},
    {50, Unrest::South, "map/title/title_11.jpg", [](const Unrest& now) { return isMarching(now); }},
    {50, Unrest::South, "map/title/title_12.jpg", [](const Unrest& now) { return !isMarching(now); }},
    {60, Unrest::Snowmen, "map/title/title_15.jpg"},
    {70, Unrest::Traitors, "map/title/title_16.jpg"},
};

struct State {
  Scope& session;
  // The records as last seen, kept only for comparison; the medals themselves read unrest().
  Json known{};
};
SessionState<State> my;

// Keyed by unrest, so the two medals of a pair write the same row under the same key and five
// entries remain.
Json records() {
  Json all = Json::map();
  for (const Medal& medal : kMedals) all.set(std::to_string(medal.of), unrest(medal.of).row);
  return all;
}

void follow() {
  // The new records are stored in the same step that yields the old ones, so the next call
  // compares with these even when nothing was redrawn.
  const Json before = std::exchange(my->known, records());
  if (before != my->known) mapSide().redraw();
}

// While the south is on its way and when it has gone, other things can be found around the castle.
void findAnew() {
  const int step = unrest(Unrest::South).step();
  if (step != SouthStep::Runs && step != SouthStep::Settles) return;
  // The cache has to be emptied before the event, or those who ask again could still be served the
  // old finds.
  LocalCache::clearData(Cache::MAP_COLLECT);
  EventCenter::dispatchEvent(EventName::ON_MAP_UPDATED);   // whoever shows them asks again
  refetch(my->session, {InfoType::BAG});
}

// Who camps on the map may have changed, also where the records are the same.
void lookAround(const Json&) {
  // The result flag is ignored: the world is refreshed even if the fetch failed.
  refetch(my->session, {InfoType::ACTIVITY}, [](bool) { World::refresh(); });
}
// Asks for this one activity and does the rest in the callback, so that findAnew() judges the
// south by the step after the answer, not before it.
void lookAt(Unrest::Id only) {
  Uinfo::checkActOpen(my->session, only, [only](const Json&) {
    if (only == Unrest::South) findAnew();
    World::refresh();
  });
}
// The bandits are missing here because their push brings the new value along, which is stored
// directly; for these four the record is asked for.
constexpr std::pair<Event, Unrest::Id> kTurns[] = {{EventName::ACT179_PUSH, Unrest::Tyrant},
                                                   {EventName::ACT184_PUSH, Unrest::South},
                                                   {EventName::ACT193_PUSH, Unrest::Snowmen},
                                                   {EventName::ACT198_PUSH, Unrest::Traitors}};

const Loads entry{Loads::WORLD, [] {
                    // The functions below keep a reference to medal. That holds because kMedals
                    // has static storage and outlives the loop.
                    for (const Medal& medal : kMedals)
                      mapSide().add(my->session, {.place = medal.place,
                                                  .picture = medal.picture,
                                                  .text = [&medal]() -> std::optional<std::string> {
                                                    // Three things can withhold the medal: no record,
                                                    // the other picture of the pair, or textOf() finding
                                                    // nothing to announce.
                                                    const Unrest now = unrest(medal.of);
                                                    return now.row && medal.isIt(now) ? textOf(now) : std::nullopt;
                                                  },
                                                  .tap = [&medal] { openThere(medal.of); }});
                    // Filled before follow() can be called, so the first change is compared with
                    // the present records and not with an empty value.
                    my->known = records();
                    my->session.on(EventName::INFO_CHANGED, [](const Json& kind) {
                      if (kind.text() == InfoType::ACTIVITY.name) follow();
                    });
                    using namespace EventName;
                    my->session.on(ACT139_PUSH, [](const Json& value) { setActivityValue(Unrest::Bandits, value); });
                    my->session.on({ACTIVITY, ACT139_PUSH}, lookAround);
                    // of refers to an element of the static table, not to a copy in the loop, and
                    // so stays valid for the handler.
                    for (const auto& [push, of] : kTurns) my->session.on(push, [&of](const Json&) { lookAt(of); });
                  }};

}  // namespace
