#include "game/items/spend.h"

#include "game/config/config_data.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/player/vip.h"

namespace {

bool affordable(const Deal& deal) {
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
  const Question question = deal.question;
  const auto go = [deal = std::move(deal), pay = std::move(pay), turnBack] {
    if (affordable(deal))
      pay();
    else
      turnBack();
  };
  if (question.text.empty()) return go();
  yesno(scope, question, go, turnBack, turnBack);
}

void spend(Scope& scope, Deal deal, Request request, OnReply done) {
  request.once();                                          // impatient taps pay once
  spend(scope, std::move(deal), [&scope, request = std::move(request), done = std::move(done)] { ask(scope, request, done); });
}

Request purchase(int item, Show how) {
  return Request("buyGoldShopSells", item).wait(Wait::Box).once().tell(Tell::Toast).store(spentOf(GOLD, 3)).store(gained(2, how));
}

int64_t vipAllowance(const Json& sale, int vip) {
  const std::vector<int64_t> limits = numbers(sale["vip_max_buy"].text(), '|');
  const auto level = static_cast<size_t>(vip);
  return level < limits.size() ? limits[level] : 0;
}

int64_t vipPriceFunc(const Json& bought, int64_t count) { return vipPriceFunc(bought, count, Uinfo::getUserVip()); }
int64_t vipPriceFunc(const Json& bought, int64_t count, int vip) {
  const Json row = ConfigData::row("vip_shop", bought["id"].whole());
  const int64_t price = row["vip_gold"].whole();
  const int64_t cheap = std::clamp<int64_t>(vipAllowance(row, vip) - bought["vip_buy"].whole(), 0, count);
  int64_t sum = times(price, cheap);
  for (int64_t i = 1; i <= count - cheap; ++i)
    sum = plus(sum, std::min(row["max_gold"].whole(), plus(price, times(row["gold_inc"].whole(), plus(bought["normal_buy"].whole(), i)))));
  return sum;
}
