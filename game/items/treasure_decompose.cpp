// Many treasures at once become material, chosen by hand or by their quality.
#include <set>

#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/items/treasures.h"
#include "game/player/records.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

// Both dialogs here share it: the settings write it and chooseAll() reads it.
struct Wanted {
  std::set<int> qualities{3};                              // that the automatic choice takes
};
AppState<Wanted> my;

std::string utid(const Json& treasure) { return treasure["utid"].text(); }

class Decomposition : public Dialog {
 public:
  Decomposition() {
    ui["btn_set"].onTap([] { openDialog("SeasonTreasure_DecompositionSet"); });
    ui["btn_auto"].onTap([this] { chooseAll(); });
    ui["btn_decompose"].onTap([this] { decompose(); });
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args&) override { begin(); }

  // Runs on opening and again after the reply to a break-up. The choice is emptied together with
  // the new reading of the bag, so no utid of a treasure that is gone stays chosen. The lowest
  // quality comes first.
  void begin() {
    chosen.clear();
    treasures = Uinfo::getInfoFromLocal(InfoType::SEASONTREASURE);
    rows::sort(treasures, {{Gear::kQuality, Up}, {Gear::kMake, Up}});
    refresh();
    scrollTo(ui["list"], 1, 1);
  }

  void refresh() override {
    fillGrid(ui["list"], "bag_item_one", treasures, [this](const Widget& cell, const Json& treasure) {
      drawGear(cell, {treasure});
      mark(cell, chosen.contains(utid(treasure)));
      cell.onTap([this, cell, id = utid(treasure)] {
        // erase() returns 0 when the id was not chosen, and only then is it put in, so each tap
        // turns the choice round. Just this cell and the button are redrawn, not the list.
        if (!chosen.erase(id)) chosen.insert(id);
        mark(cell, chosen.contains(id));
        ui["btn_decompose"].grey(chosen.empty());
      });
    });
    ui["btn_decompose"].grey(chosen.empty());
  }

  static void mark(const Widget& cell, bool on) {
    cell["chosen"].show(on);
    cell["tick"].show(on);
  }

  // Replaces what was chosen by hand instead of adding to it. With {3} set, a piece of quality 4
  // that was tapped before loses its mark; with no quality set, nothing stays chosen.
  void chooseAll() {
    chosen.clear();
    for (const Json& treasure : treasures)
      if (my->qualities.contains(Gear{treasure}.quality())) chosen.insert(utid(treasure));
    refresh();
  }

  // Walks through the treasures and not through the chosen ids, so the utids go out in the order
  // of the list. The text is copied into the question, and what is confirmed is what was chosen
  // when the button was tapped.
  void decompose() {
    std::string all;
    for (const Json& treasure : treasures)
      if (chosen.contains(utid(treasure))) addField(all, utid(treasure));
    if (all.empty()) return tell(Tell::Toast, runs("请选择需要分解的宝物"));
    yesno(shown, {.text = runs("确认分解？"), .skip = &unasked}, [this, all] { ask(shown, breakUp(all), [this](const Reply&) { begin(); }); });
  }

  Json treasures;
  std::set<std::string> chosen;
  Memo unasked{"breaks_treasures_unasked", Keep::Session};
};
const DialogEntry<Decomposition> entry{"SeasonTreasure_decompose", {.layout = "SeasonTreasure_decomposition"}};

class DecompositionSet : public Dialog {
 public:
  DecompositionSet() {
    ui["btn_ok"].onTap([this] { keep(); });
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args&) override {
    for (const int quality : kQualities) box(quality).tick(my->qualities.contains(quality));
  }

  // The ticks count only once they are confirmed here; closing the dialog otherwise leaves the
  // earlier qualities as they were. The set is emptied first, so that a box without a tick takes
  // its quality out.
  void keep() {
    my->qualities.clear();
    for (const int quality : kQualities)
      if (box(quality).ticked()) my->qualities.insert(quality);
    close();
  }

  Widget box(int quality) const { return ui[fmt::format("check_{}", quality)]; }

  static constexpr int kQualities[] = {3, 4, 5};
};
const DialogEntry<DecompositionSet> settings{"SeasonTreasure_DecompositionSet", {.layout = "SeasonTreasure_decompositionSet"}};

}  // namespace
