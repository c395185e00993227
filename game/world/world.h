#pragma once
#include "game/core/scope.h"
#include "game/ui/widget.h"

namespace EventName {
inline constexpr Event MAP_MOVED{"map_moved"};             // the map shows another place; comes at each step of a movement
inline constexpr Event AUTO_ATK_WILD{"auto_atk_wild"};     // bandits are hunted by themselves: {isInAtk, hasAward}
}  // namespace EventName

// The map of the world. What lies on its land goes into overlays.h.
namespace World {
Point centre();                                            // what it shows in its middle, in fields and parts of them
}  // namespace World

// Whatever stands on the screen of the map beside the land enters itself, and is made with it at each login:
//   const WorldPart entry{[](const Widget& screen, Scope& life) { screen["left_frm"].add(layouts::make("MenuMain")); }};
// Events go into pnl_right_act, small buttons into mapSide(), what heads the screen into pnl_top.
struct WorldPart {
  using Make = std::function<void(const Widget& screen, Scope& life)>;
  explicit WorldPart(Make);
};
