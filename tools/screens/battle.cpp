// Moments of a fight, to be looked at.
#include "engine/director.h"
#include "engine/named_screen.h"
#include "game/battle/sample.h"
#include "game/ui/managers.h"

namespace {

void empty() {
  const NodePtr scene = make();
  scene->setSize(director().fit().scene);
  director().run(scene);
}
void fightOf(const char* kind) {
  empty();
  DialogList::open("Battle", Args({sampleFight(kind)}));
  DialogManager.closeAllDialog();                          // nobody waits for the page before
}
void fight() { fightOf("castle"); }

const NamedScreen meeting{"battle_meeting", fight, 1.5}, run{"battle_run", fight, 2}, blows{"battle_blows", fight, 3.5},
    second{"battle_numbers", fight, 4.5}, skill{"battle_skill_called", fight, 5.35}, hits{"battle_skill_hits", fight, 6.5},
    late{"battle_late", fight, 10.5}, ring{"battle_ring", [] { fightOf("pvp"); }, 3.5}, pass{"battle_pass", [] { fightOf("monster"); }, 3.5};

// Both armies of one troop: the next ranks stand where the first have fallen.
void fightOfTroop(int troop) {
  Json log = sampleFight("castle"), armies = log["hero_info"];
  for (const char* const side : {"atk_hero", "def_hero"}) {
    Json heroes = Json::array();
    for (Json hero : armies[side]) {
      hero.set("soldierType", troop);
      hero.set("soldierAdvanced", 0);
      heroes.add(hero);
    }
    armies.set(side, heroes);
  }
  log.set("hero_info", armies);
  empty();
  DialogList::open("Battle", Args({log}));
  DialogManager.closeAllDialog();
}
const NamedScreen foot{"battle_foot", [] { fightOfTroop(1); }, 9.3}, archers{"battle_archers", [] { fightOfTroop(2); }, 9.3},
    riders{"battle_riders", [] { fightOfTroop(3); }, 9.3};

const NamedScreen volley{"battle_volley",
                         [] {                              // archers use their skill
                           Json log = sampleFight("castle"), heroes = log["hero_info"], attackers = heroes["atk_hero"];
                           attackers.remove(1);
                           heroes.set("atk_hero", attackers);
                           log.set("hero_info", heroes);
                           log.set("roundInfos",
                                   Json::parse(R"([{"atk": {"heroPos": 0, "skill": 2, "moveInfo": [{"info": {"value": 900}}]}, "def": {}}])"));
                           empty();
                           DialogList::open("Battle", Args({log}));
                           DialogManager.closeAllDialog();
                         },
                         3.7};

void result(const Json& log, const Json& how) {
  empty();
  DialogList::open("BattleAfter", Args({log, how}));
}
const NamedScreen rules{"battle_power_rules",
                        [] {
                          empty();
                          DialogList::open("PromotePower", Args({10, Json::array({2000304})}));
                        },
                        1};
const NamedScreen missionLost{"battle_mission_lost",
                              [] {
                                Json log = sampleFight("pve", false);
                                log.set("mid", 40);
                                result(log, {});
                              },
                              3},
    lost{"battle_lost", [] { result(sampleFight("castle", false), {}); }, 3}, duel{"battle_duel", [] { result(sampleFight("pvp"), {}); }, 3},
    plans{"battle_plans",
          [] {
            Json log = sampleFight("pve");
            log.set("respieceinfo",
                    Json::parse(R"([[{"itemid": 30001, "count": 1}], [], [{"itemid": 30001, "count": 2}], [], [{"itemid": 30001, "count": 1}]])"));
            log.set("heroinfo", log["rob_info"]);
            result(log, Json::map({{"plans", true}, {"sweep", 10001}}));
          },
          3};

}  // namespace
