#pragma once
#include <string_view>
#include <vector>

inline constexpr int kRate = 32000;

// One note, from its first sample to where it has died away. All start softly enough not to crack.
struct Note {
  double hertz = 440, seconds = 0.5;                       // seconds: until it is let go; what is struck or plucked rings on
};
using Sound = std::vector<float>;                          // about -1 to 1
using Instrument = Sound (*)(Note);
Instrument instrument(std::string_view name);              // nothing for an unknown one
