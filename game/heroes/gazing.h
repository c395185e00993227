#pragma once
#include <functional>

#include "engine/json.h"

// The course of gazing at the stars: once at a place, or at the highest lit one again and again. It orders what is asked and told, and hears what
// came.
class Gazing {
 public:
  static constexpr int kPlaces = 5;
  struct Orders {
    std::function<void(int place)> ask;
    std::function<void(const char* why)> tell;
  };
  explicit Gazing(Orders orders) : orders(std::move(orders)) {}

  void begin(const Json& places, int64_t held);            // a new opening
  void tap(int place);                                     // a single gaze
  void turn();                                             // the button that starts and ends the row
  void arrived(const Json& places, int64_t held);          // then next() after some rest
  void refused() { state = Still; }
  void next();

  void buy(int64_t more) { dust += more; }
  int64_t held() const { return dust; }
  bool lit(int place) const { return sky.el(place)["activated"].whole() == 1; }
  bool canTurn() const { return !lit(kPlaces) && highest() > 0 && enoughFor(highest()); }
  bool still() const { return state == Still; }
  bool runs() const { return state == Row; }               // and can be ended
  bool inRow() const { return state == Row || state == Ending; }

 private:
  enum State { Still, Once, Row, Ending };                 // Ending: the last one of the row is still under way
  int highest() const;
  bool enoughFor(int place) const;
  Orders orders;
  Json sky;
  int64_t dust = 0;
  State state = Still;
};
