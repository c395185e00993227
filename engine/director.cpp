/*
 * Drives one scene in steps of fixed length and paints it. advance() turns the time that has
 * passed into calls of update(), which goes from host callbacks and touches to timers, then to the
 * moving nodes, and ends with the layout. Nodes that move are held weakly in active, so being
 * there keeps none of them alive.
 */
#include "engine/director.h"

#include <utility>

#include "engine/action.h"
#include "engine/draw/canvas.h"
#include "engine/log.h"
#include "engine/scheduler.h"
#include "engine/stopwatch.h"

namespace {
Director* theOne = nullptr;
}

Director& director() { return *theOne; }
bool directorRuns() { return theOne; }

Director::Director(Size frame) : fit_(fitScreen(frame)) { theOne = this; }

Director::~Director() {
  // The scene leaves while director() still answers; theOne is cleared last for the same reason.
  run(nullptr);
  for (const auto& weak : active)
    if (const NodePtr node = weak.lock()) node->active_ = false;
  std::exchange(hosts, {});                                // what they and the timers hold may still ask for the director
  std::exchange(timers(), {});
  if (theOne == this) theOne = nullptr;
}

void Director::setFrame(Size frame) {
  fit_ = fitScreen(frame);
  shown = 0;
  dirty = true;
}

void Director::resize(Size frame) {
  if (frame.width <= 0 || frame.height <= 0) return;
  fit_ = fitScreen(frame, fit_.scene);
  // With the fingerprint forgotten, the next paint() reports a new picture even if the scene is
  // unchanged.
  shown = 0;
  dirty = true;
}

void Director::run(const NodePtr& scene) {
  if (scene_ == scene) return;
  // scene_ is already the new one when leave() runs, and before keeps the old one alive through
  // it.
  const NodePtr before = std::exchange(scene_, scene);
  if (before) before->leave();
  if (const NodePtr now = scene_) now->enter();            // leaving may have brought in another, and so may this
  dirty = true;
}

void Director::onUpdate(Fn call) { hosts.push_back(std::move(call)); }

void Director::update(double seconds) {
  Stopwatch watch(Stopwatch::Events);
  ++NodeActions::round;
  timers().advance(seconds);
  // By index, because a host may add another; a deque leaves the running one in its place.
  for (size_t i = 0; i < hosts.size(); ++i) Errors::guarded("host", hosts[i]);
  touches.deliver(scene_);
  watch.turn(Stopwatch::Timers);
  timers().run();
  watch.turn(Stopwatch::Visit);

  const auto present = std::exchange(active, {});          // what moves; a step may start or end others
  std::vector<std::weak_ptr<Node>> still;
  for (const auto& weak : present) {
    const NodePtr node = weak.lock();
    if (!node) continue;
    if (stepNode(*node, seconds))
      still.push_back(weak);
    else
      node->active_ = false;
  }
  // Nodes that started during the steps come after the old ones: from A, B, C, with B done and D
  // new, A, C, D remain.
  active.insert(active.begin(), still.begin(), still.end());

  if (scene_) scene_->layOut();
}

bool Director::stepNode(Node& node, double seconds) {
  if (node.running_ && node.actions_) node.actions_->step(node, seconds);
  // running_ is asked again because the actions just stepped may have stopped the node.
  if (node.running_ && node.wantsUpdates_) Errors::guarded("update", [&] { node.update(seconds); });
  if (node.actions_ && node.actions_->list.empty() && !node.actions_->paused) node.actions_.reset();
  return node.running_ && (node.actions_ || node.wantsUpdates_);
}

int Director::advance(double seconds) {
  owed += seconds;
  int done = 0;
  // An update takes 33.3 ms. After 50 ms one runs and 16.7 ms stay owed; after 200 ms three run
  // and the other 100 ms are dropped.
  for (; owed >= kUpdate && done < 3 && !over; ++done) {
    owed -= kUpdate;
    update();
  }
  if (owed >= kUpdate) owed = 0;                           // a long sleep must not fire a timer a thousand times
  return done;
}

bool Director::paint(Canvas& canvas) {
  Atlas::scale = fit_.scale;
  const Stopwatch watch(Stopwatch::Draw);
  canvas.clear(fit_.scale, fit_.visible);
  if (scene_) scene_->paintTree(canvas, Affine{1, 0, 0, 1, fit_.offset.x, fit_.offset.y}, Tint{});
  // Back to frame coordinates and plain colours, as the bars don't belong to the scene.
  canvas.at = {};
  canvas.tint = {};
  canvas.grey = false;
  for (const Rect& bar : fit_.bars()) {                    // over the scene, which may move on below them
    canvas.nextPiece();
    canvas.rectangle(bar, kBlack);
  }
  dirty = false;
  ++Atlas::drawing;
  const size_t before = std::exchange(shown, canvas.fingerprint());
  return shown != before;
}
