#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/basics.h"

// Fetches a zip archive and unpacks it into a folder of the client: aside first, then file by file into place.
class Download {
 public:
  enum class Error { File, Network, NoNewVersion, Unpack, Http };
  struct Events {
    std::function<void(double percent)> progress{};        // from 100 to 200 it is being unpacked
    Fn success{};                                          // either this or an error comes, once
    std::function<void(Error)> error{};
  };
  Download(const std::string& address, std::string_view folder, Events);   // starts; the events come in later updates
  ~Download();                                             // stops it, also from inside an event
  Download(const Download&) = delete;
  Download& operator=(const Download&) = delete;
  const std::string& log() const;                          // what happened, for a report

  static void removeLeft(std::string_view folder);         // beside it, by a run that was killed
  static void update();                                    // all of them go on; Http::update() calls it
 private:
  struct Inside;
  static std::vector<std::weak_ptr<Inside>> active;
  std::shared_ptr<Inside> inside;
};
