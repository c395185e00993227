#include "game/city/building_team.h"

#include <array>

#include "engine/log.h"
#include "game/city/auto_helpers.h"
#include "game/city/timed_rows.h"
#include "game/config/config_data.h"
#include "game/config/level_stages.h"
#include "game/config/lookups.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/items/remedy.h"
#include "game/player/building.h"
#include "game/player/lord.h"
#include "game/player/soldier_operate.h"
#include "game/player/vip.h"
#include "game/shell/game_ui.h"

namespace {

using BuildingTeam::State, BuildingTeam::Work;

const Work& eventsOf(BuildingState work) { return *std::ranges::find(BuildingTeam::kWorks, work, &Work::state); }

struct Queue : Building {
  int64_t number(std::string_view field) const { return row[field].whole(); }
  BuildingState work() const {
    if (number("isused") != 1) return BuildingState::NONE;
    return number("is_delete") > 0 ? BuildingState::UNDER_DELETE : number("is_alter") > 0 ? BuildingState::TRANSFORM : BuildingState::UNDER_BUILT;
  }
  bool works() const { return work() != BuildingState::NONE; }
  bool canEndFree() const { return works() && number("do_free") == 1; }

  void tellTime() const {
    if (!works()) return;
    EventCenter::dispatchEvent(eventsOf(work()).tick, Json::map({{"buildingPos", pos()}, {"buildingType", type()}, {"leftTime", left()}}));
  }
  void hurry(int64_t seconds) {
    row.set("finish_left_ts", left() - seconds);
    tellTime();
  }
};

// What the last job was: a free queue still names it, a locked one doesn't, and then the row before tells.
BuildingState finishedWork(const Queue& before, const Queue& now) {
  const BuildingState work = before.work();
  const char* const mark = work == BuildingState::UNDER_DELETE ? "is_delete" : "is_alter";
  return now.works() || !now.row || now.number(mark) > 0 ? work : BuildingState::UNDER_BUILT;
}

void tellStart(const Queue& queue) {                       // with the level that stands there until it is done
  Json row = queue.row;
  if (queue.work() != BuildingState::TRANSFORM) row.set(Building::kLevel, ResourceField::getPreLevel(Building{row}.level(), Building{row}.type()));
  EventCenter::dispatchEvent(eventsOf(queue.work()).start, row);
}

void tellChange(const Queue& before, const Queue& now) {
  const bool goesOn = now.works() && before.works() && now.pos() == before.pos() && now.level() <= before.level();
  if (goesOn) return;
  if (before.works()) EventCenter::dispatchEvent(eventsOf(finishedWork(before, now)).finish, before.row);
  if (now.works()) tellStart(now);
}

class Teams final : public TimedRows {
 public:
  explicit Teams(Scope& itsSession) : TimedRows(itsSession, {"buildingTeam", InfoType::BUILDING_TEAM, EventName::BUILDING_TEAM_FETCHED, {1}}) {}

  std::array<Queue, 2> queues{};

  Queue* at(int pos) {                                     // that works there
    const auto found = std::ranges::find_if(queues, [pos](const Queue& queue) { return queue.works() && queue.pos() == pos; });
    return found == queues.end() ? nullptr : &*found;
  }

  void apply(const Json& rows) override {
    const auto before = std::exchange(queues, {});
    for (const Json& row : rows) {
      const int64_t team = row["team_id"].whole();
      if (team == 1 || team == 2)
        queues[static_cast<size_t>(team - 1)].row = row;
      else
        Errors::handle("BuildingTeam", fmt::format("buildingTeamId must be less than 3! teamId: {}", team), Errors::Harm::Slight);
    }
    if (started)
      for (size_t i = 0; i < queues.size(); ++i) tellChange(before[i], queues[i]);
    BuildingTeam::drawPanel();
  }

  bool countDown() override {
    const int64_t free = ConfigData::row("vip", Uinfo::getUserVip())["building_ts"].whole();
    bool ended = false;
    for (Queue& queue : queues) {
      if (!queue.row) break;
      if (queue.works()) {
        queue.row.set("finish_left_ts", queue.left() - 1);
        ended = ended || queue.left() < 0;
        // The server may give him the rest by now.
        if (queue.left() == free - 1 && !queue.canEndFree()) session.after(0, [this] { refetch(); });
      } else if (&queue == &queues[1]) {
        ended = ended || getSvcTime() > queue.number("team_endts");   // it was rented until then
      }
    }
    BuildingTeam::drawPanel();
    tellTimes();
    return ended;
  }

  void caughtUp() override { tellTimes(); }
  void tellTimes() const {
    for (const Queue& queue : queues) queue.tellTime();
  }

  void refetch(std::function<void(bool ok)> then = {}) override {
    TimedRows::refetch(std::move(then));
    AutoBuild.refreshWishServer();
  }
};
SessionState<Teams> my;

const Loads entry{Loads::BUILDING_TEAM, [] {
                    BuildingTeam::createPanel();
                    my->start();
                    session().on(EventName::BUILDING_TEAM_UPDATE, [](const Json&) { my->refetch(); });
                  }};

void allBusy(const Reply&) {
  if (Uinfo::getPlayerLv() >= BuildingTeam::kSecondQueueLevel) return DialogManager.showDialog("BuildingTeamAdd");
  tell(Tell::Toast, runs("建造队列繁忙！"));
  tell(Tell::Toast, runs("主公{1}级即可解锁新的建筑队列！", {}, {BuildingTeam::kSecondQueueLevel}));
}

void begin(Scope& scope, Request request, Fn then) {
  const auto book = [](const Reply& reply) {
    const Json prices = reply.el(2);
    Items cost;
    for (const std::string& resource : prices.fields()) cost.push_back({Json(resource).as<int>(), prices[resource].whole()});
    reduceItems(cost);
    my->take(reply.el(3));
  };
  request.tell(Tell::Window, "Failed to BuildingTeam:startBuilding()").on(2, allBusy).on(100, remedyOf(3)).store(book);
  ask(scope, request, [then = std::move(then)](const Reply&) {
    if (then) then();
  });
}

void endNow(Request request, std::function<void(bool ok)> then) {
  const auto book = [](const Reply& reply) {
    my->take(reply.el(2));
    my->tellTimes();
    if (reply.el(3).whole() > 0) Uinfo::setGold(reply.el(3).whole(), Uinfo::Cost);
    tellSaved(reply.el(4));
  };
  ask(session(), request.store(book).ended([then = std::move(then)](bool ok) {
    if (!ok) my->refetch();                                // the queue shows the shorter time already
    then(ok);
  }));
}

}  // namespace

void BuildingTeam::take(const Json& rows) { my->take(rows); }
void BuildingTeam::call_refreshWithSvc(Scope& scope, Fn then) { my->refresh(scope, std::move(then)); }

void BuildingTeam::startBuilding(Scope& scope, int pos, Fn then, int type) { begin(scope, Request("doBuildingLvUp", pos, type), std::move(then)); }

void BuildingTeam::startTransform(Scope& scope, int pos, Fn then, int type) {
  Request request("alterBuilding", pos, type);
  if (pos == BuildingType::BARRACKS_MILITIA) request.store([type](const Reply&) { SoldierOperate::setMilitiaType(type); });
  begin(scope, request, std::move(then));
}

int64_t BuildingTeam::getQuickBuildGold(int pos) {
  constexpr int kGold = 2;                                 // a minute
  return canBuildFree(pos) ? 0 : finishPrice(static_cast<double>(getLeftTime(pos)), kGold);
}

void BuildingTeam::quickBuild(int pos) {
  const Question question{.text = runs("花费{1}元宝可加速建造", {}, {getQuickBuildGold(pos)})};
  quickBuild(session(), pos, {.question = question, .shortage = Shortage::Server});
}

void BuildingTeam::quickBuild(Scope& scope, int pos, Deal deal, std::function<void(bool ok)> then) {
  Queue* const queue = my->at(pos);
  if (!queue) return;
  then = scope.guard(std::move(then));
  if (const int64_t price = getQuickBuildGold(pos)) {
    deal.cost = gold(price);
    return spend(scope, deal, [pos, level = queue->level(), then] {
      Queue* const still = my->at(pos);
      if (!still || still->level() > level) return;        // it has ended while he thought; the next one may have begun by itself
      still->hurry(still->left());
      endNow(Request("BuildingLvUpNowCharge", pos), then);
    });
  }
  queue->row.set("do_free", 0);
  queue->hurry(ConfigData::row("vip", Uinfo::getUserVip())["building_ts"].whole());
  endNow(Request("BuildingLvUpNowFree", pos).refused([](const Reply&) { tell(Tell::Window, runs("无法免费加速")); }), then);
}

void BuildingTeam::quickBuildByMonster(int kind, int pos) {
  my->useLoot(kind, pos, [] { my->tellTimes(); });
}

State BuildingTeam::listState(int team) {
  const Queue& queue = my->queues.at(static_cast<size_t>(team - 1));
  if (queue.works()) return queue.canEndFree() ? State::FreeBuild : State::Used;
  return team == 1 || queue.row ? State::Free : State::Lock;
}
Json BuildingTeam::list(int team) { return my->queues.at(static_cast<size_t>(team - 1)).row; }

Json BuildingTeam::rowAt(int pos) {
  const Queue* const queue = my->at(pos);
  return queue ? queue->row : Json();
}
BuildingState BuildingTeam::workAt(int pos) { return Queue{{rowAt(pos)}}.work(); }
bool BuildingTeam::canBuildFree(int pos) { return rowAt(pos)["do_free"].whole() == 1; }
bool BuildingTeam::getDropAccFree(int pos) { return rowAt(pos)["drop_acc_free"].whole() == 1; }
int64_t BuildingTeam::getLeftTime(int pos) { return Building{rowAt(pos)}.left(); }

int64_t BuildingTeam::getNeedTime(BuildingState work, int building, int level) {
  constexpr int64_t kTransform = 86400;
  if (work == BuildingState::TRANSFORM) return kTransform;
  return ConfigData::getBuildingTime(building, work == BuildingState::UNDER_DELETE ? 0 : ResourceField::getNextLevel(level, building));
}
