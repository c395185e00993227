#pragma once
#include <functional>
#include <string_view>

#include "engine/json.h"
#include "game/ui/widget.h"

// What hangs on the map and moves with it: name plates, frames, effects, march lines, panels over a town. Each has a name and the land that it is
// about, and removes only itself; when that land leaves or changes, all that hangs on it goes.
namespace overlays {
enum class Layer {
  Soil,                                                    // flat on it, below water and roads
  Frames,                                                  // flat on the ground, below all that stands: frames, march lines
  Lands,                                                   // among what stands, by its order: depthOf(spot)
  Names,                                                   // above it
  Panels,                                                  // what takes a finger
};
struct Place {
  Point at{};                                              // in fields; whole numbers are their middles
  Layer layer = Layer::Names;
  int order = 0;
};
void put(std::string_view name, const Json& castleId, Place, const NodePtr&);   // its anchor lies there; in place of what had that name
Widget find(std::string_view name, const Json& castleId);  // nothing for a land: of the map itself
void drop(std::string_view name, const Json& castleId);
void dropAll(const Json& castleId);
void showInfo(const Json& castleId, bool on);              // its name, and all panels over it
size_t count();
}  // namespace overlays

// What a feature hangs over lands enters itself. It is called when one comes into sight, and anew when its record has changed:
//   const LandPart entry{[](const Land& land) { if (...) overlays::put("summons", land.castleId(), {land.middle(), Layer::Panels}, panel); }};
struct Land;
struct LandPart {
  using Make = std::function<void(const Land&)>;
  explicit LandPart(Make);
  static const std::vector<Make>& all();
};
