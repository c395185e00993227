#pragma once
#include <atomic>
#include <stop_token>
#include <string>

// Unpacks a zip archive into an empty folder, and touches nothing outside of it. Safe on another thread.
// Gives "" when all is there, else what was wrong.
std::string unpack(const std::string& archive, const std::string& folder, const std::stop_token&, std::atomic<int>& percent);
