/*
 * Holds tokens whose destructors undo what was begun: a listener is removed, a timer cancelled, an
 * ending called. Calls wrapped by guard are not undone but watch life_, which end() replaces
 * before it destroys the tokens, so they are already silent while the endings run.
 */
#include "game/core/scope.h"

#include "engine/log.h"
#include "engine/scheduler.h"

namespace {

struct Listening {
  Event event;
  EventCenter::Handle handle;
  ~Listening() { EventCenter::removeEventListener(event, handle); }
};

struct Timing {
  TimerId id;
  ~Timing() { timers().cancel(id); }
};

struct Ending {
  Fn call;
  ~Ending() { Errors::guarded("end", call); }
};

}  // namespace

Scope::Scope() : life_(std::make_shared<char>()) {}
Scope::~Scope() { end(); }

void Scope::on(Event event, OnEvent call, int priority) {
  const auto guarded = [event, call = std::move(call)](const Json& detail) {
    Errors::guarded(event.name, [&] { call(detail); }, Errors::Harm::Slight);
  };
  kept.push_back(std::make_shared<Listening>(event, EventCenter::addEventListener(event, guarded, priority)));
}

void Scope::on(std::initializer_list<Event> events, OnEvent call) {
  for (const Event event : events) on(event, call);
}

void Scope::every(double seconds, Fn call) { kept.push_back(std::make_shared<Timing>(timers().every(seconds, std::move(call)))); }

// Needs no token: it fires once, and guard silences it if the scope ends before.
void Scope::after(double seconds, Fn call) { timers().after(seconds, guard(std::move(call))); }

void Scope::atEnd(Fn call) { kept.push_back(std::make_shared<Ending>(std::move(call))); }

void Scope::end() {
  life_ = std::make_shared<char>();
  // kept is empty before the first destructor runs, so a nested end() can't reach these tokens
  // again, and what an ending adds stays with the new life.
  const auto ending = std::exchange(kept, {});             // a token may add or end something itself
}
