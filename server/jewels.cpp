#include "server/jewels.h"

#include "game/config/config_data.h"

namespace server {
namespace {

constexpr int kMaterial = 1, kMost = 10;                   // the type without lines; the last level

// A value between what a property has at least and at most, always the same for the same jewel.
Json line(int property, int level, int64_t number, const Json& more = Json::map()) {
  const Json row = ConfigData::find("hero_star_prop_ability", property, level);
  const int64_t least = row["value_lower_bound"].whole(), most = row["value_upper_bound"].whole();
  Json ability = Json::map({{"ability_id", 10 * (property % 10)}, {"value", least + number * 7 % (most - least + 1)}});
  for (const std::string& field : more.fields()) ability.set(field, more[field]);
  return Json::map({{"prop_id", property}, {"ability", Json::array({ability})}});
}

// Two lines, for two and for four of a suit, which serve one kind of soldiers.
Json suitLines(const Json& jewel) {
  constexpr int kTroops = 3;
  const int64_t suit = jewel[kOfSuit] ? jewel[kOfSuit].whole() : 10 * jewel["hstype"].whole() + jewel["uhsid"].whole() % 2;
  const int64_t troop = jewel[kServes] ? jewel[kServes].whole() : 1 + (suit + 1) % kTroops;
  Json all = Json::array();
  for (const int pieces : {2, 4}) {
    const int property = ConfigData::find("hero_star_suit", suit, pieces)["prop_id"].as<int>();
    Json one = line(property, 1, 0, Json::map({{"hid", 0}, {"self_soldier", troop}}));
    one.set("suit_id", suit);
    one.set("suit_num", pieces);
    all.add(one);
  }
  return all;
}

}  // namespace

Json newJewel(int64_t kind) {
  const Json row = ConfigData::find("hero_star_jewel", kind);
  return row ? Json::map({{"hsid", kind}, {"hstype", row["hstype"]}, {"quality", row["quality"]}, {"lv", 1}}) : row;
}

int levelOfJewel(int quality, int64_t experience) {
  int level = 1;
  while (level < kMost && ConfigData::row("hero_star_lv", quality, level + 1)["upgrade_exp"].whole() <= experience) ++level;
  return level;
}

void complete(Json& jewel) {
  constexpr int kMain = 0, kRare = 1, kSub = 3;            // what a kind can have
  constexpr int64_t kWorth[] = {20, 60, 150, 400, 1000, 2500}, kMaterialsWorth = 1500;
  const int type = jewel["hstype"].as<int>(), quality = jewel["quality"].as<int>(), level = jewel["lv"].as<int>();
  if (!jewel["exp"]) jewel.set("exp", ConfigData::row("hero_star_lv", quality, level)["upgrade_exp"]);
  jewel.set("self_exp", type == kMaterial ? kMaterialsWorth : kWorth[quality - 1]);
  if (type == kMaterial) return;

  constexpr int kGood = 3, kBest = 5, kStep = 3;   // from these qualities on it has a suit, and a rare line; others step up each third level
  const int64_t number = jewel["uhsid"].whole();
  Json main = Json::array(), sub = Json::array();
  const Json can = ConfigData::rows("hero_star_prop_init", jewel["hsid"].whole());
  for (const Json& row : can) {
    const int kind = row["show"].as<int>(), property = row["prop_id"].as<int>();
    if (kind == kMain ? main.size() == 0 : kind == kRare && quality >= kBest) main.add(line(property, level, number));
    if (kind == kSub && (sub.size() == 0 || quality >= kBest)) sub.add(line(property, (level - 1) / kStep * kStep + 1, number));
  }
  jewel.set("main_prop", main);
  jewel.set("sub_prop", sub);
  if (quality >= kGood) jewel.set("suit_prop", suitLines(jewel));
}

}  // namespace server
