/*
 * Sends a memo to one of three places: a mark shared by its copies and tied to a scope, a map in
 * the session or run state, or a text in the device store.
 */
#include "game/core/memo.h"

#include "engine/data/store.h"
#include "game/core/session.h"

namespace {

struct SessionMarks {
  Scope& session;
  Json all;
};
SessionState<SessionMarks> ofSession;

struct RunMarks {
  Json all;
  int64_t player = 0, server = 0;
};
AppState<RunMarks> ofRun;

// A value that tests false takes its key out, so forgotten memos leave no entry.
void put(Json& all, std::string_view key, Json value) {
  if (value)
    all.set(key, std::move(value));
  else
    all.remove(key);
}

}  // namespace

Memo::Memo(const Scope& owner) : scope(&owner), mark(std::make_shared<Mark>()) {}
Memo::Memo(std::string_view itsKey, Keep itsKeep) : key(itsKey), keep(itsKeep) {}

std::string Memo::place() const {
  if (keep == Keep::Player) return fmt::format("{}@{}", key, ofRun->player);
  if (keep == Keep::Role) return fmt::format("{}@{}.{}", key, ofRun->player, ofRun->server);
  return key;
}

Json Memo::value() const {
  // end() gives the scope a new life, so a mark set before it reads as empty until it is set
  // again.
  if (mark) return mark->life.expired() ? Json() : mark->value;
  if (keep == Keep::Session) return ofSession->all[key];
  if (keep == Keep::Run) return ofRun->all[key];
  return Json::parse(store().get(place()));
}

void Memo::set(Json value) {
  if (mark) {
    *mark = {scope->life(), std::move(value)};
  } else if (keep == Keep::Session) {
    put(ofSession->all, key, std::move(value));
  } else if (keep == Keep::Run) {
    put(ofRun->all, key, std::move(value));
  } else {
    store().set(place(), value ? value.write() : "");
  }
}

void rememberFor(int64_t player, int64_t server) {
  ofRun->player = player;
  ofRun->server = server;
}
