#pragma once
#include <string>

#include "engine/json.h"

// The server sends its sentences as a number and arguments, [1004, {"type": 3, "uname": "云长"}, ...]. The client has the words.
namespace ConfigData {
std::string getAnnouncementString(int64_t sentence);       // with its places still open; "" for one that nobody knows
std::string decodeSvcMsg(std::string_view text);           // any other text stays as it is
std::string decodeSvcMsgWithoutDecode(const Json& message);
}  // namespace ConfigData
