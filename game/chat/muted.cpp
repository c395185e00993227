/*
 * Keeps the silenced players of a session as JSON rows, and changes them only when the server has
 * answered. fetch() replaces the whole list, add() and remove() change one row of it, and now()
 * gives out those whose time still runs.
 */
#include "game/chat/muted.h"

#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/net/ask.h"

namespace {

struct State {
  Scope& session;
  Json players = Json::array();
};
SessionState<State> my;
const Loads entry{Loads::ENTRY, [] { Muted::fetch(); }};

}  // namespace

void Muted::fetch(Fn then) {
  ask(my->session, Request("getBannedPlayer").quiet(), [then = std::move(then)](const Reply& reply) {
    my->players = reply.el(2);
    if (then) then();
  });
}

Json Muted::now() {
  Json all = Json::array();
  // Rows that have run out are skipped here but stay in the state until add() or fetch() writes it
  // anew.
  for (const Json& row : my->players)
    if (row["ts"].whole() > getSvcTime()) all.add(row);
  return all;
}

void Muted::add(Scope& scope, const Profile& player, int64_t seconds) {
  ask(scope, Request("bannedPlayer", player.uid(), seconds).store([player, seconds](const Reply&) {
    Json all = now(), row = rows::find(all, "uid", player.uid());
    if (!row) row = Json::map({{"start", getSvcTime()}});
    for (const char* field : {"uid", "uname", "ulevel", "uphoto", "ustate"}) row.set(field, player.row[field]);
    // A new ban never shortens a running one: with 1000 seconds left, 600 more from now leave the
    // end where it was. A player already listed keeps his "start" as well.
    row.set("ts", std::max(row["ts"].whole(), getSvcTime() + seconds));
    rows::put(all, "uid", row);
    my->players = all;
    tell(Tell::Toast, runs("禁言成功"));
  }));
}

void Muted::remove(Scope& scope, int64_t uid, Fn then) {
  ask(scope, Request("removeBanned", uid).tell(Tell::Silent).store([uid](const Reply&) { rows::remove(my->players, "uid", uid); }),
      [then = std::move(then)](const Reply&) {
        tell(Tell::Toast, runs("解除禁言成功"));
        then();
      });
}
