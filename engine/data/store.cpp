#include "engine/data/store.h"

#include <sodium.h>
#include <unistd.h>

#include <fstream>
#include <iterator>

#include "engine/data/files.h"
#include "engine/log.h"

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

std::string unseal(std::string_view box) {  // "" when it was not sealed here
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

void Store::load() {
  if (std::exchange(loaded, true)) return;
  values = Json::map();
  const std::string path = Files::writable(file);
  const auto content = Files::read(path);
  if (!content) return;
  Json found = Json::parse(sealed ? unseal(*content) : *content);
  if (found.kind() == Json::Kind::Map) {
    values = std::move(found);
    return;
  }
  Log::info("{} is damaged; it is kept beside as {}.damaged", path, file);
  std::rename(path.c_str(), (path + ".damaged").c_str());
}

std::string Store::get(std::string_view key) {
  load();
  return values[key].text();
}

void Store::set(std::string_view key, std::string_view value) {
  if (get(key) == value) return;
  if (value.empty())
    values.remove(key);
  else
    values.set(key, value);
  changed = true;
}

bool Store::flush() {
  if (!changed) return true;
  const std::string text = values.write(true);
  changed = !Files::write(file, sealed ? seal(text) : text);
  return !changed;
}
