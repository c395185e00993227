#include "engine/data/store.h"

#include <sodium.h>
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

Key machineKey() {
  std::ifstream id("/etc/machine-id");
  const std::string seed = "kelvora secrets " + std::to_string(getuid()) + " " + std::string(std::istreambuf_iterator<char>(id), {});
  Key key;
  crypto_generichash(key.data(), key.size(), reinterpret_cast<const unsigned char*>(seed.data()), seed.size(), nullptr, 0);
  return key;
}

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
  if (box.size() < kExtra) return "";
  std::string text(box.size() - kExtra, 0);
  const auto* const bytes = reinterpret_cast<const unsigned char*>(box.data());
  const int wrong = crypto_secretbox_open_easy(reinterpret_cast<unsigned char*>(text.data()), bytes + crypto_secretbox_NONCEBYTES,
                                               box.size() - crypto_secretbox_NONCEBYTES, bytes, machineKey().data());
  return wrong ? "" : text;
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
    return false;
  }
  loaded = true;
  Json found = content ? Json::parse(sealed ? unseal(*content) : *content) : Json::map();
  if (found.kind() != Json::Kind::Map) {
    Log::info("{} is damaged; it is kept beside as {}.damaged", path, file);
    std::rename(path.c_str(), (path + ".damaged").c_str());
    found = Json::map();
  }
  for (const std::string& key : values.fields()) found.set(key, values[key]);   // set before it could be read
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
  if (value.empty() && loaded)
    values.remove(key);
  else
    values.set(key, value);
  if (!std::exchange(changed, true)) due = Time::steady() + kSoon;
}

std::string Store::content() const {
  const std::string text = values.write(true);
  return sealed ? seal(text) : text;
}

bool Store::flush() {
  endSaving();
  if (!changed) return true;
  changed = !load() || !Files::write(file, content());
  return !changed;
}

void Store::reload() {
  endSaving();
  loaded = changed = false;
  values = Json::map();
}

void Store::saveSoon() {
  if (saving.valid() && saving.wait_for(std::chrono::seconds(0)) == std::future_status::ready) endSaving();
  if (saving.valid() || !changed || Time::steady() < due || !load()) return;
  changed = false;
  saving = std::async(std::launch::async, Files::put, Files::writable(file), content());
}

void Store::endSaving() {
  constexpr double kAgain = 60;                            // a full disk stays full for a while
  const std::string wrong = saving.valid() ? saving.get() : "";
  if (wrong.empty()) return;
  Log::line(wrong);
  changed = true;
  due = Time::steady() + kAgain;
}

void Store::update() { store().saveSoon(), secrets().saveSoon(); }
