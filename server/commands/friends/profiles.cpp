// The card of a player, and what his power is made of.
#include <fmt/ranges.h>

#include "game/config/spot.h"
#include "game/core/rows.h"
#include "game/player/hero.h"
#include "server/commands/heroes/robes.h"
#include "server/heroes.h"
#include "server/people.h"
#include "server/states.h"

namespace server {
namespace {

// Titles for whoever has killed so many enemies.
constexpr int64_t kTitles[] = {1'000, 5'000, 20'000, 100'000, 500'000, 2'000'000, 10'000'000};

Json card(const Json& record) {
  Json shown = Json::map({{"world_pos", Spot::of(record["castle_id"]).area()}});
  for (const char* field : {"uname", "ulevel", "ustate", "uchief", "uoffice_lv", "upower", "uphoto", "usign"}) shown.set(field, record[field]);
  shown.set("frame", record["new_inner_frame"]);
  // A record without kills gets them from its power: 20000 gives 20000 * 20000 / 10000 = 40000.
  const int64_t power = record["upower"].whole(), kills = record["kills"] ? record["kills"].whole() : power * power / 10'000;
  // The thresholds rise, so the count of those reached is also the number of the title. 40000
  // kills pass three of them, which gives title 3 and a needed number of 20000; below 1000 both
  // are 0.
  const auto title = std::ranges::count_if(kTitles, [kills](int64_t needed) { return needed <= kills; });
  shown.set("hit_fly_number", kills);
  shown.set("hit_fly_number_need", title ? kTitles[title - 1] : 0);
  shown.set("designation_id", title);
  return shown;
}

// Heroes, gear, technologies, artifacts, office, ladies, books and stars.
std::string partsOf(const Player& lord) { return fmt::format("{}", fmt::join(powerBySource(lord), ",")); }
std::string partsOf(const Json& record) {                  // each of the made-up ones has his strong sides
  const int64_t power = record["upower"].whole(), uid = record["uid"].whole();
  // Percentages that add up to 100, in the order in which the client gets them.
  int64_t shares[] = {36, 24, 13, 8, 5, 6, 5, 3}, left = power;
  std::string all;
  // Goes from the last share to the second, putting each in front of the text; the first takes
  // whatever is left, so the parts always add up to the power.
  for (int64_t place = std::ssize(shares) - 1; place > 0; --place) {
    // The uid shifts each share to between 80 and 119 percent of itself, the same at every call.
    // For power 10000 and uid 1 the last is 10000 * 3 * 98 / 10000 = 294.
    const int64_t part = power * shares[place] * (80 + (uid * 7 + place * 13) % 40) / 10'000;
    all = fmt::format(",{}{}", part, all);
    left -= part;
  }
  return fmt::format("{}{}", left, all);
}

// Takes the heroes from the reply of the getHeros command, then adds the robe each one wears, or
// -1 for none, and his lady.
Json ownHeroes(Player& player) {
  Json all = (*Command::find("getHeros"))(player, Json::array({Duty::Army})).el(2);
  for (int64_t place = 1; place <= all.size(); ++place) {
    Json hero = all.el(place);
    const Json worn = rows::find(robesOf(player, hero["h_id"].whole()), "status", 1)["skid"];
    hero.set("skin", worn ? worn : Json(-1));
    hero.set("fhid", rows::find(player.data("getFemaleHeroInfos"), "h_id", hero["h_id"].whole())["fhid"].whole());
    all.set(std::to_string(place), hero);
  }
  return all;
}

Json othersHeroes(const Json& person) {                    // the best one has won a lady's heart
  constexpr int64_t kLadies = 16;
  Json all = heroesOf(person), best = all.el(1);
  if (!best) return all;
  // Always the same lady for the same uid, from 1 to 16: uid 35 gets 1 + 3 = 4.
  best.set("fhid", 1 + person["uid"].whole() % kLadies);
  all.set("1", best);
  return all;
}

Json known(const Player& player, int64_t uid) {            // also who serves his state and has not come yet, as its king may
  const Json who = person(player, uid);
  return who ? who : member(player, stateOf(player), uid);
}

const Command answer{"getTargetPlayerInfo", [](Player& player, const Json& arguments) {
                       const int64_t uid = arguments.el(1).whole();
                       // The player himself counts as played too, so his own card is made from
                       // live data like that of any other account.
                       Player* const played = uid == player.uid ? &player : lord(player, uid);
                       const auto sources = [played](const Json& who) { return played ? partsOf(*played) : partsOf(who); };
                       const Json record = played ? played->data("getPlayerInfo") : known(player, uid);
                       // The reply has three parts: the card, the heroes and the sources of power.
                       return record ? ok(card(withOffice(player, record)), played ? ownHeroes(*played) : othersHeroes(record), sources(record))
                                     : refuse("没有这名玩家");
                     }};

}  // namespace
}  // namespace server
