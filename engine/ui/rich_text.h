#pragma once
#include <map>

#include "engine/text/text_node.h"

// Runs of letters in many looks, and nodes that stand in the lines and live on there. Its text begins at the upper left corner.
class RichText : public TextNode {
 public:
  explicit RichText(std::vector<TextRun> = {});
  const std::vector<TextRun>& runs() const;
  void setRuns(std::vector<TextRun>);
  void shrink(float by, float least);                      // its letters, but none below that size
  void addRun(TextRun);                                    // a node without nodeSize takes the room it covers
  void insertRun(size_t at, TextRun);
  TextRun takeRun(size_t at);                              // its node leaves the text with it

  // Signs are counted from 0, over all runs.
  struct Part {
    int first = 0, count = 0;
  };
  Part partOf(int64_t tag) const;                          // from the first sign of its runs to the last
  Part line(int number) const;                             // from 0; nothing beyond the last one
  std::vector<Part> places(std::string_view text) const;   // wherever it stands, also across runs and overlapping
  void underline(Part);                                    // in the colour of its letters, until the runs change
  void setShown(float count, float soft = 1);              // for typing; the last ones fade in, over so many signs
  void type(double perSecond = 15, std::function<void(int sign)> each = {});   // one after the other, unless it types already; each: as it begins
  bool types() const { return typing != 0; }
  void stopTyping();                                       // all of it shows, as after new runs
  void setDownwards(bool);                                 // in columns from the right to the left, as high as its box

  // Acts when the finger lifts, wherever it is then. takes: asked at the press, else the touch goes on to what lies below.
  void onLink(int64_t tag, Fn act, std::function<bool()> takes = {});

 protected:
  RichText(const RichText&);
  NodePtr clone() const override { return NodePtr(new RichText(*this)); }
  void lay(TextLayout&, Size box) const override;
  void arrange() override;
  void draw(Canvas&) override;

 private:
  struct Link {
    Fn act;
    std::function<bool()> takes;
  };
  void runsChanged();
  bool press(Point);

  mutable std::vector<TextRun> runs_;
  mutable std::vector<std::pair<size_t, size_t>> copied;   // of a fresh copy: which run's node is which child
  std::vector<Part> underlined;
  Own<std::map<int64_t, Link>> links;
  int64_t pressed = 0;
  ActionId typing = 0;
  bool downwards = false;
};
