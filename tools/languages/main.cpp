// Knows every text that a player may read; tools/texts uses it, and the build.
#include <fmt/format.h>

#include <fstream>
#include <iterator>

#include "tools/languages/collect.h"

namespace {

constexpr const char* kUsage =
    R"(texts lacking FOLDER DATABASE TABLE   what that table of a language lacks, and what of it no text asks for any longer
texts list FOLDER DATABASE TABLE      all texts, those of the table as well: a line each, in quotation marks
texts sort TABLE                      the table in its order
)";

Json read(const std::string& file) {
  std::ifstream in(file);
  Json::Error error;
  const Json table = Json::parse(std::string{std::istreambuf_iterator<char>(in), {}}, &error);
  if (!table) throw std::runtime_error(fmt::format("{}:{}: {}", file, error.line, error.message));
  return table;
}

// Status 1 means that texts are lacking, so a build can tell it from 2, a failure. Needless texts
// are told but don't change the status.
int tellLacking(const Compared& found, const std::string& file) {
  for (const std::string& text : found.needless) fmt::print("no text asks for {}\n", Json(text).write());
  fmt::print("{} lacks {} texts\n", file, found.lacking.size());
  for (const std::string& line : found.lacking) fmt::print("{}\n", line);
  return found.lacking.empty() ? 0 : 1;
}

void list(FoundTexts texts, const Json& table) {
  for (const std::string& text : table.fields()) texts.try_emplace(text);   // some are put together while the client runs
  for (const auto& [text, place] : texts) fmt::print("{}\n", Json(text).write());
}

void sort(const Json& table) {
  std::map<std::string, std::string> lines;
  // Gives the values in step with the names from fields(), so it has to move on at each turn,
  // doubled names included.
  auto value = table.begin();
  for (const std::string& text : table.fields()) {
    // The map puts the names in the order of their bytes and keeps the first translation of each.
    // The same one again is dropped silently; a different one is told on stderr, apart from the
    // table on stdout.
    const auto [line, isNew] = lines.try_emplace(text, (*value).text());
    if (!isNew && line->second != (*value).text())
      fmt::print(stderr, "two translations of {}: kept {}, dropped {}\n", Json(text).write(), Json(line->second).write(), (*value).write());
    ++value;
  }
  const char* between = "{\n";
  // The opening bracket is handed out once, and a comma with a line break from then on, so no
  // comma follows the last line.
  for (const auto& [text, translated] : lines) fmt::print("{} {}: {}", std::exchange(between, ",\n"), Json(text).write(), Json(translated).write());
  fmt::print("\n}}\n");
}

}  // namespace

int main(int count, char** words) try {
  const std::string order = count > 1 ? words[1] : "";
  // Needs neither sources nor a database, so it is settled before the other orders are checked.
  if (order == "sort" && count == 3) {
    sort(read(words[2]));
    return 0;
  }
  // The usage goes out as the message of an error, so wrong words end with status 2 as well.
  if (count != 5 || (order != "lacking" && order != "list")) throw std::runtime_error(kUsage);
  const FoundTexts texts = collectTexts(words[2], words[3]);
  const Json table = read(words[4]);
  if (order == "lacking") return tellLacking(compare(texts, table), words[4]);
  list(texts, table);
  return 0;
} catch (const std::exception& error) {
  fmt::print(stderr, "{}\n", error.what());
  return 2;
}
