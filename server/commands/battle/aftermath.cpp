#include "server/commands/battle/aftermath.h"

#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/player/player_ids.h"
#include "server/bonuses.h"
#include "server/commands/cabinet/drill_ground.h"
#include "server/commands/heroes/growth.h"
#include "server/commands/heroes/loyalty.h"
#include "server/commands/ladies/ladies.h"
#include "server/heroes.h"
#include "server/marches.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr const char* kSides[] = {"atk_hero", "def_hero"};

Json ownOf(const Player& player, const Json& heroes) {     // others may have sent the same ones
  Json own = Json::array();
  for (const Json& hero : heroes)
    if (hero["uid"].whole() == player.uid && heroRow(player, hero["h_id"].whole())) own.add(hero);
  return own;
}

// As much as they have killed, and more the higher they are.
void learn(Player& player, Json& log, const Json& own) {
  constexpr int64_t kWhole = 100;                          // the level at which a killed soldier brings one point
  int64_t killed = 0;
  for (const Json& hero : own) killed += hero["killCount"].whole();
  player.set("getPlayerInfo", "kills", player.data("getPlayerInfo")["kills"].whole() + killed);
  Json brought = log["rob_info"];
  for (const Json& hero : own) {
    const int64_t id = hero["h_id"].whole(), exp = killed * hero["h_lv"].whole() / kWhole;
    if (exp > 0) brought.add(teach(player, id, drilled(player, id, exp)));
  }
  log.set("rob_info", brought);
}

// With that help some of the wounded serve again, in the city.
Json recovered(Player& player, const Json& own) {
  Json all = Json::array();
  for (const Json& hero : own) {
    const int64_t lost = hero["h_blood_before"].whole() - hero["h_blood"].whole(), item = soldierItem(hero["soldierType"].whole());
    const auto count = static_cast<int64_t>(static_cast<double>(lost) * ownBuffRate(player, USER_BUFF_TYPE::SOLDIER_RECOVER));
    if (count <= 0) continue;
    present(player, itemText(item, count));
    all.add(Json::map({{"source", Json::array({"buff", USER_BUFF_TYPE::SOLDIER_RECOVER})}, {"uid", player.uid}, {"itemid", item}, {"count", count}}));
  }
  return all;
}

}  // namespace

void earnPrestige(Player& player, const Json& log) {
  int64_t all = 0;
  for (const char* side : kSides)
    for (const Json& hero : log["hero_info"][side])
      if (hero["uid"].whole() == player.uid) all += hero["getFace"].whole();
  if (all > 0) present(player, itemText(PRESTIGE, all));
}

Json takeHome(Player& player, Json& log) {
  const std::string kind = log["battle_type"].text();
  Json more = Json::map(), tired = Json::map();
  for (const char* side : kSides) {
    const Json own = ownOf(player, log["hero_info"][side]);
    if (own.size() == 0) continue;
    const bool won = log["win"].flag() == (side == kSides[0]);
    loseSoldiers(player, own);
    learn(player, log, own);
    if (kind == "castle" || kind == "city") befriendFighters(player, own);
    if (const Json back = recovered(player, own); back.size()) more.set("special_drop_info", back);
    if (won) continue;
    for (const Json& hero : own)
      if (const int64_t lost = tire(player, hero["h_id"].whole())) tired.set(hero["h_id"].text(), lost);
  }
  if (tired.size()) more.set("state_hero_loy", tired);
  earnPrestige(player, log);
  return more;
}

}  // namespace server
