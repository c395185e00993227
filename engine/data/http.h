#pragma once
#include <functional>
#include <string>

// Questions to the web back-end.
namespace Http {
struct Answer {
  bool failed = false;                                     // no whole answer came within 5 s
  int status = 0;
  std::string text{};                                      // or what went wrong
};
// The answer comes once, in a later update. Several may be under way.
void post(const std::string& address, std::string body, std::function<void(const Answer&)>);

void update();                                             // for Director::onUpdate: answers arrive, downloads go on
}  // namespace Http
