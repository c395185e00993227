// Officers call players of their state to come and live beside them: the window in which one does, and the sign over his castle.
#include "game/world/summons.h"

#include "engine/ui/layout.h"
#include "game/config/lookups.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/castle_move.h"
#include "game/items/remedy.h"
#include "game/player/building.h"
#include "game/player/lord.h"
#include "game/player/refetch.h"
#include "game/ui/countdown.h"
#include "game/ui/managers.h"
#include "game/world/areas.h"
#include "game/world/overlays.h"
#include "game/world/world.h"

namespace {

constexpr int kOrder = CastleMove::kFirstOrder;            // what a summons costs

struct Summons {                                           // of today
  int64_t cost = 0, players = 0, left = 0;
  bool isFree = false;
};
Summons readSummons(const Json& told) {
  return {told["cost"].whole(), told["call_players"].whole(), std::max<int64_t>(0, told["max"].whole() - told["docount"].whole()),
          told["free_docount"].whole() < told["s_free_max"].whole()};
}

void offerOrders(int64_t missing) {
  const Runs text = runs("物品数量不足,还需要{1}个{2},前往商店购买么？", {}, {missing, ConfigData::getItemName(kOrder)});
  yesno(session(), {.text = text, .yes = "确认"}, [] {
    if (!Uinfo::hasBuilding(BuildingType::SHOP)) return tell(Tell::Window, runs("商城未建造"));
    openShop(Shelf::LAST_SEEN, {.item = kOrder});
  });
}

class CallOthers : public Dialog {
 public:
  CallOthers() {
    ui["btn_yes"].onTap([this] { call(); });
    ui["btn_no"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {
    today = readSummons(given.el(1));
    ui["edit_level"].text("");
    refresh();
  }

  void refresh() override {
    ui["txt_num"].text(tr("可立即召唤{1}名本国玩家降临本区域。", {today.players}));
    ui["txt_limitCallNum"].text(tr("今日还可召唤{1}次", {today.left}));
    ui["txt_free_cost"].show(today.isFree);
    ui["pnl_cost"].show(!today.isFree);
    drawItem(ui["cell"], {kOrder, today.cost}, {.count = false});
    using namespace LightWindowTxtColor;
    write(ui["pnl_richTxt"], costRuns({{kOrder, today.cost}}, {.size = 24, .need = CUSTOM, .enough = GREEN, .tooFew = RED}), kLeft);
  }

  void call() {
    const int64_t typed = Json(ui["edit_level"].text()).whole(), held = getItemNum(kOrder);
    close();
    if (!today.isFree && held < today.cost) return offerOrders(today.cost - held);
    const int64_t level = typed >= 1 && typed <= UserConfig::MAX_LEVEL ? typed : 1;
    const auto changed = [](const Reply&) {
      refetch(session(), {InfoType::ITEM});
      World::refresh();
    };
    ask(life, Request("singsSummons", level).store(changed), [](const Reply&) { tell(Tell::Toast, runs("已发起召唤")); });
  }

  Summons today;
};

const Json kSample = Json::map({{"cost", 10}, {"call_players", 8}, {"docount", 1}, {"max", 3}, {"free_docount", 1}, {"s_free_max", 1}});
const DialogEntry<CallOthers> entry{"callOtherWindow", {.layout = "callOtherWindow", .sample = {kSample}}};

// ---- The sign over a castle whose lord calls

void follow(const Land& land) {
  constexpr int kLevel = 45;
  if (Uinfo::getPlayerLv() < kLevel) return tell(Tell::Window, runs("45级及以上的玩家才可以响应召唤..."));
  yesno(session(), {.text = runs("响应召唤将迁移至该城池附近"), .yes = "确认"}, [land] {
    const std::string area = Areas::name(land.spot().area());
    ask(session(), Request("ACSummons", land.castleId()).store(CastleMove::keepCastle(2)),
        [area](const Reply&) { tell(Tell::Toast, runs("已抵达{1}！", {}, {area})); });
  });
}

void remind() {                                            // his own friends, once more
  yesno(session(), {.text = runs("您已发起召唤，是否在国家聊天再次发送邀请？"), .yes = "确认"},
        [] { ask(session(), Request("sendSummonsToChat").wait(Wait::Box), [](const Reply&) { tell(Tell::Toast, runs("邀请已发送至国家聊天")); }); });
}

void tapSign(const Land& land) {
  if (land.row["sms_ets"].whole() < getSvcTime()) {
    tell(Tell::Window, runs("召唤结束"));
    return World::refresh();
  }
  if (land.spot() == Spot::of(Uinfo::getCastleId()))
    remind();
  else
    follow(land);
}

void addSign(const Land& land) {
  const int64_t free = land.row["sms_count"].whole(), places = land.row["sms_max"].whole();
  if (land.type() != LandType::CASTLE || land.state() != Uinfo::getUState() || free <= 0) return;
  const NodePtr node = layouts::make("map_pnl_crsd");
  const Widget sign(node);
  const Point middle = land.middle();
  sign["lbl_member"].text(fmt::format("{}/{}", places - free, places));
  sign["lbl_time"].text(tr("倒计时结束"));
  sign.onTap([land] { tapSign(land); });
  overlays::put("summons", land.castleId(), {{middle.x - 0.9f, middle.y + 0.9f}, overlays::Layer::Panels, 5}, node);
  countdown(session(), sign["lbl_time"], {.end = land.row["sms_ets"].whole(), .style = TimeText::ShortClock, .pattern = runs("倒计时 {1}")},
            [sign] { sign["lbl_time"].text(tr("倒计时结束")); });
}

const LandPart sign{addSign};

}  // namespace

void startSummons(Scope& scope) {
  const auto full = [] { tell(Tell::Window, runs("今日召唤次数已达上限")); };
  ask(scope, Request("getSummonsInfo"), [full](const Reply& reply) {
    if (readSummons(reply.el(2)).left <= 0) return full();
    openDialog("callOtherWindow", reply.el(2));
  });
}
