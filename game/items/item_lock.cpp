#include "game/items/item_lock.h"

#include "game/core/session.h"
#include "game/player/uinfo.h"
#include "game/ui/managers.h"

namespace {

struct State {
  Scope& session;
  bool open = false;                                       // the server has taken the password
  std::string password{};                                  // in memory only
};
SessionState<State> my;

bool isSet() { return Uinfo::getInfoFromLocal(InfoType::BAG_LOCK)["is_lock"].whole() != 0; }

}  // namespace

void unlocked(Scope& scope, bool precious, std::function<Request(const std::string& password)> request, OnReply done) {
  const auto send = [&scope, precious, request = std::move(request), done = std::move(done)](const std::string& password) {
    Request guarded = request(password).secret();
    if (precious) guarded.store([password](const Reply&) { my->open = true, my->password = password; });
    ask(scope, guarded.ended([](bool ok) {
      if (!ok) lockAgain();
    }),
        done);
  };
  if (!isSet()) return send("");
  if (my->open || !precious) return send(my->password);
  const std::function<void(const Json&)> typed = scope.guard([send](const Json& password) { send(password.text()); });
  openDialog("Bag_inputPassword", typed);
}

void lockAgain() {
  my->open = false;
  my->password.clear();
}
