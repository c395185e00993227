// A treasure of the bag: what it gives, who of the army has room for it, and what else can be done with it.
#include "game/config/config_data.h"
#include "game/core/session.h"
#include "game/items/gear_types.h"
#include "game/items/treasures.h"
#include "game/player/hero_operate.h"
#include "game/player/share.h"
#include "game/ui/choice.h"
#include "game/ui/colors.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

constexpr int kFirstSlot = 7, kSlots = 2;

// The chosen place decides what the main button does: with none it refines the treasure, with one
// it puts the treasure on there. Places are plain numbers, from which slotAt(), heroAt() and
// cellAt() work out the rest.
class TreasureDetail : public Dialog {
 public:
  TreasureDetail() {
    ui["btn_main"].onTap([this] {
      if (places.chosen() == Choice::kNone)
        refine();
      else
        putOn();
    });
    ui["btn_share"].onTap([this] { shareItem(shown, "shareSeasonTalisman", treasure.uid()); });
    ui["btn_decompose"].onTap([this] { askBreakUp(); });
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {
    // This comes before refresh() renews the cells, because a place from the last opening may not
    // exist any more: place 5 needs cells[2], which a team of two doesn't have.
    places.start(Choice::kNone);                           // among the cells of the last team
    treasure = {given.el(1)};
    team = HeroOperate::ids(Duty::Army);
    refresh();
  }

  void refresh() override {
    drawGear(ui["thing"]["cell"], treasure);
    shine(ui["thing"], treasure.quality());
    ui["lbl_name"].text(treasure.name()).color(DarkWindowTxtColorByQua[treasure.quality()]);
    drawProps(ui, treasure);
    drawSkills(ui["pnl_skill"], treasure);
    ui["pnl_heroes"].show(!team.empty());
    // The cells must be there before the places are drawn, since drawPlace() finds its widget
    // among them. A team of three has the places 0 to 5; an empty team has none, and its panel is
    // hidden.
    cells = renewCells(ui["heroes"], "bag_detail_seasontreaaure_heroitem", team.size());
    for (size_t hero = 0; hero < team.size(); ++hero) drawWearer(cells[hero], HeroOperate::getHeroByHid(team[hero]));
    for (int place = 0; place < std::ssize(team) * kSlots; ++place) drawPlace(place);
  }

  // The places are counted through: two for each hero.
  void drawPlace(int place) {
    const Gear worn = wornAt(place);
    const Widget cell = cellAt(place);
    if (worn)
      drawGear(cell, worn);
    else
      drawEmptySlot(cell, slotAt(place));
    cell["lock"].picture("look/plus.png").show(!worn);
    // Only a strictly higher quality counts as better: a 5 in the hand marks a worn 4, but not
    // another 5. An empty slot shows the plus instead.
    cell["better"].show(worn && worn.quality() < treasure.quality());
    cell.onTap([this, place] { places.choose(place); });
  }

  // Called when the choice changes, also when it is taken back. Then place is kNone, which belongs
  // to no hero, so wornAt() must not be asked. For a taken slot the worn piece is shown in a tip,
  // and the cell goes along as fourth argument for the tip to stand by.
  void choose(int place) {
    const bool isChosen = place != Choice::kNone;
    const Gear worn = isChosen ? wornAt(place) : Gear();
    ui["btn_main"].text(tr(!isChosen ? "精炼" : worn ? "替换" : "装备"));
    if (worn) openDialog("SeasonTreasureTip", worn.row, "equip", place, cellAt(place));
  }

  void refine() {
    close();
    DialogManager.closeDialogByName("ModBag");
    openDialog("ModWash", 0, treasure.uid(), EQUIPTYPE::SEASONTREASURE);
  }

  // Reached only with a chosen place, as the button refines otherwise. The row carries the target
  // slot, 7 or 8, while the hero is handed over separately. If wear() reports no success, the
  // dialog stays open with the place still chosen.
  void putOn() {
    Gear piece = treasure;
    piece.row.set(Gear::kSlot, slotAt(places.chosen()));
    wear(shown, piece, heroAt(places.chosen()), [this](bool ok) {
      if (ok) close();
    });
  }

  void askBreakUp() {
    yesno(shown, {.text = runs("是否分解此宝物？"), .skip = &unasked}, [this] {
      // The request belongs to the session and not to this dialog, because the dialog closes right
      // after it, and the reply still has to be booked then.
      ask(session(), breakUp(treasure.row["utid"].text()));
      close();
    });
  }

  // Place 5 gives slot 7 + 5 % 2 = 8 of the hero at index 5 / 2 = 2. Whoever changes the number of
  // slots needs a widget named slot_ with its number for each of them in the hero's cell.
  static int slotAt(int place) { return kFirstSlot + place % kSlots; }
  int heroAt(int place) const { return team[static_cast<size_t>(place / kSlots)]; }
  Widget cellAt(int place) const { return cells[static_cast<size_t>(place / kSlots)][fmt::format("slot_{}", slotAt(place))]; }
  Gear wornAt(int place) const { return wornBy(heroAt(place), slotAt(place)); }

  Gear treasure;
  std::vector<int> team;
  std::vector<Widget> cells;
  Memo unasked{"breaks_a_treasure_unasked", Keep::Session};
  // The first function shows or hides the mark on a place, the second sets the main button and
  // opens the tip.
  Choice places{[this](int place, bool on) { cellAt(place)["chosen"].show(on); }, [this](int place) { choose(place); }, true};
};
const DialogEntry<TreasureDetail> entry{"BagDetailSeasonTreasure",
                                        {.layout = "bag_detail_seasonTreasure",
                                         .sample = {Json::map({{"ue_id", 1},
                                                               {"utid", 1},
                                                               {"e_id", 11},
                                                               {"e_qua", 5},
                                                               {"wash_info", "1|5,4|3,5|2"},
                                                               {"e_extra_ability", "1|5,4|3,5|2"},
                                                               {"e_max_star_level", 5},
                                                               {"e_main_ability", "1|1"},
                                                               {"e_season_ability", "23|1"}})}}};

// One that somebody wears or has shared; or a kind of them, which an activity offers.
class TreasureTip : public Dialog {
  void open(const Args& given) override {                  // before the last stands a number that tells nothing
    const bool isOffer = given.el(2).text() == "activity";
    // An offer carries the make under "count", a real piece under its own key. The sample with
    // count 11 therefore looks up the kind 11, not eleven pieces.
    const Json row = ConfigData::find("season_talisman", given.el(1)[isOffer ? "count" : Gear::kMake].whole());
    const Gear treasure = isOffer ? treasureOf(row) : Gear{given.el(1)};
    // An unknown kind closes the tip before anything is drawn. Building the gear above is no
    // problem even then, since treasureOf() passes an empty row through.
    if (!row) return close();
    drawGear(ui["cell"], treasure);
    ui["lbl_name"].text(treasure.name()).color(DarkWindowTxtColorByQua[treasure.quality()]);
    ui["lbl_kind"].text(tr(isOfOneSeason(treasure.quality()) ? "专属宝物" : "普通宝物"));
    ui["pnl_detail"].show(!isOffer);
    ui["pnl_brief"].show(isOffer);
    if (isOffer)
      drawOffer(row);
    else
      drawWorn(treasure);
    // Comes last, after the right panel has been shown and filled, and only when the caller named
    // a widget to stand by.
    if (const Widget piece = given.widget(4)) standAbove(ui, piece);
  }

  void drawWorn(const Gear& treasure) const {
    drawProps(ui["pnl_detail"], treasure);
    drawSkills(ui["pnl_skill"], treasure);
  }

  // A mere kind has no main ability yet, so the tip says that it is random. Season ability and
  // skills follow from the row: quality 4 is green, quality 3 red.
  void drawOffer(const Json& row) const {
    const bool secret = canHideSkills(row["qua"].whole());
    ui["brief_main"]["value"].text(tr("随机"));
    ui["brief_season"]["value"].text(abilityText(seasonAbility(row)));
    ui["brief_refine"]["value"].text(tr(secret ? "可激活秘技" : "不可激活秘技")).color(secret ? DarkWindowTxtColor::GREEN : DarkWindowTxtColor::RED);
  }
};
const DialogEntry<TreasureTip> tip{
    "SeasonTreasureTip", {.layout = "SeasonTreasure_tip", .host = Host::Tip, .sample = {Json::map({{"itemid", 110}, {"count", 11}}), "activity"}}};

}  // namespace
