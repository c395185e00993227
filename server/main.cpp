// The local game: all that the client talks to, on this machine.
#include <fmt/format.h>
#include <poll.h>
#include <unistd.h>

#include <charconv>
#include <csignal>
#include <cstdlib>
#include <thread>

#include "engine/data/files.h"
#include "game/config/config_data.h"
#include "game/core/dice.h"
#include "server/activities.h"
#include "server/game_time.h"
#include "server/local_game.h"
#include "server/seat.h"
#include "server/web/back_end.h"

namespace {

using namespace server;

std::string set(const char* name) {
  const char* const value = std::getenv(name);
  return value ? value : "";
}
[[noreturn]] void refuseSetting(const char* name, const std::string& mayBe) {
  throw std::runtime_error(fmt::format("{}={} is wrong: it may be {}", name, set(name), mayBe));
}
template <class T> T amount(const char* name, T least, T most) {             // 0 where nothing is set
  const std::string value = set(name);
  const char *const from = value.data() + value.starts_with('+'), *const end = value.data() + value.size();
  T number{};
  const auto [rest, error] = std::from_chars(from, end, number);
  if (!value.empty() && (error != std::errc() || rest != end || !(number >= least && number <= most)))
    refuseSetting(name, fmt::format("a {}number from {} to {}", std::integral<T> ? "whole " : "", least, most));
  return number;
}
std::string oneOf(const char* name, std::initializer_list<std::string_view> all) {        // "package-.." stands for all that begin so
  const std::string value = set(name);
  const auto isIt = [&](std::string_view each) { return each.ends_with("..") ? value.starts_with(each.substr(0, each.size() - 2)) : value == each; };
  if (!value.empty() && std::ranges::none_of(all, isIt)) refuseSetting(name, fmt::format("{}", fmt::join(all, ", ")));
  return value;
}

// Its end: by a signal, or when ./play and the client that it has started are gone. They hold the other end of the input, and a terminal that closes
// or a Ctrl+C there tells it nothing that this doesn't.
class End {
 public:
  explicit End(bool isOfPlay) : watchesInput(isOfPlay) {
    sigemptyset(&signals);
    sigaddset(&signals, SIGTERM);
    for (const int each : {SIGINT, SIGHUP})
      if (watchesInput)
        std::signal(each, SIG_IGN);
      else
        sigaddset(&signals, each);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);         // before the first thread, so that all have it
  }
  bool asked() const {
    constexpr timespec kNow{};
    return sigtimedwait(&signals, nullptr, &kNow) > 0;
  }
  bool alone() const {
    pollfd input{STDIN_FILENO, POLLIN, 0};
    return watchesInput && poll(&input, 1, 0) > 0 && (input.revents & (POLLHUP | POLLERR));
  }

 private:
  sigset_t signals;
  bool watchesInput;
};

void tell(int port) {                                      // ./play waits for it
  fmt::print("http://127.0.0.1:{}\n", port);
  std::fflush(stdout);
}

int freePorts() {                                          // the first of four
  constexpr int kFirst = 20'000, kLast = 32'000, kTries = 100;   // below those that the system gives to anybody
  for (int tries = 0; tries < kTries; ++tries) {
    const int first = roll(kFirst, kLast);
    const auto isFree = [](int port) {
      try {
        const Listener door("127.0.0.1", std::to_string(port), {});
        return true;
      } catch (const std::exception&) {
        return false;
      }
    };
    if (isFree(first) && isFree(first + 1) && isFree(first + 2) && isFree(first + 3)) return first;
  }
  throw std::runtime_error("no ports are free");
}

// Until no other one runs in this home. The client plays on that meanwhile, and port is then where it did. False when this one was to end.
bool takeSeat(Seat& seat, int& port, bool& told, const End& end) {
  constexpr int kPatience = 600;                           // tenths of a second for the other one to say where it is
  for (int waited = 0; !seat.take(); ++waited) {
    if (end.asked() || end.alone()) return false;
    if (!told && waited == kPatience) throw std::runtime_error("another one runs here already, and doesn't say where it answers");
    if (const int other = told ? 0 : seat.port()) {
      fmt::print(stderr, "A local game runs here already, with the settings it was started with. The client plays on it, and this one follows it.\n");
      tell(port = other);
      told = true;
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  }
  return true;
}

void run(const End& end) {
  Files::setWritable(Files::writable("server"));           // beside what the client writes
  Seat seat("running");
  constexpr int kLastPort = 65535 - 3;                     // three more follow it
  constexpr double kSeconds = 1e6, kHours = 4e5;           // far more than anybody waits, and years for which any calendar is made
  const std::string update =
      oneOf("KELVORA_UPDATE", {"none", "patches", "cut", "damaged", "escaping", "package-..", "error-page", "refusal", "silence"});
  const bool allActivities = oneOf("KELVORA_ACTIVITIES", {"all"}) == "all";
  const double late = amount("KELVORA_LATE", 0., kSeconds), rest = amount("KELVORA_REST", 0., kSeconds),
               ahead = amount("KELVORA_AHEAD", -kHours, kHours);
  int port = amount("KELVORA_PORT", 0, kLastPort);
  bool told = false;
  if (!takeSeat(seat, port, told, end)) return;
  if (port == 0) port = freePorts();
  Files::remove("patch");                                  // its copy of an older configuration
  if (!ConfigData::init()) throw std::runtime_error("its configuration can't be read");
  const bool tellsAsked = !set("KELVORA_ASKED").empty();
  runAllActivities(allActivities);
  runAhead(ahead);
  LocalGame game("127.0.0.1", port + 1, "players.json");
  game.answerLate(late);
  if (rest > 0) game.rest(gameTime() + static_cast<int64_t>(rest));
  const WebBackEnd web({.port = port,
                        .update = update.empty() ? "none" : update,
                        .mainServer = game.address(),
                        .secondsPerPatch = 1.5,
                        .late = late,
                        .report = [](std::string_view text) { fmt::print(stderr, "error report from {}\n", text); }});
  seat.open(port);
  if (!told) tell(port);
  while (!end.asked() && !(end.alone() && game.isEmpty())) {
    Sockets::wait(game.isBehind() ? 0 : late > 0 ? 0.02 : 0.2);
    for (const LocalGame::Question& question : game.asked())
      if (tellsAsked) fmt::print(stderr, "{}\n", question.text());
    game.forgetAsked();
    game.update();
  }
}

}  // namespace

// With an argument it belongs to ./play.
int main(int count, char**) {
  try {
    run(End(count > 1));
    return 0;
  } catch (const std::exception& error) {
    fmt::print(stderr, "The local game can't start: {}\n", error.what());
    return 1;
  }
}
