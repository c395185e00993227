// Who holds an office in a state: the king gives and takes them, and may leave his throne to somebody else.
#include "server/commands/state/offices.h"

#include "game/config/spot.h"
#include "game/core/rows.h"
#include "game/state/offices.h"
#include "server/commands/items/lock.h"
#include "server/purse.h"
#include "server/states.h"

namespace server {
namespace {

constexpr int kAppointed = 102, kDismissed = 103, kCrowned = 104;        // sentences
constexpr int64_t kDay = 86400;

// Made-up players look in now and then; whoever stays away for two days can go for free.
int64_t awayFor(const Json& person) { return person["state"] ? 0 : person["uid"].whole() * 104729 % (4 * kDay); }
bool isFree(const Json& person) { return awayFor(person) >= 2 * kDay; }

Json officialRow(const Json& person) {
  const Spot home = Spot::of(person["castle_id"]);
  Json row =
      Json::map({{"last_login", awayFor(person)}, {"lastLoginGame", awayFor(person)}, {"is_freefire", isFree(person)}, {"world_pos", home.area()}});
  for (const char* field : {"uid", "uname", "ulevel", "uphoto", "upower", "uchief", "ustate"}) row.set(field, person[field]);
  return row;
}

bool isKing(Player& player) {
  enlist(player);
  return player.profile().post() == Post::King;
}

Json candidates(const Player& player) {
  Json all = Json::array();
  for (const Json& person : members(player, stateOf(player)))
    if (person["uchief"].whole() != Post::King) all.add(officialRow(person));
  return all;
}

int64_t holders(const Json& all, int64_t office) {
  return std::ranges::count_if(all, [&](const Json& row) { return row["uchief"].whole() == office; });
}

Json promote(Player& player, int64_t uid, int office) {
  const int64_t state = stateOf(player);
  const Json all = candidates(player), chosen = rows::find(all, "uid", uid);
  if (!isKing(player)) return refuse("只有国王才能任命官员");
  if (!chosen || office < Post::Chancellor || office > Post::General) return refuse("无法任命");
  if (office == Post::General && holders(all, office) >= kGenerals) return refuse("将军职位已满");
  const int64_t price = appointPrice(all, chosen, office);
  if (!payGold(player, price)) return refuse("元宝不足");
  for (const Json& before : all)
    if (office != Post::General && before["uchief"].whole() == office) appoint(player, state, before["uid"].whole(), Post::None);
  appoint(player, state, uid, office);
  note(player, state, kAppointed, {said(chosen["uname"].text()), said(Office{office})});
  return ok(price);
}

Json release(Player& player, int64_t uid, int64_t office) {
  const Json chosen = rows::find(candidates(player), "uid", uid);
  if (!isKing(player)) return refuse("只有国王才能罢免官员");
  if (office <= Post::King || chosen["uchief"].whole() != office) return refuse("他已不在此职位");
  const int64_t price = chosen["is_freefire"].flag() ? 0 : kOfficialsPrice;
  if (!payGold(player, price)) return refuse("元宝不足");
  appoint(player, stateOf(player), uid, Post::None);
  note(player, stateOf(player), kDismissed, {said(chosen["uname"].text()), said(Office{office})});
  return ok(price);
}

Json abdicate(Player& player, int64_t uid, const Json& password) {
  const Json heir = rows::find(candidates(player), "uid", uid);
  if (!isKing(player) || !heir) return refuse("无法禅让");
  if (locked(player, password)) return refuse(kLocked);
  enthrone(player, stateOf(player), uid);
  note(player, stateOf(player), kCrowned, {said(heir["uname"].text())});
  enlist(player);
  return ok();
}

const Command replies[] = {
    {"getChiefInfo",
     [](Player& player, const Json&) {
       enlist(player);
       return ok(officialsOf(player, stateOf(player)));
     }},
    {"getAllChiefInfo",                                    // of all states
     [](Player& player, const Json&) {
       Json all = Json::array();
       const int64_t before = isImperial(stateOf(player)) ? kImperial : 0;
       for (int64_t state = 1; state <= 3; ++state)
         for (const Json& one : officialsOf(player, before + state)) all.add(one);
       return ok(all);
     }},
    {"getGoodBoyInfo", [](Player& player, const Json&) { return ok(candidates(player)); }},
    {"appointGoodBoy", [](Player& player, const Json& arguments) { return promote(player, arguments.el(1).whole(), arguments.el(2).as<int>()); }},
    {"fireGoodBoy", [](Player& player, const Json& arguments) { return release(player, arguments.el(1).whole(), arguments.el(2).whole()); }},
    {"abdicate", [](Player& player, const Json& arguments) { return abdicate(player, arguments.el(1).whole(), arguments.el(2)); }},
};

}  // namespace

Json officialsOf(const Player& player, int64_t state) {
  Json all = Json::array();
  for (const Json& person : members(player, state))
    if (person["uchief"].whole() > 0) all.add(officialRow(person));
  return all;
}

}  // namespace server
