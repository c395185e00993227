// The government office: what the city yields, what is in force there, and what has happened lately. The lord's own rank.
#include "server/commands/buildings/office.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/net/pushes.h"
#include "game/state/offices.h"
#include "server/bonuses.h"
#include "server/commands/buildings/talents.h"
#include "server/commands/city/fields.h"
#include "server/purse.h"
#include "server/techs.h"

namespace server {
namespace {

// The office screen is gathered from buffs, yields, levies, the hired officer and two lists of
// news, and the same place sells protection and raises the lord's rank. News is written through
// tellOfCity and tellOfWar, which other commands call; both end in addNews, which keeps a short
// list for each section of cityNews. Protection and rank are paid for before anything is changed.
constexpr int kOfficer = 3;                                // of the talents

// One entry for each buff comes first, then two that are there even when nothing is in force: the
// protection and the rented building team.
Json inForce(const Player& player) {
  Json all = Json::array();
  for (const Json& buff : ownBuffs(player)) all.add(Json::map({{"buff", Json::map({{"buffid", buff["buffid"]}, {"endts", buff["end_ts"]}})}}));
  // Without a row for team 2 the end counts as 0, which lies in the past, so the team is told as
  // locked.
  const int64_t rented = rows::find(player.data("getBuildingTeamInfo"), "team_id", 2)["team_endts"].whole();
  all.add(Json::map({{"pro_ts", player.data("getPlayerInfo")["protect_ts"]}}));
  all.add(Json::map({{"build_team_ts", rented}, {"state", rented > player.now() ? "idle" : "lock"}}));
  return all;
}

void addNews(Player& player, const char* section, Json row) {             // the latest first
  constexpr int kMost = 10;
  row.set("ts", player.now());
  // The new row goes in before the older ones, so the limit of ten can't drop it: from a full
  // list, nine older rows are taken over.
  Json all = Json::array({row});
  for (const Json& older : player.world["cityNews"][section])
    if (std::ssize(all) < kMost) all.add(older);
  rows::sort(all, {{"ts", Down}});                         // some of it is told late
  player.set("cityNews", section, all);
}

Json office(Player& player) {
  const Json news = player.world["cityNews"];
  const Json offers = player.profile().level() >= 40 ? Json::array({1}) : Json::array();
  return ok(inForce(player), outputSources(player), news["military"], news["city"], levies(player), hires(player, kOfficer),
            talentOffer(player, kOfficer), offers);
}

Json buyProtection(Player& player, int64_t kind) {
  constexpr std::pair<int64_t, const char*> kOffers[] = {{80, "15|28800"}, {200, "15|86400"}};         // for gold, eight hours and a day
  // Kinds count from 1 and the table from 0. Kind 2 therefore costs 200 gold, and anything outside
  // the table is refused before it is indexed.
  if (kind < 1 || kind > std::ssize(kOffers)) return refuse("没有这种保护");
  if (!payGold(player, kOffers[kind - 1].first)) return refuse("元宝不足");
  give(player, kOffers[kind - 1].second);
  return ok();
}

// Prestige and goods, less by what he has learned; silver is never less.
Json rise(Player& player) {
  constexpr int kLessPrestige = 4010, kLessGoods = 4009;
  const int64_t rank = player.profile().office();
  // The row for the next rank holds its price; when there is none, the lord stands at the top.
  const Json next = ConfigData::find("lv_office", rank + 1);
  if (!next) return refuse("爵位已提升至最高等级");
  int64_t prestige = 0;
  std::string goods;
  // Prestige is picked out of the price because the answer reports it apart from the goods.
  for (const Item& item : rankPrice(next, techValue(player, kLessPrestige), techValue(player, kLessGoods)))
    if (item.id == PRESTIGE)
      prestige = item.count;
    else
      addField(goods, itemText(item.id, item.count));
  // Prestige and goods are joined again into one price, so a single payment decides about both and
  // the rank rises only after it.
  if (!pay(player, fmt::format("{}|{},{}", static_cast<int>(PRESTIGE), prestige, goods))) return refuse("威望或道具不足");
  player.set("getPlayerInfo", "uoffice_lv", rank + 1);
  player.push(EventName::UPDATE_HERO_INFO_BY_SON);                      // all are stronger
  return ok(prestige, goods);
}

const Command replies[] = {
    {"doOfficeLvUp", [](Player& player, const Json&) { return rise(player); }},
    {"getGovInfo", [](Player& player, const Json&) { return office(player); }},
    {"doLockCastleByGold", [](Player& player, const Json& arguments) { return buyProtection(player, arguments.el(1).whole()); }}};

}  // namespace

void tellOfCity(Player& player, std::string_view text) { addNews(player, "city", Json::map({{"msg", text}})); }
void tellOfWar(Player& player, std::string_view text, int64_t mail, int type) {
  addNews(player, "military", Json::map({{"msg", text}, {"mid", mail}, {"mtype", type}}));
}

}  // namespace server
