#include "game/items/reward_ladder.h"

#include "game/core/texts.h"

void drawClaim(const Widget& button, Claim claim, ClaimLook look) {
  button.text(claim == Claim::Taken ? tr("已领取") : tr(claim == Claim::Ready ? look.ready : look.open)).enable(claim == Claim::Ready);
}
