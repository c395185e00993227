#include "game/world/output.h"

#include "game/config/config_data.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/player/bonuses.h"

namespace {

using namespace LandType;

bool isSeasons(const Land& land, const Season& season) { return land.type() == NEW_CAPITAL || (land.type() == NEW_FAMOUS && season.imperial); }

}  // namespace

CastleOutput outputAt(const Json& castle, const Land& land, const Season& season, int64_t now) {
  if (castle["sp_pro_drop"]) {
    const int64_t start = castle["sp_pro_update_ts"].whole(), end = plus(start, castle["sp_pro_need_ts"].whole());
    return {.goods = kindsOf(castle["sp_pro_drop"]),
            .start = start,
            .end = end,
            .isOffered = now >= end,
            .isReady = now >= end,
            .isSpecial = true,
            .shares = castle["sp_pro_limit_count"].whole()};
  }
  CastleOutput output{.goods = kindsOf(castle["drop"]), .cost = getRewardTable(castle["need_item"])};
  if (const Json end = castle["new_inner_end_ts"]; end && isSeasons(land, season)) {     // periods that nobody levied wait there
    output.start = castle["new_inner_start_ts"].whole();
    output.end = end.whole();
    output.isOffered = output.isReady = castle["new_inner_receive_count"].whole() > 0 || now >= output.end;
    return output;
  }
  const bool isPrivileged = castle["hasPrivilege"].whole() == 1;         // he needn't wait
  output.start = castle["start_ts"].whole();
  output.end = castle["end_ts"].whole();
  output.isReady = isPrivileged || now >= output.end;
  output.offered = castle["ready_ts"].whole();
  output.isOffered = output.isReady || now >= output.offered;
  return output;
}

Items kindsOf(const Json& ids) {
  Items all;
  for (const int64_t id : numbers(ids.text()))
    if (ConfigData::find("item", id)) all.push_back({static_cast<int>(id), 1});
  return all;
}

bool isHastened() {
  constexpr int kBuff = 3101;
  return Uinfo::getBuffSumByType(kBuff) > 0;
}
