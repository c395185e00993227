// Wars between players as their lists show them, both sides by name, and who is called to help.
#include "game/chat/chat_types.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/commands/march/attacks.h"
#include "server/commands/march/raids.h"
#include "server/commands/wars/sides.h"
#include "server/commands/world/lands.h"
#include "server/language.h"
#include "server/people.h"
#include "server/talk.h"

namespace server {
namespace {

// Writes flat fields under a prefix: side "atk" gives atk_state, atk_land_type, atk_land_lv and
// atk_name, the last from the land's castle_name.
void addSide(Json& war, const char* side, const Land& land) {
  for (const auto& [field, value] : {std::pair<const char*, Json>{"state", land.state()},
                                     {"land_type", land.type()},
                                     {"land_lv", land.row["land_lv"]},
                                     {"name", land.row["castle_name"]}})
    war.set(fmt::format("{}_{}", side, field), value);
  // Land without an owner gets no such field at all, rather than an empty one.
  if (land.owner()) war.set(fmt::format("{}_state_owner", side), *land.owner());
}

Json bothSides(Player& player, const War& war) {
  const Realm realm{player};
  const Spot from = Spot::of(war.row["ori_pos"]), to = Spot::of(war.aim());
  const Json forces = withForces(player, war), target = realm.at(to);
  Json both = Json::map({{"gtid", war.id()},
                         {"atk_uid", war.lord()},
                         {"ori_pos", from.castleId()},
                         {"aim_pos", to.castleId()},
                         {"atknum", forces["atk_blood"]},
                         {"defnum", forces["def_blood"]},
                         {"add_type", 0},
                         {"end_ts", war.end()}});
  addSide(both, "atk", {realm.at(from)});
  // Where the realm has no row for the target, openField() supplies the land, so the "def" fields
  // are filled there too.
  addSide(both, "def", {target ? target : realm.openField(to)});
  return both;
}

// Who marches against his own castle: lords of other states, and the armies of an unrest.
Json againstHim(Player& player, const Json& attack) {
  const Json lord = rows::find(others(player), "castle_id", attack["atk_castle_id"].whole());
  const Realm realm{player};
  // Without a lord there is no castle to look up, so the land is made from the type and level that
  // the attack itself carries.
  const Land from{lord ? realm.at(Spot::of(lord["castle_id"])) : Json::map({{"land_type", attack["atk_type"]}, {"land_lv", attack["atk_land_lv"]}})};
  // The army is reckoned as the defenders of the land it comes from, for a lord and an unrest
  // alike.
  const Json heroes = defendersOf(player, from).heroes;
  // The attack's bid goes out as gtid: warsAt() knows doubles by it, and callForHelp() finds the
  // war by it.
  Json war = Json::map({{"gtid", attack["bid"]},
                        {"atk_uid", lord["uid"].whole()},
                        {"ori_pos", attack["atk_castle_id"].whole()},
                        {"aim_pos", player.home().castleId()},
                        {"atknum", soldiersOf(heroes)},
                        {"defnum", soldiersOf(garrison(player).heroes)},
                        {"atk_info_ex", attack["atk_info_ex"]},
                        {"add_type", 0},
                        {"end_ts", attack["end_ts"]}});
  if (!lord) war.set("atk_hero", heroes);
  addSide(war, "atk", from);
  addSide(war, "def", {realm.at(player.home())});
  return war;
}

// Unlike warsAt() it takes city wars wherever they are, and leaves out area wars.
Json cityWars(Player& player) {
  Json all = Json::array();
  for (const War& war : warsOf(player))
    if (war.kind() == BATTLE_TYPE::CITY_WAR) all.add(bothSides(player, war));
  return all;
}

Json warsAt(Player& player, const Json& castleId) {
  Json all = Json::array();
  // The castle may be at either end, as target or as origin.
  const auto concerns = [&](const War& war) { return rows::has(Json::array({war.aim(), war.row["ori_pos"]}), castleId.whole()); };
  for (const War& war : warsOf(player))
    if (const BATTLE_TYPE::Id kind = war.kind(); concerns(war) && (kind == BATTLE_TYPE::CITY_WAR || kind == BATTLE_TYPE::AREA_WAR))
      all.add(bothSides(player, war));
  // The attacks below all aim at the player's home, as againstHim() writes them, so they must not
  // show up under another castle.
  if (castleId.whole() != player.home().castleId()) return all;
  const Json attacks = player.data("getCastleDefInfo");
  // Attacks lie in one list for each source. One whose bid is already listed as a gtid is passed
  // over, so that no war shows twice.
  for (const std::string& source : attacks.fields())
    for (const Json& attack : attacks[source])
      if (!rows::find(all, "gtid", attack["bid"].whole())) all.add(againstHim(player, attack));
  return all;
}

// His state reads it in the chat, and a touch leads there.
Json callForHelp(Player& player, const Json& arguments) {
  constexpr int64_t kMost = 3, kDefence = 2;
  // First the wars at his home, attacks on it included, then his city wars. One may get in twice,
  // which does no harm, as a single row is picked by its id.
  Json wars = warsAt(player, player.home().castleId());
  for (const Json& war : cityWars(player)) wars.add(war);
  const Json war = rows::find(wars, "gtid", arguments.el(1).whole());
  // A war that ends this very second counts as over.
  if (!war || war["end_ts"].whole() <= player.now()) return refuse("战斗已经结束");
  const std::string id = war["gtid"].text();
  // Counted for each war by itself: with 0, 1 or 2 stored a call goes through, the fourth finds 3
  // and is refused.
  const int64_t calls = player.world["callsForHelp"][id].whole();
  if (calls >= kMost) return refuse("本次城战求援次数已达上限");
  player.set("callsForHelp", id, calls + 1);
  const Spot place = Spot::of(war["aim_pos"]);
  // The third argument picks the words: 2 says that the place is under attack, anything else that
  // it is being attacked by us.
  const char* const words = arguments.el(3).whole() == kDefence ? "[{},{}]遭到进攻，请求支援！{}" : "我军正在进攻[{},{}]，请求支援！{}";
  // The format is chosen while running, hence fmt::runtime. The player's own text is only an
  // argument, so braces in it are not read as format.
  say(player, Json::map({{"channel", ChannelType::COUNTRY},
                         {"msg", fmt::format(fmt::runtime(words), place.x, place.y, written(arguments.el(2).text()))},
                         {"mtype", LinkType::WAR},
                         {"data", Json::map({{"aim_pos", war["aim_pos"]}})}}));
  return ok();
}

// callForHelp() stands bare because it answers with ok() or refuse() itself; the other two give
// plain lists, which are wrapped here.
const Command replies[] = {
    {"getAllPlayerGroups", [](Player& player, const Json&) { return ok(cityWars(player)); }},
    {"getPlayerGroupInfoDetailByPos", [](Player& player, const Json& arguments) { return ok(warsAt(player, arguments.el(1))); }},
    {"sendPlayGroupInfoToChat", callForHelp}};

}  // namespace
}  // namespace server
