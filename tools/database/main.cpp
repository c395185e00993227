// Makes the configuration database from its sources, SQL files that run in the order of their names.
// database OUT FILE...
#include <fmt/format.h>
#include <sqlite3.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <string>
#include <string_view>

namespace {

// nice(1234) is 1200: what a formula gives, as a price or a time that looks set by hand.
void nice(sqlite3_context* context, int, sqlite3_value** values) {
  const double value = sqlite3_value_double(values[0]);
  // The step keeps two leading digits: log10 of 1234 is 3.09, so the step is 100, and 12.34 rounds
  // to 12 of them. Below 100 it is 1, which also keeps zero out of the logarithm.
  const double step = std::abs(value) < 100 ? 1 : std::pow(10, std::floor(std::log10(std::abs(value))) - 1);
  sqlite3_result_int64(context, std::llround(value / step) * std::llround(step));
}

// pick('步兵,弓兵,骑兵', 2) is 弓兵; nothing where the list ends.
void pick(sqlite3_context* context, int, sqlite3_value** values) {
  const auto* text = reinterpret_cast<const char*>(sqlite3_value_text(values[0]));
  std::string_view list = text ? text : "";
  // Places count from 1, and each turn drops one entry with its comma, so 2 takes one turn; 1 or
  // less gives the first entry. To return without a result gives NULL.
  for (int left = sqlite3_value_int(values[1]); left > 1; left--) {
    const size_t comma = list.find(',');
    if (comma == list.npos) return;
    list.remove_prefix(comma + 1);
  }
  list = list.substr(0, list.find(','));
  // The entry points into SQLite's own value, so SQLITE_TRANSIENT has it copied.
  sqlite3_result_text(context, list.data(), static_cast<int>(list.size()), SQLITE_TRANSIENT);
}

void run(sqlite3* database, const std::string& file) {
  std::ifstream in(file);
  const std::string script{std::istreambuf_iterator<char>(in), {}};
  if (!in) throw std::runtime_error(fmt::format("{}: can't be read", file));
  const char* rest = script.c_str();
  // Each call of prepare compiles one statement and moves rest behind it. A statement runs before
  // the next is compiled, so it can use tables that an earlier one made.
  while (*rest) {
    const char* start = rest;
    sqlite3_stmt* statement = nullptr;
    int result = sqlite3_prepare_v2(database, start, -1, &statement, &rest);
    // Blanks or a comment at the end of a script give SQLITE_OK and no statement, so there is
    // nothing to step.
    if (result == SQLITE_OK && statement) {
      while ((result = sqlite3_step(statement)) == SQLITE_ROW) continue;
    }
    if (result != SQLITE_OK && result != SQLITE_DONE) {
      // The offset is -1 where SQLite knows no place. The place is then the first character of the
      // statement that isn't blank, so that the line told isn't that of the blanks before it.
      const char* place = std::max(start + std::max(0, sqlite3_error_offset(database)), start + std::string_view(start).find_first_not_of(" \r\n\t"));
      throw std::runtime_error(fmt::format("{}:{}: {}", file, 1 + std::count(script.c_str(), place, '\n'), sqlite3_errmsg(database)));
    }
    sqlite3_finalize(statement);
  }
}

}  // namespace

int main(int count, char** words) try {
  if (count < 3) throw std::runtime_error("database OUT FILE...");
  const std::string out = words[1], half = out + ".half";
  // One left by a failed run has to go, or its tables would be in the way of the new ones.
  std::filesystem::remove(half);
  sqlite3* database = nullptr;
  if (sqlite3_open(half.c_str(), &database) != SQLITE_OK) throw std::runtime_error(fmt::format("{}: {}", half, sqlite3_errmsg(database)));
  sqlite3_create_function(database, "nice", 1, SQLITE_UTF8 | SQLITE_DETERMINISTIC, nullptr, nice, nullptr, nullptr);
  sqlite3_create_function(database, "pick", 2, SQLITE_UTF8 | SQLITE_DETERMINISTIC, nullptr, pick, nullptr, nullptr);
  sqlite3_exec(database, "PRAGMA journal_mode = OFF; BEGIN", nullptr, nullptr, nullptr);
  // Names are compared byte by byte with their folders, so 10.sql runs before 9.sql.
  std::sort(words + 2, words + count, [](std::string_view a, std::string_view b) { return a < b; });
  for (int i = 2; i < count; i++) run(database, words[i]);
  if (sqlite3_exec(database, "COMMIT", nullptr, nullptr, nullptr) != SQLITE_OK) throw std::runtime_error(sqlite3_errmsg(database));
  sqlite3_close(database);
  std::filesystem::rename(half, out);                      // never a half one under the final name
  return 0;
} catch (const std::exception& error) {
  fmt::print(stderr, "{}\n", error.what());
  return 1;
}
