// Packs of resources and materials, which the player opens, what he drinks, and what helps him for a while.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "server/commands/heroes/growth.h"
#include "server/heroes.h"
#include "server/purse.h"

namespace server {
namespace {

// Grades run from 1 to 4, as they index kKinds. Grade 2 draws from 1101 to 1104, grade 1 only from
// 1001 to 1003. Counting in a map merges equal draws into one entry per material.
std::string materials(int64_t grade, int64_t count) {      // of one colour, as they come
  constexpr int kKinds[] = {3, 4, 4, 4};
  std::map<int64_t, int64_t> drawn;
  for (int64_t i = 0; i < count; ++i) ++drawn[900 + 100 * grade + roll(1, kKinds[grade - 1])];
  std::string all;
  for (const auto& [material, number] : drawn) addField(all, itemText(material, number));
  return all;
}

std::string fromChest(int64_t quality) {                   // one thing, of its colour at best; of plain materials a handful
  constexpr int64_t kGoods = 1, kMaterials = 2, kSilk = 6001, kCopper = 6004, kHandful = 5;
  // A chest of quality 3 holds things of quality 2 and 3, one of quality 2 those of 1 and 2.
  const int64_t least = quality > 2 ? 2 : 1;               // nothing white in the better ones
  std::vector<int64_t> all;
  for (const Json& row : ConfigData::rows("item"))
    if (const int64_t type = row["item_type"].whole();
        (type == kGoods || type == kMaterials) && row["qua"].whole() <= quality && row["qua"].whole() >= least)
      all.push_back(row["itemid"].whole());
  // An empty answer makes open refuse the chest before it is paid for.
  if (all.empty()) return "";
  const int64_t found = all[static_cast<size_t>(roll(1, static_cast<int>(all.size())) - 1)];
  return itemText(found, found >= kSilk && found <= kCopper ? kHandful : 1);
}

// The gain is written in the same "item|count" form that itemText yields, so it can go to give
// unchanged.
struct Alike {
  int64_t item;
  const char* gain;                                        // each time the same: stamina, faster marches, protection, VIP
};
constexpr Alike kAlike[] = {{14002, "13|50"},      {14003, "13|20"},      {18001, "13|100"},     {18005, "13|30"},      {18006, "13|60"},
                            {11003, "500|10"},     {11006, "15|28800"},   {11007, "15|86400"},   {14011, "16|259200"},  {14012, "16|604800"},
                            {14013, "16|1296000"}, {14014, "16|2592000"}, {14015, "16|7776000"}, {14016, "16|31536000"}};

// Rolls afresh at each call wherever chance plays a part, so two calls for one item may differ. It
// changes nothing of the player's.
std::string contentsOf(int64_t item) {                     // as their texts say; nothing for what is no pack
  constexpr int64_t kResources = 10001, kMaterials = 17001, kVipMaterials = 17201, kAmounts[] = {10'000, 50'000, 250'000, 1'200'000};
  if (const auto* const alike = std::ranges::find(kAlike, item, &Alike::item); alike != std::end(kAlike)) return alike->gain;
  constexpr int64_t kChests = 16000, kRecruits = 12001, kRecruited[] = {300, 1000};
  if (item > kChests && item <= kChests + 6) return fromChest(item - kChests);
  if (item == kRecruits || item == kRecruits + 1)
    return itemText(soldierItem(roll(SoldierType::FOOT, SoldierType::RIDER)), kRecruited[item - kRecruits]);
  // Offsets from the first id of each family. 10006 has resource 5: the second kind (SILVER + 1)
  // and the second amount, 50,000. 17012 has box 11: grade 2, twenty pieces. 17203 has vipBox 2:
  // ten pieces of grade 3.
  const int64_t resource = item - kResources, box = item - kMaterials, vipBox = item - kVipMaterials;
  if (resource >= 0 && resource < 4 * std::ssize(kAmounts)) return itemText(resource % 4 + SILVER, kAmounts[resource / 4]);
  if (box >= 0 && box < 30 && box % 10 < 2) return materials(box / 10 + 1, box % 10 == 0 ? 4 : 20);
  return vipBox >= 0 && vipBox < 4 ? materials(vipBox + 1, 10) : "";
}

Json open(Player& player, int64_t item, int64_t count) {
  constexpr int64_t kMost = 999;
  // This first call only asks whether the item is a pack at all; what it rolled is thrown away.
  // The limit on count also bounds the loop below.
  if (contentsOf(item).empty() || count < 1 || count > kMost) return refuse("无法使用");
  if (player.profile().level() < ConfigData::find("item_use", item)["lv_limit"].whole()) return refuse("主公等级不足");
  // Paid for in one go and as the last check, so nothing is used up when the level is too low.
  if (!pay(player, itemText(item, count))) return refuse("道具数量不足");
  std::string all;
  // Each pack rolls for itself, so ten chests can bring ten different things.
  for (int64_t i = 0; i < count; ++i) addField(all, contentsOf(item));
  return ok(give(player, all));
}

// Feeding gets the first try, with a third argument that packs don't need. Only when it gives no
// answer is the item opened as a pack.
const Command entry{"useItem", [](Player& player, const Json& arguments) {
                      const int64_t item = arguments.el(1).whole(), count = arguments.el(2).whole();
                      const std::optional<Json> fed = feed(player, item, count, arguments.el(3).whole());
                      return fed ? *fed : open(player, item, count);
                    }};

}  // namespace
}  // namespace server
