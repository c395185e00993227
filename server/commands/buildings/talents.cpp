#include "server/commands/buildings/talents.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/names.h"
#include "game/core/rows.h"
#include "server/commands/city/production.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int kForging = 1, kResearch = 2, kYield = 3;
constexpr std::pair<const char*, int> kHelped[] = {{ProduceType::EQUIP, kForging}, {ProduceType::TECH, kResearch}, {ProduceType::EQUIPRECAST, 4}};

bool isSmith(int64_t kind) { return kind != kResearch && kind != kYield; }
int64_t palace(const Player& player) { return player.world["buildings"][std::to_string(BuildingType::PALACE)].whole(); }

// "" when he is not to be had that way.
std::string priceOf(Player& player, const Json& talent, const Json& last, bool forGold) {
  constexpr int kPaid = 7;                                 // the palace from which on the same smith is no longer free
  const int64_t kind = talent["talent"].whole(), id = talent["id"].whole();
  const Json offer = talentOffer(player, static_cast<int>(kind));
  if (offer[forGold || isSmith(kind) ? "gold_employ" : "coin_employ"].whole() != id) return "";
  const std::string gold = fmt::format("10|{}", talent["need_gold"].whole());
  if (!isSmith(kind)) return forGold ? gold : fmt::format("1|{}", talent["need_coin"].whole());
  const bool isFree = last["talent_id"].whole() != id || palace(player) < kPaid;
  return isFree == forGold ? "" : isFree ? "1|0" : gold;
}

void offerHelp(Player& player, int64_t kind) {             // with what is at work
  for (const auto& [type, helper] : kHelped) {
    Json row = findProduction(player, type), data = row["data"];
    const bool helpedAlready = data["talent_id"] && data["talent_id"].whole() == talentOn(player, type);
    if (helper != kind || !row || row["get"].whole() == 1 || helpedAlready) continue;
    data.set("acc_time", talentSeconds(player, type));
    row.set("data", data);
    replaceProduction(player, type, row);
  }
}

Json employ(Player& player, int64_t id, bool forGold) {
  const Json talent = ConfigData::find("talent", id);
  const int64_t kind = talent["talent"].whole();
  Json all = player.world["hires"];
  const Json last = rows::find(all, "talent_type", kind);
  const std::string price = talent ? priceOf(player, talent, last, forGold) : "";
  if (price.empty()) return refuse("无法雇佣");
  if (!pay(player, price)) return tooPoor(price);
  const bool isTrial = kind == kForging && !forGold;
  const int64_t before = isSmith(kind) ? std::max<int64_t>(0, last["ts"].whole() - player.now()) : 0;
  const int64_t end = player.now() + before + talent["time"].whole() / (isTrial ? 2 : 1);
  rows::put(all, "talent_type", Json::map({{"talent_type", kind}, {"talent_id", id}, {"ts", end}}));
  player.world.set("hires", all);
  offerHelp(player, kind);
  return ok(id, hires(player, static_cast<int>(kind)));
}

const Command reply{"employTalent", [](Player& player, const Json& arguments) {
                      constexpr int64_t kForGold = 2;
                      return employ(player, arguments.el(1).whole(), arguments.el(2).whole() == kForGold);
                    }};

}  // namespace

Json hires(Player& player, int kind) {
  Json row = rows::find(player.world["hires"], "talent_type", kind);
  if (!row) return Json::array();
  row.set("ser_time", player.now());
  return Json::array({row});
}

// Of the highest step that he has reached.
Json talentOffer(Player& player, int kind) {
  Json best;
  for (const Json& step : ConfigData::rows("talent_building")) {
    const int64_t level = player.world["buildings"][step["building_type"].text()].whole();
    const bool isReached = level >= step["building_level"].whole() && player.data("getPlayerInfo")["ulevel"].whole() >= step["user_lv"].whole();
    if (step["talent_type"].whole() == kind && isReached) best = step;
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
