#pragma once
#include <functional>

#include "game/core/scope.h"
#include "game/ui/widget.h"

// The menu at the left edge of the map. One of its pages shows at a time.
namespace LeftMenu {
enum class Page { Main, Heroes, Wars };
void turnTo(Page);                                         // it slides in when the other one has gone
void call(Page, bool on);                                  // the tag on the way to it rocks while there is something to see
}  // namespace LeftMenu

// Each page enters itself, with its layout. make() answers with what to do whenever it slides in.
struct LeftPage {
  using Make = std::function<Fn(const Widget& page, Scope& life)>;
  LeftPage(LeftMenu::Page, const char* layout, Make);
};
