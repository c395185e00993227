#include "game/ui/captions.h"

#include <algorithm>
#include <utility>

#include "engine/animation.h"
#include "engine/text/text_node.h"
#include "engine/ui/image.h"
#include "game/config/screen.h"
#include "game/ui/actions.h"

namespace {

float area(const Rect& box) { return box.width * box.height; }

Rect boxOf(Size size, const Affine& here) {                // maps and bars aren't turned
  const Point low = here({}), high = here({size.width, size.height});
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

bool isPainted(const Node& node) {
  const auto* const image = dynamic_cast<const Image*>(&node);
  return image ? image->picture() != nullptr : dynamic_cast<const TextNode*>(&node) != nullptr;
}

bool isEffect(const Node& node) { return dynamic_cast<const Animation*>(&node) != nullptr; }

// Where pictures and texts show. What is as large as half the screen is a light or a mist, through which one reads.
void gather(const Node& node, const Affine& outer, Rect window, std::vector<Rect>& boxes, int faintest = 0) {
  if (!node.visible() || node.opacity() < faintest || isEffect(node)) return;
  const Affine here = outer * node.local();
  const Rect box = boxOf(node.size(), here), seen = shared(box, window);
  if (isPainted(node) && area(seen) > 0 && area(box) < area({{}, {}, WIN_SIZE().width, WIN_SIZE().height}) / 2) boxes.push_back(seen);
  if (const auto* const control = dynamic_cast<const Control*>(&node); control && control->clips()) window = seen;
  for (const NodePtr& child : node.children()) gather(*child, here, window, boxes, faintest);
}

bool fade(Node& node, int by) {                            // whether it changes; armies and lights go on
  if (isEffect(node)) return false;
  if (!isPainted(node)) {
    bool changes = false;
    for (const NodePtr& child : node.children()) changes |= fade(*child, by);
    return changes;
  }
  const int opacity = std::clamp(node.opacity() + by, 0, 255);
  if (opacity == node.opacity()) return false;
  cascadeOpacity(node);
  node.setOpacity(opacity);
  return true;
}

std::vector<Rect> barsAbove(const Node& map, const Rect& screen) {
  std::vector<Rect> bars;
  for (const Node* below = &map; const Node* const parent = below->parent(); below = parent) {
    const std::vector<NodePtr>& all = parent->children();
    for (auto next = std::ranges::find(all, below, &NodePtr::get) + 1; next != all.end(); ++next)
      if (parent->parent() || (*next)->order() < ZORDER::NEW_FEATURE) gather(**next, parent->world(), screen, bars, 1);     // dialogs come and go
  }
  return bars;
}

bool isCovered(const Rect& box, const Rect& screen, const std::vector<Rect>& covers) {
  constexpr float kSome = 0.2f;                            // of it, which it can spare
  const auto hides = [&](const Rect& cover) { return area(shared(box, cover)) > area(box) * kSome; };
  return area(shared(box, screen)) < area(box) * (1 - kSome) || std::ranges::any_of(covers, hides);
}

bool update(const Node& map, const std::vector<Widget>& layers, const std::function<std::vector<Rect>()>& buildings) {
  constexpr int kStep = 128;                               // of its opacity
  constexpr Rect kEverywhere{-1e5f, -1e5f, 2e5f, 2e5f};
  const Rect screen{0, 0, WIN_SIZE().width, WIN_SIZE().height};
  std::vector<Rect> covers = barsAbove(map, screen);
  bool changes = false;
  for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer) {
    const auto node = layer->node();
    const Affine here = node->world();
    if (buildings && layer + 1 == layers.rend())
      for (const Rect& each : buildings()) covers.push_back(boxOf({each.width, each.height}, map.world() * Affine{.tx = each.x, .ty = each.y}));
    for (auto caption = node->children().rbegin(); caption != node->children().rend(); ++caption) {
      std::vector<Rect> boxes;
      gather(**caption, here, kEverywhere, boxes);
      if (boxes.empty()) continue;                         // hidden, or an effect
      const bool isFree = std::ranges::none_of(boxes, [&](const Rect& box) { return isCovered(box, screen, covers); });
      if (isFree) covers.insert(covers.end(), boxes.begin(), boxes.end());
      changes |= fade(**caption, isFree ? kStep : -kStep);
    }
  }
  return changes;
}

}  // namespace

void keepReadable(const Widget& map, std::vector<Widget> layers, std::function<std::vector<Rect>()> buildings) {
  constexpr double kInterval = 0.1;
  constexpr int kRest = 4;                                 // of these, while the map lies still
  const auto node = layers.front().node();                 // the map may stop its own actions when a finger holds it
  node->every(kInterval, [map = map.node().get(), layers = std::move(layers), buildings = std::move(buildings), place = Point{}, rest = 0]() mutable {
    const Point now = map->toWorld({});
    if (!map->shownInScene() || (std::exchange(place, now) == now && rest-- > 0)) return;
    rest = update(*map, layers, buildings) ? 0 : kRest;
  });
}
