#include "game/player/stamina.h"

#include "game/config/config_data.h"
#include "game/core/amount.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/spend.h"
#include "game/net/ask.h"
#include "game/player/kept.h"
#include "game/player/player_events.h"
#include "game/player/vip.h"
#include "game/ui/countdown.h"

namespace {

struct State {
  Scope& session;
  int64_t tili = 0, bought = 0, price = 0, nextPoint = 0;
  Deadline recovery{session, [] { PlayerInfo::refreshTili(::session()); }};
};
SessionState<State> my;

void changed() { EventCenter::dispatchEvent(EventName::UPDATE_TILI); }

void offer(Scope& scope, int64_t limit, const Fn& bought) {
  using namespace CustomWindowTextColor;
  constexpr int kLastOfVip = 12;                           // from here on VIP levels bring no more
  Question question{
      .text = runs("主公,您的体力不足！\n|是否购买100体力？", {BASE_COLOR, BASE_COLOR}, {}, 26), .yes = "首次免费", .no = nullptr, .by = Asks::Wood};
  if (my->bought > 0) {
    if (my->bought >= limit && Uinfo::getUserVip() >= kLastOfVip) return tell(Tell::Toast, runs("今日体力购买次数已达上限"));
    if (my->bought >= limit) {
      const Runs text = runs("主公，您的体力购买已到上限。|提升VIP等级|可获得更多购买次数", {BASE_COLOR, YELLOW, BASE_COLOR}, {}, 26);
      return yesno(scope, {.text = text, .yes = "去提升", .no = "再想想", .by = Asks::Wood}, [] { openCharge(); });
    }
    question = {.text = runs("主公，今日还可购买{1}/{2}次体力。|是否花费|{3}元宝|购买100体力？", {BASE_COLOR, BASE_COLOR, YELLOW, BASE_COLOR},
                             {limit - my->bought, limit - 1, my->price}, 26),
                .yes = "购买",
                .by = Asks::Wood};
  }
  Request request("buyUserTili");
  const auto take = [](const Reply& reply) {
    PlayerInfo::setTiliInfo(reply.el(2), {.withSendEvent = true});
    tell(Tell::Toast, runs("体力+100"));
  };
  request.store(take).store(spentOf(GOLD, 3));
  spend(scope, {.cost = gold(my->bought ? my->price : 0), .question = question}, request, [bought](const Reply&) {
    if (bought) bought();
  });
}

}  // namespace

int64_t PlayerInfo::getTili() { return my->tili; }
void PlayerInfo::setTili(int64_t tili) { my->tili = tili; }

void PlayerInfo::addTili(int64_t value) {
  my->tili = plus(my->tili, value);
  changed();
}

void PlayerInfo::setTiliInfo(const Json& record, TiliNews news) {
  my->tili = record["u_tili"].whole();
  my->bought = record["u_tili_buy_count"].whole();
  my->price = record["u_tili_buy_need_gold"].whole();
  my->nextPoint = plus(getSvcTime(), record["u_tili_left_ts"].whole());
  my->recovery.due(my->nextPoint);
  if (news.withSendEvent) changed();
}

int64_t PlayerInfo::getTiliLeftTime() { return std::max<int64_t>(0, plus(my->nextPoint, -getSvcTime())); }

bool PlayerInfo::checkTili(Scope& scope, int64_t needed, Fn bought) {
  if (my->tili >= needed) return true;
  buyTili(scope, std::move(bought));
  return false;
}

void PlayerInfo::buyTili(Scope& scope, Fn bought) {
  constexpr int kMoreInActivity = 3;
  const auto limit = std::make_shared<int64_t>(ConfigData::row("vip", Uinfo::getUserVip())["tili_buy"].whole());
  const auto isOpen = [limit](const Reply& reply) {
    if (reply.el(2).whole() == 1) *limit += kMoreInActivity;
  };
  ask(scope,
      Request("checkAct148IsOpen").tell(Tell::Silent).ended([&scope, limit, bought = std::move(bought)](bool) { offer(scope, *limit, bought); }),
      isOpen);
}

void PlayerInfo::refreshTili(Scope& scope, Fn then) {
  const auto book = [asked = deviceTime()](const Reply& reply) {
    Uinfo::setSvcTime(reply.el(3).whole(), asked);
    setTiliInfo(reply.el(2));
    changing(InfoType::PLAYER).set("vip_left_ts", reply.el(4).whole());
  };
  const auto tryAgain = [](bool ok) {
    if (!ok) my->recovery.due(my->nextPoint);
  };
  ask(scope, Request("getUserTili").quiet().store(book).ended(tryAgain), [then = std::move(then)](const Reply&) {
    if (then) then();
    changed();
  });
}
