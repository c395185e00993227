// Whatever is said to make a hero stronger does: his record says so, and so do his fights.
#include "server/worth.h"

#include <numeric>

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/player/hero.h"
#include "game/player/hero_growth.h"
#include "game/player/player_ids.h"
#include "server/fight.h"
#include "server/heroes.h"
#include "server/people.h"
#include "server/pieces.h"
#include "server/purse.h"
#include "server/today.h"
#include "tests/stage.h"

namespace {

using namespace server;

constexpr int64_t kHero = 2000304;                         // archers

class WorthTest : public Stage {
 protected:
  Player everybody{0, "everybody"};

  std::unique_ptr<Player> lord() {                         // with one hero, who has nothing on
    auto lord = std::make_unique<Player>(1, "new");
    lord->everybody = &everybody;
    lord->world.set("heroes", Json::array({Json::map({{"h_id", kHero}, {"h_lv", 60}, {"enable", 1}})}));
    return lord;
  }
  static Json record(const Player& lord) { return heroRecord(lord, lord.world["heroes"].el(1)); }
  // How much more he strikes than strikes him in the first rounds of many fights, where luck is always the same: in parts of all soldiers.
  static int64_t success(const Troops& own, const char* kind = "castle", bool attacks = true) {
    const Json enemy = plainHero(Json::map({{"h_id", kHero}, {"h_lv", 60}}));
    const Troops others{.leader = Json::map({{"t", 201}}), .heroes = Json::array({enemy})};
    int64_t sum = 0;
    for (int64_t number = 1; number <= 100; ++number) {
      const Json round = (attacks ? fight(kind, own, others, number) : fight(kind, others, own, number))["roundInfos"].el(1);
      constexpr int64_t kWhole = 1'000'000;
      const auto struck = [&round](const char* side, const Troops& whom) {
        return kWhole * round[side]["moveInfo"].el(1)["info"]["value"].whole() / whom.heroes.el(1)["h_blood_max"].whole();
      };
      sum += struck(attacks ? "atk" : "def", others) - struck(attacks ? "def" : "atk", own);
    }
    return sum;
  }
  static Troops army(const Player& lord) { return troopsOf(lord, {kHero}); }
};

void wear(Player& lord, int item, int64_t kind, std::initializer_list<std::pair<const char*, Json>> more = {}) {
  const bool isGear = item == EQUIPMENT || item == TREASURE;
  const char* const number = isGear ? "ue_id" : item == BOOK ? "umb_id" : "uhsid";
  changePiece(lord, item, addPiece(lord, item, kind)[number].whole(), [&](Json& piece) {
    piece.set(isGear ? "hero_id" : "hid", kHero);
    for (const auto& [field, value] : more) piece.set(field, value);
  });
}
void wash(Player& lord, const char* skill) { wear(lord, EQUIPMENT, 101, {{"wash_info", skill}}); }   // a white weapon, attack +30
void read(Player& lord, int ability) {
  wear(lord, BOOK, 101, {{"main_ability_id", 0}, {"extra", Json::array({Json::map({{"extra_ability_id", ability}, {"extra_ability_quality", 6}})})}});
}
void know(Player& lord, int tech) { lord.setData("getTechFinishedInfo", Json::array({Json::map({{"tid", tech}})})); }
void help(Player& lord, int kind) {
  lord.setData("getUserBuffInfo", Json::array({Json::map({{"type", kind}, {"int_value", 2000}, {"end_ts", lord.now() + 60}})}));
}

}  // namespace

TEST_F(WorthTest, AddsWhatEachSourcePromises) {
  const struct {
    const char* name;
    void (*give)(Player&);
    const char* field;
    int64_t more;                                          // as the text on the screen says; 0: it counts in fights alone
  } kSources[] = {
      {"a weapon", [](Player& lord) { wear(lord, EQUIPMENT, 101); }, "h_atk", 30},
      {"a washed attack", [](Player& lord) { wash(lord, "1|5"); }, "h_atk", 130},
      {"soldiers", [](Player& lord) { wash(lord, "3|5"); }, "h_blood_max", 400},
      {"forced attack", [](Player& lord) { wash(lord, "4|5"); }, "h_storm", 60},
      {"forced defence", [](Player& lord) { wash(lord, "5|5"); }, "h_guard", 60},
      {"valour", [](Player& lord) { wash(lord, "6|5"); }, "h_strong", 30},
      {"command", [](Player& lord) { wash(lord, "7|5"); }, "h_control", 30},
      {"sieges", [](Player& lord) { wash(lord, "8|5"); }, "h_atk_castle_atk", 150},
      {"walls", [](Player& lord) { wash(lord, "9|5"); }, "h_atk_castle_def", 150},
      {"a treasure", [](Player& lord) { wear(lord, TREASURE, 1, {{"e_main_ability", "1|1"}, {"e_season_ability", ""}}); }, "h_atk", 60},
      {"a treasure for archers", [](Player& lord) { wear(lord, TREASURE, 1, {{"e_main_ability", ""}, {"e_season_ability", "18|1"}}); }, "h_blood_max",
       230},
      {"a treasure for others", [](Player& lord) { wear(lord, TREASURE, 1, {{"e_main_ability", ""}, {"e_season_ability", "21|1"}}); }, "h_atk", 0},
      {"a book on sieges", [](Player& lord) { read(lord, 214); }, "h_atk_castle_atk", 1800},
      {"a book for archers", [](Player& lord) { read(lord, 1201); }, "h_harm", 1200},
      {"a book for riders", [](Player& lord) { read(lord, 1301); }, "h_harm", 0},
      {"an office", [](Player& lord) { lord.set("getPlayerInfo", "uoffice_lv", 3); }, "h_def", 60},
      {"a third row of soldiers", [](Player& lord) { know(lord, 30); }, "h_blood_max", 220},
      {"generous rewards", [](Player& lord) { know(lord, 1903); }, "h_blood_max", 300},
      {"a castle's skin", [](Player& lord) { lord.setData("getAllSkin", Json::array({Json::map({{"city_skin", 30}, {"state", 1}})})); }, "h_atk",
       100},
      {"a robe", [](Player& lord) { lord.world.set("robes", Json::map({{"2000304", Json::array({Json::map({{"skid", 2}, {"status", 0}})})}})); },
       "h_extra_inc_v", 2000},
      {"a flag of attack", [](Player& lord) { help(lord, USER_BUFF_TYPE::ACT_HERO_ATK_ADD); }, "h_atk", 0},
      {"a help for the defence", [](Player& lord) { help(lord, USER_BUFF_TYPE::HERO_DEF_ADD); }, "h_def", 0},
  };
  const std::unique_ptr<Player> plain = lord();
  const int64_t usual = success(army(*plain));
  for (const auto& [name, give, field, more] : kSources) {
    SCOPED_TRACE(name);
    const std::unique_ptr<Player> other = lord();
    give(*other);
    EXPECT_EQ(record(*other)[field].whole() - record(*plain)[field].whole(), more);
    const bool isForOthers = std::string_view(name).ends_with("others") || std::string_view(name).ends_with("riders");
    const bool isDefence = std::string_view(field) == "h_atk_castle_def";
    const int64_t now = isDefence ? success(army(*other), "castle", false) - success(army(*plain), "castle", false) : success(army(*other)) - usual;
    EXPECT_TRUE(isForOthers ? now == 0 : now > 0) << now;
  }
}

TEST_F(WorthTest, AWashIsWorthWhatItsAptitudeSays) {
  const std::unique_ptr<Player> before = lord(), after = lord();
  Json hero = after->world["heroes"].el(1);
  hero.set("wash_inc", 70000);   // to its end: aptitude 445 becomes 508
  after->world.set("heroes", Json::array({hero}));
  const int64_t base = ConfigData::row("hero", kHero)["h_atk"].whole();
  const double grown = (record(*after)["h_atk"].real() - static_cast<double>(base)) / (record(*before)["h_atk"].real() - static_cast<double>(base));
  EXPECT_NEAR(grown, 508.0 / 445, 0.01);
  EXPECT_GT(record(*after)["h_blood_max"].whole(), record(*before)["h_blood_max"].whole());
}

TEST_F(WorthTest, ASuitOfJewelsCountsOnce) {
  constexpr int kCrit = 6, kCritOfTwo = 16;
  const std::unique_ptr<Player> lord = this->lord();
  for (int groove = 1; groove <= 4; ++groove) wear(*lord, JEWEL, 206, {{"groove", groove}});   // two of each of its suits
  int64_t own = 0;
  std::map<int64_t, int64_t> suits;
  for (const Json& jewel : pieces(*lord, JEWEL, kHero)) {
    for (const Json& line : jewel["sub_prop"])
      if (line["prop_id"].whole() == kCrit) own += line["ability"].el(1)["value"].whole();
    const Json first = jewel["suit_prop"].el(1), ability = first["ability"].el(1);
    if (first["prop_id"].whole() == kCritOfTwo && ability["self_soldier"] == Json(SoldierType::ARCHER))
      suits[first["suit_id"].whole()] = ability["value"].whole();
  }
  ASSERT_EQ(suits.size(), 1);
  EXPECT_EQ(record(*lord)["h_crit"].whole(), own + suits.begin()->second);
}

TEST_F(WorthTest, PowerIsToldByWhatItComesFrom) {
  const std::unique_ptr<Player> lord = this->lord();
  wear(*lord, EQUIPMENT, 101);
  lord->set("getPlayerInfo", "uoffice_lv", 3);
  const std::vector<int64_t> parts = powerBySource(*lord);
  EXPECT_EQ(parts[Strength::Gear], 54);   // 30 of attack
  EXPECT_GT(parts[Strength::Rank], 0);
  EXPECT_EQ(parts[Strength::Jewels], 0);
  EXPECT_EQ(std::accumulate(parts.begin(), parts.end(), int64_t{0}), ConfigData::getHeroForce(record(*lord)));
}

TEST_F(WorthTest, WashedSkillsThatAreAlikeWakeTheHiddenOne) {
  constexpr int64_t kSuper = 2, kSecrets = 113;
  const std::unique_ptr<Player> lord = this->lord();
  know(*lord, kSecrets);
  Json piece = addPiece(*lord, EQUIPMENT, 131);
  changePiece(*lord, EQUIPMENT, piece["ue_id"].whole(), [](Json& now) { now.set("wash_info", "1|6,2|6,3|6"); });
  std::vector<int64_t> types;
  const auto isAlike = [&types] { return types.size() > 2 && types[0] == types[1] && types[1] == types[2]; };
  for (int time = 0; !isAlike() && time < 2000; ++time) {
    present(*lord, "10|5");
    piece = (*Command::find("reflashWash"))(*lord, Json::array({piece["ue_id"], kSuper})).el(2);
    types.clear();
    for (const std::string& skill : fields(piece["wash_info"].text(), ',')) types.push_back(numbers(skill, '|')[0]);
  }
  EXPECT_EQ(types, std::vector<int64_t>(4, types[0]));
}

TEST_F(WorthTest, MadeUpLordsAreAsStrongAsEverybodyReads) {
  for (const Json& who : people(*lord())) {
    int64_t force = 0;
    for (const Json& hero : troopsOf(who).heroes) force += ConfigData::getHeroForce(hero);
    EXPECT_NEAR(static_cast<double>(force), who["upower"].real(), 10) << who["uname"].text();
  }
}

TEST_F(WorthTest, MadeUpLordsAreAMatchForWhomTheyLookLike) {
  Player played{1, "rich"};
  played.everybody = &everybody;
  std::vector<int64_t> army;
  int64_t power = 0;
  for (const Json& hero : played.world["heroes"])
    if (hero["enable"].as<Duty>() == Duty::Army) army.push_back(hero["h_id"].whole()), power += powerOf(heroRecord(played, hero));
  double won = 0, fought = 0;
  for (Json who : people(played)) {
    if (who["heroes"].size() != std::ssize(army)) continue;
    who.set("upower", power);
    const Troops own = troopsOf(played, army), others = troopsOf(who);
    for (int64_t number = 1; number <= 5; ++number, fought += 2) {
      won += fight("city", own, others, number)["win"].real();
      won += 1 - fight("city", others, own, number)["win"].real();
    }
  }
  EXPECT_NEAR(won / fought, 0.5, 0.15);
}

TEST_F(WorthTest, EachValueOfARecordHasItsPartInFights) {
  const std::unique_ptr<Player> plain = lord();
  const struct {
    const char* field;
    int64_t value;
    const char* kind;
    bool attacks, counts;
  } kCases[] = {{"h_storm", 300, "wild", true, true},
                {"h_guard", 300, "wild", true, true},
                {"h_female_fdef", 300, "wild", true, true},
                {"h_crit", 3000, "wild", true, true},
                {"h_dodge", 3000, "wild", true, true},
                {"h_break", 3000, "wild", true, true},
                {"h_harm", 2000, "wild", true, true},
                {"h_spared", 2000, "wild", true, true},
                {"h_a", 300, "wild", true, true},
                {"h_b", 300, "wild", true, true},
                {"h_atk_castle_atk", 300, "city", true, true},
                {"h_atk_castle_atk", 300, "wild", true, false},
                {"h_atk_castle_atk", 300, "city", false, false},
                {"h_atk_castle_def", 300, "city", false, true},
                {"h_atk_castle_def", 300, "city", true, false}};
  for (const auto& [field, value, kind, attacks, counts] : kCases) {
    Troops usual = army(*plain), more = usual;
    Json hero = more.heroes.el(1);
    hero.set(field, value);
    more.heroes = Json::array({hero});
    const int64_t gain = success(more, kind, attacks) - success(usual, kind, attacks);
    EXPECT_TRUE(counts ? gain > 0 : gain == 0) << gain << " by " << field << " in " << kind;
  }
}
