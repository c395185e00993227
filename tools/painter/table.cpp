/*
 * Turns the JSON table of pictures into drawings with their svg. The text becomes a tree of cells;
 * then the named lists are taken from it, and after them the picture lines, which may use those
 * lists, a database query and the templates. A line grows into sets of values, and a set gives a
 * picture's name and svg. Finished pictures are registered before the lines, because a line leaves
 * out names that are finished already. A line that fails becomes a fault, and reading goes on with
 * the next.
 */
#include "tools/painter/table.h"

#include <fmt/format.h>
#include <rapidjson/error/en.h>
#include <rapidjson/reader.h>
#include <sqlite3.h>

#include <algorithm>
#include <charconv>
#include <fstream>
#include <memory>
#include <set>
#include <sstream>
#include <stdexcept>

#include "tools/painter/templates.h"

namespace fs = std::filesystem;
namespace {

using Texts = std::vector<std::string>;
using Lists = std::map<std::string, Texts, std::less<>>;

std::string read(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw std::runtime_error(fmt::format("can't read {}", path.string()));
  return {std::istreambuf_iterator<char>(file), {}};
}

// "1..7" and "01..12"; anything else is one text.
Texts range(const std::string& text) {
  int first = 0, last = 0;
  const size_t dots = text.find("..");
  if (dots == text.npos) return {text};
  const char* const end = text.data() + text.size();
  // Both numbers must fill their side of the dots completely, so "a..b" and "1..7x" stay one text.
  if (std::from_chars(text.data(), end, first).ptr != text.data() + dots || std::from_chars(text.data() + dots + 2, end, last).ptr != end)
    return {text};
  Texts numbers;
  // A first number with a leading 0 sets the width: "01..12" has dots == 2 and gives 01, 02 up to
  // 12. If last is below first, the list is empty and family() draws nothing for it.
  for (int n = first; n <= last; n++) numbers.push_back(fmt::format("{:0{}}", n, text.starts_with('0') ? dots : 1));
  return numbers;
}

// A value of the table that knows its place, for the faults.
struct Cell {
  enum Kind { Text, List, Object } kind = Text;
  size_t place = 0;
  std::string key, text;
  std::vector<Cell> cells;

  // Null for a text or a list, and for a name that is absent; of equal keys the first counts.
  const Cell* find(std::string_view name) const {
    const auto found = std::find_if(cells.begin(), cells.end(), [&](const Cell& cell) { return cell.key == name; });
    return kind == Object && found != cells.end() ? &*found : nullptr;
  }
};

// Hangs the parser's events into a tree. The stream must be the very one being parsed, since
// Tell() is asked while the parser runs.
class Builder : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Builder> {
 public:
  explicit Builder(const rapidjson::StringStream& source) : stream(source) {}
  // Stands above the table, so that the outermost value is added like the others; after a parse
  // without error it is root.cells[0].
  Cell root{.kind = Cell::List};

  bool Default() { return false; }                         // true, false and null have no place here
  bool String(const char* text, size_t length, bool) { return add({.text = {text, length}}); }
  bool RawNumber(const char* text, size_t length, bool) { return add({.text = {text, length}}); }
  bool Key(const char* text, size_t length, bool) {
    key.assign(text, length);
    // Values have no place of their own: they keep that of the last key, so an element of a list
    // is reported at the key before it.
    place = stream.Tell();
    return true;
  }
  bool StartObject() {
    add({.kind = Cell::Object});
    // The pointer holds while the child is open: new cells go into the child's vector, and the
    // parent's grows again after the child was popped.
    open.push_back(&open.back()->cells.back());
    return true;
  }
  bool StartArray() {
    add({.kind = Cell::List});
    open.push_back(&open.back()->cells.back());
    return true;
  }
  bool EndObject(size_t) {
    open.pop_back();
    return true;
  }
  bool EndArray(size_t) {
    open.pop_back();
    return true;
  }

 private:
  bool add(Cell cell) {
    cell.key = std::move(key);
    cell.place = place;
    open.back()->cells.push_back(std::move(cell));
    return true;
  }

  const rapidjson::StringStream& stream;
  // The path from root to the cell being filled. It points into this object, so a Builder must
  // stay where it was made.
  std::vector<Cell*> open{&root};
  std::string key;
  size_t place = 0;
};

// Elements of a list are taken as written; a range or "@name" is expanded just where it is the
// whole value.
Texts list(const Cell& value, const Lists& lists) {
  if (value.kind == Cell::Object) throw std::runtime_error("a value must be a text, a number or a list of these");
  Texts all;
  for (const Cell& one : value.cells) all.push_back(one.text);
  if (value.kind == Cell::List) return all;
  // "@quality[level]" depends on another value of the same picture, so it stays a text here until
  // pick() resolves it.
  if (!value.text.starts_with('@') || value.text.ends_with(']')) return range(value.text);
  const auto named = lists.find(std::string_view(value.text).substr(1));
  if (named == lists.end()) throw std::runtime_error(fmt::format("there is no list \"{}\"", value.text.substr(1)));
  return named->second;
}

class Database {
 public:
  // SQLite keeps the address of signs for letters(), so signs must outlive this object.
  Database(const fs::path& path, const Signs& signs) {
    if (sqlite3_open_v2(path.c_str(), &handle, SQLITE_OPEN_READONLY, nullptr) != SQLITE_OK)
      throw std::runtime_error(fmt::format("can't open {}: {}", path.string(), sqlite3_errmsg(handle)));
    // Without captures the lambda can serve as a C function; signs reaches it as user data. A null
    // word counts as empty.
    const auto letters = [](sqlite3_context* call, int, sqlite3_value** word) {
      const auto* text = reinterpret_cast<const char*>(sqlite3_value_text(word[0]));
      sqlite3_result_int(call, static_cast<const Signs*>(sqlite3_user_data(call))->letters(text ? text : ""));
    };
    sqlite3_create_function(handle, "letters", 1, SQLITE_UTF8, const_cast<Signs*>(&signs), letters, nullptr, nullptr);
  }
  ~Database() { sqlite3_close(handle); }
  Database(const Database&) = delete;

  // A list for each column.
  Lists columns(const std::string& question) const {
    sqlite3_stmt* made = nullptr;
    if (sqlite3_prepare_v2(handle, question.c_str(), -1, &made, nullptr) != SQLITE_OK) throw std::runtime_error(sqlite3_errmsg(handle));
    // Finalizes on the throw below too; a statement left open would keep sqlite3_close() from
    // closing.
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> statement(made, sqlite3_finalize);
    Lists lists;
    for (int i = 0; i < sqlite3_column_count(made); i++) lists[sqlite3_column_name(made, i)];   // known, also without rows
    int status = SQLITE_ROW;
    while ((status = sqlite3_step(made)) == SQLITE_ROW)
      for (int i = 0; i < sqlite3_column_count(made); i++) {
        // Null becomes an empty text. Left out, it would shift the later values of its column
        // against those of the other columns.
        const auto* cell = reinterpret_cast<const char*>(sqlite3_column_text(made, i));
        lists[sqlite3_column_name(made, i)].emplace_back(cell ? cell : "");
      }
    // The loop also ends on an error, and a half-read result must not pass for a whole one.
    if (status != SQLITE_DONE) throw std::runtime_error(sqlite3_errmsg(handle));
    return lists;
  }

 private:
  sqlite3* handle = nullptr;
};

class Reader {
 public:
  Reader(const fs::path& path, const fs::path& databasePath, const Signs& signs)
      : folder(path.parent_path()), database(databasePath, signs), templates(folder / "templates") {
    readFinished();

    const std::string source = read(path);
    const auto fault = [&](size_t place, std::string_view what) {
      // A place is a byte offset, so its line is 1 plus the line breaks before it.
      table.faults.push_back(fmt::format("{}:{}: {}", path.string(), 1 + std::count(source.begin(), source.begin() + place, '\n'), what));
    };
    rapidjson::StringStream stream(source.c_str());
    Builder builder(stream);
    // Numbers arrive as they are written, so 1.50 stays "1.50" in a name or in the svg.
    constexpr auto kFlags = rapidjson::kParseCommentsFlag | rapidjson::kParseTrailingCommasFlag | rapidjson::kParseNumbersAsStringsFlag;
    // The tree of a broken text is incomplete, so no line is read from it; the finished pictures
    // stay in the result.
    if (const auto result = rapidjson::Reader().Parse<kFlags>(stream, builder); result.IsError()) {
      fault(result.Offset(), rapidjson::GetParseError_En(result.Code()));
      return;
    }
    // An exception ends its own line, but pictures that the line added before it remain.
    const auto each = [&](const char* name, auto take) {
      const Cell* part = builder.root.cells[0].find(name);
      if (!part) return fault(0, fmt::format("the table must have \"{}\"", name));
      for (const Cell& cell : part->cells) {
        try {
          take(cell);
        } catch (const std::exception& error) {
          fault(cell.place, fmt::format("{}: {}", cell.key, error.what()));
        }
      }
    };
    // Comes before the pictures, since picture() compares names with it. No lists are known yet,
    // so "@name" can't be used here.
    if (const Cell* const starts = builder.root.cells[0].find("fine")) finely = list(*starts, {});
    // The right side is worked out first, so a list can name those above it, but not itself.
    each("lists", [&](const Cell& cell) { lists[cell.key] = list(cell, lists); });
    each("pictures", [&](const Cell& cell) { family(cell); });
  }

  Table table;

 private:
  void readFinished() {
    const fs::path finished = folder / "finished";
    if (!fs::exists(finished)) return;
    // The set sorts the paths, because a folder is walked in no specified order.
    std::set<fs::path> files;
    for (const auto& entry : fs::recursive_directory_iterator(finished))
      if (entry.is_regular_file()) files.insert(entry.path());
    // The name keeps folders and extension: finished/ui/bar.png is "ui/bar.png".
    for (const fs::path& file : files) add({.name = fs::relative(file, finished).string(), .finished = file});
  }

  // A picture for each value of the lists in its name; other lists advance with them and start again when they end.
  void family(const Cell& line) {
    Lists given;
    for (const Cell& cell : line.cells)
      if (cell.key != "rows") given[cell.key] = list(cell, lists);
    Lists columns;
    if (const Cell* rows = line.find("rows"); rows) columns = database.columns(rows->text);
    // A column replaces a value of the same name in the line.
    for (const auto& [column, values] : columns) given[column] = values;

    if (!given.contains("draw")) throw std::runtime_error("\"draw\" must name a template");

    size_t count = 1;
    for (const auto& [key, values] : given) {
      // A query without rows ends here with no picture. Going on would divide by a size of 0 in
      // the remainder below.
      if (values.empty()) return;
      // Just a plain {key} counts. With "jar{size}{tone}", sizes 1 to 3 and tones a and b, count
      // is 3 and the lists run side by side: 1a, 2b, 3a, not six pairs. With no list in the name,
      // one picture is made from the first values.
      if (line.key.find(fmt::format("{{{}}}", key)) != std::string::npos) count = std::max(count, values.size());
    }
    for (size_t i = 0; i < count; i++) {
      Values values;
      for (const auto& [key, all] : given) values[key] = all[i % all.size()];
      // Before pick(), so that a value from the words may be a pick too.
      addWords(values);
      // Goes in the order of the keys and changes values on the way: a pick sees the chosen value
      // of an earlier key, but the raw text of a later one.
      for (auto& [key, value] : values) value = pick(value, values);
      const std::string name = fill(line.key, values);
      // Rows may repeat a name, which is then passed over. Without rows a repeated name goes on to
      // add(), which throws.
      if (finishedNames.contains(name) || (line.find("rows") && names.contains(name))) continue;
      checkUse(line, columns, values);
      picture(name, values);
    }
  }

  // "hat:helmet beard:long" in the column "words".
  static void addWords(Values& values) {
    std::istringstream words(values["words"]);
    // Also removes the empty entry that the line above makes where there are no words.
    values.erase("words");
    for (std::string word; words >> word;) {
      const size_t colon = word.find(':');
      if (colon == word.npos) throw std::runtime_error(fmt::format("\"{}\" is no value with its name", word));
      // A word overrides a value of that name from the line or a column.
      values[word.substr(0, colon)] = word.substr(colon + 1);
    }
  }

  // A value that changes nothing is misspelt. Columns of the database may be left over.
  void checkUse(const Cell& line, const Lists& columns, const Values& values) const {
    const Places used = places(line.key);
    // A value may serve just as an index, like level in "@quality[level]", without a place in name
    // or template.
    const auto picks = [&](const std::string& key) {
      return std::any_of(line.cells.begin(), line.cells.end(), [&](const Cell& cell) { return cell.text.ends_with(fmt::format("[{}]", key)); });
    };
    for (const auto& [key, value] : values)
      if (key != "draw" && !columns.contains(key) && !used.names.contains(key) && !templates.takes(values.at("draw"), key) && !picks(key))
        throw std::runtime_error(fmt::format("the template \"{}\" has no place for \"{}\"", values.at("draw"), key));
  }

  // "@quality[level]" is the one of the list "quality" that the value "level" names, counted from 0.
  std::string pick(const std::string& text, const Values& values) const {
    const size_t open = text.find('[');
    if (!text.starts_with('@') || open == text.npos) return text;
    // In "@quality[level]" open is 8: the list's name is the 7 letters from 1, the value's the 15
    // - 8 - 2 = 5 letters from 9.
    const auto named = lists.find(std::string_view(text).substr(1, open - 1));
    const auto place = values.find(std::string_view(text).substr(open + 1, text.size() - open - 2));
    // A missing value becomes npos and a negative number a huge one, so the comparison with the
    // size turns both away. A text that starts with no number counts as 0.
    const size_t at = place == values.end() ? text.npos : static_cast<size_t>(std::atoi(place->second.c_str()));
    if (named == lists.end() || at >= named->second.size()) throw std::runtime_error(fmt::format("there is no {}", text));
    return named->second[at];
  }

  // Works on a copy of the values, since it removes "draw" and escapes the rest for the svg; the
  // name was made from the plain texts.
  void picture(const std::string& name, Values values) {
    const int fine = std::any_of(finely.begin(), finely.end(), [&](const std::string& start) { return name.starts_with(start); }) ? 2 : 1;
    Drawing drawing{.name = name, .fine = fine};
    const std::string from = values["draw"];
    values.erase("draw");
    for (auto& [key, value] : values) value = escaped(value);
    const Figure figure = templates.figure(from, values);

    drawing.width = std::atoi(figure.attribute("width").c_str());
    drawing.height = std::atoi(figure.attribute("height").c_str());
    // The limit is in pixels, without the margin: with fine 2 a side may have up to 1023 points. A
    // missing attribute gives 0 and throws too.
    if (drawing.width < 1 || drawing.height < 1 || drawing.width * fine > kLargest || drawing.height * fine > kLargest)
      throw std::runtime_error(fmt::format("must be 1 to {} points wide and high", kLargest / fine));
    const std::string centre = figure.attribute("centre");
    int x = 0, y = 0, width = 0, height = 0;
    if (!centre.empty()) {
      if (std::sscanf(centre.c_str(), "%d %d %d %d", &x, &y, &width, &height) != 4 || width < 1 || height < 1)
        throw std::runtime_error(fmt::format("has no room for its centre: {}", centre));
      drawing.centre = {x, y, width, height};
    }
    const int wide = drawing.width + 2 * kBleed, high = drawing.height + 2 * kBleed;
    // At 100 points and fine 2 the outer svg is 264 pixels wide with a viewBox of 132, which
    // doubles what is inside.
    const std::string box = fine == 1 ? "" : fmt::format(" viewBox=\"0 0 {} {}\"", wide, high);
    // The template's tag loses its "<svg" and goes on behind a new one that moves it into the
    // margin.
    drawing.svg =
        fmt::format("<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"{}\" height=\"{}\"{}><defs>{}</defs><svg x=\"{}\" y=\"{}\"{}{}</svg></svg>",
                    wide * fine, high * fine, box, figure.pieces, kBleed, kBleed, std::string_view(figure.tag).substr(4), figure.body);
    add(std::move(drawing));
  }

  void add(Drawing drawing) {
    if (drawing.name.find_first_of("\"\\\n") != std::string::npos) throw std::runtime_error(fmt::format("{} is no name for a picture", drawing.name));
    // Finished and drawn pictures share these names, so a name stands in the table once.
    if (!names.insert(drawing.name).second) throw std::runtime_error(fmt::format("\"{}\" is already drawn by another line", drawing.name));
    if (!drawing.finished.empty()) finishedNames.insert(drawing.name);
    table.drawings.push_back(std::move(drawing));
  }

  // Must be declared before templates, whose path is made from it.
  fs::path folder;
  Database database;
  Templates templates;
  Lists lists;
  Texts finely;                                            // how the names of pictures begin that have more pixels
  std::set<std::string> names, finishedNames;
};

}  // namespace

// The Reader lives until the end of this statement, so its table can be moved out.
Table readTable(const fs::path& path, const fs::path& database, const Signs& signs) { return std::move(Reader(path, database, signs).table); }
