#pragma once
#include <cstdint>
#include <functional>
#include <string_view>

#include "engine/json.h"

// The name of an event. It stands in the header of whoever sends it; where a lower floor hears it, in one of that floor.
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
void removeAllEventListeners();                            // for tests
}  // namespace EventCenter

// Of the program itself.
namespace EventName {
inline constexpr Event PROCESS_ACTIVE{"process_active"}, PROCESS_DEACTIVE{"process_deactive"};   // the player has come back to it, or goes away
inline constexpr Event LOGOUT{"logout"};                   // the session is about to end
inline constexpr Event WORLD_TIME_CLICK{"world_time_click"};   // each second of the game
}  // namespace EventName
