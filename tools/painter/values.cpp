/*
 * Finds and fills the places in braces of a text. One search collects the names and defaults that
 * a text has; filling puts in values and hands what is more than a word to a small recursive
 * parser for sums. Filling doesn't apply defaults itself, so the caller must add them to the
 * values before.
 */
#include "tools/painter/values.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <stdexcept>

namespace {

// The cast is needed, since isalnum() is undefined for a negative char.
bool isName(char c) { return isalnum(static_cast<unsigned char>(c)) || c == '_'; }

// Sums of numbers and values, with the usual order and brackets.
class Sum {
 public:
  Sum(std::string_view text, const Values& given) : all(text), rest(text), values(given) {}

  double result() {
    const double number = sum();
    // Something left over, as in "w 8", is a mistake and not the end of the sum.
    if (!rest.empty()) wrong();
    return number;
  }

 private:
  [[noreturn]] void wrong() { throw std::runtime_error(fmt::format("can't work out {{{}}}", all)); }
  // Leading spaces go even where c doesn't follow, so factor() finds its word at the front.
  bool take(char c) {
    while (rest.starts_with(' ')) rest.remove_prefix(1);
    if (!rest.starts_with(c)) return false;
    rest.remove_prefix(1);
    return true;
  }
  double sum() {
    double number = product();
    while (true) {
      if (take('+'))
        number += product();
      else if (take('-'))
        number -= product();
      else
        return number;
    }
  }
  double product() {
    double number = factor();
    while (true) {
      if (take('*'))
        number *= factor();
      else if (take('/'))
        number /= factor();
      else
        return number;
    }
  }
  double factor() {
    if (take('-')) return -factor();
    if (take('(')) {
      const double number = sum();
      if (!take(')')) wrong();
      return number;
    }
    size_t end = 0;
    while (end < rest.size() && (isName(rest[end]) || rest[end] == '.')) end++;
    std::string_view word = rest.substr(0, end);
    rest.remove_prefix(end);
    // A named value stands in for the word and must be a number to its last character: "12px"
    // throws.
    if (const auto value = values.find(word); value != values.end()) word = value->second;
    double number = 0;
    const auto [stop, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    if (word.empty() || error != std::errc() || stop != word.data() + word.size()) wrong();
    return number;
  }

  std::string_view all, rest;
  const Values& values;
};

}  // namespace

std::string escaped(std::string_view text) {
  // Control characters are dropped, line breaks and tabs among them.
  std::string out;
  for (const char c : text) {
    if (c == '&')
      out += "&amp;";
    else if (c == '<')
      out += "&lt;";
    else if (c == '"')
      out += "&quot;";
    else if (static_cast<unsigned char>(c) >= ' ')
      out += c;
  }
  return out;
}

Places places(std::string_view text) {
  Places found;
  for (size_t open = text.find('{'); open != text.npos; open = text.find('{', open + 1)) {
    const std::string_view place = text.substr(open + 1, text.find('}', open) - open - 1);
    const size_t equals = place.find('=');
    // Of several defaults for a name the first holds.
    if (equals != place.npos) found.defaults.try_emplace(std::string(place.substr(0, equals)), place.substr(equals + 1));
    // Stops at the =, so a default adds no names. In {w-8} w is found, and 8 is passed over
    // because it begins with a digit.
    for (size_t at = 0, end = 0; at < std::min(place.size(), equals); at = end + 1) {
      for (end = at; end < place.size() && isName(place[end]);) end++;
      if (end > at && !isdigit(static_cast<unsigned char>(place[at]))) found.names.emplace(place.substr(at, end - at));
    }
  }
  return found;
}

std::string fill(std::string_view text, const Values& values) {
  std::string out;
  while (true) {
    const size_t open = text.find('{'), close = text.find('}', open);
    out += text.substr(0, open);
    if (open == text.npos) return out;
    if (close == text.npos) throw std::runtime_error("a { without its }");
    std::string_view place = text.substr(open + 1, close - open - 1);
    // The text moves on before the value is put in, so braces inside a value are not filled again.
    text.remove_prefix(close + 1);
    place = place.substr(0, place.find('='));
    // A lone word without a value throws as not given; the rest is a sum, written with six digits
    // at most: 10/4 gives 2.5 and 100/3 gives 33.3333.
    if (const auto value = values.find(place); value != values.end())
      out += value->second;
    else if (std::all_of(place.begin(), place.end(), isName))
      throw std::runtime_error(fmt::format("\"{}\" is not given", place));
    else
      out += fmt::format("{:.6g}", Sum(place, values).result());
  }
}
