// A piece of gear of the bag: what it gives, who of the army could wear it, and what else can be done with it.
#include "engine/action.h"
#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/config/screen.h"
#include "game/items/bag_room.h"
#include "game/items/gear.h"
#include "game/items/item_lock.h"
#include "game/items/spend.h"
#include "game/player/building.h"
#include "game/player/gate.h"
#include "game/player/hero_operate.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/player/vip.h"
#include "game/ui/choice.h"
#include "game/ui/managers.h"

namespace {

// From kPrecious on, breaking up passes true to unlocked(); at kRecastQuality the button for
// breaking up gives way to the one for the recast.
constexpr int kHeroes = 4, kPrecious = 4, kRecastQuality = 6;
constexpr float kQuestion = 28;

// The first positive value in this order decides, so a piece with both attack and defence is red.
// The sample piece with e_atk 1100 is red as well.
Color colorOf(const Json& piece) {                         // by what it is good for
  if (piece["e_atk"].whole() > 0) return DarkWindowTxtColor::RED;
  if (piece["e_def"].whole() > 0) return DarkWindowTxtColor::BLUE;
  return piece["e_blood"].whole() > 0 ? DarkWindowTxtColor::GREEN : DarkWindowTxtColor::CUSTOM;
}

// Decides two things in breakUpQuestion(): whether sell_wash joins the gains, and whether the
// sterner warning is asked.
bool isTreasured(const Gear& gear) { return gear.quality() >= 3 && gear.secret(); }

// Gives no runs when the table names nothing known or the VIP function is closed, and the question
// then simply lacks its second part. "2013|1" becomes item 2013 with count 1; of several entries
// the first alone is told.
Runs blueprintBack(const std::string& model) {             // "2013|1", for those who have the right to it
  const Items back = getRewardTable(model);
  if (back.empty() || !UinfoInterface::isVipFuncOpen(VIPFUNC::EQUIP_MODEL_BACK)) return {};
  constexpr int kChance = 50;
  constexpr Color kInk = LightWindowTxtColor::CUSTOM, kGreen = LightWindowTxtColor::GREEN;
  return runs("，|{1}%|几率返还|{2}x{3}", {kInk, kGreen, kInk, kGreen}, {kChance, getItemInfo(back[0]).name, back[0].count}, kQuestion);
}

// The two lists are joined with a comma because reward texts are split at commas: "a|1" and "b|2"
// become "a|1,b|2". The row is looked up by make, since the gains depend on the model and not on
// the single piece.
Runs breakUpQuestion(const Gear& gear) {
  const Json row = ConfigData::row("equip", gear.make());
  std::string gains = row["sell_item"].text();
  if (const std::string more = row["sell_wash"].text(); isTreasured(gear) && !more.empty()) gains += "," + more;
  return placed(isTreasured(gear) ? "装备分解获得 {1} {2}，装备将会消失，带秘技的装备非常贵重，您确定要分解吗？"
                                  : "装备分解获得 {1} {2}，装备将会消失，是否确认？",
                {}, {getItemRTElist(gains, kQuestion), blueprintBack(row["model_back"].text())}, kQuestion);
}

// Builds the request and leaves the sending to the caller. The uid is copied into the handler, so
// the handler needs no dialog when the reply arrives. In the reply the second element holds the
// gains, the third the bag room, the fourth the washes given back.
Request breakUp(const Gear& gear, const std::string& password) {
  const auto keep = [uid = gear.uid()](const Reply& reply) {
    // For EQUIPMENT the second number is the uid of the piece to remove, not an amount.
    reduceItems({{EQUIPMENT, uid}});
    // Stored only when the reply carries a bag room; otherwise the number known so far stays.
    if (BagRoom{reply.el(3)}) changing(InfoType::CAP_EQUIP) = reply.el(3);
    if (const Json washes = reply.el(4).el(1)["count"]) tell(Tell::Toast, runs("获得：|洗炼次数*{1}", {Colors::GREEN, Colors::WHITE}, {washes}, 22));
  };
  return Request("sellUserEquip", gear.uid(), password).lenient().store(keep).store(gained(2));
}

// Shows one piece and up to four heroes of the army with what they wear in the same slot. The
// chosen row steers the main button: without one it leads to washing, with one it puts the piece
// on that hero. cells and team run in parallel, both indexed by place.
class GearDetail : public Dialog {
 public:
  GearDetail() {
    ui["btn_main"].onTap([this] {
      if (heroes.chosen() == Choice::kNone)
        wash();
      else
        putOn();
    });
    ui["btn_recast"].onTap([this] { recast(); });
    ui["btn_sell"].onTap([this] { askBreakUp(); });
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  // The team is padded with 0 or cut to four, so that each place has an entry. refresh() must come
  // before start(), because the callbacks of heroes index cells, which refresh() fills.
  void open(const Args& given) override {
    gear = {given.el(1)};
    team = HeroOperate::ids(Duty::Army);
    team.resize(kHeroes);
    refresh();
    heroes.start(Choice::kNone);
  }

  // Runs at opening and again whenever the dialog is refreshed, so whatever depends on the piece
  // or on the army's gear is drawn here.
  void refresh() override {
    const bool canRecast = gear.quality() >= kRecastQuality;
    drawGear(ui["thing"]["cell"], gear);
    shine(ui["thing"], gear.quality());
    ui["lbl_name"].text(gear.name()).color(DarkWindowTxtColorByQua[gear.quality()]);
    ui["lbl_prop"].text(ConfigData::getEquipPropStr(gear.row)).color(colorOf(gear.row));
    drawSkillLines(ui["pnl_wash"], gear);
    // This button and the next exclude each other: quality 6 shows the recast, quality 5 the
    // breaking up. Grey is only the look; recast() and askBreakUp() test the condition again and
    // tell the reason.
    ui["btn_recast"].show(canRecast).grey(!recastLock().empty());
    ui["btn_sell"].show(!canRecast).grey(Uinfo::getPlayerLv() < kBreakUpLevel);
    // Reads the first place alone, which exists even for an empty army because open() has resized
    // the list; 0 there hides the whole panel.
    ui["pnl_heroes"].show(team.front());
    // The cells are replaced at each refresh, so rows are drawn afterwards and nobody should hold
    // on to an older cell.
    cells = renewCells(ui["heroes"], "bag_detail_equip_item", kHeroes);
    for (int place = 0; place < kHeroes; ++place) drawRow(place);
  }

  void drawRow(int place) {
    const Widget& cell = cells[static_cast<size_t>(place)];
    const Widget slot = cell["slot_1"];
    const Hero hero = HeroOperate::getHeroByHid(at(place));
    drawWearer(cell, hero);
    const Gear worn = wornBy(hero.id(), gear.slot());
    if (worn)
      drawGear(slot, worn);
    else
      drawEmptySlot(slot, gear.slot());
    // Needs a hero in that place and a strictly higher quality: 5 against a worn 4 shows the mark,
    // 5 against 5 does not.
    slot["better"].show(hero && worn.quality() < gear.quality());
    // The place is captured instead of the cell, since the next refresh renews the cells.
    slot.onTap([this, place] { heroes.choose(place); });
  }

  // Called by heroes when the choice changes, also to kNone. The label follows from it: no row
  // means washing, a row with a worn piece replacing, a row with an empty slot equipping. A piece
  // of quality 1 cannot be washed, so without a row its button is hidden.
  void choose(int place) {
    const bool isChosen = place != Choice::kNone;
    const Gear worn = isChosen ? wornBy(at(place), gear.slot()) : Gear();
    ui["btn_main"].text(tr(!isChosen ? "洗炼" : worn ? "替换" : "装备")).show(isChosen || gear.quality() > 1);
    // With a row the button is grey when no hero serves there; without one, when the building for
    // washing is missing.
    ui["btn_main"].grey(isChosen ? at(place) == 0 : !Uinfo::hasBuilding(BuildingType::WASH));
    // The tip takes the slot to stand beside from the first argument and the worn piece from the
    // third.
    if (isChosen) openDialog("BagEquipDetailTip", cells[static_cast<size_t>(place)]["slot_1"], !worn, worn.row);
  }

  // Both conditions are tested again because a grey button may still be tapped. The bag is closed
  // as well, so that the washing screen does not open on top of it.
  void wash() {
    if (gear.quality() <= 1) return tell(Tell::Window, runs("品质太低的装备无法洗炼"));
    if (!Uinfo::hasBuilding(BuildingType::WASH)) return tell(Tell::Window, runs("洗炼铺未建造"));
    close();
    DialogManager.closeDialogByName("ModBag");
    openDialog("ModWash", 0, gear.uid());
  }

  // Expects a chosen row, which the handler of the main button ensures; kNone is no place in team.
  // The dialog closes on success alone and stays for another choice after a refusal, which wear()
  // has already told.
  void putOn() {
    const int hero = at(heroes.chosen());
    if (!hero) return tell(Tell::Window, runs("请选中一位武将"));
    wear(shown, gear, hero, [this](bool ok) {
      if (ok) close();
    });
  }

  void recast() {
    if (const std::string lock = recastLock(); !lock.empty()) return tell(Tell::Toast, {RTE(lock)});
    DialogManager.closeAllDialog();
    openDialog("EquipRecast", gear.row);
  }

  // Three steps: the level gate, the question with the gains, then unlocked(), which is handed a
  // function because the password is known only later. The piece is copied into it, so the request
  // concerns the piece that was asked about. Quality 4 and 5 pass true, lower ones false.
  void askBreakUp() {
    if (!allowed({.level = kBreakUpLevel, .text = "{1}级开启该功能"}, Tell::Window)) return;
    yesno(shown, {.text = breakUpQuestion(gear)}, [this] {
      const auto request = [piece = gear](const std::string& password) { return breakUp(piece, password); };
      unlocked(shown, gear.quality() >= kPrecious, request, [this](const Reply&) { close(); });
    });
  }

  // The place must lie between 0 and 3; nothing checks it here.
  int at(int place) const { return team[static_cast<size_t>(place)]; }

  static constexpr int kBreakUpLevel = 30;
  Gear gear;
  std::vector<int> team;                                   // 0 where nobody serves
  std::vector<Widget> cells;
  Choice heroes{[this](int place, bool on) { cells[static_cast<size_t>(place)]["slot_1"]["chosen"].show(on); }, [this](int place) { choose(place); },
                true};
};
const DialogEntry<GearDetail> entry{"BagDetailEquip",
                                    {.layout = "bag_detail_equip",
                                     .sample = {Json::map({{"ue_id", 1},
                                                           {"e_id", 131},
                                                           {"e_name", "倚天剑"},
                                                           {"e_qua", 6},
                                                           {"e_type", 1},
                                                           {"e_atk", 1100},
                                                           {"e_a", 36},
                                                           {"wash_info", "1|5,1|5,4|5,1|3"},
                                                           {"e_max_star_level", 5},
                                                           {"e_recast", 7}})}}};

// What a hero wears in that place, beside it.
class WornTip : public Dialog {
  // An empty piece is allowed: the name turns into a grey notice and the properties are hidden.
  // Without a widget to stand beside, the tip keeps the place its layout gives it.
  void open(const Args& given) override {
    const Gear worn{given.el(3)};
    ui["lbl_name"].text(worn ? worn.row["e_name"].text() : tr("未装备")).color(worn ? DarkWindowTxtColorByQua[worn.quality()] : Colors::GRAY);
    ui["lbl_prop"].show(static_cast<bool>(worn)).text(worn ? ConfigData::getEquipPropStr(worn.row) : "");
    drawSkillLines(ui, worn);
    if (const Widget beside = given.widget(1)) standAbove(ui, beside);
    ui.node()->setScale(0.01f);                            // at 0 it would take every touch
    ui.node()->run(scaleTo(0.15, {1, 1}));
  }
};
const DialogEntry<WornTip> worn{"BagEquipDetailTip", {.layout = "bag_detail_equip_tip", .host = Host::Tip}};

// A piece of a hero whom somebody else has shared.
class SharedTip : public Dialog {
  void open(const Args& given) override {                  // after the number of its slot
    const Gear gear{given.el(2)};
    // Without a record there is nothing to draw, so it closes before any part is touched.
    if (!gear) return close();
    drawGear(ui["cell"], gear);
    // The name comes from the configuration by make, since a shared record may lack e_name, as the
    // sample below does.
    ui["lbl_name"].text(ConfigData::find("equip", gear.make())["e_name"].text()).color(DarkWindowTxtColorByQua[gear.quality()]);
    ui["lbl_prop"].text(ConfigData::getEquipPropStr(gear.row));
    drawSkills(ui["pnl_skill"], gear);
    constexpr float kBelowTop = 580;
    ui.place({WIN_SIZE().width / 2, WIN_SIZE().height - kBelowTop});
  }
};
const DialogEntry<SharedTip> shared{"EquipShareTip",
                                    {.layout = "equipsharetip",
                                     .host = Host::Tip,
                                     .sample = {1, Json::map({{"e_id", 131}, {"e_qua", 6}, {"e_atk", 1520}, {"wash_info", "1|5,4|3"}})}}};

}  // namespace
