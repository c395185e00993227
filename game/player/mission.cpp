/*
 * Reads a mission from the client's table or from a record that the server sent. Which of mid,
 * mwid and mpid the row carries settles its id and kind, and the kind decides where the name comes
 * from and when it may be fought.
 */
#include "game/player/mission.h"

#include "game/config/config_data.h"
#include "game/config/names.h"
#include "game/core/rows.h"

std::string chapterName(int chapter) { return ConfigData::find("mission_chapter", chapter)["chname"].text(); }

Mission Mission::of(int id) {
  const Mission found{ConfigData::find("mission", id)};
  return found.id() == id ? found : Mission{};             // the table also has those that nobody fights for
}

// A bare number has no size and is looked up; a record is taken as it stands.
Mission Mission::read(const Json& given) { return given.size() > 0 ? Mission{given} : of(given.as<int>()); }

int Mission::id() const {
  for (const char* const field : {"mid", "mwid", "mpid"})
    if (row[field]) return row[field].as<int>();
  return 0;
}
Mission::Kind Mission::kind() const { return row["mwid"] ? Artifact : row["mpid"] ? Plans : Main; }
std::string Mission::name() const { return kind() == Plans ? PaperPiece_TYPE(id()) : row["mname"].text(); }

int64_t Mission::stamina() const {
  constexpr int64_t kUsual = 10;
  return row["need_tili"] ? row["need_tili"].whole() : kUsual;
}

std::vector<int> Mission::monsters() const {
  std::vector<int> all;
  for (const int64_t id : numbers(row["monst"].text())) all.push_back(asInt(id));
  return all;
}

Items Mission::reward(bool first) const { return getRewardTable(row[first ? "m_get_first" : "m_get_second"]); }

int64_t Mission::sweeps(int64_t stamina) const {
  constexpr int64_t kMost = 5;
  // 35 stamina at 10 each gives 3 sweeps, and 80 gives 5, not 8.
  return std::clamp<int64_t>(stamina / sweepStamina(), 0, kMost);
}

// With next at 13, main missions 13 and 12 can be fought, 12 as the last of its chapter, but not
// 11. One on the side that needs 12 is open, too.
bool Mission::canFight(int next) const { return kind() == Main ? id() == next || (id() < next && isLast()) : need() < next; }
