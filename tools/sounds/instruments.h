#pragma once
#include <span>
#include <string_view>
#include <vector>

inline constexpr int kRate = 44100;                        // as engine/host/audio.cpp plays: from another rate, SDL makes pure tones rough

struct Note {
  double hertz = 440, seconds = 0.5;                       // seconds: until it is let go; what is struck or plucked rings on
  double force = 0.7;                                      // to 1: louder, and brighter
  double from = 0;                                         // the height it slides from; 0: none
};
using Sound = std::vector<float>;                          // about -1 to 1, from the first sample to where it has died away
using Phrase = std::span<const Note>;                      // one after the other

struct Instrument {
  Sound (*play)(Phrase) = nullptr;
  bool sings = false;                                      // a whole phrase in one breath or bow; the others play note by note
};
Instrument instrument(std::string_view name);              // plays nothing for an unknown one
