// The second building queue is rented: for free once, with an order, or for gold.
#include "game/city/building_team.h"
#include "game/core/session.h"
#include "game/items/spend.h"
#include "game/player/local_cache.h"
#include "game/player/refetch.h"
#include "game/ui/effects.h"
#include "game/ui/managers.h"

namespace {

enum Way { DayForGold = 1, WeekForGold = 2, Trial = 3, DayForOrder = 4, WeekForOrder = 5 };
constexpr int kDayOrder = 11022, kWeekOrder = 11025;

class BuildingTeamAdd : public Dialog {
 public:
  BuildingTeamAdd() : week(ui["desc_2"].text()) {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn1"].onTap([this] { rent(offer["free_num"].whole() > 0 ? Trial : getItemNum(kDayOrder) > 0 ? DayForOrder : DayForGold); });
    ui["btn2"].onTap([this] { rent(getItemNum(kWeekOrder) > 0 ? WeekForOrder : WeekForGold); });
  }

 private:
  void open(const Args& given) override {
    then = given.call(1);
    known = false;
    offer = {};
    refresh();
    LocalCache::safeGet(shown, Cache::FREE_UNLOCK_BUILDING_TEAM, [this](const Reply& reply) {
      known = true;
      if (reply.el(1).whole() == 1)
        offer = reply.el(2);
      else
        LocalCache::setDirty(Cache::FREE_UNLOCK_BUILDING_TEAM);
      refresh();
    });
  }

  void refresh() override {
    const bool isFree = offer["free_num"].whole() > 0;
    ui["desc_1"].text(tr(isFree ? "免费试用1天" : getItemNum(kDayOrder) > 0 ? "建造队征召1天" : "200元宝征召1天"));
    ui["desc_2"].text(getItemNum(kWeekOrder) > 0 ? tr("建造队征召7天") : week);
    highlight(ui["btn1"], ButtonEffect::RECT, isFree);
    constexpr const char* kBack[] = {"首次购买征召队列邮件返还{1}元宝", "第二次购买征召队列邮件返还{1}元宝", "本次购买征召队列邮件返还{1}元宝"};
    const int64_t back = offer["gold_rwd"].whole(), bought = std::clamp<int64_t>(offer["gold_num"].whole(), 0, 2);
    ui["lbl_count_tip"].text(back > 0 ? tr(kBack[bought], {back}) : " ");
  }

  void rent(Way way) {
    if (!known) return;
    close();
    BuildingTeam::unlockBuildingTeam(way, then);
  }

  std::string week;                                        // what the layout says of it
  std::function<void(const Json&)> then{};
  Json offer{};
  bool known = false;
};
const DialogEntry<BuildingTeamAdd> entry{"BuildingTeamAdd", {.layout = "BuildingTeamAdd"}};

}  // namespace

void BuildingTeam::unlockBuildingTeam(int way, OnReply then) {
  const auto book = [way](const Reply& reply) {
    tell(Tell::Toast, runs("开启成功"));
    take(reply.el(3));
    LocalCache::setData(Cache::FREE_UNLOCK_BUILDING_TEAM, Json::array({1, reply.el(4)}));
    if (way == DayForOrder || way == WeekForOrder) refetch(session(), {InfoType::ITEM});
  };
  Deal deal;
  if (way == DayForGold || way == WeekForGold) {
    const int price = way == DayForGold ? 200 : 1000, days = way == DayForGold ? 1 : 7;
    deal = {.cost = gold(price),
            .question = {.text = runs("花费{1}元宝可征召商用建造队{2}天", {}, {price, days})},
            .source = {.screen = UI_TYPE::BUY_PEOPLE, .way = WAY_TYPE::BUY_PEOPLE}};
  }
  spend(session(), deal, Request("addBuildingTeam", way).store(book).store(spentOf(GOLD, 2)), std::move(then));
}
