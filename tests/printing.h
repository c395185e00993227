#pragma once
#include <ostream>

#include "engine/json.h"

// A test that fails shows records as a text, not as bytes.
inline void PrintTo(const Json& value, std::ostream* out) { *out << value.write(); }
