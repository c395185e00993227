#include "game/bars/main_calls.h"

#include <set>

#include "game/bars/main_btn_bar.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/items/item_lock.h"
#include "game/net/pushes.h"
#include "game/player/hero_operate.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/player/task.h"
#include "game/state/state_info.h"
#include "game/ui/red_point.h"

namespace {

using namespace EventName;

struct State {
  Scope& session;
  std::set<int64_t> ofState{};                             // RED_POINT_TYPE
  bool washesWait = false;
};
SessionState<State> my;
const Loads entry{Loads::START, [] { my->session.on(HERO_WASH_UPDATE, [](const Json& full) { my->washesWait = full.flag(); }); }};

int unreadMails() {
  int64_t all = 0;
  const Json counts = Uinfo::getInfoFromLocal(InfoType::MAIL).el(3);
  for (const Json& count : counts) all = plus(all, count.whole());
  return asInt(all);
}

int finishedTasks() {
  const Json& tasks = Uinfo::getInfoFromLocal(InfoType::TASK);
  return static_cast<int>(std::count_if(tasks.begin(), tasks.end(), [](const Json& task) { return Task{task}.finished(); }));
}

int heroCalls() {                                          // a free wash that would be lost, or better equipment
  constexpr int kSlots = 6;
  if (my->washesWait && HeroOperate::ifHasHeroWashEnabled()) return kCall;
  for (const int hero : HeroOperate::ids(Duty::Army))
    for (int slot = 1; slot <= kSlots; ++slot)
      if (HeroOperate::ifHasBetterEquip(hero, slot)) return kCall;
  return 0;
}

void stateCalls(const Json& call) {
  if (!call) return;
  const int64_t kind = call["type"].whole();
  if (call["hasRed"].flag())
    my->ofState.insert(kind);
  else
    my->ofState.erase(kind);
  redPoint(MainBtnBar::button("btn_nation"), my->ofState.empty() ? 0 : kCall);
}

void friendsCall() {
  if (Uinfo::getInfoFromLocal(InfoType::FRIEND_APPLY).whole() > 0) MainBtnBar::callTo("btn_friend");
}

void offerBagLock() {                                      // to those who have none
  refetch(my->session, {InfoType::BAG_LOCK}, [](bool ok) {
    if (ok && itemLock().isMissing()) redPoint(MainBtnBar::button("btn_bag"), kCall);
  });
}

}  // namespace

void showCalls() {
  Scope& session = my->session;
  redPoint(session, MainBtnBar::button("btn_mail"), {MAP_BTL_END, CLOSE_MAIL, MAIL_REFRESH}, unreadMails);
  redPoint(session, MainBtnBar::button("btn_mission"), {ON_TASK_UPDATED}, finishedTasks);
  redPoint(session, MainBtnBar::button("btn_hero"), {ON_GET_NEW_EQUIP, HERO_CHANGED, HERO_WASH_UPDATE, INFO_CHANGED}, heroCalls);
  session.on(STATE_RED_POINT, stateCalls);
  StateInfo::initBtnNationRedPoint();
  StateInfo::requestStateVote();
  session.on(FRIEND_APPLY, [](const Json&) { MainBtnBar::callTo("btn_friend"); });
  session.on(INFO_CHANGED, [](const Json& kind) {
    if (kind.text() == InfoType::FRIEND_APPLY.name) friendsCall();
  });
  friendsCall();
  offerBagLock();
}

void MainBtnBar::hasNewChat() { redPoint(button("btn_chat"), kCall); }
void MainBtnBar::noNewChat() { redPoint(button("btn_chat"), 0); }
