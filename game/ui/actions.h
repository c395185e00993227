#pragma once
#include "engine/action.h"
#include "game/core/scope.h"
#include "game/ui/widget.h"

void cascadeOpacity(Node&);                                // all that lies in it fades with it

// Small movements with their usual timing, the same on all screens. What pulses, glows or counts stands in effects.h.
enum class DIALOG_ACTION { FADE = 1, SCALE };
namespace Actions {
// For a node to run; all but the first two go on for ever.
ActionPtr shock();                                         // twitches once
ActionPtr upAndDown2(double seconds, float by);            // hovers around its place
ActionPtr getShakeAction(double seconds, float degrees);   // rocks, and rests for a second
ActionPtr blinkInOpacity(double seconds, int opacity1, int opacity2);

void show(const Widget&);                                  // pops up
void listFadeInItem(const Widget& list, double apart = 0.1, double seconds = 0.2, int columns = 1);   // what is in sight, row after row
// Opens a panel. What is heavy to draw in it stays hidden until then.
void dialogAction(Scope&, const Widget& panel, DIALOG_ACTION, double seconds = 0.2, const std::vector<Widget>& hidden = {}, Fn then = {});
}  // namespace Actions

// One thing shakes at a time, up and down, more and more softly.
namespace Shake {
void startShakeScreen(const Widget&, float strength, double seconds, double moveSeconds);
void clear();                                              // back to its place
}  // namespace Shake
