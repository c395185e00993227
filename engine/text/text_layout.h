#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/basics.h"
#include "engine/node.h"
#include "engine/text/font.h"

class Canvas;

// A run of a text: letters of one look, or a node that stands in the line.
struct TextRun {
  std::string text{};
  TextStyle style{};
  int64_t tag = 0;                                         // links, and runs to find again
  NodePtr node{};
  Size nodeSize{};                                         // the room the node takes, whatever its scale
};

enum class Align : uint8_t { Left, Middle, Right };

// The one text layouter: labels, rich texts, chat and tips are all laid out here.
// Breaks come before the element that would pass the width; an exact fit stays. Chinese breaks anywhere, an ASCII word stays whole
// unless it is longer than a line, a space stays at its line's end. A line is as high as its tallest element; all share its middle.
class TextLayout {
 public:
  struct Options { float width = 0; Align align = Align::Left; float lineSpace = 0; };   // width 0: one line as long as its text
  void set(std::vector<TextRun>, const Options&);
  Size size() const { return size_; }
  int lines() const;
  bool cut() const;                                        // a word had to be broken

  struct Sign { int run, line; int first, bytes; Rect box; };   // one character: where it stands, from the upper left corner, y downwards
  const std::vector<Sign>& signs() const { return signs_; }
  const std::vector<TextRun>& runs() const { return runs_; }
  const Sign* signAt(Point) const;                         // nothing between the lines
  void draw(Canvas&, Point upperLeft) const;               // letters only; nodes are children of their text

 private:
  std::vector<TextRun> runs_;
  std::vector<Sign> signs_;
  Size size_;
  struct Glyph;
  std::vector<Glyph> glyphs;
};
std::string validText(std::string_view bytes);             // broken UTF-8 becomes signs that can be drawn
