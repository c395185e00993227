// All kinds of jewels, and all suits with what they give.
#include "game/config/config_data.h"
#include "game/heroes/jewel_cell.h"
#include "game/ui/choice.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/runs.h"

namespace {

// The rows of a table, those with the same number together.
std::vector<std::vector<Json>> grouped(const char* table, const char* number) {
  std::vector<std::vector<Json>> all;
  const Json rows = ConfigData::rows(table);
  for (const Json& row : rows) {
    if (all.empty() || all.back().front()[number].whole() != row[number].whole()) all.emplace_back();
    all.back().push_back(row);
  }
  return all;
}

void drawKind(const Widget& cell, const std::vector<Json>& properties) {
  const Json kind = ConfigData::row("hero_star_jewel", Jewel{properties.front()}.make());
  drawJewel(cell, {kind});
  cell["name"].text(kind["name"].text());
  cell.onTap([cell, kind] { openDialog("HeroStarKindTip", kind, cell); });
}

void drawSuit(const Widget& cell, const std::vector<Json>& lines) {
  Runs text;
  for (const Json& line : lines) {
    const int property = line["prop_id"].as<int>();
    text.push_back(
        RTE(tr("{1}件套：{2}+{3}", {line["num"], propertyName(property), propertyRange(property, 1)}) + "\n", 24, LightWindowTxtColor::CUSTOM));
  }
  cell["name"].text(lines.front()["name"].text());
  write(cell["pnl_lines"], text, {.shrink = false});
}

class HeroStarWatchPreview : public Dialog {
 public:
  HeroStarWatchPreview() {
    ui["btn_closePreviewWin"].onTap([this] { close(); });
    for (const int page : {kKinds, kSuits}) ui[kPages[page].tab].onTap([this, page] { pages.choose(page); });
    fillGrid(ui["list_star"], "herostarpreviewitem", grouped("hero_star_prop_init", "hsid"), drawKind);
    fillList(
        ui["list_suit"], [](const std::vector<Json>& lines) { return lines.size() > 1 ? "herostarpreviewsuititem" : "suit_of_one_line"; },
        grouped("hero_star_suit", "suitid"), drawSuit);
    pages.start(kKinds);
  }

 private:
  enum { kKinds, kSuits };
  static constexpr struct {
    const char *tab, *list;
  } kPages[] = {{"btn_previewHeroStar", "list_star"}, {"btn_previewSuit", "list_suit"}};
  Choice pages{[this](int page, bool on) {
                 setTabButtonFontColor(ui[kPages[page].tab], on);
                 ui[kPages[page].list].show(on);
               },
               [this](int page) { scrollTo(ui[kPages[page].list], 1, 2); }};
};
const DialogEntry<HeroStarWatchPreview> entry{"HeroStarWatchPreview", {.layout = "HeroStarWatchPreview"}};

}  // namespace
