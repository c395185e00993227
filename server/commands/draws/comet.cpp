// The comet: a board of 16 items and 9 stars, from which a draw brings one.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/activities.h"
#include "server/commands/draws/draw.h"
#include "server/jewels.h"
#include "server/pieces.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

constexpr int64_t kActivity = 197;
constexpr int kStars = 9, kOne = 200, kTen = 1800;

// Items take the first places and stars follow them. This order must hold, because the place that
// a draw answers with is an index into it, and the client gets the same list as cfg.
Json board(const Player& player) {
  Json prizes = Json::array();
  const Json items = player.world["cometItems"], stars = ConfigData::rows("act197");
  for (const Json& item : items) prizes.add(Json::map({{"suit", item}, {"qua", ConfigData::row("item", numbers(item.text(), '|')[0])["qua"]}}));
  // Ends with the table when that has fewer than nine stars.
  for (int place = 1; place <= std::min<int64_t>(kStars, stars.size()); ++place) {
    Json star = stars.el(place);
    star.set("qua", 5);
    prizes.add(star);
  }
  return prizes;
}

// A star names a soldier and an item does not, which is how this and asShown() tell them apart. A
// star is given as a jewel, an item as its own text.
std::string rewardOf(const Json& prize) { return prize["soldier"] ? itemText(JEWEL, prize["suit"].whole()) : prize["suit"].text(); }

// Of the suit that the board shows, and for its troop.
Json asShown(Player& player, Json gain, const Json& prize) {
  if (!prize["soldier"]) return gain;
  const Json star = ConfigData::find("act197_star", prize["suit"].whole(), prize["suit_type"].whole(), prize["soldier"].whole());
  // The draw has already booked the jewel, so it is changed where it lies, by its uhsid, and the
  // gain then carries what changePiece() answers.
  gain.set("count", changePiece(player, JEWEL, gain["count"]["uhsid"].whole(), [&](Json& jewel) {
             jewel.set(kOfSuit, numbers<1>(star["suit"].text(), '|')[0]);
             jewel.set(kServes, prize["soldier"]);
           }));
  return gain;
}

Json answer(Player& player, int64_t count) {
  // The count is tested before the payment, so any number but 1 and 10 is refused without costing
  // gold.
  if ((count != 1 && count != 10) || !payGold(player, count == 1 ? kOne : kTen)) return refuse("元宝不足");
  Json prizes = Json::array(), cells = Json::array(), gains = Json::array();
  // One board serves both the prizes and asShown(), so that a drawn place means the same row in
  // each.
  const Json all = board(player);
  for (const Json& prize : all) prizes.add(rewardOf(prize));
  for (const Drawn& drawn : draw(player, prizes, static_cast<int>(count))) {
    cells.add(Json::map({{"id", drawn.place}}));
    for (const Json& gain : drawn.gain) gains.add(asShown(player, gain, all.el(drawn.place)));
  }
  return ok(cells, gains, kTen);
}

const Command replies[] = {
    {"getAct197Info",
     [](Player& player, const Json&) {
       // Goes round in three days: day 1 gives 10, day 2 gives 20, day 3 gives 30, and day 4 gives
       // 10 again, with suitid 20.
       const int64_t day = dayOf(player, activityOf(player, kActivity)["startts"].whole()), color = 10 * ((day - 1) % 3 + 1);
       return ok(Json::map({{"needCost", kOne},
                            {"tenNeedCost", kTen},
                            {"icon", color},
                            {"day", day},
                            {"suitid", color + 10},        // one of the three on the board
                            {"cfg", board(player)}}));
     }},
    {"doAct197", [](Player& player, const Json& arguments) { return answer(player, arguments.el(1).whole()); }},
};

}  // namespace
}  // namespace server
