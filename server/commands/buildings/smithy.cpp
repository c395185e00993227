// The smithy: who serves there, and what is on its two anvils.
#include "game/config/ids.h"
#include "server/commands/buildings/talents.h"
#include "server/commands/city/production.h"

namespace server {
namespace {

constexpr int kForging = 1, kRecasting = 4;

Json jobOf(Player& player, std::string_view type) {        // nothing while the anvil is free
  const Json row = findProduction(player, type), data = row["data"];
  return row ? Json::map({{"get", row["get"]},
                          {"ts", data["finish_ts"]},
                          {"svc_ts", player.now()},
                          {"left_ts", row["leftTime"]},
                          {"d_value", data["modelid"]},
                          {"talent_id", data["talent_id"]}})
             : Json::map();
}
Json anvil(Player& player, std::string_view type, int kind) { return ok(jobOf(player, type), hires(player, kind), talentOffer(player, kind)); }

const Command replies[] = {
    {"getIronEquipInfo",
     [](Player& player, const Json&) {
       return ok(hires(player, kForging), hires(player, kRecasting), talentOffer(player, kForging), talentOffer(player, kRecasting));
     }},
    {"getCombEquipInfo", [](Player& player, const Json&) { return anvil(player, ProduceType::EQUIP, kForging); }},
    {"getRecastEquipInfo", [](Player& player, const Json&) { return anvil(player, ProduceType::EQUIPRECAST, kRecasting); }},
};

}  // namespace
}  // namespace server
