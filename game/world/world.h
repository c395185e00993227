#pragma once
#include "game/config/spot.h"
#include "game/core/scope.h"
#include "game/ui/widget.h"
#include "game/world/land.h"

namespace EventName {
inline constexpr Event MAP_MOVED{"map_moved"};             // the map shows another place; comes at each step of a movement
inline constexpr Event ON_MAP_UPDATED{"on_map_updated"};   // the lands around it are new
inline constexpr Event GUIDE_WORLD{"guide_world"};         // a lord of level 16 sees it, for the first time in this run
}  // namespace EventName

// The map of the world. What hangs on its land goes into overlays.h.
namespace World {
Widget plane();                                            // on which everything stands, and which moves; places by kPlane
Point centre();                                            // what shows in its middle, in fields and parts of them
void refresh(Fn then = {});                                // asks what stands there now; once it shows, if it doesn't

enum class Opens { Everything, Castles, Nothing };         // what the choice of a field opens, as a tap would. Castles: only those of players
void choose(Spot, Opens = Opens::Everything);
void forgetChoice();                                       // as when what it has opened closes
// Shows another place and chooses it; where the area is closed, he is only told. then: what stands there shows, and no later jump has led away.
void jump(Spot, Fn then = {}, Opens = Opens::Nothing);
void visit(Spot, Fn then = {}, Opens = Opens::Nothing);    // the same from anywhere: closes the dialogs, and shows the map behind clouds
const Land* landAt(Spot);                                  // that covers this field, around the view; nothing on an empty one
std::vector<Land> lands();                                 // all around the view, as the server has told
void cover(const std::vector<Land>& places);               // what the client itself puts on the map, in place of what it has put there before
void wear(int season);                                     // the land is that of spring, 1, to winter, 4
void pointAtCounsellors(int level);                        // their camps of that level in sight get the hand
}  // namespace World

// Whatever stands on the screen of the map beside the land enters itself, and is made with it at each login:
//   const WorldPart entry{[](const Widget& screen, Scope& life) { screen["left_frm"].add(layouts::make("MenuMain")); }};
// Events go into pnl_right_act, small buttons into mapSide(), what heads the screen into pnl_top.
struct WorldPart {
  using Make = std::function<void(const Widget& screen, Scope& life)>;
  explicit WorldPart(Make);
};
