/*
 * Works out what a house is and when it can be used from its JSON row, anew at each call. The
 * other answers start from type(), directly or through kind(), except for pause(), which reads the
 * row's times alone. A positive "alter" therefore changes kind, troop and configuration together.
 */
#include "game/wars/house.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/player/player_ids.h"

// No time is compared here: with building_type 10001 and alter 10002 the answer is 10002 for as
// long as the row carries that alter.
int House::type() const { return (row["alter"].whole() > 0 ? row["alter"] : row["building_type"]).as<int>(); }
Json House::rule() const { return ConfigData::find("new_inner_castle_extra_building", type(), row["building_lv"].whole()); }

House::Kind House::kind() const {
  using namespace CPT_BUILDING_TYPE;
  const int what = type();
  // This and the next test rely on the order of the constants: a type numbered between the two
  // ends falls into that kind.
  if (what >= CORN_ROOM && what <= WOOD_ROOM) return Kind::Harvest;
  if (what >= CAVALRY_ROOM && what <= ARCHER_ROOM) return Kind::Barracks;
  return what == NINE_DRAGON_ROOM || what == FETE_GOD_ROOM ? Kind::Ritual : Kind::Bonus;
}

int House::troop() const {
  using namespace CPT_BUILDING_TYPE;
  switch (type()) {
    case FOOT_ROOM: return SoldierType::FOOT;
    case ARCHER_ROOM: return SoldierType::ARCHER;
    case CAVALRY_ROOM: return SoldierType::RIDER;
    default: return 0;
  }
}

std::optional<House::Pause> House::pause(int64_t now) const {
  if (const int64_t built = row["alter_end_ts"].whole(); row["alter"].whole() > 0 && now < built) return Pause{"建造中：{1}", built};
  const auto [works, rests] = numbers<2>(row["value"].text());           // until then
  // With works 100 and rests 200, time 50 gives a pause until 100, time 150 one until 200, and
  // time 200 none.
  if (rests <= now) return {};
  return works > now ? Pause{"效果剩余时间：{1}", works} : Pause{"冷却时间：{1}", rests};
}

std::optional<int64_t> House::due() const {
  if (kind() != Kind::Harvest) return {};
  // Rebuilding puts the harvest off: value 100 with alter_end_ts 300 gives 300.
  return std::max(row["value"].whole(), row["alter"].whole() > 0 ? row["alter_end_ts"].whole() : 0);
}
