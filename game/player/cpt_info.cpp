// The famous city near the player's castle.
#include "game/config/spot.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/net/pushes.h"
#include "game/player/refetch.h"
#include "game/player/uinfo.h"
#include "game/state/season.h"

namespace {

struct State {
  Scope& session;
  Json city{};                                             // nothing before the first question
  bool isFetched = false;
};
SessionState<State> my;

constexpr int kCentre = 12, kFirst = 210, kLast = 290, kStep = 20, kReach = 10;

// Cities stand at 210, 230, 250, 270 and 290 on each axis. 241 belongs to 250, but 240 is 10 away
// from both neighbours and gives 0.
int siteNear(int place) {                                  // on one axis; 0 between two cities
  for (int site = kFirst; site <= kLast; site += kStep)
    if (std::abs(place - site) < kReach) return site;
  return 0;
}

// "1250230,6,2": which famous city, its level, that of its capital.
void cityLevel(const Json& detail) {
  // The added commas make places for values that the text lacks, so that values[1] can be read.
  const std::vector<int64_t> values = numbers(detail.text() + ",,");
  Uinfo::setMyPlayerCptBelong(Json::map({{"castle_id", values[0]}}), true);
  if (values[1] == 1 || values[1] == 6) refetch(my->session, {InfoType::STATE});
}
const Loads listening{Loads::START, [] {
                        my->session.on(EventName::CPT_CITY_LV_CHANGE, cityLevel);
                        my->session.on(EventName::FLY_AWAY, [](const Json&) {
                          // The castle id is read in the callback, after the refetch, because the
                          // flight has changed it.
                          refetch(my->session, {InfoType::PLAYER}, [](bool) { Uinfo::updatePlayerCpt(Uinfo::getCastleId()); });
                          EventCenter::dispatchEvent(EventName::WORLD_TIP_POS_UPDATE);
                        });
                      }};

}  // namespace

Json Uinfo::getMyPlayerCptBelong() { return my->city; }

void Uinfo::updatePlayerCpt(const Json& castleId) {
  if (!castleId) return;
  const Spot castle = Spot::of(castleId), site{siteNear(castle.x), siteNear(castle.y)};
  // An empty map, unlike nothing, says that the question of the city has been settled;
  // setMyPlayerCptBelong() relies on the difference.
  if (castle.area() != kCentre || !site.x || !site.y) my->city = Json::map();
  if (!site.x || !site.y) return;
  ask(my->session, Request("getCastleInfo", site.castleId()).wait(Wait::Quiet).tell(Tell::Silent), [](const Reply& reply) {
    // The record is kept only while the player's state owns the city; otherwise an empty map takes
    // its place.
    const bool ours = reply.el(2)["new_inner_castle"]["state_owner"].whole() == getUState();
    my->city = ours ? reply.el(2) : Json::map();
  });
}

void Uinfo::checkRefreshCpt() {
  // A call that fails one of these conditions leaves isFetched alone, so a later one may still
  // ask.
  if (my->isFetched || !BattleSeasonOperate::isImperialCity() || Spot::of(getCastleId()).area() != kCentre) return;
  my->isFetched = true;
  updatePlayerCpt(getCastleId());
}

void Uinfo::setMyPlayerCptBelong(const Json& city, bool needRefresh) {
  // Before the first question there is nothing to correct.
  if (!my->city) return;
  const bool isMine = my->city["castle_id"] && my->city["castle_id"].whole() == city["castle_id"].whole();
  if (isMine && !needRefresh) my->city = city;
  // His own city is asked for again only on needRefresh. Another city matters only without
  // needRefresh and while he has none, since it may now serve him.
  if (isMine ? needRefresh : !needRefresh && my->city.size() == 0) updatePlayerCpt(getCastleId());
}
