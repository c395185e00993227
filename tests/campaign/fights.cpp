// The campaign as the local game plays it: what a lord wins with what he has, and what that opens.
#include "engine/time.h"
#include "game/campaign/rules.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/commands/city/fields.h"
#include "server/purse.h"
#include "tests/stage.h"

namespace {

using server::itemText;

// These tests call the commands of the local game directly on a player of their own, without
// dialogs or a logged-in session. In an answer el(1) tells whether the command was accepted, 1 or
// 0, and el(2) holds the result, such as the log of a fight.
class CampaignFights : public Stage {
 protected:
  // The command has to be a known one, since what find returns is dereferenced at once. Its
  // changes stay in lord, so the order of the calls within a test matters.
  Json ask(const char* command, std::initializer_list<Json> arguments) { return (*server::Command::find(command))(lord, Json::array(arguments)); }
  bool hasField(int64_t pos) { return rows::find(fields(lord), "building_pos", pos)["is_unlock"].flag(); }

  server::Player lord{1, "new"};
};

TEST_F(CampaignFights, ANewLordWinsTheFirstChapter) {
  Json buildings = lord.world["buildings"];
  buildings.set("10", 3);                                  // the palace that opens the fields
  lord.world.set("buildings", buildings);
  lord.world.set("heroes", Json::parse(R"([{"h_id": 25, "h_lv": 1, "enable": 1}, {"h_id": 2000038, "h_lv": 1, "enable": 1}])"));
  EXPECT_EQ(ask("atkMission", {2, "25,2000038"}).el(1).whole(), 0) << "one after the other";
  EXPECT_EQ(ask("atkMission", {1, "25,2000039"}).el(1).whole(), 0) << "with heroes of his own";

  std::string pushed;
  lord.line = [&pushed](int, std::string_view text) { pushed += text; };
  for (int mission = 1; mission <= 6; ++mission) {
    // The field is looked at before the fight of this round, so "mission > 3" means that the
    // victory in mission 3 has opened it.
    EXPECT_EQ(hasField(105), mission > 3);
    const Json log = ask("atkMission", {mission, "25,2000038"}).el(2);
    EXPECT_EQ(log["win"].whole(), 1) << mission;
    EXPECT_GE(log["star"].whole(), 1);
  }
  EXPECT_TRUE(hasField(205));
  for (const char* const field : {"105", "205"}) EXPECT_NE(pushed.find(field), std::string::npos) << "he is told of " << field;
  // Five missions cost 5 each and the sixth costs 10, which leaves 65 of 100. The two refused
  // attacks at the start have cost nothing.
  EXPECT_EQ(held(lord, STAMINA), 100 - 5 * 5 - 10);
  EXPECT_GE(lord.data("getPlayerInfo")["ulevel"].whole(), 5);
  EXPECT_GE(rows::find(lord.world["heroes"], "h_id", 25)["h_lv"].whole(), 5);
  const Json progress = ask("getMissionInfo", {});
  // The umid is the next mission to be won, so six victories leave it at 7.
  EXPECT_EQ(progress.el(2)["umid"].whole(), 7);
  EXPECT_GE(rows::find(progress.el(3), "mid", 6)["star"].whole(), 1);

  // A second player is built from what the first one keeps, which shows that progress and stars
  // are part of it.
  const server::Player later(1, "new", lord.kept());       // after the program has ended
  EXPECT_EQ(later.data("getPlayerInfo")["mission"]["umid"].whole(), 7);
  EXPECT_TRUE(later.world["missionStars"] == lord.world["missionStars"]);

  Json tired = rows::find(lord.world["heroes"], "h_id", 25);
  tired.set("wounded", 90);
  // He is now the lord's one hero, so nobody else can win the fight for him. A defeat leaves umid
  // at 7.
  lord.world.set("heroes", Json::array({tired}));
  const Json lost = ask("atkMission", {7, "25"}).el(2);
  EXPECT_EQ(lost["win"].whole(), 0);
  EXPECT_EQ(ask("getMissionInfo", {}).el(2)["umid"].whole(), 7);
}

TEST_F(CampaignFights, EachVictoryPaysWhatItsMissionPromises) {
  constexpr int kPlans = 10001, kEnd = 6;
  lord.world.set("heroes", Json::parse(R"([{"h_id": 25, "h_lv": 60, "enable": 1}])"));
  // Brings the rows of an answer into the text form "id|count", joined by commas. A row with e_id
  // counts by that value, and a row with h_id by the difference of its two experience values: a
  // bexp of 100 and an aexp of 151 give 51.
  const auto told = [](const Json& rows) {
    std::string all;
    for (const Json& row : rows) {
      const Json count = row["count"], learned = count["aexp"].whole() - count["bexp"].whole();
      addField(all, itemText(row["itemid"].as<int>(), (count["e_id"] ? count["e_id"] : count["h_id"] ? learned : count).whole()));
    }
    return all;
  };
  // Builds the same text from the rules. The two are compared as strings, so the order counts as
  // well: the heroes' experience has to follow right after the lord's.
  const auto promised = [](int mission, bool first, int64_t times = 1) {
    std::string all;
    for (const Item& item : Mission::of(mission).reward(first)) {
      addField(all, itemText(item.id, item.count * times));
      if (item.id == LORD_EXP) addField(all, itemText(HERO_EXP, item.count * times));     // he learns as much
    }
    return all;
  };
  // Missions of the chapters are listed in part 3 of the answer, those fought through
  // atkMissionResPiece in part 4.
  const auto stars = [&](int mission, int part) { return rows::find(ask("getMissionInfo", {}).el(part), "mid", mission)["star"]; };
  for (int mission = 1; mission <= kEnd; ++mission) {
    // A sweep is refused as long as the mission has not been won, and this has to be asked before
    // the attack below wins it.
    EXPECT_EQ(ask("swapMission", {mission, "25", 1}).el(1), Json(0)) << mission;
    const int64_t silver = held(lord, SILVER);
    const Json won = ask("atkMission", {mission, "25"}).el(2)["rob_info"];
    EXPECT_EQ(told(won), promised(mission, true)) << mission;
    // What the answer reports has to be what the purse received, so silver is taken down just
    // before the fight.
    EXPECT_EQ(held(lord, SILVER) - silver, rows::find(won, "itemid", SILVER)["count"].whole());
  }
  EXPECT_EQ(stars(kEnd, 3), Json(kMostStars));
  EXPECT_EQ(told(ask("atkMission", {kEnd, "25"}).el(2)["rob_info"]), promised(kEnd, false)) << "the first time is over";
  // Three sweeps come back as one sum, with the counts tripled, not as three lists.
  EXPECT_EQ(told(ask("swapMission", {kEnd, "25", 3}).el(2)["rob_info"]), promised(kEnd, false, 3));

  EXPECT_EQ(ask("atkMissionResPiece", {kPlans, "25"}).el(1), Json(0));   // what opens it lies far ahead
  lord.set("getPlayerInfo", "mission", Json::map({{"umid", 200}}));
  give(lord, itemText(STAMINA, 100));
  EXPECT_EQ(told(ask("atkMissionResPiece", {kPlans, "25"}).el(2)["rob_info"]), "11|204,12|204") << "who loses learns a tenth of what comes each time";
  // Level 200 wins with two stars and is paid as for a first victory, level 400 wins with the most
  // stars and is paid as for a repeated one. The sweep is still refused at the start of the second
  // round, so a victory with two stars is not enough for this lord.
  for (const auto& [level, reached] : {std::pair(200, 2), {400, kMostStars}}) {
    lord.change("heroes", "h_id", 25, [level](Json& hero) { hero.set("h_lv", level); });
    EXPECT_EQ(ask("swapMissionResPiece", {kPlans, "25", 1}).el(1), Json(0)) << level;
    EXPECT_EQ(told(ask("atkMissionResPiece", {kPlans, "25"}).el(2)["rob_info"]), promised(kPlans, reached == 2)) << level;
    EXPECT_EQ(stars(kPlans, 4), Json(reached));
  }
  const int64_t stamina = held(lord, STAMINA);
  const Json swept = ask("swapMissionResPiece", {kPlans, "25", 2}).el(2);
  // Here the sweeps are reported one by one, with one piece each, at 5 stamina a sweep.
  EXPECT_EQ(told(swept["respieceinfo"].el(1)) + ' ' + told(swept["respieceinfo"].el(2)), "30001|1 30001|1");
  EXPECT_EQ(held(lord, STAMINA), stamina - 10);
}

TEST_F(CampaignFights, WhatIsPaidForOutlastsTheDay) {
  constexpr int kTimber = 60008, kArmoury = 70019, kDay = 86400;
  lord.set("getPlayerInfo", "mission", Json::map({{"umid", 20}}));
  give(lord, "10|1000");
  const int64_t count = ConfigData::row("mission", kTimber)["m_get_count"].whole();
  EXPECT_EQ(ask("openMissionRes", {kTimber}).el(1), Json(1));
  EXPECT_EQ(ask("atkMissionRes", {kTimber}).el(1), Json(1));
  // A request follows each day, so that the local game meets the change of day twice, not one leap
  // of two days.
  for (int days = 0; days < 2; ++days) Time::advance(kDay), ask("getMissionInfo", {});
  // One attack was used before the days passed, so count - 1 are left of the same opening. The
  // next one is refused, as no new opening has been paid for.
  for (int64_t left = count - 1; left > 0; --left) EXPECT_EQ(ask("atkMissionRes", {kTimber}).el(1), Json(1)) << left;
  EXPECT_EQ(ask("atkMissionRes", {kTimber}).el(1), Json(0));

  const Json armoury = ConfigData::row("mission", kArmoury);
  const auto raids = [&](int64_t times) {
    for (int64_t left = times; left > 0; --left) EXPECT_EQ(ask("atkMissionEquip", {kArmoury}).el(1), Json(1)) << left;
  };
  EXPECT_EQ(ask("openMissionEquip", {kArmoury}).el(1), Json(1));
  raids(1);
  for (int days = 0; days < 2; ++days) Time::advance(kDay), ask("getMissionInfo", {});
  raids(armoury["max_atk_cell"].whole() - 1);
  // The opening of two days ago does not count against today's. With a max_open of 3 and a
  // max_atk_cell of 4, three more openings with twelve raids would follow before the refusal.
  for (int64_t today = armoury["max_open"].whole(); today > 0; --today) {
    EXPECT_EQ(ask("openMissionEquip", {kArmoury}).el(1), Json(1)) << today;
    raids(armoury["max_atk_cell"].whole());
  }
  EXPECT_EQ(ask("openMissionEquip", {kArmoury}).el(1), Json(0));
}

}  // namespace
