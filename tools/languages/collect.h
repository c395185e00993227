#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/json.h"

// Every Chinese text that a player may read, with the place where it stands first, as "game/mail/letter.cpp:66": those of the code and layouts below
// a folder, and of the configuration. Nobody reads what the engine and the tools of developers have, nor what a line marks as "not translated".
using FoundTexts = std::map<std::string, std::string>;
FoundTexts collectTexts(const std::string& root, const std::string& database);
void addCode(FoundTexts&, std::string_view code, const std::string& file);

struct Compared {
  std::vector<std::string> lacking, needless;              // what a table has to say; what of it no text asks for any longer
};
Compared compare(const FoundTexts&, const Json& table);
