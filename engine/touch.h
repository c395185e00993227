#pragma once
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "engine/node.h"

enum class Phase { Began, Moved, Ended, Cancelled };
struct Finger {
  int id = 0;
  Point start, at, step;                                   // in points of the scene; step: since the last event
};

// Bound to a node, sees every touch, does its own hit test and answers "mine" or not. Works while no ancestor of the node is hidden.
struct TouchListener {
  std::function<bool(const Finger&)> began;
  std::function<void(const Finger&)> moved{}, ended{}, cancelled{};
  bool swallow = true;                                     // "mine" ends the search
  bool allFingers = false;                                 // also sees fingers that others claimed: pinch
  std::function<void(const std::vector<Finger>& changed, const std::vector<Finger>& down)> together{};   // once an update
};

// Fingers on their way to the nodes. Each is offered from the topmost drawn thing downwards; a claim lasts until it lifts.
class Touches {
 public:
  void press(int finger, Point);
  void move(int finger, Point);                            // gathered: one "moved" an update, with the whole step
  void lift(int finger);
  void cancel(int finger);                                 // the system took it
  void wheel(Point at, float steps);                       // scrolls what lies below; also feeds the pinch
  void deliver(Node* scene);                               // what has come since the last update
  void drop();                                             // forgets all fingers, without events
  ~Touches();
  Touches();

 private:
  struct Inside;
  std::unique_ptr<Inside> inside;
};
