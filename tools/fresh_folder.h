#pragma once
#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>

#include "engine/data/files.h"

// Where tools write: they show and measure the package as it is, whatever has been played on this machine.
struct FreshFolder {
  std::string path = std::filesystem::temp_directory_path() / "kelvora-XXXXXX";
  FreshFolder() {
    if (!mkdtemp(path.data())) throw std::runtime_error("no folder can be made in " + path);
    Files::setWritable(path);
  }
  ~FreshFolder() { std::filesystem::remove_all(path); }
  FreshFolder(const FreshFolder&) = delete;
  FreshFolder& operator=(const FreshFolder&) = delete;
};
