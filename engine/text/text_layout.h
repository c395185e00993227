#pragma once
#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "engine/basics.h"
#include "engine/node.h"
#include "engine/text/font.h"

class Canvas;
struct GlyphImage;

// A run of a text: letters of one look, or a node that stands in the line.
struct TextRun {
  std::string text{};
  TextStyle style{};
  int64_t tag = 0;                                         // links, and runs to find again
  NodePtr node{};
  Size nodeSize{};                                         // the room the node takes, whatever its scale
};

enum class Align : uint8_t { Left, Middle, Right, Bottom = Left, Top = Right };
constexpr float shareBefore(Align align) {                 // of the room that is left: what lies at the left of the text, or below it
  return align == Align::Left ? 0 : align == Align::Middle ? 0.5f : 1;
}

// The one text layouter: labels, rich texts, chat and tips are all laid out here.
// Breaks come before the element that would pass the width; an exact fit stays. Chinese breaks anywhere, an ASCII word stays whole
// unless it is longer than a line, a space stays at its line's end. A line is as high as its tallest element; all share its middle.
class TextLayout {
 public:
  struct Options {
    float width = 0;
    Align align = Align::Left;
    float lineSpace = 0;
    bool downwards = false;                                // in columns, the first one at the right; width is then the height that they have
  };                                                       // width 0: one line as long as its text
  void set(std::vector<TextRun>, const Options&);
  Size size() const { return size_; }
  int lines() const { return lines_; }
  bool cutsWord() const { return cutsWord_; }              // one is longer than a line

  struct Sign {
    int run = 0, line = 0, first = 0, bytes = 0;
    Rect box{};
  };                                                       // one character; its box from the upper left corner, y downwards
  const std::vector<Sign>& signs() const { return signs_; }
  const std::vector<TextRun>& runs() const { return runs_; }
  std::string_view text(const Sign& sign) const { return std::string_view(runs_[sign.run].text).substr(sign.first, sign.bytes); }
  const Sign* signAt(Point) const;                         // nothing between the lines

  struct Shown {                                           // of the signs; the last ones fade in, over so many of them
    float count, soft;
    float at(int sign) const { return std::clamp((count - static_cast<float>(sign)) / soft, 0.f, 1.f); }
  };
  void draw(Canvas&, Point upperLeft, Shown = {1e9f, 1}) const;   // letters only; nodes are children of their text
  void underline(Canvas&, Point upperLeft, int sign, float alpha = 1) const;

 private:
  struct Glyph {
    uint32_t glyph = 0;
    uint16_t face = 0;
    int sign = 0;
    Point pen{};                                           // from the left end of its sign's base line
    mutable const GlyphImage *image = nullptr, *outline = nullptr;
  };
  void measure(int run);
  size_t measureShaped(int run, size_t at);
  int count() const { return static_cast<int>(signs_.size()); }
  void breakLines(const Options&);
  void breakColumns(const Options&);
  bool inWord(const Sign&) const;
  bool endsPhrase(const Sign&) const;                      // never the first of a line
  bool beginsPhrase(const Sign&) const;                    // never the last of one
  bool isOneOf(const Sign&, std::string_view marks) const;
  bool endsLine(const Sign& sign) const { return text(sign) == "\n"; }
  void findImages(float pixels) const;
  float sizeOfImages(float scale) const;                   // the scale that letters are made for, when they are drawn at this one

  std::vector<TextRun> runs_;
  std::vector<Sign> signs_;
  std::vector<Glyph> glyphs;
  Size size_;
  int lines_ = 0;
  bool cutsWord_ = false;
  mutable float madeFor = 0;                               // pixels for a point
  mutable float drawnAt = 0;                               // the scale of the last drawing
  mutable bool rested = true;                              // and whether the one before it had the same
  mutable uint32_t age = 0;
};
float lineHeight(const TextStyle&);
