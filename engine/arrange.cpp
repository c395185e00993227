// Where the children of a node lie, and how large they are: worked out before a drawing, and only where something has changed.
#include <vector>

#include "engine/node.h"

namespace {

// Widths and heights are worked out alike. Widths come first: a text that wraps is as high as its width lets it be.
struct Way {
  // The members are reached through pointers, so that one function serves both directions; this is
  // the flow whose line runs in this one.
  Flow along;
  float Point::* at;
  float Size::* length;
  float Insets::*low, Insets::*high;
  Side Slot::* side;
  bool Arrangement::* hugs;
};
constexpr Way kSideways{Flow::Row, &Point::x, &Size::width, &Insets::left, &Insets::right, &Slot::x, &Arrangement::hugWidth};
// Low is the bottom here. A column still fills from the top, and placeLine() turns its count round
// for that.
constexpr Way kUpwards{Flow::Column, &Point::y, &Size::height, &Insets::bottom, &Insets::top, &Slot::y, &Arrangement::hugHeight};

float rim(const Insets& insets, const Way& way) { return insets.*way.low + insets.*way.high; }

// Reads the parent without a check, so it is only for nodes that have one. A child that is set
// apart, or whose parent flows freely, is placed by its sides alone.
bool ofLine(const Node& child) { return !child.slot().apart && child.parent()->arrangement().flow != Flow::Free; }
bool inLine(const Node& child) { return child.visible() && ofLine(child); }
bool along(const Node& child, const Way& way) { return ofLine(child) && child.parent()->arrangement().flow == way.along; }

Side sideOf(const Node& child, const Way& way) {
  const Side own = child.slot().*way.side;
  return own == Side::Free && ofLine(child) ? child.parent()->arrangement().across : own;
}

// Whether its parent decides how long it is.
bool stretched(const Node& child, const Way& way) {
  if (!child.parent()) return false;
  if (along(child, way)) return child.slot().grow > 0;
  return sideOf(child, way) == Side::Fill;
}

std::vector<Node*> lineOf(const Node& parent) {
  std::vector<Node*> line;
  for (const NodePtr& child : parent.children())
    if (inLine(*child)) line.push_back(child.get());
  return line;
}

float wanted(const Node&, const Way&);
bool isArranged(const Node&);

float widest(const std::vector<Node*>& line, const Way& way) {
  float most = 0;
  for (const Node* child : line) most = std::max(most, wanted(*child, way) + rim(child->slot().margin, way));
  return most;
}

bool hugs(const Node& node, const Way& way) { return node.arrangement().flow != Flow::Free && node.arrangement().*way.hugs; }

size_t columnsOf(const Node& grid, const std::vector<Node*>& line) {
  const Arrangement& how = grid.arrangement();
  const auto most = static_cast<size_t>(how.columns);
  if (how.columns > 0) return hugs(grid, kSideways) ? std::clamp<size_t>(line.size(), 1, most) : most;   // it keeps no room for empty ones
  // A line of n cells has n - 1 gaps, so the room gets one gap more as well: cells of 100 with a
  // gap of 10 in a room of 320 make 330 / 110 = 3. The small addition keeps a quotient that falls
  // just below 3 from losing a column.
  const float cell = widest(line, kSideways) + how.gap, room = grid.size().width - rim(how.padding, kSideways) + how.gap;
  return cell > 0 && room > cell ? static_cast<size_t>(room / cell + 0.001f) : 1;
}

// The cells of a grid, line by line.
std::vector<std::vector<Node*>> linesOf(const Node& grid) {
  const std::vector<Node*> all = lineOf(grid);
  // At least 1, even without children; with 0 the loop below would not move on.
  const size_t columns = columnsOf(grid, all);
  std::vector<std::vector<Node*>> lines;
  for (size_t first = 0; first < all.size(); first += columns)
    lines.emplace_back(all.begin() + static_cast<ptrdiff_t>(first), all.begin() + static_cast<ptrdiff_t>(std::min(first + columns, all.size())));
  return lines;
}

// A count of 0 must not reach the subtraction, where the unsigned number would wrap.
float gaps(size_t count, float gap) { return count > 1 ? static_cast<float>(count - 1) * gap : 0; }

// What the children need together.
float content(const Node& parent, const Way& way) {
  const Arrangement& how = parent.arrangement();
  const std::vector<Node*> line = lineOf(parent);
  float all = rim(how.padding, way);
  if (how.flow == Flow::Grid && way.along == Flow::Row) {
    // Without a set number, the columns would follow from the grid's width, which is just what is
    // sought here: so all children count as one line.
    const size_t columns = how.columns > 0 ? columnsOf(parent, line) : line.size();
    return all + static_cast<float>(columns) * widest(line, way) + gaps(columns, how.gap);
  }
  if (how.flow == Flow::Grid) {
    const auto lines = linesOf(parent);
    for (const auto& cells : lines) all += widest(cells, way);
    return all + gaps(lines.size(), how.lineGap);
  }
  if (how.flow != way.along) return all + widest(line, way);
  for (const Node* child : line) all += wanted(*child, way) + rim(child->slot().margin, way);
  return all + gaps(line.size(), how.gap);
}

// How long a child would like to be; one that only stretches has no wish.
float wanted(const Node& node, const Way& way) {
  const bool isStretched = stretched(node, way);
  // The size of a stretched node came from its parent and says nothing about its need, and that of
  // a node not yet arranged may be out of date. In both cases the content is measured instead,
  // down through the children.
  if (hugs(node, way) && (isStretched || !isArranged(node))) return content(node, way);
  return isStretched ? 0 : node.size().*way.length;
}

void setLength(Node& node, const Way& way, float length) {
  Size size = node.Node::size();                           // as it was set: a text of given width finds its own height
  size.*way.length = std::max(length, 0.f);
  node.setSize(size);
}

void setLengths(Node& parent, const Way& way) {
  const Arrangement& how = parent.arrangement();
  // Its own length comes first, as the room for the children is taken from it. A stretched one is
  // left alone: its parent sets that length.
  if (hugs(parent, way) && !stretched(parent, way)) setLength(parent, way, content(parent, way));
  const float room = parent.size().*way.length - rim(how.padding, way);
  float left = room - gaps(lineOf(parent).size(), how.gap), shares = 0;
  for (const NodePtr& child : parent.children()) {
    const float margin = rim(child->slot().margin, way);
    if (!along(*child, way)) {
      if (how.flow != Flow::Grid && sideOf(*child, way) == Side::Fill) setLength(*child, way, room - margin);
      continue;
    }
    if (!child->visible()) continue;                       // it keeps its length until it has a place
    shares += child->slot().grow;
    // Children that grow give up only their margin here and share what remains. In a room of 300
    // with gaps of 10, a fixed child of 100 and two that grow by 1 and 2 leave 180, which makes 60
    // and 120.
    left -= margin + (child->slot().grow > 0 ? 0 : wanted(*child, way));
  }
  if (shares == 0) return;
  for (Node* child : lineOf(parent))
    if (child->slot().grow > 0) setLength(*child, way, left * child->slot().grow / shares);
}

}  // namespace

struct Arranger {
  // Shared by all nodes. settle() returns at once while it is set; otherwise a size() asked for
  // during a layout would start that layout again.
  static inline bool busy = false;
  static bool isDone(const Node& node) { return !node.needsLayout_; }
  struct Turn {                                            // while it lasts, sizes are read as they are
    // Turns nest, as layOut() goes down into the children: the end of an inner one must leave the
    // flag set for the outer.
    bool outer = std::exchange(busy, true);
    ~Turn() { busy = outer; }
  };

  static void put(Node& child, const Way& way, float low) {
    // A position is where the anchor lies: a low edge of 10, a length of 40 and an anchor of 0.5
    // give 30.
    const float at = low + child.anchor_.*way.at * (child.size().*way.length);
    // Compared with the place given last, not with position_: while the place stays the same, a
    // position that was set by something else is not overwritten.
    if (child.arranged_.*way.at == at) return;
    child.arranged_.*way.at = at;
    Point position = child.position_;
    position.*way.at = at;
    child.setPosition(position);
  }

  // By its own side, between low and low + room.
  static void putBySide(Node& child, const Way& way, float low, float room) {
    const Insets& margin = child.slot().margin;
    const float left = room - child.size().*way.length;
    switch (sideOf(child, way)) {
      case Side::Free: return;
      case Side::Left:
      case Side::Fill: return put(child, way, low + margin.*way.low);
      case Side::Middle: return put(child, way, low + left / 2 + margin.*way.low - margin.*way.high);
      case Side::Right: return put(child, way, low + left - margin.*way.high);
    }
  }

  // One after the other, from the left or from the top.
  static void placeLine(const Node& parent, const Way& way) {
    const Arrangement& how = parent.arrangement();
    const std::vector<Node*> line = lineOf(parent);
    const bool down = way.along == Flow::Column;
    const float whole = parent.size().*way.length;
    // What padding, gaps and children leave goes to the spread. Two children of 50 in a length of
    // 200 with a gap of 10 leave 90: Middle starts at 45, End at 90, and Between widens the gap to
    // 100.
    float left = whole - rim(how.padding, way) - gaps(line.size(), how.gap), gap = how.gap;
    for (const Node* child : line) left -= child->size().*way.length + rim(child->slot().margin, way);
    float at = down ? how.padding.top : how.padding.left;
    if (how.spread == Spread::Middle) at += left / 2;
    if (how.spread == Spread::End) at += left;
    if (how.spread == Spread::Between && line.size() > 1) gap += left / static_cast<float>(line.size() - 1);
    for (Node* child : line) {
      const Insets& margin = child->slot().margin;
      const float length = child->size().*way.length;
      at += down ? margin.top : margin.left;
      // In a column the count runs from the top, while put() wants the lower edge: 200 high, at 0
      // and 50 long, gives 150.
      put(*child, way, down ? whole - at - length : at);
      at += length + (down ? margin.bottom : margin.right) + gap;
    }
  }

  static void placeGrid(const Node& grid) {
    const Arrangement& how = grid.arrangement();
    const auto lines = linesOf(grid);
    const std::vector<Node*> all = lineOf(grid);
    const size_t columns = columnsOf(grid, all);           // few cells stand where many would
    const float cell = widest(all, kSideways);
    const float left = grid.size().width - rim(how.padding, kSideways) - static_cast<float>(columns) * cell - gaps(columns, how.gap);
    float first = how.padding.left, gap = how.gap, top = grid.size().height - how.padding.top;
    if (how.spread == Spread::Middle) first += left / 2;
    if (how.spread == Spread::End) first += left;
    if (how.spread == Spread::Between && columns > 1) gap += left / static_cast<float>(columns - 1);
    for (const auto& line : lines) {
      const float height = widest(line, kUpwards);
      float x = first;
      for (Node* child : line) {
        put(*child, kSideways, x + (cell - child->size().width) / 2);
        // Centred in its line: with the top at 200, a line of 60 and a child of 40, it reaches
        // from 150 to 190.
        put(*child, kUpwards, top - (height + child->size().height) / 2);
        x += cell + gap;
      }
      top -= height + how.lineGap;
    }
  }
};

namespace {
bool isArranged(const Node& node) { return Arranger::isDone(node); }   // so what hugs its content is as long as that
}  // namespace

void Node::arrange() {
  const auto placed = [](const NodePtr& child) { return child->slot_.x != Side::Free || child->slot_.y != Side::Free; };
  if (arrangement_.flow == Flow::Free && std::ranges::none_of(children_, placed)) return;
  setLengths(*this, kSideways);
  // Has to come between widths and heights: a child can find its height only once its width is
  // set, and the heights are added up next.
  for (const NodePtr& child : children()) child->layOut();
  setLengths(*this, kUpwards);

  for (const Way& way : {kSideways, kUpwards}) {
    const float low = arrangement_.padding.*way.low, room = size_.*way.length - rim(arrangement_.padding, way);
    if (arrangement_.flow == way.along) Arranger::placeLine(*this, way);
    // Cells are left to placeGrid(), but hidden children of a grid and those set apart go by their
    // sides.
    for (const NodePtr& child : children())
      if (!along(*child, way) && (!inLine(*child) || arrangement_.flow != Flow::Grid)) Arranger::putBySide(*child, way, low, room);
  }
  if (arrangement_.flow == Flow::Grid) Arranger::placeGrid(*this);
}

void Node::layOut() {
  if (!needsLayout_) return;
  const Arranger::Turn turn;
  arrange();
  needsLayout_ = false;
  // arrange() sets heights after it has laid out the children, so some may be marked again by now.
  // The copied pointer keeps a child alive while it is laid out.
  for (size_t i = 0; i < children_.size(); ++i)
    if (children_[i]->needsLayout_) NodePtr(children_[i])->layOut();   // which may change the list
}

void Node::settle() const {
  if (Arranger::busy) return;
  // A change further down is found only if the nodes above it are marked too, as layOut() turns
  // back at one that is not.
  auto* root = const_cast<Node*>(this);                    // those above may stretch it
  while (root->parent_) root = root->parent_;
  root->layOut();
}

Size Node::size() const {
  settle();
  return size_;
}
Point Node::position() const {
  settle();
  return position_;
}

Size Node::needed() const {
  // Has to come before the turn, which keeps settle() from doing anything. In a free flow no child
  // counts below, and only the padding is returned.
  settle();
  const Arranger::Turn turn;
  return {content(*this, kSideways), content(*this, kUpwards)};
}
