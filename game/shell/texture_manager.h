#pragma once
#include "engine/animation.h"

// What is made ready while a session loads, and what a small device does without.
namespace TextureManager {
inline AnimationPtr getAnimation(std::string_view name) { return Animation::of(name); }   // not playing yet; nothing only without a name

void preload(Fn done);                                     // one file an update, once for each version; a logout ends it without done
}  // namespace TextureManager

bool CheckTextureCacheAndClean();                          // whether the device is low on memory
