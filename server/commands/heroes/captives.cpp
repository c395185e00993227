// Generals of the states who have been caught, and can be won over until they flee.
#include "server/commands/heroes/captives.h"

#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/heroes/captive.h"
#include "game/net/pushes.h"
#include "server/clock.h"
#include "server/heroes.h"
#include "server/purse.h"
#include "server/states.h"

namespace server {
namespace {

constexpr const char *kList = "getUserStateHero", *kByLadies = "generalsByLadies", *kCaughtAt = "generalCaught";

// The others of his state see whom he has: a captive until he flees, and for good who has joined him.
void tellHolder(Player& player, int64_t general, int64_t until) {
  const int64_t state = stateOf(player);
  if (state == 0) return;
  enlist(player);
  const Json row = Json::map({{"hid", general}, {"owner", player.uid}, {"until", until}, {"htype", wonByLady(player, general) ? 1 : 0}});
  changeState(player, state, "generals", [&](Json& all) { rows::put(all, "hid", row); });
}

// His state catches another one, whom he doesn't have yet.
void capture(Player& player, const Json&) {
  const Json all = captives(player);
  for (const Json& general : ConfigData::rows("state_hero_open")) {
    const int64_t id = general["hid"].whole();
    if (rows::find(all, "hid", id) || heroRow(player, id)) continue;
    imprison(player, id);
    player.world.set(kCaughtAt, player.now());
    return player.push(EventName::GENERAL, id);
  }
}
const Later next{"capture", capture};

Json visit(Player& player) {
  constexpr int64_t kMost = 2, kHunt = 60, kPause = 8 * 3600, kFights = 45;   // kFights: the level from which on he goes to war for his state
  const Json all = captives(player), lord = player.data("getPlayerInfo");
  if (all.size() < kMost && lord["uoffice_lv"].flag() && lord["ulevel"].whole() >= kFights)
    next.at(player, std::max(player.now() + kHunt, player.world[kCaughtAt].whole() + kPause));
  return ok(all);
}

// Twice the price for whom he thinks little of.
std::string priceOf(const Player& player, const Json& captive) {
  const std::string price = captive["surrend_items"].text();
  return player.profile().office() >= Captive{captive}.office() ? price : multiplied(price, 2);
}

Json winOver(Player& player, int64_t id) {
  constexpr int kWonOver = 109;                            // sentence
  Json all = captives(player);
  const Json captive = rows::find(all, "hid", id);
  if (!captive || heroRow(player, id)) return refuse("名将已离开");
  const std::string price = priceOf(player, captive);
  if (!pay(player, price)) return tooPoor(player, price);
  rows::remove(all, "hid", id);
  player.setData(kList, all);
  tellHolder(player, id, 0);
  if (const int64_t state = stateOf(player)) note(player, state, kWonOver, {said(player.profile().name()), Json::map({{"type", 6}, {"hid", id}})});
  return ok(newHero(player, id, captive["hlv"].whole()), price);
}

const Command replies[] = {
    {kList, [](Player& player, const Json&) { return visit(player); }},
    {"doSeasonEmployStateHero", [](Player& player, const Json& arguments) { return winOver(player, arguments.el(1).whole()); }}};

}  // namespace

Json captives(const Player& player) {
  Json all = Json::array();
  for (const Json& captive : Json(player.data(kList)))
    if (Captive{captive}.end() > player.now()) all.add(captive);
  return all;
}

void imprison(Player& player, int64_t general, bool byLady) {
  const int64_t quality = ConfigData::row("hero", general)["h_qua"].whole();
  const std::string price = fmt::format("11017|{},1|{}", 3 * quality, 50000 * quality);
  Json all = captives(player);
  all.add(Json::map({{"hid", general}, {"qua", quality}, {"hlv", 10 * quality}, {"surrend_items", price}, {"update_ts", player.now()}}));
  player.setData(kList, all);
  Json ladies = Json::array();                             // he may have fled from one before
  for (const Json& other : player.world[kByLadies])
    if (other.whole() != general) ladies.add(other);
  if (byLady) ladies.add(general);
  player.world.set(kByLadies, ladies);
  tellHolder(player, general, Captive{rows::find(all, "hid", general)}.end());
}

void release(Player& player, int64_t general) { tellHolder(player, general, player.now()); }
bool wonByLady(const Player& player, int64_t general) { return rows::has(player.world[kByLadies], general); }

}  // namespace server
