// What the season brings step by step: by the famous towns of the state, and by the player's own score of the week. And who fights whom in it.
#include "engine/action.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/state/season.h"
#include "game/state/state_look.h"
#include "game/ui/help_id.h"
#include "game/ui/hold.h"
#include "game/ui/managers.h"

namespace {

using namespace BattleSeasonOperate;

constexpr int kStates = 3;

// ---- Steps with a reward each

struct Ladder {
  const char* goal;
  std::string (*number)(int64_t);
  Tiers (*steps)();
  void (*claim)(Scope&, int step, Fn done);
};
constexpr Ladder kTowns{"名城值达到 |{1}", [](int64_t value) { return numberFormat(value); }, getCptRewardList, claimCptReward},
    kWeek{"本周积分达到 |{1}", countText, getWeekRewardList, claimWeekReward};

constexpr double kSlide = 0.2;

// The claimed step has gone down in the list, and those below its place move up.
void slideUp(Scope& shown, const Widget& list, int from, int last) {
  for (int row = from; row <= last; ++row) {
    const NodePtr cell = cellAt(list, row).node();
    const Point place = cell->position();
    cell->setPosition({place.x, place.y - cell->size().height});            // it still belongs to the list
    cell->run(moveTo(kSlide, place));
  }
  shown.after(kSlide, [hold = holdTouches()] {});
}

void drawSteps(Scope& shown, const Widget& list, const Ladder& ladder, const Fn& claimed = {}) {
  const Tiers steps = ladder.steps();
  fillList(list, "reward_row", steps, [=, &shown, &ladder](const Widget& cell, Tier step, int place) {
    constexpr size_t kShown = 4;
    step.reward.resize(std::min(step.reward.size(), kShown));
    drawTier(cell, step, runs(ladder.goal, {LightWindowTxtColor::CUSTOM, LightWindowTxtColor::RED}, {ladder.number(step.need)}));
    cell["btn_get"].onTap([=, &shown, &ladder, id = step.id] {
      ladder.claim(shown, id, [=, &shown, &ladder] {
        drawSteps(shown, list, ladder, claimed);
        if (claimed) claimed();
        const Tiers now = ladder.steps();
        if (now[static_cast<size_t>(place) - 1].id != id) slideUp(shown, list, place, static_cast<int>(now.size()));
      });
    });
  });
}

// ---- The season

class BattleSeason : public Dialog {
 public:
  BattleSeason() {
    constexpr float kAside = 225;
    addBottomIcon("ui/button/btn_289.png", tr("排行榜"), kAside, [] { openDialog("BattleSeasonRank", 1); });
    addBottomIcon("ui_hp/button/btn_0590.png", tr("赛季商店"), -kAside, [] { openDialog("BattleSeasonShop"); });
  }

 private:
  void open(const Args&) override {
    refresh();
    requestSeasonConfig(shown, [this](bool ok) {
      if (!ok) return close();
      refresh();
      markRedSpot();
    });
  }

  void refresh() override {
    title({getSeasonName(currentSeason().number)});
    for (int state = 1; state <= kStates; ++state) {
      ui[fmt::format("TxtCountryName{}", state)].text(stateLook(state).name);
      ui[fmt::format("ImgFlag{}", state)].picture(stateLook(state).flag);
      ui[fmt::format("ImgNativeState{}", state)].show(state == Uinfo::getUState());
    }
    ui["times"].show(getStartTime() > 0);
    ui["TxtSeasonTime"].text(
        tr("本轮时间：{1}-{2}        结算时间：{3}", {dateText(getStartTime()), dateText(getEndTime()), dateText(getBalanceTime())}));
    ui["ImageSeasonState"].picture(currentSeason().inBalance ? "ui_hp/icon/icon_550.png" : "ui_hp/icon/icon_549.png");
    drawProgress();
    drawSteps(shown, ui["ListReward"], kTowns, [this] {    // what he gains counts for his state, too
      requestSeasonConfig(shown, [this](bool) { drawProgress(); });
    });
  }

  void drawProgress() {
    const Progress progress = getCptProgress();
    const bool isTop = progress.next == 0;
    ui["TxtCptValueCur"].text(numberFormat(getCptValue(), Short::SixDigits));
    ui["TxtCptValueNeed"].text("/" + numberFormat(progress.need, Short::SixDigits)).show(!isTop);
    ui["TxtSeasonScoreCur"].text(numberFormat(progress.score, Short::SixDigits));
    ui["TxtSeasonScoreNeed"].text(numberFormat(progress.nextScore, Short::SixDigits)).show(!isTop);
    for (const char* part : {"TxtDesc3", "TxtDesc4"}) ui[part].show(!isTop);
    ui["TxtDesc5"].show(isTop);
    ui["TxtSeasonScoreTotal"].text(tr("国家本赛季总积分：{1}", {numberFormat(getTotalScore(), Short::SixDigits)}));
  }
};
const DialogEntry<BattleSeason> season{"BattleSeason", {.layout = "BattleSeason", .title = "{1}", .help = HelpID::BATTLE_SEASON, .full = true}};

class BattleSeasonReward : public Dialog {
 public:
  BattleSeasonReward() {
    addBottomIcon("ui/button/btn_289.png", tr("排行榜"), 0, [] { openDialog("BattleSeasonRank", 2); });
  }

 private:
  void open(const Args&) override {
    refresh();
    requestWeekReward(shown, [this](bool ok) {
      if (ok)
        refresh();
      else
        close();
    });
    shown.on(EventName::STATE_RED_POINT, [this](const Json&) {           // what he claims counts, too, and may open the next step
      shown.after(kSlide, [this] { refresh(); });
    });
  }
  void refresh() override {
    ui["TxtSeasonScore"].text(countText(getWeekTotalScore()));
    drawSteps(shown, ui["ListReward"], kWeek);
  }
};
const DialogEntry<BattleSeasonReward> week{"BattleSeasonReward",
                                           {.layout = "BattleSeasonReward", .title = "每周奖励", .help = HelpID::BATTLE_SEASON, .full = true}};

class BattleSeasonInfo : public Dialog {
 public:
  BattleSeasonInfo() {
    ui["BtnOk"].onTap([this] { close(); });
  }

 private:
  void refresh() override {
    const int own = Uinfo::getUState();
    ui["TxtDesc"].text(tr("{1}赛季，我国加入{2}色势力", {getSeasonName(currentSeason().number), stateLook(own).shortName}));
    for (int state = 1; state <= kStates; ++state) {
      ui[fmt::format("TxtStateName{}", state)].text(stateLook(state).name);
      ui[fmt::format("ImgFlag{}", state)].picture(stateLook(state).big);
      ui[fmt::format("ImgNative{}", state)].show(state == own);
    }
  }
};
const DialogEntry<BattleSeasonInfo> news{"BattleSeasonInfo", {.layout = "BattleSeasonInfo"}};

}  // namespace
