// The military books.
#include "game/config/ids.h"
#include "server/pieces.h"

namespace {

Json books(const Player& player) {                         // by hero and place; those that nobody reads are a list
  Json byHero = Json::map({{"0", Json::array()}});
  for (const Json& book : pieces(player, BOOK)) {
    Json same = byHero[book["hid"].text()];
    same.add(book);
    byHero.set(book["hid"].text(), same);
  }
  return byHero;
}

const Command replies[] = {
    {"getAllMilitaryBooksInfo", [](Player& player, const Json&) { return ok(books(player)); }},
};

}  // namespace
