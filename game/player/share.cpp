#include "game/player/share.h"

#include "game/config/ids.h"
#include "game/items/spend.h"
#include "game/net/ask.h"
#include "game/player/getters.h"
#include "game/player/kept.h"
#include "game/player/lord.h"

namespace {

void sharePaid(Scope& scope, const char* command, int64_t id, int64_t price) {
  if (getItemNum(GOLD) < price) return tell(Tell::Window, runs("元宝不足，请充值！"));
  Request request(command, id, 1);
  request.store([price](const Reply&) { Uinfo::setGold(price, Uinfo::Cost); });
  ask(scope, request, [](const Reply&) { tell(Tell::Toast, runs("分享成功")); });
}

const Getters entry{{.type = InfoType::MAIL_SHARE, .question = [](const Json&) { return Request("getShareMailCountInfo").wait(Wait::Quiet); }}};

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

void shareMail(Scope& scope, const char* command, int64_t mail, Fn then) {
  const bool isGathering = command == std::string_view("shareResBattleLog");               // asks for itself: the others share their tick
  Memo paysUnasked(isGathering ? "paid_gathering_share" : "paid_mail_share", Keep::Session);
  const MailShares today{kept(InfoType::MAIL_SHARE)};
  const bool isFree = today.left() > 0;
  const int64_t price = isFree ? 0 : today.price();
  Deal deal;
  if (!isFree)
    deal = {
        .cost = gold(price), .question = {.text = runs("是否花费{1}元宝进行分享", {}, {price}), .skip = &paysUnasked}, .shortage = Shortage::Toast};
  const auto book = [price](const Reply& reply) {
    changing(InfoType::MAIL_SHARE) = reply.el(2);
    const bool isNewDay = MailShares{reply.el(2)}.left() > 0;              // it came while he thought, and begins with free ones
    if (price > 0 && !isNewDay) Uinfo::setGold(price, Uinfo::Cost);
  };
  spend(scope, deal, Request(command, mail).tell(isGathering ? Tell::Toast : Tell::Window).store(book),
        [isFree, then = std::move(then)](const Reply& reply) {
          const int64_t left = MailShares{reply.el(2)}.left();
          const char* const text = !isFree ? "分享成功" : left > 0 ? "分享成功,今日剩余{1}次免费分享机会" : "分享成功,今日免费分享次数已用完";
          tell(Tell::Toast, runs(text, {}, {left}));
          if (then) then();
        });
}
