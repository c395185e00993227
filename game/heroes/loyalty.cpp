#include "game/heroes/loyalty.h"

#include "game/items/spend.h"
#include "game/player/hero.h"
#include "game/player/hero_operate.h"

namespace {

Request gift(int hero) {
  return Request("addStateHeroLoyalty", hero).store(spent(2)).store([hero](const Reply& reply) {
    Json row = HeroOperate::getHeroByHid(hero).row;
    row.set("loyalty", reply.el(3));
    HeroOperate::replaceOneHero(row);
    tell(Tell::Toast, runs("忠诚度提高至{1}", {}, {reply.el(3)}));
  });
}

}  // namespace

void offerGift(Scope& scope, int hero) {
  if (HeroOperate::getHeroByHid(hero).loyalty() >= kLoyal) return;
  ask(scope, Request("getStateHeroLoyGift", hero), [&scope, hero](const Reply& reply) {
    const Question question{.text = runs("赠送名将 {1},能够增加10忠诚度!", {}, {getRewardStr(reply.el(2))}), .yes = "赠送"};
    const Source source{UI_TYPE::HERO, 0, GOLD, WAY_TYPE::SEND_GIFT_TO_GOLD_HERO, std::to_string(hero)};
    spend(scope, {.cost = getRewardTable(reply.el(2)), .question = question, .source = source}, gift(hero));
  });
}
