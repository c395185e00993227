/*
 * Draws a book into its cell and reads books out of the HERO_BOOK records, which are kept by hero,
 * with the books that nobody wears under hero 0.
 */
#include "game/cabinet/book.h"

#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/items/items.h"
#include "game/player/female_hero_operate.h"
#include "game/player/records.h"

void drawBook(const Widget& cell, const Book& book) {
  const Widget cover = cell["cell"];
  if (book) drawItem(cover, {BOOK, book.make()}, {.count = false, .tip = false});
  // Runs without a book as well, so that a cell drawn before doesn't keep the old pictures.
  for (const char* part : {"ground", "icon", "qua"}) cover[part].show(static_cast<bool>(book));
  cell["lv"].text(book.level() > 0 ? fmt::format("+{}", book.level()) : "");
  cell["lock"].show(book.locked());
  cell["new"].show(book.isNew());
}

Json sampleBook() {
  return Json::parse(R"({"umb_id": 1, "mb_id": 501, "lv": 9, "main_ability_id": 1, "main_ability_quality": 5,
      "extra": [{"extra_ability_id": 1101, "extra_ability_quality": 5}, {"extra_ability_id": 351, "extra_ability_quality": 4}]})");
}

std::vector<Book> looseBooks() {
  Json all = Uinfo::getInfoFromLocal(InfoType::HERO_BOOK, 0);
  // Books equal in quality and level are ordered by uid, which keeps the list steady from one
  // drawing to the next.
  rows::sort(all, {{"qua", Down}, {"lv", Down}, {Book::kUid, Up}});
  std::vector<Book> books;
  for (const Json& row : all) books.push_back({row});
  return books;
}

Book wornBook(int hero, int slot) { return {Uinfo::getInfoFromLocal(InfoType::HERO_BOOK, hero).el(slot)}; }

bool works(const Lesson& lesson, int hero) {
  // Passes on to the overload with four arguments, adding the hero's worn books and his female
  // hero record.
  return works(lesson, hero, Uinfo::getInfoFromLocal(InfoType::HERO_BOOK, hero), FemaleHeroOperate::getFemaleInfoByHid(hero));
}
