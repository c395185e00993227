// What the local game keeps of its players between runs.
#include <sys/resource.h>

#include <csignal>

#include "engine/log.h"
#include "engine/time.h"
#include "game/core/rows.h"
#include "game/world/land.h"
#include "server/changes.h"
#include "server/clock.h"
#include "server/commands/battle/fights.h"
#include "server/commands/city/fields.h"
#include "server/commands/world/lands.h"
#include "server/game_time.h"
#include "server/heroes.h"
#include "server/samples.h"
#include "server/seat.h"
#include "tests/server/kept_game.h"

namespace {

using namespace server;

// Changes players, saves, starts the game anew from the same folder and checks what came back. The
// usual path is enter, set, save, begin and enter again; a player held from before begin is the
// old object, so the tests fetch a new one to see what was read. Other tests cut, spoil or block
// the file, turn the device's clock back or run a second game beside the first. This string
// gathers what planned events did.
std::string told;
const Later home{"testHome", [](Player& player, const Json& march) { told += fmt::format("{}@{} ", march.text(), player.now() % 1000); }};

struct KeepingTest : KeptGame {};

}  // namespace

TEST_F(KeepingTest, PlayersComeBackAsTheyWere) {
  const std::shared_ptr<Player> before = enter("anna", "geheim");
  const int64_t uid = before->uid, protection = before->data("getPlayerInfo")["protect_ts"].whole();
  before->set("getPlayerInfo", "ustate", 3);
  // Due while no game runs: it is done after the next start, an hour late, yet with the time it
  // was due.
  home.at(*before, before->now() + 60, 7);
  before->everybody->world.set("bells", 25);
  enter("rich", "")->set("getPlayerInfo", "ugold", 5);
  game->save();
  // The password must not stand in the file as it was typed.
  EXPECT_EQ(folder.get("own/players.json").find("geheim"), std::string::npos);

  Time::advance(3600);
  begin();
  EXPECT_FALSE(enter("anna", "falsch"));
  EXPECT_FALSE(enter("anna", ""));
  const std::shared_ptr<Player> after = enter("anna", "geheim");
  ASSERT_TRUE(after);
  EXPECT_EQ(after->uid, uid);
  EXPECT_EQ(after->data("getPlayerInfo")["ustate"], Json(3));
  EXPECT_EQ(after->data("getPlayerInfo")["protect_ts"], Json(protection));        // his days don't begin anew
  EXPECT_EQ(after->everybody->world["bells"], Json(25));
  EXPECT_EQ(enter("rich", "")->data("getPlayerInfo")["ugold"], Json(5));
  EXPECT_EQ(told, "7@60 ");
}

TEST_F(KeepingTest, ANameAloneMakesNoLord) {
  // A login keeps the name and its password, but a lord with a number comes into being when he
  // enters.
  game->login({"anna", "geheim"});
  EXPECT_TRUE(game->everybody->there().empty());
  game->save();
  begin();
  const int64_t uid = enter("berta", "")->uid;             // perhaps the number that anna had
  game->save();
  begin();
  EXPECT_FALSE(enter("anna", "falsch"));
  EXPECT_NE(enter("anna", "geheim")->uid, uid);
}

TEST_F(KeepingTest, TheirTimeGoesOnWhenTheClockOfTheDeviceIsSetBack) {
  told.clear();
  home.at(*enter("anna", ""), gameTime() + 1200, 8);
  Time::advance(-86400);
  game->workOff();
  Time::advance(600);
  game->save();
  Time::advance(-86400);
  begin();
  enter("anna", "");
  // Of the 1200 seconds 600 have passed, although the device was set back twice.
  EXPECT_EQ(told, "");
  Time::advance(1200);
  game->workOff();
  EXPECT_EQ(told, "8@200 ");
}

TEST_F(KeepingTest, WhatWasWrittenWhenItWasKilledCountsForAllOrForNobody) {
  const auto gold = [&](const char* name) { return enter(name, "")->data("getPlayerInfo")["ugold"].whole(); };
  const auto keep = [&](int annas, int bertas) {
    enter("anna", "")->set("getPlayerInfo", "ugold", annas);
    enter("berta", "")->set("getPlayerInfo", "ugold", bertas);
    game->save();
    return folder.get("own/players.json");
  };
  // A save adds to the end of the file, so the length after the first one is where the second
  // begins.
  const size_t before = keep(100, 0).size();
  const std::string after = keep(40, 60);                  // a gift
  // The gold of both lords stands in one line, so a cut cannot keep the one and lose the other.
  ASSERT_EQ(std::ranges::count(after.substr(before), '\n'), 1);
  for (const size_t end : {before, before + 1, (before + after.size()) / 2, after.size() - 2, after.size() - 1, after.size()}) {
    SCOPED_TRACE(end);
    folder.put("own/players.json", after.substr(0, end));
    begin();
    // Without its newline the line is still complete, so size - 1 counts as there and size - 2
    // does not.
    const bool isThere = end >= after.size() - 1;
    EXPECT_EQ(gold("anna"), isThere ? 40 : 100);
    EXPECT_EQ(gold("berta"), isThere ? 60 : 0);
    game->save();                                          // behind what was cut off
    begin();
    EXPECT_EQ(gold("berta"), isThere ? 60 : 0);
  }
  // A last line cut short is passed over without the file being held for damaged.
  EXPECT_EQ(folder.get("own/players.json.damaged"), "");
}

TEST_F(KeepingTest, OldFightsAreWrittenOnce) {
  folder.put("own/players.json",
             R"({"roles": {"1001": {"changes": {"fights": [{"number": 7, "log": "blows", "brief": {"win": 1}}]}}}})");   // as once
  begin();
  const auto fightAndSave = [&](const char* kind) {
    const std::shared_ptr<Player> lord = enter("rich", "");
    keepFight(*lord, nextFight(*lord), Json::map({{"battle_type", kind}, {"roundInfos", "blows"}}));
    game->save();
  };
  for (int time = 0; time < 20; ++time) fightAndSave("city");            // one more than can be watched
  const auto fights = [&] { return enter("rich", "")->world["fights"]; };
  const int64_t count = fights().size();
  const size_t before = folder.get("own/players.json").size();
  enter("rich", "")->set("getPlayerInfo", "ugold", 5);
  game->save();
  // Searched from the old end of the file on: a change of gold must not write the blows of earlier
  // fights again.
  EXPECT_EQ(folder.get("own/players.json").find("blows", before), std::string::npos);
  for (const char* const kind : {"pve", "pve", "city"}) fightAndSave(kind);   // of the first two only the last number is kept, until the next
  const Json all = fights();
  // Three fights more, but the list grows by the city one alone.
  EXPECT_EQ(all.size(), count + 1);
  EXPECT_EQ(foughtBefore(*enter("rich", ""), 7)["win"], Json(1));
  begin();
  EXPECT_EQ(fights(), all);
}

TEST_F(KeepingTest, AFullDiskMayHaveRoomTheNextTime) {
  const auto anna = [&] { return enter("anna", ""); };
  // The game starts anew first, so the gold is read from the file and not from memory.
  const auto gold = [&] { return begin(), anna()->data("getPlayerInfo")["ugold"].whole(); };
  anna()->set("getPlayerInfo", "ugold", 1);
  game->save();
  rlimit room{};
  getrlimit(RLIMIT_FSIZE, &room);
  // Ten more bytes fit, far fewer than the diary needs. The hard limit stays as it was, because an
  // ordinary process could not raise it again.
  const rlimit none{folder.get("own/players.json").size() + 10, room.rlim_max};
  // By default this signal ends the process; when it is ignored, the write fails with an error
  // instead.
  const auto before = std::signal(SIGXFSZ, SIG_IGN);
  setrlimit(RLIMIT_FSIZE, &none);
  anna()->set("getPlayerInfo", "ugold", 2);
  anna()->world.set("diary", std::string(1000, 'a'));
  EXPECT_FALSE(game->save());
  setrlimit(RLIMIT_FSIZE, &room);
  std::signal(SIGXFSZ, before);
  const std::string full = folder.get("own/players.json");
  // What could not be written still counts as changed, so the same save can simply be tried again.
  EXPECT_TRUE(game->save());
  EXPECT_EQ(gold(), 2);
  folder.put("own/players.json", full);                    // if it had been killed before that
  // The stump of the failed save is passed over and the one before it counts.
  EXPECT_EQ(gold(), 1);
}

TEST_F(KeepingTest, TheirTimeIsThatOfTheDeviceAgainOnceItsClockIsMended) {
  const int64_t now = gameTime();
  const auto set = [now](int64_t later) { Time::freeze(static_cast<double>(now + later)); };
  set(-28800);
  EXPECT_EQ(gameTime(), now);
  Time::advance(60);
  EXPECT_EQ(gameTime(), now + 60);
  set(90);
  // Not 90 and eight hours: once the device has caught up with the game's time, the two are the
  // same again.
  EXPECT_EQ(gameTime(), now + 90);
}

TEST_F(KeepingTest, TheSecondGameOfAHomeFollowsTheFirst) {
  // One game at a time holds the seat; whoever fails to take it can still read from it the port
  // that the holder opened.
  auto first = std::make_unique<Seat>("running");
  EXPECT_TRUE(first->take());
  Seat second("running");
  EXPECT_FALSE(second.take());
  EXPECT_EQ(second.port(), 0);                             // it isn't ready yet
  first->open(21000);
  EXPECT_EQ(second.port(), 21000);
  first.reset();
  EXPECT_TRUE(second.take());
}

TEST_F(KeepingTest, ASecondGameWritesNothing) {
  const std::string before = folder.get("own/players.json");
  const std::unique_ptr<Accounts> second = another();
  second->login({"berta"});
  second->save();
  EXPECT_EQ(folder.get("own/players.json"), before);
}

TEST_F(KeepingTest, DamageAndOldFilesStopNobody) {
  // Cut off, of the wrong kind, empty, with wrong values under known keys, and with wrong kinds
  // inside a lord's changes.
  for (const char* content : {"{\"roles\": {\"1001\": {\"chan", "[]", "",
                              R"({"accounts": 5, "roles": {"": 1, "x": {}, "99999999999999999999": {}, "1001": {"changes": [1]}}, "everybody": "?"})",
                              R"({"roles": {"1001": {"changes": {"later": [{"at": 5, "what": "gone"}], "items": 7, "heroes": {"x": 1}}}}})"}) {
    SCOPED_TRACE(content);
    folder.put("own/players.json", content);
    begin();
    ASSERT_TRUE(enter("rich", ""));
    game->workOff();
    game->save();
  }
  enter("berta", "")->set("getPlayerInfo", "ugold", 7);
  game->save();
  std::string content = folder.get("own/players.json");
  // Five characters for five, so that just this record becomes unreadable and the rest keeps its
  // place.
  content.replace(content.find(R"({"roles":{"1001":)"), 5, "?????");
  folder.put("own/players.json", content);
  begin();                                                 // only who stands there begins anew
  EXPECT_EQ(enter("berta", "")->data("getPlayerInfo")["ugold"], Json(7));
  EXPECT_EQ(folder.get("own/players.json.damaged"), content);

  std::filesystem::remove(folder.path + "/own/players.json.damaged");
  folder.put("own/players.json.damaged/in the way", "");   // no copy can be made: so it isn't written over
  folder.put("own/players.json", "{\"roles\"");
  begin();
  enter("rich", "");
  game->save();
  EXPECT_EQ(folder.get("own/players.json"), "{\"roles\"");
}

TEST_F(KeepingTest, NamesAreThoseThatClientsLetHimGive) {
  const std::shared_ptr<Player> lord = enter("anna", "");
  const auto name = [&](const char* command, const Json& wanted) {
    // The first element of the answer is 1 if the name was accepted and 0 if not.
    return (*Command::find(command))(*lord, Json::array({wanted, 3, Json::array({1})})).el(1).whole();
  };
  for (const std::string& wanted : {std::string("a|5"), std::string("a\nb"), std::string("\u2060"), std::string(5000, 'a')})
    EXPECT_EQ(name("changeUserNameByNewUser", wanted), 0) << wanted;
  for (const char* const wanted :
       {"\u200b\u3000\u3164", "听\u200b雨", "听雨\u00a0", "系统", "系\u200b統", "国王", "國王", "king", "Governor", "大将军"})
    EXPECT_EQ(name("changeUserNameByNewUser", wanted), 0) << wanted;     // like nobody, like another lord, or like an office
  EXPECT_EQ(name("changeUserNameByNewUser", "林深见鹿"), 1);
  // The question carried a list among its values; the photo must still be a number.
  EXPECT_EQ(lord->data("getPlayerInfo")["uphoto"].kind(), Json::Kind::Whole);
  EXPECT_EQ(name("changeUserNameByNewUser", "海阔天空"), 0);                          // only the first one is free
}

TEST_F(KeepingTest, AbsurdNumbersAreHeldInBounds) {
  folder.put("own/players.json",
             R"({"roles": {"1001": {"changes": {)"
             R"("plots": [{"building_pos": 101, "building_type": 1, "building_level": 9000000000000000000, "is_unlock": 1}],)"
             R"("heroes": [{"h_id": 2000304, "h_lv": 9000000000000000000, "h_qua": 4e30, "h_atk_inc_v": -9000000000000000000, "enable": 1}]}}}})");
  begin();
  const std::shared_ptr<Player> lord = enter("rich", "");
  // The level is close to the largest 64-bit number, so a multiplication without bounds would
  // overflow and could come out negative.
  EXPECT_GT(fields(*lord).el(1)["r_story"].whole(), 0);
  EXPECT_GT(heroRecord(*lord, lord->world["heroes"].el(1))["h_blood_max"].whole(), 0);
}

TEST_F(KeepingTest, AbsurdQuestionsAreBorne) {
  const std::string deep = std::string(999, '[') + std::string(999, ']');                // as deep as a question can be
  // The limits of 64-bit numbers, plain, as text and in pairs, and then five deep lists.
  const std::string cases[] = {"[9223372036854775807, 9223372036854775807, 9223372036854775807]",
                               R"([1, "-9223372036854775808", "1|9223372036854775807,1|9223372036854775807"])",
                               fmt::format("[{0}, {0}, {0}, {0}, {0}]", deep)};
  const std::shared_ptr<Player> lord = enter("rich", "");
  for (const std::string& command : commandNames())
    for (const std::string& given : cases)                 // the sanitizers watch; a command may break off, and he is refused
      Errors::guarded(command, [&] { (*Command::find(command))(*lord, Json::parse(given)); });
  takeErrors();
  game->save();
  begin();
  EXPECT_EQ(folder.get("own/players.json.damaged"), "") << "what they left in his record can't be read again";
  // Whatever the commands wrote, his own number must be untouched.
  EXPECT_EQ(lord->data("getPlayerInfo")["uid"], Json(lord->uid));
}

TEST_F(KeepingTest, TownsKnowTheLordsOfOlderGames) {
  const std::shared_ptr<Player> player = enter("rich", "");
  const Json places = Realm{*player}.places();
  for (const auto& [type, name] : {std::pair{LandType::TOWN, "听雨"}, {LandType::FAMOUS, ""}}) {
    // A town that is already kept has a record of its own, so one without is looked for.
    const auto isNew = [&](const Json& place) { return Land{place}.type() == type && !keptTowns(*player)[place["castle_id"].text()]; };
    const auto place = std::ranges::find_if(places, isNew);
    ASSERT_NE(place, places.end());
    const Spot spot = Land{*place}.spot();
    // The record names its lord by number and under castle_name, but has no "lord"; reading the
    // place must supply it. A town keeps the castle_name, a famous place shows none.
    keepTown(*player, spot, Json::map({{"cqr_uid", 2003}, {"castle_name", "听雨"}}));
    const Json town = Realm{*player}.at(spot);
    EXPECT_EQ(town["lord"], Json("听雨"));
    EXPECT_EQ(town["castle_name"], Json(name));
  }
}

TEST(Changes, LieOverWhatIsNewInTheSample) {
  const Json sample = Json::parse(R"({"getA": [1, {"gold": 5, "level": 2, "old": 1}, [1, 2]], "items": {"7": 3, "8": 1}, "heroes": [1, 2]})");
  const Json world = Json::parse(R"({"getA": [1, {"gold": 9, "level": 2}, [1, 2]], "items": {"7": 3, "8": 0}, "heroes": [1], "own": {"x": []}})");
  const Json changes = changesOf(world, sample);
  // Under getA the list is compared by position: "2" holds what differs in the second element,
  // with null for the key that is gone. The list heroes is taken whole, and what is equal, like
  // item 7, is left out.
  EXPECT_EQ(changes, Json::parse(R"({"getA": {"2": {"gold": 9, "old": null}}, "items": {"8": 0}, "heroes": [1], "own": {"x": []}})"));
  EXPECT_EQ(withChanges(sample, changes), world);
  const Json next = Json::parse(R"({"getA": [1, {"gold": 5, "level": 3, "face": 1}, [3], 4], "items": {"7": 3, "9": 1}, "getB": [1]})");
  // Gold stays at the changed 9, while level 3, face and item 9 come from the new sample. Item 8
  // stays at 0 though the sample no longer has it.
  EXPECT_EQ(withChanges(next, changes), Json::parse(R"({"getA": [1, {"gold": 9, "level": 3, "face": 1}, [3], 4], "items": {"7": 3, "9": 1, "8": 0},
                                                        "getB": [1], "heroes": [1], "own": {"x": []}})"));
}
