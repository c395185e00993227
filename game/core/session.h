#pragma once
#include <memory>

#include "game/core/scope.h"

Scope& session();                                          // from login to logout
void renewSession();                                       // at start-up and at each logout: ends what was, and forgets all states

// What a module knows during one session. It is made when it is first used, so a new login finds it fresh; nobody clears it by hand.
class SessionPart {
 public:
  SessionPart(const SessionPart&) = delete;
  SessionPart& operator=(const SessionPart&) = delete;

 protected:
  SessionPart();
  virtual ~SessionPart();
  virtual void drop() = 0;

 private:
  friend void renewSession();
};
template <class State> class SessionState final : SessionPart {
 public:
  State* operator->() const { return &get(); }
  State& operator*() const { return get(); }

 private:
  State& get() const {
    if (!state) state.reset(new State{session()});
    return *state;
  }
  void drop() override { state.reset(); }
  mutable std::unique_ptr<State> state;
};

// The same, but for the whole run: nothing ends with a logout.
void onForget(Fn);
template <class State> class AppState {
 public:
  AppState() {
    onForget([this] { state.reset(); });
  }
  State* operator->() const { return &get(); }
  State& operator*() const { return get(); }

 private:
  State& get() const {
    if (!state) state = std::make_unique<State>();
    return *state;
  }
  mutable std::unique_ptr<State> state;
};
void forgetRun();                                          // as if the client had just been started: tests follow each other in one program

// What a module makes ready while a session loads. It enters itself: const Loads entry{Loads::WORLD, [] { ... }};
struct Loads {                                             // START: before anything is loaded, to listen to what changes it
  // clang-format off
  enum Step { START, MODULES, INFO_BAR, BUILDINGS, CITY, WORLD, TOOLS, BUILDING_TEAM, FIELDS, PRODUCE_TEAM, PLAYER_DATA, GUIDE, EVENTS, CITY_STATE, ENTRY };
  // clang-format on
  Loads(Step, Fn work);
  static const std::vector<Fn>& of(Step);
};

void doLogout();                                           // at once, from anywhere: the next update begins with the login screen
class Leaves {                                             // what it does: the login, which stands above, enters itself
 public:
  explicit Leaves(Fn way);
  ~Leaves();
  Leaves(const Leaves&) = delete;
  Leaves& operator=(const Leaves&) = delete;

 private:
  Fn before;
};
