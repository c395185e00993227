// The catalogue of all treasures, and what one of them can become.
#include "game/config/config_data.h"
#include "game/core/rows.h"
#include "game/items/treasures.h"
#include "game/ui/colors.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/runs.h"

namespace {

constexpr float kText = 22;
constexpr Stand kLines{.lineSpace = 6};

// Each row of season_talisman gets one cell, the higher quality first and equal qualities by
// rising tid. A tap hands on only the make, and the detail dialog looks the row up again by it.
class Catalogue : public Dialog {
 public:
  Catalogue() {
    ui["btn_close"].onTap([this] { close(); });
    Json kinds = ConfigData::rows("season_talisman");
    rows::sort(kinds, {{"qua", Down}, {"tid", Up}});
    fillGrid(ui["list"], "seasontreasure_preview_item", kinds, [](const Widget& cell, const Json& kind) {
      const Gear treasure = treasureOf(kind);
      drawGear(cell, treasure);
      cell["name"].text(treasure.name()).color(DarkWindowTxtColorByQua[treasure.quality()]);
      cell.onTap([id = treasure.make()] { openDialog("SeasonTreasure_PreviewDetail", id); });
    });
  }
};
const DialogEntry<Catalogue> catalogue{"SeasonTreasure_Preview", {.layout = "SeasonTreasure_preview"}};

class KindDetail : public Dialog {
 public:
  KindDetail() {
    ui["shade"].onTap([this] { close(); });
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {
    // The whole row is kept, because refresh() and both text methods read it. It has to be set
    // before the first refresh().
    kind = ConfigData::find("season_talisman", given.el(1).whole());
    refresh();
  }

  void refresh() override {
    const Gear treasure = treasureOf(kind);
    drawGear(ui["thing"]["cell"], treasure);
    shine(ui["thing"], treasure.quality());
    ui["lbl_name"].text(treasure.name()).color(DarkWindowTxtColorByQua[treasure.quality()]);
    ui["lbl_title"].text(tr("{1}宝物", {kind["talisman_desc"]}));
    write(ui["pnl_prop"], gains(), kLines);
    write(ui["pnl_descTxt"], explanation(), kLines);
  }

  // The bars cut the text into pieces, and each piece takes the colour at its own place in the
  // list: label, value, label, value. Quality 4 and above gets the green refinement line, quality
  // 3 the red one.
  Runs gains() const {
    constexpr Color kLabel = DarkWindowTxtColor::GRAY, kValue = DarkWindowTxtColor::GREEN;
    const Json ability = seasonAbility(kind);
    Runs all = runs("主属性 |随机 \n|赛季属性 |{1}", {kLabel, kValue, kLabel, kValue}, {abilityText(ability)}, kText);
    if (wakesNow(ability)) all.push_back(RIE("ui_hp/icon/icon_0155.png"));
    // The line break is a run of its own, so that the icon, where there is one, still stands at
    // the end of the season line.
    return all + Runs{RTE("\n", kText)} +
           (canHideSkills(kind["qua"].whole()) ? runs("精炼属性 |可激活秘技", {kLabel, kValue}, {}, kText)
                                               : runs("精炼属性 |不可激活秘技", {kLabel, DarkWindowTxtColor::RED}, {}, kText));
  }

  Runs explanation() const {
    const auto line = [](const char* text, std::initializer_list<Json> values = {}) {
      return runs(text, {DarkWindowTxtColor::CUSTOM}, values, kText);
    };
    const Json ability = seasonAbility(kind);
    // The first sentence ends with a line break and the last begins with one, so either middle
    // sentence fits between them. Quality 5 names its season there, while quality 4 is told to
    // give the same in all seasons, though both can wake their skills.
    return line("主属性从攻击、防御、兵力、强攻、强防、攻城、守城中随机，特定的兵种可以激活。\n") +
           (isOfOneSeason(kind["qua"].whole())
                ? line("赛季属性:{1}(在{2}赛季中会触发专属加成，{3})", {ability["desc"], kind["preview_desc"], ability["season_desc"]})
                : line("赛季属性在所有赛季增益相同。")) +
           line("\n精炼属性可以通过宝物精炼提升，{1}激活宝物秘技", {tr(canHideSkills(kind["qua"].whole()) ? "可以" : "不能")});
  }

  Json kind;
};
const DialogEntry<KindDetail> detail{"SeasonTreasure_PreviewDetail", {.layout = "SeasonTreasure_previewDetail", .sample = {11}}};

}  // namespace
