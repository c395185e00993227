// What a lady is given, who likes what suits her.
#include "game/config/config_data.h"
#include "game/core/amount.h"
#include "game/ladies/couple.h"
#include "server/commands/ladies/ladies.h"
#include "server/purse.h"

namespace server {
namespace {

// No more than she needs to feel all that she can.
Json giveHer(Player& player, int64_t id, int64_t item, int64_t count, bool mayBuy) {
  constexpr int64_t kWhole = 10000, kMost = 999;
  const Json lady = ladyRecord(player, id);
  const Json gift = ConfigData::find("female_add_exp", item);
  if (!lady || !Lady{lady}.hero()) return refuse("女将尚未委派");
  if (Lady{lady}.level() >= Lady::kMostIntimate) return refuse("亲昵度已满");
  // A gift counts only when its hobby is hers.
  if (!gift || gift["need_hobby"].whole() != Lady{lady}.known()["fh_hobby"].whole() || count < 1 || count > kMost) return refuse("她不喜欢这份礼物");
  // The rate is in ten-thousandths and depends on how well lady and hero match. A base of 50 at a
  // rate of 15000 gives 75 for each gift; fractions are dropped.
  const int64_t rate = ConfigData::find("female_add_exp_rate", Couple{{lady}, Lady{lady}.hero()}.match())["rate"].whole();
  const int64_t each = gift["base_exp"].whole() * rate / kWhole;
  // Tells whether so many gifts would take her to the top. The loop below drops gifts while one
  // fewer is still enough: if 4 of 10 suffice, it stops at 4, and at least one always remains.
  const auto isFull = [&](int64_t gifts) {
    return grown({Lady{lady}.level(), Lady{lady}.points()}, times(gifts, each)).level >= Lady::kMostIntimate;
  };
  while (count > 1 && isFull(count - 1)) --count;
  // His own gifts go first and gold covers the rest: with 4 needed, 3 held and a price of 20, he
  // pays 20.
  const int64_t own = std::min(count, held(player, item)), price = ConfigData::find("shop", item, 1)["price"].whole();
  if (own < count && (!mayBuy || price <= 0)) return refuse("道具不足");
  // Gold comes before the gifts because it can still be refused; the gifts are known to be there,
  // as own is at most what he holds.
  if (!payGold(player, (count - own) * price)) return refuse("元宝不足");
  if (own > 0) pay(player, itemText(item, own));
  changeLady(player, id, [&](Json& now) { befriend(now, times(count, each)); });
  return ok();
}

const Command reply{"addFemaleHeroFriendShipByItem", [](Player& player, const Json& arguments) {
                      constexpr int64_t kBuys = 2;
                      return giveHer(player, arguments.el(1).whole(), arguments.el(2).whole(), arguments.el(3).whole(),
                                     arguments.el(4).whole() == kBuys);
                    }};

}  // namespace
}  // namespace server
