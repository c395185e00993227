#include "server/fight.h"

#include <random>

#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/player/hero.h"
#include "game/player/hero_growth.h"
#include "server/heroes.h"
#include "server/people.h"
#include "server/worth.h"

namespace server {
namespace {

constexpr const char* kOwnRows = "rows";                   // of soldiers, that a hero in a fight leads
constexpr int64_t kPlayer = 10001;                         // the leader is one: his name is shown as he wrote it
enum Blow { Normal = 0, Critical = 1, Miss = 2 };
enum Side : size_t { Attackers, Defenders };

struct Column {
  int64_t before = 0, now = 0;
};
constexpr double kHundred = 10000;                         // of what is counted in hundredths of a percent
struct Warrior {
  Json row{};
  std::vector<Column> columns{};
  size_t front = 0;
  int64_t rows = 1;
  double due = 0;                                          // what his front was too small to lose: with the next blow it falls on those behind
  int64_t killed = 0;
  double attack = 0, defence = 0, body = 0;                // parts of his force; the last: half of what his soldiers are worth

  bool stands() const { return front < columns.size(); }
  double rate(const char* field) const { return row[field].real() / kHundred; }
  double most() const { return row["h_blood_max"].real(); }
  double strikers() const {                                // 1 as long as a quarter of all whom he can lead still stand
    double all = 0;
    for (const Column& column : columns) all += static_cast<double>(column.now);
    return std::min(1.0, 4 * all / most());
  }
};

// On both sides of a wall other things count, too.
Json at(Walls walls, Json hero) {
  if (walls == Walls::None) return hero;
  const bool storms = walls == Walls::Stormed;
  const char *const field = storms ? "h_atk" : "h_def", *const more = storms ? "h_atk_castle_atk" : "h_atk_castle_def";
  hero.set(field, hero[field].whole() + hero[more].whole());
  return hero;
}

void arm(Warrior& hero, Walls walls) {                     // everything counts as much as it adds to his force: soldiers strike and stand
  const ConfigData::Force force = ConfigData::forceOf(at(walls, hero.row));
  hero.attack = force.attack;
  hero.defence = force.defence;
  hero.body = force.soldiers / 2;
}

int64_t rowsOf(const Json& hero) {                         // who serves no player of ours has learned it by his level
  const int64_t level = hero["h_lv"].whole();
  return hero[kOwnRows] ? std::max<int64_t>(1, hero[kOwnRows].whole()) : level < 20 ? 2 : level < 60 ? 3 : 4;
}

// The first rows are full, and only as many as he has soldiers for.
Warrior warrior(const Json& hero) {
  Warrior made{hero};
  const int64_t rows = made.rows = rowsOf(hero), most = std::max<int64_t>(1, (hero["h_blood_max"].whole() + rows - 1) / rows);
  for (int64_t left = hero["h_blood"].whole(); left > 0 && std::ssize(made.columns) < rows; left -= most)
    made.columns.push_back({std::min(left, most), std::min(left, most)});
  return made;
}

std::vector<Warrior> warriors(const Troops& troops, Walls walls) {
  std::vector<Warrior> all;
  for (const Json& hero : troops.heroes) {
    if (hero["h_blood"].whole() <= 0) continue;
    all.push_back(warrior(hero));
    arm(all.back(), walls);
  }
  return all;
}

// Foot beats archers, archers beat riders, riders beat foot.
double advantage(const Json& one, const Json& other, double counter) {
  const int64_t ahead = (other["h_military"].whole() - one["h_military"].whole() + 3) % 3;
  return ahead == 1 ? counter : ahead == 2 ? 1 / counter : 1;
}

class Fight {
 public:
  Fight(const Troops& attackers, const Troops& defenders, int64_t number, double counter, bool siege)
      : sides{warriors(attackers, siege ? Walls::Stormed : Walls::None), warriors(defenders, siege ? Walls::Held : Walls::None)},
        chance(static_cast<uint32_t>(number)), counter(counter) {}

  Json rounds() {                                          // to the last hero of a side
    constexpr int kMost = 1000;
    Json all = Json::array();
    while (hero(Attackers) && hero(Defenders) && all.size() < kMost) all.add(round(*hero(Attackers), *hero(Defenders)));
    return all;
  }
  bool won() { return hero(Attackers) && !hero(Defenders); }
  const std::vector<Warrior>& fighters(Side side) const { return sides[side]; }
  int64_t largest() const {                                // row with which anybody began
    int64_t most = 0;
    for (const std::vector<Warrior>& side : sides)
      for (const Warrior& hero : side)
        for (const Column& column : hero.columns) most = std::max(most, column.before);
    return most;
  }

 private:
  Warrior* hero(Side side) {                               // who fights now
    const auto found = std::ranges::find_if(sides[side], &Warrior::stands);
    return found == sides[side].end() ? nullptr : &*found;
  }
  bool happens(double percent) {                           // to a hundredth
    const auto drawn = chance();
    return static_cast<double>(drawn % 100) + static_cast<double>(drawn / 100 % 100) / 100 < percent;
  }

  Json round(Warrior& attacker, Warrior& defender) {       // a skill strikes alone
    constexpr double kSkill = 12;
    const int64_t skill = happens(kSkill) ? skillOf(attacker) : 0, answer = !skill && happens(kSkill) ? skillOf(defender) : 0;
    constexpr double kStrike = 0.14;                       // the part of an equal's men that one blow costs
    const double pace = std::min({kStrike, paceOf(attacker, defender), paceOf(defender, attacker)});
    const Json hit = answer ? Json() : blow(attacker, defender, skill, pace), hitBack = skill ? Json() : blow(defender, attacker, answer, pace);
    const Json round = Json::map({{"atk", act(Attackers, skill, hit)}, {"def", act(Defenders, answer, hitBack)}});
    suffer(defender, attacker, hit["value"].whole());
    suffer(attacker, defender, hitBack["value"].whole());
    return round;
  }
  Json act(Side side, int64_t skill, const Json& hit) {
    const auto place = [this](Side of) { return hero(of) - sides[of].data(); };
    Json act = Json::map({{"heroPos", place(side)}, {"skill", skill}});
    if (hit) act.set("moveInfo", Json::array({Json::map({{"enemyHero", place(side == Attackers ? Defenders : Attackers)}, {"info", hit}})}));
    return act;
  }

  static int64_t skillOf(const Warrior& hero) {            // of his troop; the best have another
    constexpr int64_t kBest = 5;
    return hero.row["h_military"].whole() + (hero.row["h_qua"].whole() >= kBest ? 3 : 0);
  }

  static double forceOf(Blow kind, bool isSkill) {
    switch (kind) {
      case Miss: return 0;
      case Critical: return 1.6;
      default: return isSkill ? 1.8 : 1;
    }
  }

  // What both lose is worth the same: who is twice as strong loses half of his men on a foe. So the greater sum wins, be it in one hero or in ten.
  static double strength(const Warrior& by, const Warrior& struck) {
    constexpr double kEven = 0.55;                         // a little above the root, for what is wasted on the last men of each foe
    const double stands = struck.defence * without(by.rate("h_break")) + struck.body;
    return std::clamp(std::pow((by.attack + by.body) / std::max(1.0, stands), kEven), 0.05, 5.0);
  }
  static double without(double rate) { return 1 - std::clamp(rate, 0.0, 0.75); }
  // Only his front can fall at once: the more rows there are, the smaller is each blow of the two, else rows would protect him.
  static double paceOf(const Warrior& by, const Warrior& struck) {
    constexpr double kFront = 0.6;
    return kFront / (static_cast<double>(struck.rows) * strength(by, struck));
  }

  Json blow(const Warrior& by, Warrior& struck, int64_t skill, double pace) {
    constexpr double kCritical = 12, kMiss = 6;            // percent
    const bool crits = happens(kCritical + 100 * by.rate("h_crit")),
               misses = happens(kMiss + 100 * struck.rate("h_dodge"));   // always both are drawn
    Blow kind = Normal;                                    // a skill always strikes as it should
    if (!skill && misses) kind = Miss;
    if (!skill && crits) kind = Critical;
    if (kind == Miss) return Json::map({{"value", 0}, {"st", kind}});
    const double force = forceOf(kind, skill > 0), luck = 0.85 + chance() % 31 / 100.0;
    const double harm = (1 + by.rate("h_harm")) * without(struck.rate("h_spared"));
    struck.due += pace * struck.most() * by.strikers() * strength(by, struck) * advantage(by.row, struck.row, counter) * force * luck * harm;
    const int64_t value = std::clamp<int64_t>(static_cast<int64_t>(struck.due), 1, struck.columns[struck.front].now);
    struck.due = std::max(0.0, struck.due - static_cast<double>(value));
    return Json::map({{"value", value}, {"st", kind}});
  }

  static void suffer(Warrior& struck, Warrior& by, int64_t loss) {
    Column& front = struck.columns[struck.front];
    front.now -= loss;
    by.killed += loss;
    if (front.now == 0) ++struck.front;
  }

  std::array<std::vector<Warrior>, 2> sides;
  std::mt19937 chance;
  const double counter;
};

Json entryOf(const Warrior& hero, const Json& leader, int64_t full, int64_t forAPoint) {       // in a war he may follow another lord
  Json columns = Json::array();
  int64_t before = 0, now = 0;
  for (const Column& column : hero.columns) {
    before += column.before;
    now += column.now;
    columns.add(Json::map({{"bloodBefore", column.before}, {"bloodMax", full}, {"blood", column.now}}));
  }
  const Json row = hero.row, lord = row["lord"] ? row["lord"] : leader;
  return Json::map({{"h_id", row["h_id"]},
                    {"h_lv", row["h_lv"]},
                    {"name", row["h_name"]},
                    {"headIcon", row["index"]},
                    {"qua", row["h_qua"]},
                    {"soldierType", row["h_military"]},
                    {"soldierAdvanced", row["h_soldier_advanced"].whole()},
                    {"state", lord["s"]},
                    {"uname", lord["n"]},
                    {"uid", lord["uid"]},
                    {"h_blood_before", before},
                    {"h_blood_max", row["h_blood_max"]},
                    {"h_blood", now},
                    {"killCount", hero.killed},
                    {"getFace", hero.killed / forAPoint},
                    {"soliders", columns}});
}

Json entriesOf(const std::vector<Warrior>& heroes, const Json& leader, int64_t full, int64_t forAPoint) {
  Json all = Json::array();
  for (const Warrior& hero : heroes) all.add(entryOf(hero, leader, full, forAPoint));
  return all;
}

int64_t forAPoint(const Troops& beaten) {                  // of prestige: so many of a lord's soldiers, or of those who serve nobody
  constexpr int64_t kLords = 50, kWild = 25;
  return std::ranges::any_of(beaten.heroes, [](const Json& hero) { return static_cast<bool>(hero["lord"]); }) ? kLords : kWild;
}

Json leaderOf(const Json& player) {                        // or of a made-up one
  return Json::map({{"t", kPlayer}, {"s", player["ustate"]}, {"n", player["uname"]}, {"p", player["uphoto"]}, {"uid", player["uid"]}});
}

Json following(const Json& leader, Json hero, const Json& robes = {}) {           // in the robe that he wears
  const Json robe = ConfigData::find("hero_skin", rows::find(robes, "status", 1)["skid"].whole());
  hero.set("index", (robe ? robe : ConfigData::row("monst", hero["h_id"].whole()))["index"]);
  hero.set("lord", leader);
  return hero;
}

}  // namespace

Troops troopsOf(const Player& player, const std::vector<int64_t>& heroes) {
  Troops troops{.leader = leaderOf(player.data("getPlayerInfo")), .heroes = Json::array()};
  const Json owned = player.world["heroes"];
  for (const int64_t id : heroes)
    if (const Json row = rows::find(owned, "h_id", id)) {
      Json hero = following(troops.leader, heroRecord(player, row), robesOf(player, id));
      strengthen(hero, worthOf(player, hero, Strength::InFights));
      hero.set(kOwnRows, soldierRows(player, Hero{hero}.duty()));
      troops.heroes.add(hero);
    }
  return troops;
}

Troops troopsOf(const Json& person) {
  Troops troops{.leader = leaderOf(person), .heroes = Json::array()};
  for (const Json& hero : heroesOf(person)) troops.heroes.add(following(troops.leader, hero));
  return troops;
}

Json sentBy(const Json& person, const Json& hero) { return following(leaderOf(person), hero); }

Troops troopsOf(const Json& leader, std::string_view monsters) {
  Troops troops{.leader = leader, .heroes = Json::array()};
  for (const int64_t id : numbers(monsters)) {
    Json hero = ConfigData::row("monst", id);
    hero.set("h_blood", hero["h_blood_max"]);
    troops.heroes.add(hero);
  }
  return troops;
}

int64_t powerOf(const Troops& troops, Walls walls) {
  double all = 0;
  for (const Json& hero : troops.heroes)
    all += static_cast<double>(powerOf(at(walls, hero))) * hero["h_blood"].real() / std::max(1.0, hero["h_blood_max"].real());
  return std::llround(all);
}

Troops grown(Troops troops, int64_t power) {
  const double more = static_cast<double>(power) / std::max<double>(1, static_cast<double>(powerOf(troops)));
  if (more <= 1) return troops;
  Json heroes = Json::array();
  for (Json hero : troops.heroes) {
    for (const char* field : {"h_atk", "h_def", "h_blood", "h_blood_max"}) hero.set(field, std::llround(hero[field].real() * more));
    heroes.add(hero);
  }
  troops.heroes = heroes;
  return troops;
}

Json fight(std::string_view kind, const Troops& attackers, const Troops& defenders, int64_t number, double counter) {
  const bool siege = kind == "castle" || kind == "city";
  Fight under(attackers, defenders, number, counter, siege);
  const Json rounds = under.rounds();
  const int64_t full = under.largest();                    // so more men are more figures, on both sides
  return Json::map({{"version", 0},
                    {"battle_type", kind},
                    {"pInfo", Json::map({{"a", attackers.leader}, {"d", defenders.leader}})},
                    {"hero_info", Json::map({{"atk_hero", entriesOf(under.fighters(Attackers), attackers.leader, full, forAPoint(defenders))},
                                             {"def_hero", entriesOf(under.fighters(Defenders), defenders.leader, full, forAPoint(attackers))}})},
                    {"roundInfos", rounds},
                    {"rob_info", Json::array()},
                    {"win", under.won() ? 1 : 0}});
}

}  // namespace server
