#include "game/city/jobs.h"

#include "game/city/building_team.h"
#include "game/city/produce_team.h"
#include "game/city/timed_rows.h"
#include "game/config/level_stages.h"
#include "game/config/lookups.h"
#include "game/config/names.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/player/building.h"
#include "game/player/soldier_operate.h"

std::optional<Job> jobAt(int pos) {
  const Json plot = Uinfo::getBinfoByPos(pos);
  Job job{.pos = pos, .work = BuildingTeam::workAt(pos), .building = Building{plot}.type(), .level = Building{plot}.level()};
  if (job.work != BuildingState::NONE) {
    if (job.work != BuildingState::TRANSFORM) job.building = Building{BuildingTeam::rowAt(pos)}.type();   // an empty field can become any
    job.end = getSvcTime() + BuildingTeam::getLeftTime(pos);
    job.total = BuildingTeam::getNeedTime(job.work, job.building, job.level);
    job.free = BuildingTeam::canBuildFree(pos);
    job.price = BuildingTeam::getQuickBuildGold(pos);
    return job;
  }
  return soldiersJobAt(pos);
}

std::optional<Job> soldiersJobAt(int pos) {
  if (!SoldierOperate::getSoldierTypeByBuildingType(pos)) return {};
  const Json plot = Uinfo::getBinfoByPos(pos);
  Job job{.pos = pos, .work = BuildingState::PRODUCING, .building = Building{plot}.type(), .level = Building{plot}.level()};
  const std::string soldiers = buildingTypeToProduceType(pos);
  if (!ProduceTeam::isProducingExist(soldiers)) return {};
  job.end = getSvcTime() + ProduceTeam::getLeftTime(soldiers);
  job.total = ProduceTeam::getMaxProduceTime(soldiers);
  job.price = ProduceTeam::getquickProduceGold(soldiers);
  return job;
}

void finishJob(Scope& scope, const std::optional<Job>& job, Deal deal, std::function<void(bool ok)> then) {
  if (!job) return;
  if (job->work == BuildingState::PRODUCING)
    ProduceTeam::quickBuild(scope, job->pos, std::move(deal), std::move(then));
  else
    BuildingTeam::quickBuild(scope, job->pos, std::move(deal), std::move(then));
}

void shortenJob(Scope& scope, const std::optional<Job>& job, int item, Fn then) {
  constexpr int kOwned = 1, kBuilding = 1, kSoldiers = 2;
  if (!job) return;
  const BuildingState work = job->work;
  const auto book = [work, then = scope.guard(std::move(then))](const Reply& reply) {
    tellSaved(reply.el(3));
    refetchJobs(session(), work, then);
  };
  ask(scope, Request("useAdvaceItem", item, kOwned, work == BuildingState::PRODUCING ? kSoldiers : kBuilding, job->pos)
                 .tell(Tell::Toast)
                 .store(spent({{item, 1}}))
                 .store(book));
}

void refetchJobs(Scope& scope, BuildingState work, Fn then) {
  (work == BuildingState::PRODUCING ? ProduceTeam::call_refreshWithServer : BuildingTeam::call_refreshWithSvc)(scope, std::move(then));
}
