#include "tools/benchmarks/war.h"

#include "engine/time.h"
#include "game/net/pushes.h"
#include "game/player/hero_operate.h"
#include "game/ui/managers.h"
#include "tools/benchmarks/session.h"
#include "tools/login.h"

namespace {

constexpr int kBases[] = {11, 12, 13, 10};

// All bases have other soldiers, and each of his heroes stands at another one.
void move(int update) {
  std::string bases;
  for (const int base : kBases)
    bases += fmt::format("{}{}|{}|3|{}|2|{}", bases.empty() ? "" : ",", base, update / 30 % 3 + 1, 20000 + update, update % 7 * 1000);
  EventCenter::dispatchEvent(EventName::CPT_WAR_COUNT_INFO_CHG, bases);
  for (const int hero : HeroOperate::ids(Duty::Army))
    EventCenter::dispatchEvent(EventName::CPT_WAR_MY_HERO_CHG,
                               fmt::format("{}|{}|11|0|1|{}|90|{}|0|0|1001|x|0|1|0", kBases[(update + hero) % 4], hero, hero, 10000 - update));
}

}  // namespace

void benchWar() {
  constexpr int kWidth = 750, kHeight = 1334, kUpdates = 600;
  Session session(kWidth, kHeight);
  session.showLogin();
  tapLogin();
  session.enterGame();
  openDialog("capital_war_adv");
  for (const double end = Time::steady() + 2; Time::steady() < end;) session.turn();
  double all = 0, longest = 0, paint = 0;
  for (int update = 0; update < kUpdates; ++update) {
    const double begin = Time::processor();
    move(update);
    session.program.update();
    const double took = Time::processor() - begin;
    all += took;
    longest = std::max(longest, took);
    paint += session.draw();
  }
  fmt::print("update_ms {:.3f}  longest_ms {:.2f}  paint_ms {:.3f}\n", all * 1000 / kUpdates, longest * 1000, paint * 1000 / kUpdates);
}
