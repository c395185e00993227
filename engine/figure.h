#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/picture.h"
#include "engine/node.h"

constexpr Tint operator*(const Tint& a, const Tint& b) { return {a.red * b.red, a.green * b.green, a.blue * b.blue, a.alpha * b.alpha}; }

struct Pose {
  Point at, scale{1, 1};
  float turn = 0;                                          // degrees, clockwise
  Tint tint;
  Affine place() const;
};

struct Movement {
  enum class Way : uint8_t { Smooth, Even, Jump };
  struct Key {
    float time;
    Way way;
    Pose pose;
  };                                                       // time: 0 to 1, the whole length

  std::string name;
  float length = 1;                                        // seconds, never 0
  bool loops = false;                                      // then it goes from its last key back to the first
  std::vector<std::vector<Key>> keys;                      // by part
  std::vector<PicturePtr> pictures;                        // by part; nothing: a part that only carries others
  bool still() const;                                      // nothing moves
  Pose pose(size_t part, double time) const;               // how it differs from where the part rests
};

// What is known of an animation: its parts and how they move. All that show it share it. res/animations/table.json describes the data.
struct Figure {
  struct Part {
    std::string name, picture;                             // {name}, {look}, {movement} and what the stars of its name stood for: {1}, {2}
    int on;                                                // the part that carries it, always an earlier one; -1: none
    Point anchor;
    Size size;                                             // none: that of the picture
    bool upright;                                          // a word: never mirrored
    float rate;                                            // how often a second it moves; 0: at each update of the whole
    Pose rest;
  };
  std::string name, first;                                 // first: the movement that plays when none is named
  Size size;                                               // never 0, for others divide by it
  std::vector<Part> parts;
  const Movement& movement(std::string_view asked);        // lives as long as the figure

  static std::shared_ptr<Figure> of(std::string_view name);   // never nothing: what nobody has described is a box with its name
  static void forget(std::string_view name);
  static void forgetAll();

  std::vector<Movement> described;                         // their names may hold stars
  std::map<std::string, Movement, std::less<>> known;      // by the names that were asked for
};
