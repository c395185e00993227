/*
 * Looks up in the config tables what a book's record lacks: quality and name by its kind, slips by
 * its level.
 */
#include "game/player/book.h"

#include "game/config/config_data.h"

int Book::quality() const { return ConfigData::find("military_books", make())["quality"].as<int>(); }
std::string Book::name() const { return ConfigData::find("military_books", make())["name"].text(); }
int64_t Book::slips() const { return ConfigData::find("military_books_upgrade", level())["recast_mod"].whole(); }
