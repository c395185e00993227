#include "engine/figure.h"

#include <charconv>
#include <numbers>

#include "engine/data/files.h"
#include "engine/log.h"

namespace {
constexpr float kShortest = 1.0f / 60;

// A * in a pattern stands for any text, the first for as much as it can. What they stood for, or nothing when the text doesn't fit.
std::optional<std::vector<std::string>> match(std::string_view pattern, std::string_view text) {
  const size_t star = pattern.find('*');
  if (star == pattern.npos && pattern == text) return std::vector<std::string>();
  if (star == pattern.npos || !text.starts_with(pattern.substr(0, star))) return {};
  for (size_t end = text.size() + 1; end-- > star;)
    if (auto rest = match(pattern.substr(star + 1), text.substr(end))) {
      rest->emplace(rest->begin(), text.substr(star, end - star));
      return rest;
    }
  return {};
}

struct Fit {
  size_t index = 0;
  std::vector<std::string> stars;
  int exactness = std::numeric_limits<int>::min();
  explicit operator bool() const { return exactness > std::numeric_limits<int>::min(); }
};
Fit bestFit(const std::vector<std::string>& patterns, std::string_view text) {   // the most exact one
  Fit best;
  for (size_t i = 0; i < patterns.size(); ++i) {
    const auto exactness = static_cast<int>(2 * std::ssize(patterns[i]) - 3 * std::ranges::count(patterns[i], '*'));
    if (exactness <= best.exactness) continue;
    if (auto stars = match(patterns[i], text)) best = {i, std::move(*stars), exactness};
  }
  return best;
}

std::string filled(std::string text, std::string_view place, std::string_view value) {
  for (size_t at = 0; (at = text.find(place, at)) != text.npos; at += value.size()) text.replace(at, place.size(), value);
  return text;
}

// ---- From the data
float number(const Json& value, float otherwise) { return value ? static_cast<float>(value.real()) : otherwise; }

Point point(const Json& value, Point otherwise = {}) {     // [x, y], or one number for both
  if (value.kind() == Json::Kind::List) return {number(value.el(1), 0), number(value.el(2), 0)};
  return value ? Point{1, 1} * number(value, 0) : otherwise;
}

Tint tint(const Json& color, const Json& opacity) {        // "#ffcc00"
  const std::string text = color.text();
  uint32_t rgb = 0xffffff;
  if (text.size() == 7) std::from_chars(text.data() + 1, text.data() + 7, rgb, 16);
  const auto channel = [&](int shift) { return static_cast<float>(rgb >> shift & 0xff) / 255; };
  return {channel(16), channel(8), channel(0), std::clamp(number(opacity, 1), 0.0f, 1.0f)};
}

Pose pose(const Json& data) {
  return {point(data["at"]), point(data["scale"], {1, 1}), number(data["turn"], 0), tint(data["color"], data["opacity"])};
}

Movement::Way way(const std::string& name) {
  return name == "even" ? Movement::Way::Even : name == "jump" ? Movement::Way::Jump : Movement::Way::Smooth;
}

Movement movement(const std::string& name, const Json& data, const std::vector<Figure::Part>& parts) {
  Movement movement{.name = name, .length = std::max(kShortest, number(data["length"], 1)), .loops = data["loop"].flag()};
  for (const Figure::Part& part : parts) {
    auto& keys = movement.keys.emplace_back();
    const Json list = data["keys"][part.name];
    for (const Json& key : list) keys.push_back({number(key["time"], 0), way(key["way"].text()), pose(key)});
    std::ranges::stable_sort(keys, {}, &Movement::Key::time);
  }
  return movement;
}

std::shared_ptr<Figure> figure(std::string_view name, const Json& data) {
  auto figure = std::make_shared<Figure>();
  figure->name = name;
  const Point size = point(data["size"]), scale = Point{1, 1} * number(data["scale"], 1);
  figure->size = {size.x * scale.x > 0 ? size.x * scale.x : 100, size.y * scale.y > 0 ? size.y * scale.y : 100};
  const Tint all = tint(data["color"], {});
  const Json parts = data["parts"], movements = data["movements"];
  for (const std::string& part : parts.fields()) {
    const Json row = parts[part];
    const auto carrier = std::ranges::find(figure->parts, row["on"].text(), &Figure::Part::name);
    const int on = carrier == figure->parts.end() ? -1 : static_cast<int>(carrier - figure->parts.begin());
    const Point own = point(row["size"]);
    Pose rest = pose(row);
    if (on < 0) {
      rest.at = rest.at * scale.x;
      rest.scale = rest.scale * scale.x;
    }
    rest.tint = rest.tint * all;
    figure->parts.push_back(
        {part, row["picture"].text(), on, point(row["anchor"], {0.5f, 0.5f}), {own.x, own.y}, row["upright"].flag(), number(row["rate"], 0), rest});
  }
  for (const std::string& one : movements.fields()) figure->described.push_back(movement(one, movements[one], figure->parts));
  if (figure->described.empty()) figure->described.push_back(movement("*", {}, figure->parts));
  figure->first = data["first"] ? data["first"].text() : figure->described.front().name;
  return figure;
}

// ---- Where the data come from
Json file(const std::string& path) {                       // nothing when there is none, or a damaged one
  Json::Error error;
  const auto text = Files::read(path);
  const Json data = text ? Json::parse(*text, &error) : Json();
  if (error) Log::once(fmt::format("{}:{}: {}", path, error.line, error.message));
  return data;
}

const Json& table() {                                      // read anew when a patch has brought another
  static std::string from;
  static Json rows;
  constexpr const char* kName = "animations/table.json";
  if (std::string path = Files::path(kName); path != from) {
    from = std::move(path);
    rows = file(kName);
  }
  return rows;
}

Json described(std::string_view name) {                    // a file of its own wins over the table
  if (const Json own = file(fmt::format("animations/{}.json", name))) return own;
  const std::vector<std::string> names = table().fields();
  const Fit fit = bestFit(names, name);
  return fit ? table()[names[fit.index]] : Json();
}

Json merged(Json base, const Json& over) {                 // field by field, all the way down
  if (base.kind() != Json::Kind::Map || over.kind() != Json::Kind::Map) return over;
  for (const std::string& field : over.fields()) base.set(field, merged(base[field], over[field]));
  return base;
}

Json complete(std::string_view name, int depth = 0) {      // with what it is like
  constexpr int kDeepest = 8;
  Json data = described(name);
  const std::string like = data["like"].text();
  if (like.empty()) return data;
  const Json base = depth < kDeepest ? complete(like, depth + 1) : Json();
  if (!base) Log::once(fmt::format("animation {}: there is no \"{}\" to be like", name, like));
  return merged(base, data);
}

// State, speed and length are real, so that what waits for its end goes on. The missing picture shows and reports the names.
constexpr const char* kBox =
    R"({"size": 120, "parts": {"box": {"picture": "{name} {movement}", "at": 60, "size": 120, "opacity": 0.8}}, "movements": {"first": {}, "*": {}}})";

std::map<std::string, std::shared_ptr<Figure>, std::less<>> figures;

std::pair<std::string_view, std::string_view> nameAndLook(std::string_view name) {   // "qibing+old"
  const size_t plus = std::min(name.find('+'), name.size());
  return {name.substr(0, plus), name.substr(plus)};
}

float mix(float from, float to, float t) { return from + (to - from) * t; }
Point mix(Point from, Point to, float t) { return from + (to - from) * t; }
Tint mix(const Tint& from, const Tint& to, float t) {
  return {mix(from.red, to.red, t), mix(from.green, to.green, t), mix(from.blue, to.blue, t), mix(from.alpha, to.alpha, t)};
}
}  // namespace

std::shared_ptr<Figure> Figure::of(std::string_view name) {
  const auto known = figures.find(name);
  if (known != figures.end()) return known->second;
  const Json data = complete(nameAndLook(name).first);
  return figures.emplace(name, ::figure(name, data["parts"].size() > 0 ? data : Json::parse(kBox))).first->second;
}

void Figure::forget(std::string_view name) {
  if (const auto known = figures.find(name); known != figures.end()) figures.erase(known);
}

void Figure::forgetAll() { figures.clear(); }

const Movement& Figure::movement(std::string_view asked) {
  if (asked.empty()) asked = first;
  if (const auto found = known.find(asked); found != known.end()) return found->second;

  std::vector<std::string> names;
  for (const Movement& movement : described) names.push_back(movement.name);
  const Fit fit = bestFit(names, asked);
  if (!fit) Log::once(fmt::format("animation {} has no movement {}", name, asked));
  Movement own = described[fit.index];                     // the first one for an unknown name
  own.name = asked;
  const auto [plain, look] = nameAndLook(name);
  for (const Part& part : parts) {
    std::string picture = filled(filled(filled(part.picture, "{name}", plain), "{look}", look), "{movement}", asked);
    for (size_t i = 0; i < fit.stars.size(); ++i) picture = filled(picture, fmt::format("{{{}}}", i + 1), fit.stars[i]);
    own.pictures.push_back(picture.empty() ? nullptr : pictures::find(picture));
  }
  return known.emplace(asked, std::move(own)).first->second;
}

bool Movement::still() const {
  return std::ranges::all_of(keys, [](const auto& part) { return part.size() < 2; });
}

Pose Movement::pose(size_t part, double time) const {
  const std::vector<Key>& all = keys[part];
  if (all.empty()) return {};
  const auto now = static_cast<float>(time / length);
  const auto next = std::ranges::upper_bound(all, now, {}, &Key::time);
  const bool early = next == all.begin(), late = next == all.end();
  if ((early || late) && !loops) return (early ? all.front() : all.back()).pose;
  const Key &from = early ? all.back() : *(next - 1), &to = late ? all.front() : *next;
  const float start = early ? from.time - 1 : from.time, end = late ? to.time + 1 : to.time;
  if (from.way == Way::Jump || end <= start) return from.pose;
  float t = (now - start) / (end - start);
  if (from.way == Way::Smooth) t = t * t * (3 - 2 * t);
  const Pose &a = from.pose, &b = to.pose;
  return {mix(a.at, b.at, t), mix(a.scale, b.scale, t), mix(a.turn, b.turn, t), mix(a.tint, b.tint, t)};
}

Affine Pose::place() const {
  if (turn == 0) return {scale.x, 0, 0, scale.y, at.x, at.y};
  const float angle = -turn * std::numbers::pi_v<float> / 180, c = std::cos(angle), s = std::sin(angle);
  return {c * scale.x, s * scale.x, -s * scale.y, c * scale.y, at.x, at.y};
}
