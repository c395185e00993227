// Treasures around the capital, while the victors feast. A clue leads each player to the red cloth; elsewhere there is little.
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "server/commands/wars/capital_war.h"
#include "server/commands/world/lands.h"
#include "server/purse.h"

namespace {

constexpr const char *kClue = "getUserStateDinner", *kPoints = "warPoints";

int64_t priceOf(const Player& player, int64_t round) {
  constexpr int64_t kElsewhere = 10;
  const Json row = rows::find(player.data("getDigScore"), "round", round);
  return row ? row["score"].whole() : kElsewhere;
}

void giveNextClue(Player& player, int64_t round) {
  constexpr int64_t kRounds = 3;
  const Realm realm{player};
  Spot next{250, 250};
  while (!realm.isFree(next)) next = {roll(240, 260), roll(240, 260)};
  Json dinner = player.world[kClue];
  dinner.set("5", Json::map({{"round", round}, {"task", next.castleId()}, {"status", round > kRounds ? 1 : 0}}));
  player.world.set(kClue, dinner);
}

Json dig(Player& player, const Json& castleId) {
  constexpr int kElsewhere = 100;
  const Json clue = player.world[kClue].el(5);
  const bool isThere = clue["status"].whole() == 0 && clue["task"].whole() == castleId.whole();
  const int64_t victor = capitalRecord(player)["state"].whole(), round = clue["round"].whole();
  const bool isVictor = victor == player.data("getPlayerInfo")["ustate"].whole();
  const int64_t price = priceOf(player, !isThere ? kElsewhere : isVictor ? std::max<int64_t>(0, round - 1) : round);
  const int64_t points = player.world[kPoints].whole();
  if (!Realm{player}.isFree(Spot::of(castleId))) return refuse("这里无法挖掘");
  if (points < price) return refuse("血战积分不足");
  player.world.set(kPoints, points - price);
  std::string found = isThere          ? fmt::format("{}|1,10|20", roll(2019, 2024))
                      : roll(1, 3) > 1 ? fmt::format("{}|{}", roll(1, 4), roll(1, 5) * 1000)
                                       : "";
  if (isThere || clue["task"].whole() == 0) giveNextClue(player, isThere ? round + 1 : round);
  return ok(0, found.empty() ? Json("") : give(player, found), 0);
}

const Command replies[] = {{"diggingInCenter", [](Player& player, const Json& given) { return dig(player, given.el(1)); }}};

}  // namespace
