// Makes the work at a place shorter: at once for gold, or by hourglasses from the bag or the shop.

#include "engine/ui/layout.h"
#include "game/city/jobs.h"
#include "game/config/building_look.h"
#include "game/config/config_data.h"
#include "game/config/level_stages.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/player/building.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/soldier_operate.h"
#include "game/player/task.h"
#include "game/ui/countdown.h"
#include "game/ui/effects.h"

namespace {

constexpr Color kCream{255, 241, 207}, kGlow{246, 220, 147}, kLime{49, 255, 90};

Json offerOf(int item) { return ConfigData::find("shop", item, 1); }

// What it is, and what becomes of it.
Runs stepOf(const Job& job, int kind) {
  const auto named = [](int building, int level, Color color) {
    return runs("{1} |{2}", {kCream, color}, {ConfigData::getBuildingName(building), ResourceField::getLVTitleName(level, building)}, 27);
  };
  const auto to = [&job](int level) { return Runs{RTE(ResourceField::getLVTitleName(level, job.building), 27, kLime)}; };
  const Runs now = named(job.building, job.level, kGlow), arrow{RTE(" → ", 27, kCream)};
  switch (job.work) {
    case BuildingState::PRODUCING: {
      const int troop = SoldierOperate::getSoldierTypeByBuildingType(job.pos);
      return now + runs(" ： 招募{1}", {kCream}, {ConfigData::getSoldierName(troop)}, 27);
    }
    case BuildingState::UNDER_DELETE: return now + arrow + to(0);
    case BuildingState::TRANSFORM: return now + arrow + named(kind ? kind : job.building, job.level, kLime);
    default: return now + arrow + to(ResourceField::getNextLevel(job.level, job.building));
  }
}

class SpeedUp : public Dialog {
 public:
  SpeedUp() {
    constexpr int kQuality = 6;
    ui["btn_close"].onTap([this] { close(); });
    const Widget now = ui["now"], icon = now["cell"];
    icon["icon"].picture("item/now.jpg");
    icon["ground"].picture(fmt::format("look/item-{}.png", kQuality));
    icon["qua"].picture(getItemBgByQua(kQuality));
    now["lbl_name"].text(tr("立刻完成"));
    now["btn"].onTap([this] { finish(); });
    layouts::setStyle(*now["btn"].node(), "button-gold");
  }

 private:
  void open(const Args& given) override {
    pos = Building{given.el(1)}.pos();
    way = given.el(2).as<int>();
    kind = given.el(3).as<int>();
    work = way == WAY_TYPE::BUYSOLDIER_SPEEDUP ? BuildingState::PRODUCING : jobAt(pos).value_or(Job()).work;
    if (!running()) return close();
    refreshOn({EventName::INFO_CHANGED});
    shown.every(1, [this] { drawPrice(); });
    refresh();
  }

  void refresh() override {
    const auto job = running();
    if (!job) return leaveDone();
    ui["img_building"].picture(BuildingLook::of(job->building).picture());
    ui["img_troop"].show(isTraining());
    if (isTraining()) ui["img_troop"].picture(getSoldierTypeIcon3(SoldierOperate::getSoldierTypeByBuildingType(pos)));
    write(ui["pnl_from"], stepOf(*job, kind), kLeft);
    const Clock clock{.end = job->end, .pattern = runs("剩余时间： |{1}", {kCream, kWhite}), .stand = kCentred, .bar = ui["pb"], .total = job->total};
    countdown(shown, ui["pnl_time"], clock, [this] { close(); });
    fillList(ui["list"], "bd_speed_up_item", kSooner, [this](const Widget& cell, const Sooner& sooner) { draw(cell, sooner); });
    highlight(ui["now"], ButtonEffect::RECT, isAsked());
    drawPrice();
  }

  void drawPrice() {                                       // of the end, which costs less each minute
    const auto job = running();
    if (!job) return leaveDone();
    const bool isFree = job->price == 0;
    ui["now"]["pnl_price"].show(!isFree)["lbl_price"].text(std::to_string(job->price));
    ui["now"]["btn"].text(tr(isFree ? "免费" : "购买"));
  }

  void draw(const Widget& cell, const Sooner& sooner) {
    const Json offer = offerOf(sooner.item);
    const int64_t held = getItemNum(sooner.item), level = offer["need_user_lv"].whole();
    const std::string name = ConfigData::getItemName(sooner.item);
    const bool isOpen = level <= Uinfo::getPlayerLv();
    cell["pnl_item"].show(isOpen);
    cell["pnl_lock"].show(!isOpen);
    cell["lbl_lock_name"].text(name);
    cell["lbl_lock"].text(tr("{1}级开放", {level}));
    cell["lbl_name"].text(name);
    drawItem(cell["cell"], {sooner.item, held}, {.count = held > 0});
    cell["pnl_price"].show(held == 0)["lbl_price"].text(offer["price"].text());
    cell["btn"].text(tr(held > 0 ? "使用" : "购买")).onTap([this, &sooner, cell] { choose(sooner, cell["cell"]["count"]); });
    layouts::setStyle(*cell["btn"].node(), held > 0 ? "button-green" : "button-wood");
  }

  static std::optional<Job> running(int pos, BuildingState work) {           // what he came for, and nothing that began there since
    const auto job = work == BuildingState::PRODUCING ? soldiersJobAt(pos) : jobAt(pos);
    return job && job->work == work ? job : std::nullopt;
  }
  std::optional<Job> running() const { return running(pos, work); }
  bool isTraining() const { return work == BuildingState::PRODUCING; }
  void leaveDone() {
    tell(Tell::Toast, runs(isTraining() ? "生产完成！" : "建造完成！"));
    close();
  }

  void finish(const char* success = nullptr) {
    const auto job = running();
    if (!job) return leaveDone();
    const Question question{.text = runs("花费{1}元宝可立刻完成", {}, {job->price})};
    finishJob(shown, job, {.question = question, .source = source(GOLD), .checkFirst = true}, [this, success](bool ok) {
      if (ok && success) tell(Tell::Toast, runs(success));
      close();
    });
  }

  void choose(const Sooner& sooner, const Widget& count) {
    constexpr int64_t kMinute = 60;
    const auto job = running();
    if (!job) return leaveDone();
    if (job->price == 0) return finish("免费加速成功！");         // no item is wasted
    const auto go = [this, item = sooner.item, count] {
      if (getItemNum(item) > 0)
        use(item);
      else
        buy(item, count);
    };
    if (sooner.seconds - (job->end - getSvcTime()) <= kMinute) return go();
    yesno(shown, {.text = runs("选择加速的时间超出剩余时间大于{1}分钟以上，请确认是否使用", {}, {1}), .skip = &wastes}, go);
  }

  void use(int item) { shortenJob(shown, running(), item, redrawn()); }
  Fn redrawn() {
    return shown.guard([this] { refresh(); });
  }
  void buy(int item, const Widget& count) {
    const int64_t price = offerOf(item)["price"].whole();
    const Question question{.text = runs("花费{1}元宝购买并使用{2}道具", {}, {price, ConfigData::getItemName(item)}), .skip = &buys};
    const auto used = [item, pos = pos, work = work, redrawn = redrawn()](const Reply&) { shortenJob(session(), running(pos, work), item, redrawn); };
    spend(shown, {.cost = gold(price), .question = question, .source = source(item), .checkFirst = true},
          purchase(item).wait(Wait::Block).store(used), [count](const Reply&) { label_shock(count); });
  }

  Source source(int item) const {
    return {.screen = UI_TYPE::BUILDING, .building = Building{Uinfo::getBinfoByPos(pos)}.type(), .item = item, .way = way};
  }
  static bool isAsked() {                                  // a task wants him to
    constexpr int kHurry = 100003;
    return static_cast<bool>(UinfoInterface::hasTaskByType(kHurry));
  }

  int pos = 0, way = 0, kind = 0;                          // kind: what a field becomes
  BuildingState work{};
  Memo wastes{shown}, buys{shown};                         // he doesn't want to be asked again
};
const Json kSample = Json::map({{Building::kPos, BuildingType::WALL}});
const DialogEntry<SpeedUp> entry{"bd_speed_up", {.layout = "bd_speed_up", .sample = {kSample, WAY_TYPE::BUILDING_UPDATE_SPEEDUP}}};

}  // namespace
