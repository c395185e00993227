// What each office of the state may do.
#include "game/state/drapes.h"
#include "game/state/offices.h"
#include "game/state/season.h"
#include "game/state/state_info.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

constexpr int kMay = -1;                                   // else how much
// The order counts: a privilege is listed when its value is not above the one the state has
// reached, so each stage includes those before it.
enum When : int { Always, Independent, IndependentInSeason };
struct Privilege {
  const char* name;
  When when;
  ByOffice office;
};
// Offices left out of the braces are 0, so {kMay} gives a right to the king alone.
constexpr Privilege kPrivileges[] = {{"国名修改", Independent, {kMay}},
                                     {"赛季奖励加成", IndependentInSeason, {kMay}},
                                     {"赛季血战玉玺碎片翻倍", IndependentInSeason, {kMay}},
                                     {"任命官员", Always, {kMay}},
                                     {"王位禅让", Independent, {kMay}},
                                     {"特殊战事权", Always, {kMay, kMay, kMay}},
                                     {"上线提醒", Always, {kMay, kMay, kMay}},
                                     {"城战减少体力", Always, kSavedStamina},
                                     {"日召唤次数", Always, kCallsADay}};

// Lists the privileges that the state has at present, and leads on to those of the season.
class Privileges : public Dialog {
 public:
  Privileges() {
    for (const char* way : {"state_chief_fnc", "btn_close"}) ui[way].onTap([this] { close(); });
    ui["btn_season"].onTap([] { openDialog("state_season_chief_fnc"); });
  }

 private:
  void refresh() override {
    constexpr float kRow = 58;
    const bool imperial = BattleSeasonOperate::isImperialCity(), independent = StateInfo::isIndependent();
    // Independence is tested first: a state without it sees the Always rows only, even in an
    // imperial city.
    const When most = !independent ? Always : imperial ? IndependentInSeason : Independent;
    std::vector<Privilege> rows;
    std::ranges::copy_if(kPrivileges, std::back_inserter(rows), [=](const Privilege& row) { return row.when <= most; });
    const Widget list = ui["ListFunc"];
    // The list grows with its rows: 5 rows are 290 high, the 7 of an independent state 406, and
    // all 9 in an imperial city 522.
    list.size({list.size().width, kRow * static_cast<float>(rows.size())});
    fillList(list, "ItemModel", rows, draw);
    ui["pnl_bottom"].show(imperial || independent);
  }

  static void draw(const Widget& cell, const Privilege& row) {
    cell["TxtName"].text(tr(row.name));
    // The office number is also the end of the widget names, so 1 to 4 must match the columns of
    // the layout.
    for (int office = Post::King; office <= Post::General; ++office) {
      const int amount = ofOffice(row.office, office);
      // A right shows a tick, an amount shows its number and 0 shows neither. For the daily calls
      // a general has 2, so TxtNum4 reads "2" and ImgTick4 is hidden.
      cell[fmt::format("ImgTick{}", office)].show(amount == kMay);
      cell[fmt::format("TxtNum{}", office)].show(amount > 0).text(std::to_string(amount));
    }
  }
};
const DialogEntry<Privileges> entry{"state_chief_fnc", {.layout = "state_chief_fnc"}};

class SeasonPrivileges : public Dialog {
 public:
  SeasonPrivileges() {
    for (const char* way : {"state_season_chief_fnc", "btn_close"}) ui[way].onTap([this] { close(); });
  }

 private:
  // Nothing here depends on the player but the drapes.
  void refresh() override { hangDrapes(ui); }
};
const DialogEntry<SeasonPrivileges> season{"state_season_chief_fnc", {.layout = "state_season_chief_fnc"}};

}  // namespace
