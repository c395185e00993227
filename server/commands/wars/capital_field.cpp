/*
 * Plays out a war of three states over a capital: heroes stand at camps, passes or the capital,
 * march between them and fight one against one. A CapitalField holds the war's record unpacked,
 * and changes to its heroes and holders reach a record again through record(). One move() brings
 * perhaps a new hero, then arrivals and marching orders, then at most one duel at each pass and at
 * the capital. The counter "last" hands out rising numbers, and the lowest at a base fights first.
 */
#include "server/commands/wars/capital_field.h"

#include <algorithm>

#include "game/core/dice.h"
#include "game/core/rows.h"
#include "server/commands/battle/fights.h"
#include "server/fight.h"
#include "server/heroes.h"
#include "server/people.h"

namespace server {
namespace {

constexpr int kStates = 3, kFirstPass = 11;
constexpr int kPasses[] = {11, 12, 13};

// State 1 has pass 11, state 3 has pass 13.
int64_t passOf(int64_t state) { return kFirstPass + state - 1; }
bool isCamp(int64_t base) { return base <= kStates; }
// A marching hero keeps the "city" he left until he arrives, so the test of "to" is what keeps him
// out of fights and counts there.
bool canFight(const Json& hero) { return hero["status"].whole() == HeroInWar::Waits && hero["blood"].whole() > 0 && hero["to"].whole() == 0; }
bool isMadeUp(const Player& player, const Json& hero) { return static_cast<bool>(rows::find(people(player), "uid", hero["uid"].whole())); }

// What is left of his soldiers, and of his luck.
void suffer(Json& hero, const Json& entry, int64_t now) {
  constexpr int64_t kUntilRescue = 60;                     // seconds; then he goes home
  hero.set("blood", entry["h_blood"]);
  hero.set("kills", hero["kills"].whole() + entry["killCount"].whole());
  if (entry["h_blood"].whole() > 0) return;
  hero.set("status", HeroInWar::Beaten);
  hero.set("end_ts", now + kUntilRescue);
  hero.set("row", 0);
}

void triumph(Json& hero) {
  hero.set("row", hero["row"].whole() + 1);
  hero.set("best", std::max(hero["best"].whole(), hero["row"].whole()));
}

Troops troopOf(const Json& hero) {
  Json troop = hero["troop"];
  // The troop is his record from when he entered; without this he would fight again with soldiers
  // he has lost since.
  troop.set("h_blood", hero["blood"]);
  return {.leader = Json::map({{"t", 10001}, {"s", hero["state"]}, {"n", hero["uname"]}, {"uid", hero["uid"]}}), .heroes = Json::array({troop})};
}

}  // namespace

CapitalField::CapitalField(const Player& who, Json record) : player(who), all(std::move(record)), holders(all["bases"]) {
  for (const Json& hero : all["heroes"]) heroes.push_back(hero);
}

Json CapitalField::record() const {
  // Starts from all, so that "last" and fields this class does not touch survive.
  Json now = all, rows = Json::array();
  for (const Json& hero : heroes) rows.add(hero);
  now.set("bases", holders);
  now.set("heroes", rows);
  return now;
}

void CapitalField::begin(int64_t holder) {
  heroes.clear();
  holders = Json::map({{std::to_string(kCapitalBase), holder}});
  for (int state = 1; state <= kStates; ++state) {
    holders.set(std::to_string(state), state);
    holders.set(std::to_string(passOf(state)), state);
  }
  for (int round = 0; round < 4 * kStates; ++round) reinforce();
  // enter() put them into their camps; here they go straight to the front, so that the war opens
  // without a march.
  for (Json& hero : heroes)                                // those who have it are there already
    hero.set("city", hero["state"].whole() == holder && roll(0, 1) ? kCapitalBase : passOf(hero["state"].whole()));
}

void CapitalField::enter(const Json& lord, const Json& hero) {
  // One number serves twice: gcid keeps it, while arrive() replaces seq with a later one.
  const int64_t number = all["last"].whole() + 1;
  all.set("last", number);
  Json troop = hero;
  troop.remove("lord");                                    // the field knows whom he serves
  const auto before = std::ranges::find_if(heroes, [&](const Json& other) { return other["uid"] == lord["uid"] && other["h_id"] == hero["h_id"]; });
  // Copied first, as erase() and push_back() make iterators and pointers into heroes invalid.
  // Kills and best pass to the new row; his march, defeat and current row do not.
  const Json deeds = before == heroes.end() ? Json() : *before;           // he has been in this war already
  if (deeds) heroes.erase(before);
  heroes.push_back(Json::map({{"gcid", number},
                              {"uid", lord["uid"]},
                              {"uname", lord["uname"]},
                              {"state", lord["ustate"]},
                              {"h_id", hero["h_id"]},
                              {"hlv", hero["h_lv"]},
                              {"city", lord["ustate"]},
                              {"blood", hero["h_blood"]},
                              {"status", HeroInWar::Waits},
                              {"kills", deeds["kills"].whole()},
                              {"best", deeds["best"].whole()},
                              {"seq", number},
                              {"troop", troop}}));
}

// Attackers are all who are not of the holder's state, so two states may stand on one side.
std::vector<Json*> CapitalField::sideAt(int64_t base, bool defends) {
  std::vector<Json*> side;
  for (Json& hero : heroes)
    if (hero["city"].whole() == base && canFight(hero) && (hero["state"].whole() == stateAt(base)) == defends) side.push_back(&hero);
  std::ranges::sort(side, {}, [](const Json* hero) { return (*hero)["seq"].whole(); });
  return side;
}

Json CapitalField::baseRecord(int64_t base) const {
  int64_t soldiers[2] = {}, count[2] = {};
  for (const Json& hero : heroes)
    if (hero["city"].whole() == base && canFight(hero)) {
      const bool attacks = hero["state"].whole() != stateAt(base);
      soldiers[attacks] += hero["blood"].whole();
      ++count[attacks];
    }
  return Json::map({{"city", base},
                    {"state", stateAt(base)},
                    {"def_hero_count", count[0]},
                    {"def_soldier", soldiers[0]},
                    {"atk_hero_count", count[1]},
                    {"atk_soldier", soldiers[1]}});
}

// With seq 4, 7 and 9 on his side, the hero with 9 is third.
int64_t CapitalField::placeOf(const Json& hero) const {
  return 1 + std::ranges::count_if(heroes, [&](const Json& other) {
           return other["city"] == hero["city"] && other["state"] == hero["state"] && canFight(other) && other["seq"].whole() < hero["seq"].whole();
         });
}

// Asks for roads alone, not for who holds the ends: from camp 2 only to pass 12, from a pass or
// the capital to any other of these four.
bool CapitalField::leads(int64_t from, int64_t to) const {
  if (isCamp(to) || from == to) return false;
  return isCamp(from) ? to == passOf(from) : to == kCapitalBase || std::ranges::count(kPasses, to);
}

void CapitalField::march(Json& hero, int64_t to, int64_t seconds) const {
  hero.set("to", to);
  hero.set("arrives", player.now() + seconds);
}

void CapitalField::arrive(Json& hero, int64_t at) {
  hero.set("city", at);
  hero.set("seq", all["last"].whole() + 1);                // behind those who wait there
  all.set("last", hero["seq"]);
  hero.remove("to");
}

// ---- What they do

// One lord after the other brings a hero, and who was beaten comes back with new soldiers.
void CapitalField::reinforce() {
  constexpr int kMost = 8;                                 // of a state
  const int state = roll(1, kStates);
  const auto isHere = [&](const Json& lord, int64_t id) {
    return std::ranges::any_of(heroes, [&](const Json& hero) { return hero["uid"] == lord["uid"] && hero["h_id"].whole() == id; });
  };
  // Made-up heroes count in any status, the beaten too, since lead() brings them back; heroes of
  // those who play take no place.
  const auto count = std::ranges::count_if(heroes, [&](const Json& hero) { return hero["state"].whole() == state && isMadeUp(player, hero); });
  if (count >= kMost) return;
  for (const Json& lord : people(player)) {
    if (lord["ustate"].whole() != state) continue;
    constexpr int64_t kEach = 2;
    const Json own = heroesOf(lord);
    // The first hero not yet on the field enters and ends the search, so a call adds one at most.
    for (int64_t number = 1; number <= std::min(kEach, own.size()); ++number)
      if (const Json hero = own.el(number); !isHere(lord, hero["h_id"].whole())) return enter(lord, hero);
  }
}

// Made-up lords send theirs forward, and hold what they have.
void CapitalField::lead(int64_t pace) {
  const int64_t now = player.now();
  for (Json& hero : heroes) {
    // Arrivals come first, for real players too: who gets in now can fight in this very move, and
    // a made-up hero may get his next order below.
    if (hero["to"].whole() && hero["arrives"].whole() <= now) arrive(hero, hero["to"].whole());
    const bool isMadeUp = server::isMadeUp(player, hero), isLate = hero["status"].whole() == HeroInWar::Beaten && hero["end_ts"].whole() <= now;
    // A real player's hero does not return by himself; enter() has to give him a new row.
    if (isLate && !isMadeUp) hero.set("status", HeroInWar::Gone);
    if (isLate && isMadeUp) {
      hero.set("status", HeroInWar::Waits);
      hero.set("blood", hero["troop"]["h_blood_max"]);
      // As he can fight again, the code below sends him from the camp to his pass at once.
      hero.set("city", hero["state"]);
    }
    if (!isMadeUp || !canFight(hero)) continue;
    constexpr int kSeldom = 6;
    const int64_t here = hero["city"].whole(), state = hero["state"].whole();
    if (isCamp(here)) {
      march(hero, passOf(state), 2 * pace);
    } else if (here != kCapitalBase && stateAt(here) == state && baseRecord(here)["atk_soldier"].whole() == 0 && roll(1, kSeldom) == 1) {
      // Drawing the pass where he stands means the capital, and so does the coin: with even dice
      // 1/3 + 2/3 * 1/2, two marches of three.
      const int64_t other = kPasses[roll(0, std::ssize(kPasses) - 1)];
      march(hero, other == here || roll(0, 1) ? kCapitalBase : other, 2 * pace);
    }
  }
}

Json CapitalField::duel(Json& attacker, Json& defender) {
  const Json log = fight("city", troopOf(attacker), troopOf(defender), roll(1, 1'000'000));
  const Json one = log["hero_info"]["atk_hero"].el(1), other = log["hero_info"]["def_hero"].el(1);
  suffer(attacker, one, player.now());
  suffer(defender, other, player.now());
  // Both must have suffered by now, for suffer() writes the blood tested here. If both still have
  // soldiers, neither row changes.
  if (defender["blood"].whole() == 0) triumph(attacker);
  if (attacker["blood"].whole() == 0) triumph(defender);
  return Json::map({{"atk_hid", attacker["h_id"]},
                    {"def_hid", defender["h_id"]},
                    {"atk_kill", one["killCount"]},
                    {"def_kill", other["killCount"]},
                    {"atk_uname", attacker["uname"]},
                    {"def_uname", defender["uname"]}});
}

// The hero must be a row of heroes itself: duel() writes his losses into it, and those of a copy
// would not reach record().
Json CapitalField::assault(Json& hero) {
  const int64_t base = hero["city"].whole();
  const bool defends = stateAt(base) == hero["state"].whole();
  const std::vector<Json*> enemies = sideAt(base, !defends);
  // A base without defenders is not taken here; fightAt() does that in a move().
  if (isCamp(base) || enemies.empty() || !canFight(hero)) return {};
  return defends ? duel(*enemies[0], hero) : duel(hero, *enemies[0]);
}

void CapitalField::fightAt(int64_t base, News& news) {
  const std::vector<Json*> attackers = sideAt(base, false), defenders = sideAt(base, true);
  if (attackers.empty()) return;
  if (defenders.empty()) {
    // The first in line takes it for his state. With state 2 at seq 5 and state 3 at seq 8 it
    // falls to 2, and 3 then counts as attacker against 2.
    holders.set(std::to_string(base), (*attackers[0])["state"]);
    news.capitalFell |= base == kCapitalBase;
    return;
  }
  const Json report = duel(*attackers[0], *defenders[0]);
  news.killed += report["atk_kill"].whole() + report["def_kill"].whole();
  news.fights.add(report);
}

CapitalField::News CapitalField::move(int64_t pace) {
  News news;
  // Before lead(), so that a newcomer leaves his camp in the same move.
  if (roll(0, 2) == 0) reinforce();
  lead(pace);
  for (const int pass : kPasses) fightAt(pass, news);
  fightAt(kCapitalBase, news);
  return news;
}

}  // namespace server
