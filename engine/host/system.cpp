#include "engine/host/system.h"

#include <SDL.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cctype>
#include <chrono>
#include <cstdlib>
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

// Without a shell. SDL would call it a success when nothing can open it.
bool browse(std::string address) {
  constexpr auto kStep = std::chrono::milliseconds(10);
  constexpr int kSteps = 100;                              // who takes longer has found a browser
  char name[] = "xdg-open";
  char* const arguments[] = {name, address.data(), nullptr};
  pid_t opener = 0;
  if (posix_spawnp(&opener, name, nullptr, nullptr, arguments, environ) != 0) return false;
  for (int step = 0; step < kSteps; ++step) {
    int status = 0;
    if (waitpid(opener, &status, WNOHANG) != 0) return WIFEXITED(status) && WEXITSTATUS(status) == 0;
    std::this_thread::sleep_for(kStep);
  }
  std::thread([opener] { waitpid(opener, nullptr, 0); }).detach();
  return true;
}

bool openAddress(const std::string& address) {
  const std::string safe = webAddress(address);
  if (!safe.empty() && browse(safe)) return true;
  Log::info("can't open the address {}", address);
  return false;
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
