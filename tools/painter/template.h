#pragma once
#include <map>
#include <string>
#include <string_view>

// Fills the places in braces of a template or a name: {word} is a value, {w-8} a sum of values, and {w=124} a value with its
// default, which holds in the whole text. Throws std::runtime_error with a sentence on an unknown value or a wrong sum.
using Values = std::map<std::string, std::string, std::less<>>;
std::string fill(std::string_view text, Values&);
std::string escaped(std::string_view text);  // for XML
