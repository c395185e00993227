// What lasts for a while: the castle's protection, VIP, and helps like faster marches. More of it is added to what is left.
#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/player/player_ids.h"
#include "server/bonuses.h"
#include "server/purse.h"
#include "server/worth.h"

namespace server {
namespace {

// Seconds are added to the later of now and the old end. At 1000, 300 more seconds turn an end of
// 1600 into 1900, but one of 400, long past, into 1300, so time that has run out isn't charged
// against the new.
Gain time(int item, const char* end) {                     // its count are seconds
  return {item, [=](Player& player, int64_t seconds) {
            player.set("getPlayerInfo", end, std::max(player.now(), player.data("getPlayerInfo")[end].whole()) + seconds);
            return Json::map({{"itemid", item}, {"count", seconds}});
          }};
}

// Starts the buff with this id or prolongs it. For an unknown id it returns the empty row and
// changes nothing.
Json help(Player& player, int64_t id) {
  const Json row = ConfigData::find("buff_user", id);
  if (!row) return row;
  // What is left of the same buff, 0 if it has run out. With 600 seconds left and a time of 3600,
  // the new end is 4200 seconds from now, while create_ts starts afresh.
  const int64_t now = player.now(), left = std::max<int64_t>(0, rows::find(player.data("getUserBuffInfo"), "buffid", id)["end_ts"].whole() - now);
  Json buff = Json::map({{"buffid", id},
                         {"type", row["type"]},
                         {"int_value", row["int_value"]},
                         {"create_ts", now},
                         {"svc_ts", now},
                         {"end_ts", now + left + row["time"].whole()}});
  if (row["itemid"].whole() > 0) buff.set("itemid", row["itemid"]);      // with it the map shows how long it lasts
  // The row is put under its buffid, the same key by which the time left was found above, so that
  // the next call can build on it.
  player.change("getUserBuffInfo", [&](Json& all) { rows::put(all, "buffid", buff); });
  // For item 500 the count is the id of a buff, not an amount, and the reply names it the same
  // way.
  return Json::map({{"itemid", 500}, {"count", id}});
}

Gain helping(int item, int64_t buff) {                     // it works at once
  return {item, [=](Player& player, int64_t count) {
            // One call for each item, since each adds its full time to what the one before has
            // left: three of 3600 seconds give 10800. The replies of help() are dropped, because
            // the player is to see the item he got and not 500.
            for (int64_t one = 0; one < count; ++one) help(player, buff);
            return Json::map({{"itemid", item}, {"count", count}});
          }};
}

using enum USER_BUFF_TYPE::Id;
// Ties each item to what happens on gaining it. help() stands here directly for 500, as its second
// argument is the count, which is then the id.
const Gain gains[] = {time(15, "protect_ts"),
                      time(16, "vip_ts"),
                      {500, help},
                      helping(44, ACT_HERO_ATK_ADD),
                      helping(45, ACT_HERO_DEF_ADD),
                      helping(47, MONSTER_SOLDIER_REDUCE),
                      helping(48, PVE_EXP_ADD)};

// Those of the bandits' invasion help no less.
const Strength helps{[](const Player& player, const Json&, Worth& worth) {
                       // Both buffs of a kind are added, so they work side by side. Worth counts
                       // in ten-thousandths: a rate of 0.05 adds 500. Rounding comes before the
                       // cast, which would otherwise cut a product just below a whole number down
                       // by one.
                       for (const auto& [kind, buffs] : {std::pair{AbilityKind::AttackRate, std::pair{HERO_ATK_ADD, ACT_HERO_ATK_ADD}},
                                                         {AbilityKind::DefenceRate, {HERO_DEF_ADD, ACT_HERO_DEF_ADD}}})
                         for (const int64_t buff : {buffs.first, buffs.second})
                           worth.add(kind, static_cast<int64_t>(std::lround(10000 * ownBuffRate(player, buff))));
                     },
                     Strength::InFights};
const Command replies[] = {{"getSvcBuffInfo", [](Player& player, const Json&) { return ok(buffsOfAll(player)); }},
                           {"getUserBuffInfo", [](Player& player, const Json&) { return ok(ownBuffs(player)); }}};

}  // namespace
}  // namespace server
