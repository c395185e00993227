// Soldiers whom a player has set aside hunt bandits by themselves: every few minutes they beat some, lose a few of their own and bring home loot.
#include "game/config/ids.h"
#include "game/world/land.h"
#include "server/clock.h"
#include "server/commands/march/attacks.h"
#include "server/deeds.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr const char *kHunt = "getAutoBattleWild", *kCounts[] = {"infantry_num", "archer_num", "cavalry_num"};
constexpr int64_t kPause = 300;                            // seconds from one fight to the next
constexpr const char* kLacks = "huntLacksSoldiers";        // it has stopped for that, and goes on when there are some

constexpr const char* kHighest = "huntLevel";              // that they know how to beat
int64_t highest(const Player& player) { return std::max<int64_t>(1, player.world[kHighest].whole()); }
const Hears learns{{Deed::BeatEasily}, [](Player& player, const Told& told) {
                     if (told.of > highest(player)) player.world.set(kHighest, told.of);
                   }};
int64_t levelOf(const Player& player) { return std::clamp<int64_t>(player.data(kHunt)["auto_lv"].whole(), 1, highest(player)); }

Json told(const Player& player) {
  Json hunt = player.data(kHunt);
  hunt.set("maxLv", highest(player));
  return ok(hunt);
}

int64_t lossesOf(const Player& player) { return 15 + 2 * levelOf(player); }   // of each troop; too few don't go
bool canGo(const Player& player) {
  return std::ranges::all_of(kCounts, [&](const char* count) { return player.data(kHunt)[count].whole() >= lossesOf(player); });
}

bool loseSome(Player& player) {
  if (!canGo(player)) return false;
  const int64_t losses = lossesOf(player);
  const Json hunt = player.data(kHunt);
  for (const char* count : kCounts) player.set(kHunt, count, hunt[count].whole() - losses);
  return true;
}

const Later goesOn{"huntGoesOn", Missed::All, [](Player& player, const Json&) {
                     if (!loseSome(player)) {
                       player.world.set(kLacks, 1);
                       return player.set(kHunt, "open", 0);
                     }
                     const Land camp{Json::map({{"land_type", LandType::BANDITS}, {"land_lv", levelOf(player)}})};
                     const Json hunt = player.data(kHunt);
                     player.set(kHunt, "award", together({hunt["award"].text(), lootOf(player, camp)}));
                     player.set(kHunt, "killCount", hunt["killCount"].whole() + 1);
                     player.set(kHunt, "update_ts", player.now() + kPause);
                     goesOn.at(player, player.now() + kPause);
                   }};

Json open(Player& player, bool on) {
  player.world.set(kLacks, 0);
  player.set(kHunt, "open", on ? 1 : 0);
  player.set(kHunt, "update_ts", player.now() + kPause);
  if (on)
    goesOn.at(player, player.now() + kPause);
  else
    goesOn.never(player);
  return told(player);
}

Json reinforce(Player& player, int64_t troop) {            // as many as there are
  constexpr int64_t kMost = 30000;
  if (troop < 1 || troop > std::ssize(kCounts)) return refuse("没有这种士兵");
  const char* const count = kCounts[troop - 1];
  const int64_t now = player.data(kHunt)[count].whole(), more = std::min(kMost - now, held(player, soldierItem(troop)));
  if (more <= 0) return refuse("兵力不足");
  pay(player, itemText(soldierItem(troop), more));
  player.set(kHunt, count, now + more);
  return player.world[kLacks].flag() && canGo(player) ? open(player, true) : told(player);
}

const Command replies[] = {
    {kHunt, [](Player& player, const Json&) { return told(player); }},
    {"setAutoBattleWildOpen", [](Player& player, const Json& arguments) { return open(player, arguments.el(1).whole() == 1); }},
    {"setAutoBattleWildCount", [](Player& player, const Json& arguments) { return reinforce(player, arguments.el(1).whole()); }},
    {"setAutoBattleWildLv",
     [](Player& player, const Json& arguments) {
       player.set(kHunt, "auto_lv", std::clamp<int64_t>(arguments.el(1).whole(), 1, highest(player)));
       return told(player);
     }},
    {"getAutoBattleWildAward",
     [](Player& player, const Json&) {
       const Json loot = player.data(kHunt)["award"];
       player.set(kHunt, "award", "");
       return ok(give(player, loot));
     }},
};

}  // namespace

}  // namespace server
