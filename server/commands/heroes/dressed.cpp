// What heroes have on makes them stronger, and what their lord has reached.
#include <set>

#include "game/cabinet/lessons.h"
#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/ladies/couple.h"
#include "game/player/gear.h"
#include "game/player/hero.h"
#include "server/commands/ladies/ladies.h"
#include "server/commands/state/season.h"
#include "server/heroes.h"
#include "server/pieces.h"
#include "server/techs.h"
#include "server/worth.h"

namespace server {
namespace {

using namespace ABILITY_TYPE;
using namespace AbilityKind;

// Adds up what strengthens a hero, one source at a time. Each Strength object ties a source to a
// function that gets the player, the hero and a Worth, and adds pairs of ability and value to it.
// The functions read the player's belongings and the config tables, change neither player nor
// hero, and don't look at what others have added, so none depends on another having run. Two of
// them share the source Science.
struct Value {
  const char *gear, *wash;                                 // the field of a piece, and of what was washed into it
  int kind;
};
// Fields that raise the same ability stand in one row, the piece's own beside the washed one. The
// gear function walks the whole table for each piece, so another such field needs only a row here.
constexpr Value kValues[] = {{"e_atk", "w_atk", ABILITY_TYPE_ATK},
                             {"e_def", "w_def", ABILITY_TYPE_DEF},
                             {"e_blood", "w_blood", ABILITY_TYPE_BLOOD_ONE_COLOUM},
                             {"e_a", "", Leading},
                             {"e_b", "", Valour},
                             {"", "w_storm", ABILITY_TYPE_FORCIABLE_ATK},
                             {"", "w_guard", ABILITY_TYPE_FORCIABLE_DEF},
                             {"", "w_strong", Might},
                             {"", "w_control", Control},
                             {"", "w_atk_castle_atk", Siege},
                             {"", "w_atk_castle_def", Guard}};

// Of a treasure: some serve one troop alone, but in their season all, and better.
void addAbility(const Player& player, const Json& hero, int64_t id, Worth& worth) {
  // The season's value replaces the usual one and is not added to it. An ability for troop 2 with
  // season 3 gives a hero of troop 1 its season_value while season 3 is awake, and otherwise
  // nothing. A soldier of 0 serves every troop.
  const Json row = ConfigData::find("season_talisman_ability", id);
  const int64_t troop = row["soldier"].whole(), season = row["season_require"].whole();
  if (season > 0 && season == seasonAwake(player))
    worth.add(row["ability_type"].whole(), row["season_value"].whole());
  else if (troop == 0 || troop == hero["h_military"].whole())
    worth.add(row["ability_type"].whole(), row["value"].whole());
}

const Strength gear(Strength::Gear, [](const Player& player, const Json& hero, Worth& worth) {
  for (const int item : {EQUIPMENT, TREASURE})
    for (const Json& piece : pieces(player, item, hero["h_id"].whole())) {
      const Gear worn{piece};
      // The config rows are looked up once per piece here, not again for each kind of value below.
      std::vector<Json> washed;
      // A type of 0 has nothing washed in and is skipped.
      for (const GearSkill& skill : worn.skills())
        if (skill.type) washed.push_back(ConfigData::find(worn.treasure() ? "talisman_wash" : "wash", skill.type, skill.level));
      for (const Value& value : kValues) {
        worth.add(value.kind, piece[value.gear].whole());
        for (const Json& skill : washed) worth.add(value.kind, skill[value.wash].whole());
      }
      // The field may hold several numbers parted by bars; the first is the id of the ability.
      for (const char* field : {"e_main_ability", "e_season_ability"}) addAbility(player, hero, numbers<1>(piece[field].text(), '|')[0], worth);
    }
});

bool works(const Json& line, const Json& hero, const Json& worn) {   // one of a suit: for whom it serves, and with enough of it
  const int64_t suit = line["suit_id"].whole();
  // A line without a suit has no conditions and counts at once.
  if (!suit) return true;
  // Counts the worn jewels of the same suit, judging each by the first line of its suit_prop.
  const int64_t count =
      std::count_if(worn.begin(), worn.end(), [suit](const Json& jewel) { return jewel["suit_prop"].el(1)["suit_id"].whole() == suit; });
  const Json serves = line["ability"].el(1);
  // A named hero decides alone; only without one does the troop matter. With suit_num 4 and three
  // jewels worn, neither helps.
  return count >= line["suit_num"].whole() && (serves["hid"].flag() ? serves["hid"] == hero["h_id"] : serves["self_soldier"] == hero["h_military"]);
}

const Strength jewels(Strength::Jewels, [](const Player& player, const Json& hero, Worth& worth) {
  // The order matters: property 1 is the first entry and property 8 the last.
  constexpr int kRaised[] = {ABILITY_TYPE_ATK,
                             ABILITY_TYPE_DEF,
                             ABILITY_TYPE_BLOOD_ONE_COLOUM,
                             ABILITY_TYPE_FORCIABLE_ATK,
                             ABILITY_TYPE_FORCIABLE_DEF,
                             Crit,
                             Dodge,
                             Break};                       // by property
  Json worn = pieces(player, JEWEL, hero["h_id"].whole());
  // Fixes which jewel of a suit is looked at first, as only the first that serves brings the
  // suit's values.
  rows::sort(worn, {{"groove", Up}});
  std::set<int64_t> suits;                                 // each counts once, by the first jewel that serves him
  for (const Json& jewel : worn) {
    const int64_t suit = jewel["suit_prop"].el(1)["suit_id"].whole();
    bool serves = false;                                   // others of it may serve another troop
    for (const char* kind : {"main_prop", "sub_prop", "suit_prop"})
      for (const Json& line : Json(jewel[kind])) {
        // The last digit is the property: 23 is 3, which raises ABILITY_TYPE_BLOOD_ONE_COLOUM.
        const int64_t property = line["prop_id"].whole() % 10;      // suits have numbers of their own
        // Lines without a suit count on every jewel; those of a suit only until one jewel has
        // brought it.
        const bool counts = !line["suit_id"].flag() || !suits.contains(suit);
        // The range is checked before kRaised is read, since a last digit of 0 or 9 has no entry
        // there.
        if (!counts || property < 1 || property > std::ssize(kRaised) || !works(line, hero, worn)) continue;
        worth.add(kRaised[property - 1], line["ability"].el(1)["value"].whole());
        serves = serves || line["suit_id"].flag();
      }
    // Noted only after all lines of the jewel, so that several lines of one suit on the same jewel
    // all count.
    if (serves) suits.insert(suit);
  }
});

// The bond is kept with the lady, whose h_id names her hero, so it is searched from her side.
Json ladyOf(const Player& player, const Json& hero) { return rows::find(player.data("getFemaleHeroInfos"), "h_id", hero["h_id"].whole()); }

const Strength books(Strength::Books, [](const Player& player, const Json& hero, Worth& worth) {
  const Json read = slotsOf(player, hero["h_id"].whole()), lady = ladyOf(player, hero);
  // Ability and quality together pick the row, which says both what is raised and by how much.
  const auto add = [&worth](int64_t ability, int64_t quality, double rate) {
    const Json row = ConfigData::find("military_books_ability_value", ability, quality);
    worth.add(row["mb_ability_value_type"].whole(), rounded(row["value"].real() * rate));
  };
  for (const Json& row : read) {
    const Book book{row};
    // The table counts in ten-thousandths: 1500 makes a rate of 1.15, and a main ability of 200
    // becomes 230.
    const double rate = 1 + ConfigData::find("military_books_upgrade", book.level())["value_add_rate"].real() / 10000;
    add(row["main_ability_id"].whole(), row["main_ability_quality"].whole(), rate);
    // Lessons are added at rate 1, so the book's level lifts only its main ability. Whether one
    // works depends on the hero, on all the books he has read and on his lady.
    for (const Lesson& lesson : lessonsOf(book))
      if (works(lesson, hero["h_id"].as<int>(), read, lady)) add(lesson.id, lesson.quality, 1);
  }
});

// His lady and what she has learned, and the children who have left home.
const Strength family(Strength::Lady, [](const Player& player, const Json& hero, Worth& worth) {
  if (const Json lady = ladyOf(player, hero)) {
    for (const Ability& gain : Couple{{lady}, hero["h_id"].as<int>()}.gains(Lady{lady}.quality())) worth.add(gain.type, gain.value);
    // Skills that are still locked add nothing. The value hangs on the skill's type, its level and
    // the ability.
    for (const Json& skill : ladySkills(lady))
      if (const int64_t ability = skill["ability_type"].whole(); skill["unlock"].flag())
        worth.add(ability,
                  ConfigData::find("female_hero_skill", skill["skill_type"].whole(), skill["skill_lv"].whole(), ability)["ability_value"].whole());
  }
  for (const Json& child : childrenOf(player, hero["h_id"].whole())) {
    const Ability help = ConfigData::getHeroSonBaseAbility(child["hsid"].as<int>());
    if (!isAtHome(player, child)) worth.add(help.type, help.value);
  }
});

const Strength office(Strength::Rank, [](const Player& player, const Json&, Worth& worth) {   // "atk|20;def|20;blood|60"
  const Json rank = ConfigData::find("lv_office", player.profile().office());
  // The text above gives three gains, of which "atk|20" adds 20 to the attack. Any name other than
  // atk and def is taken as blood.
  for (const std::string& gain : fields(rank["hero_stat"].text(), ';')) {
    const std::string value = fields(gain)[0];
    worth.add(value == "atk" ? ABILITY_TYPE_ATK : value == "def" ? ABILITY_TYPE_DEF : ABILITY_TYPE_BLOOD_ONE_COLOUM, numbers(gain, '|')[1]);
  }
});

const Strength sciences(Strength::Science, [](const Player& player, const Json& hero, Worth& worth) {
  constexpr int kSoldiers = 4, kAttack = 5, kDefence = 6, kElite = 3100;   // technologies; kElite: and ten times the troop
  constexpr int64_t kTier = 200;                           // with each his soldiers strike harder, and less of them fall
  // The technology's number holds the troop: for troop 2 it is 3100 + 20 = 3120.
  const int64_t troop = hero["h_military"].whole(), tiers = techValue(player, kElite + 10 * troop);
  worth.add(ABILITY_TYPE_BLOOD_4_COLOUM, techValue(player, kSoldiers));
  worth.add(AttackRate, techValue(player, kAttack));
  worth.add(DefenceRate, techValue(player, kDefence));
  // Harm and Spared are the bases of one kind per troop, so the troop is added to them. Three
  // tiers give 600 to each.
  for (const int kind : {Harm, Spared}) worth.add(kind + troop, kTier * tiers);
});

const Strength drill(Strength::Science, [](const Player& player, const Json& hero, Worth& worth) {
  constexpr int64_t kRow = 500;                            // each further row that he may lead brings a twentieth more soldiers
  // Whoever may lead just kFewestRows gets 0, and three rows more give 1500. The hero's duty has a
  // say in how many rows he may lead.
  worth.add(SoldierRate, kRow * (soldierRows(player, Hero{hero}.duty()) - kFewestRows));
});

}  // namespace
}  // namespace server
