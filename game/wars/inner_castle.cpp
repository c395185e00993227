/*
 * Joins what the map tells of a city with the record that Towns keeps for it, and answers
 * questions about its stage, ring, owner and houses from the two. workAt() boils those answers
 * down to the one thing the player can do with the city as a whole. buildUp() and harvest() send
 * requests, and the handlers they store write the replies back through Towns::change(), so the
 * stored town is the state they share with whoever shows the city.
 */
#include "game/wars/inner_castle.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/items/spend.h"
#include "game/player/gate.h"
#include "game/player/lord.h"
#include "game/player/player_ids.h"

namespace {

constexpr const char *kCastle = "new_inner_castle", *kHouses = "new_inner_castle_extra_building";
constexpr const char *kInner = "0", *kOuter = "1";
constexpr int kWork = 1;                                   // for a city; the other kinds are gifts

// It may have risen, and its soldiers are more than before.
OnReply keepStep(const Json& castleId) {
  return [castleId](const Reply& reply) {
    // Read when the reply arrives, not when the step was sent, so that changes in between count.
    // The gain is capped: 900 guards with a recovery of 200 and room for 1000 become 1000.
    const Json town = Towns::at(castleId);
    Json fields = Json::map({{kCastle, reply.el(3)}});
    if (reply.el(4).whole() > 0)
      fields.set("nowleft", std::min(Land{town}.mostGuards(), Land{town}.guards() + town[kCastle]["defender_soldier_recover"].whole()));
    Towns::change(castleId, fields);
  };
}

}  // namespace

// land is declared before town and so is ready when town is looked up; onMap has been moved from
// by then and mustn't be used.
InnerCastle::InnerCastle(Land onMap) : land(std::move(onMap)), town(Towns::at(land.castleId())) {
  // The record's levels replace those that came with the map, because stage() reads them from
  // land.row.
  if (const Json known = record())
    land.row.set("new_inner_castle_lv", Json::map({{"castle_lv", known["castle_lv"]}, {"capital_lv", known["capital_lv"]}}));
}

InnerCastle::Stage InnerCastle::stage() const {
  constexpr int64_t kStages = 3;
  // The level counts on through the three stages: 2 is Capital, 3 is City again, 4 is Founded. A
  // negative level is taken as 0, since % would otherwise give a negative stage.
  return static_cast<Stage>(std::max<int64_t>(0, land.row["new_inner_castle_lv"]["capital_lv"].whole()) % kStages);
}
// A circle of 0 counts as 1 and one of 5 as 3.
int InnerCastle::ring() const { return std::clamp(record()["circle"].as<int>(), 1, 3); }
// The first test keeps a player without a state from owning land whose owner is 0.
bool InnerCastle::isOwn() const { return Uinfo::getUState() > 0 && land.owner() == Uinfo::getUState(); }
bool InnerCastle::isManned() const { return Land{town}.guards() >= Land{town}.mostGuards(); }

std::vector<House> InnerCastle::houses() const {
  std::vector<House> all;
  // The outer houses come first, and callers that go through the list see them in that order.
  for (const char* const kind : {kOuter, kInner})
    for (const Json& row : town[kHouses][kind]) all.push_back({row, kind == kOuter});
  return all;
}

int InnerCastle::places(bool outer) const {
  constexpr int kOfCapital = 3;
  // The capital has three places on either side. Elsewhere there is one outer place, and one inner
  // place from ring 2 on; at ring 1 there is no inner one.
  return stage() == Capital ? kOfCapital : outer || ring() > 1 ? 1 : 0;
}

CastleWork workAt(const InnerCastle& castle, const Json& capital, int64_t now) {
  constexpr int kReady = 5;                                // the level from which on it can become the capital
  if (!castle.isOwn()) {
    // Protection that is still running is asked about before everything else, so a city under
    // attack can still give Wait.
    if (castle.land.protectedUntil() > now) return CastleWork::Wait;
    return castle.land.isProtectedForEver() ? CastleWork::None : castle.land.isAttacked() ? CastleWork::Join : CastleWork::Attack;
  }
  if (!castle.record()) return CastleWork::None;
  // Once the state has named a city, no other qualifies: with capital 77, city 12 gets Build even
  // at level 5. Without one, any city of his state at exactly that level will do.
  const bool canBeCapital = capital.whole() > 0 ? capital.whole() == castle.id().whole() : castle.level() == kReady;
  return canBeCapital && castle.stage() != InnerCastle::Capital ? CastleWork::Capital : CastleWork::Build;
}

// ---- Commands

bool mayBuildUp(Tell how) { return allowed({.level = 130, .text = "主公等级未达130级，无法参与建设"}, how); }

void buildUp(Scope& scope, const Json& castleId, Memo* skip) {
  const Json castle = Towns::at(castleId)[kCastle];
  const bool isFree = castle["build_free"].whole() > 0;
  const Items price = isFree ? Items() : getRewardTable(castle["normal_stuff"]);
  // The question below reads price[0], so a step that isn't free must have a price to get past
  // this line.
  if (!mayBuildUp() || (!isFree && price.empty())) return;
  const Question question{.text = isFree ? Runs() : runs("是否花费{1}元宝进行建设", {}, {price[0].count}), .skip = skip};
  // The level is taken before anything is sent, as the reply overwrites the stored record: 4
  // before and 5 after tells of a rise, 4 and 4 doesn't.
  const auto tellOf = [before = castle["castle_lv"].whole()](const Reply& reply) {
    const int64_t level = reply.el(3)["castle_lv"].whole();
    tell(Tell::Toast, runs(reply.el(4).whole() > 0 ? "成功建设，城防兵力增加" : "成功建设"));
    if (level != before) tell(Tell::Toast, runs("名城升级至{1}级", {}, {level}));
  };
  spend(scope, {.cost = price, .question = question, .shortage = Shortage::Server}, [castleId, tellOf] {
    Request step("buildNewInnerCastle", castleId, kWork);
    step.tell(Tell::Toast).store(keepStep(castleId)).store(spent(2));
    ask(session(), std::move(step), tellOf);               // the window closes when the city has risen
  });
}

void harvest(Scope& scope, const Json& castleId, const House& house) {
  constexpr int kResources = 1;
  const auto keep = [castleId, house](const Reply& reply) {
    // The group is picked first because pos counts inner and outer houses separately. The houses
    // are read from Towns at this moment, so what has changed in the others since the tap is kept.
    Json row = house.row, all = Towns::at(castleId)[kHouses], group = all[house.isOuter ? kOuter : kInner];
    // due() reads this value, so storing it is what moves the next harvest on.
    row.set("value", reply.el(3)["value"]);
    rows::put(group, "pos", row);
    all.set(house.isOuter ? kOuter : kInner, group);
    Towns::change(castleId, Json::map({{kHouses, all}}));
  };
  ask(scope, Request("gainNewInnerExtraBuildingProduce", castleId, kResources, house.place()).store(keep).store(gained(2, Show::Fly)));
}

OnReply keepCastle(const Json& castleId, int element) {
  return [castleId, element](const Reply& reply) { Towns::change(castleId, Json::map({{kCastle, reply.el(element)}})); };
}
OnReply keepHouses(const Json& castleId, int element) {
  return [castleId, element](const Reply& reply) { Towns::change(castleId, Json::map({{kHouses, reply.el(element)}})); };
}
