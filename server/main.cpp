// The local game: all that the client talks to, on this machine.
#include <fmt/format.h>

#include <csignal>
#include <cstdlib>

#include "engine/data/files.h"
#include "game/config/config_data.h"
#include "server/activities.h"
#include "server/game_time.h"
#include "server/local_game.h"
#include "server/web/back_end.h"

int main() {
  using namespace server;
  const auto set = [](const char* name) {
    const char* const value = std::getenv(name);
    return std::string(value ? value : "");
  };
  sigset_t ends;
  sigemptyset(&ends);
  sigaddset(&ends, SIGINT);
  sigaddset(&ends, SIGTERM);
  pthread_sigmask(SIG_BLOCK, &ends, nullptr);              // before the first thread, so that all have it
  try {
    Files::setWritable(Files::writable("server"));         // beside what the client writes
    Files::remove("patch");                                // its copy of an older configuration
    if (!ConfigData::init()) throw std::runtime_error("its configuration can't be read");
    const std::string update = set("KELVORA_UPDATE"), port = set("KELVORA_PORT"), rest = set("KELVORA_REST");
    const int first = port.empty() ? 0 : std::stoi(port);
    const bool tellsAsked = !set("KELVORA_ASKED").empty();
    runAllActivities(set("KELVORA_ACTIVITIES") == "all");
    LocalGame game("127.0.0.1", first ? first + 1 : 0, "players.json");
    if (!rest.empty()) game.rest(gameTime() + std::stoi(rest));
    const WebBackEnd web({.port = first,
                          .update = update.empty() ? "none" : update,
                          .mainServer = game.address(),
                          .secondsPerPatch = 1.5,
                          .report = [](std::string_view text) { fmt::print(stderr, "error report from {}\n", text); }});
    fmt::print("{}\n", web.address());                     // ./play waits for it
    std::fflush(stdout);
    constexpr timespec kNow{};
    for (size_t told = 0; sigtimedwait(&ends, nullptr, &kNow) < 0;) {
      Sockets::wait(0.2);
      for (; tellsAsked && told < game.asked().size(); ++told) fmt::print(stderr, "{}\n", game.asked()[told].text());
      game.update();
    }
    return 0;
  } catch (const std::exception& error) {
    fmt::print(stderr, "The local game can't start: {}\n", error.what());
    return 1;
  }
}
