#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "game/core/scope.h"

// Which version runs: the packaged one, or the one that patches have reached. Three numbers, "1.8.21".
namespace VersionManager {
std::string getVersion();
std::string getOriginVersion();                            // of the installed package
std::string getHotUpdateDir();                             // where patches are unpacked; what lies there goes before the package
void patched(std::string_view version, int64_t time);      // one more is in place
void forgetOldPatches();                                   // those of another package than the one installed now
void delHotUpdateContent(bool delVersionLog);              // back to the packaged version; the log is the history of patches
}  // namespace VersionManager

void askRepair(Scope&, Fn agreed = {});                    // asks whether the packaged version shall come back, from the next start on
void repair(Scope&);                                       // the same without a question
