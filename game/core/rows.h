#pragma once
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

std::vector<std::string> fields(std::string_view text, char separator = '|');    // empty text: empty list
std::vector<int64_t> numbers(std::string_view text, char separator = ',');
