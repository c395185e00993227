#pragma once
#include <string>

#include "game/core/scope.h"

// Questions to the web back-end. Whoever waits is told so after 2 seconds; when no answer comes, he may try again or leave.
namespace CommandPhp {
struct Way {
  bool noShowLoading = false, blockTouch = false;
};
using OnText = std::function<void(const std::string& reply)>;
void send(Scope&, const std::string& address, OnText, Way = {});
void sendErrorLog(const std::string& text, Fn delivered = {});
void sendIpv6Report(std::string_view isConnected, std::string_view details);   // "failure": there is no way to the game server
void setUinfo(int64_t sid, int64_t uid);                   // who plays where, for the error reports; 0 at logout
}  // namespace CommandPhp
