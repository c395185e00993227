/*
 * Makes layouts and animations ready ahead of use, in small portions between updates. preload()
 * fills a list of steps kept with the session, and next() works it off from the back, putting
 * itself off to a later update while steps remain. Once the list is empty the current version is
 * noted and the waiting callback runs; until the version changes, later calls answer at once.
 */
#include "game/shell/texture_manager.h"

#include "engine/animation.h"
#include "engine/director.h"
#include "engine/draw/picture.h"
#include "engine/log.h"
#include "engine/time.h"
#include "engine/ui/layout.h"
#include "game/core/session.h"
#include "game/platform/config.h"
#include "game/platform/platform.h"
#include "game/platform/version_manager.h"

namespace {

constexpr int MIN_DEVICE_MEM = 1024;                       // MB

// clang-format off
constexpr const char* kAnimations[] = {
    "npc_01", "city_npc_jz", "army_01", "army_02", "army_03", "army_04", "army_05", "army_06", "army_07", "army_08", "army_09", "army_10", "army_11",
    "boss_01", "city_player", "city_player_avatar_01", "city_player_avatar_02", "city_player_NYskin"};
// clang-format on
constexpr const char* kLargeAnimations[] = {"new_city", "new_city_shade", "new_city_2", "cloud"};       // a small device has a city without them
// Of the city and the map, copied for each of their many items.
constexpr const char* kLayouts[] = {"BuildingState", "BuildingItem_wall", "BuildingItem",  "ItemRes",       "ItemBase",
                                    "ItemFake",      "MapModBuff_item",   "MapHeroItem2",  "MapBattleItem", "City",
                                    "MapModNext",    "ResourceFieldItem", "ResFieldState", "HarvestIcon"};

std::vector<Fn> steps() {
  std::vector<Fn> all;
  const std::vector<std::string> present = layouts::names();
  for (const char* name : kLayouts)
    if (std::ranges::count(present, name)) all.push_back([name] { layouts::make(name); });
  for (const char* name : kAnimations) all.push_back([name] { Animation::load(name); });
  // The list is emptied from its back, so these are loaded first and the layouts come at the end.
  if (!CheckTextureCacheAndClean())
    for (const char* name : kLargeAnimations) all.push_back([name] { Animation::load(name); });
  return all;
}

struct Loading {
  Scope& session;
  std::vector<Fn> left{};
  Fn done{};
  bool running = false;
};
SessionState<Loading> my;

void next() {                                              // as much as fits beside a moving loading screen
  constexpr double kShare = kUpdate / 2;
  for (const double start = Time::steady(); !my->left.empty() && Time::steady() - start < kShare;) {
    // Taken off the list before it runs, so a step that fails is not tried again.
    const Fn step = std::move(my->left.back());
    my->left.pop_back();
    Errors::guarded("preload", step, Errors::Harm::Slight);
  }
  if (!my->left.empty()) return my->session.after(0, next);
  my->running = false;
  // Noted only after the last step: a loading cut short by the end of the session leaves the old
  // value, and the next preload() starts over.
  Config::LOAD_TEXTURE_VERSION = VersionManager::getVersion();
  if (const Fn done = std::exchange(my->done, {})) done();
}

}  // namespace

void TextureManager::preload(Fn done) {
  if (Config::LOAD_TEXTURE_VERSION == VersionManager::getVersion()) return done ? done() : void();
  my->left = steps();
  my->done = std::move(done);                              // of a second call; the first one is never answered
  // While a chain of next() is under way, a second call only swaps the list and the callback;
  // another chain beside it would double the share taken from an update.
  if (!std::exchange(my->running, true)) my->session.after(0, next);
}

bool CheckTextureCacheAndClean() {
  const int memory = Platform::getTotalRamSize();
  // Zero or less counts as not low; 1024 itself is still low.
  return memory > 0 && memory <= MIN_DEVICE_MEM;
}
