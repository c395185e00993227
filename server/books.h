#pragma once
#include "server/player.h"

namespace server {

// The military books as they grow. What a kind of them can teach stands in the configuration.
Json newBook(int64_t kind);                                // always with the first of it; nothing when nobody knows that kind
void draw(Json& book);                                     // what it teaches, by chance
void learn(Json& book);                                    // one thing more, or one of them better

// Those that a hero reads.
Json slotsOf(const Player&, int64_t hero);                 // his books: the normal one, then the legendary one; an empty place is an empty record
bool hasRead(const Player&, int64_t hero, int64_t skill);  // a BookSkill; the better ones take both books

}  // namespace server
