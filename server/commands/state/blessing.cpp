// The blessing of the state: once a day it makes the heroes on duty stronger, each in his own way.
#include "game/config/ids.h"
#include "game/player/hero.h"
#include "server/states.h"
#include "server/today.h"
#include "server/worth.h"

namespace server {
namespace {

// Lets a player bless his army once a day, for which each hero on duty gains strength until the
// day is over. Nothing is written to the heroes: the mark of the day is all that is kept, and the
// strength is worked out anew from it whenever a hero's worth is asked for. The page uses the same
// two functions for kind and amount, so it shows what really counts.
constexpr const char* kBlessing = "blessing";

struct Kind {
  int ability;
  int64_t each;                                            // for each level of the state
};
// The order matters: kindFor() picks by place, so moving or adding a row gives heroes another
// blessing.
constexpr Kind kKinds[] = {{ABILITY_TYPE::ABILITY_TYPE_ATK, 20},
                           {ABILITY_TYPE::ABILITY_TYPE_DEF, 15},
                           {ABILITY_TYPE::ABILITY_TYPE_BLOOD_ONE_COLOUM, 100},
                           {ABILITY_TYPE::ABILITY_TYPE_FORCIABLE_ATK, 5}};

bool serves(const Json& hero) { return Hero{hero}.duty() == Duty::Army; }
// The remainder is the place in the table: hero 10 has 10 % 4 = 2, the third row.
const Kind& kindFor(const Json& hero) { return kKinds[hero["h_id"].whole() % std::ssize(kKinds)]; }
// A state of level 3 gives 3 * 20 = 60 of the first kind. The level is that of the moment, so a
// state that rises during the day strengthens the blessing at once.
int64_t amount(const Player& player, const Kind& kind) { return kind.each * stateRecord(player, stateOf(player))["lv"].whole(); }

Json blessing(const Player& player) {
  Json all = Json::array();
  // Listed whether or not he has blessed them yet; only the time in the answer tells the two
  // apart.
  for (const Json& hero : player.world["heroes"])
    if (serves(hero)) {
      const Kind& kind = kindFor(hero);
      all.add(Json::map({{"hid", hero["h_id"]}, {"abilityid", kind.ability}, {"add", amount(player, kind)}}));
    }
  return ok(Json::map({{"bless_ts", doneToday(player, kBlessing) ? player.now() : 0}, {"bless_heros", all}}));
}

Json bless(Player& player) {
  constexpr int kSentence = 110;
  if (doneToday(player, kBlessing)) return refuse("今日已祈福");
  countToday(player, kBlessing);
  note(player, stateOf(player), kSentence, {said(player.profile().name())});
  return ok();
}

const Command replies[] = {{"getStateBless", [](Player& player, const Json&) { return blessing(player); }},
                           {"addStateBless", [](Player& player, const Json&) { return bless(player); }}};

// Heroes who take up duty after the blessing have it too, and those who leave it lose it, since
// duty is checked here each time.
const Strength blessed{[](const Player& player, const Json& hero, Worth& worth) {
  if (!serves(hero) || !doneToday(player, kBlessing)) return;
  worth.add(kindFor(hero).ability, amount(player, kindFor(hero)));
}};

}  // namespace
}  // namespace server
