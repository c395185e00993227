/*
 * Takes a deal through its check, its question and the payment, so that either pay or left
 * follows. The second spend() pays by sending a request, and purchase() builds one for the gold
 * shop.
 */
#include "game/items/spend.h"

namespace {

bool affordable(const Deal& deal) {
  // Here the server decides, so nothing is checked or told beforehand.
  if (deal.shortage == Shortage::Server) return true;
  if (deal.shortage == Shortage::Remedy) return checkRes(deal.cost, deal.source);
  const std::optional<Item> missing = firstShort(deal.cost);
  if (missing) tell(deal.shortage == Shortage::Window ? Tell::Window : Tell::Toast, runs(deal.tooLittle, {}, {getItemInfo(*missing).name}));
  return !missing;
}

}  // namespace

void spend(Scope& scope, Deal deal, Fn pay, Fn left) {
  const auto turnBack = [left = std::move(left)] {
    if (left) left();
  };
  if (deal.checkFirst && !affordable(deal)) return turnBack();
  // Copied out first, because deal is moved into go.
  const Question question = deal.question;
  const auto go = [deal = std::move(deal), pay = std::move(pay), turnBack] {
    // Checked at this point even after checkFirst, since what he has may change while the question
    // is open.
    if (affordable(deal))
      pay();
    else
      turnBack();
  };
  if (question.text.empty()) return go();
  yesno(scope, question, go, turnBack, turnBack);
}

void spend(Scope& scope, Deal deal, Request request, OnReply done) {
  request.pays();
  spend(scope, std::move(deal), [&scope, request = std::move(request), done = std::move(done)] { ask(scope, request, done); });
}

Request purchase(int item, Show how, int count) {
  Request request = count > 0 ? Request("buyGoldShopSells", item, count) : Request("buyGoldShopSells", item);
  return request.wait(Wait::Box).pays().tell(Tell::Toast).store(spentOf(GOLD, 3)).store(gained(2, how));
}
