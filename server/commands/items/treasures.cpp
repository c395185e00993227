// Treasures of the season that are broken up, or shown to the others.
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/pieces.h"
#include "server/purse.h"

namespace server {
namespace {

std::string materialOf(const Json& treasure) {             // jade sand, and dew from the best ones
  constexpr const char* kGains[] = {"111|1", "111|2", "111|4,112|1"};
  return kGains[std::clamp<int64_t>(treasure["e_qua"].whole() - 3, 0, 2)];
}

Json breakUp(Player& player, const Json& ids) {
  Json broken = Json::array();
  for (const Json& treasure : pieces(player, TREASURE, 0))
    if (rows::has(ids, treasure["utid"].whole())) broken.add(treasure);
  if (broken.size() == 0) return refuse("宝物不存在");
  std::string gains;
  for (const Json& treasure : broken) {
    addField(gains, materialOf(treasure));
    dropPiece(player, TREASURE, treasure["ue_id"].whole());
  }
  return ok(give(player, gains), pieces(player, TREASURE, 0));
}

const Command replies[] = {
    {"doSeasonTalismanDisassemble", [](Player& player, const Json& arguments) { return breakUp(player, arguments.el(1)); }},
};

}  // namespace
}  // namespace server
