/*
 * Keeps the scene tree: parents own their children through shared handles, and children point back
 * with a bare pointer. Setters only mark what has changed: redraw() flags the director,
 * needLayout() flags the node and its ancestors, and a changed order waits for children() to sort.
 * insert() and unhook() change the tree, while enter() and leave() carry the running state down
 * it. local() settles the layout before it builds a transform, and paintTree() multiplies these on
 * the way down.
 */
#include "engine/node.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "engine/action.h"
#include "engine/director.h"
#include "engine/draw/canvas.h"
#include "engine/log.h"

Node::~Node() {
  // Children may live on through other handles, so their bare pointer back must not dangle.
  for (const NodePtr& child : children_) child->parent_ = nullptr;
}

// Parent, children, actions, listeners and the running state stay at their defaults; copy() adds
// the children. The twin starts out marked for layout, which insert() passes on to its new
// ancestors.
Node::Node(const Node& other)
    : std::enable_shared_from_this<Node>(), name_(other.name_), tag_(other.tag_), position_(other.position_), anchor_(other.anchor_),
      scale_(other.scale_), arranged_(other.arranged_), size_(other.size_), rotation_(other.rotation_), order_(other.order_), color_(other.color_),
      opacity_(other.opacity_), visible_(other.visible_), grey_(other.grey_), cascadeOpacity_(other.cascadeOpacity_),
      cascadeColor_(other.cascadeColor_), needsLayout_(true), slot_(other.slot_), arrangement_(other.arrangement_) {}

NodePtr Node::copy() const {
  NodePtr twin = clone();
  for (const NodePtr& child : children()) twin->add(child->copy());
  return twin;
}

void Node::redraw() const {
  if (running_) director().dirty = true;
}

void Node::setName(std::string_view name) { name_ = name; }

void Node::setPosition(Point position) {
  if (position_ == position) return;
  position_ = position;
  redraw();
}

void Node::setAnchor(Point anchor) {
  if (anchor_ == anchor) return;
  anchor_ = anchor;
  redraw();
}

void Node::setScale(Point scale) {
  if (scale_ == scale) return;
  scale_ = scale;
  redraw();
}

void Node::setRotation(float degrees) {
  if (rotation_ == degrees) return;
  rotation_ = degrees;
  redraw();
}

void Node::setOpacity(int opacity) {
  // Clamped before the cast, which would wrap: 300 becomes 255, not 44.
  const auto kept = static_cast<uint8_t>(std::clamp(opacity, 0, 255));
  if (opacity_ == kept) return;
  opacity_ = kept;
  redraw();
}

void Node::setColor(Color color) {
  if (color_ == color) return;
  color_ = color;
  redraw();
}

void Node::setVisible(bool visible) {
  if (visible_ == visible) return;
  visible_ = visible;
  if (parent_) parent_->needLayout();
  redraw();
}

void Node::setGrey(bool grey) {
  if (grey_ == grey) return;
  grey_ = grey;
  redraw();
}

void greyTree(Node& root, bool grey) {
  root.setGrey(grey);
  for (const NodePtr& child : root.children()) greyTree(*child, grey);
}

void Node::setOrder(int order) {
  if (order_ == order) return;
  order_ = order;
  if (parent_) parent_->sorted_ = false;
  redraw();
}

void Node::setSize(Size size) {
  if (size_ == size) return;
  size_ = size;
  needLayout();
  if (parent_) parent_->needLayout();
  redraw();
}

void Node::setCascade(bool opacity, bool color) {
  if (cascadeOpacity_ == opacity && cascadeColor_ == color) return;
  cascadeOpacity_ = opacity;
  cascadeColor_ = color;
  redraw();
}

void Node::setSlot(const Slot& slot) {
  if (slot_ == slot) return;
  slot_ = slot;
  // NaN equals nothing, itself included, so no new place can pass for the one given last.
  arranged_ = {NAN, NAN};
  needLayout();
  if (parent_) parent_->needLayout();
}

void Node::setArrangement(const Arrangement& arrangement) {
  if (arrangement_ == arrangement) return;                 // so what was read can be put back, also where it goes to the container
  if (Node& holder = inside(); &holder != this) return holder.setArrangement(arrangement);
  arrangement_ = arrangement;
  needLayout();
}

void Node::needLayout() {
  // Stops at the first marked node and takes its ancestors to be marked already. Whoever marks a
  // node must therefore mark everything above it too.
  for (Node* node = this; node && !node->needsLayout_; node = node->parent_) node->needsLayout_ = true;
  redraw();
}

const std::vector<NodePtr>& Node::children() const {
  if (!sorted_) sortChildren();
  return children_;
}

void Node::sortChildren() const {
  // Stable, so children of equal order keep the sequence in which they stand in the list.
  std::ranges::stable_sort(children_, {}, [](const NodePtr& child) { return child->order_; });
  sorted_ = true;
}

void Node::add(const NodePtr& child) { insert(inside().children_.size(), child); }

void Node::insert(size_t place, const NodePtr& child) {
  if (Node& holder = inside(); &holder != this) return holder.insert(place, child);
  const NodePtr held = child;                              // the caller's handle may be the old parent's own
  // Refuses null, the node itself and its ancestors, since a ring of parents would make every
  // climb endless.
  for (const Node* node = this; node; node = node->parent_)
    if (!held || node == held.get()) return;
  held->unhook();
  // Clamped only after unhook(), which shortens this list if the child was already here. With a,
  // b, c, add(a) asks for place 3, finds two left and puts a at 2, the end.
  place = std::min(place, children_.size());
  // In a sorted list only the two neighbours can show that the newcomer breaks the order.
  if (place > 0 && children_[place - 1]->order_ > held->order_) sorted_ = false;
  if (place < children_.size() && children_[place]->order_ < held->order_) sorted_ = false;
  children_.insert(children_.begin() + static_cast<ptrdiff_t>(place), held);
  held->parent_ = this;
  if (held->needsLayout_) {
    // Cleared first, because needLayout() would stop at once on a node already marked and never
    // reach the new ancestors.
    held->needsLayout_ = false;
    held->needLayout();
  }
  needLayout();
  if (running_)
    held->enter();                                         // from one place of the scene to another it never left
  else
    held->leave();
  redraw();
}

void Node::unhook() {
  Node* old = std::exchange(parent_, nullptr);
  if (!old) return;
  std::erase(old->children_, shared_from_this());
  arranged_ = {NAN, NAN};
  old->needLayout();
}

void Node::detach() {
  if (!parent_) return;
  // The parent's list may hold the last handle; this one keeps the node alive until leave() is
  // done.
  const NodePtr self = shared_from_this();
  unhook();
  leave();
}

void Node::remove() {
  const NodePtr self = shared_from_this();
  detach();
  // Comes after detach(), so left() and the onLeave handler run before the actions are stopped.
  cleanUp();
}

void Node::removeChildren() {
  const Node& holder = inside();
  // Walks a copy, since each removal changes the list. Handlers run on the way may have moved a
  // later child elsewhere, hence the check of its parent.
  for (const NodePtr& child : std::vector(holder.children_))
    if (child->parent_ == &holder) child->remove();
}

void Node::cleanUp() {
  const NodePtr self = shared_from_this();
  stopActions();
  for (const NodePtr& child : std::vector(children_))
    if (child->parent_ == this) child->cleanUp();
}

NodePtr Node::child(std::string_view name) const {
  const auto& all = inside().children();
  const auto found = std::ranges::find(all, name, &Node::name);
  return found == all.end() ? nullptr : *found;
}

NodePtr Node::child(int64_t tag) const {
  const auto& all = inside().children();
  const auto found = std::ranges::find(all, tag, &Node::tag);
  return found == all.end() ? nullptr : *found;
}

NodePtr Node::find(std::string_view name) {
  if (name_ == name) return shared_from_this();
  for (const NodePtr& child : children())
    if (NodePtr found = child->find(name)) return found;
  return nullptr;
}

bool Node::shownInScene() const {
  if (!running_) return false;
  for (const Node* node = this; node; node = node->parent_)
    if (!node->visible_) return false;
  return true;
}

void Node::enter() {
  if (running_) return;
  running_ = true;
  if (actions_ || wantsUpdates_) activate();
  entered();
  // entered() may add or remove children or take this node out of the scene, so both are checked
  // again for each child.
  for (const NodePtr& child : std::vector(children_))
    if (running_ && child->parent_ == this) child->enter();
}

void Node::leave() {
  if (!running_) return;
  // Must come before running_ is cleared, as redraw() does nothing for a node that isn't running.
  redraw();
  running_ = false;
  for (const NodePtr& child : std::vector(children_))
    if (child->parent_ == this) child->leave();
  left();
  // A copy is called, so the handler may set another through onLeave() while it runs.
  if (const Fn call = onLeave_) Errors::guarded("leave", call);
}

void Node::onLeave(Fn call) { onLeave_ = std::move(call); }

void Node::wantUpdates(bool wanted) {
  if (wantsUpdates_ == wanted) return;
  wantsUpdates_ = wanted;
  if (wanted && running_) activate();
}

void Node::activate() {
  // The flag keeps a node from being listed twice. The list gets a weak handle, so being in it
  // doesn't keep the node alive.
  if (std::exchange(active_, true)) return;
  director().active.push_back(weak_from_this());
}

Affine Node::local() const {
  settle();
  Affine here{scale_.x, 0, 0, scale_.y, 0, 0};
  if (rotation_ != 0) {
    // Degrees count clockwise but sine and cosine turn the other way, hence the minus.
    const float turn = -rotation_ * std::numbers::pi_v<float> / 180, c = std::cos(turn), s = std::sin(turn);
    here = {c * scale_.x, s * scale_.x, -s * scale_.y, c * scale_.y, 0, 0};
  }
  if (anchor_ == Point{}) {
    here.tx = position_.x;
    here.ty = position_.y;
    return here;
  }
  const Size own = size();
  // Finds where the anchor lands without any shift, then shifts it onto the position. Size 100 by
  // 50, anchor 0.5, 0.5, scale 2 and position 10, 10: the anchor lands on 100, 50, so the shift is
  // -90, -40.
  const Point centre = here({anchor_.x * own.width, anchor_.y * own.height});
  here.tx = position_.x - centre.x;
  here.ty = position_.y - centre.y;
  return here;
}

Affine Node::world() const {
  Affine all = local();
  // Each parent is multiplied from the left, so the node's own transform applies first and the
  // root's last.
  for (const Node* node = parent_; node; node = node->parent_) all = node->local() * all;
  return all;
}

Rect Node::box() const {
  const Affine here = local();
  const Size own = size();
  const Point corners[] = {here({0, 0}), here({own.width, 0}), here({0, own.height}), here({own.width, own.height})};
  // Rotation or a negative scale can put any corner leftmost or lowest. With scale -1 across,
  // width 10 and anchor and position 0, x runs from -10 to 0.
  const auto [left, right] = std::ranges::minmax(corners, {}, &Point::x);
  const auto [low, high] = std::ranges::minmax(corners, {}, &Point::y);
  return {left.x, low.y, right.x - left.x, high.y - low.y};
}

bool Node::covers(Point inWorld) const {
  const Size own = size();
  return Rect{0, 0, own.width, own.height}.contains(toLocal(inWorld));
}

void Node::paintTree(Canvas& canvas, const Affine& outer, const Tint& inherited) {
  if (!visible_) return;
  const Affine here = outer * local();
  Tint own = inherited;
  if (color_ != kWhite) {
    own.red *= static_cast<float>(color_.red) / 255;
    own.green *= static_cast<float>(color_.green) / 255;
    own.blue *= static_cast<float>(color_.blue) / 255;
  }
  if (opacity_ != 255) own.alpha *= static_cast<float>(opacity_) / 255;
  // Starts at all ones: without a cascade switch children get neither this node's tint nor what it
  // inherited. Inherited alpha 0.5 and opacity 51 give 0.1 here, and below only if cascadeOpacity_
  // is set.
  Tint below;
  if (cascadeColor_) below = {own.red, own.green, own.blue, 1};
  if (cascadeOpacity_) below.alpha = own.alpha;
  const std::vector<NodePtr>& all = children();
  auto child = all.begin();
  for (; child != all.end() && (*child)->order_ < 0; ++child) (*child)->paintTree(canvas, here, below);
  // Set only now, because the children painted behind have left their own values in the canvas.
  canvas.at = here;
  canvas.tint = own;
  canvas.grey = grey_;
  canvas.nextPiece();
  draw(canvas);
  for (; child != all.end(); ++child) (*child)->paintTree(canvas, here, below);
}

NodePtr topmost(const Node& root, std::string_view name) {
  const auto& all = root.children();
  for (auto child = all.rbegin(); child != all.rend(); ++child) {
    if (!(*child)->visible()) continue;
    // Walks backwards from the child drawn last and looks inside it before testing its own name,
    // so a match further down wins. A hidden child rules out its whole branch.
    if (const NodePtr found = topmost(**child, name)) return found;
    if ((*child)->name() == name) return *child;
  }
  return nullptr;
}
