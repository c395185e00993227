// What is known of the player: how it is loaded, fetched and pushed, and that nothing of it outlives his session.
#include "engine/time.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/net/pushes.h"
#include "game/platform/config.h"
#include "game/platform/user.h"
#include "game/player/activity.h"
#include "game/player/building.h"
#include "game/player/command_pool.h"
#include "game/player/digging.h"
#include "game/player/getters.h"
#include "game/player/hero_operate.h"
#include "game/player/kept.h"
#include "game/player/local_cache.h"
#include "game/player/lord.h"
#include "game/player/monster_loot.h"
#include "game/player/player_events.h"
#include "game/player/player_ids.h"
#include "game/player/portraits.h"
#include "game/player/refetch.h"
#include "game/player/resources.h"
#include "game/player/session_loading.h"
#include "game/player/stamina.h"
#include "game/player/switches.h"
#include "game/player/translation.h"
#include "game/player/vip.h"
#include "tests/stage.h"

namespace {

// Drives the player's data through a staged server: answer() sets what a command replies, pass()
// lets time run, and the expectations read what kept() and the getters then hold. Tests that need
// known numbers call load(), which answers with this bundle; the others take what the stage's own
// local game says. Numbers stand here as text in places ("62", "900", "10"), so reading them
// exercises the conversion too. The order within a test matters: an answer must be set before the
// question goes out, and time must pass before its effect can be seen.
const Json kBundle = Json::parse(R"({
  "player_info": [1, {"castle_id": 1250262, "ulevel": "62", "uname": "诸葛", "ustate": 2, "uchief": 3, "ugold": "900", "uface": 40, "vip": 5,
                      "mission": {"umid": 12}, "u_tili": 30, "u_tili_buy_count": 1, "u_tili_buy_need_gold": 50, "u_tili_left_ts": 300, "server_time": 1700000100,
                      "raw_time_zone_offset": 28800000}],
  "friend_apply": [1, 2],
  "resource": [1, {"num_coin": 100, "num_wood": "200", "num_food": 300, "num_metal": 400}],
  "building": [1, [{"building_pos": 10, "building_type": 10, "building_level": 9}, {"building_pos": 20, "building_type": 20, "building_level": 0}]],
  "building_lvup": [1, [10]],
  "building_res": [1, [{"building_pos": 102, "building_type": 1, "building_level": 3, "get": 70, "r_story": 80}]],
  "building_team": [1, []], "building_running": [1, [{"type": "camp_1", "pos": 21}]],
  "soldiers": [1, [{"stype": 21, "scount": 500}], []],
  "mail": [1, []],
  "task": [1, [{"tid": 1, "gtype": 1}, {"tid": 2, "gtype": "10"}]],
  "state_build": [1, {"lv": 4}, 0], "state_rank": [1, {}, 0, 0, 0],
  "buff_svc": [1, {}], "buff_user": [1, []], "militaryBuff_user": [1, []], "munitionBuff_user": [1, []], "tech": [1, [{"tid": 5101}]],
  "server": [1, {"cdkeyOpen": 1, "rankOpen": "1", "chargeDiscountOpen": 0}],
  "act": [1, [{"aid": 103}], [{"aid": 139, "startts": 1700000050}, {"aid": 145, "startts": 1800000000}]],
  "user_func": [1, []], "user_photo": [1, [{"uphoto": 15}], [{"photo": 15, "quality": 4, "note": "孔明"}]],
  "map_step": [1, "50", 0, 1, {}]
})");

// Loads kBundle, or a changed copy, through the same Uinfo::init the game uses. The player's own
// part is also set as the answer to getPlayerInfo, so a later question for him alone agrees with
// the bundle. If loading has not finished after 0.3 seconds the expectation fails here, before a
// test reads half-filled data.
class PlayerState : public Stage {
 protected:
  void load(const Json& bundle = kBundle) {
    answer("getUserLoadingInfo", Json::array({1, bundle}));
    answer("getPlayerInfo", bundle["player_info"]);
    bool finished = false;
    Uinfo::init([](int, const std::string&) {}, [&] { finished = true; });
    pass(0.3);
    EXPECT_TRUE(finished);
  }
};

// The refusal stays unseen while loading still tries again: nothing is said after 1.5 seconds, and
// the text is on screen by 4.5 seconds, when the question has gone out three times. The button
// then runs what Leaves was given, so that object has to live until the end of the test.
TEST_F(PlayerState, WhoIsAlwaysRefusedHearsWhyAndCanLeave) {
  bool hasLeft = false;
  const Leaves way{[&] { hasLeft = true; }};
  answer("getUserLoadingInfo", refuse("数据已冻结"));
  Uinfo::init([](int, const std::string&) {}, [] {});
  pass(1.5);
  EXPECT_FALSE(says("数据已冻结"));
  pass(3);
  EXPECT_TRUE(says("数据已冻结"));
  EXPECT_EQ(times("getUserLoadingInfo"), 3);
  tap("btn1");
  pass(0.1);
  EXPECT_TRUE(hasLeft);
}

// Starts with a refusal and swaps in the good answer after half a second, so finishing at all
// proves that loading asks again by itself.
TEST_F(PlayerState, IsThereWhenTheGameIsEntered) {
  answer("getPlayerInfo", kBundle["player_info"]);
  std::vector<int> percents;
  answer("getUserLoadingInfo", Json::array({0, "服务器维护中"}));
  Uinfo::init([&](int percent, const std::string&) { percents.push_back(percent); }, [&] { percents.push_back(100); });
  pass(0.5);
  answer("getUserLoadingInfo", Json::array({1, kBundle}));   // a refusal is no end
  pass(2);
  // The progress goes back to 5 for the second attempt. The 100 is added by the finishing
  // callback, so its place at the end shows that finishing comes after the progress reports.
  EXPECT_EQ(percents, (std::vector{5, 5, 20, 30, 100}));
  EXPECT_EQ(times("checkGuideFinished"), 3);

  EXPECT_EQ(Uinfo::getPlayerLv(), 62);
  // The bundle's umid is 12, and what comes back is one less.
  EXPECT_EQ(Uinfo::getMissionId(), 11);
  EXPECT_TRUE(Uinfo::isPlayerHigher());
  EXPECT_EQ(getItemNum(GOLD), 900);
  EXPECT_EQ(getItemNum(WOOD), 200);
  EXPECT_EQ(getItemNum(STAMINA), 30);
  EXPECT_EQ(Uinfo::getBuildingLvByType(BuildingType::PALACE), 9);
  EXPECT_FALSE(Uinfo::hasBuilding(BuildingType::HEROSTAR));
  EXPECT_EQ(Uinfo::getBinfoByPos(102)["building_level"].whole(), 3);
  // The two tasks are parted by gtype: number 1 stays among the tasks, and number 2, whose gtype
  // is the text "10", lands among the world missions.
  EXPECT_EQ(kept(InfoType::TASK).size(), 1);
  EXPECT_EQ(kept(InfoType::WORLD_MISSION).el(1)["tid"].whole(), 2);
  EXPECT_TRUE(Uinfo::checkActIsOpen(103));
  // Activity 139 starts at 1700000050, fifty seconds before the server_time of 1700000100 in the
  // same bundle. Whether it is open therefore depends on the server's clock having been taken
  // over.
  EXPECT_TRUE(Uinfo::checkActIsOpen(139));
  EXPECT_FALSE(Uinfo::checkActIsOpen(145));                // announced, for later
  EXPECT_EQ(Uinfo::getPortrait(15)["note"].text(), "孔明");
  const Uinfo::Switches& open = Uinfo::FUNCTION_ENABLE();
  EXPECT_TRUE(open.CDKEY && open.BOARD && open.CAPITAL_OPEN && !open.CHARGE_DISCOUNT);
  // 28800000 milliseconds are 8 hours.
  EXPECT_EQ(Uinfo::getSvcTimeZone(), 8);
}

// No answer is set here, so the content comes from the stage's local game. The checks ask for more
// than zero or some lower bound instead of exact numbers, which lets that game's data change
// without breaking them.
TEST_F(PlayerState, ComesFromTheLocalGame) {
  bool finished = false;
  Uinfo::init([](int, const std::string&) {}, [&] { finished = true; });
  pass(1);
  EXPECT_TRUE(finished);
  EXPECT_GT(Uinfo::getPlayerLv(), 100);
  EXPECT_GT(Uinfo::getBuildingLvByType(BuildingType::PALACE), 20);
  for (const int item : {int(GOLD), int(IRON), int(STAMINA), int(PRESTIGE), 11005}) EXPECT_GT(getItemNum(item), 0) << item;
  for (const InfoType::Id type :
       {InfoType::HERO, InfoType::DOWN_HERO, InfoType::RES_HERO, InfoType::DEFEND_HERO, InfoType::BAG, InfoType::CAP_ITEM, InfoType::EQUIP,
        InfoType::HERO_BOOK, InfoType::HERO_STAR, InfoType::FEMALE_HERO, InfoType::SOLDIERS, InfoType::TASK, InfoType::STATE, InfoType::ACTIVITY,
        InfoType::TECH, InfoType::BUILDING_TEAM, InfoType::WEAPON, InfoType::PHOTO_EX})
    EXPECT_GT(kept(type).size(), 0) << type.name;
  // The log would carry this phrase if something were used that has no description; the offending
  // line is printed with the failure.
  for (const std::string& line : takeLog()) EXPECT_EQ(line.find("nobody has described"), std::string::npos) << line;
}

// Every value of the bundle in turn is something else than it should be.
void spoil(const Json& good, const Json& bad, const std::function<Json(Json)>& whole, const std::function<void(const Json&)>& check) {
  check(whole(bad));
  for (const std::string& field : good.fields()) {
    const auto around = [&](Json inner) {
      // A fresh copy for each replacement; changing good itself would leave earlier damage in the
      // later bundles.
      Json all = good;
      all.set(field, std::move(inner));
      return whole(all);
    };
    spoil(good[field], bad, around, check);
  }
}

// Within the loops nothing is compared: the calls have to get through whatever they are given. The
// ten bad values cover nothing, negative and huge numbers, text full of separators, empty and
// oddly nested containers, and a truth value.
TEST_F(PlayerState, BearsWrongTypesEverywhere) {
  load();
  for (const char* bad : {"null", "-1", "1e300", "\"x,|;\"", "[]", "{}", "[[1],{\"a\":[]}]", "[1,[1,\"2\"],[3]]", "{\"7\":{\"7\":7}}", "true"}) {
    spoil(
        kBundle, Json::parse(bad), [](Json all) { return all; },
        [&](const Json& bundle) {
          // The bundle is handed over directly, without the loading sequence, since this runs once
          // for each place in the bundle and for each bad value.
          takeBundle(Json::array({1, bundle}), {});
          // Reading belongs to the trial as much as taking in: a wrong value may be stored without
          // complaint and do harm only when a getter or a change works on it.
          getItemNum(GOLD), getItemNum(SILVER), getItemNum(STAMINA);
          Uinfo::getMissionId(), Uinfo::getBinfoByPos(102), Uinfo::checkActIsOpen(139);
          PropertyInfo::gainAllResBuilding(), PropertyInfo::setBuildingLvByType(10, 4), Uinfo::setGold(5, Uinfo::Cost), Uinfo::getPortrait(15);
        });
    // Pushes arrive by another way than the bundle, so each of these tags gets the same bad value
    // as its whole content.
    for (const int tag : {14, 16, 21, 32, 33, 37, 38, 40, 43, 49, 52, 54, 57, 61, 71, 81, 90, 105, 401, 521, 531, 601, 1652})
      server.push(tag, Json::parse(bad));
    pass(0.5);
    takeErrors();                                          // a push that carries nothing is one
    User::clear();
  }
  // A spoiled server_time may have moved the clock, and the activities and timers of the next load
  // are measured by it.
  setServerTimeOffset(0);
  load();                                                  // and the next right one heals all
  // The loop has also called setGold and set a building of type 10 to level 4, so 900 and 9 show
  // that a right bundle replaces those changes as well.
  EXPECT_EQ(getItemNum(GOLD), 900);
  EXPECT_EQ(Uinfo::getBuildingLvByType(BuildingType::PALACE), 9);
}

// The answer counts its own askings in the building level, and note() writes who was told, a "!"
// for failure and the level seen then. "b2" thus reads: b was told of success and saw the second
// answer.
TEST_F(PlayerState, IsFetchedOnceForAllWhoAskAndOnceMoreForThoseWhoCameMeanwhile) {
  int level = 0;
  answer("getBuildingInfo",
         [&](const Json&) { return Json::array({1, Json::array({Json::map({{"building_type", 10}, {"building_level", ++level}})})}); });
  std::string told;
  const auto note = [&](const char* who) {
    return [&told, who](bool ok) { told += fmt::format("{}{}{} ", who, ok ? "" : "!", Uinfo::getBuildingLvByType(10)); };
  };
  refetch(session(), {InfoType::BUILDING}, note("a"));
  refetch(session(), {InfoType::BUILDING}, note("too"));
  // Lets the first question go out. Without this step, b would join a and too, and a second
  // question would not be needed.
  pass(kUpdate);
  // A thousand askers share the one further question with b; the count of two below would betray
  // any that asked for himself.
  for (int i = 0; i < 1000; ++i) refetch(session(), {InfoType::BUILDING});
  refetch(session(), {InfoType::BUILDING}, note("b"));     // what changed since the first question is in the second answer
  {
    const Scope closed;
    Scope screen;
    // The inner scope ends before the answer comes, so "gone" must not appear in what was told: a
    // callback may not outlive the screen it belongs to.
    refetch(screen, {InfoType::BUILDING}, note("gone"));
  }
  pass(0.2);
  EXPECT_EQ(told, "a1 too1 b2 ");
  EXPECT_EQ(times("getBuildingInfo"), 2);

  answer("getWeaponInfo", Json::array({0, "no"}));
  changing(InfoType::WEAPON) = "old";
  // One of the two is refused. The callback hears failure for the whole, yet the building level
  // has risen to 3, so the part that succeeded is kept.
  refetch(session(), {InfoType::WEAPON, InfoType::BUILDING}, note("c"));
  pass(0.1);
  EXPECT_EQ(told, "a1 too1 b2 c!3 ");
  EXPECT_EQ(kept(InfoType::WEAPON).text(), "old");         // a refusal changes nothing

  answer("getBagInfo", refuse("背包已封"));
  const int before = times("getUserSeasonTalisman");
  refetch(session(), {InfoType::SEASONTREASURE, InfoType::BAG}, note("d"));
  pass(0.2);
  EXPECT_TRUE(says("背包已封"));
  // The level is still 3 because buildings were not among the things asked for this time.
  EXPECT_EQ(told, "a1 too1 b2 c!3 d!3 ");
  EXPECT_EQ(times("getUserSeasonTalisman"), before) << "of treasures nothing more is asked";
  EXPECT_EQ(times("getUserEquip"), 1);
}

// Each push meets the bundle's numbers, so the results can be worked out from there: wood 200,
// food 300, iron 400.
TEST_F(PlayerState, FollowsPushes) {
  load();
  int told = 0;
  session().on(EventName::RESOURCE_INFO_UPDATED, [&](const Json&) { ++told; });
  const auto dispatch = [](Event event) { EventCenter::dispatchEvent(event); };
  // The amounts are added in the order coin, wood, food, iron, and halves are rounded away from
  // zero: 300 + 3 is 303 and 400 - 3 is 397. Wood goes to 200 - 500 = -300 and is not held at
  // zero. Of the five numbers sent, four lead to an event.
  push(14, "0,-500,2.5,-2.5,9");                           // resources: more or less
  EXPECT_EQ(told, 4);
  EXPECT_EQ(getItemNum(WOOD), -300);
  EXPECT_EQ(getItemNum(FOOD), 303);
  EXPECT_EQ(getItemNum(IRON), 397);
  // Here the numbers replace what was there, and one event tells of them together.
  push(49, "1,2,3,4,5");                                   // what there is
  EXPECT_EQ(told, 5);
  EXPECT_EQ(getItemNum(IRON), 4);
  push(40, "123456");
  EXPECT_EQ(kept(InfoType::PLAYER)["upower"].whole(), 123456);
  push(33, R"([{"type":1}])");
  push(33, "{broken");                                     // changes nothing
  EXPECT_EQ(kept(InfoType::BUFF_USER).size(), 1);
  push(105, "1,2,0,1,7");
  EXPECT_EQ(Uinfo::getPchief(), 1);
  EXPECT_EQ(kept(InfoType::STATEINDEPENDENCE)["guide_step"].whole(), 7);

  const int asked = times("getHeros");
  dispatch(EventName::HERO_BACK);
  // The second event comes before any time has passed. Both are served by one round of three
  // questions; separate rounds would make six.
  dispatch(EventName::HERO_BACK);
  pass(0.2);
  EXPECT_EQ(times("getHeros"), asked + 3);                 // on duty, in the treasury and free
}

// Puts a single guard in place whose time is already due, then ticks the world clock and counts
// how often the server is asked.
TEST_F(PlayerState, FillsTheGuardsUpWhenTheServerHasSaid) {
  Uinfo::init([](int, const std::string&) {}, [] {});
  pass(1);
  changing(InfoType::DEFEND_HERO) = Json::array({Json::map({{"h_id", 7}})});
  changing(InfoType::DEFEND_INFO) = Json::map({{"ts", getSvcTime()}});
  // The tick goes out before the second passes, so an answer to it has arrived when the next tick
  // comes. The result is the count since the test began, not of this wait alone.
  const auto wait = [&](int seconds) {
    for (; seconds > 0; --seconds, pass(1)) EventCenter::dispatchEvent(EventName::WORLD_TIME_CLICK);
    return times("updateHeroWallDefendInfo");
  };
  answer("updateHeroWallDefendInfo", refuse(""));
  EXPECT_EQ(wait(5), 2);                                   // less and less often
  answer("updateHeroWallDefendInfo", Json::parse(R"([1, {"ts": 0}, [{"h_id": "7", "blood": 90}]])"));
  // Twenty ticks bring just one more question: once the server has answered, the asking ends.
  EXPECT_EQ(wait(20), 3);
  // The answer gives the guard's number as the text "7" and the kept row has the number 7; they
  // are matched all the same, and the blood is put under defend_info.
  EXPECT_EQ(kept(InfoType::DEFEND_HERO).el(1)["defend_info"]["blood"].whole(), 90);
  EXPECT_EQ(HeroOperate::getHeroByHid(7).soldiers(), 90);
}

// Works with the guards of the local game, so the test depends on one of them being wounded at the
// start.
TEST_F(PlayerState, GuardsGetTheirSoldiersBackForFood) {
  Uinfo::init([](int, const std::string&) {}, [] {});
  pass(1);
  const int wounded = HeroOperate::getAddingHero();
  const int64_t food = getItemNum(FOOD);
  // Zero means that no guard needs filling. The test stops here in that case, because what follows
  // looks up a guard by this number.
  ASSERT_GT(wounded, 0);
  // Jumps straight to the moment when filling is due, in place of ticking through the whole wait.
  Time::advance(static_cast<double>(kept(InfoType::DEFEND_INFO)["ts"].whole() - getSvcTime()));
  for (int second = 0; second < 3; ++second, pass(1)) EventCenter::dispatchEvent(EventName::WORLD_TIME_CLICK);
  EXPECT_EQ(HeroOperate::getAddingHero(), 0);
  const Hero guard = HeroOperate::getHeroByHid(wounded);
  EXPECT_EQ(guard.row["defend_info"]["blood"].whole(), guard.maxSoldiers());
  EXPECT_EQ(getItemNum(FOOD), food - guard.row["defend_info"]["blood_food_cost"].whole());
}

// Tries the two ways in which old data could come back after the session has ended: an answer
// still on its way, and a push event.
TEST_F(PlayerState, EndsWithTheSession) {
  load();
  answer("getWeaponInfo", Json::array({1, "theirs"}));
  refetch(session(), {InfoType::WEAPON});                  // still under way when he leaves
  renewSession();
  // Long enough for the late weapon answer to arrive. Without this wait the emptiness below would
  // prove nothing about it.
  pass(0.5);
  // The earlier push test shows that such a value ends up in the player's data; now there is no
  // player to take it.
  EventCenter::dispatchEvent(EventName::PUSH_ZHANLI, "5");
  for (const InfoType::Id type :
       {InfoType::PLAYER, InfoType::WEAPON, InfoType::RESOURCE, InfoType::BUILDING, InfoType::TASK, InfoType::SOLDIERS, InfoType::ACTIVITY})
    EXPECT_FALSE(kept(type)) << type.name;
  EXPECT_EQ(getItemNum(STAMINA), 0);
  EXPECT_FALSE(Uinfo::FUNCTION_ENABLE().CDKEY);
}

// Item numbers lead to different stores, and getItemNum has to find the right one for each: plain
// items, gold, stamina and resources are all asked for here.
TEST_F(PlayerState, CountsItemsWhereTheyAreKept) {
  load();
  changing(InfoType::ITEM) = Json::map({{"11001", 5}, {"3", 8}});
  EXPECT_EQ(getItemNum(11001), 5);
  EXPECT_EQ(getItemNum(FOOD), 8);                          // an entry counts, whatever it is
  EXPECT_EQ(getItemNum(777), 0);
  answer("getItemCount", Json::array({1, "64"}));
  int64_t count = 0;
  for (const int item : {11001, int(GOLD), int(STAMINA), int(IRON), 777})
    Uinfo::getItemNumByServer(session(), item, [&](int64_t told) { count += told; });
  pass(0.1);
  // Each of the five callbacks hears 64, also the one for 777. That number is told but not kept,
  // so the sum of what is kept has four parts.
  EXPECT_EQ(count, 5 * 64);
  EXPECT_EQ(getItemNum(11001) + getItemNum(GOLD) + getItemNum(STAMINA) + getItemNum(IRON), 4 * 64);
  EXPECT_EQ(getItemNum(777), 0);
  Uinfo::setExtItemNum(ExtItems::SCORE, 0);
  // Taking away stops at zero: 8, then 8 - 5 = 3, then 3 - 5 gives 0 and not -2.
  for (const auto& [change, left] : {std::pair(8, 8), {-5, 3}, {-5, 0}}) {
    Uinfo::addExtItemNum(ExtItems::SCORE, change);
    EXPECT_EQ(Uinfo::getExtItemNum(ExtItems::SCORE), left);
  }
  PropertyInfo::gainOneResBuilding(102);
  // The building held 70 and 80; gathering has to empty both, since either one left over would be
  // offered again.
  EXPECT_EQ(Uinfo::getBinfoByPos(102)["get"].whole() + Uinfo::getBinfoByPos(102)["r_story"].whole(), 0);
  // Wood and iron both fall short of 5000 and 9000. The first one lacking in the order of the text
  // is named.
  EXPECT_EQ(PropertyInfo::findLackResItemId("1|100,2|5000,4|9000"), WOOD);

  answer(
      "getAllWildDropInfo",
      Json::parse(R"([1, [{"w_type": 201, "w_lv": 3, "drop": "1003,1001,1002", "certain_drop": "1002"}, {"w_type": 221, "w_lv": 1, "drop": ""}]])"));
  refetch(session(), {InfoType::MONST_LOOT});
  pass(0.1);
  std::string loot;
  // The drops come out sorted, with the certain one marked: 1003,1001,1002 turns into 1001 1002!
  // 1003. Levels 16 and 19 have no row in the answer and together yield 1, 2 and 15003. The empty
  // drop yields nothing, not an item 0.
  for (const auto& [type, level] : {std::pair(201, 3), {201, 16}, {201, 19}, {221, 1}})
    for (const Uinfo::Loot& each : Uinfo::getMonstLoot(type, level))
      loot += fmt::format("{}{} ", each.item, each.isCertain.value_or(false) ? "!" : "");
  EXPECT_EQ(loot, "1001 1002! 1003 1 2 15003 ");
}

// Before anything is fetched, the round already has a cost of 10. After the answer, round 2 costs
// 150 and the target is the number sent as task.
TEST_F(PlayerState, DigsAnywhereUntilTheServerNamesATarget) {
  EXPECT_EQ(Uinfo::getDigCost(Uinfo::getMyDig().round), 10);
  answer("getUserStateDinner", Json::parse(R"([1, 0, 0, 0, {"round": 2, "task": 1255262, "status": 0}])"));
  refetch(session(), {InfoType::MY_DIG});
  pass(0.1);
  EXPECT_EQ(Uinfo::getMyDig().target, 1255262);
  EXPECT_EQ(Uinfo::getDigCost(Uinfo::getMyDig().round), 150);
}

// The value of the technology counts in ten-thousandths: 2500 adds a quarter, so the 800 of the
// level 2 store become 1000.
TEST_F(PlayerState, KeepsMoreInALargerWarehouse) {
  load();
  ConfigData::take(
      Json::parse(R"({"cfg_lv_store": [{"store_lv": 2, "store_wood": 800}], "cfg_tech": [{"tid": 9001, "ttype": 31, "tlv": 1, "tvalue": 2500}]})"));
  // Added to the loaded buildings, whereas the technologies below are replaced as a whole.
  changing(InfoType::BUILDING).add(Json::map({{"building_type", 13}, {"building_level", 2}}));
  changing(InfoType::TECH) = Json::array({Json::map({{"tid", 9001}})});
  EXPECT_DOUBLE_EQ(PropertyInfo::getMaxResStore(WOOD), 1000);
}

TEST_F(PlayerState, TranslatesWhatOthersWrote) {
  std::string words;
  // Sends the asked text back in brackets, which shows both that the words went out as the first
  // argument and that the caller gets the server's version.
  answer("chatTranslate", [](const Json& asked) { return ok("<" + asked.el(1).text() + ">"); });
  doTranslate(session(), "hello", [&](const std::string& translated) { words = translated; });
  pass(0.1);
  EXPECT_EQ(words, "<hello>");
}

// The time a reply took is split in half, and the half is rounded up: a server 97 ahead after 3 on
// the way gives 97 + 2 = 99.
TEST_F(PlayerState, MeasuresTheClockOfTheServer) {
  const int64_t now = deviceTime();
  struct Case {
    int64_t server, way, offset;
  };
  // The cases build on each other. The last one passes a server time of 0, which is ignored, so
  // the -60 of the case before it remains.
  for (const auto& [server, way, offset] : {Case{now, 0, 0}, {now, 1, 1}, {now + 100, 2, 101}, {now + 97, 3, 99}, {now - 60, 0, -60}, {0, 0, -60}}) {
    Uinfo::setSvcTime(server, now - way);
    EXPECT_EQ(getSvcTime() - now, offset) << server - now << " after " << way;
  }
  // The offset is shared by whatever reads the server's time, so it is put back.
  setServerTimeOffset(0);
}

// The bundle gives VIP 5, so being told 5 again is no rise, while the text "6" is one.
TEST_F(PlayerState, RisesInVip) {
  load();
  int rises = 0, updates = 0;
  session().on(EventName::VIP_UP, [&](const Json&) { ++rises; });
  session().on(EventName::BUILDING_TEAM_UPDATE, [&](const Json&) { ++updates; });
  Uinfo::setVip(Json::map({{"vip", 5}, {"vip_exp", 80}}));
  EXPECT_EQ(rises, 0);
  Uinfo::setVip(Json::map({{"vip", "6"}, {"vip_exp", 0}}));
  EXPECT_EQ(rises, 1);
  for (const int left : {100, 50}) Uinfo::setVipInfo(Json::map({{"vip", 6}, {"vip_left_ts", left}}));
  EXPECT_EQ(updates, 1);                                   // when his time begins, not while it runs
  // The time is running already, but the level differs from before, and that counts as a change
  // too.
  Uinfo::setVipInfo(Json::map({{"vip", 8}, {"vip_left_ts", 50}}));
  pass(0.5);
  EXPECT_EQ(updates, 2);
  EXPECT_TRUE(says("赠送VIP时间2天"));
}

TEST_F(PlayerState, BuysStamina) {
  load();
  answer("checkAct148IsOpen", Json::array({1, 1}));
  answer("buyUserTili", Json::parse(R"([1, {"u_tili": 130, "u_tili_buy_count": 2, "u_tili_left_ts": 300}, 50])"));
  // He has exactly 30, and exactly enough passes without a question. With 31 the call returns
  // false at once and the callback waits until the purchase is done.
  EXPECT_TRUE(PlayerInfo::checkTili(session(), 30));
  int bought = 0;
  EXPECT_FALSE(PlayerInfo::checkTili(session(), 31, [&] { ++bought; }));
  pass(0.5);
  EXPECT_TRUE(says("今日还可购买8/8次体力"));                       // VIP 5 gives 6, the activity 3 more, one is gone
  tap("btn_yes");
  pass(0.5);
  EXPECT_EQ(bought, 1);
  EXPECT_EQ(getItemNum(STAMINA), 130);
  // 900 less the price of 50.
  EXPECT_EQ(getItemNum(GOLD), 850);
}

TEST_F(PlayerState, TheFirstStaminaOfADayIsFree) {
  for (const char* offer : {"今日还可购买", "首次免费"}) {           // he has had some today
    // buyTili goes by what is kept of the player, so he is fetched anew on each of the two days
    // before the offer is opened.
    refetch(session(), {InfoType::PLAYER});
    pass(1);
    PlayerInfo::buyTili(session());
    pass(0.5);
    EXPECT_TRUE(says(offer));
    Time::advance(86400);
  }
}

TEST_F(PlayerState, IsRenewedWithEachDay) {
  enterCity();
  const auto bought = [] { return kept(InfoType::PLAYER)["u_tili_buy_count"].whole(); };
  EXPECT_EQ(bought(), 1);
  // Moves exactly to the server's next midnight, not the device's.
  Time::advance(static_cast<double>(Time::nextMidnight(getSvcTime()) - getSvcTime()));
  // The renewal need not come at the stroke of midnight; it has 25 seconds.
  pass(25);
  EXPECT_EQ(bought(), 0);
}

// Each answer carries a higher number than the last, so a repeated number means that nothing was
// asked. Both commands share the counter.
TEST_F(PlayerState, KeepsAnswersUntilTheyAreDirty) {
  int number = 0, told = 0;
  const auto count = [&](const Json&) { return Json::array({0, ++number}); };   // refusals are kept as well
  answer("getGoldShopSells", count);
  answer("getHeroSkinShopInfo", count);
  const auto get = [&](Cache::Id id) {
    // If no reply came, told would keep its old number, so the expected rises also prove that the
    // callback ran.
    LocalCache::safeGet(session(), id, [&](const Reply& reply) { told = reply.el(2).as<int>(); });
    pass(0.1);
    return told;
  };
  EXPECT_EQ(get(Cache::GOLD_SHOP_SELLS_OTHER), 1);
  EXPECT_EQ(get(Cache::GOLD_SHOP_SELLS_OTHER), 1);
  EXPECT_EQ(sent("getGoldShopSells"), Json::array({3}));
  LocalCache::setDirty(Cache::GOLD_SHOP_SELLS_OTHER);
  EXPECT_EQ(get(Cache::GOLD_SHOP_SELLS_OTHER), 2);
  EXPECT_EQ(get(Cache::GOLD_SHOP_SELLS_SKIN), 3);
  EXPECT_EQ(get(Cache::GOLD_SHOP_SELLS_SKIN), 4);          // always asked anew
  // Reads what is kept without asking: still 4, although safeGet would fetch this one again.
  EXPECT_EQ(LocalCache::get(Cache::GOLD_SHOP_SELLS_SKIN).el(2).whole(), 4);
}

// Each note is the number of "a" sent followed by the number of "b". "10 21 31 31" reads: the
// first goes out at once, two more within the next two seconds, the last after that, and then
// nothing is left.
TEST_F(PlayerState, SpreadsCommandsOverTime) {
  std::string sendings;
  const auto note = [&] { sendings += fmt::format("{}{} ", times("a"), times("b")); };
  for (const char* command : {"a", "a", "b", "a"}) CommandPool::addCommand(Request(command));
  for (int i = 0; i < 4; ++i, note()) pass(i ? 2 : 0.5);
  CommandPool::addCommand(Request("b"));                   // goes at once again
  pass(0.5);
  note();
  EXPECT_EQ(sendings, "10 21 31 31 32 ");
}

TEST_F(PlayerState, RemembersTheSwitchesOfTheDevice) {
  using User::Switch;
  EXPECT_FALSE(User::isEnabled(Switch::NightPush));
  EXPECT_TRUE(User::isEnabled(Switch::Tili));
  int played = 0;
  session().on(EventName::MUSIC_ENABLE, [&](const Json&) { played += User::isEnabled(Switch::Music); });
  // The handler adds 1 when it finds music on. The sum is 1 because setting what is already set
  // tells nobody, and the event for switching off adds 0.
  for (const bool on : {true, false, true, true}) User::setEnabled(Switch::Music, on);
  EXPECT_EQ(played, 1);
  User::setServerListMode(1);
  Config::GAME_SERVERLIST_MODE = 2;                        // the next run
  User::initFromLocal();
  // Reads the restored mode and puts 2 back in the same step, so that this setting does not leak
  // into other tests.
  EXPECT_EQ(std::exchange(Config::GAME_SERVERLIST_MODE, 2), 1);
  User::uid = 7;
  User::clear();
  EXPECT_EQ(User::uid, 0);
}

}  // namespace
