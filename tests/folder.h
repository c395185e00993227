/*
 * Gives a test an empty folder of its own and points `Files` at it for as long as the object
 * lives. `Files` is shared by the whole process, so two of these must not overlap.
 */
#pragma once
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>
#include <string_view>

#include "engine/data/files.h"
#include "engine/data/store.h"

// A folder that ends with its test. The package is looked for in "package", the client writes into "own".
struct TestFolder {
  std::string path = std::filesystem::temp_directory_path() / "kelvora-XXXXXX";
  TestFolder() {
    // `mkdtemp` writes the real name over the X's in `path`, so the paths below must be built
    // after it.
    if (!mkdtemp(path.data())) throw std::runtime_error("no folder for the test: " + path);
    Files::setPackage(path + "/package");
    Files::setWritable(path + "/own");
  }
  ~TestFolder() {
    std::filesystem::remove_all(path);
    Files::setPackage("");
    Files::setWritable("");
    // Reloaded after the paths are reset, so that values from this test's folder do not reach the
    // next test.
    store().reload();
    secrets().reload();
  }
  TestFolder(const TestFolder&) = delete;
  TestFolder& operator=(const TestFolder&) = delete;
  void put(std::string_view name, std::string_view content) const {
    const std::filesystem::path file = std::filesystem::path(path) / name;
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file, std::ios::binary) << content;
  }
  std::string get(std::string_view name) const {
    std::ifstream file(std::filesystem::path(path) / name, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
  }
};
