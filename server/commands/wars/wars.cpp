#include "server/commands/wars/wars.h"

#include "game/core/rows.h"
#include "server/changes.h"
#include "server/people.h"

namespace server {
namespace {

constexpr const char* kWars = "groups";

}  // namespace

std::vector<War> ownWars(const Player& player) {
  std::vector<War> all;
  for (const Json& row : player.world[kWars]) all.push_back({row});
  return all;
}

void keepWar(Player& player, const War& war) {
  player.change(kWars, [&](Json& all) { rows::put(all, "gtid", war.row); });
}

void dropWar(Player& player, const War& war) {
  player.change(kWars, [&](Json& all) { rows::remove(all, "gtid", war.id()); });
}

std::vector<Player*> fellowPlayers(const Player& player) {
  std::vector<Player*> all = lords(player);
  std::erase_if(all, [&](const Player* each) { return isInSeason(*each) != isInSeason(player); });
  return all;
}

War asShared(const Player& keeper, War war) {
  war.row.set("gtid", sharedNumber(keeper, war.id()));
  return war;
}

Kept keptBy(Player& player, const War& war) {
  const auto [keeper, number] = sharedBy(player, war.id());
  if (!keeper) return {player, war};
  War own = war;
  own.row.set("gtid", number);
  return {*keeper, own};
}

void eachLord(Player& keeper, const War& war, const std::function<void(Player& lord, const War& his)>& act) {
  act(keeper, war);
  for (Player* const other : fellowPlayers(keeper)) act(*other, asShared(keeper, war));
}

std::vector<War> warsOf(const Player& player) {
  std::vector<War> all = ownWars(player);
  for (const Player* other : fellowPlayers(player))
    for (const War& war : ownWars(*other)) all.push_back(asShared(*other, war));
  return all;
}

War warWith(const Player& player, const Json& id) {
  if (const Json own = rows::find(player.world[kWars], "gtid", id.whole())) return {own};
  const std::vector<War> all = warsOf(player);
  const auto found = std::ranges::find(all, id.whole(), &War::id);
  return found == all.end() ? War{} : *found;
}

War warFor(const std::vector<War>& wars, const Json& castleId) {
  const auto found = std::ranges::find_if(wars, [&](const War& war) { return war.aim().whole() == castleId.whole(); });
  return found == wars.end() ? War{} : *found;
}

void joinWars(Player& player) {
  const std::vector<Player*> others = fellowPlayers(player);
  for (const War& war : ownWars(player))
    if (std::ranges::any_of(others, [&](const Player* other) { return bool(warFor(ownWars(*other), war.aim())); })) dropWar(player, war);
}

}  // namespace server
