#include "server/gear.h"

#include "game/config/config_data.h"
#include "game/core/rows.h"

namespace {

Json piece(int64_t number, int64_t wearer, int64_t kind) {
  Json record = ConfigData::row("equip", kind);
  record.set("ue_id", number);
  record.set("hero_id", wearer);
  record.set("e_recast", 0);
  return record;
}

}  // namespace

Json gear(Player& player) {
  if (player.world["gear"]) return player.world["gear"];
  Json all = Json::array();                                // the world says {"hero": [kinds]}
  int64_t number = 1000 * player.uid;
  const Json worn = player.world["equipment"];
  for (const std::string& wearer : worn.fields()) {
    const Json kinds = worn[wearer];
    for (const Json& kind : kinds) all.add(piece(++number, numbers(wearer)[0], kind.whole()));
  }
  setGear(player, all);
  return all;
}

Json gear(Player& player, int64_t wearer) {
  Json own = Json::array();
  const Json all = gear(player);
  for (const Json& one : all)
    if (one["hero_id"].whole() == wearer) own.add(one);
  return own;
}

void setGear(Player& player, Json all) { player.world.set("gear", std::move(all)); }

Json addGear(Player& player, int64_t kind) {
  Json all = gear(player);
  int64_t last = 1000 * player.uid;
  for (const Json& one : all) last = std::max(last, one["ue_id"].whole());
  const Json made = piece(last + 1, 0, kind);
  all.add(made);
  setGear(player, all);
  return made;
}
