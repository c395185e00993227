#pragma once
#include "engine/json.h"

// Pieces that heroes wear, after a reply has moved or changed one: equipment, season treasures, military books.
namespace Uinfo {
void refreshEquipOne(const Json& piece);                   // in place of the old one, worn or in the bag
void refreshSeasonTreasureOne(const Json& piece);
Json getAllUserEquip();                                    // in the bag, then worn

void addBook(Json book);                                   // unread
void removeBook(const Json& book);
void putOnBook(int hero, const Json& book, int slot);      // 1 or 2; the one that was there becomes free
void putOffBook(int hero, const Json& book);
void refreshBookInfo(int hero, const Json& book);          // hero 0: it belongs to nobody
}  // namespace Uinfo
