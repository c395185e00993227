/*
 * Picks the castle's animation by skin and the clip in it by state and level, and returns it
 * already playing.
 */
#include "game/player/castle.h"

#include "game/state/state_look.h"

AnimationPtr castleLook(int level, int state, int skin) {
  constexpr int kSteps[] = {8, 15, 20, 31, 36};            // the levels at which it grows
  constexpr std::pair<int, const char*> kSkins[] = {{10, "_avatar_01"}, {20, "_avatar_02"}, {30, "_NYskin"}};
  const auto known = std::ranges::find(kSkins, skin, &std::pair<int, const char*>::first);
  // Skins from 40 on are named by their number; a lower one that isn't in kSkins gets the plain
  // castle.
  std::string kind = skin >= 40 ? fmt::format("_{}", skin) : "";
  if (known != std::end(kSkins)) kind = known->second;
  const AnimationPtr castle = Animation::of(fmt::format("city_player{}", kind));
  // Level 15 has reached 8 and 15, so it shows lv3; below 8 it is lv1, from 36 on lv6.
  const auto step = std::ranges::count_if(kSteps, [level](int least) { return level >= least; }) + 1;
  castle->play(fmt::format("city_{}_lv{}", stateLook(std::clamp(state, 1, 3)).animation, step));
  return castle;
}
