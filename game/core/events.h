#pragma once
#include <cstdint>
#include <functional>
#include <string_view>

#include "engine/json.h"

// The name of an event. All of them stand in game/config/ids.h.
struct Event {
  std::string_view name;
  bool operator==(const Event&) const = default;
};
using OnEvent = std::function<void(const Json& detail)>;

// Messages between modules, heard at once and in order. Screens and modules listen through their Scope.
namespace EventCenter {
using Handle = uint64_t;
Handle addEventListener(Event, OnEvent, int priority = 0); // higher first, equals in the order they came
void dispatchEvent(Event, const Json& detail = {});
void stop();                                               // ends the dispatch that is running, after this listener
void removeEventListener(Event, Handle);
void removeAllEventListenersForEvent(Event);
void removeAllEventListeners();
}  // namespace EventCenter
