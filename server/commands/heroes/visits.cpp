// Visits to heroes: free ones from time to time, others for gold or letters. After so many a hero comes for sure.
#include "server/commands/heroes/visits.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "server/purse.h"

namespace {

constexpr const char* kRecords = "getHeroVisitInfo";
constexpr int kOpen = 100, kLevel = 88;                    // percent of the way to the divine ones; level of the player

struct Kind {
  int id, element, letter;
  int64_t one, ten;                                        // gold
  int pause;                                               // until the next free visit, 0 for none
};
constexpr Kind kGood{214, 2, 11018, 200, 1800, 28800}, kDivine{213, 3, 11019, 800, 6800, 0};

Json recordOf(const Player& player, const Kind& kind) { return player.world[kRecords].el(kind.element); }
void keep(Player& player, const Kind& kind, const Json& record) {
  Json reply = player.world[kRecords];
  reply.set(std::to_string(kind.element), record);
  player.world.set(kRecords, reply);
}

void settle(Player& player) {
  Json good = recordOf(player, kGood), divine = recordOf(player, kDivine);
  if (!good["free_count"].flag() && good["endts"].whole() <= player.now() && player.data("getPlayerInfo")["ulevel"].whole() >= kLevel) {
    good.set("free_count", 1);
    keep(player, kGood, good);
  }
  if (divine["process"].whole() < kOpen || divine["endts"].whole() > player.now()) return;
  for (const char* field : {"process", "free_count", "endts"}) divine.set(field, 0);
  keep(player, kDivine, divine);
}

std::string drawn(const Json& board, int64_t visits) {     // "item|count", as it is given
  constexpr int kLucky = 4;                                // in a hundred
  const int64_t first = board["fix_base"].whole(), step = std::max<int64_t>(1, board["fix_inc"].whole());
  const bool meets = (visits - first) % step == 0 || roll(1, 100) <= kLucky;
  const std::vector<std::string> all = fields(board[meets ? "show_hero" : "show_item"].text(), ';');
  const std::vector<int64_t> cell = numbers(all.at(static_cast<size_t>(roll(1, static_cast<int>(all.size())) - 1)), '|');
  return meets ? fmt::format("{}|{}", int{HERO_CARD}, cell.at(1)) : fmt::format("{}|{}", cell.at(1), cell.at(2));
}

Json visit(Player& player, const Kind& kind, int64_t code) {
  settle(player);
  Json record = recordOf(player, kind);
  const bool isFree = code == 0, byLetters = code >= 100;
  const int64_t count = isFree ? 1 : byLetters ? code / 100 : code, price = isFree || byLetters ? 0 : count == 1 ? kind.one : kind.ten;
  if (count != 1 && count != 10) return refuse("寻访次数有误");
  if (kind.id == kDivine.id && record["process"].whole() < kOpen) return refuse("神将寻访尚未激活");
  if (isFree && !record["free_count"].flag()) return refuse("免费次数不足");
  const std::string cost = byLetters ? fmt::format("{}|{}", kind.letter, count) : fmt::format("{}|{}", int{GOLD}, price);
  if (!isFree && !pay(player, cost)) return tooPoor(cost);

  if (isFree) {
    record.set("free_count", record["free_count"].whole() - 1);
    if (kind.pause) record.set("endts", player.now() + kind.pause);
  }
  const Json board = ConfigData::row("hero_chest", kind.id), bought = player.data("getBaseRewardCfg")[count == 1 ? "heroVisit_one" : "heroVisit_ten"];
  Json prizes = Json::array();
  for (int64_t i = 0; i < count; ++i) {
    record.set("total_visit", record["total_visit"].whole() + 1);
    prizes.add(give(player, drawn(board, record["total_visit"].whole())).el(1));
  }
  keep(player, kind, record);
  if (kind.id == kGood.id) nearDivineHeroes(player, count);
  present(player, Json::array({bought}));
  return ok(prizes, Json::array({recordOf(player, kGood), recordOf(player, kDivine)}), price);
}

const Command replies[] = {
    {kRecords,
     [](Player& player, const Json&) {
       settle(player);
       return player.world[kRecords];
     }},
    {"visitBrilliantHero", [](Player& player, const Json& arguments) { return visit(player, kGood, arguments.el(1).whole()); }},
    {"visitSecretHero", [](Player& player, const Json& arguments) { return visit(player, kDivine, arguments.el(1).whole()); }}};

}  // namespace

void nearDivineHeroes(Player& player, int64_t percent) {
  constexpr int kStay = 86400;
  Json record = recordOf(player, kDivine);
  const int64_t before = record["process"].whole();
  if (before >= kOpen) return;
  record.set("process", std::min<int64_t>(kOpen, before + percent));
  if (before + percent >= kOpen) record.set("free_count", 1), record.set("endts", player.now() + kStay);
  keep(player, kDivine, record);
}
