#pragma once
#include <algorithm>
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/json.h"

enum Direction { Up, Down };
struct Order {
  std::string_view field;
  Direction direction = Up;
};

// Lists of records, told apart by an id field. Ids compare as whole numbers, whatever the wire made of them.
namespace rows {
Json find(const Json& list, std::string_view key, int64_t id);
bool has(const Json& ids, int64_t id);                     // a list of ids, or a text of them: "11,12,13"
void put(Json& list, std::string_view key, Json row);      // in place of the old one, else at the end
void remove(Json& list, std::string_view key, int64_t id);
void sort(Json& list, std::initializer_list<Order> by);    // equals keep their order
}  // namespace rows

std::vector<std::string> fields(std::string_view text, char separator = '|');   // empty text: empty list
std::vector<int64_t> numbers(std::string_view text, char separator = ',');
void addField(std::string& text, std::string_view field, char separator = ',');   // one more of them
inline int asInt(int64_t number) { return Json(number).as<int>(); }   // an id or a level; the nearest that one can hold

// So many from the front; what is missing reads as 0: const auto [item, count] = numbers<2>("10|50", '|');
template <size_t Count> std::array<int64_t, Count> numbers(std::string_view text, char separator = ',') {
  const std::vector<int64_t> all = numbers(text, separator);
  std::array<int64_t, Count> some{};
  std::copy_n(all.begin(), std::min(Count, all.size()), some.begin());
  return some;
}
