/*
 * Reads, takes and grants what a player owns by item number, wherever it is counted. Prices and
 * rewards are walked entry by entry by each(); pay() and give() hand ordinary items to add(),
 * which writes where held() reads. Kinds whose second number is an id go from give() to a function
 * entered in books() through a Gain. pay() also reports gold and iron as deeds, and Spending
 * compares those for gold at its beginning and end.
 */
#include "server/purse.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "server/deeds.h"
#include "server/pieces.h"

namespace server {
namespace {

// Where he counts them: a field of his record, of his stores, or the soldiers of a troop. All else lies in "items".
struct Count {
  int item;
  const char *reply, *field;
};
constexpr Count kCounts[] = {
    {SILVER, "getUserResource", "num_coin"},       {WOOD, "getUserResource", "num_wood"},     {FOOD, "getUserResource", "num_food"},
    {IRON, "getUserResource", "num_metal"},        {GOLD, "getPlayerInfo", "ugold"},          {LORD_EXP, "getPlayerInfo", "uexp"},
    {STAMINA, "getPlayerInfo", "u_tili"},          {VIP_EXP, "getPlayerInfo", "vip_exp"},     {PRESTIGE, "getPlayerInfo", "uface"},
    {23, "getAutoBuildingLvUpInfo", "left_count"}, {39, "getAutoDefenseingInfo", "auto_num"},
};
constexpr int kHeld = 20;                                  // more than the troop, in the records of held soldiers

}  // namespace

std::string itemText(int64_t item, int64_t count) { return fmt::format("{}|{}", item, count); }

// Troops are asked first, then kCounts, then "items". add() chooses in the same order; if the two
// differed, a price would be checked in one place and taken from another.
int64_t held(const Player& player, int64_t item) {
  if (const int troop = troopOfItem(item)) return rows::find(player.data("getAllSoldiers"), "stype", kHeld + troop)["scount"].whole();
  const auto count = std::ranges::find(kCounts, item, &Count::item);
  return count == std::end(kCounts) ? player.world["items"][std::to_string(item)].whole() : player.data(count->reply)[count->field].whole();
}

namespace {

// The lord's experience begins anew with each level, that of VIP counts from its first.
void riseAsLord(Player& player) {
  // One gain may bring several levels: with 250 points and levels that need 100 and 200, he rises
  // once and keeps 150. Where the next level isn't configured, or role_exp isn't above 0, the
  // points just stay.
  for (;;) {
    const Json record = player.data("getPlayerInfo");
    const int64_t all = record["uexp"].whole(), needed = ConfigData::find("lv_role", record["ulevel"].whole())["role_exp"].whole();
    if (needed <= 0 || all < needed || !ConfigData::find("lv_role", record["ulevel"].whole() + 1)) return;
    player.set("getPlayerInfo", "uexp", all - needed);
    player.set("getPlayerInfo", "ulevel", record["ulevel"].whole() + 1);
  }
}
void riseInVip(Player& player) {
  const Json record = player.data("getPlayerInfo");
  int64_t vip = record["vip"].whole();
  // need_exp is compared with all of vip_exp and nothing is subtracted. The search begins at his
  // present level, so he can't fall, and it ends at the first missing row.
  for (Json next; (next = ConfigData::find("vip", vip + 1)) && next["need_exp"].whole() <= record["vip_exp"].whole();) ++vip;
  player.set("getPlayerInfo", "vip", vip);
}

// count is negative when pay() takes something. The sum is stored before the levels rise, because
// riseAsLord() and riseInVip() read it from the record.
void add(Player& player, int64_t item, int64_t count) {
  const int64_t now = held(player, item) + count;
  if (const int troop = troopOfItem(item)) {
    player.change("getAllSoldiers", "stype", kHeld + troop, [&](Json& soldiers) { soldiers.set("scount", now); });
    return;
  }
  if (const auto known = std::ranges::find(kCounts, item, &Count::item); known != std::end(kCounts)) {
    player.set(known->reply, known->field, now);
    if (item == LORD_EXP) riseAsLord(player);
    if (item == VIP_EXP) riseInVip(player);
    return;
  }
  player.set("items", std::to_string(item), now);
}

// The first loop reads text, the second a list of {itemid, count}. An entry of text with fewer
// than two numbers throws from at().
template <class Act> void each(const Json& list, Act act) {
  for (const std::string& one : fields(list.text(), ',')) {
    const std::vector<int64_t> item = numbers(one, '|');
    act(item.at(0), item.at(1));
  }
  for (const Json& one : list) act(one["itemid"].whole(), one["count"].whole());
}

std::map<int64_t, Gain::Book>& books() {
  static std::map<int64_t, Gain::Book> all;                // they enter themselves before main() starts
  return all;
}

Gain::Book piece(int item) {
  return [item](Player& player, int64_t kind) {
    // The answer's count holds the whole new record, not a number; an empty one makes give() leave
    // it out.
    const Json made = addPiece(player, item, kind);
    return made ? Json::map({{"itemid", item}, {"count", made}}) : made;
  };
}

// Those that he has stand in a list of that reply.
struct Look {
  int item;
  const char* reply;
  int part;
  const char* field;
};
constexpr Look kLooks[] = {{PORTRAIT, "getUserPhotoEx", 2, "uphoto"},
                           {CHAT_BUBBLE, "getChatBubble", 2, "chat_bubble"},
                           {CITY_SKIN, "getAllSkin", 2, "city_skin"},
                           {SEASON_FLAG, "getShowFlag", 3, "flag"},
                           {SEASON_FRAME, "getOwnedFrame", 3, "name"}};

Gain::Book look(int item) {
  return [item](Player& player, int64_t id) {
    // item has to stand in kLooks, since the row found is used directly. A look that he already
    // has gets no second row, yet the answer is the same.
    const Look& own = *std::ranges::find(kLooks, item, &Look::item);
    player.changePart(own.reply, own.part, [&](Json& owned) {
      if (!rows::find(owned, own.field, id)) owned.add(Json::map({{own.field, id}, {"state", 0}}));
    });
    return Json::map({{"itemid", item}, {"count", id}});
  };
}

// Nothing reads this array: building it is what enters the kinds in books().
const Gain gains[] = {{EQUIPMENT, piece(EQUIPMENT)},    {TREASURE, piece(TREASURE)},       {JEWEL, piece(JEWEL)},
                      {PORTRAIT, look(PORTRAIT)},       {CHAT_BUBBLE, look(CHAT_BUBBLE)},  {CITY_SKIN, look(CITY_SKIN)},
                      {SEASON_FLAG, look(SEASON_FLAG)}, {SEASON_FRAME, look(SEASON_FRAME)}};

}  // namespace

Gain::Gain(int item, Book book) {
  if (!books().try_emplace(item, std::move(book)).second) throw std::logic_error(fmt::format("two kinds of rewards are called {}", item));
}

bool pay(Player& player, std::string_view price) {
  bool enough = true;
  // The entries are looked at before the first is taken, so that one he can't afford leaves the
  // others untouched. A negative count is refused, since taking it would add.
  each(price, [&](int64_t item, int64_t count) { enough = enough && count >= 0 && held(player, item) >= count; });
  if (enough)
    each(price, [&](int64_t item, int64_t count) {
      add(player, item, -count);
      // Spending relies on this deed; gold taken by add() alone wouldn't show there.
      if (count > 0 && (item == GOLD || item == IRON)) did(player, Deed::Paid, item, count);
    });
  return enough;
}
Json tooPoor(const Player& player, std::string_view price) {
  std::string missing;
  each(price, [&](int64_t item, int64_t count) {
    if (missing.empty() && held(player, item) < count) missing = ConfigData::find("item", item)["name"].text();
  });
  return Json::array({100, missing.empty() ? "资源不足" : fmt::format("{}不足！", missing), price});
}

// With 200 entered as an id, "1|500,200|7" and "1|300,200|7" become "1|800,200|7,200|7", for the
// sum of two ids would be another id.
std::string together(const std::vector<std::string>& rewards) {
  std::vector<std::pair<int64_t, int64_t>> all;
  for (const std::string& reward : rewards)
    each(reward, [&](int64_t item, int64_t count) {
      const auto same = std::ranges::find(all, item, &std::pair<int64_t, int64_t>::first);
      if (same == all.end() || books().contains(item))     // whose count is an id
        all.emplace_back(item, count);
      else
        same->second += count;
    });
  std::string text;
  for (const auto& [item, count] : all) addField(text, itemText(item, count));
  return text;
}

// "1|500" three times is "1|1500", but an id is repeated: "200|7,200|7,200|7". With 0 times the id
// vanishes, while the count stays as "1|0".
std::string multiplied(std::string_view reward, int64_t times) {
  std::string text;
  each(reward, [&](int64_t item, int64_t count) {
    if (!books().contains(item)) return addField(text, itemText(item, count * times));
    for (int64_t i = 0; i < times; ++i) addField(text, itemText(item, count));
  });
  return text;
}

Json give(Player& player, const Json& reward) {
  Json all = Json::array();
  each(reward, [&](int64_t item, int64_t count) {
    // books() comes before the configuration, or an id would be added as a number of items.
    if (const auto own = books().find(item); own != books().end()) {
      if (const Json gained = own->second(player, count)) all.add(gained);
    } else if (ConfigData::find("item", item)) {
      add(player, item, count);
      all.add(Json::map({{"itemid", item}, {"count", count}}));
    }
  });
  return all;
}

// Writes the list anew with state 1 on the chosen row and 0 on the others. An id of 0 needs no row
// of its own, which is how a choice is undone.
bool chooseLook(Player& player, int item, int64_t id) {
  const Look& own = *std::ranges::find(kLooks, item, &Look::item);
  const Json owned = player.world[own.reply].el(own.part);
  if (id != 0 && !rows::find(owned, own.field, id)) return false;
  player.changePart(own.reply, own.part, [&](Json& all) {
    all = Json::array();
    for (Json look : owned) {
      look.set("state", look[own.field].whole() == id ? 1 : 0);
      all.add(look);
    }
  });
  return true;
}

void present(Player& player, const Json& reward) { player.push(EventName::ITEMS_UPDATE, give(player, reward)); }

void tellStores(const Player& player) {
  const Json stores = player.data("getUserResource");
  player.push(EventName::RESOURCE_UPDATE_ABS, fmt::format("{},{},{},{}", stores["num_coin"].whole(), stores["num_wood"].whole(),
                                                          stores["num_food"].whole(), stores["num_metal"].whole()));
}

// A minute begun counts in full: 60 seconds make 1, 61 make (61 + 59) / 60 = 2, and 0 cost
// nothing.
int64_t goldFor(int64_t seconds, int64_t aMinute) { return (seconds + 59) / 60 * aMinute; }
bool payGold(Player& player, int64_t price) { return pay(player, itemText(GOLD, price)); }

// Has to be made before the payment and to live until after it. Two that overlap for one player
// both count the same gold.
Spending::Spending(Player& who, std::string_view what) : player(who), command(what), before(didOf(who, Deed::Paid, GOLD)) {}
Spending::~Spending() {
  const int64_t spent = didOf(player, Deed::Paid, GOLD) - before;
  if (spent == 0) return;
  player.set("goldSpentOn", command, player.world["goldSpentOn"][command].whole() + spent);
}

}  // namespace server
