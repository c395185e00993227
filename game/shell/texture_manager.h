#pragma once
#include "engine/basics.h"

// What is made ready while a session loads, and what a small device does without.
namespace TextureManager {
void preload(Fn done);                                     // one file an update, once for each version; a logout ends it without done
}  // namespace TextureManager

bool CheckTextureCacheAndClean();                          // whether the device is low on memory
