#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/node.h"

enum class Phase { Began, Moved, Ended, Cancelled };
struct Finger {
  int id = 0;
  Point start, at, step;                                   // in points of the scene; step: since the last event
  Point speed{};                                           // points a second, over its last moments: where it throws things
};

// Bound to a node, sees every touch, does its own hit test and answers "mine" or not. Works while no ancestor of the node is hidden.
struct TouchListener {
  std::function<bool(const Finger&)> began{};
  std::function<void(const Finger&)> moved{}, ended{}, cancelled{};   // of the fingers that are "mine"
  bool swallow = true;                                     // "mine" ends the search
  bool takesOver = false;                                  // offered a finger again that drags on something in the node, as lists are
  // Once an update, with all fingers, whoever claimed them: pinch.
  // A step of the mouse wheel arrives as two fingers that come, spread or close, and go.
  std::function<void(const std::vector<Finger>& changed, const std::vector<Finger>& down)> together{};
  ActionId id = 0;                                         // given by Node::listen()
};

// Fingers on their way to the nodes. Each is offered from the topmost drawn thing downwards; a claim lasts until it lifts.
class Touches {
 public:
  Touches();
  ~Touches();
  void press(int finger, Point);
  void move(int finger, Point);                            // gathered: one "moved" an update, with the whole step
  void lift(int finger);
  void cancel(int finger);                                 // the system took it
  void wheel(Point at, float steps);                       // upwards is positive; scrolls what lies below, else feeds the pinch
  void deliver(const NodePtr& scene);                      // what has come since the last update
  void keep(int finger, const Node& by);                   // it is by's alone: lists around it stay out, what lies in it is let go
  void drop();                                             // forgets all fingers, without events

 private:
  struct Inside;
  std::unique_ptr<Inside> inside;
};
