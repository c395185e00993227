#pragma once
#include "game/buildings/hires.h"
#include "game/ui/question.h"

// Who can be hired for a building, and for what. Smiths come for nothing the first time; what is offered later stands there already.
struct TalentOffer {
  enum Price { Free, Silver, Gold, Later };
  int talent = 0;
  Price price{};
  int palace = 0, lord = 0;                                // Later: from those levels on
};
std::vector<TalentOffer> talentOffers(const Json& offer, const std::vector<Hire>&);   // {talent_type, coin_employ, gold_employ}

bool isSmith(int kind);
bool hiringOpen(int kind, Tell = Tell::Silent);            // anybody can be hired for it by now; else it can say why not
Runs talentEffect(int talent, bool isFree = false);        // his name and all that he does, for dark grounds
std::string talentShare(int talent);                       // of an officer for the yield: "12.5"
