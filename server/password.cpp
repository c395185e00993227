#include "server/password.h"

#include <sodium.h>

namespace server {

std::string sealed(const std::string& password) {
  std::array<char, crypto_pwhash_STRBYTES> hash;
  if (crypto_pwhash_str(hash.data(), password.data(), password.size(), crypto_pwhash_OPSLIMIT_INTERACTIVE, crypto_pwhash_MEMLIMIT_INTERACTIVE) != 0)
    throw std::bad_alloc();
  return hash.data();
}

bool opens(const std::string& seal, const std::string& password) {
  return crypto_pwhash_str_verify(seal.c_str(), password.data(), password.size()) == 0;
}

}  // namespace server
