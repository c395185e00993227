#pragma once
#include "game/battle/director.h"
#include "game/ui/widget.h"

// The two heroes who are about to fight come in from both edges, and the stamp falls between them.
class HeroMeeting : public BattleListener {
 public:
  HeroMeeting(const Widget& panel, BattleDirector&);

 private:
  void meets() override;
  Widget panel;
};

// Calls out a skill: who uses it, and what it is called.
class SkillBanner : public BattleListener {
 public:
  SkillBanner(const Widget& banner, BattleDirector&);

 private:
  void usesSkill(int side, int skill) override;
  Widget banner;
};
