#pragma once
#include "game/buildings/hires.h"
#include "game/ui/countdown.h"
#include "game/ui/dialog.h"
#include "game/ui/question.h"

// The strip of a building that shows who is hired for it, and opens the hiring. The layout of its screen has the part "talent_bar".
class TalentBar {
 public:
  TalentBar(const Widget& ui, Scope& shown, int kind);     // of a dialog, and an opening of it
  void open();                                             // at each opening: nobody is known yet
  // After each answer of the building. fetch: asks it anew, when somebody has been hired or his time is over. asks: who has no officer for the
  // yield, whether he wants one.
  void show(const Json& hires, const Json& offer, Fn fetch, bool asks = true);
  void employ(const Fn& before = {}, bool explains = true);   // opens the hiring; explains: why it can't
  void showHand();                                         // until the bar is tapped

 private:
  bool isLocked() const;
  bool isOpen(Tell) const;                                 // else it can say why not
  bool canHire() const;                                    // somebody, or somebody better
  void drawNobody() const;
  void draw();
  void took(const Json& reply);

  Widget bar;
  Scope& shown;
  int kind;
  std::vector<Hire> hires{};
  Json rows{}, offer{};                                    // as the building told them
  bool isWanted = false;                                   // he has tapped before they were known
  Fn fetch{};
  std::optional<Deadline> next{};
};
