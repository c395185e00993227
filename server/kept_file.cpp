#include "server/kept_file.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "engine/data/files.h"
#include "engine/log.h"

namespace server {

KeptFile::KeptFile(std::string_view name) : path(name.empty() ? "" : Files::writable(name)) {
  if (path.empty() || !Files::makeFolder(path.substr(0, path.rfind('/') + 1))) return;
  lock = open((path + ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, S_IRUSR | S_IWUSR);
  if (lock >= 0 && flock(lock, LOCK_EX | LOCK_NB) == 0) return;
  Log::info("{} is in use by another game: what is done here won't last", path);
  giveUp();
}
KeptFile::~KeptFile() { giveUp(); }

void KeptFile::giveUp() {
  if (lock >= 0) close(std::exchange(lock, -1));
}

Json KeptFile::read() {
  const std::optional<std::string> content = path.empty() ? std::nullopt : Files::read(path);
  if (!content && Files::exists(path)) {                   // it may be whole, so nothing is written over it
    Log::info("{} can't be read: what is done now won't last", path);
    giveUp();
  }
  const Json kept = Json::parse(content.value_or("{}"));
  if (kept.kind() == Json::Kind::Map) return kept;
  Log::info("{} is damaged: all begins anew, and it stays as {}.damaged", path, path);
  if (lock >= 0 && !Files::write(path + ".damaged", *content)) giveUp();                 // so it stays where it is
  return {};
}

void KeptFile::write(const Json& value) {
  if (lock < 0) return;
  std::string text = value.write();
  if (text != last && Files::write(path, text)) last = std::move(text);     // a full disk may have room the next time
}

}  // namespace server
