#include "game/world/overlays.h"

#include <map>

#include "game/config/spot.h"
#include "game/core/session.h"
#include "game/world/projection.h"
#include "game/world/world.h"

namespace {

using Name = std::pair<int64_t, std::string>;              // the land, then what it is
struct State {
  Scope& session;
  std::map<Name, std::weak_ptr<Node>> all{};
};
SessionState<State> my;

Name nameOf(std::string_view name, const Json& castleId) {
  return {Spot::of(castleId).castleId(), std::string(name)};
}                                                          // ids come with and without the mark of the world

Widget layerOf(overlays::Layer layer) {
  constexpr const char* kLayers[] = {"tmap_soil", "tmap_castle", "castle", "effect", "touch_widget"};
  return World::plane()[kLayers[static_cast<int>(layer)]];
}

std::vector<LandPart::Make>& parts() {
  static std::vector<LandPart::Make> all;
  return all;
}

}  // namespace

void overlays::put(std::string_view name, const Json& castleId, Place place, const NodePtr& node) {
  drop(name, castleId);
  node->setPosition(kPlane.toScreen(place.at));
  node->setOrder(place.order);
  layerOf(place.layer).add(node);
  my->all[nameOf(name, castleId)] = node;
}

Widget overlays::find(std::string_view name, const Json& castleId) {
  const auto found = my->all.find(nameOf(name, castleId));
  return found == my->all.end() ? Widget() : Widget(found->second.lock());
}

void overlays::drop(std::string_view name, const Json& castleId) {
  if (const auto found = my->all.extract(nameOf(name, castleId))) Widget(found.mapped().lock()).remove();
}

void overlays::dropAll(const Json& castleId) {
  const Name from = nameOf("", castleId);
  for (auto next = my->all.lower_bound(from); next != my->all.end() && next->first.first == from.first; next = my->all.lower_bound(from))
    Widget(my->all.extract(next).mapped().lock()).remove();
}

void overlays::showInfo(const Json& castleId, bool on) {
  const Name from = nameOf("", castleId);
  const Node* const panels = layerOf(Layer::Panels).node().get();
  for (auto next = my->all.lower_bound(from); next != my->all.end() && next->first.first == from.first; ++next)
    if (const NodePtr node = next->second.lock(); node && (next->first.second == "name" || node->parent() == panels)) node->setVisible(on);
}

size_t overlays::count() { return my->all.size(); }

LandPart::LandPart(Make make) { parts().push_back(std::move(make)); }
const std::vector<LandPart::Make>& LandPart::all() { return parts(); }
