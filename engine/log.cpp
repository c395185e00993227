#include "engine/log.h"

#include <cstdio>
#include <exception>
#include <set>
#include <utility>

namespace {
std::function<void(std::string_view)> listener;
std::function<void(std::string_view, std::string_view)> handler;
}  // namespace

void Log::line(std::string_view text) {
  if (listener) return listener(text);
  std::fprintf(stderr, "%.*s\n", static_cast<int>(text.size()), text.data());
}

void Log::once(std::string_view text) {
  static std::set<std::string, std::less<>> said;
  if (said.emplace(text).second) line(text);
}

void Log::listen(std::function<void(std::string_view)> to) { listener = std::move(to); }

void Errors::setHandler(std::function<void(std::string_view, std::string_view)> to) { handler = std::move(to); }

void Errors::handle(std::string_view where, std::string_view what) {
  if (const auto call = handler) return call(where, what);
  Log::info("error in {}: {}", where, what);
}

std::string Errors::current() {
  try {
    throw;
  } catch (const std::exception& error) {
    return error.what();
  } catch (...) {
    return "an unknown error";
  }
}
