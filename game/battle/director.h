#pragma once
#include <algorithm>
#include <map>

#include "game/battle/log.h"

// The time of a fight. What is due comes at its very moment and in its order, however long the updates are.
class BattleClock {
 public:
  void after(double seconds, Fn);
  void tick(double seconds);
  void stop() { due.clear(); }
  double now() const { return now_; }

 private:
  std::multimap<double, Fn> due;
  double now_ = 0;
};

// The hero of a side who is on the field, and what is left of his soldiers.
struct Army {
  int hero = 0;                                            // counted from 0
  int64_t soldiers = 0;
  std::vector<int64_t> columns{};                          // may be below 0: what is too much for one is lost
  size_t front = 0;

  bool columnFallen() const { return front < columns.size() && columns[front] <= 0; }
  bool fallen() const {
    return std::ranges::all_of(columns, [](int64_t left) { return left <= 0; });
  }
};

class BattleDirector;

// Hears what happens in a fight, in its order. Side 0 attacks, side 1 defends.
class BattleListener {
 public:
  explicit BattleListener(BattleDirector&);                // both live as long as the fight
  BattleListener(const BattleListener&) = delete;
  BattleListener& operator=(const BattleListener&) = delete;
  virtual ~BattleListener() = default;
  virtual void meets() {}                                  // the two heroes stand against each other; one of them has just come, or both
  virtual void enters(int /*side*/) {}                     // his army runs in
  virtual void movesUp(int /*side*/) {}                    // its next column comes to the front
  virtual void strikes(int /*side*/) {}
  virtual void usesSkill(int /*side*/, int /*skill*/) {}   // his name is called; a second later
  virtual void skillHits(int /*side*/, int /*skill*/) {}
  virtual void loses(int /*side*/, const Hit&) {}          // already taken from his army
  virtual void leaves(int /*side*/) {}                     // his hero has fallen
  virtual void ends() {}                                   // the last word of every fight, also of one that was skipped

 protected:
  BattleDirector& director;
};

// Plays a log on a clock, without a scene: whatever shows it only listens. A log that contradicts itself throws, from begin() or tick().
class BattleDirector {
 public:
  explicit BattleDirector(BattleLog log) : log(std::move(log)) {}
  BattleDirector(const BattleDirector&) = delete;
  BattleDirector& operator=(const BattleDirector&) = delete;

  void begin() { step(); }
  void tick(double seconds);                               // of the player's time
  void setSpeed(int times) { speed_ = times; }             // 1, 2 or 4
  int speed() const { return speed_; }
  void skip();                                             // to the end, at once

  bool over() const { return over_; }
  size_t round() const { return next; }                    // how many have begun
  const Army* army(int side) const { return field[side].army ? &*field[side].army : nullptr; }
  const Fighter& fighter(int side) const { return log.parties[side].heroes[army(side)->hero]; }
  const BattleLog log;
  BattleClock clock;                                       // for what listeners do in the time of the fight

 private:
  struct Place {                                           // of a side
    std::optional<Army> army{};
    std::vector<int> gone{};
    bool ready = false;
  };
  void step();
  bool bring(int side);
  void fall(int side);
  void getReady(int side, double seconds);
  void play(const std::array<Act, 2>& round);
  void hit(int side, const std::vector<Hit>&, bool bySkill);
  void useSkill(int side, const Act&);
  void settle();

  friend class BattleListener;
  template <class... A> void tell(void (BattleListener::*what)(A...), std::type_identity_t<A>... about) {
    for (BattleListener* listener : listeners) (listener->*what)(about...);
  }

  std::vector<BattleListener*> listeners;
  std::array<Place, 2> field;
  size_t next = 0;                                         // round
  int speed_ = 1;
  bool over_ = false;
};
