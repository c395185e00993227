/*
 * Turns the client's file names into paths and reads, lists and writes the files there. Reading
 * goes through a list of roots, the front one first, while writing is confined to the client's own
 * folder. Both places are chosen on first use unless they were set before. Whole files are
 * replaced by way of a temporary neighbour and a rename, so a reader sees either the old content
 * or the new.
 */
#include "engine/data/files.h"

#include <SDL_filesystem.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <deque>
#include <filesystem>

#include "engine/log.h"

namespace fs = std::filesystem;

namespace {
std::deque<std::string> roots;
std::string package, ownFolder;
constexpr std::string_view kAside = ".XXXXXX.new";         // where a file is written before it takes its place

// Gives one spelling to each folder, with a slash at the end: "/a/x/../res" becomes "/a/res/".
// Roots can then be compared as texts, and "/a/res/" is no beginning of "/a/resort/f".
std::string folder(const fs::path& path) { return (fs::absolute(path).lexically_normal() / "").string(); }

std::string fromSystem(char* path) {                       // SDL's answer, which is ours to free
  std::string text = path ? path : "";
  SDL_free(path);
  return text;
}

const std::deque<std::string>& searched() {
  if (roots.empty()) {
    const char* const set = std::getenv("KELVORA_PACKAGE");
    Files::setPackage(set && *set ? set : fromSystem(SDL_GetBasePath()) + "package");
  }
  return roots;
}

std::string newRoot(std::string_view path) {               // which is no root yet, or no longer
  // Makes sure that package is set, as a relative root is taken from there. An absolute path
  // stands for itself.
  searched();
  std::string root = folder(fs::path(package) / path);
  std::erase(roots, root);
  return root;
}

// The beginning alone proves nothing: "/a/res/../x" starts with "/a/res/" and still leads out, so
// the rest is looked at too.
bool isIn(std::string_view path, std::string_view folder) { return path.starts_with(folder) && Files::staysInside(path.substr(folder.size())); }

// Where everybody may write, but for this user alone.
std::string spareFolder() {
  std::string path = fs::temp_directory_path() / fmt::format("kelvora-{}", getuid());
  // Whether this worked is judged by what is there afterwards. lstat doesn't follow a link, and
  // the folder must belong to this user with no rights for others: mode 0755 leaves 055 under the
  // mask and is turned down.
  mkdir(path.c_str(), 0700);
  struct stat about{};
  if (lstat(path.c_str(), &about) == 0 && S_ISDIR(about.st_mode) && about.st_uid == getuid() && (about.st_mode & 077) == 0) return path;
  path += "-XXXXXX";                                       // somebody else has that one
  return mkdtemp(path.data()) ? path : "/nowhere";
}

std::string target(std::string_view name) {                // "" when it is not in the client's own folder
  const std::string path = Files::writable(name);
  if (path.empty()) Log::info("not a file of the client: {}", name);
  return path;
}

// One write may take just a part, and a signal may interrupt it; both go on with what remains. It
// succeeds once fsync has, so put() renames no file whose content might still be lost.
bool writeAll(int file, std::string_view content) {
  while (!content.empty()) {
    const ssize_t done = ::write(file, content.data(), content.size());
    if (done < 0 && errno != EINTR) return false;
    if (done > 0) content.remove_prefix(static_cast<size_t>(done));
  }
  return fsync(file) == 0;
}

// What a write that was killed has left beside the file. A fresh one may be another client's, at work.
void removeLeftOf(const fs::path& path) {
  const auto old = fs::file_time_type::clock::now() - std::chrono::minutes(1);
  const std::string start = path.filename().string() + ".";
  std::error_code error;
  std::vector<fs::path> left;
  for (fs::directory_iterator at(path.parent_path(), error), end; !error && at != end; at.increment(error)) {
    const std::string name = at->path().filename().string();
    // The length keeps other files' leftovers out. For "save.json" start has 10 characters, its
    // dot is also in the 11 of kAside, so 20 are expected: "save.json.a1B2c3.new" fits,
    // "save.json.bak.a1B2c3.new" with 24 doesn't.
    const bool isAside = name.starts_with(start) && name.ends_with(".new") && name.size() == start.size() - 1 + kAside.size();
    if (isAside && at->last_write_time(error) < old) left.push_back(at->path());
  }
  for (const fs::path& each : left) fs::remove(each, error);
}

void keepName(const std::string& path) {                   // a new name is safe only when its folder is on the disk too
  const int file = open(fs::path(path).parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (file < 0) return;
  fsync(file);
  close(file);
}
}  // namespace

// Looks at whole parts of the path: "a/../b" is refused, "a..b" is a plain name. An empty name
// passes, so callers that need a file check for that themselves.
bool Files::staysInside(std::string_view name) {
  if (name.starts_with('/') || name.find('\0') != name.npos) return false;
  return std::ranges::none_of(fs::path(name), [](const fs::path& part) { return part == ".."; });
}

// A full path must lie in the own folder or in a root, and exist. A relative name is looked for in
// the roots alone; a file in the own folder is reached by its path from writable(), unless that
// folder is a root as well. Folders are found too.
std::string Files::path(std::string_view name) {
  struct stat about{};
  const auto there = [&](const std::string& path) { return stat(path.c_str(), &about) == 0; };
  if (name.starts_with('/')) {
    const bool ours = isIn(name, writable()) || std::ranges::any_of(searched(), [&](const std::string& root) { return isIn(name, root); });
    return ours && there(std::string(name)) ? std::string(name) : "";
  }
  if (name.empty() || !staysInside(name)) return "";
  for (const std::string& root : searched())
    if (std::string path = root + std::string(name); there(path)) return path;
  return "";
}

std::vector<std::string> Files::paths(std::string_view name) {
  std::vector<std::string> all;
  if (name.empty() || !staysInside(name)) return all;
  for (const std::string& root : searched())
    if (std::string path = root + std::string(name); access(path.c_str(), F_OK) == 0) all.push_back(std::move(path));
  return all;
}

std::vector<std::string> Files::list(std::string_view below) {
  std::vector<std::string> names;
  if (!staysInside(below)) return names;
  std::error_code failed;                                  // a folder that is not there, or that goes meanwhile
  for (const std::string& root : searched())
    for (fs::recursive_directory_iterator entry(root + std::string(below), failed), end; !failed && entry != end; entry.increment(failed))
      if (entry->is_regular_file(failed)) names.push_back(entry->path().string().substr(root.size()));
  std::ranges::sort(names);
  // The same name can come from several roots. unique() drops neighbours only, hence the sorting
  // before it.
  names.erase(std::ranges::unique(names).begin(), names.end());
  return names;
}

std::optional<std::string> Files::read(std::string_view name) {
  const std::string where = path(name);
  const int file = where.empty() ? -1 : open(where.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);   // a pipe there holds nobody up
  if (file < 0) return {};
  struct stat about{};
  std::string content;
  bool good = fstat(file, &about) == 0 && S_ISREG(about.st_mode);
  if (good) content.resize(static_cast<size_t>(about.st_size));
  for (size_t at = 0; good && at < content.size();) {
    const ssize_t got = ::read(file, content.data() + at, content.size() - at);
    // The file has become shorter since its size was asked. With 100 bytes expected and the end
    // after 60, the content is cut to 60 and the loop ends. What was added meanwhile is not read.
    if (got == 0)
      content.resize(at);
    else if (got > 0)
      at += static_cast<size_t>(got);
    else
      good = errno == EINTR;
  }
  close(file);
  return good ? std::optional(std::move(content)) : std::nullopt;
}

void Files::dropRoot(std::string_view path) { newRoot(path); }
void Files::pushRoot(std::string_view path) { roots.push_front(newRoot(path)); }
// Starts the list anew, so roots pushed earlier are gone. With an empty path the next search
// chooses the package again.
void Files::setPackage(std::string_view path) {
  if (path.empty()) return roots.clear();
  package = folder(path);
  roots = {package, package + "res/"};
}

std::string Files::writable(std::string_view name) {
  if (ownFolder.empty()) {
    constexpr const char* kHome = "XDG_DATA_HOME";
    if (const char* const home = getenv(kHome); home && !*home) unsetenv(kHome);           // the same by its rules, but SDL would take "/"
    const std::string given = fromSystem(SDL_GetPrefPath("", "kelvora"));
    setWritable(given.empty() ? spareFolder() : given);
    if (given.empty()) Log::info("There is no folder to write to: set HOME or XDG_DATA_HOME. Until then it is {}.", ownFolder);
  }
  if (name.starts_with('/')) return isIn(name, ownFolder) ? std::string(name) : "";
  return staysInside(name) ? ownFolder + std::string(name) : "";
}
void Files::setWritable(std::string_view path) { ownFolder = path.empty() ? "" : folder(path); }

std::string Files::put(const std::string& path, std::string_view content) {
  std::error_code ignored;                                 // without a folder there will be no file
  fs::create_directories(fs::path(path).parent_path(), ignored);
  removeLeftOf(path);
  std::string aside = path + std::string(kAside);
  // The 4 is the length of ".new", which follows the six characters to be filled in. The file lies
  // in the target's own folder, since a rename works within one file system.
  const int file = mkostemps(aside.data(), 4, O_CLOEXEC);
  bool written = file >= 0 && writeAll(file, content);
  written = written && rename(aside.c_str(), path.c_str()) == 0;
  // Kept at once, because close() and unlink() may overwrite errno before the message is made.
  const int wrong = errno;
  if (file >= 0) close(file);
  if (written) {
    keepName(path);
    return "";
  }
  if (file >= 0) unlink(aside.c_str());
  return fmt::format("can't write {}: {}", path, std::strerror(wrong));
}

bool Files::write(std::string_view name, std::string_view content) {
  const std::string path = target(name);
  if (path.empty()) return false;
  const std::string wrong = put(path, content);
  if (!wrong.empty()) Log::line(wrong);
  return wrong.empty();
}

bool Files::append(std::string_view name, std::string_view content) {
  const std::string path = target(name);
  // Without O_CREAT a missing file is an error, not a new file. This writes in place, so a failure
  // can leave part of the content behind.
  const int file = path.empty() ? -1 : open(path.c_str(), O_WRONLY | O_APPEND | O_CLOEXEC);
  const bool written = file >= 0 && writeAll(file, content);
  if (file >= 0) close(file);
  return written;
}

bool Files::makeFolder(std::string_view name) {
  const std::string path = target(name);
  if (path.empty()) return false;
  std::error_code error;
  fs::create_directories(path, error);
  if (error) Log::info("can't make {}: {}", path, error.message());
  return !error;
}

bool Files::remove(std::string_view name) {
  const std::string path = target(name);
  // Names such as "" or "." mean the own folder itself, which would take all of the client's files
  // with it.
  if (path.empty() || folder(path) == ownFolder) return false;
  std::error_code error;
  fs::remove_all(path, error);
  if (error) Log::info("can't remove {}: {}", path, error.message());
  return !error;
}

bool Files::copyOut(std::string_view packaged, std::string_view name) {
  const auto content = read(packaged);
  return content && write(name, *content);
}
