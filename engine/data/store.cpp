/*
 * Keeps small texts by key in a JSON file, plain or sealed, and merges what this process changed
 * into what others have written there. load() reads the file at first use, set() gathers changes,
 * and saveSoon() or flush() passes them as plain strings to save(), on another thread or on the
 * caller's. While a save runs, its changes wait in underWay; endSaving() fetches the outcome and,
 * after a failure, puts them back among the changes.
 */
#include "engine/data/store.h"

#include <fcntl.h>
#include <sodium.h>
#include <sys/file.h>
#include <unistd.h>

#include <chrono>
#include <fstream>
#include <iterator>

#include "engine/data/files.h"
#include "engine/log.h"
#include "engine/time.h"

namespace {
// No keychain is sure to be there, so a file stands in for it. A copy of it, in a backup or a report, opens nowhere else.
using Key = std::array<unsigned char, crypto_secretbox_KEYBYTES>;

// The key is worked out anew at each use from the user and machine ids and is stored nowhere.
// Changing the seed text would make the sealed files of today unreadable.
Key machineKey() {
  std::ifstream id("/etc/machine-id");
  const std::string seed = "kelvora secrets " + std::to_string(getuid()) + " " + std::string(std::istreambuf_iterator<char>(id), {});
  Key key;
  crypto_generichash(key.data(), key.size(), reinterpret_cast<const unsigned char*>(seed.data()), seed.size(), nullptr, 0);
  return key;
}

// The box is nonce, then tag, then cipher text: 10 bytes of text make 24 + 16 + 10 = 50. unseal()
// relies on this order. The nonce is random each time, so the same text gives different boxes.
std::string seal(std::string_view text) {
  std::string box(crypto_secretbox_NONCEBYTES + crypto_secretbox_MACBYTES + text.size(), 0);
  auto* const bytes = reinterpret_cast<unsigned char*>(box.data());
  randombytes_buf(bytes, crypto_secretbox_NONCEBYTES);
  crypto_secretbox_easy(bytes + crypto_secretbox_NONCEBYTES, reinterpret_cast<const unsigned char*>(text.data()), text.size(), bytes,
                        machineKey().data());
  return box;
}

std::string unseal(std::string_view box) {                 // "" when it was not sealed here
  constexpr size_t kExtra = crypto_secretbox_NONCEBYTES + crypto_secretbox_MACBYTES;
  // Without this check the subtraction below would wrap around to a huge size.
  if (box.size() < kExtra) return "";
  std::string text(box.size() - kExtra, 0);
  const auto* const bytes = reinterpret_cast<const unsigned char*>(box.data());
  const int wrong = crypto_secretbox_open_easy(reinterpret_cast<unsigned char*>(text.data()), bytes + crypto_secretbox_NONCEBYTES,
                                               box.size() - crypto_secretbox_NONCEBYTES, bytes, machineKey().data());
  return wrong ? "" : text;
}

// Another client of the same home waits meanwhile. It is the folder's, so that no more files lie there.
class Alone {
 public:
  explicit Alone(const std::string& path) : folder(open(path.substr(0, path.rfind('/') + 1).c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
    if (folder >= 0) flock(folder, LOCK_EX);
  }
  ~Alone() {
    if (folder >= 0) close(folder);
  }
  Alone(const Alone&) = delete;
  Alone& operator=(const Alone&) = delete;

 private:
  int folder;
};

// Applies the changed keys to the file as it is now, under the lock, so that another client's keys
// survive. With a=1 and b=2 in the file, changes of a="" and c=5 leave b=2 and c=5. It works on
// copies of strings, never on the Store, and can therefore run on another thread.
std::string save(const std::string& path, bool sealed, const std::string& changed, const std::string& known) {
  const Alone alone(path);
  std::ifstream file(path, std::ios::binary);
  // A file that is there but can't be opened must not pass for an empty one, or the write below
  // would replace its content.
  if (!file && access(path.c_str(), F_OK) == 0) return fmt::format("{} can't be read; it stays as it is", path);
  const std::string there(std::istreambuf_iterator<char>(file), {});
  Json all = Json::parse(sealed ? unseal(there) : there);
  if (all.kind() != Json::Kind::Map) all = Json::parse(known);   // nobody has written yet, or only a part came on the disk
  const Json changes = Json::parse(changed);
  for (const std::string& key : changes.fields()) {
    if (const std::string value = changes[key].text(); value.empty())
      all.remove(key);
    else
      all.set(key, value);
  }
  const std::string text = all.write(true);
  return Files::put(path, sealed ? seal(text) : text);
}
}  // namespace

Store& store() {
  static Store one("store.json", false);
  return one;
}
Store& secrets() {
  static Store one("secrets", true);
  return one;
}

bool Store::load() {
  if (loaded) return true;
  const std::string path = Files::writable(file);
  const auto content = Files::read(path);
  if (!content && Files::exists(path)) {
    Log::once(fmt::format("{} can't be read; it stays as it is", path));
    // loaded stays false, so the next call tries again. A missing file, by contrast, counts as
    // loaded and empty.
    return false;
  }
  loaded = true;
  Json found = content ? Json::parse(sealed ? unseal(*content) : *content) : Json::map();
  if (found.kind() != Json::Kind::Map) {
    Log::info("{} is damaged; it is kept beside as {}.damaged", path, file);
    std::rename(path.c_str(), (path + ".damaged").c_str());
    found = Json::map();
  }
  for (const std::string& key : changes.fields()) found.set(key, changes[key]);            // set before it could be read
  values = std::move(found);
  return true;
}

std::string Store::get(std::string_view key) {
  load();
  return values[key].text();
}

void Store::set(std::string_view key, std::string_view value) {
  constexpr double kSoon = 1;
  if (get(key) == value) return;
  // The first change sets the time and later ones don't push it back: values set at 10.0 and 10.8
  // are both due at 11.0.
  if (changes.size() == 0) due = Time::steady() + kSoon;
  changes.set(key, value);
  if (value.empty())
    values.remove(key);
  else
    values.set(key, value);
}

// No save may be pending here, or its outcome and underWay would be lost; both callers see to
// that.
void Store::write(std::launch how) {
  underWay = std::exchange(changes, Json::map());
  saving = std::async(how, save, Files::writable(file), sealed, underWay.write(), values.write());
}

bool Store::flush() {
  endSaving();
  if (changes.size() == 0) return true;
  if (!load()) return false;
  // Deferred, so save() runs on this thread, inside the get() of endSaving().
  write(std::launch::deferred);
  return endSaving();
}

void Store::reload() {
  endSaving();
  loaded = false;
  values = changes = Json::map();
}

void Store::saveSoon() {
  // Collects an outcome that is ready without waiting for one that isn't; until then newer changes
  // stay where they are.
  if (saving.valid() && saving.wait_for(std::chrono::seconds(0)) == std::future_status::ready) endSaving();
  if (!saving.valid() && changes.size() && Time::steady() >= due && load()) write(std::launch::async);
}

bool Store::endSaving() {
  constexpr double kAgain = 60;                            // a full disk stays full for a while
  const std::string wrong = saving.valid() ? saving.get() : "";
  if (wrong.empty()) return true;
  Log::line(wrong);
  // What was set during the save wins over what failed: a=1, b=2 under way and a=3 set since
  // become a=3, b=2.
  for (const std::string& key : changes.fields()) underWay.set(key, changes[key]);
  changes = std::exchange(underWay, Json::map());
  due = Time::steady() + kAgain;
  return false;
}

void Store::update() {
  store().saveSoon();
  secrets().saveSoon();
}
