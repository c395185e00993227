// Attacks on what stands on the map: camps, strongholds and the castles of others.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/heroes/hero_types.h"
#include "game/mail/mail_types.h"
#include "game/world/land.h"
#include "server/clock.h"
#include "server/commands/battle/fights.h"
#include "server/commands/world/lands.h"
#include "server/fight.h"
#include "server/mail.h"
#include "server/marches.h"
#include "server/people.h"
#include "server/purse.h"

namespace {

constexpr int kLandsChanged = 5, kWins = 4, kLoot = 45;    // pushes

Troops defendersOf(const Player& player, const Land& land) {
  if (land.type() == LandType::CASTLE) return troopsOf(person(player, land.row["uid"].whole()));
  constexpr int kMost = 40, kHeroes = 3;                   // of the table of monsters
  const int level = std::clamp(land.row["land_lv"].as<int>(), 1, kMost);
  std::string heroes;
  for (int hero = 0; hero < kHeroes; ++hero) heroes += fmt::format("{}{}", hero ? "," : "", land.type() * 1000 + std::max(1, level - hero));
  const bool isTown = land.type() == LandType::TOWN;
  return troopsOf(Json::map({{"t", land.type()}, {"t_param", isTown ? land.castleId() : Json(level)}, {"lv", level}, {"s", land.state()}}), heroes);
}

std::string lootOf(const Player& player, const Land& land) {
  constexpr int kChance = 30;                              // percent, of what is not certain
  const int64_t level = std::max<int64_t>(1, land.row["land_lv"].whole());
  if (land.type() == LandType::CASTLE || land.type() == LandType::TOWN) return fmt::format("1|{0},2|{0},3|{0},4|{1}", level * 2000, level * 1000);
  std::string all;
  for (const Json& row : player.data("getAllWildDropInfo")) {
    if (row["w_type"].whole() != land.type() || row["w_lv"].whole() != level) continue;
    for (const int64_t item : numbers(row["drop"].text())) {
      if (!rows::has(row["certain_drop"], item) && roll(1, 100) > kChance) continue;
      all += fmt::format("{}{}|{}", all.empty() ? "" : ",", item, item <= IRON ? level * 400 : 1);
    }
  }
  return all;
}

Json listed(const Player& player, const std::string& loot) {
  Json all = Json::array();
  for (const std::string& one : fields(loot, ',')) {
    const std::vector<int64_t> item = numbers(one, '|');
    all.add(Json::map({{"itemid", item[0]}, {"count", item[1]}, {"uid", player.uid}}));
  }
  return all;
}

int64_t report(Player& player, const Land& land, int64_t fight, bool won) {        // the number of the mail
  const Json own = player.data("getPlayerInfo"), other = land.row;
  sendMail(player, Json::map({{"mtype", MailType::BATTLE_NORMAL},
                              {"title", "战报"},
                              {"topinfo", Json::map({{"bid", fight},
                                                     {"btype", 1},
                                                     {"win", won ? 1 : 0},
                                                     {"uid_atk", own["uid"]},
                                                     {"uid_def", other["uid"].whole()},
                                                     {"atk_state", own["ustate"]},
                                                     {"def_state", land.state()},
                                                     {"uname_atk", own["uname"]},
                                                     {"uname_def", other["castle_name"].text()},
                                                     {"ulv_atk", own["ulevel"]},
                                                     {"ulv_def", other["land_lv"]},
                                                     {"land_type_atk", LandType::CASTLE},
                                                     {"land_type_def", land.type()},
                                                     {"land_lv_atk", own["ulevel"]},
                                                     {"land_lv_def", other["land_lv"]},
                                                     {"castle_id_atk", own["castle_id"]},
                                                     {"castle_id_def", land.castleId()}})}}));
  return player.data("getMailsInfoInit2").el(1)["mid"].whole();
}

void beatCamp(Player& player, const Land& land) {          // others settle there later
  constexpr int64_t kPause = 1800;
  changeLand(player, land.spot(), Json::map({{"land_type", LandType::NOTHING}}), player.now() + kPause);
  if (land.type() != LandType::BANDITS) return;
  const Json wins = player.data("getWildBattleWinLv");
  const int64_t best = std::max(wins["atk_lv"].whole(), land.row["land_lv"].whole());
  player.setData("getWildBattleWinLv", Json::map({{"atk_lv", best}, {"win_count", wins["win_count"].whole() + 1}}));
  if (best > wins["atk_lv"].whole()) player.push(kWins, player.data("getWildBattleWinLv").write());
}

void fightThere(Player& player, Json army) {
  const Land land{Realm{player}.at(Spot::of(army["aim"]))};
  if (!land.row) return turnHome(player, army);            // somebody else was there before
  const int64_t number = nextFight(player);
  const bool isCity = land.kind().isCity();
  Json log = fight(isCity ? "castle" : "monster", troopsOf(player, numbers(army["heroes"].text())), defendersOf(player, land), number);
  const bool won = log["win"].whole() == 1;
  const std::string loot = won ? lootOf(player, land) : "";
  log.set("rob_info", listed(player, loot));
  keepFight(player, number, log);
  loseSoldiers(player, log["hero_info"]["atk_hero"]);
  const int64_t mail = report(player, land, number, won);
  if (won && !isCity) {
    beatCamp(player, land);
    player.push(kLoot, Json::map({{"mid", mail}, {"get", listed(player, loot)}, {"dropFreeAcc", 0}}).write());
  }
  army.set("load", loot);
  turnHome(player, army);
  player.push(kLandsChanged);
}

const Errand attack{"attack", {.duty = HERO_STATU::IN_ATK, .arrives = fightThere}};

Json whyNotThere(const Player& player, const Land& land) {
  if (!land.row) return refuse("目标已消失");
  if (land.castleId().whole() == player.data("getPlayerInfo")["castle_id"].whole()) return refuse("无法攻击自己的城池");
  if (land.row["protect_ts"].whole() == 1 || land.row["protect_ts"].whole() > player.now()) return refuse("对方处于保护中");
  const int64_t next = player.data("getWildBattleWinLv")["atk_lv"].whole() + 1;
  if (land.type() == LandType::BANDITS && land.row["land_lv"].whole() > next) return refuse("需要先击败更低级的流寇");
  return {};
}

Json sendArmy(Player& player, const Json& given) {
  const Land land{Realm{player}.at(Spot::of(given.el(1)))};
  const std::string heroes = given.el(2).text();
  if (const Json refusal = whyNotThere(player, land)) return refusal;
  if (const Json refusal = whyNot(player, heroes)) return refusal;
  const int64_t seconds = marchSeconds(player, given.el(1), land.type());
  const std::string food = marchFood(player, heroes, seconds);
  const bool gathers = land.kind().group == LandKind::Group::Resource;
  if (!pay(player, food)) return tooPoor(food);
  setOut(player, gathers ? "gather" : "attack", Json::map({{"heroes", heroes}, {"aim", given.el(1)}}), seconds);
  return ok(0, numbers(food, '|')[1]);
}

const Command replies[] = {{"doAtkCastle", sendArmy}, {"createAtkAct193", sendArmy}};

}  // namespace
