#pragma once
#include <cmath>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/basics.h"

class Action;
class Canvas;
class Node;
struct TouchListener;
struct NodeActions;
using NodePtr = std::shared_ptr<Node>;
using ActionId = uint64_t;                                 // never used twice in a run; 0 is no action

// A member that belongs to one node and does not travel with its copy: handlers, actions.
template <class T> struct Own : T {
  Own() = default;
  Own(const Own&) : T() {}
  Own& operator=(const Own&) = delete;
  using T::operator=;
};

// Where a child stands in its parent. Left and Right (of y: Bottom and Top) keep the margin to that side, Middle is moved by the margins,
// Fill stretches between both sides. Free: where it was put.
enum class Side : uint8_t { Free, Left, Middle, Right, Fill, Bottom = Left, Top = Right };
struct Slot {
  Side x = Side::Free, y = Side::Free;
  Insets margin{};
  float grow = 0;                                          // in a row or column: its share of the room that is left
  bool apart = false;                                      // takes no room in a row, column or grid: effects, red points
  bool operator==(const Slot&) const = default;
};

// How a parent lines up its children. A column runs downwards, a grid in lines from the top. Hidden children take no room, scale changes none.
// A child is moved only when its place has changed: what code or an action has moved since stays there.
enum class Flow : uint8_t { Free, Row, Column, Grid };
enum class Spread : uint8_t { Start, Middle, End, Between };
struct Arrangement {
  Flow flow = Flow::Free;
  Spread spread = Spread::Start;
  Side across = Side::Middle;                              // of a row: up and down; a child's own side goes before it
  float gap = 0, lineGap = 0;                              // lineGap: between the lines of a grid
  int columns = 0;                                         // of a grid; 0: as many as fit
  bool hugWidth = false, hugHeight = false;                // as large as its children need, unless its own parent stretches it
  Insets padding{};
  bool operator==(const Arrangement&) const = default;
};

// What a parent hands down when its switches say so.
struct Tint {
  float red = 1, green = 1, blue = 1, alpha = 1;
};

// A thing in the scene: a place, looks and children. What it draws itself is up to its kind.
// A setter that changes nothing marks nothing to be drawn or laid out again.
class Node : public std::enable_shared_from_this<Node> {
 public:
  Node() = default;
  virtual ~Node();
  Node& operator=(const Node&) = delete;
  NodePtr copy() const;                                    // the whole tree; without handlers, actions, timers and parent

  const std::string& name() const { return name_; }
  int64_t tag() const { return tag_; }
  Point position() const;                                  // up to date at once, as the size
  Point anchor() const { return anchor_; }                 // 0 to 1; the centre of scale and rotation too
  Point scale() const { return scale_; }                   // negative mirrors, with all children
  float rotation() const { return rotation_; }             // clockwise, any number of turns
  int opacity() const { return opacity_; }
  Color color() const { return color_; }
  bool visible() const { return visible_; }
  bool grey() const { return grey_; }
  int order() const { return order_; }
  virtual Size size() const;                               // up to date at once; texts and lists measure themselves
  const Slot& slot() const { return slot_; }
  const Arrangement& arrangement() const { return arrangement_; }   // its own; that of what a list holds is inside()'s

  void setName(std::string_view);
  void setTag(int64_t tag) { tag_ = tag; }
  void setPosition(Point);
  void setAnchor(Point);
  void setScale(Point);
  void setScale(float both) { setScale({both, both}); }
  void setRotation(float degrees);
  void setOpacity(int);                                    // 0 to 255
  void setColor(Color);
  void setVisible(bool);
  void setGrey(bool);                                      // its own drawing only; greyTree() for all below
  void setOrder(int);                                      // among its siblings, below 0 behind the parent's own drawing
  virtual void setSize(Size);
  void setCascade(bool opacity, bool color);               // whether children take part in fades and colours; off at first
  void setSlot(const Slot&);
  void setArrangement(const Arrangement&);
  Size needed() const;                                     // what its arrangement takes, whatever its own size

  Node* parent() const { return parent_; }
  const std::vector<NodePtr>& children() const;            // in drawing order
  virtual Node& inside() const { return const_cast<Node&>(*this); }   // whose children they are: what scrolls keeps them in a container
  void add(const NodePtr& child);                          // the newest of its equals; leaves its old parent with everything it has
  void insert(size_t place, const NodePtr& child);         // before the one that stands there
  void detach();                                           // off its parent; actions and timers pause, all else is kept
  void remove();                                           // off its parent, for good: actions and timers of the whole tree end
  void removeChildren();
  void cleanUp();                                          // what remove() does to the tree, wherever it hangs

  NodePtr child(std::string_view name) const;              // direct ones only; nothing when missing
  NodePtr child(int64_t tag) const;
  NodePtr find(std::string_view name);                     // this one first, then depth first
  bool running() const { return running_; }                // in the running scene
  bool shownInScene() const;                               // and neither it nor an ancestor hidden

  Affine local() const;                                    // from here to the parent
  Affine world() const;                                    // from here to the root of its tree
  Point toWorld(Point here) const { return world()(here); }
  Point toLocal(Point inWorld) const { return world().inverse()(inWorld); }
  Rect box() const;                                        // around its own size, seen from the parent
  bool covers(Point inWorld) const;

  // They run while the node is in the running scene, and end with it.
  ActionId run(std::unique_ptr<Action>);
  ActionId every(double interval, Fn);
  ActionId after(double delay, Fn);
  void stop(ActionId);                                     // never runs a completion
  void stopActions();
  void stopActionsBelow();                                 // of the whole tree
  void pauseActions(bool paused = true);

  ActionId listen(TouchListener);                          // sees every touch, tests its own area; see engine/touch.h
  void stopListening(ActionId);
  void onLeave(Fn);                                        // when it leaves the running scene

  virtual void paintTree(Canvas&, const Affine& outer, const Tint& inherited);   // clips and masks wrap it
  void layOut();                                           // now, if anything below has changed
  void needLayout();

 protected:
  Node(const Node&);                                       // what copy() keeps
  virtual NodePtr clone() const { return NodePtr(new Node(*this)); }   // every kind that adds members has its own
  virtual void draw(Canvas&) {}                            // its own drawing, in its own points
  virtual void entered() {}                                // the running scene, children come after
  virtual void left() {}
  virtual void arrange();                                  // places the children
  virtual void update(double /*seconds*/) {}               // each update, for kinds that asked for it with wantUpdates()
  void wantUpdates(bool);
  void redraw() const;                                     // something that shows has changed

 private:
  friend class Director;
  friend struct NodeActions;
  friend struct Arranger;
  void enter();
  void leave();
  void unhook();                                           // off its parent's list
  void activate();                                         // into the director's list of nodes that move
  void sortChildren() const;
  void settle() const;                                     // lays out the tree around it, unless that is under way

  std::string name_;
  int64_t tag_ = 0;
  Point position_, anchor_, scale_{1, 1};
  Point arranged_{NAN, NAN};                               // where the parent last put it
  Size size_;
  float rotation_ = 0;
  int order_ = 0;
  Color color_;
  uint8_t opacity_ = 255;
  bool visible_ = true, grey_ = false, cascadeOpacity_ = false, cascadeColor_ = false;
  bool running_ = false, needsLayout_ = false, wantsUpdates_ = false, active_ = false;
  mutable bool sorted_ = true;
  Slot slot_;
  Arrangement arrangement_;

  Node* parent_ = nullptr;
  mutable std::vector<NodePtr> children_;
  std::shared_ptr<NodeActions> actions_;                   // made with the first action
  std::vector<std::shared_ptr<TouchListener>> listeners_;
  Fn onLeave_;
  friend class Touches;
};

void greyTree(Node&, bool grey = true);
NodePtr topmost(const Node& root, std::string_view name);  // the last drawn of that name below it, if one shows
template <class T = Node, class... A> std::shared_ptr<T> make(A&&... arguments) { return std::make_shared<T>(std::forward<A>(arguments)...); }
