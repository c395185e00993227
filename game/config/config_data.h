#pragma once
#include <string_view>

#include "engine/json.h"

// The tables of the configuration. Each is read when it is first asked for. Rows are values: a reload never touches those in use.
namespace ConfigData {
bool init();                                               // forgets what the file or the language has changed; after an error it stays
void take(const Json& rows);                               // rows of a server, by name of their database table, in place of the old ones

Json row(std::string_view table, int64_t key, int64_t key2 = 0, int64_t key3 = 0);   // a missing row is nothing, and a line in the log
Json find(std::string_view table, int64_t key, int64_t key2 = 0, int64_t key3 = 0);   // the same, where a row may be missing
Json rows(std::string_view table);                         // all of them, ordered by their keys, or as the table lists them
Json rows(std::string_view table, int64_t key);            // those under a first key: the levels of a building
Json rows(std::string_view table, int64_t key, int64_t key2);
// What is often asked of them stands in lookups.h and abilities.h; what needs the player as well in player/hero_growth.h and server_texts.h.
}  // namespace ConfigData
