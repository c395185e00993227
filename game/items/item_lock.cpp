/*
 * Gets the password for requests that touch precious things and remembers it for the session.
 * unlocked runs askPassword first, then builds the request with the answer and passes it to
 * askWith. The password is kept only from a reply that was taken and dropped when a guarded
 * request fails, so a wrong one is not offered again.
 */
#include "game/items/item_lock.h"

#include "game/core/session.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/ui/countdown.h"
#include "game/ui/managers.h"

namespace {

struct State {
  Scope& session;
  std::string password{};                                  // that the server has taken; in memory only
  Deadline opens{session, [] { refetch(::session(), {InfoType::BAG_LOCK}); }};   // by force: only the server knows whether it has
};
SessionState<State> my;

const Loads entry{Loads::START, [] {
                    my->session.on(EventName::INFO_CHANGED, [](const Json& kind) {
                      // Moves the deadline with each change of the lock: a lock that is set gives
                      // its reset time, otherwise it is 0.
                      if (kind.text() == InfoType::BAG_LOCK.name) my->opens.due(itemLock().isSet() ? itemLock().reset() : 0);
                    });
                  }};

}  // namespace

void askPassword(Scope& scope, bool precious, std::function<void(const std::string& password)> then, Fn givenUp) {
  if (!precious) return then("");
  // The lock is judged inside, not before, because its row may only arrive with the refetch below.
  // A password already known saves the dialog.
  const auto begin = [then, typed = std::function<void(const Json&)>(scope.guard([then](const Json& password) { then(password.text()); })),
                      closed = std::function<void()>(scope.guard(std::move(givenUp)))] {
    if (!itemLock().isSet()) return then("");
    if (!my->password.empty()) return then(my->password);
    openDialog("Bag_inputPassword", typed, closed);
  };
  if (itemLock().row) return begin();
  refetch(scope, {InfoType::BAG_LOCK}, [begin](bool) { begin(); });          // it hasn't come at the login
}

void askWith(Scope& scope, const std::string& password, Request guarded, OnReply done) {
  const auto taken = [password](const Reply&) { my->password = password; };
  const auto ended = [](bool ok) {
    if (!ok) lockAgain();
  };
  // An empty password proves nothing about the lock, so such a request neither stores nor clears
  // what is remembered.
  if (!password.empty()) guarded.store(taken).ended(ended);
  ask(scope, guarded.secret(), std::move(done));
}

void unlocked(Scope& scope, bool precious, std::function<Request(const std::string& password)> request, OnReply done, Fn givenUp) {
  // The scope is held by reference and must outlive the player's answer.
  const auto send = [&scope, request = std::move(request), done = std::move(done)](const std::string& password) {
    askWith(scope, password, request(password), done);
  };
  askPassword(scope, precious, send, std::move(givenUp));
}

void lockAgain() { my->password.clear(); }

ItemLock itemLock() { return {Uinfo::getInfoFromLocal(InfoType::BAG_LOCK)}; }
