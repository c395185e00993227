#pragma once
#include "game/core/session.h"
#include "game/ui/widget.h"

// What the server does for the player by itself while it is on. A small switch below the bar of the city shows as long as some of it is left.
class AutoHelper {
 public:
  struct Kind {
    const char *picture, *working, *resting;
    const char *query, *enable, *disable;                  // commands
    const char *status, *left;                             // fields of what they answer
    Event changed;                                         // by the server
    void (*follow)() = nullptr;                            // what has changed with it; it then comes back to us
    const char* idle = nullptr;                            // said where there is nothing to do; else what the server says
  };
  explicit AutoHelper(const Kind& itsKind) : kind(itsKind) {}

  void create(Widget toggle);
  void refreshWishServer(Fn then = {});                    // then: also after a failure
  void enableAuto(), disableAuto();
  bool isOn() const;
  int64_t getLeftCount() const;
  Widget ui() const { return my->ui; }
  void addGuideHand() const;                               // until he taps the switch

 private:
  void refreshUI() const;

  struct State {
    Scope& session;
    Widget ui{};
    Json info{};
  };
  const Kind& kind;
  SessionState<State> my;
};
extern AutoHelper AutoBuild, AutoDefense;
