/*
 * Keeps a list of screens sorted by name, which each screen joins as it is constructed and find()
 * searches. The list holds bare pointers, so a screen must outlive its use.
 */
#include "engine/named_screen.h"

#include <algorithm>
#include <string_view>

namespace {
std::vector<const NamedScreen*>& entries() {
  // Made on first call, so screens that are globals of other files can enter whatever the order of
  // initialisation.
  static std::vector<const NamedScreen*> all;
  return all;
}
}  // namespace

NamedScreen::NamedScreen(const char* itsName, Fn itsShow, double itsSeconds) : name(itsName), show(std::move(itsShow)), seconds(itsSeconds) {
  const auto after =
      std::ranges::upper_bound(entries(), std::string_view(name), {}, [](const NamedScreen* screen) { return std::string_view(screen->name); });
  entries().insert(after, this);
}

const std::vector<const NamedScreen*>& NamedScreen::all() { return entries(); }

const NamedScreen* NamedScreen::find(std::string_view name) {
  const auto found = std::ranges::find(entries(), name, [](const NamedScreen* screen) { return std::string_view(screen->name); });
  return found == entries().end() ? nullptr : *found;
}
