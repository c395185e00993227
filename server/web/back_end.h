#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace server {

// The web back-end of the local game: what there is to update, the game servers, the notices, and where errors are reported.
// It answers this machine only, on threads of its own.
class WebBackEnd {
 public:
  struct Options {
    int port = 0;                                          // 0: any free one
    // What the version check meets: "none", "patches" (two packages), or one that is "cut", "damaged" or "escaping"; "package-2", an
    // installation package of mode 2, also "package-2-forced" and "package-2-patches"; "error-page", "refusal", "silence".
    std::string update = "none";
    std::string mainServer = "";                           // of the game, host and port, for the server list
    double secondsPerPatch = 0;                            // so that one can watch it
    double late = 0;                                       // seconds before each answer
    std::function<void(std::string_view text)> report{};   // hears each error report
  };
  explicit WebBackEnd(Options);                            // throws std::runtime_error when the port is taken
  ~WebBackEnd();
  std::string address() const;                             // "http://127.0.0.1:8600"
  void play(std::string_view update);                      // another case from now on
 private:
  struct Inside;
  std::unique_ptr<Inside> inside;
};

}  // namespace server
