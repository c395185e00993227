#include "server/game_time.h"

#include <optional>

#include "engine/time.h"

namespace server {
namespace {

struct Start {
  int64_t time;
  double steady;
};
int64_t latest = 0;
double ahead = 0;                                          // seconds
std::optional<Start> alone;                                // while the device is behind: from where it has run on

}  // namespace

int64_t gameTime() {
  const auto device = static_cast<int64_t>(Time::wall() + ahead);
  if (device >= latest) {
    alone.reset();
    return latest = device;
  }
  if (!alone) alone = {latest, Time::steady()};
  return latest = std::max(latest, alone->time + static_cast<int64_t>(Time::steady() - alone->steady));
}
void beginTime(int64_t last) {
  latest = last;
  alone.reset();
}
void runAhead(double hours) { ahead = hours * 3600; }

}  // namespace server
