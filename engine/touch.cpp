/*
 * Turns presses, moves, lifts, cancels and wheel turns into calls on controls and touch listeners.
 * Input is only queued; deliver() plays the queue against the scene. A press gathers what may take
 * it, and those that accept become its claims, which hear its moves and its end. Once the finger
 * has gone far enough, a list around the claims may scroll with it, or an outer listener may take
 * over, and claims beneath are cancelled. Callbacks may change presses and nodes meanwhile, so
 * loops run over copies or by index. After the queue, listeners for all fingers hear what changed.
 */
#include "engine/touch.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "engine/control.h"
#include "engine/director.h"
#include "engine/log.h"

namespace {

constexpr float kTakeOver = 10;                            // points along its axis until a list takes the finger
constexpr size_t kMoments = 3;                             // updates that its speed is taken from

struct Target {                                            // a listener of a node, or the node itself, which is a control then
  NodePtr node;
  std::shared_ptr<TouchListener> listener;
  // The cast needs no check: a Target without a listener is made only from a node known to be a
  // Control.
  Control* control() const { return listener ? nullptr : static_cast<Control*>(node.get()); }
};

bool within(const Node& outer, const Node* node) {
  while (node && node != &outer) node = node->parent();
  // Also true when node is outer itself; null means that the walk went past the root.
  return node;
}

// Listeners for all fingers are few; they are found without a walk through the scene.
std::vector<std::pair<std::weak_ptr<Node>, std::weak_ptr<TouchListener>>> pinches;

}  // namespace

struct Touches::Inside {
  struct Event {
    enum Kind { Press, Move, Lift, Cancel, Wheel } kind;
    int finger;
    Point at;
    float steps = 0;
  };
  struct Claim : Target {
    bool over = false;
  };
  struct Press {
    Finger finger;
    std::vector<Claim> claims;                             // in the order they were offered it
    std::vector<std::shared_ptr<Control>> lists;           // around the claims, innermost first
    std::vector<Target> around;                            // listeners there that take over
    std::shared_ptr<Control> taker;                        // the list that scrolls with it
    bool over = false;
    std::vector<Point> trail;                              // where it was at the ends of the last updates

    // An average over the trail: with 0, 6 and 12 in it and the finger now at 18, it went 18
    // points in 3 updates, so 6 for each, divided by kUpdate. With no trail yet, the way from the
    // start counts as one update.
    void measure() {
      const Point from = trail.empty() ? finger.start : trail.front();
      finger.speed = (finger.at - from) * static_cast<float>(1 / (kUpdate * static_cast<double>(std::max<size_t>(trail.size(), 1))));
    }
    // A finger at rest adds the same point again, so when it is lifted after three still updates
    // its speed is 0.
    void endUpdate() {
      trail.push_back(finger.at);
      if (trail.size() > kMoments) trail.erase(trail.begin());
    }
  };
  std::vector<Event> queue;
  std::vector<std::shared_ptr<Press>> presses;

  static bool listens(const Target& target) { return std::ranges::find(target.node->listeners_, target.listener) != target.node->listeners_.end(); }
  static bool works(const Target& target) {
    const Node& node = *target.node;
    if (Control* const control = target.control()) return control->touchable_ && node.shownInScene();
    // For a listener the parent must be shown, not its own node: it works on a hidden node too,
    // just as gather() still offers it there.
    return node.running_ && (!node.parent_ || node.parent_->shownInScene()) && listens(target);
  }

  static bool takes(const Target& target, const Finger& finger) {
    bool mine = false;
    Errors::guarded("touch", [&] { mine = target.listener->began(finger); });
    return mine;
  }

  // All that may take a touch, the topmost drawn first.
  static void gather(const NodePtr& node, const Affine& outer, Point at, bool clipped, std::vector<Target>& found) {
    // Listeners are offered a touch wherever it is and decide in began; the control itself must
    // lie under the finger, unclipped and touchable.
    const auto offerItself = [&](Control* control, bool covered) {
      for (const auto& listener : node->listeners_) found.push_back({node, listener});
      if (control && covered && !clipped && control->touchable_) found.push_back({node, nullptr});
    };
    if (!node->visible_) return offerItself(nullptr, false);
    const Affine here = outer * node->local();
    auto* const control = dynamic_cast<Control*>(node.get());
    const Size size = control ? control->size() : Size{};
    const bool covered = control && Rect{0, 0, size.width, size.height}.contains(here.inverse()(at));
    // Handed down to all beneath: where a clipping control isn't hit, its children can't be hit
    // either, even if they reach beyond it.
    const bool cut = clipped || (control && control->clips() && !covered);
    const std::vector<NodePtr>& all = node->children();
    auto child = all.rbegin();
    // This relies on children() being sorted by order: those from 0 up lie over the node and come
    // before it, those below 0 after it.
    for (; child != all.rend() && (*child)->order_ >= 0; ++child) gather(*child, here, at, cut, found);
    offerItself(control, covered);
    for (; child != all.rend(); ++child) gather(*child, here, at, cut, found);
  }

  static void watch(Press& press, Node* from) {
    for (; from; from = from->parent_) {
      for (const auto& listener : from->listeners_)
        if (listener->takesOver) press.around.push_back({from->shared_from_this(), listener});
      if (auto* const list = dynamic_cast<Control*>(from); list && list->pulled(press.finger) >= 0 && list->covers(press.finger.at)) {
        // Two claims may lie in the same list; entered once, it hears Began only once.
        auto held = std::static_pointer_cast<Control>(list->shared_from_this());
        if (std::ranges::find(press.lists, held) == press.lists.end()) press.lists.push_back(std::move(held));
      }
    }
  }

  bool busy(const Control* control) const {
    const auto holds = [&](const Claim& claim) { return !claim.over && claim.control() == control; };
    return std::ranges::any_of(presses,
                               [&](const auto& press) { return press->taker.get() == control || std::ranges::any_of(press->claims, holds); });
  }

  bool scrolls(const std::shared_ptr<Control>& list) const {
    return std::ranges::any_of(presses, [&](const auto& press) { return press->taker == list; });
  }

  void press(const NodePtr& scene, int id, Point at) {
    end(id, Phase::Cancelled);                             // the system forgot to tell
    const auto press = std::make_shared<Press>(Press{{id, at, at, {}}});
    std::vector<Target> targets;
    if (scene) gather(scene, {}, at, false, targets);
    // Entered before anyone is asked, so that a callback that calls keep() or drop() finds this
    // press.
    presses.push_back(press);
    for (const Target& target : targets) {
      if (press->over) return;
      // The targets were gathered beforehand; a callback of an earlier one may have hidden or
      // removed this one.
      if (!works(target)) continue;
      if (Control* const control = target.control()) {
        if (!busy(control)) {
          watch(*press, control);
          // The claim comes first, so that busy() and keep() count this control while touched()
          // runs. A listener gets its claim only after began has accepted.
          press->claims.push_back({target});
          control->touched(Phase::Began, press->finger);
        }
        // Also for a busy control: a second finger on it doesn't fall through to what lies
        // beneath.
        if (control->swallow_) break;
      } else if (target.listener->began) {
        if (!takes(target, press->finger)) continue;
        watch(*press, target.node.get());
        press->claims.push_back({target});
        if (target.listener->swallow) break;
      }
    }
    // A callback may empty lists, so its size is read again each time, and the copied pointer
    // keeps the list alive during the call.
    for (size_t i = 0; i < press->lists.size(); ++i) std::shared_ptr(press->lists[i])->pull(Phase::Began, press->finger);
  }

  static void send(Press& press, size_t claim, Phase phase) {
    // A copy, as the callback may remove the node or the listener, which must outlast the call.
    const Target target = press.claims[claim];
    // Marked before the call, so that a callback that leads back here can't end the claim twice.
    press.claims[claim].over = phase == Phase::Ended || phase == Phase::Cancelled;
    if (Control* const control = target.control()) return control->touched(phase, press.finger);
    if (!listens(target)) return;
    const auto& call = phase == Phase::Moved ? target.listener->moved : phase == Phase::Ended ? target.listener->ended : target.listener->cancelled;
    if (call) Errors::guarded("touch", [&] { call(press.finger); });
  }

  // Claims are marked as over and not erased, so the index stays right whatever a callback does; a
  // phase of nullopt leaves the claim alone.
  static void each(Press& press, const std::function<std::optional<Phase>(const Claim&)>& phase) {
    for (size_t i = 0; i < press.claims.size() && !press.over; ++i)
      if (!press.claims[i].over)
        if (const auto what = phase(press.claims[i])) send(press, i, *what);
  }

  static void letGoOfLost(Press& press) {                  // hidden, switched off or gone since
    // A list that scrolls is checked as a control, and is no longer the taker by the time it hears
    // of it.
    if (press.taker && !works({press.taker, nullptr})) std::exchange(press.taker, nullptr)->pull(Phase::Cancelled, press.finger);
    each(press, [](const Claim& claim) { return works(claim) ? std::nullopt : std::optional(Phase::Cancelled); });
  }

  // Lets go of the other lists and cancels the claims beneath one node; itself tells whether
  // claims on that very node go too. Claims elsewhere in the scene keep the finger.
  static void keep(Press& press, const Node& by, bool itself) {
    for (const auto& list : std::exchange(press.lists, {}))
      if (list.get() != &by) list->pull(Phase::Cancelled, press.finger);
    each(press, [&](const Claim& claim) {
      return within(by, claim.node.get()) && (itself || claim.node.get() != &by) ? std::optional(Phase::Cancelled) : std::nullopt;
    });
  }

  static void takeOver(Press& press) {
    const Point way = press.finger.at - press.finger.start;
    // The longer side counts: a way of (6, -10) is enough, one of (7, 7) isn't.
    if (std::max(std::abs(way.x), std::abs(way.y)) < kTakeOver) return;
    // Emptied at the first try, so a press is offered for taking over once, even if the listener
    // then declines. Those beneath it are cancelled before it is asked.
    for (const Target& target : std::exchange(press.around, {})) {
      const bool hasIt = std::ranges::any_of(press.claims, [&](const Claim& claim) { return claim.listener == target.listener; });
      if (hasIt || !works(target)) continue;
      keep(press, *target.node, false);
      if (!press.over && takes(target, press.finger)) press.claims.push_back({target});
      return;
    }
  }

  void move(const std::shared_ptr<Press>& press, Point to) {
    Finger& finger = press->finger;
    if (to == finger.at) return;
    finger.step = to - finger.at;
    finger.at = to;
    // Step, place and speed are set before any callback, and lost claims are cancelled first, so
    // that they hear no more moves.
    press->measure();
    letGoOfLost(*press);
    each(*press, [](const Claim&) { return Phase::Moved; });
    if (press->over) return;
    if (!press->taker) {
      std::shared_ptr<Control> best;                       // in nested lists the one whose axis it follows, else the innermost
      float most = 0;
      for (const auto& list : press->lists) {
        const float way = list->pulled(finger);
        // The way must be longer than the best so far, and lists go from the innermost outwards:
        // 12 for the inner and 15 for the outer gives the outer, 12 for both the inner. A list
        // that another finger scrolls is passed over.
        if (way >= kTakeOver && way > most && works({list, nullptr}) && !scrolls(list)) {
          best = list;
          most = way;
        }
      }
      if (!best) return takeOver(*press);
      press->taker = best;
      // Claims on the list itself are cancelled as well: from here on it hears this finger through
      // pull().
      keep(*press, *best, true);
    }
    if (!press->over) press->taker->pull(Phase::Moved, finger);
  }

  void end(int id, Phase how) {                            // Ended or Cancelled
    const auto found = std::ranges::find(presses, id, [](const auto& press) { return press->finger.id; });
    if (found == presses.end()) return;
    const std::shared_ptr press = *found;
    press->finger.step = {};
    press->measure();
    letGoOfLost(*press);
    each(*press, [&](const Claim& claim) {
      // A control hears Ended only if the finger is lifted over it, else Cancelled; a listener
      // hears Ended wherever that is.
      const bool inside = how == Phase::Ended && (claim.listener || claim.node->covers(press->finger.at));
      return inside ? Phase::Ended : Phase::Cancelled;
    });
    // drop() was called meanwhile, and has let go of the lists already.
    if (press->over) return;
    // Only now, so that during the callbacks above its controls still count as busy; before the
    // lists are told, so that they find it gone.
    std::erase(presses, press);
    letGoOfLists(*press, how);
  }

  static void letGoOfLists(Press& press, Phase phase) {
    if (press.taker) press.taker->pull(phase, press.finger);
    // These never scrolled with the finger, so even a lift is a cancel for them.
    for (const auto& list : std::exchange(press.lists, {})) list->pull(Phase::Cancelled, press.finger);
  }

  void wheel(const NodePtr& scene, Point at, float steps) {
    std::vector<Target> targets;
    if (scene) gather(scene, {}, at, false, targets);
    for (const Target& target : targets) {
      if (target.listener) continue;
      // The whole way up is tried upright before any of it is tried sideways, so an outer upright
      // list comes before an inner sideways one.
      for (const bool sideways : {false, true})
        for (Node* node = target.node.get(); node; node = node->parent_)
          if (const auto list = std::dynamic_pointer_cast<Control>(node->shared_from_this()); list && list->wheel(steps, sideways)) return;
      const auto holdsIt = [&](const auto& pinch) { return pinch.first.lock() && within(*pinch.first.lock(), target.node.get()); };
      if (target.control()->swallow_ && std::ranges::none_of(pinches, holdsIt)) return;   // what stands on a map doesn't keep it from the map
    }
    constexpr float kApart = 400, kStep = 40;
    // With no list to turn, the wheel plays two fingers that land, move and lift around the
    // pointer. Two steps spread them from 400 to 480 points, a factor of 1.2; ten steps back or
    // more leave them at 0 apart.
    const auto pair = [&](float apart) {
      const Point half{apart / 2, 0};
      return std::vector<Finger>{{-1, at - half, at - half, {}}, {-2, at + half, at + half, {}}};
    };
    const auto before = pair(kApart), after = pair(std::max(0.0f, kApart + kStep * steps));
    together(before, before);
    together(after, after);
    together(after, {});
  }

  static void together(const std::vector<Finger>& changed, const std::vector<Finger>& down) {
    std::erase_if(pinches, [](const auto& pinch) { return pinch.second.expired(); });
    // Goes over a copy, since a callback may call listen(), which adds to pinches.
    for (const auto& [weak, listener] : std::vector(pinches)) {
      const Target target{weak.lock(), listener.lock()};
      if (target.node && target.listener && works(target)) Errors::guarded("touch", [&] { target.listener->together(changed, down); });
    }
  }
};

Touches::Touches() : inside(std::make_unique<Inside>()) {}
Touches::~Touches() = default;

void Touches::press(int finger, Point at) { inside->queue.push_back({Inside::Event::Press, finger, at}); }
void Touches::lift(int finger) { inside->queue.push_back({Inside::Event::Lift, finger, {}}); }
void Touches::cancel(int finger) { inside->queue.push_back({Inside::Event::Cancel, finger, {}}); }
void Touches::wheel(Point at, float steps) { inside->queue.push_back({Inside::Event::Wheel, 0, at, steps}); }

void Touches::move(int finger, Point at) {
  auto& queue = inside->queue;
  // Only the finger's last event may be overwritten, and only if it is a move, so a move never
  // slips before a press or behind a lift. Wheel events carry finger 0 and would be mistaken for
  // that finger's own.
  const auto itsOwn = [&](const Inside::Event& event) { return event.finger == finger && event.kind != Inside::Event::Wheel; };
  const auto last = std::find_if(queue.rbegin(), queue.rend(), itsOwn);
  if (last != queue.rend() && last->kind == Inside::Event::Move)
    last->at = at;
  else
    queue.push_back({Inside::Event::Move, finger, at});
}

void Touches::deliver(const NodePtr& scene) {
  for (const auto& press : std::vector(inside->presses)) Inside::letGoOfLost(*press);
  std::vector<Finger> changed;
  // The queue is taken out first: what callbacks add waits for the next delivery.
  for (const Inside::Event& event : std::exchange(inside->queue, {})) {
    const NodePtr present = scene;                         // a callback may bring in another
    const auto find = [&] {
      const auto found = std::ranges::find(inside->presses, event.finger, [](const auto& press) { return press->finger.id; });
      return found == inside->presses.end() ? nullptr : *found;
    };
    if (event.kind == Inside::Event::Wheel) {
      inside->wheel(present, event.at, event.steps);
      continue;
    }
    if (event.kind == Inside::Event::Press) inside->press(present, event.finger, event.at);
    // Looked up after the press, which a callback may have dropped. The pointer also keeps the
    // press after end() has removed it, for its last state below.
    const std::shared_ptr press = find();
    if (!press) continue;
    if (event.kind == Inside::Event::Move) inside->move(press, event.at);
    if (event.kind == Inside::Event::Lift) inside->end(event.finger, Phase::Ended);
    if (event.kind == Inside::Event::Cancel) inside->end(event.finger, Phase::Cancelled);
    // One entry for a finger, with its latest state. One pressed and lifted in the same delivery
    // is in changed but not in down.
    std::erase_if(changed, [&](const Finger& finger) { return finger.id == event.finger; });
    changed.push_back(press->finger);
  }
  // Done without events too, or a resting finger would keep its old speed.
  for (const auto& press : inside->presses) press->endUpdate();
  if (changed.empty()) return;
  std::vector<Finger> down;
  for (const auto& press : inside->presses) down.push_back(press->finger);
  Inside::together(changed, down);
}

void Touches::keep(int finger, const Node& by) {
  // Once a list scrolls with the finger, this no longer changes anything.
  for (const auto& press : std::vector(inside->presses))
    if (press->finger.id == finger && !press->taker) Inside::keep(*press, by, false);
}

void Touches::drop() {
  inside->queue.clear();
  for (const auto& press : std::exchange(inside->presses, {})) {
    // The loops in press(), move(), end() and each() stop at this mark. The lists still hear
    // Cancelled, the claims hear nothing.
    press->over = true;
    Inside::letGoOfLists(*press, Phase::Cancelled);
  }
}

ActionId Node::listen(TouchListener listener) {
  static ActionId last = 0;
  listener.id = ++last;
  listeners_.push_back(std::make_shared<TouchListener>(std::move(listener)));
  // The node must be held by a shared pointer by now, so not in its constructor: else the weak one
  // is empty and together is never called.
  if (listeners_.back()->together) pinches.emplace_back(weak_from_this(), listeners_.back());
  return last;
}

// An entry in pinches stays behind until together() finds it expired; listens() turns it down
// until then.
void Node::stopListening(ActionId id) {
  const auto held = listeners_;                            // what one holds may call back when it goes
  std::erase_if(listeners_, [&](const auto& listener) { return listener->id == id; });
}
