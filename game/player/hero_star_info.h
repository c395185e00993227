#pragma once
#include "engine/json.h"

// The jewels that no hero wears, by their nine types.
namespace HeroStarInfo {
Json getStarInfoByType(int type);                          // the best kind first
Json getStarInfoByTypeAndUhsid(int type, int64_t jewel);
Json getAllStartInfo();                                    // as the bag shows them: the material first, then the best

void initStarInfo(const Json& byType);                     // as the server sent them
struct Added {
  bool asNew = false;                                      // else a hero has taken them off
};
void add(const Json& jewels, Added = {});                  // one or a list
void reduce(const Json& jewels);                           // melted, or worn now
}  // namespace HeroStarInfo
