// What meets the player when he enters, and with a new level: rewards that wait, relief after a raid, the daily sign-in.
#include "game/bars/sign_in.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/platform/platform.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/shell/game_ui.h"
#include "game/ui/message_manager.h"

namespace {

using namespace EventName;

struct State {
  Scope& session;
  bool rewardWaits = false;                                // for the next level, as a fight was on
  bool offersLater = false;
};
SessionState<State> my;

bool isBusy() {                                            // sees what else is new, or hears who speaks
  return MessageManager::isSpeaking() || MessageManager::isPresenting() || DialogManager.isShow("guide_n1") || DialogManager.isShow("guide_n2");
}

void offerLevelReward(bool ofAnyLevel);

void offerLater() {                                        // one level leads to the next, so that he may have taken it by then
  constexpr double kPause = 0.3;
  my->offersLater = true;
  my->session.after(kPause, [] {
    if (isBusy()) return offerLater();
    my->offersLater = false;
    offerLevelReward(false);
  });
}

void offerLevelReward(bool ofAnyLevel) {
  ask(my->session, Request("getNextLvTask").quiet(), [ofAnyLevel](const Reply& reply) {
    const Json reward = reply.el(2);
    if (!reward || (!ofAnyLevel && reward["nextStep"].whole() > Uinfo::getPlayerLv())) return;
    if (!isBusy())
      openDialog("player_lv_up", reply);
    else if (!my->offersLater)
      offerLater();
  });
}

void rewardPushed() {
  const std::string_view screen = GameUI::getCurUIName();
  my->rewardWaits = (screen != "City" && screen != "MapModNext") || DialogManager.isShow("PveAtkCfg");
  if (!my->rewardWaits) offerLevelReward(true);
}

void levelUp(int level) {
  constexpr int kRated[] = {45, 50, 52, 57, 64, 80};
  if (std::exchange(my->rewardWaits, false)) offerLevelReward(false);
  if (std::ranges::count(kRated, level) > 0) Platform::rateApp();
}

void signIn() {
  const auto items = [](const Reply& reply) { return signInItems(reply.el(3)); };
  const Request question =
      Request("doAct150Reward").wait(Wait::Box).tell(Tell::Silent).store([items](const Reply& reply) { bookSignIn(items(reply)); });
  ask(my->session, question, [items](const Reply& reply) {
    const Json rows = rewardList(items(reply));
    if (rows.size()) openDialog("ActivityList", kSignIn, Json(), Json(), [rows] { openDialog("SignInReward", rows); });
  });
}

void offerRelief(const Json& relief, Fn claimed) {
  if (relief["reward"].text().empty())
    claimed();
  else
    openDialog("RebuildHelp", relief, std::move(claimed));
}

void showTip(const Json& tip) {
  constexpr float kSize = 30;
  MessageManager::showRTE_ADV2({{RTE(CommonUtil::trasnlateSvcStr(tip.text()), kSize, BuildingFinishTVColor)}});
}

const Loads bar{Loads::INFO_BAR,
                [] {
                  my->session.on(TASK_LEVEL_UP_PUSH, [](const Json&) { rewardPushed(); });
                  my->session.on(PLAYER_LV_UP, [](const Json& change) { levelUp(change["lv"].as<int>()); });
                  my->session.on(PUSH_SIMPLE_TIP, showTip);
                  offerLevelReward(false);
                }},
    city{Loads::CITY_STATE, [] {
           ask(my->session, Request("getRobBackRewardInfo").wait(Wait::Box), [](const Reply& reply) { offerRelief(reply.el(2), signIn); });
           my->session.on(REBUILD_HELP, [](const Json& push) { offerRelief(decoded(push), [] {}); });
         }};

}  // namespace
