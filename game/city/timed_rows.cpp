#include "game/city/timed_rows.h"

#include <cmath>

#include "engine/log.h"
#include "game/core/amount.h"
#include "game/core/server_time.h"
#include "game/core/time_text.h"
#include "game/net/ask.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/player/records.h"
#include "game/player/refetch.h"

void TimedRows::start() {
  apply(Uinfo::getInfoFromLocal(kind.type));
  started = true;
  tick();
  session.every(1, [this, counted = getSvcTime()]() mutable {
    constexpr int64_t kBehind = 5;
    tick();
    ++counted;
    const int64_t now = getSvcTime();
    if (now - counted < kBehind) return;
    counted = now;                                         // the device was busy or asleep, and with it the count
    refetch();
  });
  session.on(kind.fetched, [this](const Json& rows) { apply(rows); });
  session.on(EventName::PROCESS_ACTIVE, [this](const Json&) {
    Log::info("{} onProcessActive", kind.name);
    ::refetch(session, {kind.type});
  });
  session.on(EventName::GET_NEW_MONST_LOOT, [this](const Json& push) {
    if (std::ranges::count(kind.loot, decoded(push)["dropFreeAcc"].whole())) refetch();
  });
}

void TimedRows::take(const Json& rows) {
  if (started) apply(rows);
}

void TimedRows::refetch(std::function<void(bool ok)> then) { ::refetch(session, {kind.type}, std::move(then)); }
void TimedRows::refresh(Scope& scope, Fn then) {
  refetch(scope.guard([then = std::move(then)](bool ok) {
    if (ok && then) then();
  }));
}

void TimedRows::tick() {
  static constexpr double kPause = 10;                     // after a failure, and at most while the server says what it has said before
  if (!countDown()) {
    unchanged = 0;
    return;
  }
  if (fetching) return;
  fetching = true;
  refetch([this](bool ok) {
    session.after(ok ? unchanged : kPause, [this] { fetching = false; });
    unchanged = std::min(unchanged + 1, kPause);
    if (ok) caughtUp();
  });
}

void TimedRows::useLoot(int way, int pos, Fn then) {
  ask(session, Request("useDropFreeAcc", way, pos).tell(Tell::Toast).store([this, then = std::move(then)](const Reply& reply) {
    tellSaved(reply.el(3));
    refresh(session, then);
  }));
}

void tellSaved(const Json& seconds) { tell(Tell::Toast, runs("成功加速{1}", {}, {timeText(seconds.whole(), TimeText::HourWords)})); }
int64_t finishPrice(double seconds, int64_t gold) { return times(rounded(std::ceil(std::max(0.0, seconds) / 60)), gold); }
