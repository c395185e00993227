// The way to the throne: what it gives and takes, then who else wants it.
#include "game/config/ids.h"
#include "game/config/names.h"
#include "game/core/rows.h"
#include "game/items/gain.h"
#include "game/platform/profile.h"
#include "game/player/lord.h"
#include "game/player/records.h"
#include "game/state/king_guide.h"
#include "game/state/offices.h"
#include "game/state/season.h"
#include "game/ui/countdown.h"
#include "game/ui/managers.h"
#include "game/ui/question.h"

namespace {

struct Privilege {
  const char* name;
  bool isOfSeason, before;                                 // before: also of a king who hasn't ascended the throne
};
// The order here is the order on the screen. Two of the nine rows are of the season, so outside an
// imperial season the list has seven.
constexpr Privilege kPrivileges[] = {{"国名修改", false, false}, {"赛季奖励加成", true, false}, {"赛季血战玉玺碎片翻倍", true, false},
                                     {"任命丞相", false, false}, {"任命军师", false, false},    {"任命将军", false, true},
                                     {"王位禅让", false, false}, {"特殊战事权", false, true},   {"上线提醒", false, true}};

Json throne() { return Uinfo::getInfoFromLocal(InfoType::STATEINDEPENDENCE); }
// piece_needCnt goes before piece_need whenever the record has it.
int64_t piecesNeeded() { return (throne()["piece_needCnt"] ? throne()["piece_needCnt"] : throne()["piece_need"]).whole(); }
bool isKing() { return Uinfo::getPchief() == Post::King; }

// One dialog with two faces: the claim, with privileges and price, and the contest, with the
// rivals. open shows one and hides the other by the lord's own entry in the record.
class StateAscend : public Dialog {
 public:
  StateAscend() {
    for (const Widget& view : {claim, contest}) view["btn_close"].onTap([this] { close(); });
    claim["btn_season_privlege"].onTap([] { openDialog("state_season_chief_fnc"); });
    claim["btn_acquire"].onTap([] { tell(Tell::Window, runs("您可通过皇城血战获取玉玺碎片，皇城血战将在每周五的晚上8点开放，请积极参加")); });
    claim["btn_ascend"].onTap([this] { ascend(); });
    write(contest["pnl_top"], runs("本次王位竞争将根据|历史最高战力|竞选", {LightWindowTxtColor::CUSTOM, LightWindowTxtColor::GREEN}), kCentred);
    contest["pnl_clockTime"].hide();
  }

 private:
  void open(const Args&) override {
    // A 1 means that he has already entered the contest, so he sees his rivals and no longer the
    // price.
    const bool competes = throne()["user_throne_fight"].whole() == 1;
    claim.show(!competes);
    contest.show(competes);
    if (competes)
      showRivals();
    else
      showClaim();
  }

  void showClaim() {
    std::vector<Privilege> rows;
    // Rows of the season pass the filter only while currentSeason().imperial holds; the others
    // pass at any time.
    std::ranges::copy_if(kPrivileges, std::back_inserter(rows), [](const Privilege& row) { return !row.isOfSeason || currentSeason().imperial; });
    fillList(claim["list_privilege"], "ascend_privilege", rows, [](const Widget& cell, const Privilege& row) {
      cell["lbl_name"].text(tr(row.name));
      cell["img_previous"].show(row.before);
    });

    const int64_t held = getItemNum(JADE_SEAL), need = piecesNeeded();
    // At least one piece must be held. If the record gave a need of 0, then 0 of 0 would otherwise
    // count as enough and be drawn in green.
    const bool isEnough = held > 0 && held >= need;
    const Color count = isEnough ? DarkWindowTxtColor::GREEN : DarkWindowTxtColor::RED;
    // A king ascends for free, so he sees pnl_free, while others see their count and the button
    // that tells where pieces come from.
    claim["pnl_free"].show(isKing());
    claim["btn_acquire"].show(!isKing());
    write(claim["pnl_custome"].show(!isKing()), runs("玉玺碎片：|{1}|/{2}", {DarkWindowTxtColor::CUSTOM, count}, {held, need}));
    claim["img_status"].picture(isEnough ? "ui_hp/icon/icon_007.png" : "ui_hp/icon/icon_0557.png");

    // The panel stays hidden until the reply brings the time that is left. The request is silent,
    // so the claim can be read without it.
    const Widget left = claim["pnl_time"].hide();
    ask(shown, Request("getThroneFightCountDown").tell(Tell::Silent), [left](const Reply& reply) {
      const Runs text =
          runs("登基还有|{1}|结束", {DarkWindowTxtColor::CUSTOM, DarkWindowTxtColor::GREEN}, {timeText(reply.el(2).whole(), TimeText::HourClock)});
      write(left.show(), text, kCentred);
    });
  }

  void ascend() {
    // The price is worked out before the request goes out and is kept in the lambda. Read after
    // the reply, isKing() and the record might already tell of the new standing. A king's price is
    // 0 and takes nothing away.
    const auto pay = [price = isKing() ? 0 : piecesNeeded()](const Reply&) {
      if (price > 0) reduceItems({{JADE_SEAL, price}});
    };
    ask(shown, Request("doThroneFight").store(pay), [this](const Reply&) {
      constexpr int kIndependence = 13;                    // as the bars number what opens
      // Handed to the guide dialog to be run from there, so this dialog stays open beneath it, and
      // THRONE_CLAIMED is sent after close().
      const Fn then = shown.guard([this] {
        close();
        EventCenter::dispatchEvent(EventName::THRONE_CLAIMED);
      });
      openDialog("NewFeatureGuideOnDialog", kIndependence, then);
    });
  }

  void showRivals() {
    ask(shown, Request("getThroneFightInfo"), [this](const Reply& reply) {
      const Json rivals = reply.el(2)["rank"];
      // The rank written is the row's place in the list and not a field of the rival, so the order
      // of the server's list decides it.
      fillList(contest["list_rival"], "ascend_rival", rivals, [](const Widget& cell, const Json& rival, int place) {
        cell["lbl_rank"].text(std::to_string(place));
        cell["lbl_name"].text(Profile{rival}.name());
        cell["lbl_power"].text(countText(Profile{rival}.power()));
      });
      contest["lbl_num"].text(tr("当前竞争者有{1}人", {rivals.size()}));
      // Counts down to the end_ts of the same reply, with the time put into the pattern at {1}.
      countdown(shown, contest["lbl_clockTime"],
                {.end = reply.el(2)["end_ts"].whole(), .style = TimeText::HourClock, .pattern = runs("{1}后历史最高战力最高的竞争者将获得王位")});
    });
  }

  // Initialised before the constructor's body runs, which already hangs its taps on both views.
  const Widget claim = ui["pnl_StateAscend"], contest = ui["pnl_competition"];
};
const DialogEntry<StateAscend> entry{"StateAscend", {.layout = "State_Ascend"}};

}  // namespace
