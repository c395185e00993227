#pragma once
#include <atomic>
#include <cstdint>
#include <stop_token>
#include <string>

struct Trouble {
  std::string text{};                                      // "" when all is well
  bool ofDisk = false;                                     // it is full or can't be written, whatever the archive holds
};

inline constexpr uint64_t kMostBytes = 4ULL << 30;         // of an archive, and of what is in it

bool hasRoom(const std::string& folder, uint64_t bytes);   // on its disk, and some is left to others

// Unpacks a zip archive into an empty folder, and touches nothing outside of it. Safe on another thread.
Trouble unpack(const std::string& archive, const std::string& folder, const std::stop_token&, std::atomic<int>& percent);
