#pragma once
#include <string>

// Brings the configuration up to the client's version: SQL files of the patch folder, "1.8.22.sql", in order, each whole or not at all.
namespace DBHotUpdate {
struct Versions {
  std::string installed{}, current{};
};
// The key unscrambles files that need it. Says what to tell the player when it went wrong, else nothing.
std::string updateDataBase(const Versions&, const std::string& key);
void deleteDataBaseDir();                                  // where old clients had their database
}  // namespace DBHotUpdate
