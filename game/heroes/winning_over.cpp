/*
 * Lets a captive speak first, then pays his price and takes him in. The talk gets the payment as a
 * callback; the reply to it adds the hero, tells of him and hands his id to the caller.
 */
#include "game/heroes/winning_over.h"

#include "game/config/lookups.h"
#include "game/items/spend.h"
#include "game/player/hero_operate.h"
#include "game/player/lord.h"
#include "game/ui/managers.h"

void winOver(Scope& scope, const Captive& captive, std::function<void(int hero)> then) {
  const auto joined = [then = std::move(then)](const Reply& reply) { then(Hero{reply.el(2)}.id()); };
  const auto pay = [&scope, captive, joined] {
    const auto book = [](const Reply& reply) {
      const Hero hero{reply.el(2)};
      HeroOperate::addNewHero(hero.row);
      tell(Tell::Toast, runs("招募新的武将:|{1}", {Colors::GREEN, Colors::hero(hero.quality())}, {ConfigData::getHeroName(hero.id())}));
    };
    // The price is worked out on paying, from the office level held then.
    spend(scope, {.cost = captive.price(Uinfo::getOfficeLv())}, Request("doSeasonEmployStateHero", captive.hero()).store(spent(3)).store(book),
          joined);
  };
  openDialog("GeneralTalk", "surrender", captive.row, std::function<void()>(scope.guard(std::function<void()>(pay))));
}
