#pragma once
#include <initializer_list>
#include <string>
#include <string_view>

#include "game/core/scope.h"
#include "game/ui/widget.h"

// What other players wrote, in the language of this one. Not every server offers that.
void setTranslateBtnVisible(std::initializer_list<Widget> buttons);   // only where it does
void doTranslate(Scope&, std::string_view text, std::function<void(const std::string& translated)> then);
