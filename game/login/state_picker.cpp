/*
 * Lights up the chosen one of three areas; a tap first runs choose and then the caller's function,
 * so chosen() already gives the new state there.
 */
#include "game/login/state_picker.h"

#include <fmt/format.h>

#include "game/ui/touch.h"

constexpr int kStates = 3;

StatePicker::StatePicker(const Widget& screen, std::function<void(int)> touched) : ui(screen) {
  // The handlers keep this, so the picker must stay at its address while the areas can be touched.
  for (int state = 1; state <= kStates; ++state)
    onTapOfPicture(ui[fmt::format("area{}", state)], [this, state, touched] {
      choose(state);
      touched(state);
    });
}

void StatePicker::choose(int next) {
  now = next;
  for (int state = 1; state <= kStates; ++state)
    for (const char* part : {"img_color", "pnl_state"}) ui[part + std::to_string(state)].show(state == now);
}
