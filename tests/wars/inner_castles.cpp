// The cities that states build up in an imperial season.
#include "server/commands/wars/inner_castles.h"

#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/core/time_text.h"
#include "game/items/items.h"
#include "game/player/hero_growth.h"
#include "game/player/hero_operate.h"
#include "game/player/player_ids.h"
#include "game/player/refetch.h"
#include "game/player/towns.h"
#include "game/shell/game_ui.h"
#include "game/state/state_info.h"
#include "game/ui/hold.h"
#include "game/ui/managers.h"
#include "game/wars/inner_castle.h"
#include "game/world/land_question.h"
#include "game/world/overlays.h"
#include "game/world/world.h"
#include "server/changes.h"
#include "server/commands/wars/built_cities.h"
#include "server/commands/wars/houses.h"
#include "server/commands/world/lands.h"
#include "server/states.h"
#include "tests/stage.h"

namespace {

// Plays through the work on a state's cities in a season: what may be done with them, how they
// rise, how one becomes the capital, and what their houses, signs, soldiers, rituals and names do.
// The fixture logs a lord in and brings him to his city; show() then opens a city's details from
// the map, and press() taps and lets the game run on for a moment. Where a test needs a change
// that the lord doesn't make himself, asPlayer() makes it in the local game, and the screens have
// to follow. Two tables check the offered work and the resting houses at a fixed time.
class InnerCastles : public Stage {
 protected:
  InnerCastles() {
    logIn("season");
    enterCity();
  }
  // Works from wherever the test is: it goes to the map if that isn't shown, and closes what is
  // open so that btn_detail belongs to the city jumped to. Calling it again opens the details
  // anew, which is how tests look at a city after a change.
  void show(Spot spot) {                                   // from the map
    if (GameUI::getCurUIName() != "MapModNext") GameUI::switchUI("MapModNext"), pass(0.5);
    DialogManager.closeAllDialog();                        // the season has been announced
    World::jump(spot, {}, World::Opens::Everything);
    pass(1);
    press("btn_detail");
  }
  // The 0.3 seconds give the local game time to answer, and the checks right after a press() rely
  // on that.
  template <class Part> void press(const Part& part) {
    tap(part);
    pass(0.3);
  }
};

TEST_F(InnerCastles, OfferWhatTheirStateMayDo) {
  using enum CastleWork;
  // Now is 100 and state 1 is the lord's own. Protection holds while protect_ts is later than now:
  // 101 means Wait even though his state attacks, 100 already means Attack, and 1 is a case of its
  // own that offers None. His own city offers Build at level 4. At level 5 it offers Capital if
  // the state has none or if this city is it, but Build if the capital lies elsewhere. The capital
  // with level 6 offers Build again.
  const struct {
    const char* land;
    int64_t capital;
    CastleWork work;
  } kCases[] = {
      {R"({"state_owner": 2})", 0, Attack},
      {R"({"state_owner": 2, "atk_state": "1"})", 0, Join},
      {R"({"state_owner": 2, "protect_ts": 101, "atk_state": "1"})", 0, Wait},
      {R"({"state_owner": 2, "protect_ts": 100})", 0, Attack},
      {R"({"state_owner": 2, "protect_ts": 1})", 0, None},
      {R"({"state_owner": 1, "lv": {"castle_lv": 4, "capital_lv": 0}})", 0, Build},
      {R"({"state_owner": 1, "lv": {"castle_lv": 5, "capital_lv": 0}})", 0, Capital},
      {R"({"state_owner": 1, "lv": {"castle_lv": 5, "capital_lv": 0}})", 1250290, Build},
      {R"({"state_owner": 1, "lv": {"castle_lv": 5, "capital_lv": 4}})", 1210210, Capital},
      {R"({"state_owner": 1, "lv": {"castle_lv": 6, "capital_lv": 2}})", 1210210, Build},
  };
  for (const auto& [land, capital, work] : kCases) {
    SCOPED_TRACE(land);
    Json row = Json::parse(land);
    for (const auto& [field, value] : {std::pair<const char*, Json>{"land_type", 5101}, {"castle_id", 1210210}, {"state", row["state_owner"]}})
      row.set(field, value);
    // The levels reach the city through Towns, so this has to come before workAt(). Rows with lv
    // replace what an earlier row has put there.
    if (row["lv"]) Towns::change(1210210, Json::map({{"new_inner_castle", row["lv"]}}));
    EXPECT_EQ(workAt(InnerCastle{{row}}, capital, 100), work);
  }
}

TEST(HousesOfCities, RestWhileTheyAreBuiltOrHaveServed) {
  // Now is 100. A house being rebuilt rests until alter_end_ts, so 120 gives a pause and 100 gives
  // none. Otherwise value holds the end of the effect and then the end of the cooldown: 110,130
  // rests until 110 while the effect lasts, 100,130,2 until 130 since the effect is over, and
  // 50,100 not at all. The single number 130 is no time to wait for.
  const struct {
    const char* house;
    std::string rests;
  } kCases[] = {
      {R"({"building_type": 10001, "alter": 11006, "alter_end_ts": 120, "value": "0"})", "建造中：{1} 120"},
      {R"({"building_type": 10001, "alter": 11006, "alter_end_ts": 100, "value": "0"})", ""},
      {R"({"building_type": 11006, "alter": "", "value": "110,130"})", "效果剩余时间：{1} 110"},
      {R"({"building_type": 11007, "alter": 0, "value": "100,130,2"})", "冷却时间：{1} 130"},
      {R"({"building_type": 11006, "value": "50,100"})", ""},
      {R"({"building_type": 10001, "value": 130})", ""},
  };
  for (const auto& [row, rests] : kCases) {
    const auto pause = House{Json::parse(row)}.pause(100);
    EXPECT_EQ(pause ? fmt::format("{} {}", pause->text, pause->end) : "", rests) << row;
  }
}

TEST_F(InnerCastles, RiseStepByStepForAllWhoServeTheState) {
  show({270, 270});
  EXPECT_TRUE(says("Lv.4"));
  press("btn_build");
  EXPECT_TRUE(says("3,000/4,000") && says("免费次数：5"));
  // The press before only opened the dialog, where 1,000 points are missing and five steps are
  // free. Four steps are enough for the next level.
  for (int step = 0; step < 4; ++step) press("btn_build");
  EXPECT_TRUE(says("名城升级至5级") && says("Lv.5"));
  EXPECT_FALSE(isShow("cpt_city_build"));                  // there is no higher level
  press("btn_appoint");
  press(cell("list_general", 1)["btn_apt"]);
  press("btn_yes");
  EXPECT_TRUE(says("任命成功"));

  logIn("ally");
  enterCity();
  askLands(session(), {.fields = {{270, 270}}}, [](const std::vector<Land>& all) { openDialog("CheckNewCstInfo", all.at(0).row); });
  pass(0.4);
  EXPECT_TRUE(says("九州共主"));
  EXPECT_FALSE(part("btn_appoint"));                       // he is no king
  // The prefect goes in the local game while the ally's dialog is open. Nothing is tapped in the 6
  // seconds that follow, so the dialog has to learn of it by itself.
  asPlayer([](server::Player& player) { server::changeInnerCastle(player, {270, 270}, [](Json& city) { city.remove("prefect"); }); });
  pass(6);
  EXPECT_EQ(text("lbl_owner"), "无");                      // he sees what others do there
}

TEST_F(InnerCastles, BecomeACapitalByGiftsAndWork) {
  show({250, 290});
  press("btn_capital");
  EXPECT_TRUE(says("9,000,000/10,000,000") && says("998/1,000"));
  // Read before any gift or step, so that the later look at the gold proves that all the steps
  // until then were free.
  const int64_t silver = getItemNum(SILVER), gold = getItemNum(GOLD);
  const auto give = [this](int gift) {
    press(cell("list_donate", gift)["btn_give"]);
    press("btn_yes");
  };
  // The first goal lacks 1,000,000, and this round takes exactly that much silver. Another gift 1
  // is then refused because its goal is reached.
  for (const int gift : {1, 1, 2, 3, 3}) give(gift);
  EXPECT_EQ(getItemNum(SILVER), silver - 1'000'000);
  press(cell("list_donate", 1)["btn_give"]);
  EXPECT_TRUE(says("当前进度已满"));
  // Unlike the gifts above, this row is not confirmed with btn_yes: it leads to the work, where
  // btn_build is pressed.
  press(cell("list_donate", 4)["btn_give"]);
  for (int step = 0; step < 4; ++step) press("btn_build");
  EXPECT_TRUE(says("名城升级至6级"));
  press("btn_close");
  press("btn_back");
  EXPECT_TRUE(says("Lv.6"));
  press("btn_build");                                      // the last free step brings soldiers
  EXPECT_TRUE(says("成功建设，城防兵力增加"));
  EXPECT_EQ(getItemNum(GOLD), gold);
  // Four free steps went into the capital and the fifth into its soldiers, so this one has to ask
  // for gold first.
  press("btn_build");
  EXPECT_TRUE(says("是否花费50元宝进行建设"));
  press("btn_yes");
  EXPECT_EQ(getItemNum(GOLD), gold - 50);
}

TEST_F(InnerCastles, AreFoundedWhereAStateHasNoCapital) {
  // Gives the capital to state 2, which leaves the lord's state without one. The town's record is
  // changed first, so that landAt() is asked after it has its new state.
  asPlayer([](server::Player& player) {
    constexpr Spot kCapital{250, 290};
    keepTown(player, kCapital, Json::map({{"state", 2}}));
    changeHands(player, landAt(player, kCapital.castleId()));
  });
  pass(0.5);
  show({250, 270});
  press("btn_capital");
  press("btn_yes");
  EXPECT_FALSE(isShow("CheckNewCstInfo"));
  pass(0.3);
  // The id is 1,000,000 plus a thousand times x plus y, so {250, 270} gives 1250270.
  EXPECT_EQ(StateInfo::getStateCastleId().whole(), 1250270);
  show({250, 270});
  press("btn_capital");
  EXPECT_TRUE(part("pnl_donate"));
  asPlayer([](server::Player& player) {                    // its people bring all that it takes
    // The gifts go straight into the local game, for the entry kImperial plus the lord's state.
    // They have to bring the city to level 6 and leave it the capital.
    for (int gift = 0; gift < 100; ++gift) buildCapital(*player.everybody, server::kImperial + player.profile().state());
  });
  pass(0.3);
  EXPECT_EQ(StateInfo::getStateCastleId().whole(), 1250270);
  show({250, 270});
  EXPECT_TRUE(says("Lv.6"));
}

TEST_F(InnerCastles, HaveHousesThatYield) {
  show({250, 270});
  const int64_t food = getItemNum(FOOD);
  press(cell("list_building", 1)["btn_harvest"]);
  EXPECT_EQ(getItemNum(FOOD), food + 1'000'000);
  press(cell("list_building", 1)["btn_harvest"]);
  EXPECT_TRUE(says("还未到下次的收获时间"));
  press("btn1");
  press(cell("list_building", 1)["btn_rebuild"]);
  // Picks the new kind from the list that btn_rebuild opens. The kind that the house already has
  // is refused, and another one is taken only after a question, since rebuilding puts an end to
  // harvests for a while.
  const auto choose = [this](int place) { press(cell("list_building", place)["btn_build"]); };
  choose(1);
  EXPECT_TRUE(says("同种建筑类型无法改建"));
  choose(3);
  EXPECT_TRUE(says("主公确定要改建成钱庄吗,改建会导致不能收获"));
  press("btn_yes");
  EXPECT_TRUE(says("建造中：10分钟") && says("钱庄"));
  // Building takes 10 minutes, which are 600 seconds. The wait stops about 5 seconds earlier, so
  // that the single seconds below lead over the end.
  passLong(595);
  // With late answers, a renewal that held back touches while it waited would be noticed in one of
  // the next seconds.
  server.answerLate(3);
  for (int second = 0; second < 10; ++second) {
    pass(1);
    EXPECT_FALSE(touchesHeld()) << "nobody has asked for anything";
  }
  EXPECT_FALSE(says("建造中"));
  EXPECT_TRUE(cell("list_building", 1)["btn_harvest"].shown());
}

TEST_F(InnerCastles, CallWhenTheyHaveAHarvest) {
  show({250, 270});
  DialogManager.closeAllDialog();
  // Pays 1,000,000 food and sets the next harvest 20 seconds ahead, so the button has to hide and
  // be back after 22. The time is read when the answer is made, not when it is set up here.
  answer("gainNewInnerExtraBuildingProduce", [](const Json&) { return Json::array({1, "3|1000000", Json::map({{"value", getSvcTime() + 20}})}); });
  const auto call = [] { return overlays::find("levy", 1250270)["btn_collect"]; };
  const int64_t food = getItemNum(FOOD);
  press(call());
  EXPECT_EQ(getItemNum(FOOD), food + 1'000'000);
  EXPECT_FALSE(call().shown());
  pass(22);
  EXPECT_TRUE(call().shown());
}

TEST_F(InnerCastles, KeepSoldiersForHeroes) {
  // Chooses a hero for the soldiers of house 2 but sends nobody off, so the caller decides whether
  // he brings soldiers or fetches them.
  const auto choose = [this](int hero) {
    show({250, 270});
    press(cell("list_building", 2)["btn_soldier"]);
    press("btn_hero");
    press(cell("list_hero", hero));
    press("btn_ok");
  };
  show({250, 270});
  press(cell("list_building", 2)["btn_soldier"]);
  press("btn_get_out");
  EXPECT_TRUE(says("没有选择武将"));
  constexpr int kFree = 6;                                 // a hero without a duty
  choose(kFree);
  const std::string food = text("lbl_food");
  // Read before he leaves, as the label shows the cost of the march beside the food that the lord
  // had until then.
  const int64_t before = getItemNum(FOOD);
  press("btn_get_in");
  EXPECT_EQ(food, fmt::format("行军粮草:{}/{}", before - getItemNum(FOOD), numberFormat(before)));
  EXPECT_FALSE(isShow("CheckNewCstInfo") || isShow("GetSoldierFromCpt"));
  // The hero's id is taken once from the request just sent and kept, while his soldiers are looked
  // up with each call. The later dispatch therefore can't change whose soldiers are counted.
  const auto soldiers = [hero = sent("dispatchSoldier").el(3).as<int>()] { return HeroOperate::getHeroByHid(hero).soldiers(); };
  const int64_t brought = soldiers();
  passLong(500);
  EXPECT_EQ(soldiers(), 0);
  choose(kFree);
  // The 12,400 that lay there and those he brought are added up. When he has fetched his own
  // again, 12,400 must be left.
  EXPECT_TRUE(says("(" + countText(12'400 + brought)));
  press("btn_get_out");
  passLong(500);
  EXPECT_EQ(soldiers(), brought);
  show({250, 270});
  EXPECT_TRUE(says("(12,400"));
}

TEST_F(InnerCastles, ServeTheirStateByRituals) {
  show({250, 290});
  EXPECT_TRUE(says("冷却时间：19分钟"));
  // Since 19 minutes are shown while less than 20 are left, 1,201 seconds outlast the cooldown.
  passLong(1201);
  press(cell("list_building", 1)["btn_use"]);
  EXPECT_TRUE(says("成功激活九龙鼎") && says("效果剩余时间：4小时"));
  EXPECT_GT(Uinfo::hasSpecialBuilding(CPT_BUILDING_TYPE::NINE_DRAGON_ROOM), 0);
  // Rebuilds by a plain request instead of the dialogs; the 601 seconds after it cover the 10
  // minutes of building.
  ask(session(), Request("setNewInnerCastleExtraBuilding", 1250290, 1, 1, CPT_BUILDING_TYPE::FETE_GOD_ROOM).store(keepHouses(1250290, 2)));
  passLong(601);
  press(cell("list_building", 1)["btn_use"]);
  press("btn_food");
  press("btn_yes");
  EXPECT_TRUE(says("成功激活祭天台"));
  EXPECT_GT(Uinfo::hasSpecialBuilding(CPT_BUILDING_TYPE::FETE_GOD_ROOM, LandType::FARMLAND), 0);
  for (const int room : {CPT_BUILDING_TYPE::MARCH_ROOM, CPT_BUILDING_TYPE::SIEGE_ROOM, CPT_BUILDING_TYPE::GUARD_ROOM,
                         CPT_BUILDING_TYPE::NINE_DRAGON_ROOM, CPT_BUILDING_TYPE::FETE_GOD_ROOM}) {
    int64_t given = -1;                                    // by the local game, which fights with it
    // The answer carries the local game's own value for this room, to be compared with what the
    // client reckons. As given starts at -1, a missing answer can't pass for a value of 0.
    server.answer("test", [room](server::Player& player, const Json&) { return ok(server::houseValue(player, room, FOOD)); });
    ask(session(), Request("test"), [&given](const Reply& reply) { given = reply.el(2).whole(); });
    pass(0.2);
    EXPECT_EQ(static_cast<double>(given), Uinfo::hasSpecialBuilding(room, LandType::FARMLAND)) << room;
  }
}

TEST_F(InnerCastles, ArePaidForWhenTheyGetAnotherName) {
  show({250, 270});
  press("btn_rename");
  // The comma gets the name refused; the same name without it is accepted.
  part("edit_name").text("新丰,城");
  press("btn_use");
  EXPECT_TRUE(says("空格等特殊字符"));
  press("btn1");
  part("edit_name").text("新丰城");
  press("btn_use");                                        // with the two cards that he has
  EXPECT_TRUE(says("改名成功") && says("新丰城 Lv.5"));
  EXPECT_EQ(getItemNum(14005), 0);
  const int64_t gold = getItemNum(GOLD);
  press("btn_rename");
  // No card is left, so the two that a name takes have to be bought, at 300 gold each.
  press("btn_use");
  EXPECT_TRUE(says("是否用600元宝购买2个[改名卡]并使用?"));
  press("btn_yes");
  EXPECT_EQ(getItemNum(GOLD), gold - 600);
}

TEST_F(Stage, TheGuardOfACityGetsAnotherNameAndFace) {
  enterCity();
  showDialog("chg_city_hero_name", 1250290, "顾长风", Json());
  // No face is chosen yet, so the first try ends in a message.
  tap("btn_use");
  EXPECT_TRUE(says("请主公选择一个头像"));
  tap(cell("pnl_head", 2));
  part("edit_name").text("陆沉舟");
  tap("btn_use");
  pass(0.3);
  EXPECT_EQ(sent("changeCenterCastleHeroName"), Json::array({1250290, "陆沉舟", 1, 1}));
  EXPECT_EQ(getItemNum(14005), 1);
  // The land is asked for anew, so the name shown comes from the local game and not from the field
  // where it was typed.
  askLands(session(), {.fields = {{250, 290}}}, [](const std::vector<Land>& all) { openDialog("CheckCstInfo", all.at(0).row); });
  pass(0.4);
  EXPECT_TRUE(says("陆沉舟"));
}

}  // namespace
