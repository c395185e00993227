/*
 * Makes military books and changes what they teach, in the book that the caller hands over. Each
 * kind has main and extra lessons in the configuration: a new book takes them in their order, draw
 * mixes them first, and learn adds or improves a single extra one. newBook and draw both write
 * their choice through teach, which replaces all that the book taught before.
 */
#include "server/books.h"

#include "game/cabinet/lessons.h"
#include "game/config/config_data.h"
#include "game/core/dice.h"
#include "game/core/rows.h"

namespace server {
namespace {

enum Lore { Main = 1, Extra = 2 };
constexpr int kBest = 6;                                   // quality

std::vector<int64_t> loreOf(int64_t kind, Lore type) {
  std::vector<int64_t> all;
  for (const Json& row : ConfigData::rows("military_books_ability_original", kind))
    if (row["mb_ability_type"].whole() == type) all.push_back(row["mb_ability_id"].whole());
  return all;
}

Json extra(int64_t id, int64_t quality) { return Json::map({{"extra_ability_id", id}, {"extra_ability_quality", quality}}); }

// The book must already have its mb_id, for the quality comes from there. Of the extras the first
// ones are taken, so the caller's order decides: a count of 2 from 5, 8, 9 gives 5 and 8, and too
// high a count gives all.
void teach(Json& book, int64_t main, const std::vector<int64_t>& more, int64_t count) {
  const Json quality = ConfigData::find("military_books", book["mb_id"].whole())["quality"];
  Json all = Json::array();
  for (const int64_t id : more)
    if (all.size() < count) all.add(extra(id, quality.whole()));
  book.set("main_ability_id", main);
  book.set("main_ability_quality", quality);
  book.set("extra", all);
}

}  // namespace

Json newBook(int64_t kind) {
  const Json row = ConfigData::find("military_books", kind);
  if (!row) return row;
  Json book = Json::map({{"mb_id", kind}, {"lv", 0}, {"lock_military", 0}});
  // front() needs at least one main lesson for each kind in the configuration; draw relies on that
  // too.
  teach(book, loreOf(kind, Main).front(), loreOf(kind, Extra), row["extra_original_upper_bound"].whole());
  return book;
}

void draw(Json& book) {
  const int64_t kind = book["mb_id"].whole();
  const Json row = ConfigData::row("military_books", kind);
  std::vector<int64_t> main = loreOf(kind, Main), more = loreOf(kind, Extra);
  shuffle(main);
  shuffle(more);
  // The bound lesson goes to the front after the shuffle, so that it is among those taken whenever
  // the roll is at least 1. If the kind has no such extra, the order stays as shuffled.
  if (const auto bound = std::ranges::find(more, boundLesson(static_cast<int>(kind)).id); bound != more.end()) std::iter_swap(more.begin(), bound);
  teach(book, main.front(), more, roll(row["extra_original_lower_bound"].as<int>(), row["extra_original_upper_bound"].as<int>()));
}

void learn(Json& book) {
  const int64_t kind = book["mb_id"].whole();
  const Json row = ConfigData::row("military_books", kind);
  Json all = book["extra"];
  std::vector<Json> next;
  // While there is room, a lesson he lacks comes first, at the quality of the book.
  if (all.size() < row["extra_upper_bound"].whole())
    for (const int64_t id : loreOf(kind, Extra))
      if (!rows::find(all, "extra_ability_id", id)) next.push_back(extra(id, row["quality"].whole()));
  // Only when the book is full or nothing new is left does a known one rise by a step: 5 becomes
  // 6, and at 6 it is no longer a candidate.
  if (next.empty())
    for (const Json& known : all)
      if (const int64_t quality = known["extra_ability_quality"].whole(); quality < kBest)
        next.push_back(extra(known["extra_ability_id"].whole(), quality + 1));
  // With every lesson at its best the book stays as it is.
  if (next.empty()) return;
  shuffle(next);
  // A better lesson has the same id as the weaker one, and the id is the key here.
  rows::put(all, "extra_ability_id", next.front());
  book.set("extra", all);
}

}  // namespace server
