#include "game/core/event_helper.h"

#include "engine/log.h"

void EventHelper::grow(const Json& tree, const std::string& above) {
  for (const std::string& field : tree.fields()) {
    const bool isLeaf = tree.kind() == Json::Kind::List;
    const std::string name = isLeaf ? tree[field].text() : field;
    parents[name] = above;
    if (!isLeaf) grow(tree[field], name);
  }
}

EventHelper::Handle EventHelper::addEventListener(const std::string& name, OnEvent call, int priority) {
  std::vector<Listener>& all = listeners[name];
  all.insert(std::ranges::find_if(all, [&](const Listener& other) { return other.priority < priority; }), {++last, priority, std::move(call)});
  return last;
}

void EventHelper::removeEventListener(const std::string& name, Handle handle) {
  if (const auto heard = listeners.find(name); heard != listeners.end())
    std::erase_if(heard->second, [&](const Listener& listener) { return listener.handle == handle; });
}

void EventHelper::dispatchEvent(const std::string& name, const Json& data) {
  Rising event{.data = data ? data : Json::map()};
  for (auto place = parents.find(name); place != parents.end(); place = parents.find(place->second)) {
    event.name = place->first;
    event.stopped = false;
    const auto heard = listeners.find(event.name);
    if (heard == listeners.end()) return Log::info("[WARNING]failed to dispatchEvent, find none listener, eventName = {}", event.name);
    for (const Listener& listener : std::vector(heard->second)) {
      listener.call(event);
      if (event.stopped) break;
    }
  }
}
