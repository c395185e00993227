// Ladders of the anniversary and the festival: for gold spent, and for gold charged.
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/activities.h"
#include "server/deeds.h"
#include "server/ladder.h"

namespace server {
namespace {

// Shows how far a player has come on three ladders and pays out single steps by id. One ladder
// measures gold paid out, the other two gold charged. Both charge ladders share chargeInfo, which
// knows the festival by the address of its object alone, so ladders must reach it by reference: a
// copy of spring would be answered like the anniversary.
const Ladder boxes{188, "消费返元宝", [](const Player& player) { return doneIn(player, 188, Deed::Paid, GOLD); }},
    anniversary{189, "充值送豪礼", chargedIn<189>}, spring{605, "春节充值", chargedIn<605>};

Json boxInfo(const Player& player) {
  Json all = Json::array();
  int64_t returned = 0;                                    // each brings gold alone
  for (const LadderStep& step : boxes.steps(player)) {
    all.add(Json::map({{"id", step.id}, {"consume", step.need}, {"is_gain", step.status()}, {"reward", step.reward}}));
    // A reward reads as kind and amount, so a taken step with "10|50" adds 50 to the sum. at(1)
    // throws for a reward that has no second number.
    if (step.isTaken) returned += numbers(step.reward, '|').at(1);
  }
  return ok(all, boxes.have(player), returned);
}

Json openBox(Player& player, int64_t id) {                 // clients get this reward as a text
  // The claim comes first and decides; only when it succeeds is the reward read from the table
  // again, as its second field, under the same id. Ids and fields both count from 1.
  return boxes.claim(player, id) ? ok(player.world["ladders"][std::to_string(boxes.activity)].el(id).el(2)) : refuse("无法领取");
}

// The anniversary says of each step how it stands, the festival lists those that were taken.
Json chargeInfo(const Player& player, const Ladder& ladder) {
  Json steps = Json::array(), taken = Json::array();
  std::string states;
  for (const LadderStep& step : ladder.steps(player)) {
    steps.add(Json::map({{"id", step.id}, {"gold", step.need}, {"is_gain", step.status()}, {"reward", step.reward}}));
    if (step.isTaken) taken.add(Json::map({{"cid", step.id}}));
    addField(states, std::to_string(step.status()), ';');
  }
  return ok(Json::map({{"charge", ladder.have(player)}, {"reward", steps}, {"info", &ladder == &spring ? taken : Json(states)}}));
}

const Command replies[] = {
    {"getAct188Info", [](Player& player, const Json&) { return boxInfo(player); }},
    {"gainAct188Reward", [](Player& player, const Json& arguments) { return openBox(player, arguments.el(1).whole()); }},
    {"getAct189Info", [](Player& player, const Json&) { return chargeInfo(player, anniversary); }},
    {"gainAct189Reward", [](Player& player, const Json& arguments) { return anniversary.answer(player, arguments.el(1).whole()); }},
    {"getAct605Info", [](Player& player, const Json&) { return chargeInfo(player, spring); }},
    {"gainAct605Reward", [](Player& player, const Json& arguments) { return spring.answer(player, arguments.el(1).whole()); }}};

}  // namespace
}  // namespace server
