// What the configuration answers to the features.
#include "game/config/lookups.h"

#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "tests/stage.h"

using namespace ConfigData;

namespace {

// Holds the lookups against the configuration tables they read. Expected values come partly from
// row, so they follow the shipped tables, and partly from literals that pin single rows. Where a
// result needs exact numbers, a test first hands small tables to take and then asks the lookups,
// so take has to come before the calls that count on its rows.
class Lookups : public Stage {};

TEST_F(Lookups, LevelsAndCapacities) {
  // The experience on the row of a level is what it costs to leave that level, which is why
  // reaching level 2 is compared with row 1.
  const auto exp = [](int level) { return row("lv_role", level)["role_exp"].whole(); };
  EXPECT_EQ(getExpOfPlayerLvUp(1), 0);
  EXPECT_EQ(getExpOfPlayerLvUp(2), exp(1));
  // Past the last level the answer is 0 and not a failed lookup.
  EXPECT_EQ(getExpOfPlayerLvUp(UserConfig::MAX_LEVEL + 1), 0);
  // The full sum for level 3 covers rows 1 and 2 and leaves out row 3 itself.
  EXPECT_EQ(getFullExpOfPlayerLvUp(3), exp(1) + exp(2));
  EXPECT_EQ(getFullExpOfPlayerLvUp(UserConfig::MAX_LEVEL + 9), getFullExpOfPlayerLvUp(UserConfig::MAX_LEVEL));
  EXPECT_GT(getCampAddNext(39), 0);
  EXPECT_EQ(getCampAddNext(40), 0);
  EXPECT_EQ(getDrillGroundItemCnt(), 6);
  EXPECT_EQ(getUnlockHeroPieceNum(3), 60);
  EXPECT_EQ(getBreakHeroPieceNum(6), 0);
  take(Json::parse(R"({"cfg_weapon_upgrade": [{"w_type": 1, "w_star": 2, "w_atk": 50}]})"));
  const Json sword = row("weapon", 1);
  // Level 3 adds two increments to the base, since level 1 has none, and star 2 adds the 50 from
  // the row taken above.
  EXPECT_EQ(getWeaponProp(1, 3, 2).atk, sword["w_atk"].whole() + 2 * sword["w_atk_inc"].whole() + 50);
}

TEST_F(Lookups, LadiesChildrenAndOfficers) {
  EXPECT_EQ(getFemaleHeroInfoByPiece(3009)["fh_name"].text(), "楼晚晴");
  EXPECT_FALSE(getFemaleHeroInfoByPiece(1));
  // With action 0 the lookup picks one itself, so only its range is certain. Feeding the picked
  // action back must give the same pair, which shows that the text hangs on the action alone.
  const auto [action, text] = getFemaleLoveActionDesc(9, 2000001, 0, true);
  EXPECT_TRUE(action >= 101 && action <= 103) << action;
  EXPECT_EQ(getFemaleLoveActionDesc(9, 2000001, action), std::pair(action, text));
  EXPECT_EQ(getFemaleLoveActionDesc(9, 2000001, 1).second, "林破云与楼晚晴泛舟湖上，一曲未终，月已中天。亲密度+100");
  EXPECT_EQ(getTalentImagePath(2005), "hero5/x_03.jpg");
  EXPECT_EQ(getTalentNameLv(1005), "Lv.5 铁匠");
  // The id is text here and a number in the call, and they still have to match. Without an owned
  // entry the plain configuration row comes back.
  const Json owned = Json::parse(R"([{"skid": "2", "status": 1}])");
  EXPECT_EQ(getSkinInfo(2, owned, {})["status"].whole(), 1);
  EXPECT_EQ(getSkinInfo(2, {}, {}), row("hero_skin", 2));
}

TEST_F(Lookups, AbilitiesAddUpByKind) {
  take(Json::parse(R"({"cfg_female_hero_ability": [{"fhid": 1, "fh_qua": 1, "add_id": 1, "add_id_sp": 2, "add_id_sp_inc": 3}],
      "cfg_hero_common_ability": [{"add_id": 1, "add_type": 60, "add_value": 300}, {"add_id": 1, "add_type": 10, "add_value": 5},
          {"add_id": 2, "add_type": 10, "add_value": 7}, {"add_id": 3, "add_type": 10, "add_value": 1}, {"add_id": 3, "add_type": 61, "add_value": 200}]})"));
  // Groups 2 and 3 are joined: kind 10 gets 7 + 1 = 8, and kind 61 comes from group 3 alone.
  EXPECT_EQ(getFemaleHeroExtraAbility(1, 1), (Abilities{{10, 8}, {61, 200}}));
  const Abilities both = getFemaleHeroMixAbility(1, 1);
  // The base group 1 comes on top: 5 + 8 = 13 for kind 10, while 60 and 61 each have one source.
  EXPECT_EQ(both, (Abilities{{10, 13}, {60, 300}, {61, 200}}));
  // The 200 of kind 61 moves into kind 60, 300 + 200 = 500, and 61 stays in the map as 0 instead
  // of being erased.
  EXPECT_EQ(combineForceDef(both), (Abilities{{10, 13}, {60, 500}, {61, 0}}));
  EXPECT_EQ(combineForceDef({{60, 300}, {61, 0}}), (Abilities{{60, 300}, {61, 0}}));
  EXPECT_TRUE(getFemaleHeroBaseAbility(1, 9).empty());
  // Kind 20 is worth 0 and gets no line, so five entries make four lines. The second argument is
  // the most lines wanted, as the last check shows with 1.
  EXPECT_EQ(abilityLines({{10, 5}, {20, 0}, {30, 7}, {60, 1}, {100, 1500}}, 9),
            (std::vector<std::string>{"攻击+5", "兵力+7", "强防+1", "基础资质+5"}));
  EXPECT_EQ(abilityLines(both, 1).size(), 1u);
}

TEST_F(Lookups, TextsOfGearAndBooks) {
  const Json gear = Json::parse(R"({"e_a": 0, "e_b": "5", "e_def": 12, "e_main_ability": "", "e_season_ability": "13|1", "e_extra_ability": "3|2",
      "e_secret_ability": "7"})");
  EXPECT_EQ(getEquipPropStr(gear), "勇+5 防御+12");
  // The season is read from the row, so the check holds whichever season the table names; one
  // season later the same talisman must read as not active.
  const int season = row("season_talisman_ability", 13)["season_require"].as<int>();
  const TreasureProps now = getSeasonTreasurePropStr(gear, season), later = getSeasonTreasurePropStr(gear, season + 1, 2);
  EXPECT_TRUE(now.main.empty());
  EXPECT_EQ(now.season, std::vector{row("season_talisman_ability", 13)["season_desc"].text()});
  EXPECT_EQ(later.season, std::vector{row("season_talisman_ability", 13)["desc"].text() + "(未激活)"});
  ASSERT_EQ(now.skills.size(), 2u);
  EXPECT_EQ(now.skills[0].type, 3);
  // "7" has no second part after a bar, so its level is 0.
  EXPECT_EQ(now.skills[1].level, 0);
  EXPECT_EQ(getWashPropStr(2, 3), "防御+60");

  take(Json::parse(R"({"cfg_military_books_upgrade": [{"mb_upgrade_lv": 3, "value_add_rate": 2500}],
      "cfg_military_books_ability_value": [{"mb_ability_id": 1, "mb_ability_quality": 2, "mb_ability_value_type": 10, "value": 100}]})"));
  // The rate counts in ten-thousandths: 100 * (1 + 2500 / 10000) = 125.
  EXPECT_EQ(getMainPropertyString(Json::parse(R"({"main_ability_id": "1", "main_ability_quality": 2, "lv": 3})")), "【基础】攻击+125");
}

TEST_F(Lookups, ABookSkillNeedsItsHeroTroopAndOtherSkills) {
  take(Json::parse(R"({"cfg_military_books_ability": [
      {"mb_ability_id": 1, "mb_ability_quality": 1, "hid": 2000304}, {"mb_ability_id": 2, "mb_ability_quality": 1, "hid": 2000304, "female_hero": 3},
      {"mb_ability_id": 3, "mb_ability_quality": 1, "mb_ability_id_need": 9}, {"mb_ability_id": 4, "mb_ability_quality": 1, "mb_ability_id_need": 1},
      {"mb_ability_id": 5, "mb_ability_quality": 1, "mb_ability_id_need": 6}, {"mb_ability_id": 6, "mb_ability_quality": 1, "mb_ability_id_need": 5}]})"));
  const Json books = Json::parse(
      R"([{"extra": [{"extra_ability_id": 9}]}, {"extra": [{"extra_ability_id": 1}, {"extra_ability_id": 5}, {"extra_ability_id": 6}]}])");
  // Skill 1 is unlit because the hero is another one, skill 3 is lit because the other book
  // carries 9, and skill 4 is unlit because the skill it needs is there but unlit itself.
  const std::pair<int, bool> kCases[] = {{1, true}, {2, false}, {3, false}, {4, true}, {5, true}};   // 5 and 6 need each other
  for (const auto& [skill, unlit] : kCases) EXPECT_EQ(isBookSkillUnLight(2000001, skill, books), unlit) << skill;
  // With the right hero skill 1 is lit, and that lights skill 4 in turn.
  EXPECT_FALSE(isBookSkillUnLight(2000304, 4, books));
  EXPECT_FALSE(isBookSkillUnLight(2000001, 1, {}));
}

TEST_F(Lookups, TownsAndTheSidesOfABattle) {
  EXPECT_EQ(Spot::of(1250249).x, 250);
  EXPECT_EQ((Spot{101, 100}).area(), 5);
  EXPECT_EQ((Spot{250, 250}).area(), 12);
  EXPECT_FALSE(getNpcCastle({250, 251}, true)["is_exist"].flag());
  const Json log = translateLogHero(Json::parse(R"({"hero_info": [[{"h_id": "2000001"}, {"h_id": 5}]],
      "pInfo": {"a": {"t": 250, "t_param": 7}, "b": {"t": 213, "t_ex": 1, "lv": 2}, "c": {"t": 1, "n": "me"}, "d": {"t": 2000, "t_param": 1}}})"),
                                    false);
  // el counts from 1: the outer list has a single element, so this is the hero whose id came as
  // text.
  EXPECT_EQ(log["hero_info"].el(1).el(1)["name"].text(), "林破云");
  EXPECT_EQ(log["pInfo"]["a"]["n"].text(), "Lv.7 流寇");
  EXPECT_EQ(log["pInfo"]["b"]["n"].text(), "董卓军郭汜");
  EXPECT_EQ(log["pInfo"]["c"]["n"].text(), "me");
  // This type ends up with a single blank as its name, not with an empty text.
  EXPECT_EQ(log["pInfo"]["d"]["n"].text(), " ");
}

}  // namespace
