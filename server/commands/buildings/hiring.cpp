// Whoever can be hired, for silver or gold: he helps at once with what is at work.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/names.h"
#include "game/core/rows.h"
#include "server/commands/buildings/talents.h"
#include "server/commands/city/production.h"
#include "server/purse.h"

namespace server {
namespace {

// A talent is hired if he is on offer in the way asked for, and then put to use on work already
// running. priceOf settles both whether he can be had and what he costs, with an empty text as the
// refusal. employ pays, stores the hire in the row of his kind in hires, and only then lets
// offerHelp update the productions, since that asks who is on each work now.
constexpr int kForging = 1;

// "" when he is not to be had that way.
std::string priceOf(Player& player, const Json& talent, const Json& last, bool forGold) {
  constexpr int kPaid = 7;                                 // the palace from which on the same smith is no longer free
  const int64_t kind = talent["talent"].whole(), id = talent["id"].whole();
  const Json offer = talentOffer(player, static_cast<int>(kind));
  // Smiths are looked up under gold_employ even when silver is asked for, because for them the
  // choice only parts free from paid.
  if (offer[forGold || isSmith(kind) ? "gold_employ" : "coin_employ"].whole() != id) return "";
  const std::string gold = fmt::format("10|{}", talent["need_gold"].whole());
  if (!isSmith(kind)) return forGold ? gold : fmt::format("1|{}", talent["need_coin"].whole());
  // A smith is free if he is not the one hired last, or while the palace is below level 7. A free
  // one can't be taken for gold, nor a paid one without it. Free is written as "1|0", since an
  // empty text would mean refusal.
  const bool isFree = last["talent_id"].whole() != id || player.levelOf(BuildingType::PALACE) < kPaid;
  return isFree == forGold ? "" : isFree ? "1|0" : gold;
}

void offerHelp(Player& player, int64_t id) {               // with what is at work
  for (const char* type : {ProduceType::EQUIP, ProduceType::TECH, ProduceType::EQUIPRECAST}) {
    Json row = findProduction(player, type), data = row["data"];
    // Finished work is passed over, and so is work that already names this talent in its data.
    if (talentOn(player, type) != id || !row || row["get"].whole() == 1 || data["talent_id"].whole() == id) continue;
    data.set("acc_time", talentSeconds(player, type));
    row.set("data", data);
    replaceProduction(player, type, row);
  }
}

Json employ(Player& player, int64_t id, bool forGold) {
  const Json talent = ConfigData::find("talent", id);
  const int64_t kind = talent["talent"].whole();
  const Json last = rows::find(player.world["hires"], "talent_type", kind);
  const std::string price = talent ? priceOf(player, talent, last, forGold) : "";
  if (price.empty()) return refuse("无法雇佣");
  if (!pay(player, price)) return tooPoor(player, price);
  const bool isTrial = kind == kForging && !forGold;
  // A smith's remaining time is added to the new hire, even if it was another smith's; other kinds
  // start from now. With 600 seconds left and a time of 3600, a free hire of kind 1 ends in 600 +
  // 1800 = 2400.
  const int64_t before = isSmith(kind) ? std::max<int64_t>(0, last["ts"].whole() - player.now()) : 0;
  const int64_t end = player.now() + before + talent["time"].whole() / (isTrial ? 2 : 1);
  player.change("hires", "talent_type", kind, [&](Json& hired) {
    hired.set("talent_id", id);
    hired.set("ts", end);
  });
  offerHelp(player, id);
  return ok(id, hires(player, static_cast<int>(kind)));
}

const Command reply{"employTalent", [](Player& player, const Json& arguments) {
                      constexpr int64_t kForGold = 2;
                      return employ(player, arguments.el(1).whole(), arguments.el(2).whole() == kForGold);
                    }};

}  // namespace
}  // namespace server
