#include "game/bars/sign_in.h"

#include "game/items/gain.h"
#include "game/player/activity.h"

Items signInItems(const Json& result, bool isLater) {
  Json rows = Json::array();
  const auto add = [&](const Json& count) {
    if (count.whole() > 0) rows.add(Json::map({{"itemid", result["itemid"]}, {"count", count}}));
  };
  if (!isLater) add(result["normal_count"]);
  add(result["vip_count"]);
  return getRewardTable(rows);
}

void bookSignIn(const Items& items) {
  addItems(items, Show::None);
  setRedSpot(kSignIn, false);
}
