#pragma once
#include <string_view>

#include "game/items/gain.h"
#include "game/items/remedy.h"
#include "game/player/naming.h"

// Whether the player may give that name to himself, his state or a city; else he is told why not. The server says what else is wrong.
bool mayBeName(std::string_view name, const char* whenEmpty);

bool saysSomething(std::string_view text);                 // more than digits, blanks and points

// With cards for names, or gold in their place.
void buyNameCards(Scope&, int64_t count, WAY_TYPE::Id why, Fn bought);   // asks him, and whether he has the gold; the server takes it later
void payForName(Scope&, int64_t cards, WAY_TYPE::Id why, std::function<void(NamePaid)> rename);   // with his cards, or gold for all
OnReply bookName(NamePaid, int64_t cards);                 // for Request::store(), of a reply whose third element is the gold
