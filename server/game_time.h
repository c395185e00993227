#pragma once
#include <cstdint>

namespace server {

// The time of the local game. It never goes back: when the device's clock does, it runs on from where it was until that has caught up.
int64_t gameTime();
void beginTime(int64_t last);                              // that the run before has known
void runAhead(double hours);                               // of the device from now on, to play midnight or a later day

}  // namespace server
