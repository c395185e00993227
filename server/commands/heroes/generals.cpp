// The famous generals whom the levels of a state bring: whom the player has, who serves others, and who can still be won.
#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "server/commands/heroes/captives.h"
#include "server/heroes.h"
#include "server/people.h"
#include "server/purse.h"
#include "server/states.h"

namespace server {
namespace {

// The numbers 0, 1 and 2 go to the client as "status", so the order of these names is part of the
// reply.
enum Status { Free, Waiting, Won };
constexpr int64_t kMostByLadies = 1, kMostByVisits = 4;

Json tableRow(int64_t general) { return rows::find(ConfigData::rows("season_state_hero"), "h_id", general); }

// Goes through the ladies the player has and returns the table row of the one meant for this
// general, not the player's own row of her. That is why sendLady can read her price from the
// answer. Nothing when he has no such lady.
Json ladyFor(const Player& player, int64_t general) {
  for (const Json& lady : player.data("getFemaleHeroInfos"))
    if (const Json known = ConfigData::find("female_hero", lady["fhid"].whole()); known["fh_state_hero_hid"].whole() == general) return known;
  return {};
}

Json holderOf(const Player& player, const Json& told) {    // another lord; nobody once the general has fled from him
  const int64_t until = told["until"].whole(), uid = told["owner"].whole();
  // An "until" of 0 sets no end; any other counts only while it lies ahead, so at that very second
  // the general is already free. A record that names the player himself counts as nobody, because
  // entryOf asks here only when he has the general neither as hero nor as captive.
  if (uid == player.uid || (until > 0 && until <= player.now())) return {};
  const Json made = person(player, uid);
  return made ? made : member(player, stateOf(player), uid);
}

// In a state, "generals" says whom somebody else has, and who comes later.
Json entryOf(const Player& player, int64_t id) {
  const Json known = ConfigData::row("hero", id), told = rows::find(stateRecord(player, stateOf(player))["generals"], "hid", id);
  const Json hero = heroRow(player, id), captive = rows::find(captives(player), "hid", id);
  // What the player has himself comes before what the state's record tells: for his own generals
  // neither owner, waiting nor opening time is taken from "told".
  const bool isOwn = hero || captive;
  const Json owner = isOwn ? player.data("getPlayerInfo") : holderOf(player, told);
  const bool waits = isOwn ? static_cast<bool>(captive) : told["until"].flag(),
             byLady = isOwn ? wonByLady(player, id) : owner && told["htype"].flag();
  // The lady is named for a general the player could still send her to, and for one she won for
  // him. One he won by visits gets "fh_id" 0.
  const Json lady = !isOwn || byLady ? ladyFor(player, id) : Json();
  // The level is the hero's own, else the captive's, else ten times the quality in the table, so a
  // general of quality 5 whom the player does not have shows level 50. The quality falls back to
  // the table in the same way.
  Json entry = Json::map({{"hid", id},
                          {"status", !owner  ? Free
                                     : waits ? Waiting
                                             : Won},
                          {"htype", byLady ? 1 : 0},
                          {"owner", owner["uid"].whole()},
                          {"open_ts", isOwn ? 0 : told["open_ts"].whole()},
                          {"qua", hero["h_qua"] ? hero["h_qua"] : known["h_qua"]},
                          {"hlv", hero      ? hero["h_lv"].whole()
                                  : captive ? captive["hlv"].whole()
                                            : 10 * known["h_qua"].whole()},
                          {"fh_id", lady["fhid"].whole()}});
  if (owner) {
    entry.set("owner_state", owner["ustate"]);
    entry.set("owner_name", owner["uname"]);
  }
  return entry;
}

Json opened(const Player& player) {
  Json all = Json::array();
  // Generals above the state's level are left out altogether. This is how visit comes to refuse
  // them: it finds no entry.
  const int64_t level = stateRecord(player, stateOf(player))["lv"].whole();
  for (const Json& row : ConfigData::rows("season_state_hero"))
    if (row["lv"].whole() <= level) all.add(entryOf(player, row["h_id"].whole()));
  return all;
}

Json visit(Player& player, int64_t id) {
  const Json all = opened(player), entry = rows::find(all, "hid", id);
  // Captives count as well as heroes, since entryOf gives both the player's uid, but whoever a
  // lady won does not. With three by visits and one by a lady this is 3, and one more visit is
  // allowed.
  const auto own = std::ranges::count_if(all, [&](const Json& each) { return each["owner"].whole() == player.uid && !each["htype"].flag(); });
  if (!entry || entry["open_ts"].whole() > player.now()) return refuse("当前国家等级未达到");
  if (entry["status"].whole() != Free) return refuse("名将已离开");
  if (own >= kMostByVisits) return refuse("您拥有的无双名将数量已经达到上限4位，无法继续寻访。");
  const std::string price = tableRow(id)["surrend"].text();
  // Paying is the last thing that can fail, so a refusal costs nothing and nobody is imprisoned
  // without his price.
  if (!pay(player, price)) return tooPoor(player, price);
  imprison(player, id);
  return ok(price);
}

// She may win him from others too, and before the state is high enough.
Json sendLady(Player& player, int64_t id) {
  // entryOf would build an entry for whatever id it is given, so the table is asked first. The
  // state's level is not looked at here, only the opening time.
  const Json lady = ladyFor(player, id), entry = tableRow(id) ? entryOf(player, id) : Json();
  if (!lady || !entry || entry["open_ts"].whole() > player.now()) return refuse("没有合适的女将");
  // Only the player's own generals are turned away, whether heroes or captives; visit instead
  // demands that the general is Free.
  if (entry["owner"].whole() == player.uid) return refuse("名将已获得");
  int64_t won = 0;
  for (const Json& general : ConfigData::rows("season_state_hero")) won += entryOf(player, general["h_id"].whole())["htype"].whole();
  if (won >= kMostByLadies) return refuse("通过女将寻访得到的名将已达上限");
  const std::string price = lady["visit_hero_price"].text();
  if (!pay(player, price)) return tooPoor(player, price);
  imprison(player, id, true);
  return ok(Json(), price);
}

Json detail(const Player& player, int64_t id) {
  if (!tableRow(id)) return refuse("没有这名武将");
  const Json entry = entryOf(player, id), own = heroRow(player, id);
  // Only a hero who serves the player has a record of his own. For everybody else, captives too,
  // one is made up from the level that entryOf shows and a loyalty of 100.
  Json hero = own ? heroRecord(player, own) : plainHero(Json::map({{"h_id", id}, {"h_lv", entry["hlv"]}, {"loyalty", 100}}));
  hero.set("status", entry["status"]);
  return ok(hero);
}

const Command replies[] = {
    {"getSeasonStateHerosInfo", [](Player& player, const Json&) { return ok(opened(player), Json::map({{"fhero_max", kMostByLadies}})); }},
    {"visitSeasonStateHero", [](Player& player, const Json& arguments) { return visit(player, arguments.el(1).whole()); }},
    {"visitSeasonStateHeroByFemaleHero", [](Player& player, const Json& arguments) { return sendLady(player, arguments.el(1).whole()); }},
    {"getStateHeroDetail", [](Player& player, const Json& arguments) { return detail(player, arguments.el(1).whole()); }}};

}  // namespace
}  // namespace server
