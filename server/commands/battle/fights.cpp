// What is left of fights: their logs.
#include "server/commands/battle/fights.h"

#include "game/core/rows.h"
#include "server/mail.h"
#include "server/people.h"

namespace server {
namespace {

constexpr const char* kFights = "fights";                  // {number, log, brief}, the latest last

bool hasShared(const Player& owner, int64_t number) {      // a report of it
  const Json all = mailsOf(owner);
  return std::any_of(all.begin(), all.end(), [number](const Json& mail) {
    return mail["shared"].flag() && (mail["topinfo"]["bid"].whole() == number || mail["fight"].whole() == number);
  });
}

const Command replies[] = {{"getBattleLog", [](Player& player, const Json& arguments) {
                              const auto [owner, number] = sharedBy(player, arguments.el(1).whole());
                              const bool mayWatch = owner && (owner == &player || hasShared(*owner, number));
                              const Json log = mayWatch ? rows::find(owner->world[kFights], "number", number)["log"] : Json();
                              return log ? ok(log) : refuse("战报已失效");
                            }}};

}  // namespace

int64_t nextFight(const Player& player) {
  constexpr int64_t kFirst = 100000;
  const Json all = player.world[kFights];
  return all.size() ? all.el(all.size())["number"].whole() + 1 : kFirst;
}

namespace {

Json briefOf(Json log) {                                   // without blows, and without the rows of soldiers
  log.remove("roundInfos");
  Json sides = log["hero_info"];
  for (const char* side : {"atk_hero", "def_hero"}) {
    Json heroes = Json::array();
    for (Json hero : sides[side]) {
      hero.remove("soliders");
      heroes.add(hero);
    }
    sides.set(side, heroes);
  }
  log.set("hero_info", sides);
  return log;
}

}  // namespace

void keepFight(Player& player, int64_t number, const Json& log) {
  constexpr int64_t kLogs = 20, kBriefs = 250;             // a week's, as long as reports last
  const std::string kind = log["battle_type"].text();
  const bool isReported = kind != "pve" && kind != "boss"; // of the others only the number counts
  Json all = Json::array();
  for (const Json& row : Json(player.world[kFights]))
    if (row["brief"]) all.add(row);
  all.add(isReported ? Json::map({{"number", number}, {"log", log.write()}, {"brief", briefOf(log)}}) : Json::map({{"number", number}}));
  const auto canBeWatched = [](const Json& row) { return static_cast<bool>(row["log"]); };
  if (std::count_if(all.begin(), all.end(), canBeWatched) > kLogs) {
    int64_t oldest = 1;
    while (!canBeWatched(all.el(oldest))) ++oldest;
    Json forgotten = all.el(oldest);
    forgotten.remove("log");
    all.set(std::to_string(oldest), forgotten);
  }
  if (all.size() > kBriefs) all.remove(1);
  player.world.set(kFights, all);
}

Json foughtBefore(const Player& player, int64_t number) { return rows::find(player.world[kFights], "number", number)["brief"]; }

}  // namespace server
