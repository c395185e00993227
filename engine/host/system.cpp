#include "engine/host/system.h"

#include <SDL.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <cctype>
#include <cstdlib>
#include <memory>
#include <thread>

#include "engine/log.h"

namespace {
std::string small(std::string_view text) {
  std::string result(text);
  for (char& letter : result) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
  return result;
}

std::string systemKind() {
  const char* const set = std::getenv("KELVORA_SYSTEM");
  return small(set && *set ? set : SDL_GetPlatform());
}

std::string systemLanguage() {
  SDL_Locale* const all = SDL_GetPreferredLocales();
  std::string language;
  if (all && all->language) language = all->language;
  if (all && all->country) language.append("_").append(all->country);
  SDL_free(all);
  return small(language);
}

// Without a shell. SDL would call it a success when nothing can open it. It may take as long as the browser runs, so nobody waits here.
Opening browse(std::string address) {
  char name[] = "xdg-open";
  char* const arguments[] = {name, address.data(), nullptr};
  pid_t opener = 0;
  if (posix_spawnp(&opener, name, nullptr, nullptr, arguments, environ) != 0) return [] { return false; };
  enum { Running, Opened, Failed };
  const auto state = std::make_shared<std::atomic<int>>(Running);
  std::thread([opener, state] {
    int status = 0;
    const bool ended = waitpid(opener, &status, 0) == opener;
    *state = ended && WIFEXITED(status) && WEXITSTATUS(status) == 0 ? Opened : Failed;
  }).detach();
  return [state] { return *state == Running ? std::nullopt : std::optional(*state == Opened); };
}

Opening openAddress(const std::string& address) {
  const std::string safe = webAddress(address);
  if (!safe.empty()) return browse(safe);
  Log::info("can't open the address {}", address);
  return [] { return false; };
}

std::string clipboardText() {
  char* const text = SDL_GetClipboardText();
  std::string result = text ? text : "";
  SDL_free(text);
  return result;
}
}  // namespace

Machine& machine() {
  static Machine one{systemKind(),
                     systemLanguage(),
                     SDL_GetSystemRAM(),
                     openAddress,
                     clipboardText,
                     [](const std::string& text) { SDL_SetClipboardText(text.c_str()); },
                     {}};
  return one;
}

Json Machine::ask(std::string_view operation, const Json& arguments) const {
  const auto found = operations.find(operation);
  return found == operations.end() ? Json() : found->second(arguments);
}

std::string escaped(std::string_view text, std::string_view plain) {
  std::string result;
  for (const char letter : text) {
    const auto byte = static_cast<unsigned char>(letter);
    if ((byte < 128 && std::isalnum(byte)) || plain.find(letter) != std::string_view::npos)
      result += letter;
    else
      result += fmt::format("%{:02X}", byte);
  }
  return result;
}

std::string webAddress(std::string_view text) {
  const std::string start = small(text.substr(0, 8));
  return start.starts_with("http://") || start == "https://" ? escaped(text, "-._~:/?#[]@!&*+,;=%") : "";
}
