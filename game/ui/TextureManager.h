#pragma once
#include "engine/animation.h"

// The effects and templates that many screens share, and what a small device leaves out.
namespace TextureManager {
inline AnimationPtr getAnimation(std::string_view name) { return Animation::of(name); }   // not playing yet; nothing only without a name
}
