#pragma once
#include "game/player/task.h"

// The ways into the game, each with its lock. Whoever leads the player somewhere keeps only "my number -> Place".
// clang-format off
enum class Place {
  Nowhere,
  // In the city. detail: a position, or [position, what its screen is opened with]. Seen; its menu open; with the way in, the next level or the
  // speed-up marked.
  Plot, Menu, Enter, Raise, Hurry,
  // Screens. detail: what they are opened with.
  Office, Officer, Rank, Research, Researcher, Forge, Smith, Wash, Artifacts, Heroes, HeroStore, HeroWash, Campaign, City, World, Naming, Tasks,
  Branches, Guider, Gifts, Recharge, Welfare,
  // Buttons of the main bar, which he taps himself.
  CityButton, WorldButton, CampaignButton, HeroesButton
};
// clang-format on
bool goTo(Place, const Json& detail = {});                 // false: it is still closed, and he has been told

void leadTo(const Task&);                                  // where it is done
bool guideToPanel(int panel);                              // PANEL_GUIDE_TYPE, of activities; false as goTo()
