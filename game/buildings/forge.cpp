// The forge: which equipment can be made, what it takes, and what is on the anvil.
#include "engine/ui/layout.h"
#include "game/buildings/forge_job.h"
#include "game/city/plot_parts.h"
#include "game/city/produce_team.h"
#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/items/gear.h"
#include "game/player/bonuses.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/worn.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

constexpr int kQualities = 6, kSlots = 6;

// A kind of equipment that can be forged, or will be.
struct Model {
  // row comes from equipModel. times is the lv_equip row of the same quality and slot, or empty
  // where there is none.
  Json row{}, times{};

  int id() const { return row["model_id"].as<int>(); }
  int slot() const { return Gear{row}.slot(); }
  int quality() const { return Gear{row}.quality(); }
  // An empty times counts as unknown. The two levels differ: a known model is listed, but stays
  // locked until the lord also reaches comb_user_lv.
  bool isKnown() const { return times && times["lock_user_lv"].whole() <= Uinfo::getPlayerLv(); }
  bool isOpen() const { return times["comb_user_lv"].whole() <= Uinfo::getPlayerLv(); }
  int64_t seconds() const { return times["ts"].whole() - Uinfo::getReducePerComb(quality()); }
  Items cost() const { return getRewardTable(row["item_need"]); }
  Gear piece() const { return {ConfigData::find("equip", Gear{row}.make())}; }
};

// Quality is the outer loop, so the list rises in quality and each slot recurs once per quality.
// open() relies on this order when it takes the last match of a slot.
std::vector<Model> knownModels() {                         // the first one that he doesn't know yet ends the list
  const Json times = ConfigData::rows("lv_equip");
  std::vector<Model> all;
  for (int quality = 1; quality <= kQualities; ++quality)
    for (int slot = 1; slot <= kSlots; ++slot) {
      const Json row = ConfigData::find("equipModel", quality, slot);
      const auto own =
          std::find_if(times.begin(), times.end(), [=](const Json& time) { return time["qua"].whole() == quality && time["type"].whole() == slot; });
      // With no lv_equip row the model gets an empty times, isKnown() fails on it and the list
      // ends there.
      const Model model{row, own == times.end() ? Json() : *own};
      if (!model.isKnown()) return all;
      all.push_back(model);
    }
  return all;
}

class Forge : public Dialog {
 public:
  Forge() {
    ui["btn_comb"].onTap([this] { forge(); });
    ui["btn_moveToLeft"].onTap([this] { turn(false); });
    ui["btn_moveToRight"].onTap([this] { turn(true); });
    ui["btn_list_up"].onTap([this] { scrollPage(ui["list"], -1); });
    ui["btn_list_down"].onTap([this] { scrollPage(ui["list"], 1); });
  }

 private:
  // With any of: the wanted model, whether to hire a smith, the slot that it is for, whether the hand points at the smith.
  void open(const Args& given) override {
    const int wanted = given.el(1).as<int>(), slot = given.el(3).as<int>();
    models = knownModels();
    // The piece on the anvil replaces the choice kept from last time, and the loop below may still
    // replace it by the wanted model or slot. If nothing matches, the earlier choice stays.
    if (const int now = atWork()) chosen = now;
    for (const Model& model : models)                      // of a slot the last one, which is the best
      if (wanted ? model.id() == wanted : model.slot() == slot) chosen = model.id();
    // An unfulfilled wish for a smith survives from an earlier opening, but asking for a
    // particular model cancels it.
    wantsSmith = (wantsSmith || given.el(2).flag()) && !wanted;
    pointsAtSmith = given.el(4).flag();
    shown.on(EventName::PRODUCE_START, [this](const Json& row) {
      if (Product{row}.type() == ProduceType::EQUIP) turn(true);
    });
    refreshOn({EventName::PRODUCE_FETCHED, EventName::INFO_CHANGED});
    // Comes before turn(), because it clears the answer of the previous opening, which the redraw
    // would otherwise still use.
    job.open();
    turn(true);
    // Needs the list that turn() has just filled through refresh().
    scrollToChosen();
  }

  void turn(bool toJob) {
    seesJob = toJob;
    refresh();
  }

  // seesJob counts only while something is being forged. At work exactly one of the two arrows
  // shows, leading to the other view; when idle both are hidden and the choice of models is shown.
  void refresh() override {
    const bool works = job.isAtWork(), showsJob = works && seesJob;
    ui["pnl_2"].show(!showsJob);
    ui["pnl_produce"].show(showsJob);
    ui["btn_moveToLeft"].show(showsJob);
    ui["btn_moveToRight"].show(works && !showsJob);
    job.draw(showsJob);
    drawList();
    drawChosen();
  }

  // 0 stands for an idle anvil: open() then keeps its choice, and drawList() compares the model
  // ids with it.
  int atWork() const { return job.isAtWork() ? Product{ProduceTeam::getProduceInfo(ProduceType::EQUIP)}.order()["modelid"].as<int>() : 0; }

  void drawList() {
    std::map<int, int> held;
    for (const Json& row : Uinfo::getAllUserEquip()) ++held[Gear{row}.make()];
    // made and held are copied into the callback, so it doesn't refer to locals of this function.
    fillList(ui["list"], "equip_comb_item", models, [this, made = atWork(), held](const Widget& cell, const Model& model) {
      const Gear gear = model.piece();
      const bool isMade = model.id() == made, isOpen = model.isOpen();
      const auto count = held.find(gear.make());
      drawGear(cell, gear);
      cell["lock"].show(!isOpen);
      cell["name"].text(gear.name()).color(DarkWindowTxtColorByQua[gear.quality()]);
      cell["count"].text(isOpen ? fmt::format("x{}", count == held.end() ? 0 : count->second) : "");
      // Marks the piece on the anvil, and also an unlocked model for whose cost firstShort() finds
      // nothing lacking.
      cell["state"].show(isMade || (isOpen && !firstShort(model.cost())));
      for (const char* part : {"chosen", "halo"}) cell[part].show(model.id() == chosen);
      keepPlaying(cell["effect"], "in_the_building", isMade);
      cell.onTap([this, id = model.id()] {
        chosen = id;
        refresh();
      });
    });
  }

  // The pointer leads into models and is void once open() fills that list anew, so fetch it afresh
  // and don't keep it. It is null if the chosen id isn't in the list, as with the initial 0.
  const Model* chosenModel() const {
    const auto found = std::ranges::find(models, chosen, &Model::id);
    return found == models.end() ? nullptr : &*found;
  }

  void drawChosen() {
    const Model* const model = chosenModel();
    ui["pnl_detail"].show(model);
    ui["lbl_none"].show(!model);
    // Hidden while the anvil is busy or the chosen model is locked. Without a choice it shows in
    // grey, and forge() answers that case with a toast. The test for null has to stay before each
    // use of model.
    ui["btn_comb"].show(!job.isAtWork() && (!model || model->isOpen())).grey(!model || !isWithinReach(model->cost()));
    if (!model) return;
    const Gear gear = model->piece();
    const Widget panel = ui["pnl_detail"];
    drawGear(panel["cell"], gear);
    shine(panel, gear.quality());
    panel["lbl_name1"].text(gear.name()).color(DarkWindowTxtColorByQua[gear.quality()]);
    panel["lbl_prop1"].text(ConfigData::getEquipPropStr(gear.row));
    panel["lbl_comb_tip"].text(model->isOpen() ? tr("打造时间：{1}", {timeText(model->seconds(), TimeText::HourClock)})
                                               : tr("主公{1}级解锁", {model->times["comb_user_lv"]}));
    // Travels through drawNeed() to the detail dialog, so that this panel can be redrawn from
    // there.
    const Fn got = shown.guard(Fn([this] { refresh(); }));
    fillList(panel["pnl_need"], "need_cell", model->cost(),
             [got](const Widget& cell, const Item& item) { drawNeed(cell, item, got, Short::ThreeDigits); });
  }

  void scrollToChosen() const {                            // without one to the best
    const Model* const model = chosenModel();
    const auto count = static_cast<int>(models.size());
    // Positions count from 1: the third model has the offset 2 and is scrolled to as 3. Without a
    // model the count itself is the position of the last one.
    scrollTo(ui["list"], model ? static_cast<int>(model - models.data()) + 1 : count, count);
  }

  void forge() {
    const Model* const model = chosenModel();
    if (!model) return tell(Tell::Toast, runs("请先选择想要打造的装备"));
    const Source source{.screen = UI_TYPE::BUILDING,
                        .building = BuildingType::BLACKSMITH,
                        .way = WAY_TYPE::EQUIP_COMB,
                        .more = std::to_string(Gear{model->row}.make()),
                        .then = shown.guard(Fn([this] { refresh(); }))};
    // Production is asked for only if checkRes() agrees to the cost. The view isn't switched here;
    // the PRODUCE_START handler of open() does that.
    if (checkRes(model->cost(), source)) ProduceTeam::produceEquip(ProduceType::EQUIP, Json::map({{"model_id", model->id()}}));
  }

  // To the smith, once it is known who serves there.
  void leadToSmith() {
    // ForgeJob reports after every answer, so the flag is taken and cleared in one step and the
    // hand shows once per request. It also drops the wish to hire, so that employ() isn't called
    // as well.
    if (std::exchange(pointsAtSmith, false)) {
      job.bar().showHand();
      wantsSmith = false;
    }
    // A smith who already serves fulfils the wish. Otherwise it lasts until the callback of
    // employ() clears it, and a further answer before that calls employ() again.
    if (job.hasSmith()) wantsSmith = false;
    if (wantsSmith) job.bar().employ([this] { wantsSmith = false; }, false);
    refresh();
  }

  void leave() {
    close();
    DialogManager.closeDialogByName("ModEquipComb_Preview");
  }

  // The hands use members declared further down. That works because the constructor of ForgeJob
  // merely stores them; they are called only after open().
  ForgeJob job{ui, shown, ProduceType::EQUIP, {.told = [this] { leadToSmith(); }, .finished = [this] { leave(); }}};
  std::vector<Model> models;
  int chosen = 0;                                          // also the next time
  bool seesJob = true, wantsSmith = false, pointsAtSmith = false;
};
const DialogEntry<Forge> entry{"EquipComb", {.layout = "EquipComb", .title = "装备打造", .help = HelpID::EQUIPCOMB, .full = true, .sample = {121}}};

}  // namespace
