// What the players of the samples have gone through before their first day: rows under "later" in server/world, so the mails tell of real fights.
#include "game/core/rows.h"
#include "server/clock.h"
#include "server/commands/battle/fights.h"
#include "server/commands/march/reports.h"
#include "server/fight.h"
#include "server/heroes.h"
#include "server/people.h"

namespace server {
namespace {

// {uid, attacks: whether the player did, kind: a BATTLE_TYPE, heroes: those of his who were there}. Nobody bears its wounds any more.
const Later fought{"foughtBefore", [](Player& player, const Json& about) {
                     const Json enemy = person(player, about["uid"].whole()), own = player.data("getPlayerInfo");
                     const Troops named = troopsOf(player, numbers(about["heroes"].text())), theirs = troopsOf(enemy);
                     const Troops ours = named.heroes.size() ? named : troopsOf(player, idsOn(player, Duty::Army));   // who hasn't those heroes
                     const bool attacks = about["attacks"].flag();
                     const Json &attacker = attacks ? own : enemy, &defender = attacks ? enemy : own;
                     const int64_t number = nextFight(player);
                     Json log = fight("castle", attacks ? ours : theirs, attacks ? theirs : ours, number);
                     const bool won = log["win"].whole() == 1;
                     log.set("rob_info", dropsOf(attacker["uid"], won ? robbed({Json::map({{"land_lv", defender["ulevel"]}})}) : "", true));
                     keepFight(player, number, log);
                     sendReport(player, {partyOf(attacker), partyOf(defender), number, won, about["kind"].as<BATTLE_TYPE::Id>()});
                   }};

}  // namespace
}  // namespace server
