#pragma once
#include <memory>

#include "game/core/scope.h"

// What a module knows during one session. A new login finds it fresh; nobody clears it by hand.
class SessionPart {
 public:
  SessionPart(const SessionPart&) = delete;
  SessionPart& operator=(const SessionPart&) = delete;

 protected:
  SessionPart();
  virtual ~SessionPart();
  virtual void make(Scope& session) = 0;
  virtual void drop() = 0;

 private:
  friend void renewSession();
};
template <class State> class SessionState final : SessionPart {
 public:
  State* operator->() const { return state.get(); }
  State& operator*() const { return *state; }

 private:
  void make(Scope& session) override { state.reset(new State{session}); }
  void drop() override { state.reset(); }
  std::unique_ptr<State> state;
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

void renewSession();                                       // at start-up and at each logout: ends what was, makes all states anew
Scope& session();
