#pragma once
#include <fmt/format.h>

#include <functional>
#include <string>
#include <string_view>

// One line a call, to the terminal and to whoever listens (tests, the error report).
namespace Log {
void line(std::string_view text);
template <class... A> void info(fmt::format_string<A...> form, A&&... values) { line(fmt::format(form, std::forward<A>(values)...)); }
void once(std::string_view text);                          // the first time only: missing pictures, wrong layouts
void forgetOnce();                                         // what was told so: the next run, or test, hears it again
void listen(std::function<void(std::string_view)>);        // null: nobody
}  // namespace Log

// Every callback of the engine runs under this guard: an error reaches the handler, and the loop goes on.
namespace Errors {
enum class Harm { Fatal, Passing, Slight };                // nothing can be relied on any more; what was under way is lost; nobody need see it
using Handler = std::function<void(std::string_view where, std::string_view what, Harm)>;
void handle(std::string_view where, std::string_view what, Harm = Harm::Fatal);
void setHandler(Handler);                                  // null: a log line
std::string current();                                     // what the exception being caught says
template <class Call> void guarded(std::string_view where, Call&& call, Harm harm = Harm::Fatal) {
  try {
    call();
  } catch (...) {
    handle(where, current(), harm);
  }
}
}  // namespace Errors
