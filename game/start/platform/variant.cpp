#include "game/start/platform/variant.h"

#include "game/core/platform.h"
#include "game/start/platform/native.h"

Variant& variant() {
  static Variant one;
  return one;
}

void Platform::init() {
  variant() = {};
  readAnswers();
}

std::string Platform::getPlatformName() {
  std::string& cached = variant().name;
  if (cached.empty()) cached = native("getPlatformName").text();
  return cached;
}

std::string Platform::getChannel() {
  std::string& cached = variant().channel;
  if (cached.empty() || onIos()) cached = native("getChannel").text();
  return cached;
}
