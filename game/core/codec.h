#pragma once
#include <string>
#include <string_view>

// Scrambles what needn't be secret: each byte by one of the key, in turn. An empty key leaves it as it is.
namespace Codec {
std::string dataEncrypt(std::string data, std::string_view key);             // as Base64
std::string dataDecrypt(std::string data, std::string_view key);             // what the Base64 held
}  // namespace Codec
