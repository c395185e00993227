// Draws the pictures of res/art/pictures.json for the client.
//   painter TABLE FOLDER DATABASE
//   painter --contact TABLE FILE.png DATABASE [PREFIX]    those whose name begins so, or all, to look at them
// Before these, for another language, which gets only the pictures that differ there:
//   --signs WORDS.json              its words on them
//   --signs WORDS.json --as OTHERS.json    the same words, as a converted table writes them
#include <fmt/format.h>

#include "tools/painter/contact.h"
#include "tools/painter/paint.h"
#include "tools/painter/painted.h"
#include "tools/painter/signs.h"
#include "tools/painter/table.h"

namespace fs = std::filesystem;
namespace {

// Drawn aside first: a fault leaves the pictures of before.
void replaceFolder(const fs::path& folder, const std::vector<Painted>& painted) {
  const fs::path aside = folder.string() + ".new";
  fs::remove_all(aside);
  fs::create_directories(aside);
  writePictures(painted, aside);
  fs::remove_all(folder);
  fs::rename(aside, folder);
}

}  // namespace

int main(int count, char** arguments) {
  std::vector<std::string> words(arguments + 1, arguments + count);
  const auto option = [&](std::string_view name, size_t values) {
    std::vector<std::string> taken;
    if (words.size() <= values || words[0] != name) return taken;
    taken.assign(words.begin(), words.begin() + ptrdiff_t(1 + values));
    words.erase(words.begin(), words.begin() + ptrdiff_t(1 + values));
    return taken;
  };
  try {
    const auto file = option("--signs", 1), others = option("--as", 1);
    const bool contact = !option("--contact", 0).empty();
    if (words.size() < 3) {
      fmt::print(stderr, "painter [--signs WORDS.json [--as OTHERS.json]] [--contact] TABLE FOLDER|FILE.png DATABASE [PREFIX]\n");
      return 2;
    }
    const Signs signs = file.empty() ? Signs() : others.empty() ? Signs(file[1]) : Signs(file[1], others[1]);
    Table table = readTable(words[0], words[2], signs);
    if (!file.empty()) signs.write(table);
    for (const std::string& fault : table.faults) fmt::print(stderr, "{}\n", fault);
    if (!table.faults.empty()) return 1;
    if (contact) {
      if (words.size() > 3) std::erase_if(table.drawings, [&](const Drawing& drawing) { return !drawing.name.starts_with(words[3]); });
      drawContactSheet(paintAll(table.drawings), words[1]);
    } else {
      replaceFolder(words[1], paintAll(table.drawings));
    }
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
  return 0;
}
