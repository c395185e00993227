/*
 * Keeps a list of coming events in each player's world and runs those that have fallen due. Later
 * objects enter an act under a name during static initialization; at() files a row with time, name
 * and argument, and workOff() takes rows from the front, finds the act by its name and calls it. A
 * saved row holds the name alone, so a kind that is renamed no longer answers to rows filed
 * before. The rows must stay in order of time, since only the first of them is read to learn what
 * is due.
 */
#include "server/clock.h"

#include "engine/log.h"
#include "engine/time.h"
#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "server/game_time.h"
#include "server/samples.h"

namespace server {
namespace {

constexpr int64_t kDay = 86400;
constexpr const char* kRows = "later";                     // in the player's world, the next one first

struct Kind {
  Later::Act act;
  Missed missed;
};
// A static inside the function is made at its first use, so it is there whichever source file has
// its Later objects constructed first.
std::map<std::string, Kind, std::less<>>& kinds() {
  static std::map<std::string, Kind, std::less<>> all;     // they enter themselves before main() starts
  return all;
}

// With 0 an overdue row keeps its own time, however old. A name that nobody entered is treated
// like LastDays.
int64_t soonest(std::string_view name) {                   // what should have happened before happens then
  constexpr int64_t kLastDays = 10 * kDay;
  const auto kind = kinds().find(name);
  return kind != kinds().end() && kind->second.missed == Missed::All ? 0 : gameTime() - kLastDays;
}

int64_t dueOf(const Player* player) {                      // when something happens to him next
  const Json next = player->world[kRows].el(1);
  return next ? next["at"].whole() : std::numeric_limits<int64_t>::max();
}

// As the rows are sorted, nothing is to be done if the first is recent enough. Otherwise rows of
// LastDays kinds older than ten days are lifted to that limit, which can put them behind others,
// hence the new sort.
void skipMissed(Player& player) {
  if (dueOf(&player) >= soonest("")) return;
  Json all = Json::array();
  for (Json row : player.world[kRows]) {
    row.set("at", std::max(row["at"].whole(), soonest(row["what"].text())));
    all.add(row);
  }
  rows::sort(all, {{"at", Up}});
  player.world.set(kRows, all);
}

const Later pushes{"push", [](Player& player, const Json& push) { player.push(push.el(1).as<int>(), push.el(2)); }};

const Later others{"others", [](Player& player, const Json& number) {
                     const Json row = settled(player.world["others"].el(number.whole()), player.now()), replies = row["set"], push = row["push"];
                     if (!row || !player.line) return;     // they begin anew with him
                     for (const std::string& command : replies.fields()) player.world.set(command, replies[command]);
                     if (push) player.push(push.el(1).as<int>(), push.el(2));
                     if (const int64_t pause = row["every"].whole()) others.at(player, player.now() + pause, number);
                   }};

const Later days{"dayIsOver", [](Player& player, const Json&) {
                   // If two days ended 36 and 12 hours ago, only the second lies less than a day
                   // back, so renew() runs once.
                   if (player.now() + kDay > gameTime()) player.renew();               // of many days that he has missed the last one counts
                   followDays(player);
                 }};

}  // namespace

Later::Later(const char* itsName, Missed missed, Act act) : name(itsName) {
  if (!kinds().try_emplace(name, std::move(act), missed).second)
    throw std::logic_error(fmt::format("two things that happen later are called {}", name));
}

// Removing the row of the same name and argument first makes a second call move the event instead
// of doubling it. The new row goes before the first later one: among 100, 200 and 300 a new 200
// gets place 3, so events of one time run in the order in which they were filed.
void Later::at(Player& player, int64_t when, const Json& about) const {
  never(player, about);
  when = std::max({when, player.now() + 1, soonest(name)});                // what follows itself at once would never end
  player.change(kRows, [&](Json& all) {
    const auto next = std::ranges::find_if(all, [&](const Json& row) { return row["at"].whole() > when; });
    all.insert(std::ranges::distance(all.begin(), next) + 1, Json::map({{"at", when}, {"what", name}, {"about", about}}));
  });
}

void Later::never(Player& player, const Json& about) const {
  const Json all = player.world[kRows];
  const auto same = std::ranges::find_if(all, [&](const Json& row) { return row["what"] == Json(name) && row["about"] == about; });
  if (same != all.end()) player.change(kRows, [&](Json& now) { now.remove(std::ranges::distance(all.begin(), same) + 1); });
}

void pushAt(Player& player, int64_t when, Event event, const Json& payload) { pushes.at(player, when, Json::array({numberOf(event), payload})); }

void beginOthers(Player& player) {
  const Json rows = player.world["others"];
  for (int64_t number = 1; number <= rows.size(); ++number) others.at(player, player.now() + rows.el(number)["after"].whole(), number);
}

void followDays(Player& player) { days.at(player, player.now() + kDay); }

std::set<Player*> workOff(const std::vector<Player*>& all, double seconds) {
  for (Player* const player : all) skipMissed(*player);
  const double end = Time::steady() + seconds;
  std::set<Player*> worked;
  // One event is run even if no seconds are given, so a call always gets on when something is due.
  while (!all.empty() && (worked.empty() || Time::steady() < end)) {
    // Chosen anew in each round, because an act may file further rows, for any of the players.
    Player& player = **std::ranges::min_element(all, {}, dueOf);
    const int64_t due = dueOf(&player);
    if (due > gameTime()) break;
    const Json next = player.world[kRows].el(1);
    // Taken out before the act runs: the act may file rows itself, and the first place could then
    // be another's.
    player.change(kRows, [](Json& rows) { rows.remove(1); });
    worked.insert(&player);
    const auto kind = kinds().find(next["what"].text());
    player.moment = player.everybody->moment = due;        // also for those whom he meets then
    if (kind == kinds().end())
      Log::info("nobody knows what {} was to be", next.write());
    else
      Errors::guarded("local game", [&] { kind->second.act(player, next["about"]); });
    player.moment = player.everybody->moment = 0;
  }
  return worked;
}

bool isDue(const std::vector<Player*>& all) {
  return std::ranges::any_of(all, [](const Player* player) { return dueOf(player) <= gameTime(); });
}

}  // namespace server
