#include "game/buildings/wall.h"

#include "game/city/auto_helpers.h"
#include "game/city/signs.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/net/pushes.h"
#include "game/player/hero.h"
#include "game/player/player_events.h"
#include "game/player/wall.h"
#include "game/ui/managers.h"

namespace {

constexpr std::string_view kSeat = "seat";

struct State {
  Scope& session;
  Json guards = Json::array(), wall{};
};
SessionState<State> my;

void keep(const Json& news) {                              // some only tell whether it is broken
  if (news["wall"]) my->wall = news["wall"];
  if (!news["guards"]) return;
  my->guards = Json::array();
  for (const Json& guard : news["guards"])
    if (Hero{guard}.id() > 0) my->guards.add(guard);       // not the empty seats
  rows::sort(my->guards, {{kSeat, Up}});
}

std::optional<Hint> callForGuards() {
  if (std::ssize(my->guards) >= Wall::places() || Wall::wait() >= 0 || AutoDefense.isOn()) return {};
  return Hint{tr("补充城防"), [] { openDialog("DefenseModNext"); }};
}

const Loads listening{Loads::START, [] {
                        my->session.on(EventName::WALL_UPDATE, keep);
                        my->session.on(EventName::ON_WALL_CHANGE, [](const Json&) { UinfoInterface::checkWall(); });
                      }};
const Loads sign{Loads::CITY_STATE, [] { hint(my->session, BuildingType::WALL, callForGuards); }};

}  // namespace

const Json& Wall::guards() { return my->guards; }
int64_t Wall::places() { return std::clamp<int64_t>(my->wall["hero_count"].whole(), 0, 100); }   // each is a cell
int64_t Wall::wait() { return my->wall["ts"].whole() - getSvcTime(); }
Items Wall::cureCost() { return getRewardTable(my->wall["hero_cure"]); }
Items Wall::trainingCost() { return gold(my->wall["hero_cost"].whole()); }

void Wall::take(const Reply& reply) { UinfoInterface::tellWall(reply); }
void Wall::takeGuards(const Reply& reply) {
  Json all = my->guards;
  for (const Json& guard : reply.el(2)) rows::put(all, kSeat, guard);
  EventCenter::dispatchEvent(EventName::WALL_UPDATE, Json::map({{"isBroken", reply.el(4)}, {"guards", all}}));
}
void Wall::endWait() { my->wall.set("ts", 0); }
