#pragma once
#include <cstdint>

// The unrest of the bosses goes in steps.
namespace Uinfo {
struct UnrestOr {
  bool openShop = false;
};
bool checkBossUnrestInfo(UnrestOr = {});                   // it runs, or with openShop its shop is still open
int getBossUnrestStep();
int64_t getBossUnrestStepTime();
}  // namespace Uinfo
