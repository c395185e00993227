/*
 * Takes a download from the request to files in place, driven by update(). The transfer fills an
 * archive in a locked folder aside; received() then starts a worker that unpacks it, moves the
 * files, has them synced and removes the folder aside. Failures are merely noted when they occur,
 * and step() tells the outcome in a later update. The worker shares the atomic counters with
 * step(), which reads its trouble after ready is set and the thread is joined.
 */
#include "engine/data/download.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <thread>

#include "engine/data/files.h"
#include "engine/data/transfer.h"
#include "engine/data/unpack.h"
#include "engine/log.h"

namespace fs = std::filesystem;

namespace {
constexpr long kConnect = 3000;                            // milliseconds
constexpr long kStalled = 30;                              // seconds without a byte

// Folders are merged and files replace those of the same name; others in the target stay. A
// failure halfway leaves in place what was moved before it. Renaming can't cross file systems,
// which is why the source has to lie near the target.
std::string moveInto(const fs::path& from, const fs::path& to) {   // "", or what was wrong
  std::error_code error;
  for (fs::recursive_directory_iterator at(from, error), end; !error && at != end; at.increment(error)) {
    const fs::path place = to / at->path().lexically_relative(from);
    if (at->is_directory(error))
      fs::create_directories(place, error);
    else
      fs::rename(at->path(), place, error);
    if (error) break;
  }
  return error ? "can't put the files in place: " + error.message() : "";
}
std::string sync(const std::string& folder) {              // "", or what was wrong: only what the disk has is a success
  const int handle = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  const bool safe = handle >= 0 && syncfs(handle) == 0;
  if (handle >= 0) close(handle);
  return safe ? "" : "the disk can't keep the files";
}

// Without its last slash the path can be given an ending: "/d/maps/" becomes "/d/maps", and the
// folder aside "/d/maps.new.XXXXXX" lies beside it, not in it. It is empty when the folder isn't
// the client's, and start() then fails.
std::string placeOf(std::string_view folder) {
  std::string path = Files::writable(folder);
  while (path.ends_with('/')) path.pop_back();
  return path;
}

// Each download gathers in a folder of its own beside the other one, and holds it: another client of the same home clears away what is left there.
constexpr std::string_view kAside = ".new";
// The lock lives as long as the open handle, so the system lifts it even when the process is
// killed. That is how removeLeft() tells an abandoned folder from one in use. A folder that can't
// be opened gives -1 as well.
int hold(const std::string& aside) {                       // -1 when somebody else does
  const int handle = open(aside.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (handle < 0 || flock(handle, LOCK_EX | LOCK_NB) == 0) return handle;
  close(handle);
  return -1;
}
}  // namespace

struct Download::Inside {
  Events events;
  std::string folder, aside{}, log{};
  int held = -1;                                           // of aside
  std::FILE* archive = nullptr;
  std::optional<Transfer> transfer{};
  uint64_t size = 0;                                       // of what has come
  double told = -1;                                        // the last progress
  bool over = false;

  std::optional<Error> failure{};                          // to be told in the next update
  std::atomic<int> unpacked = 0;
  std::atomic<bool> ready = false;
  Trouble trouble{};                                       // the worker's, until it is ready
  std::jthread worker{};

  void note(std::string_view line) {
    log += line;
    log += '\n';
  }
  void start(const std::string& address);
  void received(CURLcode);
  void fail(Error, std::string_view why);
  void step();
  void stop();
};

void Download::Inside::fail(Error error, std::string_view why) {
  note(why);
  failure = error;
}

void Download::Inside::start(const std::string& address) {
  note("download " + address);
  if (!folder.empty() && Files::makeFolder(folder)) {
    aside = fmt::format("{}{}.XXXXXX", folder, kAside);
    held = mkdtemp(aside.data()) ? hold(aside) : -1;
    if (held >= 0 && Files::makeFolder(aside + "/files")) archive = std::fopen((aside + "/archive.zip").c_str(), "wb");
  }
  if (!archive) return fail(Error::File, "can't make the files");
  const auto receive = [this](std::string_view part) {     // one without an end must not fill the disk
    // The part is counted even when it is then refused, so received() can tell an archive that is
    // too big from a disk that fails.
    size += part.size();
    return size <= kMostBytes && hasRoom(aside, part.size()) && std::fwrite(part.data(), 1, part.size(), archive) == part.size();
  };
  transfer.emplace(address, receive, [this](CURLcode result) { received(result); });
  transfer->set(CURLOPT_CONNECTTIMEOUT_MS, kConnect);
  transfer->set(CURLOPT_LOW_SPEED_LIMIT, 1L);
  transfer->set(CURLOPT_LOW_SPEED_TIME, kStalled);
  transfer->set(CURLOPT_BUFFERSIZE, 256L << 10);
  transfer->start();
}

void Download::Inside::received(CURLcode result) {
  const int status = transfer->status();
  // The last buffered bytes may reach the file only on closing, so a full disk can show up here
  // first.
  const bool written = std::fclose(std::exchange(archive, nullptr)) == 0;
  transfer.reset();
  note(fmt::format("status {}, {}", status, curl_easy_strerror(result)));
  // The size comes before the write error, since refusing a part that is too much would otherwise
  // pass for trouble with the disk.
  if (size > kMostBytes) return fail(Error::Unpack, "too big");
  if (result == CURLE_WRITE_ERROR || !written) return fail(Error::File, "can't write the archive");
  if (result != CURLE_OK) return fail(Error::Network, "no connection");
  if (status == 204 || status == 304) return fail(Error::NoNewVersion, "nothing new");
  if (status != 200) return fail(Error::Http, "refused");
  worker = std::jthread([this](const std::stop_token& stopped) {
    trouble = unpack(aside + "/archive.zip", aside + "/files", stopped, unpacked);
    if (trouble.text.empty()) trouble = {moveInto(aside + "/files", folder), true};
    if (trouble.text.empty()) trouble = {sync(folder), true};
    std::error_code ignored;
    fs::remove_all(aside, ignored);
    // Set last: from then on step() may read trouble, and the worker touches nothing more.
    ready = true;
  });
}

void Download::Inside::step() {
  if (ready.exchange(false)) {
    worker.join();
    if (!trouble.text.empty())
      fail(trouble.ofDisk ? Error::File : Error::Unpack, trouble.text);
    else
      note("unpacked");
  }
  const double percent = transfer ? transfer->percent() : 100.0 + unpacked;
  if (!failure && percent != std::exchange(told, percent) && events.progress) Errors::guarded("download", [&] { events.progress(percent); });
  // The progress handler may have destroyed the Download, which sets over; then no outcome is
  // told. Otherwise it waits until neither transfer nor worker is left.
  if (over || transfer || worker.joinable()) return;
  // Cleaning up comes before the outcome is told, so the handler finds the folder aside gone, and
  // over keeps a second outcome from following.
  stop();
  Errors::guarded("download", [&] {
    if (!failure && events.success) events.success();
    if (failure && events.error) events.error(*failure);
  });
}

void Download::Inside::stop() {
  if (std::exchange(over, true)) return;
  transfer.reset();
  if (archive) std::fclose(std::exchange(archive, nullptr));
  worker = std::jthread();                                 // asks it to stop and waits: for one part of a file at most
  // The worker has ended by now, so nobody writes into the folder any more. The lock is given up
  // after the removal, or another client could start clearing the same folder. Without a lock
  // there is nothing of ours to remove.
  if (held < 0) return;
  Files::remove(aside);
  close(held);
}

std::vector<std::weak_ptr<Download::Inside>> Download::active;

Download::Download(const std::string& address, std::string_view folder, Events events) : inside(std::make_shared<Inside>()) {
  inside->events = std::move(events);
  inside->folder = placeOf(folder);
  inside->start(address);
  active.push_back(inside);
}

void Download::removeLeft(std::string_view folder) {
  const fs::path place = placeOf(folder);
  const std::string start = place.filename().string() + std::string(kAside);
  std::error_code error;
  // The names are gathered first, as removing entries while the folder is being read could upset
  // the iteration.
  std::vector<std::string> left;
  for (fs::directory_iterator at(place.parent_path(), error), end; !error && at != end; at.increment(error))
    if (at->path().filename().string().starts_with(start)) left.push_back(at->path());
  for (const std::string& each : left)
    if (const int handle = hold(each); handle >= 0) {
      Files::remove(each);
      close(handle);
    }
}

Download::~Download() { inside->stop(); }

const std::string& Download::log() const { return inside->log; }

void Download::update() {
  std::erase_if(active, [](const auto& weak) { return weak.expired(); });
  // Goes through a copy, because an event may start another download, which adds to active. That
  // one gets its first step in the next update. The lock keeps the inside alive even if an event
  // destroys its Download.
  for (const auto& weak : std::vector(active))
    if (const auto download = weak.lock(); download && !download->over) download->step();
}
