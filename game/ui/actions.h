#pragma once
#include "engine/action.h"
#include "game/core/scope.h"
#include "game/ui/widget.h"

void cascadeOpacity(Node&);                                // all that lies in it fades with it

// Small movements with their usual timing, the same on all screens. What pulses, glows or counts stands in effects.h.
enum class DIALOG_ACTION { FADE = 1, SCALE };
namespace Actions {
// For a node to run; those without a number of times go on for ever.
ActionPtr shock();                                         // twitches once
ActionPtr flashIn(float by, double seconds, bool fromLeft = false);   // slides in to the left, or the right; most of the way at once
ActionPtr upAndDown(int times = 0, double seconds = 1);    // hops; 0: for ever
ActionPtr upAndDown2(double seconds, float by);            // hovers around its place
ActionPtr getShakeAction(double seconds, float degrees);   // rocks, and rests for a second
ActionPtr blinkInOpacity(double seconds, int opacity1, int opacity2);

void show(const Widget&);                                  // pops up
void listFadeInItem(const Widget& list, double apart = 0.1, double seconds = 0.2, int columns = 1);   // what is in sight, row after row
void listJumpItem(const Widget& list, const std::vector<Point>& places);   // its items jump up to these places, one after the other
void listJumpItem2(const std::vector<Widget>&);            // the same to where they stand
void Dialog_JumpIntoScreen(Scope&, const Widget&, Fn then = {});   // grows out of nothing
// Opens a panel. What is heavy to draw in it stays hidden until then.
void dialogAction(Scope&, const Widget& panel, DIALOG_ACTION, double seconds = 0.2, const std::vector<Widget>& hidden = {}, Fn then = {});
}  // namespace Actions

// One thing shakes at a time, the whole scene where none is named: more and more softly, but Anywhere as strongly to the end.
namespace Shake {
enum Way { Upright = 1, Sideways, Anywhere };
void startShakeScreen(const Widget&, float strength, double seconds, double moveSeconds, Way = Upright);
void clear();                                              // back to its place
}  // namespace Shake
