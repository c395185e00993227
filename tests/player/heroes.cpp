// The player's heroes and soldiers: who serves where, how many fit, how strong they grow.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/player/bonuses.h"
#include "game/player/hero_growth.h"
#include "game/player/hero_operate.h"
#include "game/player/hero_star_info.h"
#include "game/player/kept.h"
#include "game/player/own_growth.h"
#include "game/player/player_events.h"
#include "game/player/soldier_operate.h"
#include "game/player/towns.h"
#include "game/player/worn.h"
#include "tests/stage.h"

namespace {

using enum Duty;

class HeroesTest : public Stage {
 protected:
  using Ids = std::vector<int>;
  // Changes the level and leaves the rest of the player's data as it is.
  static void be(int level) { changing(InfoType::PLAYER).set("ulevel", level); }
  // Replaces all heroes of that duty with the given list.
  static void put(Duty duty, const char* heroes) { HeroOperate::setHeroInfo(duty, Json::parse(heroes)); }
};

TEST_F(HeroesTest, ServeWhereTheyAreSent) {
  put(Army, R"([{"h_id": 3, "h_qua": 5, "h_lv": 90}, {"h_id": 2, "h_qua": 6, "h_lv": 1}, {"h_id": 1, "h_qua": 5, "h_lv": 90}])");
  put(Free, R"([{"h_id": 4, "h_qua": 1}])");
  put(Wall,
      R"([{"h_id": 5, "in_defend": 2, "h_blood_max": 9, "defend_info": {"blood": 1}}, {"h_id": 6, "in_defend": 1, "h_blood_max": 9, "defend_info": {"blood": 8}},
                {"h_id": 7, "in_defend": 0, "h_blood_max": 9}])");
  // Quality goes before level, and the lower number decides between equals: 2 leads with quality 6
  // despite level 1, then come 1 and 3, both of quality 5 and level 90.
  EXPECT_EQ(HeroOperate::ids(Army), (Ids{2, 1, 3}));
  // Of the three on the wall it is the one with in_defend 1, although 5 has lost far more blood.
  EXPECT_EQ(HeroOperate::getAddingHero(), 6);

  std::vector<int64_t> told;
  session().on(EventName::HERO_CHANGED, [&](const Json& id) { told.push_back(id.whole()); });
  // The last argument names the hero to be relieved: 4 enters the army and 2 becomes free. The
  // army is then in order again, with 4 at the end for its quality of 1.
  HeroOperate::enableHero(4, Army, 2);
  EXPECT_EQ(HeroOperate::ids(Army), (Ids{1, 3, 4}));
  EXPECT_EQ(HeroOperate::ids(Free), (Ids{2}));
  EXPECT_EQ(HeroOperate::getHeroByHid(4).duty(), Army);
  // The one who leaves is told first, then the one who comes.
  EXPECT_EQ(told, (std::vector<int64_t>{2, 4}));
  HeroOperate::enableHero(99, Wall);                       // nobody of that name
  EXPECT_EQ(HeroOperate::ids(Wall).size(), 3u);

  // A line-up keeps the order it is given, unlike the army, and drops 99, whom the player does not
  // have.
  HeroOperate::setLineUp(ArenaAttack, {5, 99, 1});         // one has left the player since
  EXPECT_EQ(HeroOperate::ids(ArenaAttack), (Ids{5, 1}));
  // Those who can still be chosen: the rest of the army, then the free, then the wall.
  EXPECT_EQ(HeroOperate::getExtraHeros(ArenaAttack), (Ids{3, 4, 2, 6, 7}));
  // In a line-up the newcomer takes the very place of the one relieved, so 3 stands where 5 stood.
  // With nobody named, 4 is added at the end.
  HeroOperate::enableHero(3, ArenaAttack, 5);
  HeroOperate::enableHero(4, ArenaAttack);
  EXPECT_EQ(HeroOperate::ids(ArenaAttack), (Ids{3, 1, 4}));
  EXPECT_EQ(HeroOperate::ids(Army), (Ids{1, 3, 4}));       // no duty is left for it

  // Answers with the number it was asked for, so one reply serves both heroes.
  answer("getHeroDetail", [](const Json& hero) { return Json::array({1, Json::map({{"h_id", hero.el(1)}, {"h_lv", 50}})}); });
  HeroOperate::refreshOneHeroFromServer(3);
  HeroOperate::refreshOneHeroFromServer(8);
  pass(0.1);
  // A hero already known keeps his duty while his level drops from 90 to 50. Number 8 is new and
  // joins the free.
  EXPECT_EQ(HeroOperate::ids(Army), (Ids{1, 3, 4}));
  EXPECT_EQ(HeroOperate::getHeroByHid(3).level(), 50);
  EXPECT_EQ(HeroOperate::ids(Free), (Ids{2, 8}));
}

TEST_F(HeroesTest, PlacesOpenWithTheLevel) {
  // The levels lie on both sides of the steps: at 74 there is still one resource place and at 75
  // there are two, at 84 three and at 85 four. Level 200 shows that neither kind goes beyond four.
  const struct {
    int level, resource, wall;
  } kCases[] = {{1, 1, 1}, {74, 1, 1}, {75, 2, 1}, {84, 3, 1}, {85, 4, 1}, {100, 4, 2}, {110, 4, 4}, {200, 4, 4}};
  for (const auto& row : kCases) {
    be(row.level);
    EXPECT_EQ(HeroOperate::slots(Resource), row.resource) << row.level;
    EXPECT_EQ(HeroOperate::slots(Wall), row.wall) << row.level;
  }
  // Holds even at level 200; a technology can open a third, as TechnologiesBuffsAndBooksAddUp
  // shows.
  EXPECT_EQ(HeroOperate::slots(Army), 2);

  std::vector<int> most;
  // A good number, then a text in its place, then a refusal. The callback has to run for all
  // three, and the last two still give the 3 that the first one brought.
  for (const Json& reply : {Json::array({1, 3}), Json::array({1, "many"}), Json::array({0, "no"})}) {
    answer("getEmployHeroMaxNum", reply);
    UinfoInterface::getMaxHeroNum(session(), [&](int number) { most.push_back(number); });
    pass(0.1);
  }
  EXPECT_EQ(most, (Ids{3, 3, 3}));
  EXPECT_EQ(takeErrors().size(), 1);                       // what is no number is reported
}

TEST_F(HeroesTest, BetterPiecesInTheBagAreNoticed) {
  be(120);
  changing(InfoType::EQUIP) = Json::parse(R"({"1": [{"e_type": 2, "e_qua": 4}]})");
  changing(InfoType::BAG) = Json::parse(R"([{"e_type": 2, "e_qua": 4}, {"e_type": 3, "e_qua": 1}])");
  changing(InfoType::SEASONTREASURE) = Json::parse(R"([{"e_type": 8, "e_qua": 1}])");
  // The piece in the bag has the same quality as the one worn, 4, and equal is not better.
  EXPECT_FALSE(HeroOperate::ifHasBetterEquip(1, 2));
  // The hero wears nothing of type 3, so even quality 1 is better. Likewise hero 2, who wears
  // nothing at all, gains from type 2.
  EXPECT_TRUE(HeroOperate::ifHasBetterEquip(1, 3));
  EXPECT_TRUE(HeroOperate::ifHasBetterEquip(2, 2));
  // The same treasure and the same empty place: the last argument alone decides between yes and
  // no.
  EXPECT_TRUE(HeroOperate::ifHasBetterSeasonTreasure(1, 8, true));
  EXPECT_FALSE(HeroOperate::ifHasBetterSeasonTreasure(1, 8, false));
  // No treasure of type 5 is owned, so the argument cannot help.
  EXPECT_FALSE(HeroOperate::ifHasBetterSeasonTreasure(1, 5, true));
}

TEST_F(HeroesTest, GrowByTheirLadyAndTheirRobes) {
  const Json row = Json::map({{"h_id", 900},
                              {"h_qua", 4},
                              {"h_atk_min_inc", 9000},
                              {"h_atk_max_inc", 12001},
                              {"h_def_min_inc", 8000},
                              {"h_def_max_inc", 10000},
                              {"h_total_inc", 3.2},
                              {"h_extra_inc", 5000}});
  // Lady 90 is tied to hero 900, 91 to hero 5 and 92 to nobody, which is written as 0. The
  // abilities have different values, so a sum built from the wrong one gives a different figure.
  ConfigData::take(Json::parse(R"({"cfg_female_hero": [{"fhid": 90, "fh_hid_ex": 900}, {"fhid": 91, "fh_hid_ex": 5}, {"fhid": 92, "fh_hid_ex": 0}],
      "cfg_female_hero_ability": [{"fhid": 90, "fh_qua": 2, "add_id": 801, "add_id_sp": 802, "add_id_sp_inc": 803}, {"fhid": 92, "fh_qua": 2, "add_id": 801}],
      "cfg_hero_common_ability": [{"add_id": 801, "add_type": 100, "add_value": 1500}, {"add_id": 802, "add_type": 100, "add_value": 700}, {"add_id": 803, "add_type": 100, "add_value": 2666},
                                  {"add_id": 804, "add_type": 100, "add_value": 333}],
      "cfg_hero_skin": [{"skid": 80, "hid": 900, "index": "900b"}], "cfg_hero_skin_ability": [{"skid": 80, "add_id": 804}]})"));
  // Taken after the other tables, which stay in place: the ladies are still looked up further
  // down.
  ConfigData::take(Json::map({{"cfg_hero", Json::array({row})}}));
  // The lady is given to hero 900 and his robe is put on with status 1, so both could add to the
  // growth below.
  changing(InfoType::FEMALE_HERO) = Json::parse(R"([{"fhid": 90, "fh_qua": 2, "h_id": 900}])");
  changing(InfoType::HERO_SKINS) = Json::parse(R"([1, {"900": [{"skid": 80, "status": 1}]}, []])");
  Json hero = Json::parse(
      R"({"h_id": 900, "h_qua": 5, "h_atk_inc_v": 11000, "h_def_inc_v": 9500, "h_blood_inc_v": 11500, "h_total_inc": 32000, "h_extra_inc_v": 6000, "wash_inc": 15000})");
  EXPECT_EQ(ConfigData::getHeroInitInc(900), (Growth{68, 59, 80, 207, 111, 96}));
  EXPECT_EQ(ConfigData::getHeroMaxInc(hero), (Growth{118, 104, 139, 326, 114, 213}));
  EXPECT_EQ(ConfigData::std_getHeroInc(hero), (Growth{92, 82, 95, 269, 114, 155}));
  // Equal to the line above although lady 90 is with this hero.
  EXPECT_EQ(ConfigData::std_getHeroIncWithoutFemale(hero), (Growth{92, 82, 95, 269, 114, 155}));
  const Json famous =
      Json::parse(R"({"h_id": 900, "h_qua": 5, "h_atk_inc_v": 33000, "h_def_inc_v": 20000, "h_blood_inc_v": 24000, "h_extra_inc_v": 1500})");
  EXPECT_EQ(ConfigData::getFamousHeroInc(famous), (Growth{233, 142, 170, 545, 236, 308}));
  hero.set("wash_inc", -3000);                             // washed for the worse: no more quality lost than that
  // With wash_inc down from 15000 to -3000 the first figure falls from 92 to 81, but the fifth
  // stays at 114.
  EXPECT_EQ(ConfigData::std_getHeroInc(hero), (Growth{81, 70, 91, 235, 114, 128}));
  // The robe is known by its index text, not by its number 80.
  EXPECT_EQ(HeroOperate::getHeroCurSkin(900), "900b");
  EXPECT_EQ(ConfigData::getHeroSkinNum(900), 1);
  EXPECT_FALSE(ConfigData::isHigherFemaleHero(90, 2));     // 2666 for the one she is bound to
  EXPECT_TRUE(ConfigData::isHigherFemaleHero(92, 2));      // 1500 for anybody
  // Lady 91 is tied to hero 5, so she is nothing special to 900.
  EXPECT_FALSE(ConfigData::checkFheroSpecial(900, 91));

  const Json fighter = Json::parse(
      R"({"h_atk": 1000, "h_def": 800, "h_blood_max": 5000, "h_a": 200, "h_b": 300, "h_control": 200, "h_strong": 300, "h_storm": 2500, "h_guard": 100,
                                       "h_female_fdef": 50})");
  // Both forces are worked out from the same fighter; the one for battle comes out lower.
  EXPECT_EQ(ConfigData::getHeroForce(fighter), 17330);
  EXPECT_EQ(ConfigData::getHeroBattleForce(fighter), 11400);
}

TEST_F(HeroesTest, BooksAndGearChangeHands) {
  // Under "0" lie the loose books as a list. Under a hero's number his places are keyed "1" and
  // "2", and an empty place is an empty map.
  changing(InfoType::HERO_BOOK) =
      Json::parse(R"({"0": [{"umb_id": 1, "mb_id": 502}, {"umb_id": 2, "mb_id": 503}], "9": {"1": {"umb_id": 3, "mb_id": 501, "hid": 9}, "2": {}}})");
  const auto books = [](const char* hero) {                // their numbers
    std::string all;
    // An empty place has no number and adds just ";", so the text shows places as well as books.
    for (const Json& book : kept(InfoType::HERO_BOOK)[hero]) all += book["umb_id"].text() + ";";
    return all;
  };
  // Place 1 was taken by book 3. It goes to the end of the loose ones as book 1 leaves them, so no
  // book is lost or doubled.
  Uinfo::putOnBook(9, Json::parse(R"({"umb_id": 1, "mb_id": 502})"), 1);
  EXPECT_EQ(books("9") + " " + books("0"), "1;; 2;3;");
  // Hero 8 had no entry; he gets one with both places, the first of them empty.
  Uinfo::putOnBook(8, Json::parse(R"({"umb_id": 2, "mb_id": 503})"), 2);
  Uinfo::refreshBookInfo(8, Json::parse(R"({"umb_id": 2, "mb_id": 503, "lv": 7})"));
  // The number alone is enough to find the book. It returns to the end of the list, behind book 3.
  Uinfo::putOffBook(8, Json::parse(R"({"umb_id": 2})"));
  EXPECT_EQ(books("8") + " " + books("0"), ";; 3;2;");
  // The level was raised while the hero held the book, and it must come back with it.
  EXPECT_EQ(kept(InfoType::HERO_BOOK)["0"].el(2)["lv"].whole(), 7);

  changing(InfoType::BAG) = Json::parse(R"([{"ue_id": 5}])");
  changing(InfoType::EQUIP) = Json::parse(R"({"9": [{"ue_id": 6, "hero_id": 9}]})");
  // A piece is found by its ue_id, in the bag or on a hero, and its new data replaces the old
  // where it lies.
  Uinfo::refreshEquipOne(Json::parse(R"({"ue_id": 5, "hero_id": 0, "e_a": 1})"));
  Uinfo::refreshEquipOne(Json::parse(R"({"ue_id": 6, "hero_id": 9, "e_a": 2})"));
  Uinfo::refreshEquipOne(Json::parse(R"({"ue_id": 7, "hero_id": 9, "e_a": 3})"));   // nobody has it
  // The bag's pieces come first, then those worn. Number 7 was in neither place and is not added.
  EXPECT_EQ(Uinfo::getAllUserEquip(), Json::parse(R"([{"ue_id": 5, "hero_id": 0, "e_a": 1}, {"ue_id": 6, "hero_id": 9, "e_a": 2}])"));
}

TEST_F(HeroesTest, JewelsLieInOrder) {
  // Jewels are kept in lists by type; type 5 has no list until add() brings one.
  HeroStarInfo::initStarInfo(Json::parse(R"({"1": [{"uhsid": 1, "hsid": 101, "hstype": 1}, {"uhsid": 2, "hsid": 102, "hstype": 1}],
                                             "3": [{"uhsid": 3, "hsid": 301, "hstype": 3, "quality": 1}, {"uhsid": 4, "hsid": 305, "hstype": 3, "quality": 5}]})"));
  HeroStarInfo::add(Json::parse(R"([{"uhsid": 5, "hsid": 303, "hstype": 3, "quality": 3}, {"uhsid": 6, "hsid": 502, "hstype": 5, "quality": 2}])"));
  // The number and the type are enough to remove a jewel, as the type tells which list to search.
  HeroStarInfo::reduce(Json::parse(R"({"uhsid": 3, "hstype": 3})"));
  const auto order = [](const Json& jewels) {
    std::string all;
    for (const Json& jewel : jewels) all += jewel["uhsid"].text();
    return all;
  };
  // Jewel 4 of quality 5 lies before 5 of quality 3.
  EXPECT_EQ(order(HeroStarInfo::getStarInfoByType(3)), "45");
  // The types follow one another: 1 and 2 of type 1, 4 and 5 of type 3, then 6 of type 5.
  EXPECT_EQ(order(HeroStarInfo::getAllStartInfo()), "12456");
}

TEST_F(HeroesTest, TheFamousCityNearbyIsTheirsWhileTheirStateHoldsIt) {
  changing(InfoType::PLAYER) = Json::parse(R"({"ustate": 2, "castle_id": 1255262})");
  // The reply below reads this by reference, so changing it later changes what the server says
  // about the city.
  int owner = 2;
  answer("getCastleInfo", [&](const Json& city) {
    return Json::array({1, Json::map({{"castle_id", city.el(1)},
                                      {"new_inner_castle", Json::map({{"state_owner", owner}})},
                                      {"new_inner_castle_extra_building", Json::parse(R"([[{"building_type": 11003, "building_lv": 1}]])")}})});
  });
  Uinfo::updatePlayerCpt(1255262);
  pass(0.1);
  // The player's own castle is 1255262, while the city found for it is 1250270, and that one is
  // kept.
  EXPECT_EQ(Uinfo::getMyPlayerCptBelong()["castle_id"].whole(), 1250270);
  // The building counts because the owner, 2, is the player's own ustate.
  EXPECT_GT(Uinfo::hasSpecialBuilding(CPT_BUILDING_TYPE::MARCH_ROOM), 0);
  owner = 3;
  Uinfo::updatePlayerCpt(1255262);                         // it has changed hands
  pass(0.1);
  // The building is still in the reply, but for another state it must no longer help.
  EXPECT_EQ(Uinfo::hasSpecialBuilding(CPT_BUILDING_TYPE::MARCH_ROOM), 0);
  Uinfo::updatePlayerCpt(1260260);                         // between four of them
  pass(0.1);
  // The third update sends no request, as that position belongs to none of the four cities.
  EXPECT_EQ(times("getCastleInfo"), 2);
}

TEST_F(HeroesTest, SoldiersFillTheBarracksOfTheirTroop) {
  ConfigData::take(
      Json::parse(R"({"cfg_lv_barr": [{"barr_lv": 3, "barr_max": 700}], "cfg_lv_barr_upgrade": [{"lv": 1, "tip_ulv": 35}, {"lv": 2, "tip_ulv": 50}],
      "cfg_vip_shop": [{"id": 901, "itemid": 302, "condition": "2|1,1|250|260"}]})"));
  changing(InfoType::BUILDING) = Json::parse(
      R"([{"building_type": 21, "building_level": 3}, {"building_type": 22, "building_level": 3}, {"building_type": 27, "building_level": 3}])");
  // Carries the soldiers at hand in its second element and the troop levels in the third.
  changing(InfoType::SOLDIERS) =
      Json::parse(R"([1, [{"stype": 22, "scount": 5}], [{"f_type": "footSoldier", "f_lv": 2}, {"f_type": "normalSoldier", "f_lv": 1}], 2])");
  SoldierOperate::upgradeCampCapLv(BuildingType::BARRACKS_MILITIA);
  const struct {
    int barracks;
    int64_t most;
  } kCases[] = {{21, 3700}, {22, 700 + 2 * 3700}, {27, 700 + 2 * 3700}, {23, 0}};
  // All three standing barracks have level 3, yet 21 holds 3700 while 22 and 27 hold 700 + 7400 =
  // 8100 alike. Number 23 is not among the buildings and holds nothing.
  for (const auto& row : kCases) EXPECT_EQ(SoldierOperate::getCampMaxSoldier(row.barracks), row.most) << row.barracks;

  using enum SoldierOperate::CampTip;
  // One level below the 35 that the first upgrade row asks for.
  be(34);
  EXPECT_EQ(SoldierOperate::needCampTsTip(21), None);
  be(150);
  // Level 150 is past both rows, 35 and 50.
  EXPECT_EQ(SoldierOperate::needCampTsTip(21), Hint);
  SoldierOperate::upgradeCampTsLv(21);
  // The player's level is unchanged; the upgrade alone turns the hint into a red point.
  EXPECT_EQ(SoldierOperate::needCampTsTip(21), RedPoint);
  // The level meets the condition of shop row 901, which ends in 250 and 260.
  be(250);
  EXPECT_EQ(SoldierOperate::getVipShopId(SoldierType::ARCHER), 901);
  // Switched on and off again, so that a fixed answer would fail one of the two rounds.
  for (const bool on : {true, false}) {
    SoldierOperate::setForceEmployEnable(SoldierType::RIDER, on);
    EXPECT_EQ(SoldierOperate::isEnableForceEmploy(SoldierType::RIDER), on);
  }
  // A troop whose number is not known gives -1, which differs from having none.
  EXPECT_EQ(SoldierOperate::getSoldierNum(SoldierType::RIDER), -1);
  SoldierOperate::setSoldierNumMulty(Json::parse(R"([{"soldier_type": 2, "soldier_count": 60}])"));
  EXPECT_EQ(SoldierOperate::getSoldierNum(SoldierType::ARCHER), 60);
}

TEST_F(HeroesTest, TechnologiesBuffsAndBooksAddUp) {
  // Rates are in ten-thousandths: 400 means 0.04. The first two technologies share type 10, but
  // the one with the higher level has the lower value, so the two ways of choosing can be told
  // apart.
  ConfigData::take(
      Json::parse(R"({"cfg_tech": [{"tid": 9001, "ttype": 10, "tlv": 3, "tvalue": 500}, {"tid": 9002, "ttype": 10, "tlv": 5, "tvalue": 400},
                                                {"tid": 9003, "ttype": 51, "tlv": 1, "tvalue": 3}, {"tid": 9004, "ttype": 1300, "tlv": 1, "tvalue": 1000}],
      "cfg_vip": [{"vip": 1, "tech_res_rate": 1000, "soldier_rate": 2000, "talent_soldier_rate": 3000}],
      "cfg_military_books_ability": [{"mb_ability_id": 302, "mb_ability_quality": 5, "mb_ability_id_need": 301}, {"mb_ability_id": 301, "mb_ability_quality": 5, "mb_ability_id_need": 0}]})"));
  // Number 99999 has no row in the table and has to be passed over.
  changing(InfoType::TECH) = Json::parse(R"([{"tid": 9001}, {"tid": 9002}, {"tid": 9003}, {"tid": 9004}, {"tid": 99999}])");
  EXPECT_DOUBLE_EQ(Uinfo::getReducePerBuild(), 0.04);      // the highest level
  EXPECT_EQ(Uinfo::getMaxValueByTtype(10), 500);           // the highest value
  // Two without technologies; the third place comes with number 9003, whose value is 3.
  EXPECT_EQ(HeroOperate::slots(Army), 3);

  const int64_t now = getSvcTime();
  const auto buff = [](int64_t value, int64_t end) { return Json::array({value, end}); };
  // A buff runs while its end lies ahead: now + 1 still counts, an end equal to now does not.
  // Number 1001 stands in both maps, once over and once running.
  changing(InfoType::BUFF_SVC) = Json::array(
      {Json::map({{"1000", buff(500, now + 1)}, {"1001", buff(300, now)}}), Json::map({{"1001", buff(200, now + 1)}, {"3002", buff(100, now + 1)}})});
  changing(InfoType::BUFF_USER) = Json::parse(R"([{"buffid": 7, "type": 6, "int_value": 5000, "end_ts": 99999999999, "svc_ts": 5},
                                                  {"buffid": 7, "end_ts": 5, "svc_ts": 5}, {"buffid": 8, "end_ts": 9, "svc_ts": 5}])");
  EXPECT_EQ(Uinfo::getUserBuffById(7).size(), 1);          // the other one was over
  // Hero 1 has the two abilities in separate books and hero 2 has both in one. Ability 302 names
  // 301 as the one it needs.
  changing(InfoType::HERO_BOOK) =
      Json::parse(R"({"1": {"1": {"mb_id": 1, "extra": [{"extra_ability_id": 301}]}, "2": {"mb_id": 2, "extra": [{"extra_ability_id": 302}]}},
                                              "2": {"1": {"mb_id": 1, "extra": [{"extra_ability_id": 301}, {"extra_ability_id": 302}]}}})");
  // 500 of buff 1000 and 200 of buff 1001 make 0.05 + 0.02. The 300 that ended just now would have
  // made it 0.1.
  EXPECT_DOUBLE_EQ(Uinfo::getIncreasePerCollect(301), 0.07);
  // Naming a hero adds his books: 1.0 on top of the 0.07.
  EXPECT_DOUBLE_EQ(Uinfo::getIncreasePerCollect(301, 1), 1.07);
  EXPECT_DOUBLE_EQ(Uinfo::getIncreasePerCollect(302, 2), 0.55);

  Json& player = changing(InfoType::PLAYER);
  // The rank still counts in the second in which it ends, unlike the buffs above. The talent has
  // its own end, one second ahead.
  player = Json::map({{"vip", 1}, {"vip_ts", now}, {"vip_talent", Json::array({Json::map({{"talent_type", 38}, {"ts", now + 1}})})}});
  // The rank's tech_res_rate of 1000.
  EXPECT_DOUBLE_EQ(Uinfo::getReducePerTech(), 0.1);
  // In this order: the technology's 1000, the rank's 2000, the talent's 3000 and the player's own
  // buff of 5000.
  EXPECT_DOUBLE_EQ(Uinfo::getIncreasePerSoldier(SoldierType::ARCHER), 0.1 + 0.2 + 0.3 + 0.5);
  // The same sources are running, but none of them reaches soldiers of type 4.
  EXPECT_DOUBLE_EQ(Uinfo::getIncreasePerSoldier(4), 0);
  // One second past its end the rank gives nothing, although vip is still 1.
  player.set("vip_ts", now - 1);
  EXPECT_DOUBLE_EQ(Uinfo::getReducePerTech(), 0);
}

}  // namespace
