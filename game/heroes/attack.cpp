#include "game/heroes/attack.h"

#include "game/ui/managers.h"

void attack(const AttackOrder& order) {
  openDialog(
      "ModAtkCfg", order.kind, Json::map({{"land", order.land}, {"group", order.group}, {"begins", order.begins}}), order.done ? order.done : [] {});
}
