#pragma once
#include <string_view>
#include <vector>

#include "engine/json.h"

// What the client asks of its host, "class.method(arguments)result".
// Android: S is a text, I a whole number, V nothing, & the callback. iOS: the names of the arguments, & before that of the callback,
// * for a record that brings its own; & as the result: the callback gets what the call returns. An empty text: this system isn't asked.
struct Operation {
  std::string_view name, android, ios;
  Json desktop{};                                          // goes to the callback at once, when there is one
};
const std::vector<Operation>& operations();
