#pragma once
#include <cstdint>
#include <deque>
#include <memory>

#include "engine/fit.h"
#include "engine/node.h"
#include "engine/touch.h"

inline constexpr double kUpdate = 1.0 / 30;                // an update, whatever the display does

// The running program: one scene, one thread. Makes no picture itself, so tests run without a display.
class Director {
 public:
  explicit Director(Size frame = {750, 1334});
  ~Director();
  void setFrame(Size);                                     // before the scene is made
  void resize(Size frame);                                 // the scene stays as it is
  const ScreenFit& fit() const { return fit_; }

  void run(const NodePtr& scene);                          // in place of the one before, which is detached
  const NodePtr& scene() const { return scene_; }          // may be nothing
  void update(double seconds = kUpdate);                   // host, input, timers, actions, playback, layout
  int advance(double seconds);                             // the updates that are due, at most three
  double untilUpdate() const { return kUpdate - owed; }    // the host may sleep as long
  bool needsDrawing() const { return dirty; }              // something has changed, perhaps out of sight
  bool paint(Canvas&);                                     // whether it looks different from the last time

  void quit() { over = true; }                             // once the running callback has returned
  bool quitting() const { return over; }
  void onUpdate(Fn);                                       // the host's turn: window, socket and HTTP answers

  Touches touches;

 private:
  friend class Node;
  friend struct NodeActions;
  bool stepNode(Node&, double seconds);                    // whether it goes on
  ScreenFit fit_;
  NodePtr scene_;
  std::deque<Fn> hosts;                                    // one may add another while it runs
  std::vector<std::weak_ptr<Node>> active;                 // nodes with actions or updates
  double owed = 0;
  size_t shown = 0;                                        // the fingerprint of the last picture; 0 when it is lost
  bool dirty = true, over = false;
};
Director& director();                                      // the one that runs; a program and a test have one at a time
bool directorRuns();                                       // false once the program ends: what goes then has nothing to cancel
