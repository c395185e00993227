#pragma once
#include "game/battle/director.h"
#include "game/ui/widget.h"

// Around the field: who fights, with how many; who waits or has fallen.
class BattleFrame : public BattleListener {
 public:
  BattleFrame(const Widget& ui, BattleDirector&);

 private:
  void meets() override;
  void loses(int side, const Hit&) override;
  void leaves(int side) override;
  void showSoldiers(int side) const;
  void showTeam(int side, int now) const;

  Widget ui;
};

// The places below the field: those who wait, in their order, then the fallen. now: who fights, counted from 0; behind the last once he has fallen.
struct WaitingHero {
  int hero = 0;
  bool fallen = false;
  bool operator==(const WaitingHero&) const = default;
};
std::array<std::optional<WaitingHero>, 3> waitingHeroes(int heroes, int now);

void drawFigure(const Widget& figure, const HeroFace&);    // the hero down to his hips
void drawLeader(const Widget& figure, const Party&);       // the first of its heroes
void drawParty(const Widget& flag, const Widget& name, const Party&);   // also before the fight
