// Tokens of events that no shop takes: what a lord still holds when the event is over is exchanged for him, as their texts promise.
#include "game/config/lookups.h"
#include "game/core/rows.h"
#include "server/endings.h"
#include "server/mail.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr const char* kOffers = "exchanges";               // by activity: a price, and what it brings

int64_t timesAffordable(const Player& player, const std::string& price) {
  int64_t times = std::numeric_limits<int64_t>::max();
  for (const std::string& one : fields(price, ','))
    if (const std::vector<int64_t> item = numbers(one, '|'); item.size() == 2 && item[1] > 0)
      times = std::min(times, held(player, item[0]) / item[1]);
  return times == std::numeric_limits<int64_t>::max() ? 0 : times;
}

void exchange(Player& player, const Json& activity) {
  for (const Json& offer : player.world[kOffers][activity["aid"].text()]) {
    const std::string price = offer.el(1).text();
    const int64_t times = timesAffordable(player, price);
    if (times == 0 || !pay(player, multiplied(price, times))) continue;
    sendGift(player, "活动兑换",
             worded("活动已经结束，主公持有的{1}已兑换成奖励，随信送到，请主公收下。",
                    {ConfigData::getItemName(static_cast<int>(numbers(fields(price, ',').at(0), '|').at(0)))}),
             multiplied(offer.el(2).text(), times));
  }
}

const Ending endings[] = {{139, exchange}, {184, exchange}, {193, exchange}, {195, exchange}, {196, exchange}, {198, exchange}};

}  // namespace
}  // namespace server
