#include "game/city/town.h"

#include "engine/draw/picture.h"
#include "game/city/plot_parts.h"
#include "game/config/pictures.h"
#include "game/config/screen.h"
#include "game/player/year.h"
#include "game/ui/effects.h"
#include "game/ui/sound.h"

void showTown(const Widget& map, int palace) {
  constexpr struct {
    const char *part, *picture;
    int count;
  } kWall[] = {{"nw", "wall-nw", 12},          {"ne", "wall-ne", 12},          {"sw", "wall-sw", 8},  {"se", "wall-se", 8},
               {"sw-hung", "wall-sw-hung", 4}, {"se-hung", "wall-se-hung", 4}, {"tower", "tower", 3}, {"turret", "tower", 8}};
  constexpr std::pair<const char*, int> kTrees[] = {{"pine", 7}, {"leafy", 7}, {"blossom", 3}};
  constexpr int kGrounds = 16, kHomes = 16;                // one home more with each level of the palace
  constexpr const char* kSeasons[] = {"", "spring/", "", "autumn/", "winter/"};

  const auto dress = [&, year = kSeasons[std::clamp(Year::season(), 0, 4)], age = getAge(palace)](const std::string& part, std::string_view what) {
    for (const std::string& name :
         {fmt::format("city/{}{}{}.png", year, what, age), fmt::format("city/{}{}.png", year, what), fmt::format("city/{}{}.png", what, age)})
      if (pictures::exists(name)) return map[part].picture(name).color(name.starts_with(fmt::format("city/{}", year)) ? kWhite : lightOfSeason());
    return map[part];
  };
  for (int n = 1; n <= kGrounds; ++n) dress(fmt::format("ground{}", n), fmt::format("ground-{}", n));
  for (const auto& [kind, count] : kTrees)
    for (int n = 1; n <= count; ++n) dress(fmt::format("{}{}", kind, n), fmt::format("tree-{}", kind));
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
