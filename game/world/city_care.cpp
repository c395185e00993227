#include "game/world/city_care.h"

#include "game/config/config_data.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/net/ask.h"
#include "game/player/refetch.h"
#include "game/ui/question.h"
#include "game/world/land.h"

void repairCity(Scope& scope, const Json& castle, const std::string& name, Fn repaired) {
  const Land place{castle};
  std::string price;
  for (const Item& item : getRewardTable(ConfigData::find("city_repair", place.type(), place.ownLevel())["repair"]))
    price += "\n" + tr("{1}{2}", {getItemInfo(item).name, item.count});
  yesno(scope, {.text = runs("{1}受损需要修复，\n主公是否花费{2} 修复城池？", {}, {name, price})}, [&scope, place, repaired = std::move(repaired)] {
    const auto paid = [](const Reply&) { refetch(session(), {InfoType::RESOURCE, InfoType::ITEM}); };
    ask(scope, Request("repairCity", place.castleId()).store(paid), [repaired](const Reply&) { repaired(); });
  });
}

void leaveCity(Scope& scope, const Json& castle, const std::string& name, Fn left) {
  const Runs text = name.empty() ? runs("确定放弃这座城池么？") : runs("确定放弃{1}么？", {}, {name});
  yesno(scope, {.text = text, .yes = "确认"},
        [&scope, castle, left = std::move(left)] { ask(scope, Request("giveupCity", Land{castle}.castleId()), [left](const Reply&) { left(); }); });
}
