#include "game/city/jobs.h"

#include "game/city/BuildingTeam.h"
#include "game/city/ProduceTeam.h"
#include "game/config/level_stages.h"
#include "game/config/lookups.h"
#include "game/config/names.h"
#include "game/core/server_time.h"
#include "game/player/SoldierOperate.h"
#include "game/player/Uinfo.h"

namespace {

int64_t secondsFor(Work work, int building, int level) {
  constexpr int64_t kTransform = 86400;
  return work == Work::Transform ? kTransform : ConfigData::getBuildingTime(building, work == Work::Demolish ? 0 : level);
}

}  // namespace

std::optional<Job> jobAt(int pos) {
  const Json plot = Uinfo::getBinfoByPos(pos);
  Job job{.pos = pos, .building = plot["building_type"].as<int>(), .level = plot["building_level"].as<int>()};
  for (const int team : {1, 2}) {
    const Json row = BuildingTeam::list(team);
    if (row["building_pos"].whole() != pos || row["isused"].whole() != 1) continue;
    job.work = BuildingTeam::isUnderDelete(pos) ? Work::Demolish : BuildingTeam::isUnderTransform(pos) ? Work::Transform : Work::Build;
    if (!plot) job.building = row["building_type"].as<int>();
    job.end = serverTime() + BuildingTeam::getLeftTime(pos);
    job.total = secondsFor(job.work, row["building_type"].as<int>(), row["building_level"].as<int>());
    job.free = BuildingTeam::canBuildFree(pos);
    job.price = BuildingTeam::getQuickBuildGold(pos);
    return job;
  }
  if (!SoldierOperate::getSoldierTypeByBuildingType(pos)) return {};
  const std::string soldiers = buildingTypeToProduceType(pos);
  if (!ProduceTeam::isProducingExist(soldiers)) return {};
  job.work = Work::Train;
  job.end = serverTime() + ProduceTeam::getLeftTime(soldiers);
  job.total = ProduceTeam::getMaxProduceTime(soldiers);
  job.price = ProduceTeam::getquickProduceGold(soldiers);
  return job;
}

void refetchJobs(Scope& scope, Work work, Fn then) {
  work == Work::Train ? ProduceTeam::call_refreshWithServer(scope, std::move(then)) : BuildingTeam::call_refreshWithSvc(scope, std::move(then));
}

std::string buildingTitle(int building, int level) { return ResourceField::getLVTitleName(level, building) + ConfigData::getBuildingName(building); }
