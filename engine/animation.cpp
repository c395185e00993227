/*
 * Plays the movements of a shared figure on a node and draws its parts. play() picks the movement
 * and sets the clock back, update() moves the clock on, and draw() works out the pose of each part
 * from that one time. wake() has to follow a change of playing_, speed_, loops or shown, as it
 * decides whether updates are wanted at all.
 */
#include "engine/animation.h"

#include <cmath>

#include "engine/action.h"
#include "engine/draw/canvas.h"
#include "engine/figure.h"

namespace {
// "effects/fire.json" gives "fire". The folder goes first, so a dot in its name does not matter.
std::string_view baseName(std::string_view path) {
  path.remove_prefix(path.rfind('/') + 1);                 // without a folder: nothing
  return path.substr(0, path.rfind('.'));
}
}  // namespace

AnimationPtr Animation::of(std::string_view name) { return name.empty() ? nullptr : std::make_shared<Animation>(Figure::of(name)); }
void Animation::load(std::string_view path) { Figure::of(baseName(path)); }
void Animation::unload(std::string_view path) { Figure::forget(baseName(path)); }

Animation::Animation(std::shared_ptr<Figure> data) : figure(std::move(data)), shown(&figure->movement({})) {
  setSize(figure->size);
  setAnchor({0.5f, 0.5f});
}

Animation::Animation(const Animation& other)
    : Node(other), figure(other.figure), shown(other.shown), time(other.time), speed_(other.speed_), playing_(other.playing_), loops(other.loops) {
  wake();
}

const std::string& Animation::movement() const { return shown->name; }
double Animation::length() const { return shown->length; }
void Animation::onComplete(Fn call) { complete = std::move(call); }

void Animation::play(std::string_view movement, Rounds rounds) {
  shown = &figure->movement(movement);
  time = owed = 0;
  loops = rounds == Rounds::AsData ? shown->loops : rounds == Rounds::Forever;
  playing_ = true;
  wake();
  redraw();
}

void Animation::skipTo(double share) {
  time = shown->length * share;
  redraw();
}

void Animation::setSpeed(float speed) {
  speed_ = std::max(0.0f, speed);
  wake();
}

// A looped movement that stands still needs no clock. One that plays once does, or its end would
// never come.
void Animation::wake() { wantUpdates(playing_ && speed_ > 0 && !(loops && shown->still())); }

void Animation::update(double seconds) {
  constexpr double kRounding = 1e-6;                       // thirty updates are a second
  constexpr float kQuick = 0.6f;                           // seconds of a round: such a one needs every update to look smooth
  owed += seconds * speed_;
  if (loops && shown->length >= kQuick && NodeActions::calm()) return;
  time += std::exchange(owed, 0);
  redraw();
  if (loops) {
    time = std::fmod(time, shown->length);
  } else if (time >= shown->length - kRounding) {
    time = shown->length;
    // Settled before the call: a handler that plays on sets playing_ again, and clearing it
    // afterwards would undo that.
    playing_ = false;
    wake();
    // A copy is called, since setting another handler would replace the function while it runs.
    if (const Fn call = complete) call();                  // may play on, take the node away or set another handler
  }
}

Pose Animation::pose(size_t part) const {
  const float rate = figure->parts[part].rate;
  // A part with a rate moves in jumps: at rate 10 a time of 0.27 shows the pose of 0.2.
  return shown->pose(part, rate > 0 ? std::floor(time * rate) / rate : time);
}

Affine Animation::place(size_t part) const {
  const Figure::Part& own = figure->parts[part];
  const Affine here = own.rest.place() * pose(part).place();
  // Climbs from part to part until one hangs on nothing, so the links must not form a ring.
  return own.on < 0 ? here : place(static_cast<size_t>(own.on)) * here;
}

std::optional<Affine> Animation::bone(std::string_view part) const {
  const auto found = std::ranges::find(figure->parts, part, &Figure::Part::name);
  if (found == figure->parts.end()) return {};
  return place(static_cast<size_t>(found - figure->parts.begin()));
}

Rect Animation::boxOf(size_t part) const {
  const Figure::Part& own = figure->parts[part];
  // Without a size of its own a part needs a picture here, so draw() skips those that have none
  // before it asks.
  const Size size = own.size.width > 0 ? own.size : shown->pictures[part]->size();
  return {-own.anchor.x * size.width, -own.anchor.y * size.height, size.width, size.height};
}

void Animation::draw(Canvas& canvas) {
  constexpr float kShades = 32;                            // nobody sees finer steps, and with each all below has to be drawn again
  const Affine here = canvas.at;
  const Tint whole = canvas.tint;
  // A negative determinant: true for a scale of -1 and 1, but not if both are negative, which is
  // only a turn.
  const bool mirrored = here.a * here.d < here.b * here.c;
  for (size_t i = 0; i < figure->parts.size(); ++i) {
    const Figure::Part& part = figure->parts[i];
    const PicturePtr& picture = shown->pictures[i];
    Tint own = pose(i).tint;
    own.alpha = std::round(own.alpha * kShades) / kShades;
    canvas.tint = whole * part.rest.tint * own;
    if (!picture || canvas.tint.alpha <= 0) continue;
    canvas.at = here * place(i);
    if (part.upright && mirrored) canvas.at = canvas.at * Affine{-1, 0, 0, 1, 0, 0};
    canvas.nextPiece();                                    // most parts stand still
    canvas.picture(*picture, boxOf(i));
  }
}
