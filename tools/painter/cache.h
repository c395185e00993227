#pragma once
#include <atomic>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

// Keeps what is costly to make, beside what the compiler cache keeps: for all folders, until nobody has asked for it in a month. A key
// names all that decides the data, so they can be missing but never wrong. Where nothing can be written, nothing is kept.
class Cache {
 public:
  Cache();
  ~Cache();
  std::optional<std::string> find(std::string_view key) const;
  void keep(std::string_view key, std::string_view data);

 private:
  std::filesystem::path folder;
  std::atomic<bool> grown = false;
};
