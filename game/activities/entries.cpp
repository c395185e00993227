// The ways from the city to activities: to their list, and to some that have a way of their own.
#include "game/activities/calendar.h"
#include "game/core/session.h"
#include "game/player/activity.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/shell/game_ui.h"
#include "game/state/season.h"
#include "game/ui/managers.h"
#include "game/ui/side_column.h"

namespace {

using Title = std::optional<std::string>;

void openList(int aid) {
  // If it hasn't begun, hasBegun itself tells the player when it will, so nothing more is done
  // here.
  if (hasBegun({Uinfo::getActivityInfo(aid)})) openDialog("ActivityList", aid);
}
// Ignores the id, as the list is opened as a set and not at one activity.
void openAnniversary(int) { openDialog("ActivityList", 0, Json(), "anniversary2"); }
bool anniversaryCalls() { return anyCalls(ActivitySet::Anniversary); }
void openFestival(int aid) {
  if (hasBegun({Uinfo::getActivityInfo(aid)})) openDialog("SpringFestivalList");
}
bool festivalCalls() { return std::ranges::any_of(activitiesOf(ActivitySet::Festival), &Activity::calls); }

// Activities with a way of their own, while the server lists them.
struct Way {
  int place, aid;
  const char *name, *picture;
  void (*open)(int aid) = openList;
  bool (*calls)() = nullptr;
  int64_t edition = 0;                                     // the anniversary changes its picture
};
constexpr int kAnniversary = 185;
// The three anniversary rows share a place and an id, but at most one of them has a name at a
// time, so they don't stand there together.
constexpr Way kWays[] = {{20, kAnniversary, "周年庆", "ui_1334/button/btn_165.png", openAnniversary, anniversaryCalls},
                         {20, kAnniversary, "周年庆", "ui_hp/button/btn_071.png", openAnniversary, anniversaryCalls, 2},
                         {20, kAnniversary, "周年庆", "ui_hp/button/btn_0572.png", openAnniversary, anniversaryCalls, 3},
                         {21, 126, "强国策", "ui_hp/button/btn_093.png"},
                         {22, 1004, "特价礼包", "ui_hp/button/btn_094.png"},
                         {23, 421, "幸运罗盘", "ui_hp/button/btn_090.png"},
                         {24, 601, "春节活动", "ui_1334/button/btn_191.png", openFestival, festivalCalls}};

// Gives no title when the activity isn't listed or another edition is on. For the anniversary a
// value of 2 or 3 is the edition and any other counts as 0: with value 3 only the row with edition
// 3 has a name. Other activities count as 0, which matches the default of their rows.
Title nameOf(const Way& way) {
  const Json activity = Uinfo::getActivityInfo(way.aid);
  const int64_t value = Activity{activity}.value().whole(), edition = way.aid == kAnniversary && (value == 2 || value == 3) ? value : 0;
  return activity && edition == way.edition ? tr(way.name) : Title();
}

Title season() { return currentSeason().on ? BattleSeasonOperate::getSeasonName(currentSeason().number) : Title(); }
bool seasonCalls() { return BattleSeasonOperate::hasCptRewardToClaim() || BattleSeasonOperate::isEntryRedSpotShow(); }
Title activities() { return allActivities().empty() ? Title() : tr("游戏活动"); }

const Loads entry{
    Loads::TOOLS, [] {
      constexpr double kHour = 3600;
      // Asked again every 3600 seconds, so that an activity which comes or goes during a long
      // session is noticed.
      session().every(kHour, [] { refetch(session(), {InfoType::ACTIVITY}); });
      Uinfo::checkActOpen(session(), kAnniversary);        // its edition
      SideColumn& side = citySide();
      side.add(
          session(),
          {.place = 1, .picture = "ui_1334/button/btn_188.png", .text = season, .tap = [] { openDialog("BattleSeason"); }, .calls = seasonCalls});
      side.add(session(), {.place = 5,
                           .picture = "ui_hp/button/btn_092.png",
                           .text = activities,
                           .tap = [] { openDialog("ActivityList"); },
                           .calls = [] { return anyCalls(ActivitySet::Normal); },
                           .glows = true});
      // The rows are captured by reference, which holds because kWays is static; a local table
      // would leave the buttons with dangling references.
      for (const Way& way : kWays)
        side.add(session(), {.place = way.place,
                             .picture = way.picture,
                             .text = [&way] { return nameOf(way); },
                             .tap = [&way] { way.open(way.aid); },
                             .calls = way.calls});
      session().on(EventName::CHECK_ENTRY_RED_POINT, [&side](const Json&) { side.redraw(); });
      session().on(EventName::CLIENT_TRANSFER, [&side, isThere = false](const Json&) mutable {
        // The entry must be added only once, however often the event comes. exchange returns the
        // old flag and sets it: the first call gets false and goes on, later ones get true and
        // leave. The flag lives in the handler, hence mutable.
        if (std::exchange(isThere, true)) return;
        side.add(session(),
                 {.place = 40, .picture = "ui_1334/button/btn_525.png", .text = [] { return tr("客户端转移"); }, .tap = GameUI::changeClient});
      });
    }};

}  // namespace
