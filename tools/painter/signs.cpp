#include "tools/painter/signs.h"

#include <fmt/format.h>
#include <rapidjson/istreamwrapper.h>
#include <rapidjson/reader.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <optional>
#include <stdexcept>

#include "tools/painter/painted.h"
#include "tools/painter/table.h"
#include "tools/painter/values.h"

namespace {

constexpr const char* kLetters = "Noto Serif CJK SC";

using Pairs = std::vector<std::pair<std::string, std::string>>;

struct Rows : rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Rows> {
  Pairs words;
  bool Default() { return false; }
  bool StartObject() { return true; }
  bool EndObject(size_t) { return true; }
  bool Key(const char* text, size_t length, bool) {
    words.emplace_back(std::string(text, length), "");
    return true;
  }
  bool String(const char* text, size_t length, bool) {
    if (!words.empty()) words.back().second.assign(text, length);
    return !words.empty();
  }
};

Pairs read(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  rapidjson::IStreamWrapper stream(file);
  Rows rows;
  if (rapidjson::Reader().Parse(stream, rows).IsError()) throw std::runtime_error(fmt::format("{} is no table of words", path.string()));
  return rows.words;
}

bool isChinese(std::string_view text) {
  return std::any_of(text.begin(), text.end(), [](char c) { return static_cast<unsigned char>(c) >= 0xe3; });
}

int lettersOf(std::string_view text) {
  int count = 0;
  for (const char c : text) count += static_cast<unsigned char>(c) >= 0xe3 ? 2 : (c & 0xc0) == 0x80 ? 0 : 1;
  return count;
}

// The tag of a text, whose attributes can be changed.
class Tag {
 public:
  explicit Tag(std::string_view tag) : text(tag) {}

  std::optional<double> take(std::string_view name) {
    const std::string mark = fmt::format(" {}=\"", name);
    const size_t from = text.find(mark);
    if (from == text.npos) return {};
    const size_t end = text.find('"', from + mark.size());
    const double number = std::atof(text.c_str() + from + mark.size());
    text.erase(from, end + 1 - from);
    return number;
  }
  void set(std::string_view name, const std::string& value) { text.insert(text.size() - 1, fmt::format(" {}=\"{}\"", name, value)); }

  std::string text;
};

// How many signs could stand in its place.
double widthOf(std::string_view word) {
  constexpr double kSize = 100;
  static const Surface page(cairo_image_surface_create(CAIRO_FORMAT_A8, 1, 1), cairo_surface_destroy);
  static const std::shared_ptr<cairo_t> cairo(cairo_create(page.get()), cairo_destroy);
  cairo_select_font_face(cairo.get(), kLetters, CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_BOLD);
  cairo_set_font_size(cairo.get(), kSize);
  cairo_text_extents_t size;
  cairo_text_extents(cairo.get(), std::string(word).c_str(), &size);
  return size.x_advance / kSize;
}

// Latin letters in the place of signs: smaller where they need more room, without gaps, and with their middle where that of the signs was.
std::string fitted(std::string_view old, std::string_view word, std::string_view painted) {
  constexpr double kSignMiddle = 0.38, kLetterMiddle = 0.35;
  Tag tag(old);
  const double scale = std::min(1.0, tag.take("room").value_or(lettersOf(painted) / 2.0) / widthOf(word));
  const std::optional<double> size = tag.take("font-size");
  tag.set("font-size", size ? fmt::format("{:.4g}", *size * scale) : fmt::format("{:.4g}em", scale));
  tag.set("dy", fmt::format("{:.3g}em", kLetterMiddle - kSignMiddle / scale));
  const double gap = tag.take("letter-spacing").value_or(0);
  if (const double right = tag.take("dx").value_or(0) - gap / 2; right != 0) tag.set("dx", fmt::format("{:.4g}", right));
  tag.set("letter-spacing", "0");
  tag.take("font-family");
  tag.set("font-family", kLetters);
  return tag.text;
}

}  // namespace

Signs::Signs(const std::filesystem::path& table) : file(table.string()) {
  for (const auto& [word, sign] : read(table)) words[word] = sign;
}

Signs::Signs(const std::filesystem::path& table, const std::filesystem::path& others) : file(table.string()) {
  const Pairs here = read(table), there = read(others);
  if (here.size() != there.size()) throw std::runtime_error(fmt::format("{} has other words than {}", others.string(), table.string()));
  for (size_t i = 0; i < here.size(); i++)
    if (here[i].first.find('/') == std::string::npos) words[here[i].first] = there[i].first;
}

int Signs::letters(std::string_view word) const {
  const auto sign = words.find(word);
  return lettersOf(sign == words.end() || sign->second.empty() ? word : sign->second);
}

Signs::Words::const_iterator Signs::find(std::string_view word, std::string_view picture) const {
  const std::string there = fmt::format("{} ", word);
  if (const auto own = words.find(there + std::string(picture)); own != words.end()) return own;
  for (auto some = words.lower_bound(there); some != words.end() && some->first.starts_with(there); ++some)
    if (some->first.back() == '*' && picture.starts_with(std::string_view(some->first).substr(there.size(), some->first.size() - there.size() - 1)))
      return some;
  return words.find(word);
}

std::string Signs::onPicture(const Drawing& drawing, Missing& missing) const {
  const std::string_view svg = drawing.svg;
  std::string out;
  size_t done = 0;
  for (size_t from = svg.find("<text"); from != svg.npos; from = svg.find("<text", done)) {
    const size_t start = svg.find('>', from) + 1, end = svg.find('<', start);
    const std::string_view tag = svg.substr(from, start - from), painted = svg.substr(start, end - start);
    out += svg.substr(done, from - done);
    done = end;
    const auto found = find(painted, drawing.name);
    if (found == words.end() && isChinese(painted) && !missing.contains(painted)) missing.emplace(painted, drawing.name);
    const bool stays = found == words.end() || found->second.empty();
    out += stays || isChinese(found->second) ? std::string(tag) : fitted(tag, found->second, painted);
    out += stays ? std::string(painted) : escaped(found->second);
  }
  return out += svg.substr(done);
}

void Signs::write(Table& table) const {
  Missing missing;
  std::erase_if(table.drawings, [&](Drawing& drawing) {
    std::string svg = onPicture(drawing, missing);
    if (svg == drawing.svg) return true;
    drawing.svg = std::move(svg);
    return false;
  });
  for (const auto& [word, picture] : missing)
    table.faults.push_back(fmt::format("{}: \"{}\": \"\" is missing, for {}. A word with \"\" stays as it is painted", file, word, picture));
}
