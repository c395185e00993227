#include "game/city/BuildingTeam.h"

#include <array>

#include "engine/log.h"
#include "game/bars/auto_helpers.h"
#include "game/city/queue_panel.h"
#include "game/city/timed_rows.h"
#include "game/config/config_data.h"
#include "game/config/level_stages.h"
#include "game/core/session.h"
#include "game/player/SoldierOperate.h"
#include "game/player/Uinfo.h"
#include "game/player/gain.h"
#include "game/player/remedy.h"
#include "game/ui/GameUI.h"

namespace {

using BuildingTeam::State;
using namespace EventName;

enum Work { Build, Demolish, Transform };
constexpr struct {
  Event start, tick, finish;
} kEvents[] = {{BUILDING_START, BUILDING_TIME_UPDATE, BUILDING_FINISH},
               {DELETE_START, DELETE_TIME_UPDATE, DELETE_FINISH},
               {TRANSFORM_START, TRANSFORM_TIME_UPDATE, TRANSFORM_FINISH}};

struct Queue {
  Json row{};
  State state = State::Unknown;

  bool working() const { return state == State::Used || state == State::FreeBuild; }
  int64_t number(std::string_view field) const { return row[field].whole(); }
  Work work() const {
    if (number("isused") <= 0) return Build;
    return number("is_delete") > 0 ? Demolish : number("is_alter") > 0 ? Transform : Build;
  }
  void tellTime() const {
    if (!working()) return;
    EventCenter::dispatchEvent(
        kEvents[work()].tick,
        Json::map({{"buildingPos", number("building_pos")}, {"buildingType", number("building_type")}, {"leftTime", number("finish_left_ts")}}));
  }
  void hurry(int64_t seconds) {
    row.set("finish_left_ts", number("finish_left_ts") - seconds);
    tellTime();
  }
};

State stateOf(const Json& row, bool isRented) {
  if (!row) return isRented ? State::Lock : State::Free;
  if (row["isused"].whole() != 1) return State::Free;
  return row["do_free"].whole() == 1 ? State::FreeBuild : State::Used;
}

Json beginning(const Queue& queue, Work work) {            // with the level that stands there until it is done
  Json row = queue.row;
  if (work != Transform) row.set("building_level", ResourceField::getPreLevel(row["building_level"].as<int>(), row["building_type"].as<int>()));
  return row;
}

// A queue that is free again still names its last job; a lock leaves nothing, and then the old row alone tells.
Work finishedWork(const Queue& before, const Queue& now) {
  const Work work = before.work();
  const char* const mark = work == Demolish ? "is_delete" : "is_alter";
  return now.row && now.number(mark) <= 0 ? Build : work;
}

void tellChange(const Queue& before, const Queue& now) {
  if (before.state == State::Unknown) return;
  const auto start = [&](Work work) { EventCenter::dispatchEvent(kEvents[work].start, beginning(now, work)); };
  const auto finish = [&](Work work) { EventCenter::dispatchEvent(kEvents[work].finish, before.row); };
  if (before.working() && now.working()) {
    if (before.number("building_pos") == now.number("building_pos") && before.number("building_level") >= now.number("building_level")) return;
    finish(Build);
    start(Build);
  } else if (before.working()) {
    finish(finishedWork(before, now));
  } else if (now.working()) {
    start(now.work());
  }
}

class Teams final : public TimedRows {
 public:
  explicit Teams(Scope& itsSession) : TimedRows(itsSession, {"buildingTeam", InfoType::BUILDING_TEAM, {1}}) {}

  std::array<Queue, 2> queues{};

  Queue* at(int pos) {                                     // of the first queue that names it
    for (Queue& queue : queues) {
      if (!queue.row) return nullptr;
      if (queue.number("building_pos") == pos) return &queue;
    }
    return nullptr;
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
    for (Queue& queue : queues) queue.state = stateOf(queue.row, &queue == &queues[1]);
    for (size_t i = 0; i < queues.size(); ++i) tellChange(before[i], queues[i]);
    BuildingTeam::drawPanel();
  }

  bool countDown() override {
    bool ended = false;
    for (Queue& queue : queues) {
      if (!queue.row) break;
      if (queue.working()) {
        queue.row.set("finish_left_ts", queue.number("finish_left_ts") - 1);
        ended = ended || queue.number("finish_left_ts") < 0;
      } else if (&queue == &queues[1]) {
        ended = ended || serverTime() > queue.number("team_endts");    // it was rented until then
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

const GameUI::Loads entry{GameUI::BUILDING_TEAM, BuildingTeam::create};

void allBusy(const Reply&) {
  if (Uinfo::getPlayerLv() >= BuildingTeam::kSecondQueueLevel) return DialogManager.showDialog("BuildingTeamAdd");
  tell(Tell::Toast, runs("建造队列繁忙！"));
  tell(Tell::Toast, runs("主公{1}级即可解锁新的建筑队列！", {}, {BuildingTeam::kSecondQueueLevel}));
}

void begin(Scope& scope, const char* command, int pos, int type, Fn then) {
  const auto book = [=](const Reply& reply) {
    if (command == std::string_view("alterBuilding") && pos == BuildingType::BARRACKS_MILITIA) SoldierOperate::setMilitiaType(type);
    Items cost;
    for (const std::string& resource : reply.el(2).fields()) cost.push_back({Json(resource).as<int>(), reply.el(2)[resource].whole()});
    reduceItems(cost);
    my->take(reply.el(3));
  };
  Request request(command, pos, type);
  request.tell(Tell::Window, "Failed to BuildingTeam:startBuilding()").on(2, allBusy).on(100, remedyOf(3)).store(book);
  ask(scope, request, [then = std::move(then)](const Reply&) {
    if (then) then();
  });
}

void endNow(Request request) {
  const auto book = [](const Reply& reply) {
    my->take(reply.el(2));
    my->tellTimes();
    if (reply.el(3).whole() > 0) Uinfo::setGold(reply.el(3).whole(), -1);
    tellSaved(reply.el(4));
  };
  ask(session(), request.store(book).ended([](bool ok) {
    if (!ok) my->refetch();                                // it has been counted as shorter already
  }));
}

}  // namespace

void BuildingTeam::create() {
  createPanel();
  my->start();
  session().on(BUILDING_TEAM_UPDATE, [](const Json&) { my->refetch(); });
}

void BuildingTeam::take(const Json& rows) { my->take(rows); }
void BuildingTeam::call_refreshWithSvc(Scope& scope, Fn then) {
  my->refetch(scope.guard([then = std::move(then)](bool ok) {
    if (ok && then) then();
  }));
}

void BuildingTeam::startBuilding(Scope& scope, int pos, Fn then, int type) { begin(scope, "doBuildingLvUp", pos, type, std::move(then)); }
void BuildingTeam::startTransform(Scope& scope, int pos, Fn then, int type) { begin(scope, "alterBuilding", pos, type, std::move(then)); }

int64_t BuildingTeam::getQuickBuildGold(int pos) {
  constexpr int kGold = 2;                                 // a minute
  return canBuildFree(pos) ? 0 : finishPrice(static_cast<double>(getLeftTime(pos)), kGold);
}

void BuildingTeam::quickBuild(int pos) {
  Queue* const queue = my->at(pos);
  if (!queue || !queue->working()) return;
  if (const int64_t price = getQuickBuildGold(pos))
    return yesno(session(), {.text = runs("花费{1}元宝可加速建造", {}, {price})}, [pos] {
      Queue* const still = my->at(pos);
      if (!still || !still->working()) return;             // it has ended while he thought
      still->hurry(still->number("finish_left_ts"));
      endNow(Request("BuildingLvUpNowCharge", pos));
    });
  queue->row.set("do_free", 0);
  queue->hurry(ConfigData::row("vip", Uinfo::getUserVip())["building_ts"].whole());
  endNow(Request("BuildingLvUpNowFree", pos).refused([](const Reply&) { tell(Tell::Window, runs("无法免费加速")); }));
}

void BuildingTeam::quickBuildByMonster(int kind, int pos) {
  my->useLoot(kind, pos, [] { my->tellTimes(); });
}

namespace {
const Queue& queueOf(int team) { return my->queues.at(static_cast<size_t>(team - 1)); }
Queue at(int pos) {
  const Queue* const queue = my->at(pos);
  return queue ? *queue : Queue();
}
}  // namespace

State BuildingTeam::listState(int team) { return queueOf(team).state; }
Json BuildingTeam::list(int team) { return queueOf(team).row; }
bool BuildingTeam::isBuilingExist(int pos) { return my->at(pos); }
bool BuildingTeam::isUnderBuilt(int pos) { return at(pos).working() && at(pos).work() == Build; }
bool BuildingTeam::isUnderDelete(int pos) { return at(pos).work() == Demolish; }
bool BuildingTeam::isUnderTransform(int pos) { return at(pos).work() == Transform; }
bool BuildingTeam::canBuildFree(int pos) { return at(pos).state == State::FreeBuild; }
int64_t BuildingTeam::getLeftTime(int pos) { return at(pos).number("finish_left_ts"); }
bool BuildingTeam::getDoFree(int pos) { return at(pos).number("do_free") == 1; }
bool BuildingTeam::getDropAccFree(int pos) { return at(pos).number("drop_acc_free") == 1; }
