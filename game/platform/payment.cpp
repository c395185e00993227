// From a price to the publisher's order and back.
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/platform/native.h"
#include "game/platform/user.h"
#include "game/platform/variant.h"

namespace {

constexpr int kMonthlyCard = 2;

struct State {                                             // never that of the account before
  Scope& session;
  std::string special{}, gameLogin{};
  bool told = false;                                       // that this order is paid; iOS says so twice
};
SessionState<State> my;

// The window appears once per order, but the event is tried at each call. Called without
// arguments, as payEnded does, it can only show the window, since trade code 0 never raises
// PAY_SUCCESS.
void onPaySuccess(int payType = 0, int64_t tradeCode = 0, const std::string& sdkOrder = "") {
  if (!std::exchange(my->told, true))
    tell(Tell::Window,
         runs(payType == kMonthlyCard ? "支付成功!月卡邮件将在60秒内发送,请到邮件内领取奖励." : "支付成功!您购买的物品将在30秒内到账."));
  // doPay names an order "tradeCode_serverId", so "5012_7" gives 5012 and 7 and matches trade code
  // 5012. An SDK that answers with an order number of its own fails this test, and the player sees
  // the window without the event.
  const auto parts = numbers(sdkOrder, '_');
  if (tradeCode != 0 && parts.size() == 2 && parts[0] == tradeCode)
    EventCenter::dispatchEvent(EventName::PAY_SUCCESS, Json::map({{"cpid", tradeCode}}));
}

// Runs after failed payments too; the delay gives the game server time to deliver before the
// profile is fetched again.
void onPayEnd() { session().after(5, User::renewProfile); }

// Android: "success|order". iOS: the same text as "result", or only a code. Nothing when it was not paid.
std::optional<std::string> readPaid(const Json& answer, const std::string& order) {
  const bool named = answer.kind() == Json::Kind::Map;
  // Without a "result" the code decides alone: "0" means paid, and our own order id stands in for
  // the SDK's.
  if (named && !answer["result"]) return answer["code"].text() == "0" ? std::optional(order) : std::nullopt;
  // "success|5012_7" yields 5012_7; a bare "success" falls back to the order id.
  const auto parts = fields(named ? answer["result"].text() : answer.text());
  if (parts.empty() || parts[0] != "success") return {};
  return parts.size() > 1 ? parts[1] : order;
}

}  // namespace

std::string gameLoginId() { return my->gameLogin; }
void Platform::setGameLoginId(std::string_view id) { my->gameLogin = id; }
// "wm123" is kept as "123"; any other id clears the field, and doPay then sends the login name.
void Platform::setServerLoginId(std::string_view id) { my->special = id.starts_with("wm") ? id.substr(2) : ""; }   // one partner's accounts
void Platform::setPayUrl(std::string_view address) { variant().payurl = address; }

void Platform::buyItem(const Json& price, const Json& navigation) {
  const int payType = price.el(2).as<int>();
  const int64_t gold = price.el(3).whole();
  const std::string product = payType == kMonthlyCard ? tr("月卡") : tr("{1}元宝", {gold});
  // The reply arrives after this function has returned, so the lambda copies the money instead of
  // holding on to the price row.
  ask(session(), Request("getTradeCode", getPlatformName() + "|" + getChannel(), gold * 10, User::serverId(), payType, navigation.whole()),
      [=, money = price.el(1).real()](const Reply& reply) { doPay(session(), {reply.el(2).whole(), money, payType, product}); });
}

void Platform::doPay(Scope& scope, const Order& order, std::function<void(bool paid)> ended) {
  const auto end = scope.guard(std::move(ended));
  if (ownForm()) {
    tell(Tell::Toast, runs("local 类型的服务器无法支付"));
    return end(false);
  }
  // Without this reset, a second purchase in the session would show no success window.
  my->told = false;
  const std::string id = fmt::format("{}_{}", order.tradeCode, User::serverId());
  Json record = Json::map({{"order_id", id},
                           {onIos() ? "amount" : "order_money", order.money},
                           {"product_name", order.product},
                           {"pay_type", order.payType},
                           {"pay_url", variant().payurl},
                           {"game_login_id", my->gameLogin}});
  if (!onIos()) {
    record.set("login_id", my->special.empty() ? getLoginName() : my->special);
    record.set("login_session", getLoginPassword());
  }
  record = withPlayer(record);
  if (onIos()) record.set(Profile::kUid, record[Profile::kUid].text());
  const auto answered = [order, id, end](const Json& answer) {
    const auto sdkOrder = readPaid(answer, id);
    if (sdkOrder) session().after(0, [order, sdkOrder] { onPaySuccess(order.payType, order.tradeCode, *sdkOrder); });
    onPayEnd();
    end(sdkOrder.has_value());
  };
  // Android takes the record as one JSON text, to fit the S in its signature; iOS takes the record
  // itself, whose fields become the named arguments.
  native("doPay", {onIos() ? record : Json(record.write())}, session().guard(answered));
}

void payEnded(const Json& answer) {
  if (answer["code"].text() == "0") onPaySuccess();
  onPayEnd();
}

void Platform::logThirdPay(const std::string& channel, int64_t fee) { native("logThirdPay", {channel, fee}); }
