/*
 * Finds translations by their source text and puts values into numbered places. tr, trDb and
 * CommonUtil::trasnlateSvcStr all end in trList, which looks up the table, cuts off a mark and
 * then fills in the values; the latter two first take key and arguments out of a server's text. A
 * source without translation is shown as it is, and if it looks Chinese it is noted in lacks until
 * the next load.
 */
#include "game/core/texts.h"

#include <charconv>

#include "engine/data/files.h"
#include "game/core/rows.h"

namespace {

std::unordered_map<std::string, std::string>& table() {
  static std::unordered_map<std::string, std::string> all;
  return all;
}

int loads = 0;
std::set<std::string, std::less<>> lacks;

// Looks at UTF-8 bytes: from 0xe3 on they lead signs from U+3000 upwards, which takes in Chinese
// but other scripts and emoji too. Latin and Cyrillic stay below.
bool isChinese(std::string_view text) {                    // else it needs no translation
  return std::ranges::any_of(text, [](char letter) { return static_cast<uint8_t>(letter) >= 0xe3; });
}

constexpr std::string_view kOpen = "\u3014", kClose = "\u3015";

// One of our own, "装备〔gear〕": the build lists them. What servers and players write may end like it.
bool isMarked(std::string_view key) {
  // Read at the first key that ends with the sign, then kept; as long as it is empty, each such
  // key reads the file again.
  static std::set<std::string, std::less<>> marked;
  if (!key.ends_with(kClose)) return false;
  if (marked.empty())
    for (const Json& each : Json::parse(Files::read("lang/marked.json").value_or("[]"))) marked.insert(each.text());
  return marked.contains(key);
}

std::string valueText(const Json& value) {
  // Fourteen digits hide the rounding of binary fractions: 0.1 + 0.2 shows as 0.3, and 2.0 as 2.
  if (value.kind() == Json::Kind::Real) return fmt::format("{:.14g}", value.real());
  return value.text();
}

// Up to a length that no honest text has: one that is filled with itself grows for ever.
void replaceAll(std::string& text, std::string_view what, std::string_view by) {
  constexpr size_t kLongest = 50'000;
  // The search goes on behind what was put in: "a" by "aa" turns "aba" into "aabaa" and ends.
  for (size_t at = text.find(what); at != text.npos && text.size() < kLongest; at = text.find(what, at + by.size()))
    text.replace(at, what.size(), by);
}

// The first {"langArgs":[...],"langKey":"..."} of a text; empty when there is none.
std::string_view firstObject(std::string_view text) {
  // Matches just this spelling: langArgs first, no spaces.
  constexpr std::string_view kStart = R"({"langArgs":[)", kMiddle = R"(],"langKey":")", kEnd = R"("})";
  const size_t from = text.find(kStart);
  if (from == text.npos) return {};
  const size_t middle = text.find(kMiddle, from + kStart.size());
  if (middle == text.npos) return {};
  const size_t end = text.find(kEnd, middle + kMiddle.size());
  return end == text.npos ? std::string_view() : text.substr(from, end + kEnd.size() - from);
}

}  // namespace

void Texts::load(const Json& translations) {
  ++loads;
  lacks.clear();
  table().clear();
  // Names and values are walked side by side, so fields() must have the order of the iteration.
  auto value = translations.begin();
  for (const std::string& source : translations.fields()) {
    table()[source] = (*value).text();
    ++value;
  }
}

// Goes over the text once and doesn't search what the values bring. "{2}*{1}" with a and b gives
// "b*a"; a {3} without a value stays as written.
std::string fill(std::string_view text, const std::vector<Json>& values) {
  std::string filled;
  size_t copied = 0;
  for (size_t open = text.find('{'); open != text.npos; open = text.find('{', open + 1)) {
    size_t place = 0;
    const char* const end = std::from_chars(text.data() + open + 1, text.data() + text.size(), place).ptr;
    // Without digits place stays 0. The end of the text must be ruled out before *end is read,
    // since a view needs no closing zero.
    if (place < 1 || place > values.size() || end == text.data() + text.size() || *end != '}') continue;
    filled += text.substr(copied, open - copied);
    filled += valueText(values[place - 1]);
    copied = static_cast<size_t>(end - text.data()) + 1;
  }
  return filled += text.substr(copied);
}

std::string trList(std::string_view source, const std::vector<Json>& values) {
  const auto found = table().find(std::string(source));
  std::string text = found == table().end() ? std::string(source) : found->second;
  // With an empty table every text would count as lacking.
  if (found == table().end() && !table().empty() && isChinese(source)) lacks.emplace(source);
  // "装备〔gear〕" without a translation becomes "装备". Without an opening sign rfind gives npos, and
  // min then keeps the whole text.
  if (isMarked(source) && text.ends_with(kClose)) text.resize(std::min(text.size(), text.rfind(kOpen)));
  if (values.empty() || !values.front()) return text;
  // The order counts: "{1}" with the values "<{2}>" and "x" gives "<x>", while a {1} brought by
  // the second value stays.
  for (size_t i = 0; i < values.size(); ++i) replaceAll(text, fmt::format("{{{}}}", i + 1), valueText(values[i]));   // may bring later places
  return text;
}

// tr gets no values and leaves the places alone; fill then sets both in one pass, so a "{2}"
// within the name is not replaced by the count.
std::string amountText(std::string_view name, const Json& count, char sign) {
  return fill(tr(sign == '*' ? "{1}*{2}" : "{1}x{2}"), {std::string(name), count});
}

std::string listText(const std::vector<std::string>& parts, std::string_view sign) {
  // Only these two signs change before the final part: a, b, c are joined by between, then by
  // last. Otherwise last is empty and between stands everywhere.
  const std::string between = tr(sign.empty() ? "〔between〕" : sign), last = sign == "、" || sign == "，" ? tr("〔last〕") : "";
  std::string text;
  for (size_t i = 0; i < parts.size(); ++i) text += (i == 0 ? "" : i + 1 == parts.size() && !last.empty() ? last : between) + parts[i];
  return text;
}

// The invisible sign behind each brace breaks up "{1}", so fill and trList don't take it for a
// place.
std::string quoted(const Json& text) {
  std::string letters = text.text();
  for (size_t at = letters.find('{'); at != letters.npos; at = letters.find('{', at + 1)) letters.insert(at + 1, "\u2060");   // which nobody sees
  return letters;
}

int Texts::edition() { return loads; }
const std::set<std::string, std::less<>>& Texts::lacking() { return lacks; }

std::string tr(std::string_view source, std::initializer_list<Json> values) { return trList(source, values); }

// "LangKey(k)_LangArgs(a,b)" gives the translation of k, with those of a and b in its places 1 and
// 2. A text without this form is translated whole, and what is no text comes back unchanged.
Json trDb(const Json& value) {
  if (value.kind() != Json::Kind::Text) return value;
  constexpr std::string_view kKey = "LangKey(", kArguments = ")_LangArgs(";
  const std::string text = value.text();
  const size_t key = text.find(kKey);
  const size_t middle = key == text.npos ? key : text.find(kArguments, key + kKey.size());
  // The last bracket, so arguments may contain brackets themselves.
  const size_t end = text.rfind(')');
  if (middle == text.npos || end < middle + kArguments.size()) return tr(text);
  const size_t from = middle + kArguments.size();
  std::vector<Json> values;
  for (const std::string& each : fields(std::string_view(text).substr(from, end - from), ',')) values.emplace_back(tr(each));
  if (values.empty()) values.emplace_back("");
  return trList(std::string_view(text).substr(key + kKey.size(), middle - key - kKey.size()), values);
}

std::string CommonUtil::trasnlateSvcStr(std::string_view source) {
  std::string text(source);
  // Each pass replaces one object wherever it occurs. A translation or value may bring in another,
  // which the next pass finds; ten passes bound this.
  for (int pass = 0; pass < 10; ++pass) {
    // A copy, because a view into text would not survive the replacing below.
    const std::string object(firstObject(text));
    const Json parts = object.empty() ? Json() : Json::parse(object);
    if (!parts) break;
    std::vector<Json> values;
    for (const Json& value : parts["langArgs"]) values.push_back(value.kind() == Json::Kind::Text ? Json(tr(value.text())) : value);
    replaceAll(text, object, trList(parts["langKey"].text(), values));
  }
  return text;
}

// "a=1,b=2=3,c" gives a the text "1" and b the text "2"; c has no sign and is left out.
Json CommonUtil::getServerTable(std::string_view text) {
  Json table = Json::map({});
  for (const std::string& pair : fields(text, ',')) {
    const std::vector<std::string> parts = fields(pair, '=');
    if (parts.size() > 1) table.set(parts[0], parts[1]);
  }
  return table;
}

// An ASCII sign is one wide, others two. With most 10 and no shown, "abcdefghijkl" is 12 wide and
// is cut at 7: "abcdefg...", which is 10 again.
std::string getShortName(std::string_view source, int most, std::optional<int> shown) {
  std::string text;
  for (const std::string& line : fields(source, '\n')) {   // Latin words keep apart
    // The two bytes joined by "or" stay below 0x80 only if both are ASCII; other scripts are
    // joined without a space.
    const bool isLatin = !text.empty() && !line.empty() && static_cast<uint8_t>(text.back() | line.front()) < 0x80;
    text += (isLatin && text.back() != ' ' ? " " : "") + line;
  }
  const int enough = shown.value_or(most - 3);
  int width = 0;
  size_t cut = text.npos;                                  // behind the sign that reaches the width
  for (size_t i = 0; i < text.size(); ++i) {
    const auto byte = static_cast<uint8_t>(text[i]);
    if ((byte & 0xc0) == 0x80) continue;                   // inside a sign
    // Needing some width first keeps at least one sign, even when shown is 0.
    if (cut == text.npos && width > 0 && width >= enough) cut = i;
    width += byte < 0x80 ? 1 : 2;
  }
  if (width <= most || cut == text.npos) return text;
  while (cut > 1 && std::string_view(" .,").find(text[cut - 1]) != std::string_view::npos) --cut;   // "here....", "here ..."
  return text.substr(0, cut) + "...";
}
