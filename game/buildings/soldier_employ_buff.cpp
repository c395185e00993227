// Raises what a barracks can do: one more team and more room for gold, or more time for each team.
#include "game/buildings/recruiting.h"
#include "game/config/config_data.h"
#include "game/config/names.h"
#include "game/core/session.h"
#include "game/items/spend.h"
#include "game/player/lord.h"
#include "game/player/soldier_operate.h"
#include "game/ui/dialog.h"

namespace {

namespace Dark = DarkWindowTxtColor;

constexpr float kLetters = 24;

Runs line(const char* title, const Json& value, const std::string& more = "") {
  return {RTE(tr(title), kLetters, Dark::CUSTOM_YELLOW), RTE(" " + value.text(), kLetters, Dark::BLUE), RTE(more, kLetters, Dark::GOLD)};
}

Runs stars(const char* title, int level) {
  constexpr int kFit = 4;                                  // beside the title
  constexpr Size kStar{26, 26};
  Runs all{RTE(tr(title), kLetters, Dark::CUSTOM_YELLOW)};
  if (level == 0) return all + Runs{RTE(tr("未扩建"), kLetters, Dark::BLUE)};
  for (int i = 0; i < (level > kFit ? 1 : level); ++i) all.push_back(RIE("look/star.png", kStar));
  return level > kFit ? all + Runs{RTE(fmt::format("x{}", level), kLetters, Dark::BLUE)} : all;
}

class SoldierEmployBuff : public Dialog {
 public:
  SoldierEmployBuff() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_buy"].onTap([this] {
      if (addsTime)
        buyTime();
      else
        buyPlace();
    });
  }

 private:
  void open(const Args& given) override {                  // addtime or extend, which barracks, after a purchase, when it closes
    addsTime = given.el(1).text() == "addtime";
    barracks = given.el(2).as<int>();
    bought = given.call(3);
    left = given.call(4);
    refresh();
  }
  void closed() override { left({}); }

  void refresh() override {
    for (const char* panel : {"pnl_now", "pnl_next"}) ui[panel]["line_3"].show(!addsTime);
    if (addsTime)
      showTime();
    else
      showPlace();
  }

  Json nextPlace() const { return ConfigData::find("lv_gold_barr", SoldierOperate::getCampCaplv(barracks) + 1); }
  Json nextTime() const { return ConfigData::find("lv_barr_upgrade", SoldierOperate::getCampTsLv(barracks) + 1); }

  void showPlace() const {
    const bool isMilitia = barracks == BuildingType::BARRACKS_MILITIA;
    const int level = SoldierOperate::getCampCaplv(barracks);
    const int64_t room = SoldierOperate::getCampMaxSoldier(barracks), more = nextPlace()["g_add_max"].whole() * (isMilitia ? 2 : 1);
    const Runs now[] = {stars("当前星级：", level), line("募兵队列:", level + 1), line("兵营容量:", room)};
    const Runs next[] = {stars("下一星级：", level + 1), line("募兵队列:", level + 1, " +1"), line("兵营容量:", room, fmt::format(" +{}", more))};
    for (int i = 0; i < std::ssize(now); ++i) {
      write(ui["pnl_now"][fmt::format("line_{}", i + 1)], now[i], kLeft);
      write(ui["pnl_next"][fmt::format("line_{}", i + 1)], next[i], kLeft);
    }
    const int troop = SoldierOperate::getSoldierTypeByBuildingType(barracks);
    ui["lbl_title"].text(tr("兵营扩建"));
    ui["lbl_tip"].text(isMilitia ? "" : tr("每次扩展兵营，送{1}购买符1枚", {MILITARY_NAME(troop)})).color(Dark::GREEN);
    price({GOLD, nextPlace()["need_gold"].whole()}, tr("扩建"));
  }

  void showTime() const {
    const int level = SoldierOperate::getCampTsLv(barracks);
    const int64_t basic = basicRecruiting(SoldierOperate::getSoldierTypeByBuildingType(barracks)) * int64_t{60};
    const auto fill = [this](const char* panel, const std::string& title, const Run& value) {
      write(ui[panel]["line_1"], {RTE(title, 24, Dark::CUSTOM_YELLOW)}, kCentred);
      write(ui[panel]["line_2"], {value}, kCentred);
    };
    const auto timeAt = [basic](int at) { return RTE(timeText(basic + recruitingExtension(at), TimeText::WordsToMinute), 36, Dark::BLUE); };
    fill("pnl_now", tr("当前每次募兵时间: "), timeAt(level));
    ui["lbl_title"].text(tr("兵营招募加时"));
    ui["lbl_tip"].text(missesLevel() ? tr("需要主公{1}级", {nextTime()["ulv"]}) : "").color(Dark::RED);
    const Items cost = getRewardTable(nextTime()["need_item"]);
    if (!cost.empty()) {
      fill("pnl_next", tr("加时后每次募兵时间: "), timeAt(level + 1));
      write(ui["pnl_next"]["line_3"].show(), {RTE(tr("每次能招更多士兵"), 24, Dark::GREEN)}, kCentred);
      return price(cost.front(), tr("加时"), missesLevel());
    }
    fill("pnl_next", "", RTE(tr("已达到最大募兵加时次数"), 24, Dark::RED));
    for (const char* part : {"pnl_price", "btn_buy"}) ui[part].hide();
  }
  bool missesLevel() const { return nextTime()["ulv"].whole() > Uinfo::getPlayerLv(); }

  void price(const Item& item, const std::string& act, bool isClosed = false) const {
    drawPrice(ui, item);
    ui["btn_buy"].text(act).grey(isClosed);
    for (const char* part : {"pnl_price", "btn_buy"}) ui[part].show();
  }

  void buyPlace() {
    const int64_t gold = nextPlace()["need_gold"].whole();
    const auto gift = [](const Reply& reply) {
      if (reply.el(3).size() > 0) addItems(getRewardTable(Json::array({reply.el(3)})));
    };
    buy({.cost = ::gold(gold), .question = {.text = runs("是否消耗{1}元宝扩建兵营", {}, {gold})}, .source = from(WAY_TYPE::WIDTH_BUILDING)},
        Request("promoteBarrByGold", barracks).store(spentOf(GOLD, 2)).store(gift), SoldierOperate::upgradeCampCapLv);
  }

  void buyTime() {
    if (missesLevel()) return tell(Tell::Window, runs("需要主公{1}级", {}, {nextTime()["ulv"]}));
    const Json cost = nextTime()["need_item"];
    const auto news = [](const Reply&) { tell(Tell::Toast, runs("募兵时间提升")); };
    buy({.cost = getRewardTable(cost),
         .question = {.text = runs("是否消耗{1}募兵加时", {}, {getRewardStr(cost)})},
         .source = from(WAY_TYPE::ADD_BUY_SOLDIER_TIME)},
        Request("promoteBarrBuyTm", barracks).store(spent(2)).store(news), SoldierOperate::upgradeCampTsLv);
  }

  Source from(int way) const { return {.screen = UI_TYPE::BUILDING, .building = barracks, .way = way}; }
  // The question outlasts this window.
  void buy(const Deal& deal, Request request, void (*raise)(int barracks)) {
    request.store([raise, barracks = barracks, bought = bought](const Reply&) {
      raise(barracks);
      bought({});
    });
    close();
    spend(session(), deal, request);
  }

  bool addsTime = false;
  int barracks = 0;
  std::function<void(const Json&)> bought, left;
};
const DialogEntry<SoldierEmployBuff> entry{"SoldierEmploy_buff",
                                           {.layout = "soldier_employ_buff", .sample = {"extend", int(BuildingType::BARRACKS_FOOT)}}};

}  // namespace
