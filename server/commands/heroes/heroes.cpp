// The heroes of a player: short rows of his world, completed from the configuration.
#include "server/commands/heroes/heroes.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/gear.h"

namespace {

Json hero(Json row) {
  const int64_t id = row["h_id"].whole(), level = row["h_lv"].whole();
  const Json known = ConfigData::row("hero", id);
  const auto grown = [&](const char* value, const char* low, const char* high) {
    return known[value].whole() + (known[low].whole() + known[high].whole()) / 2 * level / 10000;
  };
  const int64_t most = known["h_blood_max"].whole() + 60 * level;
  for (const char* field : {"h_name", "h_qua", "h_military", "h_total_inc", "h_fit_ftype"}) row.set(field, known[field]);
  row.set("h_atk", grown("h_atk", "h_atk_min_inc", "h_atk_max_inc"));
  row.set("h_def", grown("h_def", "h_def_min_inc", "h_def_max_inc"));
  row.set("h_atk_inc_v", (known["h_atk_min_inc"].whole() + known["h_atk_max_inc"].whole()) / 2);
  row.set("h_def_inc_v", (known["h_def_min_inc"].whole() + known["h_def_max_inc"].whole()) / 2);
  row.set("h_extra_inc_v", known["h_extra_inc"]);
  row.set("h_blood_max", most);
  row.set("h_blood", most * (100 - row["wounded"].whole()) / 100);
  row.set("h_max_exp", ConfigData::find("lv_hero", known["h_qua"].whole(), level)["hero_exp"]);
  row.set("h_exp", row["h_max_exp"].whole() / 3);
  row.set("htype", 1);
  for (const char* field :
       {"enable", "in_attack", "in_defend", "mighty_type", "military_ground", "h_blood_inc_v", "wash_inc", "h_storm", "h_guard", "h_female_fdef",
        "h_fatk", "h_fdef", "h_crit", "h_dodge", "h_atk_castle_atk", "h_atk_castle_def", "h_soldier_advanced", "h_control", "h_strong"})
    if (!row[field]) row.set(field, 0);
  return row;
}

template <class Keep> Json heroes(const Player& player, Keep keep) {
  Json list = Json::array();
  const Json all = player.world["heroes"];
  for (const Json& row : all)
    if (keep(row)) list.add(hero(row));
  return list;
}

// What is worn lies in the world as {"hero": [kinds]}; each piece has a number of its own.
template <class Make> Json pieces(const Player& player, const char* record, Make make, std::string_view only = {}) {
  Json list = Json::array();
  const Json all = player.world[record];
  int64_t number = 1000 * player.uid;
  for (const std::string& wearer : all.fields()) {
    const Json kinds = all[wearer];
    for (const Json& kind : kinds)
      if (++number; only.empty() || only == wearer) list.add(make(number, numbers(wearer)[0], kind.whole()));
  }
  return list;
}

Json worn(const Json& all) {
  Json list = Json::array();
  for (const Json& piece : all)
    if (piece["hero_id"].flag()) list.add(piece);
  return list;
}

Json treasure(int64_t number, int64_t wearer, int64_t kind) {
  const Json known = ConfigData::row("season_talisman", kind);
  return Json::map(
      {{"ue_id", number}, {"hero_id", wearer}, {"e_id", kind}, {"e_type", 7 + kind % 2}, {"e_qua", known["qua"]}, {"e_name", known["name"]}});
}

Json book(int64_t number, int64_t reader, int64_t kind) {
  return Json::map({{"umb_id", number},
                    {"mb_id", kind},
                    {"hid", reader},
                    {"lv", 3},
                    {"qua", kind / 100},
                    {"main_ability_id", kind % 100},
                    {"main_ability_quality", kind / 100},
                    {"extra", Json::array()}});
}

Json jewels(const Player& player) {
  std::array<Json, 10> kinds;
  kinds.fill(Json::array());
  int64_t number = 1000 * player.uid;
  const Json all = player.world["jewels"];
  for (const Json& kind : all) {
    const int64_t type = kind.whole() / 100;
    kinds[static_cast<size_t>(type)].add(
        Json::map({{"uhsid", ++number}, {"hsid", kind}, {"hstype", type}, {"quality", kind.whole() % 100}, {"lv", 1 + number % 5}}));
  }
  Json byType = Json::map();
  for (size_t type = 1; type < kinds.size(); ++type) byType.set(std::to_string(type), kinds[type]);
  return byType;
}

Json books(const Player& player) {                         // by hero and place; those that nobody reads are a list
  Json byHero = Json::map();
  const Json all = player.world["books"];
  for (const std::string& reader : all.fields()) byHero.set(reader, pieces(player, "books", book, reader));
  return byHero;
}

const Command replies[] = {
    {"getHeros",
     [](Player& player, const Json& arguments) {
       return ok(heroes(player, [duty = arguments.el(1).whole()](const Json& row) { return row["enable"].whole() == duty; }));
     }},
    {"getEnableHeros", [](Player& player, const Json&) { return ok(heroes(player, [](const Json& row) { return row["enable"].flag(); })); }},
    {"getMissionSwapHeroes", [](Player& player, const Json&) { return ok(heroes(player, [](const Json&) { return true; })); }},
    {"getHeroDetail",
     [](Player& player, const Json& arguments) {
       const Json row = rows::find(player.world["heroes"], "h_id", arguments.el(1).whole());
       return row ? ok(hero(row)) : refuse("没有这名武将");
     }},
    {"getHeroWallDefendInfo",
     [](Player& player, const Json&) {
       Json guards = Json::array();
       const Json all = heroes(player, [](const Json& row) { return row["enable"].whole() == HERO_FROM_TYPE::DEFEND; });
       for (const Json& guard : all)
         guards.add(Json::map({{"h_id", guard["h_id"]}, {"blood", guard["h_blood"]}, {"need_gold", 20}, {"blood_food_cost", 3000}}));
       return ok(Json::map({{"ts", player.now() + 600}}), guards);
     }},
    {"getMilitaryGroundInfo",
     [](Player& player, const Json&) {
       Json places = Json::array();
       const Json all = heroes(player, [](const Json& row) { return row["military_ground"].flag(); });
       for (const Json& one : all) places.add(Json::map({{"hero_info", one}, {"end_ts", player.now() + 7200}}));
       return ok(Json::map({{"data", places}}));
     }},
    {"getPersonalArenaUserInfo", [](Player& player, const Json&) { return ok(player.world["arena"]); }},
    {"getAllHeroEquipInfo", [](Player& player, const Json&) { return ok(worn(gear(player))); }},
    {"getHeroEquipInfo", [](Player& player, const Json& arguments) { return ok(gear(player, arguments.el(1).whole())); }},
    {"getUserEquip", [](Player& player, const Json&) { return ok(gear(player, 0)); }},
    {"getUserSeasonTalisman", [](Player& player, const Json&) { return ok(pieces(player, "treasures", treasure, "0")); }},
    {"getHeroSeasonTalismanInfo",
     [](Player& player, const Json& arguments) { return ok(pieces(player, "treasures", treasure, arguments.el(1).text())); }},
    {"getAllHeroSeasonTalismanpInfo", [](Player& player, const Json&) { return ok(worn(pieces(player, "treasures", treasure))); }},
    {"getAllMilitaryBooksInfo", [](Player& player, const Json&) { return ok(books(player)); }},
    {"getAllHeroStar", [](Player& player, const Json&) { return ok(jewels(player)); }},
    {"getHeroSons",
     [](Player& player, const Json& arguments) {
       Json own = Json::array();
       const Json all = player.data("getAllHeroSons");
       for (const Json& child : all)
         if (child["h_id"] == arguments.el(1)) own.add(child);
       return ok(own);
     }},
};

}  // namespace

Json newHero(Player& player, int64_t id) {
  Json all = player.world["heroes"];
  if (rows::find(all, "h_id", id)) return {};
  const Json row = Json::map({{"h_id", id}, {"h_lv", 1}});
  all.add(row);
  player.world.set("heroes", all);
  return hero(row);
}
