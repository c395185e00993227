#include "game/config/patches.h"

#include <sodium.h>

#include <filesystem>

#include "engine/data/database.h"
#include "engine/data/files.h"
#include "engine/data/store.h"
#include "engine/log.h"
#include "game/config/database.h"
#include "game/core/codec.h"
#include "game/core/rows.h"
#include "game/core/texts.h"

namespace {

constexpr std::string_view kApplied = "update_sql_version", kScrambled = "vorn_db";

int64_t numberOf(std::string_view version) {
  const std::vector<int64_t> parts = numbers(version, '.');
  return parts.size() == 3 ? parts[0] * 1000000 + parts[1] * 1000 + parts[2] : 0;
}
std::string versionOf(int64_t number) { return fmt::format("{}.{}.{}", number / 1000000, number / 1000 % 1000, number % 1000); }

std::string fileOf(int64_t number) { return Files::writable("patch/res/db/" + versionOf(number) + ".sql"); }

std::vector<int64_t> filesBetween(int64_t after, int64_t last) {
  std::vector<int64_t> found;
  std::error_code none;
  for (const auto& file : std::filesystem::directory_iterator(Files::writable("patch/res/db"), none)) {
    const int64_t number = numberOf(file.path().stem().string());
    if (number > after && number <= last && file.path() == fileOf(number)) found.push_back(number);
  }
  std::sort(found.begin(), found.end());
  return found;
}

std::string plain(std::string script, const std::string& key) {
  if (!script.starts_with(kScrambled)) return script;
  std::string bytes(script.size(), 0);
  size_t size = 0;
  script.erase(0, kScrambled.size());
  if (sodium_base642bin(reinterpret_cast<unsigned char*>(bytes.data()), bytes.size(), script.data(), script.size(), " \r\n", &size, nullptr,
                        sodium_base64_VARIANT_ORIGINAL) != 0)
    return "";
  bytes.resize(size);
  return Codec::dataDecrypt(std::move(bytes), key);
}

// The number of the last file stands in the database itself, for only there it is kept or lost together with what the file did.
int apply(Database& database, int64_t number, const std::string& key) {
  constexpr int kUnreadable = 10;                          // SQLite's word for it
  const auto content = Files::read(fileOf(number));
  if (!content) return kUnreadable;
  const std::string script = plain(*content, key);
  if (script.empty()) Errors::handle("patch", "Error:HotUpdate sql file is nil,fileName:" + versionOf(number) + ".sql", Errors::Harm::Slight);
  Transaction whole(database);
  int code = database.runForeign(script);
  if (code == 0) code = database.run(fmt::format("PRAGMA user_version = {}", number));
  return code ? code : whole.commit();
}

}  // namespace

std::string DBHotUpdate::updateDataBase(const Versions& versions, const std::string& key) {
  const std::string stored = store().get(kApplied);
  const int64_t target = numberOf(versions.current);
  if (!stored.empty() && numberOf(stored) >= target) return "";
  const std::vector<int64_t> files = filesBetween(numberOf(stored.empty() ? versions.installed : stored), target + 1);
  if (files.empty()) return "";

  Database database;
  const Database::Result opened = database.open(DataBase::workingCopy("res/db/game.db"));
  if (opened.code) return tr("本地数据库连接失败[errCode:{1},errMsg:{2}]", {opened.code, opened.message});
  const int64_t inside = database.rows("SELECT user_version AS version FROM pragma_user_version").el(1)["version"].whole();
  for (const int64_t number : files) {
    if (number > inside) {
      if (const int code = apply(database, number, key)) return tr("本地数据库更新失败[errCode:{1}]", {code});
    }
    store().set(kApplied, versionOf(number));
  }
  return "";
}

void DBHotUpdate::deleteDataBaseDir() {
  const std::string folder = Files::writable("db");
  if (!std::filesystem::is_directory(folder)) return;
  Log::info("delete db dir: {}", folder);
  Log::info("{}", Files::remove(folder));
}
