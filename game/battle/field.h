#pragma once
#include <deque>

#include "game/battle/director.h"
#include "game/battle/soldier.h"
#include "game/ui/sound.h"
#include "game/ui/widget.h"

// The field of a fight: both armies with their generals, what they lose, and what is left of them.
class Battlefield : public BattleListener {
 public:
  Battlefield(const Widget& ground, BattleDirector&);      // what shakes; its part "field" holds them
  ~Battlefield() override;
  void tick(double seconds);                               // in the time of the fight

 private:
  struct Ranks {                                           // of the hero who fights now
    Scope life{};
    std::deque<Soldier> soldiers{};
    std::optional<Soldier> general{};
    std::vector<float> columns{};                          // that have come into sight: where each stands
  };
  void enters(int side) override;
  void movesUp(int side) override;
  void strikes(int side) override;
  void usesSkill(int side, int skill) override;
  void skillHits(int side, int skill) override;
  void loses(int side, const Hit&) override;
  void leaves(int side) override;

  void addDrummer(int side);
  void addGeneral(int side);
  void addColumns(int side);
  void addColumn(int side, float x);
  bool inFront(const Soldier&) const;
  void after(int side, double seconds, Fn);                // while that army is there
  void command(int side, double apart, double loose, const std::function<void(Soldier&)>&);   // its teams one after the other
  void march(int side, float run);
  void swing(Soldier&);                                    // and stands again
  void suffer(Soldier&);
  void cheer(int side);
  void shoot(const Soldier&);
  void raiseCloud(const Soldier&);
  void dusk();
  AnimationPtr play(const char* effect, Point at, int side, float scale = 1);
  void showNumber(int side, const Hit&);
  void litter(const Soldier&);
  void soundOnce(SoundType);

  Widget ground, field;
  float foot;                                              // of the rows, which stand in the middle of a tall screen
  std::array<Ranks, 2> armies;
  std::deque<std::weak_ptr<Node>> arms;                    // on the ground
  double marched = -1;                                     // when their steps were last heard
};
