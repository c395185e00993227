#include "server/commands/buildings/talents.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/names.h"
#include "game/core/rows.h"

namespace server {
namespace {

constexpr int kForging = 1, kResearch = 2, kYield = 3;
constexpr std::pair<const char*, int> kHelped[] = {{ProduceType::EQUIP, kForging}, {ProduceType::TECH, kResearch}, {ProduceType::EQUIPRECAST, 4}};

}  // namespace

bool isSmith(int64_t kind) { return kind != kResearch && kind != kYield; }

Json hires(Player& player, int kind) {
  Json row = rows::find(player.world["hires"], "talent_type", kind);
  if (!row) return Json::array();
  row.set("ser_time", player.now());
  return Json::array({row});
}

// Of the highest step that he has reached. The first one asks for the building alone, as the building itself tells him.
Json talentOffer(Player& player, int kind) {
  Json best;
  for (const Json& step : ConfigData::rows("talent_building")) {
    const int64_t level = player.levelOf(step["building_type"].whole());
    const bool isGrown = !best || player.profile().level() >= step["user_lv"].whole();
    if (step["talent_type"].whole() == kind && level >= step["building_level"].whole() && isGrown) best = step;
  }
  if (!best) return {};
  return Json::map({{"talent_type", kind}, {"coin_employ", isSmith(kind) ? Json(0) : best["coin_employ"]}, {"gold_employ", best["gold_employ"]}});
}

Json talentYield(Player& player) {
  const Json hire = rows::find(player.world["hires"], "talent_type", kYield);
  Json shares = Json::map();
  if (hire["ts"].whole() <= player.now()) return shares;
  for (const std::string& share : fields(ConfigData::find("talent", hire["talent_id"].whole())["buff"].text(), ','))
    shares.set(fields(share).front(), numbers(share, '|').back());
  return shares;
}

int64_t talentOn(const Player& player, std::string_view production) {
  const auto helped = std::ranges::find(kHelped, production, [](const auto& each) { return std::string_view(each.first); });
  if (helped == std::end(kHelped)) return 0;
  const Json hire = rows::find(player.world["hires"], "talent_type", helped->second);
  return hire["ts"].whole() > player.now() ? hire["talent_id"].whole() : 0;
}
int64_t talentSeconds(const Player& player, std::string_view production) {
  return ConfigData::find("talent", talentOn(player, production))["buff"].whole();
}

}  // namespace server
