#pragma once
#include <functional>
#include <string>

// An order that developers type into a console, "show Shop [1]". It enters itself beside what it is about:
// const ConsoleOrder entry{"show", "NAME [json]", [](const std::string& name, const std::string& rest, const Print& print) { ... }};
using Print = std::function<void(const std::string&)>;
struct ConsoleOrder {
  using Run = void (*)(const std::string& name, const std::string& rest, const Print&);   // throws what is wrong with the line
  ConsoleOrder(const char* word, const char* form, Run);   // form: what follows the word; it may be left out where that begins with "["
};
[[noreturn]] void refuseOrder(const char* why, const std::string& what);
void runOrder(std::string line, const Print&);             // an empty one is none
void giveOrder(const std::string& line);                   // the same; toasts tell what comes of it, also what is wrong
