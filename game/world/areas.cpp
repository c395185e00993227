#include "game/world/areas.h"

#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/player/refetch.h"
#include "game/player/uinfo.h"

namespace {

constexpr int kView = 1, kCastles = 2;

const Loads entry{Loads::WORLD, [] { refetch(session(), {InfoType::WORLD_AREAS}); }};

}  // namespace

Json Areas::record(int area) { return rows::find(Uinfo::getInfoFromLocal(InfoType::WORLD_AREAS), "world_pos", area); }
bool Areas::isOpen(int area) { return record(area)["open"].whole() >= kView; }
bool Areas::isOpenForCastles(int area) { return record(area)["open"].whole() >= kCastles; }
std::string Areas::name(int area) { return ConfigData::find("world_area", area).text(); }
