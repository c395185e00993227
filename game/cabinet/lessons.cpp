/*
 * Turns the configuration of book abilities into lessons and decides whether a lesson has an
 * effect for a hero. A Lesson holds just an ability id and a quality; its name, picture and texts
 * are looked up anew at each call. What an actual book teaches comes from its own row, while what
 * a kind of book can teach is gathered through originals(). works() combines a check against the
 * hero's books with wakes(), which looks at the lady.
 */
#include "game/cabinet/lessons.h"

#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/core/texts.h"
#include "game/player/hero_growth.h"
#include "game/player/lady.h"

namespace {

Json leastOf(int ability) {                                // its row of the lowest quality
  Json all = ConfigData::rows("military_books_ability", ability);
  rows::sort(all, {{"mb_ability_quality", Up}});
  return all.el(1);
}

// The table for a kind of book yields the ability ids; the rows returned are those of leastOf(),
// which is where callers read names, qualities and the order.
Json originals(int make, int type) {                       // 1: for the main ability, 2: all others
  Json all = Json::array();
  for (const Json& row : ConfigData::rows("military_books_ability_original", make))
    if (row["mb_ability_type"].whole() == type) all.add(leastOf(row["mb_ability_id"].as<int>()));
  return all;
}

}  // namespace

Json Lesson::row() const { return ConfigData::find("military_books_ability", id, quality); }

std::string Lesson::name() const { return row()["name"].text(); }
std::string Lesson::picture() const { return fmt::format("book_skill/q_{}/{}.jpg", quality, leastOf(id)["mb_icon"].whole()); }
std::string Lesson::title() const {
  const std::string text = row()["desc"].text();
  // Cuts the detail off the end, leaving the title with its brackets. Without a closing bracket
  // the detail is the whole text and the title is empty.
  return text.substr(0, text.size() - detail().size());
}
std::string Lesson::detail() const {
  const std::string text = row()["desc"].text(), end = tr("】");         // of the title
  const size_t at = text.find(end);
  // Skips the whole bracket, which takes several bytes in UTF-8; a step of one would cut into the
  // character.
  return at == std::string::npos ? text : text.substr(at + end.size());
}

std::vector<Lesson> lessonsOf(const Book& book) {
  std::vector<Lesson> all;
  for (const Json& extra : book.row["extra"]) all.push_back({extra["extra_ability_id"].as<int>(), extra["extra_ability_quality"].as<int>()});
  return all;
}

std::vector<Lesson> loreOf(int make) {
  Json all = originals(make, 2);
  rows::sort(all, {{"show_order", Up}, {"mb_ability_id", Up}});
  std::vector<Lesson> lessons;
  for (const Json& row : all) lessons.push_back({row["mb_ability_id"].as<int>(), row["mb_ability_quality"].as<int>()});
  return lessons;
}

std::vector<std::string> mainLoreOf(int make) {
  std::vector<std::string> names;
  for (const Json& row : originals(make, 1)) names.push_back(row["name"].text());
  return names;
}

// Takes the first lesson in display order whose id lies in one of the two ranges, and returns it
// in quality 5 instead of the least quality that loreOf() gives. A kind of book below quality 5,
// or one without such a lesson, gives the default Lesson with id 0.
Lesson boundLesson(int make) {
  constexpr int kQuality = 5;
  const auto isBound = [](const Lesson& lesson) { return (lesson.id >= 1101 && lesson.id <= 1303) || (lesson.id >= 4007 && lesson.id <= 4015); };
  if (ConfigData::find("military_books", make)["quality"].whole() < kQuality) return {};
  const std::vector<Lesson> all = loreOf(make);
  const auto bound = std::ranges::find_if(all, isBound);
  return bound == all.end() ? Lesson() : Lesson{bound->id, kQuality};
}

std::string textOf(const std::vector<Lesson>& lessons) {
  std::string text;
  for (const Lesson& lesson : lessons) addField(text, lesson.row()["desc"].text(), '\n');
  return text;
}

// Lessons whose skilltype is not 1 need no lady. For the others she must be present, have at least
// the quality in "female_hero", and pass both configuration checks, the first of which depends on
// the hero.
bool wakes(const Lesson& lesson, int hero, const Json& lady) {
  const Json row = lesson.row();
  if (row["skilltype"].whole() != 1) return true;
  const int id = Lady{lady}.id(), quality = Lady{lady}.quality();
  return lady && quality >= row["female_hero"].whole() && ConfigData::checkFheroSpecial(hero, id) && ConfigData::isHigherFemaleHero(id, quality);
}

bool works(const Lesson& lesson, int hero, const Json& books, const Json& lady) {
  // Hero 0 ends the test at once, so neither the books nor the lady are looked at.
  return !hero || (!ConfigData::isBookSkillUnLight(hero, lesson.id, books) && wakes(lesson, hero, lady));
}
