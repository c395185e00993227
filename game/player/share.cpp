#include "game/player/share.h"

#include "game/config/ids.h"
#include "game/net/ask.h"
#include "game/player/Uinfo.h"
#include "game/player/items.h"

namespace {

void sharePaid(Scope& scope, const char* command, int64_t id, int64_t price) {
  if (getItemNum(GOLD) < price) return tell(Tell::Window, runs("元宝不足，请充值！"));
  Request request(command, id, 1);
  request.store([price](const Reply&) { Uinfo::setGold(price, -1); });
  ask(scope, request, [](const Reply&) { tell(Tell::Toast, runs("分享成功")); });
}

}  // namespace

void shareItem(Scope& scope, const char* command, int64_t id) {
  ask(scope, Request(command, id), [&scope, command, id](const Reply& reply) {
    const Json today = reply.el(2);
    const int64_t left = today["max"].whole() - today["do_count"].whole(), price = today["gold"].whole();
    if (left > 0) return tell(Tell::Toast, runs("分享成功，今日剩余{1}次免费分享次数", {}, {left}));
    if (left == 0) return tell(Tell::Toast, runs("分享成功，今日免费分享次数已用完"));
    yesno(scope, {.text = runs("今日免费分享次数已用完，是否花费{1}元宝分享", {}, {price})},
          [&scope, command, id, price] { sharePaid(scope, command, id, price); });
  });
}
