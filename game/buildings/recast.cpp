// The recast: a piece gains by another one of its make, level by level. While the smith is at it, his work shows above.
#include "game/buildings/forge_job.h"
#include "game/city/produce_team.h"
#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/heroes/gear_picker.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

constexpr const char *kScreen = "EquipRecast", *kJob = "EquipComb_Forge", *kFromJob = "fromForge";

class Recast : public Dialog {
 public:
  Recast() {
    ui["btn_recast"].onTap([this] {
      if (ProduceTeam::isProducingExist(ProduceType::EQUIPRECAST))
        openDialog(kJob);
      else
        askRecast();
    });
    ui["stuff_1"].onTap([this] {
      const std::function<void(const Json&)> chosen = shown.guard([this](const Json& piece) {
        stuff = piece.whole();
        draw();
      });
      openDialog("EquipRecast_ChooseStuff", picker.gear().row, chosen);
    });
  }

 private:
  void open(const Args& given) override {                  // the piece that is wanted, and whether its list was asked for from the work
    const Gear wanted{given.el(1)};
    if (wanted)
      picker.open(EQUIPTYPE::EQUIP, wanted.hero(), wanted.uid());
    else
      picker.open(EQUIPTYPE::EQUIP);
    stuff = 0;
    refreshOn({EventName::INFO_CHANGED, EventName::PRODUCE_FETCHED});
    draw();
    if (given.el(2).text() != kFromJob && ProduceTeam::isProducingExist(ProduceType::EQUIPRECAST)) openDialog(kJob);
  }
  void closed() override { DialogManager.closeDialogByName(kJob); }

  void refresh() override {
    picker.refresh();
    draw();
  }

  void draw() {
    const Gear gear = picker.gear();
    const Json step = stepOf(gear);
    const std::string lock = lockOf(gear, step);
    const bool isOpen = gear && lock.empty();
    for (const char* part : {"pnl_detail", "pnl_stuff"}) ui[part].show(static_cast<bool>(gear));
    ui["lbl_none"].show(!gear);
    for (const char* part : {"arrow", "cell_next", "pnl_need", "pnl_buttons"}) ui[part].show(isOpen);
    ui["lbl_state"].text(lock).show(!lock.empty());
    if (!gear) return;
    shine(ui["pnl_detail"], gear.quality());
    drawGear(ui["cell"], gear);
    ui["lbl_name"].text(gear.name()).color(DarkWindowTxtColorByQua[gear.quality()]);
    writeValues(gear, isOpen);
    if (isOpen) drawStep(gear, step);
  }

  static Json stepOf(const Gear& gear) { return ConfigData::find("equip_recast", gear.make(), gear.recast() + 1); }
  static std::string lockOf(const Gear& gear, const Json& step) {
    constexpr int kMost = 10;
    if (!gear) return "";
    if (!step) return tr(gear.recast() >= kMost ? "重铸等级已满" : "该装备无法重铸");
    const int64_t level = step["need_user_lv"].whole();
    return Uinfo::getPlayerLv() < level ? tr("需要主公等级{1}级", {level}) : "";
  }

  void writeValues(const Gear& gear, bool withGain) const {
    constexpr float kSize = 28;
    const std::optional<int64_t> gain = withGain ? nextRecastValue(gear) : std::nullopt;
    const Runs now{RTE(ConfigData::getEquipPropStr(gear.row), kSize, LightWindowTxtColor::CUSTOM)};
    write(ui["pnl_prop"], gain ? now + Runs{RTE(fmt::format(" +{}", *gain), kSize, LightWindowTxtColor::GREEN)} : now, kCentred);
  }

  void drawStep(const Gear& gear, const Json& step) {
    constexpr int kDetails = 2;                            // the last need has none
    Gear next = gear;
    next.row.set("e_recast", gear.recast() + 1);
    drawGear(ui["cell_next"], next);
    drawStuff();
    const std::string needs = step["need_items"].text();   // the first of them stands for the second piece
    const Items cost = getRewardTable(needs.substr(std::min(needs.size(), needs.find(',') + 1)));
    for (size_t place = 0; place < 3; ++place) {
      const Widget cell = ui[fmt::format("stuff_{}", place + 2)];
      cell.show(place < cost.size());
      if (place < cost.size()) drawNeed(cell, cost[place], place < kDetails ? shown.guard(Fn([this] { draw(); })) : Fn());
    }
    const bool works = ProduceTeam::isProducingExist(ProduceType::EQUIPRECAST);
    ui["btn_recast"].text(tr(works ? "重铸中" : "重铸"));
    ui["lbl_time"].text(tr("重铸时间 {1}", {timeText(step["time"].whole(), TimeText::LongClock)}));
  }

  Gear chosenStuff() const {                               // as long as it lies in the bag
    for (const Gear& other : othersOfItsMake(picker.gear()))
      if (other.uid() == stuff) return other;
    return {};
  }
  void drawStuff() const {
    const Gear chosen = chosenStuff();
    const Widget cell = ui["stuff_1"];
    drawGear(cell, chosen);
    cell["plus"].show(!chosen);
    ui["btn_recast"].grey(!chosen);
    const Widget name = cell["lbl_stuff"];
    if (chosen)
      name.text(chosen.name()).color(LightWindowTxtColorByQua[chosen.quality()]);
    else
      name.text(tr("选择装备")).color(LightWindowTxtColor::RED);
  }

  void askRecast() {
    constexpr Color kInk = LightWindowTxtColor::CUSTOM;
    const Gear piece = picker.gear(), other = chosenStuff();
    if (!other) return tell(Tell::Window, runs("重铸材料不足"));
    const Runs text = runs("该操作将消耗|{1}|一件，且不可取消,确定进行重铸？", {kInk, LightWindowTxtColor::PURPLE, kInk}, {other.name()}, 28);
    yesno(shown, {.text = text}, [this, piece, other] {
      const Json job = Json::map({{"equip", piece.row}, {"stuff", other.row}});
      ProduceTeam::produceEquip(ProduceType::EQUIPRECAST, job, shown.guard(Fn([] { openDialog(kJob); })));
    });
  }

  GearPicker picker{ui["gear_picker"], [this] {
                      stuff = 0;
                      draw();
                    }};
  int64_t stuff = 0;                                       // the piece that it takes
};
const DialogEntry<Recast> entry{kScreen, {.layout = "ModEquipRecast", .title = "装备重铸", .help = HelpID::EQUIPCOMB}};

// Which piece of the bag the recast takes.
class ChooseStuff : public Dialog {
 public:
  ChooseStuff() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_ok"].onTap([this] {
      close();
      answer(chosen);
    });
  }

 private:
  void open(const Args& given) override {
    piece = {given.el(1)};
    answer = given.call(2);
    chosen = 0;
    refresh();
  }

  void refresh() override {
    const std::vector<Gear> all = othersOfItsMake(piece);
    fillList(ui["list"], "ModEquipRecast_EquipChoose_Item", all, [this](const Widget& cell, const Gear& gear) {
      drawGear(cell, gear);
      drawSkills(cell["pnl_skill"], gear);
      cell["lbl_name"].text(gear.name()).color(LightWindowTxtColorByQua[gear.quality()]);
      cell["lbl_prop"].text(ConfigData::getEquipPropStr(gear.row));
      cell["check"].tick(gear.uid() == chosen);
      for (const Widget& area : {cell, cell["check"]})
        area.onTap([this, uid = gear.uid()] {
          chosen = chosen == uid ? 0 : uid;
          drawAgain(ui["list"]);
        });
    });
  }

  Gear piece;
  std::function<void(const Json& uid)> answer;             // 0: none
  int64_t chosen = 0;
};
const DialogEntry<ChooseStuff> stuff{"EquipRecast_ChooseStuff",
                                     {.layout = "ModEquipRecast_EquipChoose", .sample = {Json::map({{"ue_id", 1}, {"e_id", 125}, {"e_qua", 5}})}}};

// A recast under way.
class RecastJob : public Dialog {
 public:
  RecastJob() {
    ui["btn_list"].onTap([] { openDialog(kScreen, Product{ProduceTeam::getProduceInfo(ProduceType::EQUIPRECAST)}.order()["equip"], kFromJob); });
  }

 private:
  void open(const Args&) override {
    refreshOn({EventName::PRODUCE_FETCHED});
    job.open();
    refresh();
  }
  void refresh() override { job.draw(); }
  void closed() override { DialogManager.closeDialogByName(kScreen); }

  ForgeJob job{ui, shown, ProduceType::EQUIPRECAST, {.told = [this] { refresh(); }, .finished = [] { DialogManager.closeAllDialog(); }}};
};
const DialogEntry<RecastJob> work{kJob, {.layout = "EquipComb_Forge", .title = "装备重铸", .help = HelpID::EQUIPCOMB}};

}  // namespace
