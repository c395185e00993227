#pragma once
#include <memory>
#include <vector>

#include "engine/basics.h"
#include "game/core/events.h"

// Owns what must end with it: timers, listeners, requests, effects. Nobody cancels by hand.
class Scope {
 public:
  Scope();
  ~Scope();
  Scope(const Scope&) = delete;
  Scope& operator=(const Scope&) = delete;

  void on(Event, OnEvent, int priority = 0);               // higher first. An error is reported, and ends only this call
  void on(std::initializer_list<Event>, OnEvent);
  void every(double seconds, Fn);
  void after(double seconds, Fn);                          // 0: in the next update, a drawing lies between
  void atEnd(Fn);
  template <class T> void keep(T token) { kept.push_back(std::make_shared<T>(std::move(token))); }
  template <class F> auto guard(F call) const {            // call, but silent once the scope has ended; an empty Fn does nothing
    return [life = std::weak_ptr<const void>(life_), call = std::move(call)](auto&&... a) {
      if constexpr (requires { call.target_type(); })
        if (!call) return;
      if (!life.expired()) call(std::forward<decltype(a)>(a)...);
    };
  }
  std::weak_ptr<const void> life() const { return life_; }
  void end();                                              // everything so far; what is added afterwards lives on

 private:
  std::vector<std::shared_ptr<void>> kept;
  std::shared_ptr<const void> life_;
};
