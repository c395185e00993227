/*
 * Treats a Json list as records with an id field, and splits and joins texts of fields. placeOf
 * walks an array or a map alike to a one-based place, and nameOf turns that into the name by which
 * rows::put and rows::remove reach the row. rows::has reads a text of ids through numbers, which
 * itself builds on fields.
 */
#include "game/core/rows.h"

namespace {

// The first row with this id counts. 0 means none, and callers must test for it before nameOf,
// which subtracts 1.
int64_t placeOf(const Json& list, std::string_view key, int64_t id) {
  int64_t number = 0;
  for (const Json& row : list) {
    ++number;
    if (row[key].whole() == id) return number;
  }
  return 0;
}

// What stands there is called so. A server may send a list with gaps, or by ids, as a map.
std::string nameOf(const Json& list, int64_t place) {
  // For place 2, a map with the fields 11 and 12 gives "12", an array "2".
  return list.kind() == Json::Kind::Map ? list.fields()[static_cast<size_t>(place - 1)] : std::to_string(place);
}

// An empty value counts as a number, so a missing field is not compared as text with real numbers.
bool isNumber(const Json& value) { return value.kind() == Json::Kind::Whole || value.kind() == Json::Kind::Real || !value; }

int compare(const Json& a, const Json& b) {
  // Both must be numbers; otherwise the texts decide, and there "10" stands before "9".
  if (isNumber(a) && isNumber(b)) return a.real() < b.real() ? -1 : a.real() > b.real() ? 1 : 0;
  return a.text().compare(b.text());
}

}  // namespace

Json rows::find(const Json& list, std::string_view key, int64_t id) {
  for (const Json& row : list)
    if (row[key].whole() == id) return row;
  return {};
}

bool rows::has(const Json& ids, int64_t id) {
  if (ids.kind() == Json::Kind::Text) return std::ranges::count(numbers(ids.text()), id) > 0;
  if (ids.size() == 0) return ids && ids.kind() == Json::Kind::Whole && ids.whole() == id;
  return std::any_of(ids.begin(), ids.end(), [id](const Json& each) { return each.whole() == id; });
}

void rows::put(Json& list, std::string_view key, Json row) {
  const int64_t place = placeOf(list, key, row[key].whole());
  if (place == 0) return list.add(std::move(row));
  list.set(nameOf(list, place), std::move(row));
}

void rows::remove(Json& list, std::string_view key, int64_t id) {
  const int64_t place = placeOf(list, key, id);
  if (place == 0) return;
  const std::string name = nameOf(list, place);
  if (name == std::to_string(place))
    list.remove(place);
  else
    list.remove(name);
}

void rows::sort(Json& list, std::initializer_list<Order> by) {
  std::vector<Json> all(list.begin(), list.end());
  std::ranges::stable_sort(all, [&](const Json& a, const Json& b) {
    for (const Order& order : by)
      if (const int difference = compare(a[order.field], b[order.field])) return (difference < 0) == (order.direction == Up);
    return false;
  });
  // The result is an array even if a map came in: the names of its fields are gone.
  list = Json::array();
  for (Json& row : all) list.add(std::move(row));
}

// Empty fields count: "a||b" gives three, and "a|" gives "a" and an empty one.
std::vector<std::string> fields(std::string_view text, char separator) {
  std::vector<std::string> all;
  if (text.empty()) return all;
  for (size_t from = 0;;) {
    const size_t to = text.find(separator, from);
    all.emplace_back(text.substr(from, to == text.npos ? to : to - from));
    if (to == text.npos) return all;
    from = to + 1;
  }
}

void addField(std::string& text, std::string_view field, char separator) {
  if (!text.empty()) text += separator;
  text += field;
}

std::vector<int64_t> numbers(std::string_view text, char separator) {
  std::vector<int64_t> all;
  for (const std::string& field : fields(text, separator)) all.push_back(Json(field).whole());
  return all;
}
