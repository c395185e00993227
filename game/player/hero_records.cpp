// How the heroes of the player are fetched, by their duties, and what keeps them current.
#include <set>

#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/net/pushes.h"
#include "game/player/getters.h"
#include "game/player/hero_operate.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/wall_troop.h"
#include "game/ui/countdown.h"

namespace {

using namespace InfoType;

// The wall gives its heroes new soldiers at a time that the server has named.
void refillGuards() {
  // Element 3 of the reply has the troops by hero id, element 2 the state of the wall with the
  // time of the next refill.
  ask(session(), Request("updateHeroWallDefendInfo").quiet().once(), [](const Reply& reply) {
    Json guards = Json::array();
    for (Json guard : kept(DEFEND_HERO)) {
      // A guard whom the reply leaves out keeps the troop and the soldiers he had.
      if (const Json info = rows::find(reply.el(3), Hero::kId, Hero{guard}.id())) {
        guard.set("defend_info", info);
        guard.set(Hero::kSoldiers, WallTroop{guard}.soldiers());       // he has no others
      }
      guards.add(guard);
    }
    changing(DEFEND_HERO) = guards;
    // Brings the new ts, from which the clock below takes the next deadline.
    changing(DEFEND_INFO) = reply.el(2);
  });
}

struct State {
  Scope& session;
  Json guards{};                                           // waiting for what they do on the wall
  Deadline refill{session, refillGuards};
};
SessionState<State> my;

// The wall's heroes come in two replies. The first is only set aside here; the kept list changes
// when setGuardInfo() has joined the troops to it, so this one must run first.
void setGuards(const Reply& reply, const Json&) { my->guards = reply.el(2); }
void setGuardInfo(const Reply& reply, const Json&) {
  // Emptied as it is read: a further reply about troops, with no new heroes before it, changes
  // nothing.
  const Json guards = std::exchange(my->guards, {});
  if (!guards) return;                                     // they were refused
  Json all = Json::array();
  for (Json guard : guards) {
    guard.set("defend_info", rows::find(reply.el(3), Hero::kId, Hero{guard}.id()));
    all.add(guard);
  }
  // Stored before setHeroInfo(), which dispatches HERO_CHANGED at once: whoever listens finds the
  // heroes and the state of the wall from the same fetch.
  changing(DEFEND_INFO) = reply.el(2);
  HeroOperate::setHeroInfo(Duty::Wall, all);
}

template <Duty duty> void setHeroes(const Reply& reply, const Json&) { HeroOperate::setHeroInfo(duty, reply.el(2)); }
void setPveHeroes(const Reply& reply, const Json&) {       // who serves comes first
  Json all = reply.el(2);
  rows::sort(all, {{"enable", Down}, {"h_qua", Down}, {"h_military", Up}, {"h_id", Up}});
  changing(PVE_HERO) = all;
}
void setDrillGround(const Reply& reply, const Json&) {
  Json heroes = Json::array();
  // Places without a hero are left out, so a position in this list isn't the number of the place.
  for (const Json& place : reply.el(2)["data"])
    if (place["hero_info"]) heroes.add(place["hero_info"]);
  changing(DRILLGROUND_HERO) = heroes;
}
void setArena(const Reply& reply, const Json&) {
  // A reply without an attacking line-up is dropped, and what was kept stays.
  if (reply.el(2)["atk_seq"]) changing(BATTLE_ARENA_HERO) = reply.el(2);
}
bool hasArena() { return Uinfo::getPlayerLv() >= 50; }

// Follows the two forms of the question in the table below. With a father only his entry is
// replaced, under his id as text; without one the whole map is built anew, grouped by hero.
void setSons(const Reply& reply, const Json& father) {
  if (father)
    changing(HERO_SON).set(father.text(), reply.el(2));
  else
    changing(HERO_SON) = byHero(reply.el(2), Hero::kId);
}

using EventName::CPT_WAR_UPD_LOCAL_HERO, EventName::HERO_BACK, EventName::SOLDIER_UPDATE, EventName::UPDATE_HERO_INFO_BY_SON;
// Ties each kind to its request, to the function that stores the reply and to the events after
// which it is out of date. DEFEND_HERO names DEFEND_INFO among its parts because its own store
// only sets the guards aside. HERO_SKINS is kept whole since owned and other robes stand in two
// different elements of the reply.
const Getters entry{
    {.type = HERO,
     .question = asks("getHeros", Duty::Army),
     .store = setHeroes<Duty::Army>,
     .after = {HERO_BACK, CPT_WAR_UPD_LOCAL_HERO, SOLDIER_UPDATE, UPDATE_HERO_INFO_BY_SON}},
    {.type = DOWN_HERO, .question = asks("getHeros", Duty::Free), .store = setHeroes<Duty::Free>, .after = {HERO_BACK, UPDATE_HERO_INFO_BY_SON}},
    {.type = RES_HERO,
     .question = asks("getHeros", Duty::Resource),
     .store = setHeroes<Duty::Resource>,
     .after = {HERO_BACK, UPDATE_HERO_INFO_BY_SON}},
    {.type = DEFEND_HERO,
     .question = asks("getHeros", Duty::Wall),
     .store = setGuards,
     .after = {EventName::DEFEND_HERO_INFO, UPDATE_HERO_INFO_BY_SON},
     .parts = {DEFEND_HERO, DEFEND_INFO}},
    {.type = DEFEND_INFO, .question = asks("getHeroWallDefendInfo"), .store = setGuardInfo},
    {.type = ENABLE_HERO, .question = asks("getEnableHeros")},
    {.type = PVE_HERO, .question = asks("getMissionSwapHeroes"), .store = setPveHeroes},
    {.type = DRILLGROUND_HERO, .question = asks("getMilitaryGroundInfo"), .store = setDrillGround},
    {.type = BATTLE_ARENA_HERO, .question = asks("getPersonalArenaUserInfo"), .store = setArena, .needed = hasArena},
    {.type = ALL_HERO,
     .after = {EventName::FLY_AWAY},
     .parts = {HERO, DOWN_HERO, RES_HERO, DEFEND_HERO, DEFEND_INFO, PVE_HERO, BATTLE_ARENA_HERO, DRILLGROUND_HERO}},
    {.type = HERO_SKINS, .question = asks("getAllHeroSkin"), .whole = true, .emptied = true},
    {.type = HERO_SON,
     .question = [](const Json& father) { return father ? Request("getHeroSons", father).quiet() : Request("getAllHeroSons").quiet(); },
     .store = setSons}};

const Loads listening{Loads::START, [] {
                        // The deadline is given anew at each tick from the kept ts, so a time that
                        // a refill or a fetch has just stored counts from the next tick on.
                        my->session.on(EventName::WORLD_TIME_CLICK, [](const Json&) { my->refill.due(kept(DEFEND_INFO)["ts"].whole()); });
                        my->session.on(EventName::EXP_EVERYDAY, [](const Json& heroes) {
                          // The event carries ids as text. The set drops repeated ones: "7,7,9"
                          // asks once for 7 and once for 9. Ids of heroes whom the player lacks
                          // are passed over, since a refresh would add them to the free list.
                          std::set<int64_t> own;
                          for (const int64_t hero : numbers(heroes.text()))
                            if (HeroOperate::getHeroByHid(asInt(hero)) && own.insert(hero).second) HeroOperate::refreshOneHeroFromServer(asInt(hero));
                        });
                      }};

}  // namespace
