#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/json.h"

using Opening = std::function<std::optional<bool>()>;      // whether something has opened, once that is known

// What the client asks of the machine it runs on. A test or a setting puts its own answers in their place.
struct Machine {
  std::string kind;                                        // "linux", or $KELVORA_SYSTEM: "android", "ios"
  std::string language;                                    // "zh_cn", "en_us", "fr"; "" when it is unknown
  int memory = 0;                                          // in MB
  std::function<Opening(const std::string& address)> open; // an http or https address, in the browser
  std::function<std::string()> clipboard;
  std::function<void(const std::string&)> setClipboard;
  std::map<std::string, std::function<Json(const Json& arguments)>, std::less<>> operations;   // what a build brings along, by name
  Json ask(std::string_view operation, const Json& arguments = {}) const;   // nothing when it has none
};
Machine& machine();

std::string escaped(std::string_view text, std::string_view plain = "-._~");   // as "%E5%88%98", but for letters, digits and the plain signs
std::string webAddress(std::string_view text);             // with all signs escaped that an address can't hold; "" when it is no web address
