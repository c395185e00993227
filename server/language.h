#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

namespace server {

enum class Letters { AsWritten, AnyCase };

// The local game speaks Chinese. Each client hears it in the language that it has sent at the login: all texts are translated where they go out.
// What needs a word for that is below.
class Language {
 public:
  explicit Language(const std::string& code = "");         // "en_us"; one that has no table hears Chinese
  ~Language();
  std::string speak(std::string_view answer);              // a text, or JSON with texts in it

 private:
  struct Table;
  static const Table* tableOf(const std::string& code);
  std::string inside(std::string_view json);
  std::string translated(const std::string& text);
  std::string found(const std::string& text);
  const Table* table;
  std::unordered_map<std::string, std::string> known;      // what it has said already
  size_t effort = 0;                                       // bytes that may still be searched for sentences: each can stand in another

  friend bool isCalled(std::string_view name, std::string_view heard, Letters);
};

std::string written(std::string_view text);                // by a player: no language changes it
bool isName(std::string_view text);                        // one that clients let a player give
std::string joined(std::string_view first, std::string_view second);   // a word of two pieces, each of which is translated
bool isCalled(std::string_view name, std::string_view heard, Letters = Letters::AsWritten);   // by who may have read it in another language

}  // namespace server
