#include "server/kept_file.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <sstream>

#include "engine/data/files.h"
#include "engine/log.h"

namespace server {
namespace {

constexpr size_t kSpare = 4 << 20;                         // bytes of changes, and as many as all of it takes, before the file is written anew

void lay(const Json& records, Json& over) {
  for (const std::string& kind : records.fields()) {
    const Json those = records[kind];
    Json all = those.kind() == Json::Kind::Map ? over[kind] : those;
    for (const std::string& name : those.fields()) all.set(name, those[name]);
    over.set(kind, std::move(all));
  }
}

std::vector<Json> changes(const Json& now, const Json& before) {   // each record alone; nothing where there is none any more
  std::vector<Json> all;
  for (const std::string& kind : now.fields()) {
    const Json those = now[kind], old = before[kind];
    if (those.kind() != Json::Kind::Map && !(those == old)) all.push_back(Json::map({{kind, those}}));
    for (const std::string& name : those.fields())
      if (!(those[name] == old[name])) all.push_back(Json::map({{kind, Json::map({{name, those[name]}})}}));
    for (const std::string& name : old.fields())
      if (!those[name]) all.push_back(Json::map({{kind, Json::map({{name, Json()}})}}));
  }
  return all;
}

}  // namespace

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
  Json all = Json::map();
  bool isDamaged = false;
  std::istringstream lines(content.value_or(""));
  for (std::string line; std::getline(lines, line);) {
    const Json records = Json::parse(line);
    const bool isCutOff = lines.eof() && all.size() > 0;   // by a kill, before anybody heard of it
    if (records.kind() != Json::Kind::Map && !isCutOff) isDamaged = true;
    lay(records, all);
  }
  if (!isDamaged) return all;
  Log::info("{} is damaged: what can't be read begins anew, and it stays as {}.damaged", path, path);
  if (lock >= 0 && !Files::write(path + ".damaged", *content)) giveUp();                 // so it stays where it is
  return all;
}

bool KeptFile::write(const Json& all) {
  if (lock < 0) return path.empty();
  Json line = Json::map();
  for (const Json& each : changes(all, kept)) lay(each, line);
  if (line.size() == 0) return true;
  if (const std::string text = line.write() + '\n'; text.size() <= room && Files::append(path, text)) {
    room -= text.size();
  } else {
    std::string whole;
    for (const Json& each : changes(all, {})) whole += each.write() + '\n';
    room = Files::write(path, whole) ? whole.size() + kSpare : 0;
    if (room == 0) return false;                           // a full disk may have room the next time
  }
  kept = all;
  return true;
}

}  // namespace server
