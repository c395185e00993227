#include "engine/ui/layout_value.h"

#include <rapidjson/error/en.h>
#include <rapidjson/reader.h>

#include <charconv>
#include <map>

#include "engine/ui/layout.h"

namespace {

constexpr size_t kDeepest = 100;

// Builds the terms from the events of the parser. Lines are counted as it goes on.
class Builder {
 public:
  Builder(const std::string& ofFile, const std::string& whole, rapidjson::InsituStringStream& from) : file(ofFile), text(whole), stream(from) {}
  Term root;
  bool tooDeep = false;
  int line = 1;

  bool Null() { return add({}); }
  bool Bool(bool flag) { return add({.kind = Term::Kind::Flag, .flag = flag}); }
  bool Int(int number) { return Double(number); }
  bool Uint(unsigned number) { return Double(number); }
  bool Int64(int64_t number) { return Double(static_cast<double>(number)); }
  bool Uint64(uint64_t number) { return Double(static_cast<double>(number)); }
  bool Double(double number) { return add({.kind = Term::Kind::Number, .number = number}); }
  bool RawNumber(const char*, rapidjson::SizeType, bool) { return false; }
  bool String(const char* letters, rapidjson::SizeType length, bool) { return add({.kind = Term::Kind::Text, .text = std::string(letters, length)}); }
  bool Key(const char* letters, rapidjson::SizeType length, bool) {
    open.back()->names.emplace_back(letters, length);
    return true;
  }
  bool StartObject() { return begin(Term::Kind::Map); }
  bool StartArray() { return begin(Term::Kind::List); }
  bool EndObject(rapidjson::SizeType) { return end(); }
  bool EndArray(rapidjson::SizeType) { return end(); }

  int lineHere() {
    for (const size_t here = std::min(stream.Tell(), text.size()); counted < here; ++counted) line += text[counted] == '\n';
    return line;
  }

 private:
  bool add(Term term) {
    term.file = &file;
    term.line = lineHere();
    (open.empty() ? root : open.back()->parts.emplace_back()) = std::move(term);
    return true;
  }
  bool begin(Term::Kind kind) {
    tooDeep = open.size() >= kDeepest;
    if (tooDeep) return false;
    add({.kind = kind});
    open.push_back(open.empty() ? &root : &open.back()->parts.back());
    return true;
  }
  bool end() {
    open.pop_back();
    return true;
  }

  const std::string &file, &text;
  rapidjson::InsituStringStream& stream;
  std::vector<Term*> open;                                 // a list grows only at its end, below which nothing is open then
  size_t counted = 0;
};

bool isLetter(char sign) { return (sign >= 'a' && sign <= 'z') || (sign >= 'A' && sign <= 'Z'); }

std::string_view parameterIn(std::string_view text) {      // after a "$"
  size_t length = 0;
  while (length < text.size() && isLetter(text[length])) ++length;
  return text.substr(0, length);
}

std::map<std::string, Color, std::less<>>& colors() {
  static std::map<std::string, Color, std::less<>> all;
  return all;
}

}  // namespace

const Term* Term::find(std::string_view name) const {
  for (size_t i = 0; i < names.size(); ++i)
    if (names[i] == name) return &parts[i];
  return nullptr;
}

Term readTerm(const std::string& file, const std::string& text) {
  std::string read = text;                                 // is written over while it is read
  if (read.starts_with("\xef\xbb\xbf")) read.replace(0, 3, 3, ' ');   // a mark that some editors leave
  rapidjson::InsituStringStream stream(read.data());
  Builder builder(file, text, stream);
  rapidjson::Reader reader;
  constexpr unsigned kHow = rapidjson::kParseInsituFlag | rapidjson::kParseCommentsFlag | rapidjson::kParseTrailingCommasFlag;
  const auto result = reader.Parse<kHow>(stream, builder);
  if (result && builder.root.kind == Term::Kind::Map) return std::move(builder.root);
  const char* const wrong = result ? "a map is wanted here" : builder.tooDeep ? "nested too deep" : rapidjson::GetParseError_En(result.Code());
  layouts::complain(file, builder.lineHere(), wrong);
  return {};
}

const Value* Given::find(std::string_view name) const {
  for (const Given* scope = this; scope; scope = scope->outer)
    for (const auto& [known, value] : scope->values)
      if (known == name) return &value;
  return nullptr;
}

Value::Value(const Term& here, const Given* around) : term(&here), scope(around) {
  if (here.kind != Term::Kind::Text || here.text.size() < 2 || here.text[0] != '$') return;
  const std::string_view name = parameterIn(std::string_view(here.text).substr(1));
  if (name.empty() || name.size() + 1 < here.text.size()) return;
  if (const Value* found = scope ? scope->find(name) : nullptr) *this = Value(*found);
}

Value Value::operator[](std::string_view name) const {
  const Term* found = term ? term->find(name) : nullptr;
  return found ? Value(*found, scope) : Value();
}

std::vector<Value> Value::list() const {
  std::vector<Value> all;
  if (term)
    for (const Term& part : term->parts) all.emplace_back(part, scope);
  return all;
}

std::vector<std::pair<std::string_view, Value>> Value::fields() const {
  std::vector<std::pair<std::string_view, Value>> all;
  if (term)
    for (size_t i = 0; i < term->names.size(); ++i) all.emplace_back(term->names[i], Value(term->parts[i], scope));
  return all;
}

Value Value::within(Given& inner) const {
  inner.outer = scope;
  return term ? Value(*term, &inner) : Value();
}

void Value::complain(std::string_view what) const {
  static const std::string nowhere = "?";
  layouts::complain(term && term->file ? *term->file : nowhere, term ? term->line : 0, what);
}

double Value::number() const {
  if (!is(Term::Kind::Number)) complain("a number is wanted here");
  return term ? term->number : 0;
}

bool Value::flag() const {
  if (!is(Term::Kind::Flag)) complain("true or false is wanted here");
  return term && term->flag;
}

std::string Value::text() const {
  if (is(Term::Kind::Number)) return fmt::format("{}", term->number);
  if (!is(Term::Kind::Text)) {
    complain("a text is wanted here");
    return {};
  }
  std::string filled;
  const std::string_view all = term->text;
  for (size_t at = 0; at < all.size();) {
    const std::string_view name = all[at] == '$' ? parameterIn(all.substr(at + 1)) : std::string_view();
    if (name.empty()) {
      filled += all[at++];
      continue;
    }
    const Value* found = scope ? scope->find(name) : nullptr;
    if (found)
      filled += found->text();
    else
      complain(fmt::format("nothing here is called ${}", name));
    at += 1 + name.size();
  }
  return filled;
}

std::vector<float> Value::numbers(size_t least, size_t most) const {
  if (is(Term::Kind::Number) && least == 1) return {static_cast<float>(number())};
  std::vector<float> all;
  for (const Value& part : list()) all.push_back(static_cast<float>(part.number()));
  if (!is(Term::Kind::List) || all.size() < least || all.size() > most) {
    complain(least == most ? fmt::format("{} numbers are wanted here", most) : fmt::format("{} to {} numbers are wanted here", least, most));
    all.resize(std::max<size_t>(least, 1));
  }
  return all;
}

Point Value::point() const {
  const std::vector<float> both = numbers(1, 2);
  return {both.front(), both.back()};
}

Insets Value::insets() const {
  const std::vector<float> all = numbers(1, 4);
  if (all.size() == 4) return {all[0], all[1], all[2], all[3]};
  if (all.size() == 3) complain("1, 2 or 4 numbers are wanted here");
  return {all.front(), all.back(), all.front(), all.back()};
}

std::vector<std::string> Value::words() const {
  std::vector<std::string> all;
  const std::string whole = text();
  for (size_t at = 0; at < whole.size();) {
    const size_t end = std::min(whole.find(' ', at), whole.size());
    if (end > at) all.push_back(whole.substr(at, end - at));
    at = end + 1;
  }
  return all;
}

Color Value::color() const {
  const std::string name = text();
  const std::optional<Color> found = theme::findColor(name);
  if (!found) complain(fmt::format("no colour is called \"{}\"", name));
  return found.value_or(kWhite);
}

void theme::setColor(std::string_view name, Color color) { colors().insert_or_assign(std::string(name), color); }

std::optional<Color> theme::findColor(std::string_view name) {
  if (const auto known = colors().find(name); known != colors().end()) return known->second;
  uint32_t all = 0;
  if (name.size() != 7 || name[0] != '#' || std::from_chars(name.data() + 1, name.data() + 7, all, 16).ptr != name.data() + 7) return {};
  return Color{static_cast<uint8_t>(all >> 16), static_cast<uint8_t>(all >> 8), static_cast<uint8_t>(all)};
}
