/*
 * Asks about the wall at each SOLDIER_UPDATE and turns the reply, read by position, into a
 * WALL_UPDATE event; nothing is stored here.
 */
#include "game/player/wall.h"

#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/net/pushes.h"
#include "game/player/player_events.h"

namespace {
const Loads listening{Loads::START, [] { session().on(EventName::SOLDIER_UPDATE, [](const Json&) { UinfoInterface::checkWall(); }); }};
}  // namespace

void UinfoInterface::checkWall() { ask(session(), Request("getWallbuildingInfo").quiet(), tellWall); }
void UinfoInterface::tellWall(const Json& reply) {
  // Without a second element no event goes out.
  if (!reply.el(2)) return;
  EventCenter::dispatchEvent(EventName::WALL_UPDATE, Json::map({{"isBroken", reply.el(4)}, {"guards", reply.el(2)}, {"wall", reply.el(3)}}));
}
