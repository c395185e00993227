#pragma once
#include "game/buildings/talent_bar.h"
#include "game/items/items.h"

// What one of the two anvils of the smithy is busy with: the piece, how long it still takes, and the ways to end that sooner. The layout of its
// screen has the parts talent_bar, pnl_produce_info, btn_quick and btn_iron_free.
class ForgeJob {
 public:
  struct Hands {                                           // of its screen
    Fn told;                                               // the smithy has said who serves there
    Fn finished;                                           // the piece can be fetched
  };
  ForgeJob(const Widget& ui, Scope& shown, const char* type, Hands);   // type: EQUIP or EQUIPRECAST of ProduceType
  void open();                                             // at each opening
  bool isAtWork() const;
  void draw(bool inSight = true);
  bool hasSmith() const;
  TalentBar& bar() { return talents; }

 private:
  void fetch();

  Widget ui;
  Scope& shown;
  const char* type;
  Hands hands;
  TalentBar talents;
  Json job{};                                              // as the smithy told it
  std::vector<Hire> hires{};
};

// Something that is needed, in a need_cell. With got a tap explains it and leads to more.
void drawNeed(const Widget& cell, const Item&, Fn got = {}, Short digits = Short::FourDigits);
