#pragma once
#include <optional>
#include <string>
#include <vector>

#include "game/core/scope.h"
#include "game/player/gear.h"
#include "game/player/hero.h"
#include "game/ui/question.h"
#include "game/ui/widget.h"

std::string gearPicture(const Gear&);
// Picture, frame, stars and recast level. Without a piece the place is empty.
void drawGear(const Widget& cell, const Gear&);
void drawEmptySlot(const Widget& cell, int slot);          // of a hero, who could wear something there
void drawSkillLines(const Widget& parent, const Gear&);    // in its parts wash_1 to wash_4: "lv.5 攻击"

void drawSkills(const Widget& parent, const Gear&);        // their signs alone, in skill_1 to skill_4
void drawProps(const Widget& parent, const Gear&, int troop = 0);   // what it adds, in lbl_prop; what the season wakes in lbl_season
void drawWearer(const Widget& cell, const Hero&);          // over what he wears; an empty one where nobody serves
void standAbove(const Widget& tip, const Widget& piece);   // and to the right, for the buttons lie below
void shine(const Widget& thing, int64_t quality);          // the light behind it in thing_light

bool treasuresOpen(Tell = Tell::Silent);                   // while a season runs, for grown players; else it can say why not

Gear wornBy(int hero, int slot);                           // by one of the player's; nothing where the place is empty
// On that hero, in the place of what he wears there; that lies in the bag then. done: also after a refusal, which is told.
void wear(Scope&, const Gear&, int hero, std::function<void(bool ok)> done = {});
void takeOff(Scope&, const Gear&, int hero, std::function<void(bool ok)> done = {});   // into the bag

// The recast.
std::string recastLock();                                  // from when on the smith does it; "" once he does
std::vector<Gear> othersOfItsMake(const Gear&);            // in the bag, those with the fewest skills first
std::optional<int64_t> nextRecastValue(const Gear&);       // what the next level adds; nothing at the last one
std::string recastText(const Gear&);                       // what it has gained so far, "攻击+120"
