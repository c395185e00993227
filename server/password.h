#pragma once
#include <string>

namespace server {

// Passwords are only kept sealed: so one can be compared, but never read.
std::string sealed(const std::string& password);
bool opens(const std::string& seal, const std::string& password);

}  // namespace server
