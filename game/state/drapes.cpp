/*
 * Hangs one picture, chosen by the look of the player's state, on both drapes.
 */
#include "game/state/drapes.h"

#include "game/player/lord.h"
#include "game/state/state_look.h"

void hangDrapes(const Widget& ui) {
  const std::string cloth = fmt::format("court/drape-{}.png", stateLook(Uinfo::getUState()).animation);
  for (const char* drape : {"drape_1", "drape_2"}) ui[drape].picture(cloth);
}
