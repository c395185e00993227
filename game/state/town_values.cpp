// What each famous town is worth to the state that holds it in a season.
#include "game/state/town_values.h"

#include "game/ui/dialog.h"
#include "game/ui/lists.h"
#include "game/ui/runs.h"

namespace {

struct Town {
  const char* name;
  int value;
};
// Both the list on the screen and townValue read this table, so a changed value shows in both. The
// list keeps this order.
constexpr Town kTowns[] = {{"洛阳", 10}, {"敦煌", 1}, {"巴城", 2}, {"建安", 1}, {"荆州", 2}, {"成都", 1}, {"会稽", 2}, {"广陵", 1}, {"徐州", 2},
                           {"下邳", 1},  {"东莱", 2}, {"乐陵", 1}, {"青州", 2}, {"建邺", 1}, {"雁门", 2}, {"渤海", 1}, {"凉州", 2}, {"中山", 1},
                           {"西凉", 1},  {"太原", 1}, {"南阳", 1}, {"许昌", 1}, {"江夏", 1}, {"武威", 1}, {"汉中", 1}};

class CptValue : public Dialog {
 public:
  CptValue() {
    constexpr Color kWords{150, 132, 108}, kTimes{69, 232, 31};
    ui["btn_close"].onTap([this] { close(); });
    fillGrid(ui["towns"], "CptValue_item", kTowns,
             [](const Widget& cell, const Town& town) {
               cell["lbl_name"].text(tr(town.name));
               cell["lbl_value"].text(std::to_string(town.value));
             },
             {.columns = 2});
    // The bars part three runs for the three colours, so the hours in the middle stand out.
    write(ui["pnl_desc"], runs("赛季进行中，|每天12点和21点|，\n占领名城的国家会获得名城值", {kWords, kTimes, kWords}, {}, 24), kCentredLines);
  }
};
const DialogEntry<CptValue> entry{"CptValue", {.layout = "CptValue"}};

}  // namespace

int townValue(std::string_view name) {
  // Compares the text of the untranslated name, not its address, so the caller must pass it
  // exactly as the table has it: "敦煌" gives 1.
  const auto* const town = std::ranges::find(kTowns, name, &Town::name);
  // The end must be tested first, as there is no entry to read there.
  return town == std::end(kTowns) ? 0 : town->value;
}
