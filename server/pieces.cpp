#include "server/pieces.h"

#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/player/book.h"
#include "server/books.h"
#include "server/jewels.h"
#include "server/samples.h"

namespace server {
namespace {

// As the configuration has them, and as they come new.
Json over(Json row, std::initializer_list<std::pair<std::string_view, Json>> more) {
  if (!row) return row;
  for (const auto& [field, value] : more) row.set(field, value);
  return row;
}

Json recastRow(int64_t kind, int64_t level) {
  return ConfigData::find("equip_recast_value", ConfigData::find("equip_recast", kind, 1)["value_type"].whole(), level);
}
const char* recastField(int64_t kind) {                    // which the recast raises
  const int64_t ability = recastRow(kind, 1)["ability_type"].whole();
  return ability == ABILITY_TYPE::ABILITY_TYPE_ATK ? "e_atk" : ability == ABILITY_TYPE::ABILITY_TYPE_DEF ? "e_def" : "e_blood";
}

Json equipment(int64_t kind) {
  const Json row = ConfigData::find("equip", kind), quality = row["e_qua"];
  return over(row, {{"e_recast", 0},
                    {"wash_info", ""},
                    {"e_star", 0},
                    {"e_max_star", quality.whole() > 1 ? 3 : 0},
                    {"e_max_star_level", quality},
                    {"has_star_ex", 0},
                    {"e_val", row[recastField(kind)]}});
}

Json treasure(int64_t kind) {
  const Json row = ConfigData::find("season_talisman", kind);
  const auto ability = [kind](int place) {
    return fmt::format("{}|1", ConfigData::find("season_talisman_ability_original", kind, place)["ability_id"].whole());
  };
  return row ? Json::map({{"e_id", kind},
                          {"e_type", 7 + kind % 2},
                          {"e_qua", row["qua"]},
                          {"e_name", row["name"]},
                          {"wash_info", ""},
                          {"e_star", 0},
                          {"e_max_star", 3},
                          {"e_max_star_level", row["qua"]},
                          {"has_star_ex", 0},
                          {"secretWash", 0},
                          {"e_main_ability", ability(1)},
                          {"e_season_ability", ability(3)}})
             : row;
}

struct Kind {
  int item;
  const char *record, *number, *hero, *kind;               // where they lie in his world, and the fields of a piece
  Json (*fresh)(int64_t kind);
};
constexpr Kind kKinds[] = {{EQUIPMENT, "equipment", "ue_id", "hero_id", "e_id", equipment},
                           {TREASURE, "treasures", "ue_id", "hero_id", "e_id", treasure},
                           {BOOK, "books", "umb_id", "hid", "mb_id", newBook},
                           {JEWEL, "jewels", "uhsid", "hid", "hsid", newJewel}};
const Kind& kindOf(int item) { return *std::ranges::find(kKinds, item, &Kind::item); }

// The samples say {"hero": [kinds]} or [kinds], and instead of a kind also a record with more. Once one has changed all are rows.
Json rowsOf(const Player& player, const Kind& kind) {
  Json all = Json::array();
  int64_t number = (10 * player.uid + (&kind - kKinds)) * 1000;
  const auto take = [&](const Json& said, int64_t hero) {
    Json row = said.kind() == Json::Kind::Map ? said : Json::map({{kind.kind, said}});
    ++number;
    if (!row[kind.number]) row.set(kind.number, number);
    if (!row[kind.hero]) row.set(kind.hero, hero);
    all.add(row);
  };
  const Json said = player.world[kind.record];
  const bool byHero = said.kind() == Json::Kind::Map;
  for (const std::string& place : said.fields()) {
    if (!byHero) take(said[place], 0);
    const Json worn = byHero ? said[place] : Json();
    for (const Json& each : worn) take(each, Json(place).whole());
  }
  return all;
}

Json filled(const Kind& kind, const Json& row) {           // with what it came with
  Json piece = kind.fresh(row[kind.kind].whole());
  if (piece)
    for (const std::string& field : row.fields()) piece.set(field, row[field]);
  return piece;
}

Json whole(const Kind& kind, const Json& row) {            // and with what follows from that
  Json piece = filled(kind, row);
  if (!piece) return piece;
  if (kind.item == JEWEL) complete(piece);
  if (const int64_t level = kind.item == EQUIPMENT ? piece["e_recast"].whole() : 0; level > 0) {
    const int64_t make = piece["e_id"].whole();
    piece.set(recastField(make), piece["e_val"].whole() + recastRow(make, level)["value"].whole());
  }
  if (kind.item == TREASURE) {
    piece.set("utid", row[kind.number]);                   // by which clients tell them from equipment
    piece.set("e_extra_ability", piece["wash_info"]);
  }
  return piece;
}

}  // namespace

Json pieces(const Player& player, int item) {
  Json all = Json::array();
  for (const Json& row : rowsOf(player, kindOf(item)))
    if (const Json piece = whole(kindOf(item), row)) all.add(piece);
  return all;
}

Json pieces(const Player& player, int item, int64_t hero) {
  const Kind& kind = kindOf(item);
  Json own = Json::array();
  for (const Json& row : rowsOf(player, kind))
    if (const Json piece = row[kind.hero].whole() == hero ? whole(kind, row) : Json()) own.add(piece);
  return own;
}

Json addPiece(Player& player, int item, int64_t id) {
  const Kind& kind = kindOf(item);
  if (!kind.fresh(id)) return {};
  Json all = rowsOf(player, kind);
  int64_t last = (10 * player.uid + (&kind - kKinds)) * 1000;
  for (const Json& row : all) last = std::max(last, row[kind.number].whole());
  const Json row = Json::map({{kind.number, last + 1}, {kind.hero, 0}, {kind.kind, id}});
  all.add(row);
  player.world.set(kind.record, all);
  return whole(kind, row);
}

Json changePiece(Player& player, int item, int64_t number, const Player::Change& how) {
  const Kind& kind = kindOf(item);
  Json all = rowsOf(player, kind), piece = filled(kind, rows::find(all, kind.number, number)), row = Json::map();
  if (!piece) return piece;
  how(piece);
  const Json fresh = kind.fresh(piece[kind.kind].whole());
  for (const std::string& field : piece.fields())
    if (field == kind.kind || !(piece[field] == fresh[field])) row.set(field, piece[field]);
  rows::put(all, kind.number, row);
  player.world.set(kind.record, all);
  return whole(kind, row);
}

void undress(Player& player, int64_t hero) {
  for (const Kind& kind : kKinds) {
    Json all = Json::array();
    for (Json row : rowsOf(player, kind)) {
      if (row[kind.hero].whole() == hero) {
        row.set(kind.hero, 0);
        row.remove("groove");
      }
      all.add(row);
    }
    player.world.set(kind.record, all);
  }
}

void dropPiece(Player& player, int item, int64_t number) {
  Json all = rowsOf(player, kindOf(item));
  rows::remove(all, kindOf(item).number, number);
  player.world.set(kindOf(item).record, all);
}

Json slotsOf(const Player& player, int64_t hero) {
  Json slots = Json::map({{"1", Json::map()}, {"2", Json::map()}});
  for (const Json& book : pieces(player, BOOK, hero)) slots.set(std::to_string(Book{book}.slot()), book);
  return slots;
}

bool hasRead(const Player& player, int64_t hero, int64_t skill) {
  constexpr int kQuality = 5;
  const auto teaches = [](const Json& book, int64_t what) { return static_cast<bool>(rows::find(book["extra"], "extra_ability_id", what)); };
  const Json books = slotsOf(player, hero), rule = ConfigData::find("military_books_ability", skill, kQuality);
  const int64_t needed = rule["mb_ability_id_need"].whole();
  if (!hero || !rule) return false;
  return needed ? teaches(books.el(1), needed) && teaches(books.el(2), skill) : teaches(books.el(1), skill);
}

}  // namespace server
