// What hangs on the missions of the campaign: harvests and armouries opened for gold, missions for pieces and plans, and heroes to win over.
#include "engine/time.h"
#include "game/campaign/rules.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/heroes.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

// The needed mission must be won: with need_mid 12 it opens once the next mission is 13, not at
// 12. A row with 0 there stays closed.
bool isOpen(const Player& player, const Json& mission) {
  return mission["need_mid"].whole() > 0 && mission["need_mid"].whole() < player.data("getPlayerInfo")["mission"]["umid"].whole();
}

// How often one was opened and used: each day begins anew, but what he has paid for stays his. An armoury that is still open then, and "kept", may
// be opened as often as any other on that day.
Json used(const Player& player, const Json& id) {
  // Works out today's counts without storing them; the stored row may still be of an earlier day.
  const Json row = player.world["sideMissions"][id.text()], mission = ConfigData::find("mission", id.whole());
  const int64_t today = Time::midnight(player.now()), opened = row["opened"].whole(), done = row["used"].whole();
  if (row["day"].whole() == today) return row;
  // An armoury with attacks left carries on as the first opening of the new day. "kept" raises its
  // limit by one, so with a limit of 2 he can open it twice more.
  if (mission["meid"] && opened > 0 && done < mission["max_atk_cell"].whole())
    return Json::map({{"day", today}, {"opened", 1}, {"used", done}, {"kept", 1}});
  // Paid harvests left over become a negative "used". Two openings of 5 with 7 used give 7 - 10 =
  // -3, and today 0 openings minus -3 leave 3. If all were used it starts at 0.
  return Json::map({{"day", today}, {"opened", 0}, {"used", std::min<int64_t>(0, done - opened * mission["m_get_count"].whole())}});
}
// Starts from today's counts, so the first change of a day also writes the turn of the day. The
// other fields are kept.
void use(Player& player, const Json& id, const char* what, int64_t count) {
  Json row = used(player, id);
  row.set(what, count);
  player.set("sideMissions", id.text(), row);
}

Json harvest(const Player& player, Json row) {
  const Json today = used(player, row["mrid"]);
  // Openings times harvests for each, less those used; a negative "used" adds what was left from
  // before.
  const int64_t left = today["opened"].whole() * row["m_get_count"].whole() - today["used"].whole();
  row.set("left_count", left);
  row.set("pay_count", today["opened"]);
  // The time until midnight is sent when nothing is left and no further opening can be bought.
  if (left <= 0 && today["opened"].whole() >= row["m_max_pay_count"].whole()) row.set("left_ts", nextHour(player.now(), 0) - player.now());
  return row;
}
Json armoury(const Player& player, Json row) {
  const Json today = used(player, row["meid"]);
  row.set("open_count", today["opened"]);
  row.set("max_open", row["max_open"].whole() + today["kept"].whole());
  row.set("atk_count", today["used"]);
  return row;
}
// Each field becomes the hero's number and a mark: hero 25 turns into "25|1" if he has joined and
// "25|0" if not.
Json offer(const Player& player, Json row) {               // with a mark at those who have joined
  for (const char* const field : {"first_hero", "second_hero"})
    row.set(field, fmt::format("{}|{}", row[field].whole(), heroRow(player, row[field].whole()) ? 1 : 0));
  return row;
}

// Those of a chapter that he has opened, by their kinds.
Json ofChapter(const Player& player, int64_t chapter) {
  // The column named by id tells which kind a row of the table is. Where complete is null the row
  // goes out as it is configured.
  static constexpr struct {
    const char *kind, *id;
    Json (*complete)(const Player&, Json row);
  } kKinds[] = {{"res", "mrid", harvest}, {"weapon", "mwid", nullptr}, {"res_piece", "mpid", nullptr}, {"equip", "meid", armoury}};
  Json all = Json::map();
  const auto add = [&](const char* kind, const Json& row) {
    Json list = all[kind] ? all[kind] : Json::array();
    list.add(row);
    all.set(kind, list);
  };
  for (const Json& row : ConfigData::rows("mission"))
    for (const auto& [kind, id, complete] : kKinds)
      if (row[id] && row["chapter"].whole() == chapter && isOpen(player, row)) add(kind, complete ? complete(player, row) : row);
  // Offers come from the player's world instead of the table. Their own mission stands in for
  // need_mid, so they open once it is won.
  for (const Json& row : player.world["heroOffers"])
    if (Mission::of(row["mid"].as<int>()).chapter() == chapter && isOpen(player, Json::map({{"need_mid", row["mid"]}})))
      add("hero", offer(player, row));
  return all;
}

// The row must carry its number in the column asked for, so the number of an armoury finds nothing
// in a command for harvests.
Json found(const Player& player, const char* id, const Json& number) {
  const Json row = ConfigData::find("mission", number.whole());
  return row[id].whole() == number.whole() && isOpen(player, row) ? row : Json();
}

// The limit is checked before the gold, and the count rises after the payment, so that a refusal
// changes nothing.
Json openFor(Player& player, const Json& id, const Json& price, int64_t most) {
  const int64_t opened = used(player, id)["opened"].whole();
  if (opened >= most) return refuse("今日次数已用完");
  if (!payGold(player, price.whole())) return refuse("元宝不足");
  use(player, id, "opened", opened + 1);
  return ok(0, price);
}

Json reap(Player& player, const Json& row) {
  const Json now = harvest(player, row);
  if (now["left_count"].whole() <= 0) return refuse("次数不足");
  // Counts up from today's value, also from below 0: -3 becomes -2, and one harvest of the three
  // is gone.
  use(player, row["mrid"], "used", used(player, row["mrid"])["used"].whole() + 1);
  return ok(give(player, row["m_get"]));
}

Json openArmoury(Player& player, const Json& row) {
  const Json now = armoury(player, row);
  // The last opening has to be used up first, because a new one sets the attacks back and would
  // swallow what is left.
  if (!Armoury{now}.isShut()) return refuse("尚未攻打完毕");
  const Json answer = openFor(player, row["meid"], row["need_gold"], now["max_open"].whole());
  // The first element is 1 when openFor has succeeded. After a refusal the attacks must stay as
  // they are.
  if (answer.el(1).whole() == 1) use(player, row["meid"], "used", 0);
  return answer;
}
Json raid(Player& player, const Json& row) {
  const Armoury now{armoury(player, row)};
  if (now.isShut() || now.left() <= 0) return refuse("次数不足");
  // Read from the state before this attack is counted; the next line changes that state.
  const Item blueprint = now.blueprint();
  use(player, row["meid"], "used", now.row["atk_count"].whole() + 1);
  return ok(give(player, itemText(blueprint.id, blueprint.count)));
}

// The first one comes as he likes, the other for gold.
Json employ(Player& player, int64_t mission, int64_t way) {
  enum { Free = 1, Paid = 2 };
  // The offer is completed first, since waiting() depends on the marks of those who have joined.
  const HeroOffer now{offer(player, rows::find(player.world["heroOffers"], "mid", mission))};
  const std::vector<int> waiting = now.waiting();
  // The way has to suit the offer: the free one goes with a new offer and is refused after that.
  if (waiting.empty() || !isOpen(player, Json::map({{"need_mid", mission}})) || now.isNew() != (way == Free)) return refuse("无法招募");
  const int64_t price = way == Paid ? now.row["gold"].whole() : 0;
  if (!payGold(player, price)) return refuse("元宝不足");
  // The better hero comes if he is still waiting, otherwise the first of those who are.
  const int64_t better = now.row["better_hero"].whole();
  return ok(newHero(player, std::ranges::count(waiting, better) ? better : waiting.front()), price);
}

// Shared entry of the commands for harvests and armouries: act gets a row that exists, is of the
// right kind and is open, so it need not check this again.
Json with(Player& player, const char* id, const Json& number, Json (*act)(Player&, const Json& row)) {
  const Json row = found(player, id, number);
  return row ? act(player, row) : refuse("需先通过上一关");
}

const Command replies[] = {
    {"getChapterAllSpecialMission", [](Player& player, const Json& arguments) { return ok(ofChapter(player, arguments.el(1).whole())); }},
    {"atkMissionRes", [](Player& player, const Json& arguments) { return with(player, "mrid", arguments.el(1), reap); }},
    {"openMissionRes",
     [](Player& player, const Json& arguments) {
       return with(player, "mrid", arguments.el(1),
                   [](Player& him, const Json& row) { return openFor(him, row["mrid"], row["need_gold"], row["m_max_pay_count"].whole()); });
     }},
    {"atkMissionEquip", [](Player& player, const Json& arguments) { return with(player, "meid", arguments.el(1), raid); }},
    {"openMissionEquip", [](Player& player, const Json& arguments) { return with(player, "meid", arguments.el(1), openArmoury); }},
    {"doEmployMissonHero", [](Player& player, const Json& arguments) { return employ(player, arguments.el(1).whole(), arguments.el(2).whole()); }},
};

}  // namespace
}  // namespace server
