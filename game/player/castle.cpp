#include "game/player/castle.h"

AnimationPtr castleLook(int level, int state, int skin) {
  constexpr const char* kStates[] = {"wei", "shu", "wu"};
  constexpr int kSteps[] = {8, 15, 20, 31, 36};            // the levels at which it grows
  const char* const kind = skin == 10 ? "_avatar_01" : skin == 20 ? "_avatar_02" : skin == 30 ? "_NYskin" : "";
  const AnimationPtr castle = Animation::of(fmt::format("city_player{}", kind));
  const auto step = std::ranges::count_if(kSteps, [level](int least) { return level >= least; }) + 1;
  castle->play(fmt::format("city_{}_lv{}", kStates[std::clamp(state, 1, 3) - 1], step));
  return castle;
}
