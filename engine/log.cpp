/*
 * Sends a line to the listener if there is one, otherwise to stderr, and passes errors to a
 * handler or, without one, to the log. once() keeps what it has told until forgetOnce().
 */
#include "engine/log.h"

#include <cstdio>
#include <exception>
#include <set>
#include <utility>

namespace {
std::function<void(std::string_view)> listener;
Errors::Handler handler;
std::set<std::string, std::less<>> said;                   // by once()
}  // namespace

void Log::line(std::string_view text) {
  if (listener) return listener(text);
  std::fprintf(stderr, "%.*s\n", static_cast<int>(text.size()), text.data());
}

void Log::once(std::string_view text) {
  if (said.emplace(text).second) line(text);
}

void Log::forgetOnce() { said.clear(); }

void Log::listen(std::function<void(std::string_view)> to) { listener = std::move(to); }

void Errors::setHandler(Handler to) { handler = std::move(to); }

void Errors::handle(std::string_view where, std::string_view what, Harm harm) {
  // Calls a copy, so a handler may replace itself through setHandler() while it runs.
  if (const auto call = handler) return call(where, what, harm);
  Log::info("error in {}: {}", where, what);
}

std::string Errors::current() {
  try {
    // Works only while an exception is being caught; elsewhere a bare throw ends the program.
    throw;
  } catch (const std::exception& error) {
    return error.what();
  } catch (...) {
    return "an unknown error";
  }
}
