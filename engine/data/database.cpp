/*
 * Runs SQL over one SQLite connection and gives rows back as Json maps. Work needs a successful
 * open() first: without one, run() answers with an error code and rows() reports it and returns
 * Nothing. rows() compiles a statement, binds the values in order and steps through the result,
 * while runForeign() puts limits around run() for that one call. A Transaction begins when it is
 * made and rolls back at its end unless commit() went through.
 */
#include "engine/data/database.h"

#include <sqlite3.h>

#include "engine/log.h"
#include "engine/time.h"

namespace {
constexpr int kPatience = 2000;                            // milliseconds, for another connection that writes

struct Finish {
  void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
};
using Statement = std::unique_ptr<sqlite3_stmt, Finish>;

void bind(sqlite3_stmt* statement, int place, const Json& value) {
  using Kind = Json::Kind;
  switch (value.kind()) {
    case Kind::Nothing: sqlite3_bind_null(statement, place); break;
    case Kind::Flag:
    case Kind::Whole: sqlite3_bind_int64(statement, place, value.whole()); break;
    case Kind::Real: sqlite3_bind_double(statement, place, value.real()); break;
    default: {
      // Lists and maps are bound as their written JSON, so they come back from cell() as text.
      const std::string text = value.kind() == Kind::Text ? value.text() : value.write();
      // SQLite has to take a copy here, as the string is gone before the statement is stepped.
      // With its length given, a zero byte inside doesn't cut it short.
      sqlite3_bind_text64(statement, place, text.data(), text.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
    }
  }
}

Json cell(sqlite3_stmt* row, int column) {
  switch (sqlite3_column_type(row, column)) {
    case SQLITE_NULL: return {};
    case SQLITE_INTEGER: return sqlite3_column_int64(row, column);
    case SQLITE_FLOAT: return sqlite3_column_double(row, column);
    default: {
      // Blobs and texts both end up as text. An empty blob comes as a null pointer, and the size
      // is asked after the pointer, since fetching the value may convert it and change its size.
      const auto* const text = static_cast<const char*>(sqlite3_column_blob(row, column));
      return std::string_view(text ? text : "", static_cast<size_t>(sqlite3_column_bytes(row, column)));
    }
  }
}
}  // namespace

void Database::Close::operator()(sqlite3* open) const { sqlite3_close_v2(open); }

Database::Result Database::open(const std::string& path) {
  if (path.empty()) return {SQLITE_CANTOPEN, "there is no file"};   // SQLite would make a private one
  sqlite3* raw = nullptr;
  // A file that is missing stays missing: an empty one in its place would look like a good copy ever after.
  const int code = sqlite3_open_v2(path.c_str(), &raw, SQLITE_OPEN_READWRITE, nullptr);
  // SQLite usually hands out a connection even when opening fails, and that one must be closed
  // too. So it is owned before the code is looked at, and its message is read while it lives. The
  // former connection stays in use unless the new one is good.
  std::unique_ptr<sqlite3, Close> opened(raw);
  if (code != SQLITE_OK) return {code, raw ? sqlite3_errmsg(raw) : sqlite3_errstr(code)};
  sqlite3_busy_timeout(raw, kPatience);
  connection = std::move(opened);
  return {};
}

bool Database::isWhole() const {
  // The check answers with a single row, "ok" or the first damage. If no row comes, fine stays
  // false.
  const auto isFine = [](void* fine, int, char** values, char**) {
    *static_cast<bool*>(fine) = std::string_view(values[0] ? values[0] : "") == "ok";
    return 0;
  };
  bool fine = false;
  return connection && sqlite3_exec(connection.get(), "PRAGMA quick_check(1)", isFine, &fine, nullptr) == SQLITE_OK && fine;
}

int Database::run(const std::string& script) {
  return connection ? sqlite3_exec(connection.get(), script.c_str(), nullptr, nullptr, nullptr) : SQLITE_ERROR;
}

int Database::runForeign(std::string script, double seconds) {
  constexpr int kSteps = 10000;                            // of SQLite's machine, between two looks at the clock
  while (script.ends_with('\0')) script.pop_back();
  if (script.find('\0') != script.npos) return SQLITE_ERROR;   // it would be read up to there only
  const auto judge = [](void*, int action, const char*, const char*, const char*, const char*) {
    return action == SQLITE_ATTACH || action == SQLITE_DETACH || action == SQLITE_TRANSACTION ? SQLITE_DENY : SQLITE_OK;
  };
  if (!connection) return SQLITE_ERROR;
  double end = Time::processor() + seconds;
  const auto isLate = [](void* until) { return static_cast<int>(Time::processor() > *static_cast<double*>(until)); };
  // Both hooks belong to the connection and would also bind later calls, and the progress hook
  // points at end, a local of this call. They must be off again before returning, whatever run()
  // gave.
  sqlite3_set_authorizer(connection.get(), judge, nullptr);
  sqlite3_progress_handler(connection.get(), kSteps, isLate, &end);
  const int code = run(script);
  sqlite3_progress_handler(connection.get(), 0, nullptr, nullptr);
  sqlite3_set_authorizer(connection.get(), nullptr, nullptr);
  return code;
}

Json Database::rows(const std::string& statement, std::initializer_list<Json> values) {
  const auto refuse = [&](const char* why) {
    Errors::handle("database", fmt::format("{} in: {}", why, statement));
    return Json();
  };
  if (!connection) return refuse("not connected");
  sqlite3_stmt* raw = nullptr;
  sqlite3_prepare_v2(connection.get(), statement.c_str(), -1, &raw, nullptr);
  const Statement row(raw);
  if (!row) return refuse(sqlite3_errmsg(connection.get()));
  int place = 0;
  for (const Json& value : values) bind(raw, ++place, value);

  std::vector<std::string> names;
  for (int i = 0; i < sqlite3_column_count(raw); ++i) names.emplace_back(sqlite3_column_name(raw, i));
  std::vector<char> there(names.size());                   // whether the column had a value
  Json found = Json::array(), fields = Json::map();
  int code = 0;
  while ((code = sqlite3_step(raw)) == SQLITE_ROW) {
    bool alike = true;                                     // written over the row before, a row shares its names
    for (size_t i = 0; i < names.size(); ++i) {
      // For columns a and b, the row (1, NULL) gives {a: 1}. The row (2, NULL) has values in the
      // same places and is written over it. With (NULL, 5) the places differ, so a new map is
      // begun; otherwise the old a would stay in it.
      const bool is = sqlite3_column_type(raw, static_cast<int>(i)) != SQLITE_NULL;
      if (std::exchange(there[i], is) != is) alike = false;
    }
    if (!alike) fields = Json::map();
    for (size_t i = 0; i < names.size(); ++i)
      if (there[i]) fields.set(names[i], cell(raw, static_cast<int>(i)));
    found.add(fields);
  }
  // An error halfway drops the rows found so far: the caller gets the full result or Nothing.
  return code == SQLITE_DONE ? found : refuse(sqlite3_errmsg(connection.get()));
}

int Transaction::commit() {
  const int code = begun ? database.run("commit") : SQLITE_ERROR;
  // After a failed commit begun stays true, so the destructor still rolls back. After a good one
  // it has nothing to do, and a second commit() is an error.
  if (code == SQLITE_OK) begun = false;
  return code;
}
