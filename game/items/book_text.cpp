/*
 * Turns the record of a military book into coloured runs and writes them to two widgets. Both
 * texts go through line(), so an entry without words takes no room, not even its break.
 */
#include "game/items/book_text.h"

#include "game/config/abilities.h"
#include "game/config/config_data.h"

namespace {

constexpr float kText = 20, kBreak = 15;
constexpr Color kMain{255, 222, 0}, kExtra{224, 159, 255};
Runs line(const std::string& text, Color color) { return text.empty() ? Runs() : Runs{RTE(text, kText, color), RTE("\n", kBreak)}; }

}  // namespace

Runs bookMainText(const Json& book) { return line(ConfigData::getMainPropertyString(book), kMain); }

Runs bookExtraText(const Json& book) {
  Runs all;
  for (const Json& extra : book["extra"]) {
    // An ability is looked up by id and quality together, so both must come with the entry.
    const Json ability = ConfigData::row("military_books_ability", extra["extra_ability_id"].whole(), extra["extra_ability_quality"].whole());
    all = all + line(ability["desc"].text(), kExtra);
  }
  return all;
}

void setPropertyPanel(const Widget& main, const Widget& others, const Json& book) {
  write(main, bookMainText(book));
  write(others, bookExtraText(book));
}
