#include "game/world/treasure_dig.h"

#include "game/config/spot.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/player/digging.h"
#include "game/player/lord.h"
#include "game/player/refetch.h"
#include "game/world/capital.h"

namespace {

int64_t priceAt(Spot spot) {
  constexpr int kElsewhere = 100;
  const Uinfo::Dig dig = Uinfo::getMyDig();
  if (dig.done || Spot::of(dig.target) != spot) return Uinfo::getDigCost(kElsewhere);
  const bool isVictor = Capital::holder() == Uinfo::getUState();
  return Uinfo::getDigCost(isVictor ? std::max(0, dig.round - 1) : dig.round);
}

bool isRedCloth(const Item& item) { return item.id >= 2019 && item.id <= 2024; }       // for which he digs

Runs findings(const Items& found, bool isMailed) {
  constexpr float kSize = 28;
  const bool isCloth = std::ranges::any_of(found, isRedCloth);
  Runs things;
  for (const Item& item : found) {
    const ItemView view = getItemInfo(item);
    things.push_back(RTE(" " + amountText(view.name, view.count), kSize, LightWindowTxtColorByQua[view.quality]));
  }
  const char* const text =
      isCloth ? "您累得气喘吁吁，终于挖到了一面红色的布帛,恭喜获得{1} 。" : "地表似乎有些新翻的泥土，您掘地三尺，只挖到了{1} ,再去问问新的坐标吧。";
  const Runs all = placed(text, {LightWindowTxtColor::CUSTOM}, {things}, kSize);
  return isMailed ? all + runs("\n背包已满，宝物已发送至邮箱！", {LightWindowTxtColor::CUSTOM}, {}, kSize) : all;
}

void dig(Scope& scope, const Json& castleId, Fn done) {
  const auto isMailed = [](const Reply& reply) { return reply.el(4).whole() == 1; };
  const auto keep = [isMailed](const Reply& reply) {
    refetch(session(), {InfoType::MY_DIG});
    if (!isMailed(reply)) addItems(getRewardTable(reply.el(3)), Show::None);
  };
  ask(scope, Request("diggingInCenter", castleId).store(keep), [isMailed, done = std::move(done)](const Reply& reply) {
    const Items found = getRewardTable(reply.el(3));
    tell(Tell::Window, found.empty() ? runs("什么也没挖到") : findings(found, isMailed(reply)));
    done();
  });
}

}  // namespace

void digAt(Scope& scope, const Json& castleId, Fn done) {
  const int64_t price = priceAt(Spot::of(castleId));
  const Fn begin = [&scope, castleId, done = std::move(done)] { dig(scope, castleId, done); };
  if (price <= 0) return begin();
  yesno(scope, {.text = runs("挖掘宝物消耗{1}点血战积分", {}, {price})}, begin);
}
