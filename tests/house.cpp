// What the sources themselves must keep to, so that a file is found where one looks for it.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>

#include "engine/usual.h"

namespace {

namespace fs = std::filesystem;

std::vector<fs::path> sources() {                          // of the game, beside the folder that this program was built in
  std::vector<fs::path> all;
  const fs::path root = fs::canonical("/proc/self/exe").parent_path().parent_path().parent_path() / "game";
  for (const auto& entry : fs::recursive_directory_iterator(root))
    if (entry.is_regular_file()) all.push_back(entry.path());
  return all;
}

std::string read(const fs::path& file) {
  std::ifstream stream(file);
  return {std::istreambuf_iterator<char>(stream), {}};
}

std::vector<std::smatch> matches(const std::string& text, const char* pattern) {
  const std::regex expression(pattern);
  return {std::sregex_iterator(text.begin(), text.end(), expression), {}};
}

int floorOf(const std::string& folder) {                   // features stand side by side, above all others
  static const std::vector<std::vector<std::string>> floors{
      {"core"}, {"config"}, {"ui"}, {"net"}, {"platform"}, {"player", "items", "state"}, {"shell"}, {"login"}, {"start"}, {"bars"}};
  const auto floor = std::ranges::find_if(floors, [&](const auto& folders) { return std::ranges::count(folders, folder) > 0; });
  return static_cast<int>(floor - floors.begin());
}

TEST(House, EachFloorKnowsOnlyThoseBeforeIt) {
  for (const fs::path& file : sources()) {
    const std::string text = read(file);
    for (const std::smatch& included : matches(text, "#include \"game/(\\w+)/"))
      EXPECT_LE(floorOf(included[1]), floorOf(file.parent_path().filename())) << file << " knows " << included[1];
  }
}

TEST(House, OnlyThePlayersFloorChangesHisState) {
  const int players = floorOf("player");
  for (const fs::path& file : sources())
    if (floorOf(file.parent_path().filename()) != players) EXPECT_EQ(read(file).find("player/kept.h"), std::string::npos) << file;
}

}  // namespace
