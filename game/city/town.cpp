#include "game/city/town.h"

#include "game/config/pictures.h"
#include "game/config/screen.h"
#include "game/ui/effects.h"
#include "game/ui/sound.h"

void showTown(const Widget& map, int palace) {
  constexpr struct {
    const char *part, *picture;
    int count;
  } kWall[] = {{"nw", "wall-nw", 12},          {"ne", "wall-ne", 12},          {"sw", "wall-sw", 8},  {"se", "wall-se", 8},
               {"sw-hung", "wall-sw-hung", 4}, {"se-hung", "wall-se-hung", 4}, {"tower", "tower", 3}, {"turret", "tower", 8}};
  constexpr int kHomes = 16;                               // one more with each level of the palace

  const auto dress = [&](const std::string& part, std::string_view picture) { return map[part].picture(getTownPath(picture, palace)); };
  for (const char* const part : {"2", "6"}) dress(fmt::format("ground{}", part), fmt::format("ground-{}", part));
  dress("square", "square");
  for (const auto& [part, picture, count] : kWall)
    for (int n = 1; n <= count; ++n) dress(fmt::format("{}{}", part, n), picture);
  for (int home = 1; home <= kHomes; ++home) dress(fmt::format("home{}", home), home % 2 ? "home" : "yard").show(home <= palace);
}

void celebrateTown(Scope& scope, const Widget& map) {
  constexpr struct {
    double after;
    Point at;                                              // from the middle of the window
    const char* colour;
  } kFireworks[] = {{0, {-130, 190}, "gold"},  {0.35, {170, 270}, "red"}, {0.8, {10, 90}, "blue"},
                    {1.2, {-210, 310}, "red"}, {1.55, {210, 60}, "gold"}, {2, {-20, 260}, "gold"}};
  SoundPlayer::play(SoundType::LV_UP);
  for (const auto& [after, at, colour] : kFireworks)
    scope.after(after, [&scope, map, at, effect = fmt::format("firework_{}", colour)] {
      const Widget air = map["air"];
      const Size window = WIN_SIZE();
      if (const AnimationPtr burst = playOnce(scope, air, effect))
        burst->setPosition(air.node()->toLocal(Point{window.width / 2, window.height / 2} + at));
    });
}
