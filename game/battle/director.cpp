#include "game/battle/director.h"

#include <fmt/format.h>

#include <stdexcept>

#include "game/core/amount.h"

namespace {

// In seconds.
constexpr double kEntry = 2.95, kMoveUp = 1.35, kBlows = 1, kSkill = 3, kSkillHits = 1, kTriumph = 1.2;

}  // namespace

BattleListener::BattleListener(BattleDirector& director) : director(director) { director.listeners.push_back(this); }

void BattleClock::after(double seconds, Fn call) { due.emplace(now_ + seconds, std::move(call)); }

void BattleClock::tick(double seconds) {
  const double until = now_ + seconds;
  while (!due.empty() && due.begin()->first <= until) {
    const auto first = due.extract(due.begin());
    now_ = first.key();
    first.mapped()();
  }
  now_ = until;
}

void BattleDirector::tick(double seconds) {
  if (!over_) clock.tick(seconds * speed_);
}

void BattleDirector::skip() {
  if (std::exchange(over_, true)) return;
  clock.stop();
  tell(&BattleListener::ends);
}

// Whoever is missing comes, whoever has lost his front moves up; when both stand ready, they fight.
void BattleDirector::step() {
  if (next >= log.rounds.size()) return skip();
  const std::array<Act, 2>& round = log.rounds[next];
  for (int side = 0; side < 2; ++side)
    if (army(side) && army(side)->hero != round[side].hero) fall(side);
  const bool attackerCame = bring(0), defenderCame = bring(1);
  if (attackerCame || defenderCame) tell(&BattleListener::meets);
  for (int side = 0; side < 2; ++side) {
    Army& army = *field[side].army;
    if (side == 0 ? attackerCame : defenderCame) {
      tell(&BattleListener::enters, side);
      getReady(side, kEntry);
    } else if (army.columnFallen() && !army.fallen()) {
      while (army.columnFallen()) ++army.front;
      tell(&BattleListener::movesUp, side);
      getReady(side, kMoveUp);
    }
  }
  if (field[0].ready && field[1].ready) play(round);
}

bool BattleDirector::bring(int side) {
  auto& [army, gone, ready] = field[side];
  if (army) return false;
  const int hero = log.rounds[next][side].hero;
  const auto& heroes = log.parties[side].heroes;
  if (hero < 0 || hero >= std::ssize(heroes))
    throw std::runtime_error(fmt::format("round {} names hero {} of {}", next + 1, hero + 1, heroes.size()));
  if (std::ranges::count(gone, hero)) throw std::runtime_error(fmt::format("round {} names hero {}, who has fallen", next + 1, hero + 1));
  army = Army{.hero = hero, .soldiers = heroes[hero].soldiers};
  for (const Column& column : heroes[hero].columns) army->columns.push_back(column.soldiers);
  return true;
}

void BattleDirector::fall(int side) {
  tell(&BattleListener::leaves, side);
  field[side].gone.push_back(field[side].army->hero);
  field[side].army.reset();
  field[side].ready = false;
}

void BattleDirector::getReady(int side, double seconds) {
  field[side].ready = false;
  clock.after(seconds, [this, side] {
    field[side].ready = true;
    if (field[1 - side].ready) step();
  });
}

void BattleDirector::play(const std::array<Act, 2>& round) {
  ++next;
  const int user = round[0].skill > 0 ? 0 : round[1].skill > 0 ? 1 : -1;
  if (user >= 0) useSkill(user, round[user]);
  for (int side = 0; side < 2 && user < 0; ++side) {
    hit(1 - side, round[side].hits, false);
    tell(&BattleListener::strikes, side);
  }
  clock.after(user >= 0 ? kSkill : kBlows, [this] { settle(); });
}

void BattleDirector::hit(int side, const std::vector<Hit>& hits, bool bySkill) {
  Army& army = *field[side].army;
  for (const auto& [loss, blow] : hits) {
    army.soldiers = plus(army.soldiers, -loss);
    army.columns[army.front] = plus(army.columns[army.front], -loss);
    tell(&BattleListener::loses, side, {loss, bySkill ? Blow::Normal : blow});
  }
}

void BattleDirector::useSkill(int side, const Act& act) {
  tell(&BattleListener::usesSkill, side, act.skill);
  clock.after(kSkillHits, [this, side, &act] {
    hit(1 - side, act.hits, true);
    tell(&BattleListener::skillHits, side, act.skill);
  });
}

void BattleDirector::settle() {
  bool last = false;
  for (int side = 0; side < 2; ++side) {
    const Army& army = *field[side].army;
    if (!army.fallen()) continue;
    last = last || army.hero + 1 == std::ssize(log.parties[side].heroes);
    fall(side);
  }
  if (last)
    clock.after(kTriumph, [this] { skip(); });
  else
    step();
}
