#include "server/heroes.h"

#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/heroes/hero_types.h"
#include "game/net/pushes.h"
#include "game/player/hero_growth.h"
#include "server/people.h"
#include "server/techs.h"
#include "server/worth.h"

namespace server {
namespace {

constexpr int64_t kWhole = 10000;

// What a level brings him: what it did when he came, times his aptitude now over what he came with. See std_getHeroInc().
struct Aptitude {
  int64_t attack = 0, defence = 0, soldiers = 0;           // ten-thousandths
  double quality = 0, washed = 0;
  int64_t extra = 0;                                       // that lies in no single value
  double of(int64_t Aptitude::* value) const { return static_cast<double>(this->*value) * (quality + 2) + static_cast<double>(extra) * (1 + washed); }
};

// What he has nothing of until gear, a lady or a duty brings it.
constexpr const char* kNone[] = {
    "enable",           "in_attack",          "in_defend", "mighty_type", "military_ground", "wash_inc", "h_storm",
    "h_guard",          "h_female_fdef",      "h_fatk",    "h_fdef",      "h_crit",          "h_dodge",  "h_atk_castle_atk",
    "h_atk_castle_def", "h_soldier_advanced", "h_control", "h_strong"};

Aptitude bornWith(const Json& known) {
  const auto middle = [&known](const char* least, const char* best) { return (known[least].whole() + known[best].whole()) / 2; };
  const int64_t attack = middle("h_atk_min_inc", "h_atk_max_inc"), defence = middle("h_def_min_inc", "h_def_max_inc");
  return {attack, defence, known["h_total_inc"].whole() * kWhole - attack - defence, known["h_qua"].real(), 0, known["h_extra_inc"].whole()};
}

Aptitude aptitudeNow(const Json& row, const Aptitude& born, int64_t given) {   // washing moves it from one value to another
  const int64_t attack = row["h_atk_inc_v"] ? row["h_atk_inc_v"].whole() : born.attack,
                defence = row["h_def_inc_v"] ? row["h_def_inc_v"].whole() : born.defence;
  return {attack,
          defence,
          born.attack + born.defence + born.soldiers - attack - defence,
          row["h_qua"] ? row["h_qua"].real() : born.quality,
          row["wash_inc"].real() / kWhole,
          born.extra + given};
}

}  // namespace

Json plainHero(const Json& row, int64_t given) {
  constexpr double kSoldiers = 60;                         // of a level
  const Json known = ConfigData::row("hero", row["h_id"].whole()), quality = row["h_qua"] ? row["h_qua"] : known["h_qua"];
  const Aptitude born = bornWith(known), now = aptitudeNow(row, born, given);
  const auto grown = [&](const char* field, double aLevel, int64_t Aptitude::* value) {
    const double more = aLevel * row["h_lv"].real() * now.of(value) / std::max(1.0, born.of(value));
    return known[field].whole() + static_cast<int64_t>(more + 1e-6);
  };
  const int64_t most = grown("h_blood_max", kSoldiers, &Aptitude::soldiers),
                need = ConfigData::find("lv_hero", quality.whole(), row["h_lv"].whole())["hero_exp"].whole();
  Json hero = Json::map({{"h_qua", quality},
                         {"h_atk", grown("h_atk", static_cast<double>(born.attack) / kWhole, &Aptitude::attack)},
                         {"h_def", grown("h_def", static_cast<double>(born.defence) / kWhole, &Aptitude::defence)},
                         {"h_atk_inc_v", now.attack},
                         {"h_def_inc_v", now.defence},
                         {"h_blood_inc_v", now.soldiers},
                         {"h_extra_inc_v", now.extra},
                         {"h_blood_max", most},
                         {"h_blood", most * (100 - row["wounded"].whole()) / 100},
                         {"h_max_exp", need},
                         {"h_exp", need / 3},
                         {"htype", 1}});
  for (const char* field : {"h_name", "h_military", "h_total_inc", "h_fit_ftype"}) hero.set(field, known[field]);
  for (const char* field : kNone) hero.set(field, 0);
  if (Hero{row}.ofState()) hero.set("loyalty", kLoyal);    // until fights wear it out
  for (const std::string& field : row.fields()) hero.set(field, row[field]);
  return hero;
}

namespace {

Json recordWith(const Player& player, const Json& row, Strength::Source upTo) {
  Json known = row;
  known.set("h_military", ConfigData::row("hero", row["h_id"].whole())["h_military"]);
  const Worth worth = worthOf(player, known, Strength::Always, upTo);
  Json hero = plainHero(row, worth[ABILITY_TYPE::ABILITY_TYPE_EXTRA_INC]);
  strengthen(hero, worth);
  const int64_t most = hero["h_blood_max"].whole();        // he may have taken off what brought him more
  hero.set("h_blood", row["h_blood"] ? std::min(row["h_blood"].whole(), most) : most * (100 - row["wounded"].whole()) / 100);
  return hero;
}

}  // namespace

Json heroRecord(const Player& player, const Json& row) { return recordWith(player, row, Strength::Jewels); }
Json heroesOn(const Player& player, std::optional<Duty> duty) {
  Json all = Json::array();
  for (const Json& row : player.world["heroes"]) {
    const Duty his = Hero{row}.duty();
    const bool serves = duty ? his == *duty : his != Duty::Free;
    if (serves && ConfigData::find("hero", row["h_id"].whole())) all.add(heroRecord(player, row));       // not one that is no longer there
  }
  return all;
}

std::vector<int64_t> idsOn(const Player& player, Duty duty) {
  std::vector<int64_t> all;
  for (const Json& row : player.world["heroes"])
    if (const Hero hero{row}; hero.duty() == duty) all.push_back(hero.id());
  return all;
}

std::vector<int64_t> powerBySource(const Player& player) {
  std::vector<int64_t> all(Strength::Jewels + 1);
  for (const Json& row : player.world["heroes"]) {
    if (Hero{row}.duty() != Duty::Army || !ConfigData::find("hero", row["h_id"].whole())) continue;
    int64_t before = 0;
    for (size_t source = 0; source < all.size(); ++source) {
      const int64_t power = powerOf(recordWith(player, row, static_cast<Strength::Source>(source)));
      all[source] += power - std::exchange(before, power);
    }
  }
  return all;
}

namespace {

// What they have on isn't told piece by piece: together they are worth the power that everybody reads of their lord. Of the young half of it are
// soldiers, of grown ones a quarter, as in the armies of those who are played: so numbers of soldiers can be compared, too.
Json equipped(const Json& heroes, double power) {
  constexpr double kYoung = 0.55, kEach = 0.006, kLeast = 0.25;         // by the level of his best
  const double part = std::max(kLeast, kYoung - kEach * heroes.el(1)["h_lv"].real());
  double soldiers = 0, arms = 0;
  for (const Json& hero : heroes) {
    const ConfigData::Force force = ConfigData::forceOf(hero);
    soldiers += force.soldiers;
    arms += force.attack + force.defence;
  }
  const double more = power * part / std::max(1.0, soldiers), better = power * (1 - part) / std::max(1.0, arms);
  Json all = Json::array();
  for (Json hero : heroes) {
    for (const auto& [field, rate] : {std::pair{"h_atk", better}, {"h_def", better}, {"h_blood_max", more}, {"h_blood", more}})
      hero.set(field, std::max<int64_t>(1, rounded(hero[field].real() * rate)));
    all.add(hero);
  }
  return all;
}

}  // namespace

Json heroesOf(const Json& person) {
  Json all = Json::array();
  int64_t level = person["ulevel"].whole();                // the first is the best
  for (const Json& id : person["heroes"]) all.add(plainHero(Json::map({{"h_id", id}, {"h_lv", std::max<int64_t>(1, level--)}, {"enable", 1}})));
  return person["upower"] ? equipped(all, person["upower"].real()) : all;
}

void followPower(Player& player) {
  const auto worlds = [&player] { return Json::array({player.world, player.everybody->world}); };
  if (player.reckoned == worlds()) return;                 // nothing has changed, as after most questions
  int64_t power = 0;
  for (const Json& hero : heroesOn(player, Duty::Army)) power += powerOf(hero);
  if (const Json known = player.data("getPlayerInfo")["upower"]; !known || known.whole() != power) {
    player.set("getPlayerInfo", "upower", power);
    keepUp(player, power);
    player.push(EventName::PUSH_ZHANLI, power);
  }
  player.reckoned = worlds();
}

Json heroRow(const Player& player, int64_t id) { return rows::find(player.world["heroes"], "h_id", id); }

Json newHero(Player& player, int64_t id, int64_t level) {
  if (heroRow(player, id)) return {};
  return heroRecord(player, player.change("heroes", "h_id", id, [level](Json& row) { row.set("h_lv", level); }));
}

Json robesOf(const Player& player, int64_t hero) { return player.world["robes"][std::to_string(hero)]; }

int64_t drillRows(const Player& player, Duty duty) {
  constexpr Duty kGroups[] = {Duty::Army, Duty::Resource, Duty::Wall};     // as ranks name them, from 1 on
  for (int64_t rank = player.world["counsellor"]["mid"].whole(); rank > 0; --rank)
    if (const Json row = ConfigData::row("military", rank); kGroups[row["mtype"].whole() - 1] == duty) return row["add_column"].whole();
  return 0;
}

int64_t soldierRows(const Player& player, Duty duty) {
  constexpr int kDrill = 30;
  return std::max(kFewestRows, techValue(player, kDrill)) + drillRows(player, duty);
}

}  // namespace server
