// What heroes have on makes them stronger, and what their lord has reached.
#include "game/cabinet/book.h"
#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/items/gear.h"
#include "game/ladies/lady.h"
#include "server/commands/cabinet/books.h"
#include "server/commands/cabinet/counsellor.h"
#include "server/commands/heroes/heroes.h"
#include "server/commands/items/artifacts.h"
#include "server/commands/ladies/ladies.h"
#include "server/pieces.h"

namespace server {
namespace {

using namespace ABILITY_TYPE;

struct Value {
  const char *hero, *gear, *wash;                          // the field of him, of a piece, and of what was washed into it
  int ability;                                             // of a treasure or a recast
};
constexpr Value kValues[] = {{"h_atk", "e_atk", "w_atk", ABILITY_TYPE_ATK},
                             {"h_def", "e_def", "w_def", ABILITY_TYPE_DEF},
                             {"h_blood_max", "e_blood", "w_blood", ABILITY_TYPE_BLOOD_ONE_COLOUM},
                             {"h_storm", "", "w_storm", ABILITY_TYPE_FORCIABLE_ATK},
                             {"h_guard", "", "w_guard", ABILITY_TYPE_FORCIABLE_DEF},
                             {"h_a", "e_a", ""},
                             {"h_b", "e_b", ""},
                             {"h_strong", "", "w_strong"},
                             {"h_control", "", "w_control"},
                             {"h_atk_castle_atk", "", "w_atk_castle_atk"},
                             {"h_atk_castle_def", "", "w_atk_castle_def"}};

Json recastOf(const Gear& gear) {
  return ConfigData::find("equip_recast_value", ConfigData::find("equip_recast", gear.make(), 1)["value_type"].whole(), gear.recast());
}

int64_t gain(const Gear& gear, const Value& value) {
  int64_t sum = gear.row[value.gear].whole();
  for (const GearSkill& skill : gear.skills())
    if (skill.type) sum += ConfigData::find(gear.treasure() ? "talisman_wash" : "wash", skill.type, skill.level)[value.wash].whole();
  const auto ability = [&gear](const char* field) { return ConfigData::find("season_talisman_ability", numbers<1>(gear.row[field].text(), '|')[0]); };
  for (const Json& each : {ability("e_main_ability"), ability("e_season_ability"), gear.recast() > 0 ? recastOf(gear) : Json()}) {
    int64_t type = each["ability_type"].whole();
    if (type == ABILITY_TYPE_BLOOD_4_COLOUM) type = ABILITY_TYPE_BLOOD_ONE_COLOUM;         // soldiers of all four columns, or of one
    if (each && type == value.ability) sum += each["value"].whole();
  }
  return sum;
}

bool works(const Json& line, const Json& hero, const Json& worn) {   // one of a suit: for his soldiers, and with enough of it
  const int64_t suit = line["suit_id"].whole();
  if (!suit) return true;
  const int64_t count =
      std::count_if(worn.begin(), worn.end(), [suit](const Json& jewel) { return jewel["suit_prop"].el(1)["suit_id"].whole() == suit; });
  return count >= line["suit_num"].whole() && line["ability"].el(1)["self_soldier"] == hero["h_military"];
}

void addJewels(const Player& player, Json& hero) {
  constexpr const char* kRaised[] = {"h_atk", "h_def", "h_blood_max", "h_storm", "h_guard", "h_crit", "h_dodge", "h_strong"};   // by property
  const Json worn = pieces(player, JEWEL, hero["h_id"].whole());
  for (const Json& jewel : worn)
    for (const char* kind : {"main_prop", "sub_prop", "suit_prop"}) {
      const Json lines = jewel[kind];
      for (const Json& line : lines) {
        const char* const field = kRaised[line["prop_id"].whole() - 1];
        if (works(line, hero, worn)) hero.set(field, hero[field].whole() + line["ability"].el(1)["value"].whole());
      }
    }
}

void strengthen(Json& hero, int64_t ability, int64_t count) {
  if (ability == ABILITY_TYPE_BLOOD_4_COLOUM) ability = ABILITY_TYPE_BLOOD_ONE_COLOUM;
  if (ability == ABILITY_TYPE_FEMALE_FORCIABLE_DEF) ability = ABILITY_TYPE_FORCIABLE_DEF;
  if (ability == ABILITY_TYPE_EXTRA_INC) return hero.set("h_extra_inc_v", hero["h_extra_inc_v"].whole() + count);
  for (const Value& value : kValues)
    if (ability && value.ability == ability) hero.set(value.hero, hero[value.hero].whole() + count);
}

void addBooks(const Player& player, Json& hero, const Json& lady) {
  const Json books = slotsOf(player, hero["h_id"].whole());
  const auto add = [&hero](int64_t ability, int64_t quality, double rate) {
    const Json row = ConfigData::find("military_books_ability_value", ability, quality);
    strengthen(hero, row["mb_ability_value_type"].whole(), rounded(row["value"].real() * rate));
  };
  for (const Json& row : books) {
    const Book book{row};
    const double rate = 1 + ConfigData::find("military_books_upgrade", book.level())["value_add_rate"].real() / 10000;
    add(row["main_ability_id"].whole(), row["main_ability_quality"].whole(), rate);
    for (const Lesson& lesson : lessonsOf(book))
      if (works(lesson, hero["h_id"].as<int>(), books, lady)) add(lesson.id, lesson.quality, 1);
  }
}

// His lady and what she has learned, and the children who have left home.
void addFamily(const Player& player, Json& hero, const Json& lady) {
  if (lady)
    for (const Ability& gain : Couple{{lady}, hero["h_id"].as<int>()}.gains(Lady{lady}.quality())) strengthen(hero, gain.type, gain.value);
  for (const Json& skill : lady ? ladySkills(lady) : Json())
    if (skill["unlock"].flag())
      strengthen(hero, skill["ability_type"].whole(),
                 ConfigData::find("female_hero_skill", skill["skill_type"].whole(), skill["skill_lv"].whole(),
                                  skill["ability_type"].whole())["ability_value"]
                     .whole());
  for (const Json& child : childrenOf(player, hero["h_id"].whole())) {
    const Ability help = ConfigData::getHeroSonBaseAbility(child["hsid"].as<int>());
    if (!isAtHome(player, child)) strengthen(hero, help.type, help.value);
  }
}

void addRank(const Player& player, Json& hero) {           // "atk|20;def|20;blood|60"
  const Json rank = ConfigData::find("lv_office", player.data("getPlayerInfo")["uoffice_lv"].whole());
  for (const std::string& gain : fields(rank["hero_stat"].text(), ';')) {
    const std::string value = fields(gain)[0], field = value == "blood" ? "h_blood_max" : "h_" + value;
    hero.set(field, hero[field].whole() + numbers(gain, '|')[1]);
  }
}

void addDrill(const Player& player, Json& hero) {          // each row that he may lead brings a twentieth more soldiers
  const int64_t most = hero["h_blood_max"].whole();
  hero.set("h_blood_max", most + most * drillRows(player, hero["enable"].as<Duty>()) / 20);
}

}  // namespace

void addGear(const Player& player, Json& hero) {
  const bool isFull = hero["h_blood"].whole() >= hero["h_blood_max"].whole();
  for (const int kind : {EQUIPMENT, TREASURE})
    for (const Json& piece : pieces(player, kind, hero["h_id"].whole()))
      for (const Value& value : kValues) hero.set(value.hero, hero[value.hero].whole() + gain({piece}, value));
  addJewels(player, hero);
  const Json lady = rows::find(player.data("getFemaleHeroInfos"), "h_id", hero["h_id"].whole());
  addBooks(player, hero, lady);
  addFamily(player, hero, lady);
  const ConfigData::WeaponProp more = artifactGains(player);
  for (const auto& [field, value] : {std::pair("h_atk", more.atk), {"h_def", more.def}, {"h_blood_max", more.blood}})
    hero.set(field, hero[field].whole() + value);
  addRank(player, hero);
  addDrill(player, hero);
  if (isFull) hero.set("h_blood", hero["h_blood_max"]);
}

}  // namespace server
