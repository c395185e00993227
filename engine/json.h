#pragma once
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <iterator>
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
  Json(const Json& other) : node(other.node) { if (node) ++node->uses; }
  Json(Json&& other) noexcept : node(std::exchange(other.node, nullptr)) {}
  Json& operator=(Json other) noexcept { std::swap(node, other.node); return *this; }
  ~Json() { if (node && --node->uses == 0) free(node); }

  template <Number T> Json(T value) : Json(whole_, static_cast<int64_t>(value)) {}
  Json(bool);
  Json(double);
  Json(const char*);
  Json(std::string_view);
  Json(std::string);
  static Json array(std::initializer_list<Json> = {});
  static Json map(std::initializer_list<std::pair<std::string_view, Json>> = {});

  struct Error { int line = 0, column = 0; std::string message{}; explicit operator bool() const { return !message.empty(); } };
  static Json parse(std::string_view text, Error* = nullptr);   // nothing for a broken text; comments are allowed
  std::string write(bool indented = false) const;               // in the order and with the numbers as they came

  Json operator[](std::string_view field) const;          // also element "3" of a list
  Json operator[](int) const = delete;                    // el() counts from 1
  Json el(int64_t number) const;                          // also field "3" of a map
  int64_t whole() const;
  double real() const;
  std::string text() const;
  bool flag() const;
  template <class T> T as() const { return static_cast<T>(whole()); }
  Kind kind() const { return node ? node->kind : Kind::Nothing; }
  int64_t size() const;
  explicit operator bool() const { return node != nullptr; }  // is there anything; null reads as nothing

  void set(std::string_view field, Json value);           // copies first when somebody else holds the same record
  void add(Json value);
  void insert(int64_t number, Json value);
  void remove(int64_t number);
  void remove(std::string_view field);

  class Iterator;                                         // walks the elements of a list and the values of a map
  Iterator begin() const;
  Iterator end() const;
  std::vector<std::string> fields() const;                // the names of a map, in their order

 private:
  struct Node { int uses; Kind kind; };
  struct Whole {};
  static constexpr Whole whole_{};
  Json(Whole, int64_t);
  static void free(Node*);
  Node* node = nullptr;
  friend struct JsonInside;
};

class Json::Iterator {
 public:
  using iterator_category = std::forward_iterator_tag;
  using value_type = Json;
  using difference_type = std::ptrdiff_t;
  using pointer = const Json*;
  using reference = const Json&;
  const Json& operator*() const { return *at; }
  Iterator& operator++() { ++at; return *this; }
  Iterator operator++(int) { Iterator before = *this; ++at; return before; }
  bool operator==(const Iterator&) const = default;
 private:
  friend class Json;
  const Json* at = nullptr;
};
bool operator==(const Json&, const Json&);
