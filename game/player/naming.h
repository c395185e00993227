#pragma once
#include <string_view>

inline constexpr std::string_view kNotInNames = "@\\/?!&<>^$'\",| ";      // most of them part the fields of rows

// A name costs cards, or gold in their place.
inline constexpr int kNameCard = 14005;
enum class NamePaid { Cards = 1, Gold = 2 };               // as the server counts them
