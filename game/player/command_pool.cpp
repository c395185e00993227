/*
 * Queues requests by command name, and a session timer sends the front of each queue until a tick
 * finds the pool empty.
 */
#include "game/player/command_pool.h"

#include <deque>

#include "game/core/session.h"

namespace {

struct State {
  Scope& session;
  std::map<std::string, std::deque<std::pair<Request, OnReply>>> pool{};
  bool running = false;
};
SessionState<State> my;

void sendTopCommand() {
  constexpr double kInterval = 2;
  // Set before the sending, so one more tick follows the last request, and a command added
  // meanwhile still waits for it.
  my->running = !my->pool.empty();
  for (auto& [name, queue] : my->pool) {
    ask(my->session, std::move(queue.front().first), std::move(queue.front().second));
    queue.pop_front();
  }
  std::erase_if(my->pool, [](const auto& entry) { return entry.second.empty(); });
  if (my->running) my->session.after(kInterval, sendTopCommand);
}

}  // namespace

void CommandPool::addCommand(Request request, OnReply done) {
  const std::string name = request.name();
  my->pool[name].emplace_back(std::move(request.wait(Wait::Quiet)), std::move(done));
  if (!my->running) sendTopCommand();
}
