#pragma once
#include <algorithm>
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <iterator>
#include <limits>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

template <class T>
concept Number = (std::integral<T> && !std::same_as<T, bool>) || std::is_enum_v<T>;

// A value as the server sends it. Reading never fails; a Json is a counted handle, cheap to copy and safe to keep.
class Json {
 public:
  enum class Kind : uint8_t { Nothing, Flag, Whole, Real, Text, List, Map };

  Json() = default;
  Json(const Json& other) : word(other.word) {
    if (held()) ++record()->uses;
  }
  Json(Json&& other) noexcept : word(std::exchange(other.word, 0)) {}
  Json& operator=(Json other) noexcept {
    std::swap(word, other.word);
    return *this;
  }
  ~Json() {
    if (held() && --record()->uses == 0) free(record());
  }

  template <Number T> Json(T value) : Json(kWhole, static_cast<int64_t>(value)) {}
  template <std::same_as<bool> T> Json(T value) : word(pack(Kind::Flag, value)) {}
  Json(double);
  Json(const char*);
  Json(std::string_view);
  Json(const std::string&);
  static Json array(std::initializer_list<Json> = {});
  static Json map(std::initializer_list<std::pair<std::string_view, Json>> = {});

  struct Error {
    int line = 0, column = 0;
    std::string message{};
    explicit operator bool() const { return !message.empty(); }
  };
  static Json parse(std::string_view text, Error* = nullptr);   // nothing for a broken text; comments are allowed
  std::string write(bool indented = false) const;          // in the order and with the numbers as they came

  Json operator[](std::string_view field) const;          // also element "3" of a list
  Json operator[](int) const = delete;                     // el() counts from 1
  Json el(int64_t number) const;                          // also field "3" of a map
  // 0 for what is no number. What a server sends may be anything: too big a number gives one to which others can still be added.
  int64_t whole() const;
  double real() const;
  std::string text() const;                               // "" for a list or a map
  bool flag() const;                                       // true, or any number but 0
  template <class T> T as() const {
    constexpr int64_t kMost = 2'000'000'000;
    if constexpr (std::same_as<T, int>)
      return static_cast<int>(std::clamp(whole(), -kMost, kMost));
    else if constexpr (std::integral<T> && sizeof(T) < sizeof(int64_t))
      return static_cast<T>(std::clamp<int64_t>(whole(), std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
    else
      return static_cast<T>(whole());
  }
  Kind kind() const { return held() ? record()->kind : static_cast<Kind>(word & 7); }
  int64_t size() const;                                    // of a list or a map
  explicit operator bool() const { return word != 0; }     // is there anything; null reads as nothing

  // Changes copy first when somebody else holds the same record. A number is a place in a list: what follows moves.
  // A field is a name: the others keep theirs. A list becomes a map for it, and a map of 1 to n a list, when it must.
  void set(std::string_view field, Json value);
  void add(Json value);
  void insert(int64_t number, Json value);
  void remove(int64_t number);
  void remove(std::string_view field);

  class Iterator;                                          // walks the elements of a list and the values of a map
  Iterator begin() const;
  Iterator end() const;
  std::vector<std::string> fields() const;                // the names of a map, in their order; "1" to "n" for a list

 private:
  friend struct JsonInside;
  struct Record {
    uint32_t uses;
    Kind kind;
  };
  struct Whole {};
  static constexpr Whole kWhole{};
  Json(Whole, int64_t);
  static void free(Record*);
  static constexpr uint64_t pack(Kind kind, uint64_t value) { return value << 3 | static_cast<uint64_t>(kind); }
  bool held() const { return word != 0 && (word & 7) == 0; }
  Record* record() const { return reinterpret_cast<Record*>(word); }
  uint64_t word = 0;                                       // a record, or what is small itself, with its kind in the low bits
};

class Json::Iterator {
 public:
  using iterator_category = std::forward_iterator_tag;
  using value_type = Json;
  using difference_type = std::ptrdiff_t;
  using pointer = const Json*;
  using reference = const Json&;
  const Json& operator*() const { return *at; }
  Iterator& operator++() {
    ++at;
    return *this;
  }
  Iterator operator++(int) {
    Iterator before = *this;
    ++at;
    return before;
  }
  bool operator==(const Iterator&) const = default;

 private:
  friend class Json;
  const Json* at = nullptr;
};
bool operator==(const Json&, const Json&);                // the same content; 1 is 1.0, but not "1"; maps in any order
