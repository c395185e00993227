#pragma once
#include <span>
#include <vector>

#include "engine/node.h"
#include "engine/ui/layout_value.h"

// The kinds of widgets that layouts are made of, and the words that set what they show.
struct Kind {
  std::string_view name;
  NodePtr (*make)();
  bool holds = false;                                      // without a size or a place of its own it takes the room of its parent
};
std::span<const Kind> kinds();

namespace layouts {
std::string translated(const std::string&);
}

// What is said about one widget: by its kind's style, by its own styles, by itself. The last word counts; of a text, each adds to those before.
class Words {
 public:
  void set(std::string_view name, const Value& value);
  void set(const Words& others);
  const Value* find(std::string_view name) const;
  Value take(std::string_view name);                       // nothing when it isn't said
  void apply(Node&, std::string_view kind);                // complains about what the kind doesn't know

 private:
  struct Word {
    std::string_view name;
    Value value;
  };
  std::vector<Word> all;
};
