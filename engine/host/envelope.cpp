#include "engine/host/envelope.h"

#include <sodium.h>
#include <zlib.h>

#include <stdexcept>

#include "engine/data/bytes.h"

namespace {

constexpr std::string_view kMark = "KLV1";
constexpr size_t kLongest = 16 << 20, kWorthPacking = 256;
constexpr size_t kTag = crypto_aead_chacha20poly1305_ietf_ABYTES;
constexpr size_t kLeast = 4 + 4 + kTag;                    // after the length: the name of the key, then sealed the length unpacked and the frame

unsigned char* raw(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* raw(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

auto nonce(uint64_t number) {
  std::array<unsigned char, crypto_aead_chacha20poly1305_ietf_NPUBBYTES> bytes{};
  for (size_t at = 0; at < 8; ++at) bytes[4 + at] = static_cast<unsigned char>(number >> (8 * at));
  return bytes;
}

std::string pack(std::string_view frame) {                 // 0 in front: it stands as it is
  std::string whole;
  if (frame.size() >= kWorthPacking) {
    uLongf size = compressBound(frame.size());
    addUint32(whole, static_cast<uint32_t>(frame.size()));
    whole.resize(4 + size);
    if (compress2(raw(whole) + 4, &size, raw(frame), frame.size(), Z_BEST_SPEED) == Z_OK && size < frame.size()) {
      whole.resize(4 + size);
      return whole;
    }
    whole.clear();
  }
  addUint32(whole, 0);
  return whole.append(frame);
}

std::optional<std::string> unpack(std::string_view packed) {
  uLongf size = readUint32(packed);
  packed.remove_prefix(4);
  if (size == 0) return std::string(packed);
  if (size > kLongest) return {};
  std::string frame(size, '\0');
  if (uncompress(raw(frame), &size, raw(packed), packed.size()) != Z_OK || size != frame.size()) return {};
  return frame;
}

template <class Key> Key mix(const Key& key, std::string_view with) {
  Key mixed;
  crypto_generichash(mixed.data(), mixed.size(), raw(with), with.size(), key.data(), key.size());
  return mixed;
}

}  // namespace

Envelope::Envelope(Side which) : side(which), greeting_(kMark) {
  if (sodium_init() < 0) throw std::runtime_error("no random numbers on this machine");
  greeting_.resize(kMark.size() + crypto_kx_PUBLICKEYBYTES);
  crypto_kx_keypair(raw(greeting_) + kMark.size(), own.data());
}

void Envelope::greet() {
  if (taken.size() < greeting_.size()) return;
  const std::string_view other = std::string_view(taken).substr(kMark.size(), crypto_kx_PUBLICKEYBYTES);
  const auto agree = side == Side::Client ? crypto_kx_client_session_keys : crypto_kx_server_session_keys;
  Secret line;
  const bool agreed =
      taken.starts_with(kMark) && agree(line.receiving.data(), line.sending.data(), raw(greeting_) + kMark.size(), own.data(), raw(other)) == 0;
  sodium_memzero(own.data(), own.size());
  if (!agreed) return fail(Fault::Unpack);
  secrets.push_back(line);
  read = greeting_.size();
}

void Envelope::join(std::string_view key) {
  if (!open()) return;
  Secret secret{0, mix(secrets[0].sending, key), mix(secrets[0].receiving, key)};
  const Key name = mix(side == Side::Client ? secret.sending : secret.receiving, "name");
  secret.name = readUint32({reinterpret_cast<const char*>(name.data()), 4}) | 1;   // never that of the line's own
  const auto known = std::ranges::find(secrets, secret.name, &Secret::name);
  const size_t place = static_cast<size_t>(known - secrets.begin());
  if (known == secrets.end()) secrets.push_back(secret);
  if (side == Side::Client) current = place;
}

std::string Envelope::seal(std::string_view frame) {
  if (!open() || frame.size() > kLongest) return {};
  const std::string packed = pack(frame);
  const Secret& secret = secrets[current];
  std::string sealed;
  addUint32(sealed, static_cast<uint32_t>(4 + packed.size() + kTag));
  addUint32(sealed, secret.name);
  const size_t head = sealed.size();
  sealed.resize(head + packed.size() + kTag);
  crypto_aead_chacha20poly1305_ietf_encrypt(raw(sealed) + head, nullptr, raw(packed), packed.size(), raw(sealed), head, nullptr, nonce(sent++).data(),
                                            secret.sending.data());
  return sealed;
}

void Envelope::take(std::string_view bytes) {
  if (fault_ != Fault::None) return;
  taken.erase(0, std::exchange(read, 0));
  taken += bytes;
  if (!open()) greet();
}

std::optional<std::string> Envelope::next() {
  const std::string_view rest = std::string_view(taken).substr(read);
  if (!open() || fault_ != Fault::None || rest.size() < 4) return {};
  const size_t length = readUint32(rest);
  if (length < kLeast || length > kLeast + kLongest) {
    fail(Fault::Length);
    return std::nullopt;
  }
  if (rest.size() < 4 + length) return {};
  sealed_ = 4 + length;
  read += sealed_;
  std::optional<std::string> frame = unseal(rest.substr(0, sealed_));
  if (!frame) fail(Fault::Unpack);
  return frame;
}

std::optional<std::string> Envelope::unseal(std::string_view sealed) {
  const auto secret = std::ranges::find(secrets, readUint32(sealed.substr(4)), &Secret::name);
  if (secret == secrets.end()) return {};
  constexpr size_t head = 8;
  std::string packed(sealed.size() - head - kTag, '\0');
  if (crypto_aead_chacha20poly1305_ietf_decrypt(raw(packed), nullptr, nullptr, raw(sealed) + head, sealed.size() - head, raw(sealed), head,
                                                nonce(received++).data(), secret->receiving.data()) != 0)
    return {};
  if (side == Side::Server) current = static_cast<size_t>(secret - secrets.begin());
  return unpack(packed);
}

void Envelope::fail(Fault fault) {
  fault_ = fault;
  taken = {};
  read = 0;
}
