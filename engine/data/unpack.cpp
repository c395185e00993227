/*
 * Unpacks a zip archive with libzip in two passes: the first checks names, kinds and sizes of the
 * entries, the second writes them. Between the two the disk is asked for room. What goes wrong
 * comes back as a Trouble, with a mark when the disk is the cause. A stop request is looked at
 * between entries and between the parts of a file.
 */
#include "engine/data/unpack.h"

#include <fmt/format.h>
#include <sys/stat.h>
#include <zip.h>

#include <cstdio>
#include <filesystem>
#include <memory>
#include <vector>

#include "engine/data/files.h"

namespace fs = std::filesystem;

namespace {
constexpr int64_t kMostEntries = 50'000;

// Makes a function into a deleter type, so that the pointers below close themselves on every
// return. zip_discard closes the archive without writing anything to it.
template <auto end>
struct Ender {
  template <class T>
  void operator()(T* it) const {
    end(it);
  }
};
using Archive = std::unique_ptr<zip_t, Ender<zip_discard>>;
using Packed = std::unique_ptr<zip_file_t, Ender<zip_fclose>>;
using File = std::unique_ptr<std::FILE, Ender<std::fclose>>;

bool isPlain(zip_t* zip, zip_uint64_t entry) {             // a file or a folder, no link or device
  zip_uint8_t system = 0;
  zip_uint32_t attributes = 0;
  zip_file_get_external_attributes(zip, entry, 0, &system, &attributes);
  // Archives made on Unix keep the file mode in the upper 16 bits: 0xA1FF0000 gives 0120777, whose
  // kind 0120000 is a link and is refused. Without a kind, an entry passes as plain.
  const uint32_t kind = system == ZIP_OPSYS_UNIX ? attributes >> 16 & S_IFMT : 0;
  return kind == 0 || kind == S_IFREG || kind == S_IFDIR;
}

Trouble ofDisk(std::string text) { return {std::move(text), true}; }

Trouble unpackFile(zip_t* zip, const zip_stat_t& about, const fs::path& to, const std::stop_token& stop) {
  std::error_code error;
  fs::create_directories(to.parent_path(), error);
  const Packed from(zip_fopen_index(zip, about.index, 0));
  File file(std::fopen(to.c_str(), "wb"));
  if (!from) return {fmt::format("can't unpack {}", about.name)};
  if (!file) return ofDisk(fmt::format("can't make {}", about.name));
  static thread_local std::vector<char> part(256 << 10);
  uint64_t size = 0;
  zip_int64_t got = 0;
  while (!stop.stop_requested() && (got = zip_fread(from.get(), part.data(), part.size())) > 0) {
    size += static_cast<uint64_t>(got);
    // More than the entry announced: stop before writing it, since the limit and the room were
    // reckoned with the announced size.
    if (size > about.size) break;
    if (std::fwrite(part.data(), 1, static_cast<size_t>(got), file.get()) != static_cast<size_t>(got))
      return ofDisk(fmt::format("can't write {}", about.name));
  }
  // Buffered bytes may reach the disk only now, so a full disk can show here. release() keeps the
  // file from being closed twice.
  if (std::fclose(file.release()) != 0) return ofDisk(fmt::format("can't write {}", about.name));
  return {size == about.size && got == 0 ? "" : fmt::format("{} is damaged", about.name)};
}
}  // namespace

bool hasRoom(const std::string& folder, uint64_t bytes) {
  constexpr uint64_t kSpare = 16ULL << 20;
  std::error_code unknown;
  const fs::space_info disk = fs::space(folder, unknown);
  // When the room can't be found out, it counts as enough. Otherwise 16 MiB must remain: 100 MiB
  // need 116 MiB free.
  return unknown || bytes + kSpare <= disk.available;
}

Trouble unpack(const std::string& archive, const std::string& folder, const std::stop_token& stop, std::atomic<int>& percent) {
  int wrong = 0;
  const Archive zip(zip_open(archive.c_str(), ZIP_RDONLY, &wrong));
  if (!zip) return {fmt::format("no archive (libzip says {})", wrong)};
  const zip_int64_t count = zip_get_num_entries(zip.get(), 0);
  if (count > kMostEntries) return {fmt::format("{} entries are too many", count)};

  std::vector<zip_stat_t> entries(static_cast<size_t>(count));
  uint64_t total = 0, done = 0;
  for (size_t i = 0; i < entries.size(); ++i) {            // nothing is written before all are known to be good
    zip_stat_t& about = entries[i];
    if (zip_stat_index(zip.get(), i, 0, &about) != 0 || !(about.valid & ZIP_STAT_SIZE)) return {fmt::format("entry {} can't be read", i)};
    if (!*about.name || !Files::staysInside(about.name) || !isPlain(zip.get(), i)) return {fmt::format("{} is no name for a file", about.name)};
    // Testing the single size first keeps the sum from overflowing: it is at most 4 GiB plus 4
    // GiB.
    if (about.size > kMostBytes || (total += about.size) > kMostBytes) return {"too big"};
  }
  if (!hasRoom(folder, total)) return ofDisk(fmt::format("the disk has no room for {} bytes", total));
  for (const zip_stat_t& about : entries) {
    if (stop.stop_requested()) return {"stopped"};
    const fs::path to = fs::path(folder) / about.name;
    std::error_code error;
    if (std::string_view(about.name).ends_with('/'))
      fs::create_directories(to, error);
    else if (Trouble trouble = unpackFile(zip.get(), about, to, stop); !trouble.text.empty())
      return trouble;
    if (error) return ofDisk(fmt::format("can't make {}", about.name));
    done += about.size;
    // Counted in bytes, not entries: files of 30 and 70 bytes show 30, then 100.
    if (total > 0) percent = static_cast<int>(done * 100 / total);
  }
  return {};
}
