// The government office: what the city yields, and the levy that brings an hour's worth of it at once.
#include "game/buildings/output.h"
#include "game/buildings/talent_bar.h"
#include "game/city/resource_field.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/items/remedy.h"
#include "game/player/building.h"
#include "game/player/task.h"
#include "game/state/season.h"
#include "game/ui/countdown.h"
#include "game/ui/effects.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

constexpr int64_t kMost = 12, kHour = 3600;                // levies that gather, one each hour
constexpr int kOfficer = 3;                                // of the talents
constexpr int kLevyTask = 100004, kIronLevel = 10;         // of the palace, from which on there is iron

class Office : public Dialog {
 public:
  Office() {
    ui["btn_doTax"].onTap([this] { levy(); });
    ui["btn_city"].onTap([this] {
      if (news) openDialog("OfficeInCity", news, Fn(shown.guard([this] { fetch(); })));
    });
    ui["btn_buyRes"].onTap([this] { openShop(Shelf::OFFERS, {.then = shown.guard([this] { fetch(); })}); });
    ui["btn_buyResGray"].onTap([] { tell(Tell::Toast, runs("主公40级开启该功能")); });
    for (const char* unknown : {"btn_buyRes", "btn_buyResGray"}) ui[unknown].hide();   // until the server has told
  }

 private:
  // "res" when he comes for resources, what to do after each levy, and whether he comes to hire an officer.
  void open(const Args& given) override {
    forResources = given.el(1).text() == "res";
    wantsOfficer = wantsOfficer || given.el(3).flag();
    then = given.calls(2) ? given.call(2) : std::function<void(const Json&)>();
    next.emplace(shown, [this] { fetch(); });
    renewDaily(given);
    officer.open();
    highlight(ui["btn_doTax"], ButtonEffect::RECT, forResources || UinfoInterface::hasTaskByType(kLevyTask));
    title({Uinfo::getBuildingLvByType(BuildingType::PALACE)});
    shown.every(1, [this] { writeLevies(); });
    refresh();
    fetch();
  }
  void closed() override {
    if (std::exchange(fieldsWait, false)) ResourceField::refreshWithServer();
  }

  void fetch() {
    const int64_t asked = deviceTime();
    ask(shown, Request("getGovInfo").wait(Wait::Box).once(), [this, asked](const Reply& reply) {
      news = Json::array({reply.el(2), reply.el(4), reply.el(5)});
      sources = reply.el(3);
      const bool sells = reply.el(9).size() > 0;
      ui["btn_buyRes"].show(sells);
      ui["btn_buyResGray"].show(!sells);
      take(reply.el(6), asked);
      refresh();
      if (reply.el(7).size() > 0) wantsOfficer = false;
      const bool comesToHire = wantsOfficer && !forResources;
      officer.show(reply.el(7), reply.el(8), [this] { fetch(); }, !comesToHire);
      if (comesToHire) officer.employ([this] { wantsOfficer = false; }, false);
    });
  }
  void take(const Json& record, int64_t asked) {
    tax = record;
    Uinfo::setSvcTime(tax["svc_time"].whole(), asked);
    Uinfo::setTaxCount(tax["free_count"].as<int>());
    next->due(levies() < kMost ? nextLevy() : 0);
    writeLevies();
  }

  void refresh() override {
    const bool hasIron = Uinfo::getBuildingLvByType(BuildingType::PALACE) >= kIronLevel;
    ui["pnl_res_4"].show(hasIron);
    fillList(ui["srw_resource"], "Office_res_item", sources ? outputRows(sources, BattleSeasonOperate::isImperialCity()) : std::vector<OutputRow>(),
             [this, hasIron](const Widget& cell, const OutputRow& row, int place) { draw(cell, row, place % 2 == 0, hasIron); });
    writeLevies();
  }
  void draw(const Widget& cell, const OutputRow& row, bool isStriped, bool hasIron) const {
    using namespace LightWindowTxtColor;
    const bool isTotal = row.kind == OutputRow::Total;
    const Color color = isTotal ? GREEN : row.kind == OutputRow::Hired ? RED : CUSTOM;
    cell["img_stripe"].show(isStriped && !isTotal);
    cell["img_total"].show(isTotal);
    cell["lbl_name"].text(tr(row.name)).color(color);
    for (size_t i = 0; i < row.amounts.size(); ++i) {
      const Widget label = cell[fmt::format("lbl_res_{}", i + 1)];
      const int64_t amount = row.amounts[i];
      const bool isMore = row.kind != OutputRow::Base && !isTotal && amount > 0;
      label.text(amount == 0 && row.kind != OutputRow::Base ? "-" : (isMore ? "+" : "") + numberFormat(amount)).color(color);
      label.show(i + 1 < IRON || hasIron);
    }
  }

  int64_t levies() const { return tax["free_count"].whole(); }
  int64_t nextLevy() const { return tax["last_ts"].whole() + kHour; }
  void writeLevies() const {
    if (!tax) return void(ui["lbl_tax_times"].text(""));
    const int64_t left = std::max<int64_t>(0, nextLevy() - getSvcTime());
    ui["lbl_tax_times"].text(levies() == 0 ? tr("还有{1}可征收", {timeText(left, TimeText::ShortClock)})
                                           : tr("今日可征收次数：{1}/{2}", {levies(), kMost}));
  }

  void levy() {
    const int64_t asked = deviceTime();
    const auto book = [](const Reply& reply) {
      Items gains;
      for (int resource = SILVER; resource <= IRON; ++resource)
        if (const int64_t count = reply.el(resource + 1).whole()) gains.push_back({resource, count});
      addItems(gains, Show::Toast);
      Uinfo::setTaxCount(reply.el(6)["free_count"].as<int>());
    };
    ask(shown, Request("doTax").store(book), [this, asked](const Reply& reply) {
      take(reply.el(6), asked);
      fieldsWait = levies() > 0;
      if (!fieldsWait) ResourceField::refreshWithServer();
      highlight(ui["btn_doTax"], ButtonEffect::RECT, false);
      if (then) then({});
    });
  }

  std::function<void(const Json&)> then{};
  Json news{}, sources{}, tax{};                           // news: what the overview shows
  std::optional<Deadline> next{};
  TalentBar officer{ui, shown, kOfficer};
  bool forResources = false, wantsOfficer = false;         // wantsOfficer: until one can be hired
  bool fieldsWait = false;                                 // they show the levies too, and hear of them when he leaves
};
const DialogEntry<Office> entry{"Office", {.layout = "Office", .title = "官府{1}级", .help = HelpID::OFFICE, .full = true}};

}  // namespace
