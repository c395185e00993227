#pragma once
#include "engine/json.h"

// The jewels that no hero wears, by their nine types.
namespace HeroStarInfo {
Json getStarInfoByType(int type);                          // the best kind first
Json getStarInfoByTypeAndUhsid(int type, int64_t jewel);
Json getAllStartInfo();                                    // as the bag shows them: the material first, then the best

void initStarInfo(const Json& byType);                     // as the server sent them
void add(const Json& jewels, bool asNew);                  // one or a list; not new: a hero has taken them off
void reduce(const Json& jewels);                           // melted, or worn now
}  // namespace HeroStarInfo
