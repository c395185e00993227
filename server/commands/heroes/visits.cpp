// Visits to heroes: free ones from time to time, others for gold or letters. After so many a hero comes for sure.
#include "server/commands/heroes/visits.h"

#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/heroes/visit_board.h"
#include "game/player/hero_growth.h"
#include "server/heroes.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr const char* kRecords = "getHeroVisitInfo";
constexpr int kOpen = 100, kLevel = 88;                    // percent of the way to the divine ones; level of the player

Json recordOf(const Player& player, int kind) { return player.world[kRecords].el(kind == kGoodHeroes ? 2 : 3); }
void change(Player& player, int kind, const Player::Change& how) { player.changePart(kRecords, kind == kGoodHeroes ? 2 : 3, how); }

void settle(Player& player) {
  const Json good = recordOf(player, kGoodHeroes), divine = recordOf(player, kDivineHeroes);
  if (!good["free_count"].flag() && good["endts"].whole() <= player.now() && player.profile().level() >= kLevel)
    change(player, kGoodHeroes, [](Json& now) { now.set("free_count", 1); });
  if (divine["process"].whole() < kOpen || divine["endts"].whole() > player.now()) return;
  change(player, kDivineHeroes, [](Json& now) {
    for (const char* field : {"process", "free_count", "endts"}) now.set(field, 0);
  });
}

// One whom he lacks, as long as there is any: the best of them when he has waited for him.
int heroFor(const Player& player, const VisitBoard& board, bool isSure) {
  const auto aptitude = [](int hero) { return ConfigData::getHeroInitInc(hero).base; };
  std::vector<int> all, lacking;
  for (const auto& [cell, hero] : board.heroes()) (heroRow(player, hero) ? all : lacking).push_back(hero);
  const std::vector<int>& some = lacking.empty() ? all : lacking;
  return isSure && !lacking.empty() ? *std::ranges::max_element(some, {}, aptitude)
                                    : some[static_cast<size_t>(roll(1, static_cast<int>(some.size()))) - 1];
}

std::string drawn(const Player& player, const VisitBoard& board, int64_t visits) {   // "item|count", as it is given
  constexpr int kLucky = 4;                                // in a hundred
  const bool isSure = board.untilSure(visits) == board.round();
  if (isSure || roll(1, 100) <= kLucky) return itemText(HERO_CARD, heroFor(player, board, isSure));
  const Item item = std::next(board.items().begin(), roll(0, static_cast<int>(board.items().size()) - 1))->second;
  return itemText(item.id, item.count);
}

Json visit(Player& player, int kind, int64_t code) {
  constexpr int kPause = 28800;                            // until the next free one
  settle(player);
  const Json record = recordOf(player, kind);
  const bool isFree = code == 0, byLetters = code >= 100, isGood = kind == kGoodHeroes;
  const int64_t count = isFree ? 1 : byLetters ? code / 100 : code;
  const auto [letter, one, ten] = visitPrice(kind);
  const int64_t price = isFree || byLetters ? 0 : count == 1 ? one : ten;
  if (count != 1 && count != 10) return refuse("寻访次数有误");
  if (!isGood && record["process"].whole() < kOpen) return refuse("神将寻访尚未激活");
  if (isFree && !record["free_count"].flag()) return refuse("免费次数不足");
  const std::string cost = byLetters ? itemText(letter, count) : itemText(GOLD, price);
  if (!isFree && !pay(player, cost)) return tooPoor(player, cost);

  const VisitBoard board(kind);
  const int64_t before = record["total_visit"].whole();
  Json prizes = Json::array();
  for (int64_t i = 1; i <= count; ++i) prizes.add(give(player, drawn(player, board, before + i)).el(1));
  change(player, kind, [&](Json& now) {
    if (isFree) countIn(now, "free_count", -1);
    if (isFree && isGood) now.set("endts", player.now() + kPause);
    now.set("total_visit", before + count);
  });
  if (isGood) nearDivineHeroes(player, count);
  present(player, Json::array({player.data("getBaseRewardCfg")[count == 1 ? "heroVisit_one" : "heroVisit_ten"]}));
  return ok(prizes, Json::array({recordOf(player, kGoodHeroes), recordOf(player, kDivineHeroes)}), price);
}

const Command replies[] = {
    {kRecords,
     [](Player& player, const Json&) {
       settle(player);
       return player.world[kRecords];
     }},
    {"visitBrilliantHero", [](Player& player, const Json& arguments) { return visit(player, kGoodHeroes, arguments.el(1).whole()); }},
    {"visitSecretHero", [](Player& player, const Json& arguments) { return visit(player, kDivineHeroes, arguments.el(1).whole()); }}};

}  // namespace

void nearDivineHeroes(Player& player, int64_t percent) {
  constexpr int kStay = 86400;
  const int64_t before = recordOf(player, kDivineHeroes)["process"].whole();
  if (before >= kOpen) return;
  change(player, kDivineHeroes, [&](Json& record) {
    record.set("process", std::min<int64_t>(kOpen, before + percent));
    if (before + percent < kOpen) return;
    record.set("free_count", 1);
    record.set("endts", player.now() + kStay);
  });
}

}  // namespace server
