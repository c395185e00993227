#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/node.h"

// The rows of a list, however many. Each has its child from the start, but only the first ones and those in sight are made. The others are blanks,
// as large as the first of their kind. Where rows find their own size all are made, for only then the ends of the list are known; but not thousands.
class Rows {
 public:
  static constexpr size_t kAtOnce = 30;                    // made wherever they are: short lists are whole from the start
  static constexpr size_t kMany = 250;                     // more are never made at once, whatever their sizes
  struct Source {                                          // rows count from 0
    size_t count = 0;
    std::function<std::string_view(size_t row)> kind;      // the name of its child, which serves any row of that kind
    std::function<NodePtr(size_t row)> make;
    std::function<void(const NodePtr& child, size_t row)> draw;   // sets all that a row of this kind may change; also later, and again
  };

  // Takes over the holder's children, but for those that stand "apart". Before: its rows until now, whose work ends.
  Rows(Node& holder, Source, const Rect& sight = {}, Rows* before = nullptr);
  void begin(const Rect& sight);                           // draws the first ones, and what is in sight; in points of the holder
  void see(const Rect& sight);
  void all();
  NodePtr at(size_t row);                                  // wherever it is; nothing where there is none
  void drawAgain();                                        // all that have been drawn
  bool complete() const { return left == 0; }
  void end();                                              // others take its place, perhaps while it draws
  static bool inSight(const Node& child, const Rect& sight);

 private:
  struct Kind {
    Size size;
    Slot slot;
    Point anchor;
  };
  bool stands(size_t row) const { return children[row]->parent() == holder; }
  NodePtr blank(size_t row);
  void put(size_t row, const NodePtr& child);
  void draw(std::vector<size_t> rows);

  Node* holder;
  std::shared_ptr<const Source> source;                    // nothing once others have taken its place
  std::vector<NodePtr> children;
  std::vector<bool> drawn;
  std::map<std::string, Kind, std::less<>> kinds;
  size_t left;                                             // that have not been drawn
  bool uneven = false;                                     // and not too many
};
