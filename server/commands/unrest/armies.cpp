// While bandits and the tyrant's generals unsettle the land, they march against the player's castle as well.
#include "game/config/ids.h"
#include "game/world/land.h"
#include "server/clock.h"
#include "server/commands/battle/city_fights.h"
#include "server/commands/battle/fights.h"
#include "server/commands/heroes/soldiers.h"
#include "server/commands/march/attacks.h"
#include "server/commands/march/raids.h"
#include "server/commands/march/reports.h"
#include "server/commands/unrest/unrest.h"
#include "server/heroes.h"

namespace server {
namespace {

// Wave after wave in one of its steps, which is so short that two or three come: each brings a report.
struct Waves {
  Unrest::Id of;
  int step;
  const char* source;                                      // by which his client lists them
  int64_t pause;                                           // seconds
  void (*won)(Player&);                                    // by the player
};
constexpr int64_t kPoints = 100;
constexpr Waves kWaves[] = {
    {Unrest::Bandits, 2, "act139", 300, [](Player& player) { player.world.set("banditPoints", player.world["banditPoints"].whole() + kPoints); }},
    {Unrest::Tyrant, TyrantStep::Master, "act179", kTyrantsPause, [](Player& player) { score(player, Unrest::Tyrant, kPoints); }}};

bool areComing(const Player& player, const Waves& waves) { // not before it has begun anew, for who comes back after days
  const Unrest now = unrestNow(player, waves.of);
  return now.step() == waves.step && now.start() <= player.now();
}
int landTypeOf(const Player& player, const Waves& waves) {
  return waves.of == Unrest::Bandits ? unrestNow(player, waves.of).army() : static_cast<int>(LandType::TYRANT);
}
int64_t numberOf(const Player& player, const Waves& waves) { return (player.now() - stepBegan(player, waves.of)) / waves.pause; }

// As strong as the player may just beat, and stronger each time.
Land armyOf(const Player& player, const Waves& waves, int64_t wave) {
  const int64_t level = std::max<int64_t>(1, player.profile().level() / 8 + wave / 2);
  return {Json::map({{"land_type", landTypeOf(player, waves)}, {"land_lv", level}, {"castle_name", ""}})};
}

void strike(Player& player, const Waves& waves) {
  const int64_t wave = numberOf(player, waves), number = nextFight(player);
  const Land army = armyOf(player, waves, wave);
  Json enemy = partyOf(player, army);
  enemy.set("land_lv", std::max<int64_t>(1, wave));        // by which a report names it
  fillGuards(player);
  Json log = cityFight(player, "castle", thinned(player, defendersOf(player, army)), garrison(player), number);
  const bool lost = log["win"].whole() == 1;
  const Json more = withstand(player, log);
  keepFight(player, number, log);
  sendReport(player, {enemy, partyOf(player.data("getPlayerInfo")), number, lost, BATTLE_TYPE::CITY_WAR, more});
  tellAllies(player, enemy, log);
  if (!lost) waves.won(player);
}

void await(Player& player, const Waves& waves);
const Later arrives{"unrestWave", [](Player& player, const Json& place) {
                      const Waves& waves = kWaves[std::clamp<int64_t>(place.whole(), 0, std::ssize(kWaves) - 1)];
                      if (areComing(player, waves)) strike(player, waves);
                      await(player, waves);
                    }};

void await(Player& player, const Waves& waves) {
  Json attacks = Json::array();
  const int64_t wave = numberOf(player, waves) + 1, when = stepBegan(player, waves.of) + wave * waves.pause;
  if (areComing(player, waves) && when < stepEnds(player, waves.of)) {     // none is announced that would find the step over
    arrives.at(player, when, &waves - kWaves);
    const Land army = armyOf(player, waves, wave);
    attacks.add(Json::map({{"bid", when},
                           {"atk_type", army.type()},
                           {"atk_castle_id", 0},           // none, but the war over his castle can be looked at
                           {"atk_land_lv", army.row["land_lv"]},
                           {"atk_info_ex", fmt::format("0,{}", wave)},
                           {"end_ts", when}}));
  }
  keepAttacks(player, waves.source, attacks);
}

}  // namespace

void awaitWaves(Player& player) {
  for (const Waves& waves : kWaves) await(player, waves);
}

Json nextWave(const Player& player, Unrest::Id of) {
  const auto* const waves = std::ranges::find(kWaves, of, &Waves::of);
  return thinned(player, defendersOf(player, armyOf(player, *waves, numberOf(player, *waves) + 1))).heroes;
}

}  // namespace server
