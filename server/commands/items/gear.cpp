// Gear that a hero puts on, and pieces that are broken up.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/player/player_ids.h"
#include "server/commands/items/lock.h"
#include "server/pieces.h"
#include "server/purse.h"

namespace server {
namespace {

// Hero 0 stands for the bag, so a piece that some hero wears isn't found here, and putOn and
// breakUp then refuse it as missing.
Json inBag(const Player& player, int kind, int64_t number) { return rows::find(pieces(player, kind, 0), "ue_id", number); }

// Sets only "hero_id"; the slot in "e_type" stays as it was. The answer of changePiece goes back
// to putOn, which sends it to the client as the piece that came off.
Json freed(Player& player, int kind, const Json& piece) {
  return changePiece(player, kind, piece["ue_id"].whole(), [](Json& now) { now.set("hero_id", 0); });
}

// Whatever the hero wore in that slot is looked up before the new piece goes in. Afterwards two
// pieces would share hero and slot, and the search could return the new one and free it at once.
Json putOn(Player& player, int kind, int64_t hero, const Json& piece, int64_t slot) {
  const Json before = rows::find(pieces(player, kind, hero), "e_type", slot);
  if (!piece || hero <= 0) return refuse("装备不存在");
  changePiece(player, kind, piece["ue_id"].whole(), [&](Json& now) {
    now.set("hero_id", hero);
    now.set("e_type", slot);
  });
  return ok(before ? freed(player, kind, before) : Json());
}

// The piece is searched among those of the hero named first. Were that hero 0, the search would
// run over the bag, which is why "hero_id" is checked too: what nobody wears can't be taken off.
Json takeOff(Player& player, int kind, const Json& arguments) {
  const Json piece = rows::find(pieces(player, kind, arguments.el(1).whole()), "ue_id", arguments.el(2).whole());
  if (!piece || !piece["hero_id"].flag()) return refuse("装备不存在");
  freed(player, kind, piece);
  return ok();
}

// The last field is the upper bound, so an entry of two fields has a fixed count: "111|2" rolls
// from 2 to 2, while "111|2|5" rolls from 2 to 5.
std::string drawn(const Json& gains) {                     // "item|least|most,..." with one count each
  std::string all;
  for (const std::string& entry : fields(gains.text(), ',')) {
    const std::vector<int64_t> part = numbers(entry, '|');
    addField(all, itemText(part.at(0), roll(static_cast<int>(part.at(1)), static_cast<int>(part.back()))));
  }
  return all;
}

// The blueprint comes with a comma in front, because breakUp appends it straight to the list from
// drawn.
std::string blueprintOf(const Player& player, const Json& equipment) {     // half of the time, for who has bought the right to it
  const std::string blueprint = equipment["model_back"].text();
  const bool mayCome = rows::find(player.data("getUserConstFuncInfo"), "type", VIPFUNC::EQUIP_MODEL_BACK)["value"].flag();
  return mayCome && !blueprint.empty() && roll(1, 2) == 1 ? "," + blueprint : "";
}

// All refusals come before dropPiece, so a failed call costs nothing. The password is asked for
// only from quality 4 on.
Json breakUp(Player& player, const Json& piece, const Json& password) {
  constexpr int kPrecious = 4;
  if (!piece) return refuse("装备不存在");
  if (piece["e_qua"].whole() >= kPrecious && locked(player, password)) return refuse(kLocked);
  const Json row = ConfigData::find("equip", piece["e_id"].whole());
  const bool isSecret = piece["e_star"].whole() > piece["e_max_star"].whole();
  dropPiece(player, EQUIPMENT, piece["ue_id"].whole());
  Json room = player.world["bags"].el(1);
  // Counted after the piece is dropped, so that the client learns how many cells are taken now.
  room.set("usedCell", pieces(player, EQUIPMENT, 0).size());
  return ok(give(player, drawn(row["sell_item"]) + blueprintOf(player, row)), room, isSecret ? give(player, drawn(row["sell_wash"])) : Json());
}

const Command replies[] = {
    {"putOnEquip",
     [](Player& player, const Json& arguments) {
       const Json piece = inBag(player, EQUIPMENT, arguments.el(2).whole());
       return putOn(player, EQUIPMENT, arguments.el(1).whole(), piece, piece["e_type"].whole());
     }},
    {"putOnSeasonTalisman",
     [](Player& player, const Json& arguments) {
       return putOn(player, TREASURE, arguments.el(1).whole(), inBag(player, TREASURE, arguments.el(2).whole()), arguments.el(3).whole());
     }},
    {"putOffEquip", [](Player& player, const Json& arguments) { return takeOff(player, EQUIPMENT, arguments); }},
    {"putOffSeasonTalisman", [](Player& player, const Json& arguments) { return takeOff(player, TREASURE, arguments); }},
    {"sellUserEquip",
     [](Player& player, const Json& arguments) { return breakUp(player, inBag(player, EQUIPMENT, arguments.el(1).whole()), arguments.el(2)); }},
};

}  // namespace
}  // namespace server
