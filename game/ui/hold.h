#pragma once
#include <memory>

#include "game/config/screen.h"
#include "game/core/scope.h"
#include "game/ui/widget.h"

// Something that lasts while its token lives. Give it to a scope and it can't stick: shown.keep(holdTouches()).
// For a while: shown.after(0.5, [hold = holdTouches()] {}).
using Hold = std::shared_ptr<const void>;

// No taps on what lies below that layer; the information window, alerts and toasts stay in reach. except still takes them.
Hold holdTouches(const Widget& except = {}, int layer = ZORDER::DIALOG + 1);
bool touchesHeld(int layer = ZORDER::DEFAULT);             // on that layer, by anybody: a prize is being drawn, an answer is awaited
void whenReleased(Scope&, const Fn&);                      // at once, or when nobody holds touches any more

// The box with the turning circle, from the first second on; touches go through it. Without a text it keeps the last one.
Hold showLoading(std::string_view text = {});
