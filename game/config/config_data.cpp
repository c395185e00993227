#include "game/config/config_data.h"

#include <array>
#include <map>
#include <set>

#include "engine/log.h"
#include "game/config/database.h"
#include "game/config/ids.h"
#include "game/core/texts.h"

namespace {

constexpr const char* kFile = "res/db/game.db";

using Key = std::array<int64_t, 3>;
using Table = std::map<Key, Json>;                         // a table without keys counts its rows from 1
using Tables = std::map<std::string, Table, std::less<>>;
Tables tables;                                             // those that somebody has asked for
std::vector<Json> taken;                                   // rows of a server, for tables that are still to be read as well
std::string stamp;                                         // of the file and the language that the tables come from

// Where rows of one table mark those of another, they are read together: each of these with the one beside it.
constexpr std::pair<std::string_view, std::string_view> kTogether[] = {
    {"hero", "mission"},           {"building_unlock", "mission"}, {"shop", "item"},
    {"npc_castle1", "npc_castle"}, {"world_area", "npc_castle"},   {"castle_type_name", "npc_castle"}};
std::string_view groupOf(std::string_view table) {
  const auto found = std::ranges::find(kTogether, table, &std::pair<std::string_view, std::string_view>::first);
  return found == std::end(kTogether) ? table : found->second;
}

int64_t keyOf(const Json& value) { return value.kind() == Json::Kind::Whole ? value.whole() : static_cast<int64_t>(std::floor(value.real() + 0.5)); }

// What a row does besides standing in its table.
using Step = void (*)(Tables&, const Json& row);

Json* found(Tables& all, std::string_view table, const Json& key) {
  Table& rows = all.find(table)->second;
  const auto place = rows.find({keyOf(key), 0, 0});
  return place == rows.end() ? nullptr : &place->second;
}

void markMission(Tables& all, const Json& mission, const char* type, const Json& row) {
  if (Json* const marked = found(all, "mission", mission)) marked->set("special_mession", Json::map({{"s_type", type}, {"s_info", row}}));
}
void weaponMission(Tables& all, const Json& row) { markMission(all, row["need_mid"], "weapon", row); }
void resMission(Tables& all, const Json& row) { markMission(all, row["need_mid"], "res", row); }
void equipMission(Tables& all, const Json& row) { markMission(all, row["need_mid"], "equip", row); }
void pieceMission(Tables& all, const Json& row) { markMission(all, row["need_mid"], "res_piece", row); }
void unlockMission(Tables& all, const Json& row) {
  const int64_t type = row["building_type"].whole();
  if (type >= BuildingType::FIELD_COIN && type <= BuildingType::FIELD_METAL && row["unlock_type"].whole() == 0 && row["mission_id"].whole() > 0)
    markMission(all, row["mission_id"], "res_unlock", row);
}
void heroMission(Tables& all, const Json& row) {
  markMission(all, row["need_mid"], "hero", *found(all, "hero", row["h_id"]));
  if (Json* const mission = found(all, "mission", row["need_mid"])) mission->set("m_get_hero", keyOf(row["h_id"]));
}
void heroText(Tables& all, const Json& row) {
  if (Json* const hero = found(all, "hero", row["hid"])) hero->set("h_desc", row["desc"]);
}
void itemPrice(Tables& all, const Json& row) {
  if (Json* const item = row["count"].whole() == 1 ? found(all, "item", row["itemid"]) : nullptr) item->set("price", keyOf(row["price"]));
}
void placeTown(Tables& all, const Json& row, const char* table) {
  const int64_t area = row["world_pos"].whole();
  all[table][{row["pos_x"].whole() + 100 * (area / 5), row["pos_y"].whole() + 100 * (area % 5), 0}] = row;
}
void town(Tables& all, const Json& row) {
  placeTown(all, row, "npc_castle");
  all["world_area"][{row["world_pos"].whole(), 0, 0}] = row["area_name"];
  all["castle_type_name"][{keyOf(row["castle_level"]), 0, 0}] = row["castle_type_name"];
}
void imperialTown(Tables& all, const Json& row) { placeTown(all, row, "npc_castle1"); }

struct Load {
  std::string_view table;                                  // in memory
  std::vector<std::string_view> keys{};                    // without any it is a list, or there is only the step
  std::string source{};                                    // in the database, else the table's name with "cfg_" before it
  std::string_view column{}, value{};                      // only the rows that have this value there
  Step step = nullptr;
};
// In their order: a later row with the same keys replaces the earlier one, and a step finds what was loaded before it.
// clang-format off
const Load kLoads[] = {
    {"mission", {"mid"}}, {"mission_chapter", {"chid"}}, {"mission_fight_cfg", {"mid"}}, {"guide2", {"gtype", "step"}}, {"tech", {"tid"}}, {"tech2", {"ttype", "tlv"}, "cfg_tech"},
    {"item", {"itemid"}}, {"item_use", {"itemid"}}, {"equip", {"e_id"}}, {"lv_equip"}, {"wash", {"w_type", "w_level"}},
    {"talisman_wash", {"w_type", "w_level"}}, {"lv_role", {"role_lv"}}, {"lv_building", {"building_type", "building_level"}},
    {"lv_barr", {"barr_lv"}}, {"lv_store", {"store_lv"}}, {"soldier", {"soldier_type"}}, {"vip", {"vip"}}, {"vip_shop", {"id"}},
    {"vip_chief", {"vip"}}, {"vip_desc", {"vip"}}, {"weapon", {"w_type"}}, {"weapon_upgrade", {"w_type", "w_star"}},
    {"weapon_need", {"w_type", "w_lv"}}, {"lv_hero", {"qua", "hero_level"}}, {"guide", {"step"}}, {"state_independent_guide", {"step"}},
    {"lv_office", {"office_lv"}}, {"city_repair", {"land_type", "land_lv"}}, {"act_buff", {"bid"}}, {"help", {"id"}},
    {"actHelp", {"id2", "step"}, "cfg_help_act"}, {"counsellor", {"lv"}, "cfg_lv_army"}, {"state_guard", {"state_lv", "state", "type"}},
    {"ill_capacity", {"lv"}, "cfg_lv_ill_capacity"}, {"season", {"sid"}, "cfg_seasons"}, {"buff", {"buffid"}}, {"buff_cell", {"buff_cell_id"}},
    {"buff_user", {"buffid"}}, {"talent", {"id"}}, {"talent_building"}, {"lv_gold_barr", {"g_lv"}}, {"lv_barr_upgrade", {"lv"}},
    {"state_task", {"id"}}, {"prouduce", {"id"}, "cfg_produce"}, {"say", {"id"}}, {"strong", {"id"}}, {"strong_hope", {"mid"}},
    {"svc_msg", {"id"}, "cfg_server_translate"}, {"act_weight", {"id"}}, {"fake_res", {"id"}}, {"female_hero", {"fhid"}},
    {"female_hero_qua", {"fh_qua"}}, {"female_hero_skill", {"skill_type", "skill_lv", "ability_type"}},
    {"female_hero_ability", {"fhid", "fh_qua"}}, {"hero_common_ability", {"add_id", "add_type"}}, {"female_hero_flv", {"lv"}},
    {"female_love_action", {"id"}}, {"female_add_exp_rate", {"index"}}, {"market_point", {"point"}}, {"hero_son", {"hsid"}},
    {"hero_son_desc", {"hsid"}}, {"military", {"mid"}}, {"lv_order_sign", {"lv"}}, {"order_sign", {"lv", "sub_type", "sub_param_int"}},
    {"wild_res", {"land_type", "land_lv"}}, {"city_skin", {"city_skin"}}, {"city_skin_ability", {"city_skid", "buff_cell_id"}},
    {"gift_shop", {"id", "type"}}, {"ui_type_info", {"id"}, "cfg_ui_type"}, {"way_type_info", {"id"}, "cfg_way_type"}, {"hero_skin", {"skid"}},
    {"hero_skin_ability", {"skid"}}, {"military_books", {"mb_id"}}, {"military_books_ability", {"mb_ability_id", "mb_ability_quality"}},
    {"military_books_ability_original", {"mb_id", "mb_ability_id"}}, {"military_books_ability_value", {"mb_ability_id", "mb_ability_quality"}},
    {"military_books_upgrade", {"mb_upgrade_lv"}}, {"new_inner_castle_extra_building", {"building_type", "lv"}}, {"new_inner_castle_score"},
    {"new_inner_personal_reward"}, {"new_inner_rank_reward"}, {"new_inner_week_reward"}, {"new_inner_flag"}, {"new_inner_frame"},
    {"state_jade_shop"}, {"state_map_shop"}, {"hero_star_groove", {"pos"}}, {"hero_star_jewel", {"hsid"}}, {"hero_star_lv", {"quality", "lv"}},
    {"hero_star_prop_ability", {"prop_id", "lv"}}, {"hero_star_prop_init", {"hsid", "prop_id"}}, {"hero_star_stargaze", {"pos"}},
    {"hero_star_suit", {"suitid", "num"}}, {"military_ground", {"id"}}, {"season_talisman", {"tid"}}, {"season_talisman_ability", {"ability_id"}},
    {"season_talisman_ability_original", {"tid", "pos"}}, {"act197", {"id", "suit_type", "soldier"}},
    {"act197_star", {"hsid", "suit_type", "soldier"}}, {"equip_recast", {"equip_id", "lv"}},
    {"equip_recast_value", {"value_type", "ability_lv"}}, {"lv_res", {"building_type", "building_level"}}, {"lv_wall", {"wall_lv"}},
    {"soldier_tier", {"soldier_type", "tech_lv"}, "cfg_soldier"}, {"hero_qua", {"qua"}}, {"hero_mighty"}, {"hero_chest", {"id"}},
    {"state_hero_open", {"hid"}}, {"season_state_hero", {"lv", "state"}}, {"lv_state", {"lv"}}, {"state_build", {"build", "lv"}}, {"act_112", {"lv"}},
    {"res", {"id"}, "cfg_name", "type", "res"}, {"building", {"id"}, "cfg_name", "type", "building"}, {"state", {"id"}, "cfg_name", "type", "state"},
    {"worldBuilding", {"id"}, "cfg_name", "type", "outside"}, {"feature", {"id"}, "cfg_name", "type", "feature"},
    {"wild", {"id"}, "cfg_name", "type", "wild"}, {"female_add_exp", {"itemid"}, "cfg_female_add_exp", "add_type", "1"},
    {"equipModel", {"e_max_qua", "e_type"}, "(SELECT m.model_id, m.item_need, m.e_id, m.e_qua, e.e_name, e.e_type, e.e_qua AS e_max_qua, e.e_disc"
                                            " FROM cfg_equip_model m JOIN cfg_equip e ON m.e_id = e.e_id)"},
    {"monst", {"h_id"}, "cfg_hero"}, {"monst", {"h_id"}, "cfg_monst"}, {"monst", {"h_id"}, "cfg_mission_monst"},
    {"hero", {"h_id"}}, {"hero", {}, "cfg_hero_desc", "", "", heroText},
    {"mission", {"mwid"}, "cfg_mission_weapon", "", "", weaponMission}, {"mission", {"mrid"}, "cfg_mission_res", "", "", resMission},
    {"mission", {"meid"}, "cfg_mission_equip", "", "", equipMission}, {"mission", {"mpid"}, "cfg_mission_res_piece", "", "", pieceMission},
    {"mission", {}, "cfg_equip_model", "", "", equipMission}, {"mission", {}, "cfg_hero", "", "", heroMission},
    {"building_unlock", {"building_type", "building_pos"}, "", "", "", unlockMission}, {"shop", {"itemid", "count"}, "", "", "", itemPrice},
    {"npc_castle", {}, "cfg_npc_castle_name", "", "", town}, {"npc_castle1", {}, "cfg_npc_castle_name1", "", "", imperialTown},
};
// clang-format on

std::string sourceOf(const Load& load) { return load.source.empty() ? "cfg_" + std::string(load.table) : load.source; }

void place(const Load& load, const Json& rows) {
  const bool isList = load.keys.empty() && !load.step;
  Table& table = tables[std::string(load.table)];
  if (isList && rows) table.clear();                       // it comes whole
  for (const Json& row : rows) {
    if (!load.column.empty() && row[load.column].text() != load.value) continue;
    if (isList) {
      table[{static_cast<int64_t>(table.size()) + 1, 0, 0}] = row;
    } else if (!load.keys.empty()) {
      Key key{};
      for (size_t i = 0; i < load.keys.size(); i++) key[i] = keyOf(row[load.keys[i]]);
      table[key] = row;
    }
    if (load.step) load.step(tables, row);
  }
}

void takeRows(const Load& load, const Json& given) {
  if (const Json rows = given[sourceOf(load)]) place(load, rows);
}

// The table as it is now; it is read when it is first asked for. Nothing when there is no such table.
const Table* tableOf(std::string_view name) {
  if (const auto known = tables.find(name); known != tables.end()) return &known->second;
  const std::string_view group = groupOf(name);
  const auto each = [group](auto act) {
    for (const Load& load : kLoads)
      if (groupOf(load.table) == group) act(load);
  };
  each([](const Load& load) {
    const std::string which = load.column.empty() ? "" : fmt::format(" WHERE {} = '{}'", load.column, load.value);
    place(load, DataBase::query("SELECT * FROM " + sourceOf(load) + which));
  });
  for (const Json& given : taken) each([&given](const Load& load) { takeRows(load, given); });
  if (group == "npc_castle") tables["world_area"][{-1, 0, 0}] = tr("未知");
  const auto read = tables.find(name);
  return read == tables.end() ? nullptr : &read->second;
}

Json below(std::string_view name, Key from, size_t depth) {
  Json rows = Json::array();
  const Table* const table = tableOf(name);
  if (!table) return rows;
  const auto same = [&](const Key& key) { return std::equal(key.begin(), key.begin() + depth, from.begin()); };
  std::fill(from.begin() + depth, from.end(), std::numeric_limits<int64_t>::min());
  for (auto row = table->lower_bound(from); row != table->end() && same(row->first); ++row) rows.add(row->second);
  return rows;
}

// Whether the database has all that will be asked of it. What is missing is reported.
bool isComplete() {
  const Json known = DataBase::query("SELECT name FROM sqlite_master");
  std::set<std::string> names;
  for (const Json& table : known) names.insert(table["name"].text());
  return known && std::ranges::all_of(kLoads, [&](const Load& load) {
           const std::string source = sourceOf(load);
           return source.starts_with('(') || names.contains(source) || DataBase::query("SELECT * FROM " + source);
         });
}

}  // namespace

bool ConfigData::init() {
  if (!DataBase::connect(kFile)) return false;
  std::string now = DataBase::stamp() + std::to_string(Texts::edition());
  if (now == stamp) return true;
  if (!isComplete()) return false;
  tables.clear();
  taken.clear();
  stamp = std::move(now);
  return true;
}

void ConfigData::take(const Json& rows) {
  Json given = Json::map();
  for (const std::string& source : rows.fields()) {
    Json read = Json::array();
    for (const Json& row : rows[source]) read.add(DataBase::shown(row));
    given.set(source, read);
  }
  for (const Load& load : kLoads)
    if (tables.contains(load.table)) takeRows(load, given);
  taken.push_back(std::move(given));
  stamp.clear();
}

Json ConfigData::find(std::string_view table, int64_t key, int64_t key2, int64_t key3) {
  const Table* const rows = tableOf(table);
  if (!rows) return {};
  const auto row = rows->find({key, key2, key3});
  return row == rows->end() ? Json() : row->second;
}

Json ConfigData::row(std::string_view table, int64_t key, int64_t key2, int64_t key3) {
  Json row = find(table, key, key2, key3);
  if (!row) Log::once(fmt::format("the configuration has no row {} {} {} in {}", key, key2, key3, table));
  return row;
}

Json ConfigData::rows(std::string_view table) { return below(table, {}, 0); }
Json ConfigData::rows(std::string_view table, int64_t key) { return below(table, {key}, 1); }
Json ConfigData::rows(std::string_view table, int64_t key, int64_t key2) { return below(table, {key, key2}, 2); }
