/*
 * Keeps the local records of equipment, season treasures and books in step with the server. The
 * getters load them, and the Uinfo functions then edit them after single replies. Worn things are
 * kept under the id of their hero as text, unworn equipment and treasures in separate bag records.
 * Books share one record, so moving one means taking it from the list under 0 and filling a slot,
 * or the reverse. Edits are made on a list and then set back through changing().
 */
#include "game/player/worn.h"

#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/items/gear.h"
#include "game/player/book.h"
#include "game/player/getters.h"
#include "game/player/kept.h"

namespace {

// A row whose key is not in the list is ignored, so a refresh cannot add a piece.
void replace(Json& list, std::string_view key, const Json& row) {
  if (rows::find(list, key, row[key].whole())) rows::put(list, key, row);
}

// The piece itself names the list: with hero 12 it is looked up under "12" in the worn record,
// with 0 or less in the bag.
void refreshOne(InfoType::Id worn, InfoType::Id bag, const Json& piece) {
  if (Gear{piece}.hero() <= 0) return replace(changing(bag), Gear::kUid, piece);
  const std::string hero = std::to_string(Gear{piece}.hero());
  Json pieces = kept(worn)[hero];
  // With nothing kept for this hero, a list made of this one piece would pass for all that he
  // wears.
  if (!pieces) return;
  replace(pieces, Gear::kUid, piece);
  changing(worn).set(hero, pieces);
}

// Books are kept under the hero who has them, by slot; those that no hero has, under 0.
constexpr const char* kNobody = "0";
constexpr int kSlots = 2;
Json booksOf(std::string_view hero) { return kept(InfoType::HERO_BOOK)[hero]; }
void setBooks(std::string_view hero, const Json& books) { changing(InfoType::HERO_BOOK).set(hero, books); }

bool same(const Json& a, const Json& b) { return Book{a}.uid() == Book{b}.uid(); }
Json ownedBy(Json book, int hero) {
  book.set("hid", hero);
  return book;
}

// Only adds to the unowned list. Emptying the slot that held the book is left to the caller.
void free(const Json& book) {
  if (!Book{book}) return;                                 // an empty slot
  Json all = booksOf(kNobody);
  all.add(ownedBy(book, 0));
  setBooks(kNobody, all);
}

void take(const Json& book) {
  Json all = booksOf(kNobody);
  rows::remove(all, Book::kUid, Book{book}.uid());
  setBooks(kNobody, all);
}

// Writes both slots anew: for slot 2, slot 1 is carried over from the record. An empty book clears
// the slot.
void setSlot(int hero, int slot, const Json& book) {
  const std::string field = std::to_string(hero);
  Json slots = Json::map();                                // an empty slot is an empty map
  for (int each = 1; each <= kSlots; ++each) {
    const Json worn = each == slot ? book : booksOf(field).el(each);
    slots.set(std::to_string(each), worn ? worn : Json::map());
  }
  setBooks(field, slots);
}

// Slots count from 1, so 0 can mean that he does not wear it.
int slotOf(int hero, const Json& book) {
  for (int slot = 1; slot <= kSlots; ++slot)
    if (const Json worn = booksOf(std::to_string(hero)).el(slot); Book{worn} && same(worn, book)) return slot;
  return 0;
}

Json withQuality(Json book) {
  if (Book{book}) book.set("qua", Book{book}.quality());
  return book;
}
void setAllBooks(const Reply& reply, const Json&) {
  Json all = Json::map();
  for (const std::string& hero : reply.el(2).fields()) {
    const Json slots = reply.el(2)[hero];
    Json books = slots;
    for (const std::string& slot : slots.fields()) books.set(slot, withQuality(slots[slot]));
    all.set(hero, books);
  }
  changing(InfoType::HERO_BOOK) = all;
}

// What one hero wears, or all of them, under their ids.
template <InfoType::Id const& type> void setOne(const Reply& reply, const Json& hero) { changing(type).set(hero.text(), reply.el(2)); }
template <InfoType::Id const& type> void setAll(const Reply& reply, const Json&) { changing(type) = byHero(reply.el(2), "hero_id"); }

using namespace InfoType;
// The kinds that ask for all heroes store into the record of the single kind: AllEQUIP replaces
// EQUIP as a whole, and a later answer for one hero overwrites just his key.
const Getters entry{
    {.type = BAG, .question = asks("getUserEquip"), .parts = {CAP_EQUIP, BAG}},
    {.type = CAP_EQUIP, .question = asks("getBagInfo", 1)},
    {.type = EQUIP, .question = asksOf("getHeroEquipInfo"), .store = setOne<EQUIP>},
    {.type = AllEQUIP, .question = asks("getAllHeroEquipInfo"), .store = setAll<EQUIP>},
    {.type = SEASONTREASURE, .question = asks("getUserSeasonTalisman"), .parts = {CAP_SEASONTREASURE, SEASONTREASURE}, .inTurn = true},
    {.type = CAP_SEASONTREASURE, .question = [](const Json&) { return Request("getBagInfo", 3).wait(Wait::Quiet); }},
    {.type = HEROSEASONTREASURE, .question = asksOf("getHeroSeasonTalismanInfo"), .store = setOne<HEROSEASONTREASURE>},
    {.type = ALLHEROSEASONTREASURE, .question = asks("getAllHeroSeasonTalismanpInfo"), .store = setAll<HEROSEASONTREASURE>, .emptied = true},
    {.type = HERO_BOOK,
     .question = asksOf("getHeroBookInfo"),
     .store = [](const Reply& reply, const Json& hero) { changing(HERO_BOOK).set(hero.text(), withQuality(reply.el(2))); }},
    {.type = ALL_HERO_BOOKS, .question = asks("getAllMilitaryBooksInfo"), .store = setAllBooks, .emptied = true},
    {.type = WEAPON, .question = asks("getWeaponInfo")}};

}  // namespace

void Uinfo::refreshEquipOne(const Json& piece) { refreshOne(InfoType::EQUIP, InfoType::BAG, piece); }
void Uinfo::refreshSeasonTreasureOne(const Json& piece) { refreshOne(InfoType::HEROSEASONTREASURE, InfoType::SEASONTREASURE, piece); }

// A hero without a piece in the reply gets an empty list. For heroes 3 and 7 with pieces of 7
// only, 3 ends up wearing nothing.
void Uinfo::setWornEquip(std::initializer_list<int> heroes, const Json& pieces) {
  for (const int hero : heroes) {
    Json worn = Json::array();
    for (const Json& piece : pieces)
      if (Gear{piece}.hero() == hero) worn.add(piece);
    changing(InfoType::EQUIP).set(std::to_string(hero), worn);
  }
}

Json Uinfo::getAllUserEquip() {
  Json all = kept(InfoType::BAG);
  for (const Json& worn : kept(InfoType::EQUIP))
    for (const Json& piece : worn) all.add(piece);
  return all;
}

void Uinfo::addBook(Json book) {
  book.set("new", 1);
  free(withQuality(book));
}

// The book may be unowned or worn, so both places are cleared.
void Uinfo::removeBook(const Json& book) {
  take(book);
  for (const std::string& hero : kept(InfoType::HERO_BOOK).fields())
    if (const int id = Json(hero).as<int>(), slot = slotOf(id, book); slot) setSlot(id, slot, {});
}

// The old book is freed before setSlot() overwrites it, or it would be lost. With A in slot 1,
// putting on B takes B from the unowned list, adds A there and then stores B with the hero's id.
void Uinfo::putOnBook(int hero, const Json& book, int slot) {
  if (!hero || !book) return;
  take(book);
  free(booksOf(std::to_string(hero)).el(slot));
  setSlot(hero, slot, ownedBy(book, hero));
}

void Uinfo::putOffBook(int hero, const Json& book) {
  const int slot = slotOf(hero, book);
  if (!slot) return;
  // Read from the slot while it is still filled; the next line empties it.
  free(booksOf(std::to_string(hero)).el(slot));
  setSlot(hero, slot, {});
}

void Uinfo::refreshBookInfo(int hero, const Json& changed) {
  const Json book = withQuality(changed);                  // it may have become another kind
  if (hero) {
    // A book that this hero does not wear changes nothing.
    if (const int slot = slotOf(hero, book)) setSlot(hero, slot, book);
    return;
  }
  Json all = booksOf(kNobody);
  replace(all, "umb_id", book);
  setBooks(kNobody, all);
}

// The mark set by addBook() is removed, not set to 0, and the whole record is stored once at the
// end.
void Uinfo::setAllBookOldStatus() {
  Json all = kept(InfoType::HERO_BOOK);
  for (const std::string& hero : all.fields()) {
    Json books = all[hero];
    for (const std::string& slot : books.fields())
      if (Json book = books[slot]; book["new"]) {
        book.remove("new");
        books.set(slot, book);
      }
    all.set(hero, books);
  }
  changing(InfoType::HERO_BOOK) = all;
}
