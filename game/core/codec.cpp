#include "game/core/codec.h"

#include <sodium.h>

std::string Codec::dataDecrypt(std::string data, std::string_view key) {
  for (size_t i = 0; i < data.size() && !key.empty(); ++i) data[i] = static_cast<char>(data[i] ^ key[i % key.size()]);
  return data;
}

std::string Codec::dataEncrypt(std::string data, std::string_view key) {
  const std::string bytes = dataDecrypt(std::move(data), key);
  std::string text(sodium_base64_encoded_len(bytes.size(), sodium_base64_VARIANT_ORIGINAL), 0);
  sodium_bin2base64(text.data(), text.size(), reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), sodium_base64_VARIANT_ORIGINAL);
  text.pop_back();                                         // the zero at its end
  return text;
}
