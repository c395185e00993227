#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/node.h"

// Screens and cells as short text files, res/layouts/<feature>/<Name>.json; layouts.md beside this file describes the language.
namespace layouts {
NodePtr make(std::string_view name);                       // a copy; where a layout is missing or wrong, a red box says so
void setStyle(Node&, std::string_view name);               // one of the theme, for what changes its look while it runs; its size stays
std::vector<std::string> names();
void setTranslation(std::function<std::string(std::string_view)>);   // of texts, titles and placeholders; once for each in a layout
void forget();                                             // reads all files anew: for another language, after a patch

void complain(std::string_view file, int line, std::string_view what);
const std::vector<std::string>& complaints();              // "Storage.json:12: ...", since the last forget()
}  // namespace layouts
