#include "server/game_time.h"

#include "engine/time.h"

namespace server {
namespace {

int64_t latest = 0, ahead = 0;                             // ahead of the device, in seconds

}  // namespace

int64_t gameTime() {
  const auto device = static_cast<int64_t>(Time::wall());
  ahead = std::max(ahead, latest - device);
  return latest = device + ahead;
}
void beginTime(int64_t last) {
  latest = last;
  ahead = 0;
}

}  // namespace server
