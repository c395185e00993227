// A barracks: how many soldiers it holds, the teams that it recruits one after the other, and the next one.
#include "engine/action.h"
#include "engine/ui/layout.h"
#include "engine/ui/slider.h"
#include "game/buildings/recruiting.h"
#include "game/city/jobs.h"
#include "game/city/produce_team.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/names.h"
#include "game/config/pictures.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/items/remedy.h"
#include "game/player/bonuses.h"
#include "game/player/building.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/player/soldier_operate.h"
#include "game/ui/dialog.h"
#include "game/ui/help_id.h"
#include "game/ui/red_point.h"

namespace {

using namespace BuildingType;
using SoldierOperate::CampTip;

struct Place {
  int barracks;
  const char* name;                                        // of its pictures
  Point flag;
};
constexpr Place kPlaces[] = {{BARRACKS_FOOT, "foot", {526, 230}},
                             {BARRACKS_ARCHER, "archers", {320, 236}},
                             {BARRACKS_CAVALRY, "riders", {240, 234}},
                             {BARRACKS_MILITIA, "militia", {206, 238}}};

struct Troop {
  const char* strength;
  int pack;                                                // of VIP, from which on he can be bought
};
constexpr Troop kTroops[] = {{}, {"善防守，可克制弓兵", 2}, {"善远攻，可克制骑兵", 4}, {"善冲锋，可克制步兵", 3}};

constexpr const char *kWorking = "soldier_employ_proudce", *kWaiting = "soldier_employ_wait", *kOrder = "soldier_employ_operate",
                     *kMilitiaOrder = "soldier_employ_operate2", *kOther = "soldier_employ_other";

class SoldierEmploy : public Dialog {
 public:
  SoldierEmploy() {
    ui["btn_buy"].onTap([this] { buySoldiers(); });
    ui["btn_time"].onTap([this] { openDialog("SoldierEmploy_buff", "addtime", barracks, changed()); });
  }

 private:
  void open(const Args& given) override {
    if (given.el(1)) barracks = Building{given.el(1)}.type();
    troop = SoldierOperate::getSoldierTypeByBuildingType(barracks);
    if (troop < SoldierType::FOOT || troop > SoldierType::RIDER) return close();
    production = buildingTypeToProduceType(barracks);
    camp = {};
    begun = 0;
    refreshOn({EventName::RESOURCE_INFO_UPDATED, EventName::UPDATE_SOLDIER_NUM});
    shown.on(EventName::PRODUCE_UPDATE, ours([this](const Json& row) { follow(row); }));
    shown.on(EventName::PRODUCE_FINISH, ours([this](const Json&) { close(); }));          // they are collected in the city
    shown.on(EventName::PRODUCE_FINAL_END, ours([this](const Json&) { fetch(Wait::Box); }));
    shown.every(1, [this] { writeBuff(); });
    refresh();
    fetch(Wait::Block, [this, extends = given.el(2).whole() == 1] {
      showNext(0.4);
      if (extends) openDialog("SoldierEmploy_buff", "addtime", barracks, changed(), Fn(shown.guard([this] { pointAtTime(); })));
    });
  }

  std::function<void(const Json&)> ours(std::function<void(const Json&)> act) const {
    return [this, act = std::move(act)](const Json& row) {
      if (Product{row}.type() == production) act(row);
    };
  }
  Fn changed() {                                           // what the barracks can do has been raised
    return shown.guard([this] { begin(); });
  }

  void fetch(Wait wait, Fn then = {}) {
    ask(shown, Request("getSoldiers2", barracks).wait(wait), [this, then = std::move(then)](const Reply& reply) {
      camp = reply.el(2).el(1);
      savedFood = reply.el(2).el(2).whole();
      working = reply.el(3);
      waiting = reply.el(4);
      SoldierOperate::setSoldierNum(troop, camp["soldier_count"].whole());
      if (!matchQueue()) return close();
      begin();
      if (then) then();
    });
  }

  // The city counts the same team down, and may be behind. False: it has to collect them first.
  bool matchQueue() const {
    constexpr int kUnknown = 2;
    if (!ProduceTeam::isProducing(production)) return true;
    if (rows::find(waiting, "type", kUnknown)) {
      ProduceTeam::call_refreshWithServer(session());
      return false;
    }
    ProduceTeam::update(production, working.el(1)["left_ts"].whole());
    return ProduceTeam::isProducingExist(production);
  }

  void begin() {                                           // with as many as the next team can be
    rules = recruitingAt(barracks, troop, camp, savedFood);
    percent = room() > 0 ? 100 : 5;
    minutes = minutesAt(percent, rules.longest);
    begun = startOf(ProduceTeam::getProduceInfo(production));
    refresh();
  }

  static int64_t startOf(const Json& row) { return Product{row}.order()["begin_ts"].whole(); }
  void follow(const Json& row) {
    if (camp && begun != startOf(row)) {                   // the next team has taken its turn
      begun = startOf(row);
      return fetch(Wait::Quiet);
    }
    for (const Widget& cell : atWork) writeTime(cell);
  }

  int64_t held() const { return std::max<int64_t>(0, SoldierOperate::getSoldierNum(troop)); }
  int64_t room() const { return SoldierOperate::getCampMaxSoldier(barracks) - held(); }
  size_t places() const { return static_cast<size_t>(SoldierOperate::getCampCaplv(barracks)) + 1; }
  size_t teams() const { return working.size() + waiting.size(); }
  Json nextPlace() const { return ConfigData::find("lv_gold_barr", SoldierOperate::getCampCaplv(barracks) + 1); }
  bool isMilitia() const { return barracks == BARRACKS_MILITIA; }

  void refresh() override {
    drawHead();
    writeBuff();
    drawList();
  }

  void drawHead() {
    const std::string name = ConfigData::getBuildingName(barracks);
    const int level = Uinfo::getBuildingLvByType(barracks);
    const Place& place = *std::ranges::find(kPlaces, barracks, &Place::barracks);
    title({name, level});
    ui["pnl_scene"].picture(fmt::format("scene/{}.png", place.name));
    ui["flag"].picture(fmt::format("scene/flag-{}.png", place.name)).place(place.flag);
    ui["img_icon"].picture(getMilitaryTypeByMilitaryVal(troop));
    ui["pnl_type"]["lbl_title"].text(tr("Lv.{1} {2}", {level, name}));
    ui["lbl_desc"].text(tr(kTroops[troop].strength));
    ui["lbl_stars"].text(fmt::format("x{}", SoldierOperate::getCampCaplv(barracks)));

    const int64_t most = SoldierOperate::getCampMaxSoldier(barracks);
    ui["pnl_now"]["lbl_num"].text(std::to_string(held()));
    ui["pnl_max"]["lbl_num"].text(std::to_string(most));
    ui["pb_soldiers"].percent(percentOf(held(), most));
    for (const char* part : {"btn_buy", "lbl_buy"}) ui[part].grey(!SoldierOperate::isEnableForceEmploy(troop));
    ui["pnl_time"].show(static_cast<bool>(ConfigData::find("lv_barr_upgrade", SoldierOperate::getCampTsLv(barracks) + 1)));
    redPoint(ui["btn_time"], SoldierOperate::needCampTsTip(barracks) == CampTip::RedPoint ? kCall : 0);
  }

  void writeBuff() const {
    const bool lasts = std::ranges::any_of(Uinfo::getInfoFromLocal(InfoType::BUFF_SOLDIER_MILITARY),
                                           [](const Json& buff) { return buff["ts"].whole() > getSvcTime(); });
    ui["pnl_buff"].show(lasts);
    if (lasts) ui["lbl_buff"].text(plain(Uinfo::getMillitarySoldierBuffAdd()));
  }

  void drawList() {
    atWork.clear();
    if (!camp) return void(renewCells(ui["list"], {}));
    std::vector<const char*> kinds(working.size(), kWorking);
    kinds.insert(kinds.end(), waiting.size(), kWaiting);
    if (kinds.size() < places()) kinds.push_back(isMilitia() ? kMilitiaOrder : kOrder);
    if (kinds.size() < places()) kinds.resize(places(), kOther);
    if (nextPlace()) kinds.push_back(kOther);

    const std::vector<Widget> cells = renewCells(ui["list"], kinds);
    auto cell = cells.begin();
    for (const Json& team : working) drawWorking(*cell++, team);
    for (const Json& team : waiting) drawWaiting(*cell++, team);
    if (teams() < places()) drawOrder(*cell++);
    for (; cell != cells.end(); ++cell) drawOther(*cell, nextPlace() && cell + 1 == cells.end());
    townBelow(ui, ui["list"]);
  }

  void drawTeam(const Widget& cell, const std::string& count) const {
    cell["img_icon"].picture(getMilitaryTypeByMilitaryVal(troop));
    cell["lbl_count"].text(tr("募兵数 {1}", {count}));
  }
  void drawWorking(const Widget& cell, const Json& team) {
    drawTeam(cell, team["soldier_count"].text());
    atWork.push_back(cell);
    writeTime(cell);
    const bool isFree = ProduceTeam::getDropAccFree(barracks);
    layouts::setStyle(*cell["btn"].node(), isFree ? "to-green" : "to-purple");
    cell["btn"].text(tr(isFree ? "免费加速" : "加速")).onTap([this, isFree] {
      constexpr int kSoldiers = 2;
      if (!isFree) return openSpeedUp(Uinfo::getBinfoByPos(barracks), WAY_TYPE::BUYSOLDIER_SPEEDUP);
      ProduceTeam::quickBuildByMonster(kSoldiers, barracks, shown.guard([this] { fetch(Wait::Box); }));
    });
  }
  void writeTime(const Widget& cell) const {
    const int64_t left = ProduceTeam::getLeftTime(production);
    const auto total = static_cast<double>(ProduceTeam::getMaxProduceTime(production));
    cell["lbl_time"].text(tr("招募中 {1}", {timeText(left, TimeText::HourClock)}));
    cell["pb"].percent(total > 0 ? 100 * (total - static_cast<double>(left)) / total : 0);
  }

  void drawWaiting(const Widget& cell, const Json& team) {
    drawTeam(cell, numberFormat(team["soldier_count"].whole()));
    cell["lbl_time"].text(tr("等待招募 {1}", {timeText(team["need_time"].whole(), TimeText::HourClock)}));
    cell["btn"].onTap([this, id = team["id"]] { cancel(id); });
  }
  void cancel(const Json& id) {
    const auto book = [](const Reply& reply) {
      Items back;
      for (const int resource : {SILVER, WOOD, FOOD, IRON})
        if (const int64_t count = reply.el(resource + 1).whole(); count > 0) back.push_back({resource, count});
      addItems(back, Show::None);
    };
    ask(shown, Request("cancelSoldierWaitTeam", id, barracks, troop).wait(Wait::Box).once().store(book), [this, id](const Reply&) {
      rows::remove(waiting, "id", id.whole());             // not to be cancelled again until the rows have come
      refresh();
      fetch(Wait::Box);
    });
  }

  void drawOther(const Widget& cell, bool extends) {
    const int64_t more = nextPlace()["g_add_max"].whole() * (isMilitia() ? 2 : 1);
    cell["lbl_text"].text(extends ? tr("扩建队列(容量+{1})", {more}) : tr("空闲中")).color(extends ? kCream : kIdle);
    cell["btn"].show(extends).onTap([this] { openDialog("SoldierEmploy_buff", "extend", barracks, changed()); });
  }

  void drawOrder(const Widget& cell) {
    const auto slider = cell["slider"].as<Slider>();
    slider->setPercent(percent);
    slider->onSlide([this, cell](double to) {
      minutes = minutesAt(percent = to, rules.longest);
      writeOrder(cell);
    });
    slider->onRelease([this, cell] {
      cell["slider"].percent(percent = percentAt(minutes, rules.longest));
      if (room() <= 0) tell(Tell::Toast, runs("兵营中无法容纳这么多兵"));
    });
    cell["btn"].grey(room() <= 0).onTap([this] { recruit(); }, SoundType::RECRUIT_SOLDIERS);
    writeOrder(cell);
  }
  void writeOrder(const Widget& cell) const {
    constexpr int64_t kMinute = 60;
    const CostLook look{.icon = true, .size = 28, .need = kCream};
    const Items cost = rules.cost(minutes);
    cell["lbl_count"].text(tr("募兵数 {1}", {rules.soldiers(minutes)})).color(room() > 0 ? kGold : DarkWindowTxtColor::RED);
    cell["lbl_time"].text(tr("耗时 {1}", {timeText(minutes * kMinute, TimeText::HourClock)}));
    write(cell["pnl_cost"], costRuns({cost.front()}, look), kLeft);
    if (cost.size() > 1)
      write(cell["pnl_extra"],
            runs("额外消耗{1}:", {DarkWindowTxtColor::CUSTOM}, {ConfigData::getItemName(cost[1].id)}, 24) + costRuns({cost[1]}, {.size = 24}), kLeft);
  }

  void recruit() {
    if (room() <= 0) return tell(Tell::Toast, runs(nextPlace() ? "当前兵力已满，扩建或升级兵营可增加兵力上限" : "当前兵力已满"));
    const Source source{
        .screen = UI_TYPE::BUILDING, .building = barracks, .way = WAY_TYPE::START_BUY_SOLDIER, .then = shown.guard([this] { begin(); })};
    if (!checkRes(rules.cost(minutes), source)) return;
    ProduceTeam::produceSoldier(shown, production, barracks, troop, minutes, [this](const Json& nowWorking, const Json& nowWaiting) {
      working = nowWorking;
      waiting = nowWaiting;
      begin();
      showNext(0.8);
    });
  }

  void showNext(double seconds) {                          // the row after the teams, where these fill the screen
    constexpr size_t kFull = 5;
    if (teams() < kFull || teams() == places()) return;
    shown.after(0, [this, seconds] {
      const size_t count = places() + (nextPlace() ? 1 : 0);
      scrollTo(ui["list"], static_cast<int>(teams()) + 1, static_cast<int>(count), seconds);
    });
  }

  void buySoldiers() {
    if (!SoldierOperate::isEnableForceEmploy(troop)) return tell(Tell::Toast, runs("开启功能需要购买VIP{1}礼包", {}, {kTroops[troop].pack}));
    const Json wanted = Json::map({{"type", fmt::format("soldier{}", troop)}, {"id", SoldierOperate::getVipShopId(troop)}});
    openShop(Shelf::OFFERS, {.then = shown.guard([this] { fetch(Wait::Box); })}, wanted);
  }

  void pointAtTime() const { ui["btn_time"].node()->run(sequence(scaleTo(0.4, {1.3f, 1.3f}), scaleTo(0.4, {1, 1}))); }

  static constexpr Color kGold{0xdf, 0xa6, 0x40}, kIdle{0xa5, 0x92, 0x63}, kCream{0xe8, 0xd3, 0xa0};

  int barracks = 0, troop = 0;
  std::string production{};
  Json camp{}, working{}, waiting{};                       // nothing before the answer
  int64_t savedFood = 0, begun = 0;                        // begun: when the team at work did
  Recruiting rules{};
  double percent = 0;                                      // of the slider
  int minutes = 0;
  std::vector<Widget> atWork{};
};
const Json kSample = Json::map({{Building::kPos, BARRACKS_FOOT}, {Building::kType, BARRACKS_FOOT}, {Building::kLevel, 25}});
const DialogEntry<SoldierEmploy> entry{"SoldierEmploy",
                                       {.layout = "SoldierEmploy2", .title = "{1}{2}级", .help = HelpID::SOLDIER, .full = true, .sample = {kSample}}};

}  // namespace
