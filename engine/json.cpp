#include "engine/json.h"

#include <malloc.h>

#include <array>
#include <bit>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <new>
#include <optional>

#ifdef __clang__                                           // its empty stack adds to a null pointer, and only compares
#pragma clang attribute push(__attribute__((no_sanitize("pointer-overflow"))), apply_to = function)
#endif
#include <rapidjson/error/en.h>
#include <rapidjson/prettywriter.h>
#include <rapidjson/reader.h>
#ifdef __clang__
#pragma clang attribute pop
#endif

namespace {
constexpr int kDeepest = 1000;
constexpr uint32_t kNarrow = 16;                           // up to here a map is searched field by field
constexpr size_t kShort = 7;                               // letters that fit beside the kind

std::string_view trimmed(std::string_view text) {
  const size_t first = text.find_first_not_of(" \t\r\n");
  return first == std::string_view::npos ? "" : text.substr(first, text.find_last_not_of(" \t\r\n") + 1 - first);
}

template <class T>
std::optional<T> read(std::string_view text) {
  T value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc{} || end != text.data() + text.size()) return {};
  return value;
}

double toReal(std::string_view text) {
  text = trimmed(text);
  double value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (end != text.data() + text.size()) return 0;
  if (error == std::errc::result_out_of_range) {           // 1e400, or 1e-400
    if (text.find("e-") != text.npos || text.find("E-") != text.npos) return 0;
    return text[0] == '-' ? std::numeric_limits<double>::lowest() : std::numeric_limits<double>::max();
  }
  return std::isfinite(value) ? value : 0;                 // "inf" and "nan" are names here
}

int64_t toWhole(std::string_view text) {
  constexpr int64_t kMost = (int64_t{1} << 60) - 1;        // the sum of any few has room
  if (const auto value = read<int64_t>(trimmed(text))) return std::clamp(*value, -kMost, kMost);
  const double real = toReal(text);
  return std::abs(real) < 0x1p60 ? static_cast<int64_t>(real) : real > 0 ? kMost : -kMost;
}
}  // namespace

// Texts that are not short, and numbers whose writing must be kept, are one block of letters. A list is one block of values,
// a map one of values followed by the names.
struct JsonInside {
  using Kind = Json::Kind;
  struct Letters : Json::Record {
    uint32_t size;
    char* data() { return reinterpret_cast<char*>(this + 1); }
  };
  struct Items : Json::Record {
    uint32_t size, capacity;
    uint32_t* index;                                       // of a wide map, made by its first search: places from 1, 0 is free
    Json* values() { return reinterpret_cast<Json*>(this + 1); }
    Json* names() { return values() + capacity; }
    uint32_t indexSize() const { return std::bit_ceil(capacity) * 2; }
  };

  static void* allocate(size_t bytes) {
    void* const block = std::malloc(bytes);
    if (!block) throw std::bad_alloc();
    return block;
  }
  static Json hold(Json::Record* record) {
    Json json;
    json.word = reinterpret_cast<uint64_t>(record);
    return json;
  }

  static Json letters(Kind kind, std::string_view text) {
    if (text.size() <= kShort) {
      uint64_t packed = text.size();
      for (size_t i = 0; i < text.size(); ++i) packed |= static_cast<uint64_t>(static_cast<uint8_t>(text[i])) << (5 + 8 * i);
      Json json;
      json.word = Json::pack(kind, packed);
      return json;
    }
    auto* const block = new (allocate(sizeof(Letters) + text.size())) Letters{{1, kind}, static_cast<uint32_t>(text.size())};
    std::memcpy(block->data(), text.data(), text.size());
    return hold(block);
  }
  static std::string_view view(const Json& json) {         // of a text or a number that is written out
    if (json.held()) {
      auto* const block = static_cast<Letters*>(json.record());
      return {block->data(), block->size};
    }
    return {reinterpret_cast<const char*>(&json.word) + 1, json.word >> 3 & 31};
  }
  static bool isSame(const Json& a, const Json& b) { return a.word == b.word || (a.held() && b.held() && view(a) == view(b)); }
  static bool isOne(const Json& a, const Json& b) { return a.word == b.word; }            // the same record
  static bool isSmallWhole(const Json& json) { return !json.held() && json.kind() == Kind::Whole; }
  static int64_t smallWhole(const Json& json) { return static_cast<int64_t>(json.word) >> 3; }
  static Json number(std::string_view text) {              // as it came, or plain when that is the same
    const auto value = read<int64_t>(text);
    return value && text != "-0" ? Json(*value) : letters(Kind::Real, text);
  }

  static bool isTable(const Json& json) { return json.held() && json.record()->kind >= Kind::List; }
  static Items* items(const Json& json) { return static_cast<Items*>(json.record()); }
  static Items* make(Kind kind, size_t capacity) {
    const size_t width = kind == Kind::Map ? 2 * sizeof(Json) : sizeof(Json);
    return new (allocate(sizeof(Items) + capacity * width)) Items{{1, kind}, 0, static_cast<uint32_t>(capacity), nullptr};
  }
  static void append(Items* to, Json name, Json value) {   // there must be room
    new (to->values() + to->size) Json(std::move(value));
    if (to->kind == Kind::Map) {
      new (to->names() + to->size) Json(std::move(name));
      if (to->index) enter(to, to->size);
    }
    ++to->size;
  }

  static void enter(Items* map, uint32_t place) {
    const std::string_view name = view(map->names()[place]);
    const uint32_t mask = map->indexSize() - 1;
    uint32_t at = static_cast<uint32_t>(std::hash<std::string_view>{}(name)) & mask;
    while (map->index[at] && view(map->names()[map->index[at] - 1]) != name) at = (at + 1) & mask;
    map->index[at] = place + 1;
  }
  static void forgetIndex(Items* map) { std::free(std::exchange(map->index, nullptr)); }
  static uint32_t find(Items* map, std::string_view name) {   // the size when there is none; of two with one name the last counts
    const Json* const names = map->names();
    if (map->size > kNarrow) {
      if (!map->index) {
        map->index = static_cast<uint32_t*>(allocate(map->indexSize() * sizeof(uint32_t)));
        std::memset(map->index, 0, map->indexSize() * sizeof(uint32_t));
        for (uint32_t i = 0; i < map->size; ++i) enter(map, i);
      }
      const uint32_t mask = map->indexSize() - 1;
      for (uint32_t at = static_cast<uint32_t>(std::hash<std::string_view>{}(name)) & mask; map->index[at]; at = (at + 1) & mask)
        if (view(names[map->index[at] - 1]) == name) return map->index[at] - 1;
      return map->size;
    }
    if (name.size() <= kShort) {
      const uint64_t word = letters(Kind::Text, name).word;
      for (uint32_t i = map->size; i-- > 0;)
        if (names[i].word == word) return i;
    } else {
      for (uint32_t i = map->size; i-- > 0;)
        if (view(names[i]) == name) return i;
    }
    return map->size;
  }

  // The table for a change: held by nobody else, of this kind, with room for so many more.
  static Items* open(Json& json, Kind kind, uint32_t more = 0) {
    if (!isTable(json)) json = hold(make(kind, 4));
    Items* const old = items(json);
    if (old->uses == 1 && old->kind == kind && old->size + more <= old->capacity) return old;
    Items* const table = make(kind, more ? std::max(old->size + old->size / 2 + more, 4U) : old->size);
    for (uint32_t i = 0; i < old->size; ++i) {
      Json name;                                           // a list has none
      if (kind == Kind::Map) name = old->kind == Kind::Map ? old->names()[i] : Json(std::to_string(i + 1));
      append(table, std::move(name), old->values()[i]);
    }
    json = hold(table);
    return table;
  }
  static bool countsFromOne(Items* table) {                // can be seen as a list
    if (table->kind == Kind::List) return true;
    for (uint32_t i = 0; i < table->size; ++i)
      if (read<uint32_t>(view(table->names()[i])) != i + 1) return false;
    return true;
  }
  static void erase(Items* table, uint32_t place) {
    const auto close = [&](Json* row) {
      row[place] = Json();
      std::rotate(row + place, row + place + 1, row + table->size);
    };
    close(table->values());
    if (table->kind == Kind::Map) {
      close(table->names());
      forgetIndex(table);
    }
    --table->size;
  }

  template <class W>
  static void write(W& to, const Json& json) {
    const auto text = [&] { return view(json); };
    switch (json.kind()) {
      case Kind::Nothing: to.Null(); break;
      case Kind::Flag: to.Bool(json.flag()); break;
      case Kind::Whole:
      case Kind::Real:
        if (isSmallWhole(json))
          to.Int64(smallWhole(json));
        else
          to.RawValue(text().data(), text().size(), rapidjson::kNumberType);
        break;
      case Kind::Text: to.String(text().data(), static_cast<uint32_t>(text().size())); break;
      case Kind::List:
        to.StartArray();
        for (const Json& value : json) write(to, value);
        to.EndArray();
        break;
      case Kind::Map:
        to.StartObject();
        for (uint32_t i = 0; i < items(json)->size; ++i) {
          write(to, items(json)->names()[i]);
          write(to, items(json)->values()[i]);
        }
        to.EndObject();
        break;
    }
  }
};

namespace {
using rapidjson::SizeType;

// Builds values from the events of the parser. Finished ones wait in a row until their list or map ends.
struct Builder : rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Builder> {
  std::vector<Json> row;
  std::array<Json, 256> recent;                            // field names come again and again: they share their letters
  int depth = 0;

  bool put(Json value) {
    row.push_back(std::move(value));
    return true;
  }
  bool Null() { return put({}); }
  bool Bool(bool value) { return put(value); }
  bool RawNumber(const char* text, SizeType size, bool) { return put(JsonInside::number({text, size})); }
  bool String(const char* text, SizeType size, bool) { return put(std::string_view(text, size)); }
  bool Key(const char* text, SizeType size, bool) {
    const std::string_view name(text, size);
    if (size <= kShort) return put(name);
    Json& known = recent[(size * 31 + static_cast<uint8_t>(name[size - 1]) * 7 + static_cast<uint8_t>(name[size / 2])) % recent.size()];
    if (!known || JsonInside::view(known) != name) known = name;
    return put(known);
  }
  bool StartArray() { return ++depth <= kDeepest; }
  bool StartObject() { return ++depth <= kDeepest; }
  bool EndArray(SizeType size) { return close(Json::Kind::List, size, 1); }
  bool EndObject(SizeType size) { return close(Json::Kind::Map, size, 2); }
  bool close(Json::Kind kind, SizeType size, int width) {
    --depth;
    auto* const table = JsonInside::make(kind, size);
    Json* from = row.data() + row.size() - static_cast<size_t>(size) * width;
    for (SizeType i = 0; i < size; ++i, from += width)
      JsonInside::append(table, width == 2 ? std::move(from[0]) : Json(), std::move(from[width - 1]));
    row.resize(row.size() - static_cast<size_t>(size) * width);
    return put(JsonInside::hold(table));
  }
};

// Half a pair of \u escapes, left by a name that was cut, must not cost the whole reply.
bool mendHalves(std::string& text) {
  const auto unit = [&](size_t at) {                       // of the escape that stands there
    unsigned value = 0;
    if (at + 6 <= text.size() && text[at] == '\\' && text[at + 1] == 'u') std::from_chars(&text[at + 2], &text[at] + 6, value, 16);
    return value;
  };
  bool mended = false;
  for (size_t at = 0; (at = text.find('\\', at)) != text.npos; at += 2) {
    const unsigned half = unit(at);
    if (half < 0xD800 || half > 0xDFFF) continue;
    if (half < 0xDC00 && unit(at + 6) >= 0xDC00 && unit(at + 6) <= 0xDFFF)
      at += 6;
    else {
      text.replace(at + 2, 4, "fffd");
      mended = true;
    }
  }
  return mended;
}

// Nor must a number that no double can hold: it becomes the largest that can.
bool mendNumbers(std::string& text) {
  constexpr std::string_view kSigns = "+-.0123456789eE";
  std::string mended;                                      // up to here: a text full of them would be moved for each
  size_t here = 0;
  bool quoted = false;
  for (size_t at = 0; at < text.size(); ++at) {
    if (text[at] == '"') quoted = !quoted;
    if (text[at] == '\\') ++at;
    if (quoted || (text[at] != '-' && !std::isdigit(static_cast<unsigned char>(text[at])))) continue;
    const size_t end = std::min(text.find_first_not_of(kSigns, at), text.size());
    const std::string_view number(&text[at], end - at);
    double value = 0;
    if (std::from_chars(number.begin(), number.end(), value).ec == std::errc::result_out_of_range && std::abs(toReal(number)) > 1) {
      mended.append(text, here, at - here) += number[0] == '-' ? "-1.7976931348623157e308" : "1.7976931348623157e308";
      here = end;
    }
    at = end - 1;
  }
  if (here == 0) return false;
  text = mended.append(text, here);
  return true;
}

struct Output {                                            // what RapidJSON writes to
  using Ch = char;
  std::string text{};
  void Put(char letter) { text += letter; }
  void Flush() {}
};
}  // namespace

Json::Json(Whole, int64_t value) {
  word = pack(Kind::Whole, static_cast<uint64_t>(value));
  if (JsonInside::smallWhole(*this) == value) return;
  word = 0;
  *this = JsonInside::letters(Kind::Whole, std::to_string(value));
}
Json::Json(double value) {
  if (!std::isfinite(value)) return;                       // JSON has no word for it
  std::array<char, 32> text;
  const double size = std::abs(value);
  const auto format = size >= 1e-5 && size < 1e15 ? std::chars_format::fixed : std::chars_format::general;         // 100000, not 1e+05
  const auto end = std::to_chars(text.data(), text.data() + text.size(), value, format).ptr;
  *this = JsonInside::number({text.data(), end});
}
Json::Json(const char* text) : Json(std::string_view(text ? text : "")) {}
Json::Json(std::string_view text) : Json(JsonInside::letters(Kind::Text, text)) {}
Json::Json(const std::string& text) : Json(std::string_view(text)) {}

Json Json::array(std::initializer_list<Json> values) {
  auto* const list = JsonInside::make(Kind::List, values.size());
  for (const Json& value : values) JsonInside::append(list, {}, value);
  return JsonInside::hold(list);
}
Json Json::map(std::initializer_list<std::pair<std::string_view, Json>> fields) {
  auto* const map = JsonInside::make(Kind::Map, fields.size());
  for (const auto& [name, value] : fields) JsonInside::append(map, name, value);
  return JsonInside::hold(map);
}

void Json::free(Record* record) {
  if (record->kind >= Kind::List) {
    auto* const table = static_cast<JsonInside::Items*>(record);
    std::destroy_n(table->values(), table->size);
    if (table->kind == Kind::Map) std::destroy_n(table->names(), table->size);
    std::free(table->index);
  }
  std::free(record);
}

Json Json::parse(std::string_view text, Error* error) {
  // A login bundle comes and goes as a whole: given back to the system, its memory would cost more than the parsing.
  [[maybe_unused]] static const bool kept = mallopt(M_TRIM_THRESHOLD, 1 << 30) && mallopt(M_MMAP_THRESHOLD, 4 << 20);

  if (text.starts_with("\xef\xbb\xbf")) text.remove_prefix(3);   // a mark that some editors leave
  std::string copy(text);                                  // texts are decoded where they stand
  rapidjson::InsituStringStream stream(copy.data());
  rapidjson::Reader reader;
  Builder builder;
  constexpr unsigned kHow = rapidjson::kParseInsituFlag | rapidjson::kParseCommentsFlag | rapidjson::kParseNumbersAsStringsFlag;
  const rapidjson::ParseResult result = reader.Parse<kHow>(stream, builder);
  const size_t end = result ? stream.Tell() : result.Offset();
  if (result && end == text.size()) return std::move(builder.row.front());
  copy = text;
  if (result.Code() == rapidjson::kParseErrorStringUnicodeSurrogateInvalid && mendHalves(copy)) return parse(copy, error);
  if (result.Code() == rapidjson::kParseErrorNumberTooBig && mendNumbers(copy)) return parse(copy, error);
  if (error) {
    const std::string_view before = text.substr(0, end);
    error->line = 1 + static_cast<int>(std::ranges::count(before, '\n'));
    error->column = static_cast<int>(end - (before.rfind('\n') + 1)) + 1;
    error->message = result                                               ? "A zero byte in the text."
                     : result.Code() == rapidjson::kParseErrorTermination ? "Nested too deep."
                                                                          : rapidjson::GetParseError_En(result.Code());
  }
  return {};
}

std::string Json::write(bool indented) const {
  Output output;
  if (indented) {
    rapidjson::PrettyWriter<Output> writer(output);
    writer.SetIndent(' ', 2);
    JsonInside::write(writer, *this);
  } else {
    rapidjson::Writer<Output> writer(output);
    JsonInside::write(writer, *this);
  }
  return std::move(output.text);
}

Json Json::operator[](std::string_view field) const {
  if (!JsonInside::isTable(*this)) return {};
  auto* const table = JsonInside::items(*this);
  if (table->kind == Kind::List) return el(read<int64_t>(field).value_or(0));
  const uint32_t place = JsonInside::find(table, field);
  return place < table->size ? table->values()[place] : Json();
}

Json Json::el(int64_t number) const {
  if (!JsonInside::isTable(*this)) return {};
  auto* const table = JsonInside::items(*this);
  if (table->kind == Kind::List) return number >= 1 && number <= table->size ? table->values()[number - 1] : Json();
  std::array<char, 24> name;
  return (*this)[{name.data(), std::to_chars(name.data(), name.data() + name.size(), number).ptr}];
}

int64_t Json::whole() const {
  if (JsonInside::isSmallWhole(*this)) return JsonInside::smallWhole(*this);
  if (kind() == Kind::Flag) return flag();
  return kind() == Kind::Nothing || JsonInside::isTable(*this) ? 0 : toWhole(JsonInside::view(*this));
}
double Json::real() const {
  const Kind is = kind();
  const bool isWritten = is == Kind::Text || is == Kind::Real || (is == Kind::Whole && held());
  return isWritten ? toReal(JsonInside::view(*this)) : static_cast<double>(whole());
}
std::string Json::text() const {
  if (JsonInside::isSmallWhole(*this)) return std::to_string(JsonInside::smallWhole(*this));
  if (kind() == Kind::Flag) return flag() ? "true" : "false";
  return kind() == Kind::Nothing || JsonInside::isTable(*this) ? std::string() : std::string(JsonInside::view(*this));
}
bool Json::flag() const { return kind() == Kind::Flag ? word >> 3 != 0 : real() != 0; }
int64_t Json::size() const { return JsonInside::isTable(*this) ? JsonInside::items(*this)->size : 0; }

void Json::set(std::string_view field, Json value) {
  if (JsonInside::isTable(*this) && JsonInside::items(*this)->kind == Kind::List) {
    const int64_t number = read<int64_t>(field).value_or(0);
    if (number == size() + 1) return add(std::move(value));
    if (number >= 1 && number <= size()) {
      JsonInside::open(*this, Kind::List)->values()[number - 1] = std::move(value);
      return;
    }
  }
  auto* const map = JsonInside::open(*this, Kind::Map);
  const uint32_t place = JsonInside::find(map, field);
  if (place < map->size)
    map->values()[place] = std::move(value);
  else
    JsonInside::append(JsonInside::open(*this, Kind::Map, 1), field, std::move(value));
}

void Json::add(Json value) { insert(size() + 1, std::move(value)); }

void Json::insert(int64_t number, Json value) {
  if (JsonInside::isTable(*this) && !JsonInside::countsFromOne(JsonInside::items(*this))) {
    while ((*this).el(number)) ++number;                   // a map of ids has no places: the next free number
    return set(std::to_string(number), std::move(value));
  }
  auto* const list = JsonInside::open(*this, Kind::List, 1);
  JsonInside::append(list, {}, std::move(value));
  Json* const values = list->values();
  std::rotate(values + std::clamp<int64_t>(number - 1, 0, list->size - 1), values + list->size - 1, values + list->size);
}

void Json::remove(int64_t number) {
  if (!JsonInside::isTable(*this)) return;
  if (!JsonInside::countsFromOne(JsonInside::items(*this))) return remove(std::to_string(number));
  if (number >= 1 && number <= size()) JsonInside::erase(JsonInside::open(*this, Kind::List), static_cast<uint32_t>(number - 1));
}

void Json::remove(std::string_view field) {
  if (!JsonInside::isTable(*this)) return;
  if (JsonInside::items(*this)->kind == Kind::List) {
    const int64_t number = read<int64_t>(field).value_or(0);
    if (number < 1 || number > size()) return;
    if (number == size()) return remove(number);
  }
  auto* const map = JsonInside::open(*this, Kind::Map);
  for (uint32_t place = map->size; place-- > 0;)
    if (JsonInside::view(map->names()[place]) == field) JsonInside::erase(map, place);
}

Json::Iterator Json::begin() const {
  Iterator at;
  if (JsonInside::isTable(*this)) at.at = JsonInside::items(*this)->values();
  return at;
}
Json::Iterator Json::end() const {
  Iterator at = begin();
  if (at.at) at.at += size();
  return at;
}

std::vector<std::string> Json::fields() const {
  std::vector<std::string> names;
  for (int64_t i = 0; i < size(); ++i) names.push_back(kind() == Kind::Map ? JsonInside::items(*this)->names()[i].text() : std::to_string(i + 1));
  return names;
}

bool operator==(const Json& a, const Json& b) {
  using Kind = Json::Kind;
  const auto isNumber = [](Kind kind) { return kind == Kind::Whole || kind == Kind::Real; };
  if (JsonInside::isOne(a, b)) return true;
  if (a.kind() != b.kind()) return isNumber(a.kind()) && isNumber(b.kind()) && a.real() == b.real();
  switch (a.kind()) {
    case Kind::Nothing: return true;
    case Kind::Flag: return a.whole() == b.whole();
    case Kind::Real: return a.real() == b.real();
    case Kind::Whole:
    case Kind::Text: return JsonInside::isSame(a, b);
    case Kind::List:
      return std::equal(JsonInside::items(a)->values(), JsonInside::items(a)->values() + a.size(), JsonInside::items(b)->values(),
                        JsonInside::items(b)->values() + b.size());
    case Kind::Map: break;
  }
  if (a.size() != b.size()) return false;
  auto* const map = JsonInside::items(a);
  auto* const other = JsonInside::items(b);
  for (uint32_t i = 0; i < map->size; ++i) {
    const uint32_t place = JsonInside::find(other, JsonInside::view(map->names()[i]));
    if (place == other->size || !(map->values()[i] == other->values()[place])) return false;
  }
  return true;
}
