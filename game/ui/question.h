#pragma once
#include "engine/log.h"
#include "game/ui/runs.h"

// A stand-in until windows and toasts are there.
enum class Tell { Window, Toast, Report, Silent };
inline void tell(Tell how, const Runs& text) {
  if (how != Tell::Silent) Log::info("told: {}", plain(text));
}
