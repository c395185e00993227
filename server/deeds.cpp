/*
 * Counts what a player does, once for all time and once by day, and tells those who listen. did()
 * is the way in: it writes both counts and then calls each listener entered for that deed. The
 * other functions only read, either a single entry, a sum over everything, or a sum over the days
 * since some time.
 */
#include "server/deeds.h"

#include <fmt/format.h>

#include "engine/time.h"
#include "game/core/rows.h"

namespace server {
namespace {

constexpr const char *kAll = "deeds", *kByDay = "deedsByDay";              // "deed|of" and how often; the same in rows of each day
constexpr int64_t kKept = 70 * 86400;                      // longer than any activity runs

std::string nameOf(int deed, int64_t of) { return fmt::format("{}|{}", deed, of); }

void count(Json& counts, const std::string& name, int64_t more) {
  if (!counts) counts = Json::map();
  counts.set(name, counts[name].whole() + more);
}

using Counts = std::function<bool(int64_t of)>;
// Without a condition every "of" is counted for the deed.
int64_t sum(const Json& times, int deed, const Counts& counts) {
  int64_t all = 0;
  for (const std::string& name : times.fields()) {
    const auto [kind, of] = numbers<2>(name, '|');
    if (kind == deed && (!counts || counts(of))) all += times[name].whole();
  }
  return all;
}

// A static inside the function exists from the first call on, so the order in which the files set
// up their globals does not matter.
std::vector<std::pair<int, Hears::Act>>& listeners() {
  static std::vector<std::pair<int, Hears::Act>> all;      // they enter themselves before main() starts
  return all;
}

}  // namespace

Hears::Hears(std::initializer_list<Deed::Id> deeds, Act act) {
  for (const Deed::Id deed : deeds) listeners().emplace_back(deed, act);
}

void did(Player& player, int deed, int64_t of, int64_t times) {
  player.change(kAll, [&](Json& all) { count(all, nameOf(deed, of), times); });
  Json days = Json::array();
  for (const Json& day : player.world[kByDay])
    if (day["day"].whole() > player.now() - kKept) days.add(day);
  // Rows are added at the end, so only the last can be today's. It is taken out and put back with
  // the new count; otherwise a new row begins.
  Json today = days.el(days.size());
  const bool isToday = today && Time::midnight(today["day"].whole()) == Time::midnight(player.now());
  if (!isToday) today = Json::map({{"day", player.now()}});
  Json counts = today["did"];
  count(counts, nameOf(deed, of), times);
  today.set("did", counts);
  if (isToday) days.remove(days.size());
  days.add(today);
  player.world.set(kByDay, days);
  // Runs last, so that listeners already find this deed in both counts.
  for (const auto& [heard, act] : listeners())
    if (heard == deed) act(player, {deed, of, times});
}

int64_t didOf(const Player& player, int deed, int64_t of) { return player.world[kAll][nameOf(deed, of)].whole(); }
int64_t didInAll(const Player& player, int deed) { return sum(player.world[kAll], deed, {}); }
int64_t didSince(const Player& player, int64_t time, int deed, const Counts& counts) {
  int64_t all = 0;
  // Compares midnights, so the whole day of the given time counts, even what was done before that
  // hour. Days dropped after kKept are missing here, though not in didInAll().
  for (const Json& day : player.world[kByDay])
    if (Time::midnight(day["day"].whole()) >= Time::midnight(time) && day["day"].whole() <= player.now()) all += sum(day["did"], deed, counts);
  return all;
}
int64_t chargedToday(const Player& player) { return didSince(player, player.now(), Deed::Charged); }

}  // namespace server
