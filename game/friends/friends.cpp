#include "game/friends/friends.h"

#include "game/net/ask.h"
#include "game/player/gate.h"
#include "game/player/lord.h"

namespace {

void send(Scope& scope, Request request) {
  ask(scope, request.tell(Tell::Toast), [](const Reply&) { tell(Tell::Toast, runs("已发送好友请求")); });
}

}  // namespace

bool friends::open(Tell how) { return allowed({.level = 8, .text = "{1}级开放"}, how); }

void friends::invite(Scope& scope, int64_t uid) { send(scope, Request("sendFriendInvite", uid)); }
void friends::invite(Scope& scope, std::string_view name) {
  if (name == Uinfo::getPlayerName()) return tell(Tell::Toast, runs("不能给自己发送好友请求"));
  send(scope, Request("sendFriendInviteByUname", name));
}

void friends::check(Scope& scope, int64_t uid, std::function<void(bool)> then) {
  const auto answer = scope.guard(std::move(then));
  ask(scope, Request("getFriendStatus", uid).wait(Wait::Quiet).refused([answer](const Reply&) { answer(true); }),
      [answer](const Reply&) { answer(false); });          // a success: he is none yet
}
