#pragma once
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

struct Drawing;
struct Table;

// The words on pictures in another language.
class Signs {
 public:
  Signs() = default;                                       // as they are painted
  // A table of words: {"新": "New", "令": ""}; "" stays as it is painted. "战 battle/stamp.png" is the word on that picture alone,
  // "攻 book/*" on all whose names begin so.
  explicit Signs(const std::filesystem::path& table);
  // The words of that table in another script: `others` is the same table, converted.
  Signs(const std::filesystem::path& table, const std::filesystem::path& others);

  int letters(std::string_view word) const;                // how much room it takes; a Chinese sign counts two

  // Writes them on the drawings, and leaves only those that this changes. Latin letters are as high as the signs where they have room: as much as
  // the signs had, or <text room="4.2">, so many signs.
  void write(Table&) const;

 private:
  using Missing = std::map<std::string, std::string, std::less<>>;   // words that the table lacks, and a picture with each
  using Words = std::map<std::string, std::string, std::less<>>;
  Words::const_iterator find(std::string_view word, std::string_view picture) const;
  std::string onPicture(const Drawing&, Missing&) const;

  Words words;
  std::string file;
};
