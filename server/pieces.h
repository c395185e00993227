#pragma once
#include "server/player.h"

namespace server {

// What a player has piece by piece: EQUIPMENT, season treasures, books and jewels, by the item that stands for them. Each piece has a number
// of its own and a hero who has it on; 0 is the bag. His world holds what is its own, the rest comes from the configuration.
Json pieces(const Player&, int item);
Json pieces(const Player&, int item, int64_t hero);
Json addPiece(Player&, int item, int64_t kind);            // into the bag; the new one, or nothing when nobody knows that kind
// To change one where it lies; the answer is what has become of it, with all that follows from that.
Json changePiece(Player&, int item, int64_t number, const Player::Change&);
void undress(Player&, int64_t hero);                       // all that he has on lies in the bag then
void dropPiece(Player&, int item, int64_t number);

// The books that a hero reads.
Json slotsOf(const Player&, int64_t hero);                 // his books: the normal one, then the legendary one; an empty place is an empty record
bool hasRead(const Player&, int64_t hero, int64_t skill);  // a BookSkill; the better ones take both books

}  // namespace server
