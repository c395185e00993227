/*
 * Sells the player a gift that raises a general's loyalty, and renews the data when a general has
 * left. The gift takes two requests: one for the price, then, through spend(), the one that gives
 * it and books the new loyalty.
 */
#include "game/heroes/loyalty.h"

#include "game/core/session.h"
#include "game/heroes/hero_types.h"
#include "game/items/spend.h"
#include "game/net/pushes.h"
#include "game/player/hero.h"
#include "game/player/hero_operate.h"
#include "game/player/refetch.h"

namespace {

Request gift(int hero) {
  return Request("addStateHeroLoyalty", hero).store(spent(2)).store([hero](const Reply& reply) {
    // The hero is read anew when the answer comes, so that changes made to him in the meantime
    // aren't overwritten.
    Json row = HeroOperate::getHeroByHid(hero).row;
    row.set("loyalty", reply.el(3));
    HeroOperate::replaceOneHero(row);
    tell(Tell::Toast, runs("忠诚度提高至{1}", {}, {reply.el(3)}));
  });
}

// One has left, whatever his duty was: what he had on lies in the bag again, and his lady is free.
const Loads entry{Loads::START, [] {
                    session().on(EventName::GENERAL_GONE, [](const Json&) {
                      using namespace InfoType;
                      refetch(session(), {HERO, DOWN_HERO, RES_HERO, DEFEND_HERO, BAG, AllEQUIP, SEASONTREASURE, ALLHEROSEASONTREASURE, HERO_STAR,
                                          ALL_HERO_BOOKS, FEMALE_HERO});
                    });
                  }};

}  // namespace

void offerGift(Scope& scope, int hero) {
  // Who is loyal enough already costs no request.
  if (HeroOperate::getHeroByHid(hero).loyalty() >= kLoyal) return;
  ask(scope, Request("getStateHeroLoyGift", hero), [&scope, hero](const Reply& reply) {
    // Question and cost both come from the same field of this reply, so the player agrees to the
    // price that spend() is given.
    const Question question{.text = runs("赠送名将 {1},能够增加10忠诚度!", {}, {getRewardStr(reply.el(2))}), .yes = "赠送"};
    const Source source{UI_TYPE::HERO, 0, GOLD, WAY_TYPE::SEND_GIFT_TO_GOLD_HERO, std::to_string(hero)};
    spend(scope, {.cost = getRewardTable(reply.el(2)), .question = question, .source = source}, gift(hero));
  });
}
