#include "game/cabinet/cabinet.h"

#include "game/city/signs.h"
#include "game/config/ids.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/player/building.h"
#include "game/player/hero_operate.h"
#include "game/player/lord.h"
#include "game/player/records.h"
#include "game/ui/managers.h"

namespace {

bool hasRoom(Duty duty) { return std::ssize(HeroOperate::ids(duty)) < HeroOperate::slots(duty); }

std::optional<Hint> news() {
  const Cabinet cabinet = Cabinet::now();
  const Fn enter = [] { openDialog("Cabinet"); };
  if (cabinet.calls(Cabinet::Counsellor)) return Hint{tr("任务开启"), enter};
  if (cabinet.calls(Cabinet::Books)) return Hint{tr("兵书刷新"), [] { openDialog("BookStore"); }};
  if (cabinet.calls(Cabinet::Treasury) || cabinet.calls(Cabinet::Guards)) return Hint{tr("位置空闲"), enter};
  return {};
}

Json levelOf(const Json& told, Cabinet::Office office) { return told.el(5)[fmt::format("need_lv_{}", int{office})]; }

const Loads sign{Loads::CITY_STATE, [] { hint(session(), BuildingType::COUNSELLOR, news); }};

}  // namespace

Cabinet Cabinet::now() {
  return {.level = Uinfo::getBuildingLvByType(BuildingType::COUNSELLOR),
          .lord = Uinfo::getPlayerLv(),
          .time = getSvcTime(),
          .treasuryHasRoom = hasRoom(Duty::Resource),
          .guardsHaveRoom = hasRoom(Duty::Wall),
          .told = Uinfo::getInfoFromLocal(InfoType::CABINET_OPEN_LV)};
}

int Cabinet::levelFor(Office office) {
  constexpr int kLevels[] = {1, 2, 3, 4, 3};
  return kLevels[office - 1];
}

bool Cabinet::isTold() const { return told.el(5).size() > 0; }

int64_t Cabinet::lordFor(Office office) const { return levelOf(told, office).whole(); }

bool Cabinet::isOpen(Office office) const { return levelOf(told, office) && lord >= lordFor(office) && level >= levelFor(office); }

bool Cabinet::calls(Office office) const {
  if (!isOpen(office)) return false;
  const Json rank = told.el(2);
  switch (office) {
    case Treasury: return treasuryHasRoom;
    case Guards: return guardsHaveRoom;
    case Books: return told.el(3)["goods_reset_ts"].whole() <= time;
    case DrillGround: return false;
    case Counsellor: break;
  }
  switch (told.el(4)["status"].whole()) {
    case 0: return rank.size() > 0;                        // the next rank can be begun
    case 2: return lord >= rank["need_userlv"].whole();    // all that was missing is his level
    default: return true;
  }
}
