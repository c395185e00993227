/*
 * Keeps one configuration file open in SQLite and answers queries with texts in the player's
 * language. connect() picks a writable copy, lets openWhole() check it, and after a failure
 * removes it and tries once more with a fresh choice. openPath and openStamp remember what was
 * opened, so connecting again to the same unchanged file costs only a look at the disk. Results of
 * query() pass row by row through shown(), while execute() hands its script over as it is.
 */
#include "game/config/database.h"

#include <filesystem>

#include "engine/data/database.h"
#include "engine/data/files.h"
#include "engine/data/store.h"
#include "engine/log.h"
#include "game/core/texts.h"

namespace {
Database database;
std::string openPath, openStamp;

std::string stampOf(const std::string& path) {
  // With an error code these calls don't throw: a file that is gone gives an empty stamp instead.
  std::error_code gone;
  const auto size = std::filesystem::file_size(path, gone);
  return gone ? "" : fmt::format("{} {} ", size, std::filesystem::last_write_time(path, gone).time_since_epoch().count());
}

// Opens the file if nothing in it is damaged, which is looked at again when it has changed.
Database::Result openWhole(const std::string& path) {
  constexpr std::string_view kWhole = "whole_db";
  const Database::Result result = database.open(path);
  const std::string state = path + " " + stampOf(path);
  if (result.code || store().get(kWhole) == state) return result;
  // SQLite takes an empty file for a valid empty database, hence the separate look at the size. A
  // damaged file is not stored as whole, so it is examined again next time.
  if (std::error_code gone; std::filesystem::file_size(path, gone) == 0 || !database.isWhole()) return {1, "the file is damaged"};
  store().set(kWhole, state);
  return result;
}
}  // namespace

std::string DataBase::workingCopy(std::string_view file) {
  const std::string found = Files::path(file);
  if (found.starts_with(Files::writable("patch/"))) return found;
  const std::string common = Files::writable("patch/" + std::string(file));
  if (Files::exists(common)) return common;
  if (!Files::copyOut(file, common)) return "";
  std::error_code kept;                                    // as old as the original, and so the same to stamp()
  std::filesystem::last_write_time(common, std::filesystem::last_write_time(found, kept), kept);
  return common;
}

bool DataBase::connect(std::string_view file) {
  const auto choose = [file] {                             // on a full disk there may be no copy
    const std::string copy = workingCopy(file);
    return copy.empty() ? Files::path(file) : copy;
  };
  std::string path = choose();
  if (database.isOpen() && path == openPath && stampOf(path) == openStamp) return true;
  Database::Result result = openWhole(path);
  // The removal must come before the second choose(), which would otherwise find the same bad
  // file. If nothing could be removed, the first error stands.
  if (result.code && Files::remove(path)) {                // then the packaged one takes its place, and the patches come anew
    Log::info("{}: {}", path, result.message);
    store().set("update_sql_version", "");
    result = openWhole(path = choose());
  }
  if (result.code) {
    Errors::handle("configuration", fmt::format("db connect error=>code:{} msg:{}", result.code, result.message));
    return false;
  }
  openPath = path;
  openStamp = stampOf(path);
  return true;
}

void DataBase::close() {
  database.close();
  openPath = openStamp = "";
}

// Reads the disk anew, unlike openStamp, and so shows a change made since connect().
std::string DataBase::stamp() { return stampOf(openPath); }

Json DataBase::shown(const Json& row) {
  Json read = row;
  auto next = row.begin();
  for (const std::string& field : row.fields()) {
    const Json& value = *next;
    // Steps on before the continue, or fields and values would no longer pair up after a number.
    ++next;
    if (value.kind() != Json::Kind::Text) continue;
    std::string text = value.text();
    // Only the \r goes; the search resumes at the \n now in its place. trDb() then gets plain line
    // ends.
    for (size_t at = text.find("\r\n"); at != text.npos; at = text.find("\r\n", at)) text.erase(at, 1);
    if (Json translated = trDb(text); translated != value) read.set(field, std::move(translated));
  }
  return read;
}

Json DataBase::query(const std::string& statement, std::initializer_list<Json> values) {
  const Json rows = database.rows(statement, values);
  if (!rows) return {};
  Json read = Json::array();
  for (const Json& row : rows) read.add(shown(row));
  return read;
}

int DataBase::execute(const std::string& script) { return database.run(script); }
