#include "server/language.h"

#include <charconv>
#include <map>
#include <vector>

#include "engine/data/files.h"
#include "engine/json.h"
#include "engine/signs.h"
#include "engine/usual.h"
#include "game/player/naming.h"

namespace server {
namespace {

// Signs that never go out: around what a player has written, and between two pieces of a word.
constexpr std::string_view kFrom = "\u2068", kTo = "\u2069", kJoint = "\u2060", kSign = "\x01";

bool isChinese(std::string_view text) {                    // or has one of its signs, as ，
  return std::ranges::any_of(text, [](char letter) {
    const auto byte = static_cast<uint8_t>(letter);
    return (byte >= 0xe3 && byte <= 0xe9) || byte == 0xef;
  });
}

std::string without(std::string_view text, std::string_view sign) {
  std::string rest;
  for (size_t at = 0, end; at < text.size(); at = end + sign.size()) {
    end = std::min(text.find(sign, at), text.size());
    rest += text.substr(at, end - at);
  }
  return rest;
}
std::string bare(std::string_view text) { return without(without(without(text, kFrom), kTo), kJoint); }
std::vector<std::string> pieces(std::string_view word) {   // of one that was joined
  std::vector<std::string> all;
  for (size_t from = 0, end; from <= word.size(); from = end + kJoint.size()) {
    end = std::min(word.find(kJoint, from), word.size());
    all.emplace_back(word.substr(from, end - from));
  }
  return all;
}

// Without blanks and all else that nobody sees: so no two names look alike.
std::string seen(std::string_view text) {
  constexpr std::pair<char32_t, char32_t> kUnseen[] = {{0, 0x20},          {0x7f, 0xa0},      {0xad, 0xad},     {0x34f, 0x34f},   {0x61c, 0x61c},
                                                       {0x115f, 0x1160},   {0x1680, 0x1680},  {0x17b4, 0x17b5}, {0x180b, 0x180f}, {0x2000, 0x200f},
                                                       {0x2028, 0x202f},   {0x205f, 0x206f},  {0x2800, 0x2800}, {0x3000, 0x3000}, {0x3164, 0x3164},
                                                       {0xfe00, 0xfe0f},   {0xfeff, 0xfeff},  {0xffa0, 0xffa0}, {0xfff0, 0xfffc}, {0x1bca0, 0x1bca3},
                                                       {0x1d173, 0x1d17a}, {0xe0000, 0xe0fff}};
  std::string rest;
  for (size_t at = 0; at < text.size();) {
    const size_t from = at;
    const char32_t sign = takeSign(text, at);
    if (std::ranges::none_of(kUnseen, [sign](const auto& range) { return sign >= range.first && sign <= range.second; }))
      rest += text.substr(from, at - from);
  }
  return rest;
}

// "{1}占据{2}" or "{}占据{}": what stands around its places.
struct Sentence {
  std::vector<std::string> words{""};
  std::vector<size_t> places{};                            // from 1

  explicit Sentence(std::string_view text) {
    for (size_t at = 0; at < text.size(); ++at) {
      size_t place = places.size() + 1;
      const char* const open = text.data() + at + 1;
      const char* const end = std::from_chars(open, text.data() + text.size(), place).ptr;
      if (text[at] != '{' || end == text.data() + text.size() || *end != '}') {
        words.back() += text[at];
        continue;
      }
      places.push_back(place);
      words.emplace_back();
      at = static_cast<size_t>(end - text.data());
    }
  }
  size_t weight() const {
    size_t sum = 0;
    for (const std::string& each : words) sum += each.size();
    return sum;
  }

  // What fills the places of such a text.
  std::optional<std::map<size_t, std::string>> read(std::string_view text) const {
    if (text.size() < weight() || !text.starts_with(words.front()) || !text.ends_with(words.back())) return {};
    std::map<size_t, std::string> values;
    const size_t end = text.size() - words.back().size();
    size_t from = words.front().size();
    for (size_t i = 0; i < places.size(); ++i) {
      const size_t to = i + 1 == places.size() ? end : text.find(words[i + 1], from);
      if (to > end || to < from) return {};
      values[places[i]] = text.substr(from, to - from);
      from = to + words[i + 1].size();
    }
    return values;
  }
  std::string filled(const std::map<size_t, std::string>& values) const {
    std::string text = words.front();
    for (size_t i = 0; i < places.size(); ++i) {
      if (const auto value = values.find(places[i]); value != values.end()) text += value->second;
      text += words[i + 1];
    }
    return text;
  }
};

}  // namespace

struct Language::Table {
  std::unordered_map<std::string, std::string> texts{};
  std::vector<std::pair<Sentence, Sentence>> sentences{};  // with places: the longest first
  bool isToChinese = false;                                // traditional: any sentence that fits is right
};

const Language::Table* Language::tableOf(const std::string& code) {
  static std::map<std::string, Table> all;
  if (const auto known = all.find(code); known != all.end()) return &known->second;
  constexpr size_t kTwoSigns = 6;
  const std::string file = fmt::format("lang/{}/Lang.json", code);
  const bool isCode = std::ranges::all_of(code, [](char letter) { return std::isalnum(static_cast<uint8_t>(letter)) || letter == '_'; });
  if (code.empty() || !isCode || !Files::exists(file)) return nullptr;
  Table& table = all[code];
  table.isToChinese = code.starts_with("zh");
  const Json texts = Json::parse(Files::read(file).value_or(""));
  for (const std::string& text : texts.fields()) {
    const std::string translation = texts[text].text();
    const Sentence sentence(text);
    if (sentence.places.empty())
      table.texts[text] = translation;
    else if (isChinese(text) && sentence.weight() >= kTwoSigns)                          // fewer would be found in any name
      table.sentences.emplace_back(sentence, translation);
  }
  std::ranges::stable_sort(table.sentences, std::greater(), [](const auto& each) { return each.first.weight(); });
  return &table;
}

Language::Language(const std::string& code) : table(tableOf(code)) {}
Language::~Language() = default;

std::string Language::speak(std::string_view answer) {
  if (!table) return bare(answer);
  return bare(answer.starts_with('[') || answer.starts_with('{') ? inside(answer) : translated(std::string(answer)));
}

std::string Language::inside(std::string_view json) {      // its texts, but not the names of fields
  std::string spoken;
  size_t copied = 0;
  for (size_t from = json.find('"'); from != json.npos; from = json.find('"', from)) {
    size_t end = from + 1;
    while (end < json.size() && json[end] != '"') end += json[end] == '\\' ? 2 : 1;
    end = std::min(end + 1, json.size());
    const std::string_view text = json.substr(from, end - from);
    if (isChinese(text) && !json.substr(end).starts_with(':')) {
      spoken += json.substr(copied, from - copied);
      spoken += Json(translated(Json::parse(text).text())).write();
      copied = end;
    }
    from = end;
  }
  return spoken += json.substr(copied);
}

std::string Language::translated(const std::string& text) {
  constexpr size_t kMost = 20'000, kEffort = 100;
  if (!isChinese(text) || text.find(R"("langKey":")") != text.npos) return text;         // the client translates those
  if ((text.starts_with('[') || text.starts_with('{')) && Json::parse(text).size()) return inside(text);
  if (text.find(kJoint) != text.npos) {
    std::string word;
    for (const std::string& piece : pieces(text)) word += translated(piece);
    return word;
  }
  if (known.size() > kMost) known.clear();
  const auto [entry, isNew] = known.try_emplace(text);
  if (!isNew) return entry->second;
  // What players have written is kept aside, and a sign that no text has stands in its place.
  std::string rest;
  std::vector<std::string> kept;
  for (size_t at = 0; at < text.size();) {
    const size_t from = std::min(text.find(kFrom, at), text.size()), to = text.find(kTo, from);
    rest += without(std::string_view(text).substr(at, from - at), kSign);
    at = to == text.npos ? text.size() : to + kTo.size();
    if (from == text.size()) break;
    rest += fmt::format("{}{}{}", kSign, kept.size(), kSign);
    kept.push_back(text.substr(from, at - from));
  }
  effort = kEffort * (rest.size() + 1);
  std::string spoken;
  const std::string translation = found(rest);
  for (size_t at = 0; at < translation.size();) {
    const size_t from = std::min(translation.find(kSign, at), translation.size()), to = translation.find(kSign, from + 1);
    spoken += translation.substr(at, from - at);
    if (to == translation.npos) break;
    spoken += kept[Json(translation.substr(from + 1, to - from - 1)).as<size_t>()];
    at = to + 1;
  }
  return known[text] = spoken;
}

std::string Language::found(const std::string& text) {
  if (!isChinese(text)) return text;
  if (const auto whole = table->texts.find(text); whole != table->texts.end()) return whole->second;
  if (text.size() > effort) return text;
  effort -= text.size();
  std::string best = text;
  for (const auto& [sentence, translation] : table->sentences) {
    auto values = sentence.read(text);
    if (!values) continue;
    for (auto& [place, value] : *values) value = found(value);
    const std::string filled = translation.filled(*values);
    if (table->isToChinese || !isChinese(filled)) return filled;
    if (best == text && 2 * sentence.weight() > text.size()) best = filled;              // with a name that has no other form
  }
  const size_t bar = text.find('|');                       // between the fields of a row
  return best != text || bar == text.npos ? best : found(text.substr(0, bar)) + "|" + found(text.substr(bar + 1));
}

std::string written(std::string_view text) {
  constexpr size_t kLongest = 1000;                        // bytes: clients let him write two hundred signs
  size_t end = std::min(text.size(), kLongest);
  while (end < text.size() && end > 0 && (text[end] & 0xC0) == 0x80) --end;              // not within a sign
  return fmt::format("{}{}{}", kFrom, bare(text.substr(0, end)), kTo);
}
bool isName(std::string_view text) {
  constexpr size_t kLongest = 100;
  const bool isPlain = std::ranges::none_of(text, [](char letter) { return std::iscntrl(static_cast<uint8_t>(letter)) != 0; });
  return !seen(text).empty() && text.size() <= kLongest && isPlain && text.find_first_of(kNotInNames) == text.npos && bare(text) == text;
}
std::string joined(std::string_view first, std::string_view second) { return fmt::format("{}{}{}", first, kJoint, second); }

bool isCalled(std::string_view name, std::string_view heard, Letters letters) {
  const auto isIt = [letters, wanted = seen(heard)](std::string_view text) {
    const auto small = [](char letter) { return std::tolower(static_cast<uint8_t>(letter)); };
    const std::string known = seen(text);
    return known == wanted || (letters == Letters::AnyCase && std::ranges::equal(known, wanted, {}, small, small));
  };
  if (isIt(bare(name))) return true;
  for (const char* code : {"en_us", "zh_tw"}) {
    const Language::Table* const table = Language::tableOf(code);
    if (!table) continue;
    std::string told;
    for (const std::string& piece : pieces(name)) {
      const auto known = table->texts.find(piece);
      told += known == table->texts.end() ? piece : known->second;
    }
    if (isIt(told)) return true;
  }
  return false;
}

}  // namespace server
