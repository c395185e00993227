/*
 * Holds a copy of the server's list of blocked players, fetched on entry and changed only when the
 * server has answered a request.
 */
#include "game/player/ignored.h"

#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/net/ask.h"

namespace {

struct State {
  Scope& session;
  Json players = Json::array();
};
SessionState<State> my;
const Loads entry{Loads::ENTRY, Ignored::fetch};

}  // namespace

void Ignored::fetch() {
  ask(my->session, Request("getblockChatUid").quiet(), [](const Reply& reply) { my->players = reply.el(2); });
}
Json Ignored::all() { return my->players; }
// Uid 0 stands for nobody and is never looked up.
bool Ignored::has(int64_t uid) { return uid != 0 && rows::find(my->players, "buid", uid); }

void Ignored::add(Scope& scope, const Profile& player) {
  if (player.uid() == 0 || has(player.uid())) return;
  Json row = Json::map({{"buid", player.uid()}});
  // The row is built before asking and copied into the callback, so it doesn't depend on the
  // profile still being there when the reply comes.
  for (const char* field : {"uname", "ulevel", "uphoto", "ustate"}) row.set(field, player.row[field]);
  ask(scope, Request("blockChatUid", player.uid()).store([row](const Reply&) {
    my->players.add(row);
    tell(Tell::Toast, runs("屏蔽成功,将不再接受对方的消息"));
  }));
}

void Ignored::remove(Scope& scope, int64_t uid, Fn then) {
  ask(scope, Request("unblockChatUid", uid).tell(Tell::Silent).store([uid](const Reply&) { rows::remove(my->players, "buid", uid); }),
      [then = std::move(then)](const Reply&) { then(); });
}
