/*
 * Enters how the player's dig and the table of dig scores are fetched, and reads both from the
 * kept state.
 */
#include "game/player/digging.h"

#include "game/core/rows.h"
#include "game/player/getters.h"
#include "game/player/kept.h"

namespace {

const Getters entry{
    {.type = InfoType::MY_DIG, .question = asks("getUserStateDinner"), .store = [](const Reply& reply, const Json&) { keepMyDig(reply.el(5)); }},
    {.type = InfoType::DIG_TREASURE, .question = asks("getDigScore")}};

}  // namespace

void keepMyDig(const Json& record) {
  // An empty record leaves the old dig in place.
  if (record) changing(InfoType::MY_DIG) = record;
}

Uinfo::Dig Uinfo::getMyDig() {
  const Json& dig = kept(InfoType::MY_DIG);
  return dig ? Dig{dig["round"].as<int>(), dig["task"].whole(), dig["status"].flag()} : Dig();
}

int64_t Uinfo::getDigCost(int round) {
  // A row of the fetched table goes first; without one, round 2 costs 150 and an unlisted round 0.
  if (const Json row = rows::find(kept(InfoType::DIG_TREASURE), "round", round)) return row["score"].whole();
  switch (round) {
    case 0: return 50;
    case 2: return 150;
    case 3: return 200;
    case 100: return 10;
    default: return 0;
  }
}
