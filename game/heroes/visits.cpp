/*
 * Keeps the server's records of both kinds of visits for the session and sends the visits
 * themselves. Records come in through take alone, whether from a query or with the answer to a
 * visit. It sets the deadline for the next query and announces the change.
 */
#include "game/heroes/visits.h"

#include "game/city/signs.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/spend.h"
#include "game/ui/countdown.h"
#include "game/ui/managers.h"

namespace {

// Good ones first, then divine ones: take stores the records in this order, and record and
// visitKind pick by it.
constexpr VisitKind kKinds[] = {
    {kGoodHeroes, "良将", "visitBrilliantHero", "消耗{1}元宝进行{2}次良将寻访,是否确认?", WAY_TYPE::HERO_VISIT, visitPrice(kGoodHeroes)},
    {kDivineHeroes, "神将", "visitSecretHero", "消耗{1}元宝进行{2}次神将寻访,是否确认?", WAY_TYPE::GOLD_HERO_VISIT, visitPrice(kDivineHeroes)}};

void fetch();
struct State {
  Scope& session;
  Json records = Json::array();                            // as in kKinds
  Deadline next{session, fetch};
};
SessionState<State> my;

void take(const Json& good, const Json& divine) {
  // Must come before the loop, since kind.record() reads from here.
  my->records = Json::array({good, divine});
  int64_t next = 0;                                        // when a free visit comes, or the way to the divine ones closes
  // A kind that is free already or still closed sets no time. Of two ends, say 500 and 300, the
  // earlier counts; 0 means none.
  for (const VisitKind& kind : kKinds)
    if (const int64_t end = kind.record().end(); kind.isOpen() && !kind.isFree() && end > 0) next = next ? std::min(next, end) : end;
  my->next.due(next);
  EventCenter::dispatchEvent(EventName::HERO_VISITS_CHANGED);
}
Request question() {
  return Request("getHeroVisitInfo").once().store([](const Reply& reply) { take(reply.el(2), reply.el(3)); });
}
void fetch() { ask(my->session, question().quiet()); }

const Loads entry{Loads::TOOLS, [] {
                    fetch();
                    hint(my->session, BuildingType::TAVERN, []() -> std::optional<Hint> {
                      if (std::ranges::none_of(kKinds, &VisitKind::isFree)) return {};
                      return Hint{tr("免费寻访"), [] { openDialog("HeroVisit"); }};
                    });
                  }};

}  // namespace

VisitRecord VisitKind::record() const { return {my->records.el(id == kGoodHeroes ? 1 : 2)}; }
bool VisitKind::isOpen() const {
  constexpr int kAll = 100;
  return id == kGoodHeroes || record().progress().whole() >= kAll;
}

const VisitKind& visitKind(int id) { return id == kDivineHeroes ? kKinds[1] : kKinds[0]; }

void fetchVisits(Scope& scope) { ask(scope, question()); }

void visitHeroes(Scope& scope, const VisitKind& kind, VisitPay pay, int count, std::function<void(const Items&)> met) {
  constexpr int kByPills = 100;                            // one visit is 100 then, ten are 1000
  const int code = pay == VisitPay::Free ? 0 : pay == VisitPay::Gold ? count : count * kByPills;
  Request request = Request(kind.command, code).store(spentOf(GOLD, 4)).store(gained(2, Show::None)).store([](const Reply& reply) {
    take(reply.el(3).el(1), reply.el(3).el(2));
  });
  if (pay == VisitPay::Pills) request.store(spent(Items{{kind.price.pill, count}}));
  // The caller gets the rewards to show, as they were booked above with Show::None.
  const auto done = [met = std::move(met)](const Reply& reply) { met(getRewardTable(reply.el(2))); };
  // Free visits and pills go out at once; only gold passes through the question and its price.
  if (pay != VisitPay::Gold) return ask(scope, request, done);
  // Any count but 1 pays the price for ten, so callers must pass 1 or 10.
  const int64_t price = count == 1 ? kind.price.one : kind.price.ten;
  spend(scope,
        {.cost = gold(price),
         .question = {.text = runs(kind.question, {}, {price, count}), .yes = "确认"},
         .source = {UI_TYPE::BUILDING, BuildingType::TAVERN, GOLD, kind.way}},
        request, done);
}
