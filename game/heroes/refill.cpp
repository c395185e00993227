/*
 * Fills up the soldiers of one hero or of several. A hero on the wall is refilled for gold, others
 * from the stock of soldiers, and refill() chooses between the two by his duty. What the server
 * grants is booked in the stored heroes or fetched again, and REFRESH_SOLDIERS follows a refill of
 * a single hero.
 */
#include "game/heroes/refill.h"

#include "game/core/session.h"
#include "game/heroes/line_up.h"
#include "game/items/spend.h"
#include "game/player/hero_operate.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/player/soldier_operate.h"
#include "game/player/wall.h"
#include "game/player/wall_troop.h"

namespace {

Source wish(int item, const Hero& hero) {
  const int screen = hero.duty() == Duty::Wall ? UI_TYPE::DEFENSE_HERO : UI_TYPE::HERO;
  return {.screen = screen, .item = item, .way = WAY_TYPE::ADD_SOLDIER, .more = std::to_string(hero.id())};
}

void refillForGold(Scope& scope, const Hero& hero) {
  const WallTroop troop{hero.row};
  // A maximum of 0 is taken as 1, so that 0 soldiers of 0 don't pass for full.
  if (troop.soldiers() >= std::max<int64_t>(1, hero.maxSoldiers())) return;
  const Items price = gold(troop.price());
  // It keeps only the id and reads the hero anew when the answer comes. The number of soldiers
  // stands in two places, in "defend_info" and in the hero's own field, and both must be set to
  // the maximum.
  const auto book = [id = hero.id()](const Reply&) {
    Json row = HeroOperate::getHeroByHid(id).row, full = WallTroop{row}.record();
    full.set("blood", Hero{row}.maxSoldiers());
    row.set("defend_info", full);
    row.set(Hero::kSoldiers, Hero{row}.maxSoldiers());
    HeroOperate::replaceOneHero(row);
    refetch(session(), {InfoType::DEFEND_HERO}, [](bool) { UinfoInterface::checkWall(); });
    EventCenter::dispatchEvent(EventName::REFRESH_SOLDIERS);
  };
  const Runs text = runs("花费{1}元宝可立刻补满武将兵力", {}, {price.front().count});
  spend(scope, {.cost = price, .question = {.text = text, .yes = "确认"}, .source = wish(GOLD, hero)},
        Request("addHeroWallDefendSoldierByGold", hero.id()).store(spentOf(GOLD, 3)).store(book),
        [](const Reply& reply) { tell(Tell::Toast, runs("花费元宝{1}完成补兵", {}, {reply.el(3)})); });
}

}  // namespace

void refill(Scope& scope, const Hero& hero, const Refill& how) {
  if (hero.duty() == Duty::Wall) return refillForGold(scope, hero);
  Source source = wish(GOLD, hero);
  // A screen of 0 leaves the one that wish() found by his duty.
  if (how.screen) source.screen = how.screen;
  if (!checkSoldierNum(hero.troop(), hero.soldiers() < hero.maxSoldiers(), source)) return;
  const InfoType::Id duty = hero.duty() == Duty::Resource ? InfoType::RES_HERO : InfoType::HERO;
  // The refetch belongs to the session and may end after the scope has, so the caller's callback
  // goes through the scope's guard first.
  const auto done = [done = scope.guard(how.done)](bool) { done(); };
  ask(scope, Request("addHeroSoldier", hero.id()).once().store([duty, done](const Reply&) {
    refetch(session(), {duty}, done);
    EventCenter::dispatchEvent(EventName::REFRESH_SOLDIERS);
  }));
}

void refillAll(Scope& scope, std::vector<int> heroes, std::function<void(bool anybody)> then) {
  // Full heroes are left out. If nobody remains, the caller hears false at once and no request is
  // sent.
  std::erase_if(heroes, [](int id) {
    const Hero hero = HeroOperate::getHeroByHid(id);
    return hero.soldiers() >= hero.maxSoldiers();
  });
  if (heroes.empty()) return then(false);
  const auto wereFilled = [](const Reply& reply) { return reply.el(2).size() > 0; };       // else it is a mere 1
  // Without a list of heroes in the reply nothing is booked; the same test gives the caller his
  // answer below.
  const auto book = [wereFilled](const Reply& reply) {
    if (!wereFilled(reply)) return;
    SoldierOperate::setSoldierNumMulty(reply.el(3));
    HeroOperate::setHeroInfo(Duty::Army, reply.el(2));
  };
  ask(scope, Request("addHerosSoldier", LineUp(heroes).text()).store(book),
      [wereFilled, then = std::move(then)](const Reply& reply) { then(wereFilled(reply)); });
}
