/*
 * Gathers the Chinese texts from C++, JSON and a SQLite database, and compares them with a table
 * of translations. Code goes through Scanner, which knows comments and quoted texts but no other
 * grammar; a literal that is JSON itself is taken apart, as are database cells in the LangKey
 * form. All these ways end in add(), which drops what isn't Chinese and keeps the first place of a
 * text. So the order of reading decides which place is told: sorted files first, then the
 * database.
 */
#include "tools/languages/collect.h"

#include <fmt/format.h>
#include <sqlite3.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

namespace {

namespace fs = std::filesystem;

// In UTF-8 the lead byte 0xe3 starts at U+3000, and bytes that follow a lead byte stay below 0xc0.
// So é (c3 a9) and … (e2 80 a6) don't count, while ， (ef bc 8c) does.
bool isChinese(std::string_view text) {                    // or has one of its signs, as ，
  return std::ranges::any_of(text, [](char letter) { return static_cast<unsigned char>(letter) >= 0xe3; });
}

void add(FoundTexts& texts, const std::string& text, const std::string& place) {
  if (isChinese(text)) texts.try_emplace(text, place);
}

void addValues(FoundTexts& texts, const Json& value, const std::string& place) {
  if (value.kind() == Json::Kind::Text) return add(texts, value.text(), place);
  for (const Json& each : value) addValues(texts, each, place);
}

void addLiteral(FoundTexts& texts, const std::string& text, const std::string& place) {
  // A text such as {1}级 begins like JSON but doesn't parse, and is then added whole.
  const Json inside = text.starts_with('[') || text.starts_with('{') ? Json::parse(text) : Json();
  if (inside)
    addValues(texts, inside, place);
  else
    add(texts, text, place);
}

// "LangKey({1}级{2})_LangArgs(3,兵营)" has {1}级{2}, 3 and 兵营.
void addColumn(FoundTexts& texts, const std::string& text, const std::string& place) {
  constexpr std::string_view kKey = "LangKey(", kArguments = ")_LangArgs(";
  const size_t key = text.find(kKey), middle = text.find(kArguments);
  if (key == text.npos || middle == text.npos) return add(texts, text, place);
  add(texts, text.substr(key + kKey.size(), middle - key - kKey.size()), place);
  // The last bracket ends the arguments, so they may hold brackets of their own. Each goes through
  // add(), which drops the 3 of the example.
  const size_t end = text.rfind(')');
  for (size_t from = middle + kArguments.size(); from < end;) {
    const size_t comma = std::min(text.find(',', from), end);
    add(texts, text.substr(from, comma - from), place);
    from = comma + 1;
  }
}

// Reads what C++ and JSON have in common: comments, and texts in quotation marks.
struct Scanner {
  std::string_view code;
  size_t at = 0;
  int line = 1;

  bool sees(std::string_view what) const { return code.substr(at, what.size()) == what; }
  char next(size_t further) const { return at + further < code.size() ? code[at + further] : '\0'; }
  // Steps forward go through here, which keeps line in step with at. It stops at the end of the
  // code, so at never passes it and substr() in sees() can't throw.
  void skip(size_t count) {
    for (; count > 0 && at < code.size(); --count) line += code[at++] == '\n';
  }
  void skipPast(std::string_view what) { skip(std::min(code.find(what, at), code.size()) - at + what.size()); }
  bool skipBlank() {                                       // or a comment
    const size_t before = at;
    if (sees("//"))
      skipPast("\n");
    else if (sees("/*"))
      skipPast("*/");
    else if (std::isspace(static_cast<unsigned char>(next(0))))
      skip(1);
    return at > before;
  }
  bool isMarked(size_t from) const {                       // from there to the end of the line that it has come to, or in the line above
    // The inner search finds the end of the line above, the outer one the place where that line
    // begins.
    const size_t start = code.rfind('\n', code.rfind('\n', from) - 1) + 1;
    return code.substr(start, code.find('\n', at) - start).find("not translated") != code.npos;
  }

  std::string raw() {
    // The delimiter between the quotation mark and the bracket has to come again at the end:
    // R"x(a)"b)x" ends at )x", and the )" within belongs to the text.
    const size_t open = std::min(code.find('(', at), code.size());
    const std::string end = fmt::format("){}\"", code.substr(at + 2, open - at - 2));
    skip(open + 1 - at);
    const size_t from = at, to = std::min(code.find(end, at), code.size());
    skip(to + end.size() - from);
    return std::string(code.substr(from, to - from));
  }
  std::string plain() {
    std::string text;
    for (skip(1); at < code.size() && next(0) != '"'; skip(1)) {
      if (next(0) == '\\') {
        skip(1);
        // Apart from n, what follows a backslash is taken as it stands, so an escaped quotation
        // mark joins the text and doesn't end it.
        text += next(0) == 'n' ? '\n' : next(0);
      } else {
        text += next(0);
      }
    }
    skip(1);
    return text;
  }
  std::string literal() {                                  // one, or more side by side
    std::string text;
    for (bool more = true; more;) {
      text += sees("R") ? raw() : plain();
      // Blanks and comments are crossed only to see whether another literal follows. If none does,
      // the scanner goes back right behind the last one, line number included, so that isMarked()
      // looks at the line where the text ends and not at a later one.
      const Scanner behind = *this;
      while (skipBlank()) continue;
      more = sees("\"") || sees("R\"");
      if (!more) *this = behind;
    }
    return text;
  }
};

void addDatabase(FoundTexts& texts, const std::string& file) {
  sqlite3* database = nullptr;
  if (sqlite3_open_v2(file.c_str(), &database, SQLITE_OPEN_READONLY, nullptr) != SQLITE_OK) throw std::runtime_error(file + " can't be read");
  const auto each = [database](const std::string& question, const auto& take) {
    sqlite3_stmt* rows = nullptr;
    if (sqlite3_prepare_v2(database, question.c_str(), -1, &rows, nullptr) != SQLITE_OK) throw std::runtime_error(sqlite3_errmsg(database));
    while (sqlite3_step(rows) == SQLITE_ROW) take(rows);
    sqlite3_finalize(rows);
  };
  // Only for names and for cells known to be text: a NULL cell would give a null pointer, of which
  // no string can be made.
  const auto text = [](sqlite3_stmt* row, int column) { return std::string(reinterpret_cast<const char*>(sqlite3_column_text(row, column))); };
  std::vector<std::string> tables;
  each("SELECT name FROM sqlite_master WHERE type = 'table' ORDER BY name", [&](sqlite3_stmt* row) { tables.push_back(text(row, 0)); });
  for (const std::string& table : tables)
    each(fmt::format("SELECT * FROM \"{}\"", table), [&](sqlite3_stmt* row) {
      for (int i = 0; i < sqlite3_column_count(row); ++i)
        if (sqlite3_column_type(row, i) == SQLITE_TEXT) addColumn(texts, text(row, i), fmt::format("{}.{}", table, sqlite3_column_name(row, i)));
    });
  sqlite3_close(database);
}

bool fits(std::string_view text, std::string_view pattern) {   // "第1天", "第$n天"
  const size_t from = pattern.find('$');
  // The parameter is the $ and the letters behind it. For 第$n天 a text has to begin with 第 and end
  // with 天; what stands between isn't checked.
  const size_t end = std::ranges::find_if_not(pattern.substr(from + 1), isalpha) - pattern.begin();
  return text.starts_with(pattern.substr(0, from)) && text.ends_with(pattern.substr(end));
}

bool isRead(const std::string& file) { return !file.starts_with("game/tools/") && !file.starts_with("server/web/patches/"); }

}  // namespace

void addCode(FoundTexts& texts, std::string_view code, const std::string& file) {
  for (Scanner scan{code}; scan.at < code.size();) {
    if (scan.sees("\"") || scan.sees("R\"")) {
      const size_t from = scan.at;
      const std::string place = fmt::format("{}:{}", file, scan.line), text = scan.literal();
      if (!scan.isMarked(from)) addLiteral(texts, text, place);
    } else if (scan.sees("'\\")) {
      scan.skip(4);                                        // a sign
    } else if (scan.sees("'") && scan.next(2) == '\'') {
      // Stepped over whole, or the quotation mark in '"' would open a text. The apostrophe in
      // 1'000 has no second one two characters on, so it goes to the last branch.
      scan.skip(3);
    } else if (!scan.skipBlank()) {
      scan.skip(1);
    }
  }
}

FoundTexts collectTexts(const std::string& root, const std::string& database) {
  std::vector<std::string> files{"res/theme.json"};
  for (const char* folder : {"game", "server", "res/layouts"})
    for (const fs::directory_entry& each : fs::recursive_directory_iterator(fs::path(root) / folder))
      if (const std::string type = each.path().extension(); type == ".cpp" || type == ".h" || type == ".json")
        files.push_back(each.path().lexically_relative(root));
  // Folders are walked in no fixed order; sorting makes the place that add() keeps the same on
  // each run.
  std::ranges::sort(files);
  FoundTexts texts;
  for (const std::string& file : files) {
    std::ifstream in(fs::path(root) / file);
    if (isRead(file)) addCode(texts, std::string{std::istreambuf_iterator<char>(in), {}}, file);
  }
  addDatabase(texts, database);
  return texts;
}

Compared compare(const FoundTexts& texts, const Json& table) {
  constexpr const char* kParameter = "$";                  // of a layout: "第$n天" becomes "第1天" and so on
  Compared result;
  std::vector<std::string> patterns;
  for (const auto& [text, place] : texts)
    if (text.find(kParameter) != text.npos)
      patterns.push_back(text);
    else if (!table[text])
      result.lacking.push_back(fmt::format(" {}: \"\",   // {}", Json(text).write(), place));
  // Needs the full list of patterns, hence a second loop. A text with a parameter is never told as
  // lacking; it only excuses its filled forms here, as 第$n天 does 第1天.
  for (const std::string& text : table.fields())
    if (isChinese(text) && !texts.contains(text) && std::ranges::none_of(patterns, [&](const std::string& each) { return fits(text, each); }))
      result.needless.push_back(text);
  return result;
}
