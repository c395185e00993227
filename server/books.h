#pragma once
#include "engine/json.h"

namespace server {

// The military books as they grow. What a kind of them can teach stands in the configuration.
Json newBook(int64_t kind);                                // always with the first of it; nothing when nobody knows that kind
void draw(Json& book);                                     // what it teaches, by chance
void learn(Json& book);                                    // one thing more, or one of them better

}  // namespace server
