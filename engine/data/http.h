#pragma once
#include <functional>
#include <string>

#include "engine/json.h"

// Questions to the web back-end.
namespace Http {
struct Answer {
  bool failed = false;                                     // no whole answer came within 5 s
  int status = 0;
  std::string text{};                                      // or what went wrong
};
// The answer comes once, in a later update. Several may be under way.
void post(const std::string& address, std::string body, std::function<void(const Answer&)>);

std::string form(const Json& fields);                      // "name=%E5%88%98&level=7", for a body or behind the "?" of an address

void update();                                             // for Director::onUpdate: answers arrive, downloads go on
}  // namespace Http
