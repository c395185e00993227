#include "tools/benchmarks/battle.h"

#include "game/battle/sample.h"

Json largestFight() {
  Json log = sampleFight(), heroes = log["hero_info"], rounds = Json::array();
  for (const char* side : {"atk_hero", "def_hero"}) {
    Json first = heroes[side].el(1), columns = Json::array();
    for (int column = 0; column < 5; ++column) columns.add(Json::map({{"bloodBefore", 90000}, {"bloodMax", 90000}}));
    first.set("soliders", columns);
    first.set("soldierType", 3);
    first.set("soldierAdvanced", 301);
    heroes.set(side, Json::array({first}));
  }
  log.set("hero_info", heroes);
  for (int round = 0; round < 10; ++round)
    for (const Json& each : log["roundInfos"])
      if (each["atk"]["heroPos"] == each["def"]["heroPos"]) rounds.add(each);
  log.set("roundInfos", rounds);
  return log;
}
