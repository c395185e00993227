/*
 * Keeps data in files named after the SHA-256 of their key, each with the digest of its data in
 * front, by which find() tells a damaged file from a whole one. The time of last writing serves as
 * that of last use: find() renews it, and the destructor removes what is older than 30 days. An
 * empty folder path turns the cache off.
 */
#include "tools/painter/cache.h"

#include <fmt/format.h>
#include <glib.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <memory>

namespace fs = std::filesystem;
namespace {

constexpr auto kDay = std::chrono::hours(24), kMonth = 30 * kDay;

fs::path home() {
  // A variable that is set but empty counts as not set. Without either there is no path.
  const char* const caches = std::getenv("XDG_CACHE_HOME");
  if (caches && *caches) return caches;
  const char* const user = std::getenv("HOME");
  return user && *user ? fs::path(user) / ".cache" : fs::path();
}

// SHA-256 has 32 bytes, written as two hexadecimal digits each. find() cuts a file at this length.
constexpr size_t kDigest = 64;
std::string digest(std::string_view text) {
  const std::unique_ptr<char, decltype(&g_free)> sum(
      g_compute_checksum_for_data(G_CHECKSUM_SHA256, reinterpret_cast<const guchar*>(text.data()), text.size()), g_free);
  return sum.get();
}

auto age(const fs::path& file) { return fs::file_time_type::clock::now() - fs::last_write_time(file); }

}  // namespace

Cache::Cache() : folder(home()) {
  std::error_code error;
  if (!folder.empty()) fs::create_directories(folder /= "kelvora-pictures", error);
  if (error) folder.clear();
}

Cache::~Cache() {
  // Only a run that has kept something pays for the walk through the folder.
  if (!grown) return;
  try {
    for (const auto& file : fs::directory_iterator(folder))
      if (age(file) > kMonth) fs::remove(file);
  } catch (const fs::filesystem_error&) {
    // another one is tidying up
  }
}

// A file holds the digest of its data, then these.
std::optional<std::string> Cache::find(std::string_view key) const {
  if (folder.empty()) return {};
  const fs::path path = folder / digest(key);
  std::ifstream file(path, std::ios::binary);
  std::string data{std::istreambuf_iterator<char>(file), {}};
  const std::string sum = data.substr(0, kDigest);
  data.erase(0, kDigest);
  // A missing file gives an empty sum, which no digest equals, so it is a miss just like a cut
  // one.
  if (sum != digest(data)) return {};
  std::error_code error;
  const auto now = fs::file_time_type::clock::now();
  // Renewed about once a day at most, which spares a write at each find and is fine enough for a
  // limit of a month.
  if (now - fs::last_write_time(path, error) > kDay) fs::last_write_time(path, now, error);
  return data;
}

void Cache::keep(std::string_view key, std::string_view data) {
  if (folder.empty()) return;
  // The process number keeps two processes with the same key out of each other's half file.
  const fs::path path = folder / digest(key), half = fmt::format("{}.{}", path.string(), getpid());
  std::ofstream file(half, std::ios::binary);
  file << digest(data) << data;
  file.close();
  std::error_code error;
  if (file)
    fs::rename(half, path, error);                         // never a half one under its name
  else
    fs::remove(half, error);
  grown = true;
}
