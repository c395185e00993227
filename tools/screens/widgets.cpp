// Every kind of widget in its usual look, and in the looks that only a finger brings out.
#include "engine/director.h"
#include "engine/named_screen.h"
#include "engine/ui/button.h"
#include "engine/ui/layout.h"

namespace {
const NamedScreen screen{"widgets", [] {
                           const NodePtr page = layouts::make("widgets");
                           director().run(page);
                           const NodePtr pressed = page->find("pressed");
                           const Size size = pressed->size();
                           director().touches.press(1, pressed->toWorld({size.width / 2, size.height / 2}));
                         }};
}  // namespace
