#pragma once
#include <map>
#include <set>
#include <string>
#include <string_view>

using Values = std::map<std::string, std::string, std::less<>>;

// Fills the places in braces of a text: {word} is a value, {w-8} a sum of values, {w=124} the same as {w}. Throws std::runtime_error with
// a sentence on an unknown value or a wrong sum.
std::string fill(std::string_view text, const Values&);

// The values that a text has places for. A default, {w=124}, holds in the whole text.
struct Places {
  std::set<std::string, std::less<>> names;
  Values defaults;
};
Places places(std::string_view text);

std::string escaped(std::string_view text);                // for XML
