/*
 * Keeps the listeners of each event name in one registry, sorted by priority, and calls them on
 * the caller's stack. dispatchEvent walks a copy of the list, so a listener may add or remove
 * others meanwhile; whoever removes one sets gone on the shared record, and the walk skips it.
 * stop reaches the running dispatch through stopped, which a nested dispatch borrows and gives
 * back.
 */
#include "game/core/events.h"

#include <memory>

#include "engine/log.h"
#include "game/core/listeners.h"

namespace {

struct Listener {
  EventCenter::Handle handle;
  OnEvent call;
  int priority;
  bool gone = false;
};
using Listeners = std::vector<std::shared_ptr<Listener>>;
// The keys only view their characters, so the name of an event must outlive its entry here.
std::unordered_map<std::string_view, Listeners> registry;
EventCenter::Handle last = 0;
bool* stopped = nullptr;                                   // of the dispatch that is running

void note(const char* what, std::string_view event = "", EventCenter::Handle handle = 0) {
  if (EventCenter::EVENT_DEBUG) Log::info("[EVENT]{} {} {}", what, event, handle);
}

}  // namespace

EventCenter::Handle EventCenter::addEventListener(Event event, OnEvent call, int priority) {
  Listeners& all = registry[event.name];
  // Before the first lower one, so equals stay in order of arrival: among 5, 0, 0 a new 3 goes
  // second, a new 0 last.
  const auto later = std::ranges::find_if(all, [&](const auto& other) { return other->priority < priority; });
  all.insert(later, std::make_shared<Listener>(Listener{++last, std::move(call), priority}));
  note("add", event.name, last);
  return last;
}

void EventCenter::dispatchEvent(Event event, const Json& detail) {
  const auto found = registry.find(event.name);
  if (found == registry.end()) {
    Log::info("[WARNING]failed to dispatchEvent, find none listener, eventName = {}", event.name);
    return;
  }
  struct Running {                                         // an error in a listener ends the dispatch, and must not end the outer one
    bool over = false;
    bool* outer = std::exchange(stopped, &over);
    ~Running() { stopped = outer; }
  } running;
  // The shared pointers keep a record and its call alive even if the listener removes itself while
  // it runs. One added now waits for the next dispatch.
  const Listeners present = found->second;
  for (const auto& listener : present) {
    if (listener->gone) continue;
    listener->call(detail);
    if (running.over) return;
  }
}

bool EventCenter::isHeard(Event event) {
  const auto found = registry.find(event.name);
  // removeEventListener leaves an emptied list behind, so finding the name is not enough.
  return found != registry.end() && !found->second.empty();
}

void EventCenter::stop() {
  if (!stopped) return;
  *stopped = true;
  note("stop");
}

void EventCenter::removeEventListener(Event event, Handle handle) {
  const auto found = registry.find(event.name);
  if (found == registry.end()) return;
  const auto listener = std::ranges::find(found->second, handle, &Listener::handle);
  if (listener == found->second.end()) return;
  note("remove", event.name, handle);
  (*listener)->gone = true;
  found->second.erase(listener);
}

void EventCenter::removeAllEventListenersForEvent(Event event) {
  const auto found = registry.find(event.name);
  if (found == registry.end()) return;
  for (const auto& listener : found->second) listener->gone = true;
  registry.erase(found);
  note("clear", event.name);
}

void EventCenter::removeAllEventListeners() {
  for (const auto& [name, all] : registry)
    for (const auto& listener : all) listener->gone = true;
  registry.clear();
  note("clear");
}
