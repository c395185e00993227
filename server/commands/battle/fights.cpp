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

void keepFight(Player& player, int64_t number, const Json& log) {
  constexpr int64_t kLogs = 20, kBriefs = 100;
  Json all = player.world[kFights] ? player.world[kFights] : Json::array(), brief = log;
  brief.remove("roundInfos");
  all.add(Json::map({{"number", number}, {"log", log.write()}, {"brief", brief}}));
  if (const int64_t old = all.size() - kLogs; old > 0) {
    Json forgotten = all.el(old);
    forgotten.remove("log");
    all.set(std::to_string(old), forgotten);
  }
  if (all.size() > kBriefs) all.remove(1);
  player.world.set(kFights, all);
}

Json foughtBefore(const Player& player, int64_t number) { return rows::find(player.world[kFights], "number", number)["brief"]; }

}  // namespace server
