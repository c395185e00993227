// The tyrant in the capital: his armies, and the generals whom he sends.
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "server/commands/unrest/unrest.h"
#include "server/people.h"
#include "server/purse.h"

namespace server {
namespace {

// For a while after they have set out, some cities are under attack.
Json attacked(const Player& player, int64_t wave) {
  constexpr int64_t kCities = 3;
  const Json all = people(player);
  Json cities = Json::array();
  for (int64_t city = 0; city < kCities && all.size() > 0; ++city) {
    const Json who = all.el((wave * kCities + city) % all.size() + 1);
    cities.add(Json::map({{"castle_id", who["castle_id"]}, {"land_lv", palaceOf(who)}, {"ustate", who["ustate"]}, {"uname", who["uname"]}}));
  }
  return cities;
}

// ---- What he gets for his points

constexpr const char* kBought = "bought";                  // by the number of the offer
int64_t boughtOf(const Player& player, const Json& offer) { return deed(player, Unrest::Tyrant, kBought)[offer["id"].text()].whole(); }

Json offers(const Player& player) {
  Json all = Json::array();
  for (Json offer : player.world["tyrantStore"]) {
    offer.set("done", boughtOf(player, offer));
    all.add(offer);
  }
  return all;
}

Json buy(Player& player, const Json& arguments) {
  const Json offer = rows::find(offers(player), "id", arguments.el(1).whole());
  const int64_t count = arguments.el(2).whole(), done = plus(offer["done"].whole(), count), price = times(offer["score"].whole(), count);
  if (!offer || count < 1 || done > offer["limit"].whole()) return refuse("购买次数已达上限");
  if (scoreOf(player, Unrest::Tyrant) < price) return refuse("积分不足");
  score(player, Unrest::Tyrant, -price);
  Json all = deed(player, Unrest::Tyrant, kBought);
  if (!all) all = Json::map();
  all.set(offer["id"].text(), done);
  keepDeed(player, Unrest::Tyrant, kBought, all);
  const std::string bought = itemText(offer["itemid"].whole(), count);
  give(player, bought);
  return ok(bought);
}

Json info(Player& player, const Json&) {
  constexpr int64_t kFights = 300;                         // seconds
  const Unrest tyrant = unrestNow(player, Unrest::Tyrant);
  if (!tyrant.row) return refuse("活动已结束");
  const int64_t gone = player.now() - stepBegan(player, Unrest::Tyrant), wave = gone / kTyrantsPause;
  const int64_t all = player.world["unrest"][std::to_string(Unrest::Tyrant)]["soldiers"].whole();
  const int64_t killed = deed(player, Unrest::Tyrant, fmt::format("killed{}", tyrant.step())).whole();
  const bool fights = tyrant.step() == TyrantStep::Master && wave > 0 && gone % kTyrantsPause < kFights;
  return ok(Json::map({{"step", tyrant.step()},
                       {"step_2_battle", fights ? attacked(player, wave) : Json::array()},
                       {"step_2_next_npc", nextWave(player, Unrest::Tyrant)},
                       {"step_2_next_ts", player.now() - gone % kTyrantsPause + kTyrantsPause},
                       {"boss_blood", Json::map({{"bloodleft", std::max<int64_t>(0, all - killed)}, {"bloodmax", all}})},
                       {"defeat_boss_drop", player.world["tyrantDrops"]},
                       {"shop_config", offers(player)},
                       {"score", scoreOf(player, Unrest::Tyrant)}}));
}

const Command replies[] = {{"getAct179Info", info}, {"doAct179swap", buy}};

}  // namespace
}  // namespace server
