#pragma once
#include <vector>

#include "game/core/scope.h"
#include "game/player/info_type.h"

// Work that the server does in its own time. Its rows count down here each second, and come anew when one of them should have ended.
class TimedRows {
 public:
  struct Kind {
    const char* name;
    InfoType::Id type;
    Event fetched;                                         // its rows have come from the server
    std::vector<int64_t> loot;                             // the free speed-ups, won from monsters, that are for this work
  };
  TimedRows(const TimedRows&) = delete;
  TimedRows& operator=(const TimedRows&) = delete;

  void start();                                            // with the rows that the store has; until then all others are ignored
  void take(const Json& rows);                             // those that an order has answered by
  virtual void refetch(std::function<void(bool ok)> then = {});
  void refresh(Scope&, Fn then);                           // then: after success
  void tick();
  void useLoot(int way, int pos, Fn then = {});            // a free speed-up won from monsters; then: when the new rows have come

 protected:
  TimedRows(Scope& itsSession, Kind itsKind) : session(itsSession), kind(std::move(itsKind)) {}
  virtual ~TimedRows() = default;
  virtual void apply(const Json& rows) = 0;                // what differs from the rows before becomes events
  virtual bool countDown() = 0;                            // by a second; whether one should have ended
  virtual void caughtUp() {}                               // the rows that were due have come

  Scope& session;
  bool started = false;                                    // the first rows are no news

 private:
  Kind kind;
  bool fetching = false;
  double unchanged = 0;                                    // how often rows that had ended have come once more
};

void tellSaved(const Json& seconds);                       // of a speed-up
int64_t finishPrice(double seconds, int64_t gold);         // so much for each minute that has begun
