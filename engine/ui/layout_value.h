#pragma once
#include <fmt/format.h>

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/basics.h"

// What stands in a layout file, with its place: complaints name it.
struct Term {
  enum class Kind : uint8_t { Nothing, Flag, Number, Text, List, Map } kind = Kind::Nothing;
  bool flag = false;
  int line = 0;
  const std::string* file = nullptr;
  double number = 0;
  std::string text{};
  std::vector<std::string> names{};                        // of a map
  std::vector<Term> parts{};

  const Term* find(std::string_view name) const;
};
Term readTerm(const std::string& file, const std::string& text);   // nothing, with a complaint, when it is broken or nested too deep

struct Given;

// A term as it reads in its place. What is no number, flag or text is complained about and reads as 0, off or "".
class Value {
 public:
  Value() = default;
  Value(const Term&, const Given*);
  explicit operator bool() const { return term && term->kind != Term::Kind::Nothing; }
  bool is(Term::Kind kind) const { return term && term->kind == kind; }
  Value operator[](std::string_view name) const;
  std::vector<Value> list() const;                         // the parts of a list or map
  std::vector<std::pair<std::string_view, Value>> fields() const;
  Value within(Given& inner) const;                        // the same with more parameters

  double number() const;
  bool flag() const;
  std::string text() const;
  std::vector<float> numbers(size_t least, size_t most) const;   // a single one is a list of one
  Point point() const;                                     // a single number counts for both sides
  Insets insets() const;                                   // all sides; sideways and upright; or left, top, right, bottom
  std::vector<std::string> words() const;                  // "serif 26", and a number alone
  Color color() const;
  template <class T, size_t N> T one(const std::pair<std::string_view, T> (&choices)[N], const std::string& word) const;
  template <class T, size_t N> T one(const std::pair<std::string_view, T> (&choices)[N]) const { return one(choices, text()); }
  void complain(std::string_view what) const;

 private:
  const Term* term = nullptr;
  const Given* scope = nullptr;
};

// The parameters that "$name" stands for: of a fragment, or of one round of a "repeat".
struct Given {
  std::vector<std::pair<std::string_view, Value>> values{};
  const Given* outer = nullptr;
  const Value* find(std::string_view name) const;
};

namespace theme {
void setColor(std::string_view name, Color);
std::optional<Color> findColor(std::string_view name);     // of the theme, or "#8c2413"
}  // namespace theme

template <class T, size_t N> T Value::one(const std::pair<std::string_view, T> (&choices)[N], const std::string& word) const {
  std::string all;
  for (const auto& [name, choice] : choices) {
    if (name == word) return choice;
    all += all.empty() ? name : fmt::format(", {}", name);
  }
  complain(fmt::format("\"{}\" is none of: {}", word, all));
  return choices[0].second;
}
