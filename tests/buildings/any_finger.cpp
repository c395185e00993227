// Any finger on any button: what the player seems to have afterwards is what the server has counted.
#include <random>

#include "game/config/ids.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/net/frame.h"
#include "game/player/building.h"
#include "game/player/hero_operate.h"
#include "game/shell/game_ui.h"
#include "server/purse.h"
#include "tests/stage.h"

namespace {

using namespace BuildingType;

// Walks the tree depth first and puts a parent before its children, so later entries lie deeper or
// are drawn later. tapAnything() counts on that order when it draws from the back. A hidden node
// ends its branch at once: a button inside a hidden panel isn't collected even if it is visible
// itself. btn_close is left out, so no drawn tap shuts a dialog that way.
void collect(const NodePtr& node, std::vector<NodePtr>& buttons) {         // that show, from below upwards
  if (!node->visible()) return;
  const std::string_view name = node->name();
  if (name.starts_with("btn") && name != "btn_close") buttons.push_back(node);
  for (const NodePtr& child : node->inside().children()) collect(child, buttons);
}

class AnyFinger : public Stage {
 protected:
  AnyFinger() {
    enterCity();
    // compare() asks this question. The item number comes as the first argument, and the answer is
    // what held() finds for that player on the server.
    server.answer("count", [](server::Player& player, const Json& item) { return ok(held(player, item.el(1).whole())); });
  }
  // From now on the server refuses at times what is paid for, and says again what it has answered.
  void beMoody() {
    // Tested by tapAnything(), which repeats answers from now on. The refusals need no flag, as
    // they sit in the commands replaced below.
    moody = true;
    for (const char* const command : {"useItem", "doWeaponLv", "doSoldierBuy", "doBuildingLvUp", "doHeroBreakup"})
      server.answer(command, [this, command](server::Player& player, const Json& arguments) {
        // One call in three is refused before anything is booked. The others run the server's own
        // command of the same name with unchanged arguments, so a payment that passes is counted
        // as usual.
        return dice() % 3 == 0 ? refuse("x") : (*server::Command::find(command))(player, arguments);
      });
  }
  void repeatAnswer() {
    // Noted before time passes, since requests sent during the wait would become the last ones.
    // The second answer has to carry the index of a request that was answered already.
    const int last = server.asked().back().index;
    pass(0.1);                                             // it has come by then
    server.send(last, ProtocolReceive::GAME, R"([1, "1|500", 5])");
  }
  // One tap and a wait. The buttons are collected anew each time, because the tap before may have
  // opened, closed or rebuilt what is on the screen.
  void tapAnything() {
    constexpr size_t kAbove = 14;                          // mostly in what lies on top
    std::vector<NodePtr> buttons;
    collect(running.scene(), buttons);
    while (!buttons.empty()) {
      // The draw is a distance from the end, below 14 or below the number of buttons if that is
      // smaller. With 20 buttons it gives places 6 to 19, with 3 it gives 0 to 2. The loop
      // condition keeps the divisor above zero.
      const auto any = buttons.end() - 1 - static_cast<ptrdiff_t>(dice() % std::min(kAbove, buttons.size()));
      const NodePtr button = *any;
      buttons.erase(any);
      // A button that can't be reached has left the list by now, so the next draw takes another
      // one. The loop ends after one tap or when the list is empty, and then nothing is tapped.
      if (!outOfReach(*button).empty()) continue;
      tap(Widget(button));
      break;
    }
    // The short wait lets the next tap come while things are still under way, the long one lets
    // them finish.
    pass(dice() % 3 == 0 ? 2.5 : 0.1);
    if (moody && dice() % 4 == 0) repeatAnswer();
  }
  // One stretch of play: a clean start, twenty taps wherever they lead, a wait until things have
  // settled, then the comparison. What was gained or spent stays for the next call, so later
  // rounds start from other amounts.
  void play(const char* dialog, const Json& argument) {
    constexpr int kTaps = 20;
    SCOPED_TRACE(dialog);
    DialogManager.closeAllDialog();
    showDialog(dialog, argument);
    for (int taps = 0; taps < kTaps; ++taps) tapAnything();
    pass(2);
    // Goes on second by second until the battle screen is left. BattleAfter has to be closed on
    // the way, as nobody taps any more by now.
    for (; GameUI::getCurUIName() == "Battle"; pass(1))    // what a fight has brought is booked at its end
      if (isShow("BattleAfter")) DialogManager.closeAllDialog();
    compare();
  }

 private:
  void compare() {
    // The player's own count is read when the reply arrives, not when the question is sent, so
    // both numbers belong to the same moment. The item is captured by value, as the loop has moved
    // on by then.
    for (const int item : {int(SILVER), int(WOOD), int(FOOD), int(IRON), int(GOLD), 902,   1001,  1101,  2013,  4001,  4002,  4011, 5004,
                           5005,        6006,      6009,      10005,     11006,     11017, 13001, 13002, 13003, 14007, 14008, 14009})
      ask(session(), Request("count", item), [item](const Reply& reply) { EXPECT_EQ(getItemNum(item), reply.el(2).whole()) << "of item " << item; });
    // The expectations sit in the callbacks, so the replies must come in before play() returns.
    pass(0.5);
  }
  // Taps, waits, refusals and repeats all draw from this one sequence. One more or one fewer draw
  // anywhere changes every tap after it.
  std::mt19937 dice{1};                                    // the same taps each time
  bool moody = false;
};

TEST_F(AnyFinger, PaysAndGainsWhatTheServerCounts) {
  constexpr int kRounds = 5;
  constexpr std::pair<const char*, int> kScreens[] = {{"ModUpgrade", PALACE},
                                                      {"bd_speed_up", WALL},
                                                      {"SoldierEmploy", BARRACKS_CAVALRY},
                                                      {"SoldierEmploy", BARRACKS_MILITIA},
                                                      {"ModTech", LIBRARY},
                                                      {"DefenseModNext", WALL},
                                                      {"TreasureBowl", JU_BAO_PEN},
                                                      {"Office", PALACE},
                                                      {"WorkShop", METERIALS_WORKSHOP}};
  // Nine screens in five rounds make 45 plays of twenty taps. The building's info is fetched anew
  // for each play, as earlier taps may have changed it.
  for (int round = 0; round < kRounds; ++round)
    for (const auto& [dialog, building] : kScreens) play(dialog, Uinfo::getBinfoByPos(building));
}

TEST_F(AnyFinger, PaysOnceThroughRefusalsAndRepeatedAnswers) {
  constexpr int kRounds = 6, kGoods[] = {10005, 6006, 14009};
  // Must come before the first play, so that refusals and repeated answers are there from the
  // first tap on.
  beMoody();
  for (int round = 0; round < kRounds; ++round) {
    play("WeaponMod", true);
    play("SoldierEmploy", Uinfo::getBinfoByPos(BARRACKS_CAVALRY));
    play("ModUpgrade", Uinfo::getBinfoByPos(PALACE));
    for (const int item : kGoods) play("BagDetailItem", item);
  }
  takeErrors();                                            // one for the answers that nobody waits for
}

TEST_F(AnyFinger, RaisesHeroesAsTheServerCounts) {
  constexpr int kRounds = 5, kHeroes[] = {2000304, 2000201, 1000201, 2000015};
  // The hero's row is looked up right before each play, so a dialog starts from the hero as the
  // taps before have left him. Three dialogs for four heroes in five rounds make 60 plays.
  for (int round = 0; round < kRounds; ++round)
    for (const char* dialog : {"HeroDetail", "UseItem_heroDown_exp", "HeroBreak"})
      for (const int hero : kHeroes) play(dialog, HeroOperate::getHeroByHid(hero).row);
}

TEST_F(AnyFinger, ForgesAndWashesAsTheServerCounts) {
  constexpr int kRounds = 5;
  constexpr std::pair<const char*, int> kScreens[] = {{"EquipComb", 121}, {"ModWash", 0}, {"ModEquipComb_Preview", 119}};
  for (int round = 0; round < kRounds; ++round)
    for (const auto& [dialog, argument] : kScreens) play(dialog, argument);
}

TEST_F(AnyFinger, UsesGoodsAndRaisesArtifactsAsTheServerCounts) {
  constexpr int kRounds = 8, kGoods[] = {10005, 6006, 14009};
  for (int round = 0; round < kRounds; ++round) {
    play("WeaponMod", true);
    for (const int item : kGoods) play("BagDetailItem", item);
  }
}

TEST_F(AnyFinger, CourtsLadiesAsTheServerCounts) {
  constexpr int kRounds = 4;
  // The arguments are Json because some of these screens take a number and others an empty value.
  const std::pair<const char*, Json> kScreens[] = {
      {"FemaleHeroDetail", 2000304}, {"FemaleHeroSkill", 13}, {"ModMarket", {}}, {"FemaleShop", {}}, {"PalaceCourtyard", {}}};
  for (int round = 0; round < kRounds; ++round)
    for (const auto& [dialog, argument] : kScreens) play(dialog, argument);
}

TEST_F(AnyFinger, FightsInTheCampaignAsTheServerCounts) {
  constexpr int kRounds = 5, kMissions[] = {58, 120, 121, 50001, 10001, 60116};
  // A tap may start a fight here, which play() sees through to its end before it compares.
  for (int round = 0; round < kRounds; ++round)
    for (const int mission : kMissions) play("MapPve", mission);
}

}  // namespace
