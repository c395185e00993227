#pragma once
#include <cstdint>

// The unrest of the tyrant goes in steps, each with its time.
namespace TyrantStep {
enum Id : int { Announced = 0, Vanguard = 1791, Master = 1792, Slain = -1 };
}
namespace Uinfo {
struct UnrestOr {
  bool openShop = false;
};
bool checkBossUnrestInfo(UnrestOr = {});                   // it runs, or with openShop its shop is still open
int getBossUnrestStep();
int64_t getBossUnrestStepTime();
}  // namespace Uinfo
