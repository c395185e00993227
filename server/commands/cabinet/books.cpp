// Military books: given to heroes, strengthened, read for slips.
#include "server/books.h"

#include <set>

#include "game/cabinet/lessons.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "server/commands/items/lock.h"
#include "server/heroes.h"
#include "server/pieces.h"
#include "server/purse.h"

namespace server {
namespace {

// Compared with the lord's level in handOver, where it bars books of legendary quality and better.
constexpr int kLegendsFrom = 160;                          // the lord's level

// The key "0" holds the books without a hero. A hero with two books turns up twice in the loop, so
// the test on byHero enters his slots once.
Json books(const Player& player) {                         // by hero; those that nobody reads are a list
  Json byHero = Json::map({{"0", pieces(player, BOOK, 0)}});
  for (const Json& book : pieces(player, BOOK))
    if (const int hero = Book{book}.hero(); hero && !byHero.el(hero)) byHero.set(std::to_string(hero), slotsOf(player, hero));
  return byHero;
}

// Searches this player's own books, so a number that is not among them gives an empty Book.
// Callers test for that before they change anything.
Book bookOf(const Player& player, int64_t number) { return {rows::find(pieces(player, BOOK), Book::kUid, number)}; }
Json change(Player& player, const Book& book, const Player::Change& how) { return changePiece(player, BOOK, book.row[Book::kUid].whole(), how); }
void set(Player& player, const Book& book, std::string_view field, int64_t value) {
  change(player, book, [&](Json& now) { now.set(field, value); });
}

// Moves a book to a hero. Writing "hid" is the whole move, so a book that another hero was reading
// leaves him by the same step.
Json handOver(Player& player, const Book& book, int64_t hero) {
  if (!book || !heroRow(player, hero)) return refuse("没有这本兵书");
  if (book.quality() >= Book::kLegendary && player.profile().level() < kLegendsFrom) return refuse("主公等级160级开启传世兵书栏");
  // The book that holds this slot is freed first. Without that, two books would name the same hero
  // and the same slot.
  if (const Book before{slotsOf(player, hero).el(book.slot())}) set(player, before, "hid", 0);
  set(player, book, "hid", hero);
  return ok();
}

// Raises a book by one level. The payment comes after the other checks, so a refusal costs no
// slips.
Json strengthen(Player& player, const Book& book) {
  const Json next = ConfigData::find("military_books_upgrade", book.level() + 1);
  if (!book) return refuse("没有这本兵书");
  // Two limits hold: the table of levels must have a next row, and the kind of book has its own
  // upper bound.
  if (!next || book.level() >= ConfigData::row("military_books", book.make())["upgrade_upper_bound"].whole()) return refuse("强化已达上限");
  if (!pay(player, itemText(kSlips, next["need"].whole()))) return refuse("竹简不足");
  // The new level and, where the row of that level asks for it, the new ability are written in one
  // change. The client gets the changed book and the slips spent.
  const Json stronger = change(player, book, [&](Json& now) {
    now.set("lv", book.level() + 1);
    if (next["ability_upgrade"].flag()) learn(now);
  });
  return ok(stronger, next["need"]);
}

// For slips, and now and then for a book of another kind that is as good.
Json readUp(Player& player, const std::vector<int64_t>& numbers, const Json& password) {
  constexpr size_t kMost = 6;
  constexpr int kEach = 10, kChance = 4, kKinds = 4;       // slips for each quality; one time of so many; kinds of each quality
  // A number listed twice would be paid for twice but dropped once, so duplicates refuse the whole
  // request.
  if (numbers.empty() || numbers.size() > kMost || std::set(numbers.begin(), numbers.end()).size() != numbers.size()) return refuse("未选择兵书");
  int64_t slips = 0;
  int best = 0;
  bool precious = false;
  // Every book is checked before the first is dropped, so one that is missing, worn or locked
  // leaves the others untouched.
  for (const int64_t number : numbers) {
    const Book book = bookOf(player, number);
    if (!book || book.hero() || book.locked()) return refuse("兵书无法解读");
    // Two books of quality 2 and 3 whose slips() are 0 and 40 bring 20 + 0 + 30 + 40 = 90.
    slips += kEach * book.quality() + book.slips();
    best = std::max(best, book.quality());
    precious = precious || book.precious();
  }
  // One precious book among them is enough to ask for the password.
  if (precious && locked(player, password)) return refuse(kLocked);
  for (const int64_t number : numbers) dropPiece(player, BOOK, number);
  std::string gains = itemText(kSlips, slips);
  // The kind is built from the best quality read: with 3 it is one of 301 to 304.
  if (roll(1, kChance) == 1) gains += fmt::format(",{}|{}", BOOK, 100 * best + roll(1, kKinds));
  return ok(give(player, gains));
}

// Adds the book, then lets draw work on its stored row. Under "count" goes the record of the book,
// not a number; without a new book the answer is empty.
Json found(Player& player, int64_t kind) {
  const Book book{addPiece(player, BOOK, kind)};
  return book ? Json::map({{"itemid", BOOK}, {"count", change(player, book, draw)}}) : Json();
}
const Gain gain{BOOK, found};

const Command replies[] = {
    {"getAllMilitaryBooksInfo", [](Player& player, const Json&) { return ok(books(player)); }},
    {"setHeroMilitaryBook",
     [](Player& player, const Json& arguments) { return handOver(player, bookOf(player, arguments.el(1).whole()), arguments.el(2).whole()); }},
    {"resetHeroMilitaryBook",
     [](Player& player, const Json& arguments) {
       const Book book = bookOf(player, arguments.el(1).whole());
       // A book that nobody reads has nothing to give back and is refused.
       if (!book.hero()) return refuse("没有这本兵书");
       set(player, book, "hid", 0);
       return ok();
     }},
    {"lockMilitaryBook",                                   // and unlocks
     [](Player& player, const Json& arguments) {
       const Book book = bookOf(player, arguments.el(1).whole());
       if (!book) return refuse("没有这本兵书");
       set(player, book, "lock_military", book.locked() ? 0 : 1);
       return ok();
     }},
    {"upgradeMilitaryBook", [](Player& player, const Json& arguments) { return strengthen(player, bookOf(player, arguments.el(1).whole())); }},
    {"recastMilitaryBooks", [](Player& player, const Json& arguments) { return readUp(player, numbers(arguments.el(1).text()), arguments.el(2)); }},
};

}  // namespace

}  // namespace server
