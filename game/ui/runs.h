#pragma once
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "engine/text/text_layout.h"
#include "game/core/texts.h"
#include "game/ui/widget.h"

// A piece of a text in a look of its own: letters, or a picture or animation that stands in the line.
struct Run {
  std::string text{};
  Color color = kBlack;
  float size = 25;
  Color outline = kBlack;
  float outlineWidth = 0;
  NodePtr node{};
  Fn tap{};                                                // makes it a link, which is underlined
  std::function<bool()> takes{};                           // asked at each press; without it the link takes all
};
using Runs = std::vector<Run>;

Runs operator+(Runs, const Runs&);
Run RTE(std::string_view text, float size = 25, Color = kBlack, Color outline = kBlack, float outlineWidth = 0);
Run RIE(std::string_view picture, float scale = 1);
Run RIE(std::string_view picture, Size);
Run RAE(std::string_view animation, float scale, std::string_view movement = {}, Point anchor = {});   // playing

// Translates, splits at "|", colours by position, and only then fills in the values: a player's name can never become markup.
Runs runs(std::string_view source, std::initializer_list<Color> = {}, std::initializer_list<Json> values = {}, float size = 25);

// The same, but what stands at the places has a look of its own, and may be a picture or a link: placed("{1}进攻{2}", {ink}, {who, whom}).
Runs placed(std::string_view source, std::initializer_list<Color>, const std::vector<Runs>& values, float size = 25);

// Where a text stands in its panel, from 0 to 1: left or bottom, middle, right or top.
struct Stand {
  float x = 0, y = 1;
  bool shrink = true;                                      // smaller letters when it needs more room than there is, not below 16
  float lineSpace = 0;
  Align lines = Align::Left;                               // to each other, in the text
};
inline constexpr Stand kCentred{0.5f, 0.5f}, kLeft{0, 0.5f}, kRight{1, 0.5f}, kTopLeft{};
inline constexpr Stand kCentredLines{.x = 0.5f, .y = 0.5f, .lines = Align::Middle};   // for few lines; more are easier to read with an edge
class RichText;
std::shared_ptr<RichText> write(Widget panel, const Runs&, Stand = kTopLeft);   // in place of what was written there before
std::shared_ptr<RichText> writeScrolling(Widget scroll, const Runs&);   // as high as it needs
Size textSize(const Runs&, float width, float lineSpace = 0);   // what it takes, before anything is made
Runs oneLine(const Runs&, float width);                    // as much as fits, and "..."
std::vector<TextRun> textRuns(const Runs&);                // for RichText; the links are write()'s
std::string plain(const Runs&);
