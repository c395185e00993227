#pragma once
#include <initializer_list>

#include "engine/json.h"

// Gear and books of heroes, after a reply has moved or changed one.
namespace Uinfo {
void refreshEquipOne(const Json& piece);                   // in place of the old one, worn or in the bag
void setWornEquip(std::initializer_list<int> heroes, const Json& pieces);   // all that these wear now
void refreshSeasonTreasureOne(const Json& piece);
Json getAllUserEquip();                                    // in the bag, then worn

void addBook(Json book);                                   // unread
void removeBook(const Json& book);
void putOnBook(int hero, const Json& book, int slot);      // 1 or 2; the one that was there becomes free
void putOffBook(int hero, const Json& book);
void refreshBookInfo(int hero, const Json& book);          // hero 0: it belongs to nobody
void setAllBookOldStatus();                                // all books have been seen
}  // namespace Uinfo
