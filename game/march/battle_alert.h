#pragma once

// The edges of the screen glow, over the city and the map. Red comes by itself while other players march against the castle; other alarms may
// call for either, until the marches change.
namespace BattleAlert {
enum class Glow { Yellow, Red };
void show(Glow = Glow::Yellow);
void hide();
}  // namespace BattleAlert
