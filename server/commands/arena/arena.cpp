// The arena: a ladder on which two lords put their line-ups against each other. Nobody loses soldiers there.
#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "server/clock.h"
#include "server/commands/battle/aftermath.h"
#include "server/commands/heroes/robes.h"
#include "server/deeds.h"
#include "server/fight.h"
#include "server/heroes.h"
#include "server/people.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int64_t kPlaces = 3, kTries = 10, kRest = 300;   // heroes in a line-up; challenges a day, and seconds between them

Troops rested(Troops troops) {
  Json heroes = Json::array();
  for (Json hero : troops.heroes) {
    if (heroes.size() == kPlaces) break;
    hero.set("h_blood", hero["h_blood_max"]);
    heroes.add(hero);
  }
  troops.heroes = heroes;
  return troops;
}
Troops lineUp(const Player& player, const Json& sequence) { return rested(troopsOf(player, numbers(sequence.text()))); }
Troops defendersOf(const Player& player, const Json& rival) {         // the line-up that he has chosen, where somebody plays him
  const Player* const other = lord(player, rival["uid"].whole());
  if (!other) return rested(troopsOf(rival));
  const Json sequence = other->world["arena"]["def_seq"];
  return sequence.text().empty() ? rested(troopsOf(*other, idsOn(*other, Duty::Army))) : lineUp(*other, sequence);
}

// ---- The ladder: uids, the best first. It is the same for all.

constexpr const char* kLadder = "arenaLadder";

int64_t rankOf(const Json& ladder, int64_t uid) {          // one behind the last who stands there
  int rank = 1;
  while (rank <= std::ssize(ladder) && ladder.el(rank).whole() != uid) ++rank;
  return rank;
}

Json ladderOf(const Player& player) { return player.everybody->world[kLadder]; }

void enter(Player& player, int64_t rank) {                 // without a rank he begins at its end
  player.everybody->change(kLadder, [&](Json& ladder) {
    if (!ladder)
      for (const Json& each : people(player)) ladder.add(each["uid"]);
    const int64_t last = ladder.size() + 1;
    if (!rows::has(ladder, player.uid)) ladder.insert(rank > 0 ? std::min(rank, last) : last, player.uid);
  });
}

Json nearRivals(const Player& player, const Json& ladder) {         // some above him, some below
  constexpr int64_t kNear = 6;
  const int64_t own = rankOf(ladder, player.uid);
  std::vector<int64_t> ranks;
  const auto draw = [&](int64_t from, int64_t to, size_t count) {
    std::vector<int64_t> all;
    for (int64_t rank = std::max<int64_t>(1, from); rank <= std::min<int64_t>(ladder.size(), to); ++rank) all.push_back(rank);
    shuffle(all);
    ranks.insert(ranks.end(), all.begin(), all.begin() + static_cast<std::ptrdiff_t>(std::min(count, all.size())));
  };
  draw(own - kNear, own - 1, 3);
  draw(own + 1, own + kNear, 5 - ranks.size());
  std::ranges::sort(ranks);
  Json all = Json::array();
  for (const int64_t rank : ranks) all.add(ladder.el(rank));
  return all;
}

// ---- Duels

void keep(Json& arena, Json duel, const Json& rival) {     // the latest first
  constexpr int64_t kKept = 10;
  const Json before = arena["duels"] ? arena["duels"] : Json::array();
  duel.set("log_id", before.size() ? before.el(1)["log_id"].whole() + 1 : 1);
  duel.set("name", rival["uname"]);
  duel.set("photo", rival["uphoto"]);
  Json kept = Json::array({duel});
  for (const Json& each : before)
    if (kept.size() < kKept) kept.add(each);
  arena.set("duels", kept);
}

// One that he has begun, or that somebody has begun against him. Who wins against a better one takes his place.
Json arenaOf(Player&);
Json duel(Player& player, Json& arena, const Json& rival, bool attacking) {
  const Json ladder = ladderOf(player);
  const int64_t number = arena["duels"].size() ? arena["duels"].el(1)["log_id"].whole() + 1 : 1;
  const Troops own = lineUp(player, arena[attacking ? "atk_seq" : "def_seq"]), other = defendersOf(player, rival);
  const Json log = attacking ? fight("pvp", own, other, number) : fight("pvp", other, own, number);

  const int64_t uids[] = {player.uid, rival["uid"].whole()}, attacker = uids[attacking ? 0 : 1], defender = uids[attacking ? 1 : 0];
  const int64_t won = log["win"].whole(), from = rankOf(ladder, attacker), to = rankOf(ladder, defender);
  const int64_t change = won ? std::max<int64_t>(0, from - to) : 0;
  if (change)
    player.everybody->change(kLadder, [&](Json& all) {
      all.set(std::to_string(to), attacker);
      all.set(std::to_string(from), defender);
    });
  const Json row =
      Json::map({{"atk_uid", attacker}, {"def_uid", defender}, {"result", won}, {"change", change}, {"ts", player.now()}, {"log", log.write()}});
  keep(arena, row, rival);
  if (Player* const played = lord(player, uids[1])) {
    arenaOf(*played);
    played->change("arena", [&](Json& his) { keep(his, row, player.data("getPlayerInfo")); });
    earnPrestige(*played, log);
  }
  return log;
}

void expectChallenger(Player&);
const Later challenger{"arenaChallenger", [](Player& player, const Json&) {   // somebody who stands a little lower
                         constexpr int kNear = 4;
                         const Json ladder = ladderOf(player);
                         const int64_t rank = rankOf(ladder, player.uid) + roll(1, kNear);
                         const Json rival = rows::find(people(player), "uid", ladder.el(rank).whole());
                         if (rival && !player.world["arena"]["def_seq"].text().empty())
                           player.change("arena", [&](Json& arena) { earnPrestige(player, duel(player, arena, rival, false)); });
                         expectChallenger(player);
                       }};
void expectChallenger(Player& player) {
  constexpr int kHour = 3600;
  challenger.at(player, player.now() + roll(2 * kHour, 6 * kHour));
}

void playEarly(Player& player, Json& arena) {
  const int64_t now = player.moment;
  const Json lineUps[] = {arena["atk_seq"], arena["def_seq"]};
  for (const Json& early : Json(arena["early"])) {
    player.moment = early["ts"].whole();
    if (early["with"]) {
      arena.set("atk_seq", early["with"]);
      arena.set("def_seq", early["with"]);
    }
    duel(player, arena, person(player, early["uid"].whole()), early["attacking"].flag());
    arena.set("atk_seq", lineUps[0]);
    arena.set("def_seq", lineUps[1]);
  }
  player.moment = now;
}

// As it is today. Whoever comes for the first time gets his place on the ladder; some have fought before.
Json arenaOf(Player& player) {
  const int64_t today = Time::midnight(player.now());
  return player.change("arena", [&](Json& arena) {
    if (!rows::has(ladderOf(player), player.uid)) {
      const Json own = arena["ladder"];                    // older games had one for each
      enter(player, own ? rankOf(own, player.uid) : arena["rank"].whole());
      arena.remove("ladder");
      if (!own) {
        playEarly(player, arena);
        arena.set("day", today);
      }
      arena.set("rivals", nearRivals(player, ladderOf(player)));
      if (!arena["left"]) arena.set("left", kTries);
      expectChallenger(player);
    }
    if (arena["day"].whole() == today) return;
    arena.set("day", today);
    arena.set("left", kTries);
    arena.set("rivals", nearRivals(player, ladderOf(player)));           // others may have passed him meanwhile
  });
}

// ---- What clients ask

Json rivalRows(const Player& player, const Json& arena) {
  Json all = Json::array();
  for (const Json& uid : Json(arena["rivals"])) {
    const Json rival = person(player, uid.whole());
    if (!rival) continue;
    all.add(Json::map({{"target_uid", uid},
                       {"uname", rival["uname"]},
                       {"ulevel", rival["ulevel"]},
                       {"uphoto", rival["uphoto"]},
                       {"uoffice_lv", rival["uoffice_lv"]},
                       {"rank", rankOf(ladderOf(player), uid.whole())},
                       {"def_score", powerOf(defendersOf(player, rival))}}));
  }
  return all;
}
Json scores(const Player& player, const Json& arena) {
  return Json::map({{"atk_score", powerOf(lineUp(player, arena["atk_seq"]))}, {"def_score", powerOf(lineUp(player, arena["def_seq"]))}});
}

Json standing(Player& player) {
  const Json arena = arenaOf(player);
  Json own = scores(player, arena);
  own.set("rank", rankOf(ladderOf(player), player.uid));
  own.set("challenge", arena["left"]);
  own.set("dayCount", kTries);
  for (const char* same : {"cd", "atk_seq", "def_seq"}) own.set(same, arena[same]);
  return ok(own, rivalRows(player, arena));
}

Json otherRivals(Player& player) {
  arenaOf(player);
  player.set("arena", "rivals", nearRivals(player, ladderOf(player)));
  return ok(rivalRows(player, player.world["arena"]));
}

Json heroesOfRival(const Player& player, int64_t uid) {
  const Json rival = person(player, uid);
  if (!rival) return refuse("没有这名玩家");
  const Player* const other = lord(player, uid);           // whose heroes show the robes that they wear
  Json all = Json::array();
  for (const Json& hero : defendersOf(player, rival).heroes) {
    const Json robe = other ? rows::find(robesOf(*other, hero["h_id"].whole()), "status", 1)["skid"] : Json();
    all.add(Json::map({{"h_id", hero["h_id"]}, {"h_lv", hero["h_lv"]}, {"h_qua", hero["h_qua"]}, {"skid", robe ? robe : Json(-1)}}));
  }
  return ok(all);
}

Json setLineUp(Player& player, const Json& sequence, bool attacks) {
  const std::vector<int64_t> ids = numbers(sequence.text());
  const Json owned = player.world["heroes"];
  const bool fits = std::ranges::all_of(ids, [&](int64_t id) { return rows::find(owned, "h_id", id) && std::ranges::count(ids, id) == 1; });
  if (ids.empty() || std::ssize(ids) > kPlaces || !fits) return refuse("阵容有误");
  arenaOf(player);
  player.set("arena", attacks ? "atk_seq" : "def_seq", sequence);
  return ok(powerOf(lineUp(player, sequence)));
}

Json challenge(Player& player, int64_t uid, int64_t rank) {
  const Json before = arenaOf(player), rival = person(player, uid);
  if (!rival || rankOf(ladderOf(player), uid) != rank) return refuse("对手排名已变化，请换一批");
  if (before["cd"].whole() > player.now()) return refuse("cd未冷却");
  if (before["left"].whole() <= 0) return refuse("今日挑战次数已经用完");
  if (before["atk_seq"].text().empty()) return refuse("请选择武将");
  Json log;
  const Json arena = player.change("arena", [&](Json& now) {
    log = duel(player, now, rival, true);
    now.set("left", now["left"].whole() - 1);
    now.set("cd", player.now() + kRest);
    now.set("rivals", nearRivals(player, ladderOf(player)));
  });

  const int64_t silver = log["win"].flag() ? 20000 : 5000;
  earnPrestige(player, log);
  log.set("rob_info", Json::map({{"itemid", SILVER}, {"count", silver}}));
  present(player, itemText(SILVER, silver));
  if (log["win"].flag()) did(player, Deed::WonDuel);
  return ok(log);
}

Json records(Player& player) {
  Json all = Json::array();
  for (Json row : Json(arenaOf(player)["duels"])) {
    row.remove("log");
    all.add(row);
  }
  return ok(all);
}
Json logOf(Player& player, int64_t id) {
  const auto [owner, number] = sharedBy(player, id);
  const Json duel = owner ? rows::find(arenaOf(*owner)["duels"], "log_id", number) : Json();
  return owner == &player || duel["shared"].flag() ? duel["log"] : Json();
}
Json report(Player& player, int64_t number) {              // who was there and what he did, without his columns
  const Json log = Json::parse(logOf(player, number).text());
  if (!log) return refuse("战报已失效");
  Json told = Json::map({{"pInfo", log["pInfo"]}});
  for (const char* side : {"atk_hero", "def_hero"}) {
    Json heroes = Json::array();
    for (Json hero : log["hero_info"][side]) {
      hero.remove("soliders");
      heroes.add(hero);
    }
    told.set(side, heroes);
  }
  return ok(told);
}

Json ranks(Player& player, int64_t page) {
  Json all = Json::array();
  arenaOf(player);
  for (const Json& uid : ladderOf(player)) all.add(uid.whole() == player.uid ? player.data("getPlayerInfo") : person(player, uid.whole()));
  return rankingOf(player, page, all);
}

const Command replies[] = {
    {"getPersonalArenaRank", [](Player& player, const Json& arguments) { return ranks(player, arguments.el(1).whole()); }},
    {"getPersonalArenaUserInfo", [](Player& player, const Json&) { return standing(player); }},
    {"refreshPersonalArenaTarget", [](Player& player, const Json&) { return otherRivals(player); }},
    {"getPersonalArenaScore", [](Player& player, const Json&) { return ok(scores(player, arenaOf(player))); }},
    {"getPersonalArenaTargetHero", [](Player& player, const Json& arguments) { return heroesOfRival(player, arguments.el(1).whole()); }},
    {"savePersonalArenaHeroSeq",
     [](Player& player, const Json& arguments) { return setLineUp(player, arguments.el(1), arguments.el(2).whole() == 1); }},
    {"doPersonalArenaAtk", [](Player& player, const Json& arguments) { return challenge(player, arguments.el(1).whole(), arguments.el(2).whole()); }},
    {"getPersonalArenaRecord", [](Player& player, const Json&) { return records(player); }},
    {"getPersonalArenaReport", [](Player& player, const Json& arguments) { return report(player, arguments.el(1).whole()); }},
    {"getPersonalArenaBattleLog",
     [](Player& player, const Json& arguments) {
       const Json log = logOf(player, arguments.el(1).whole());
       return log ? ok(log, arguments.el(2)) : refuse("战报已失效");
     }},
};

}  // namespace
}  // namespace server
