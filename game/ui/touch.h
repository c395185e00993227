#pragma once
#include "game/ui/widget.h"

// What fingers do beyond a tap. Like Widget::onTap, each is the one handler of its widget: a new one takes its place.

// A tap, while which another part is larger: a light around the widget, or what it stands for.
void onTapGrowing(const Widget&, const Widget& other, Fn tapped, SoundType = SoundType::CLICK);
void onPress(const Widget&, Fn tapped, Fn held, double seconds = 1);   // one of the two: held once the finger has stayed so long
// At the touch, after a second, then after ever shorter times: each is the last one times shrink. Nothing else takes touches meanwhile.
void onHold(const Widget&, Fn step, double shrink = 0.7, Fn end = {});
// A tap, or the steps after the first, for who stays. end: after such steps, or when the finger has left the widget.
void onTapOrHold(const Widget&, Fn tapped, Fn step, double shrink = 0.7, Fn end = {});
// From half a second on it counts, 1, 2, 3, ..., as long as the finger stays; end hears how far it came.
void onCount(const Widget&, double interval, std::function<void(int)> step, std::function<void(int)> end = {});
void onPull(const Widget& list, Fn above, Fn below, float far = 200);   // pulled as far beyond that end and let go: to load more

void onTapOfPicture(const Widget& image, Fn);              // only where it is painted; all else lies below it
