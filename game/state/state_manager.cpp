// The hub of a state: how far it has come, what the player is in it, what its king says, and all ways on.
#include <span>

#include "engine/action.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/config/names.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/core/time_text.h"
#include "game/net/ask.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/player/translation.h"
#include "game/state/drapes.h"
#include "game/state/king_challenge.h"
#include "game/state/king_guide.h"
#include "game/state/offices.h"
#include "game/state/season.h"
#include "game/state/state_info.h"
#include "game/state/state_look.h"
#include "game/ui/guide_hand.h"
#include "game/ui/help_id.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/question.h"
#include "game/ui/red_point.h"

namespace {

bool isKing() { return Uinfo::getPchief() == Post::King; }

// ---- The ways

bool mayEnter(StateBtnType::Id way, const char* title) {
  const StateOpening lacks = StateInfo::checkOpen(way);
  if (lacks.isOpen()) return true;
  // Only one reason is told, and the state's level comes first: who lacks both levels hears of his
  // own only when the state's is enough.
  tell(Tell::Window, lacks.stateLevel > 0 ? runs("国家等级Lv.{1}开放{2}", {}, {lacks.stateLevel, tr(title)})
                                          : runs("主公等级Lv.{1}方可进入{2}", {}, {lacks.playerLevel, tr(title)}));
  return false;
}

// Both the button and an opening with "build" come through here, so neither gets round the check
// of levels.
void openStateBuilding() {
  if (mayEnter(StateBtnType::BUILD, "国家建设")) openDialog("StateDevelop");
}

void openWeekReward() {
  // Asked again at the tap, because a row drawn during the season may still show this button when
  // the season has ended.
  if (currentSeason().on) return openDialog("BattleSeasonReward");
  tell(Tell::Window, runs("当前时间不在赛季中"));
}
void openGenerals() {
  const Json centre = rows::find(Uinfo::getInfoFromLocal(InfoType::WORLD_AREAS), "world_pos", Spot::kCentre);
  if (centre["open"].whole() > 0) return openDialog("StateGeneral");
  tell(Tell::Window, runs("皇城开放后开启国家名将"));
}
void openOfficials() {
  // Going in is enough to put out the red point, whether or not he then votes.
  StateInfo::setOfficerVoteRedPointShow(false);
  openDialog(StateInfo::isIndependent() ? "state_mbr_next_new" : "state_mbr_next");
}

// One button of the hub. Its functions are plain pointers without state, asked anew at each
// drawing; left out, they mean that it never calls and is always there.
struct Way {
  StateBtnType::Id id;
  const char *title, *picture;
  void (*open)();
  bool (*calls)() = [] { return false; };
  bool (*exists)() = [] { return true; };
};
// The task must stay first, since the line about the task on the screen enters through kAbove[0].
// Outside the season the last one drops out and three remain.
const Way kAbove[] = {{StateBtnType::TASK, "国家任务", "ui_hp/button/btn_040.png", [] { openDialog("StateTask"); },
                       [] { return !StateInfo::getTaskByStatus(Claim::Ready).empty(); }},
                      {StateBtnType::CITY, "国家城池", "ui_hp/button/btn_044.png", [] { openDialog("StateCity"); }},
                      {StateBtnType::WAR, "国家战争", "ui_hp/button/btn_045.png", [] { openDialog("StateBattle"); }},
                      {StateBtnType::WEEK_REWARD, "每周奖励", "ui_hp/button/btn_0588.png", openWeekReward, BattleSeasonOperate::hasWeekRewardToClaim,
                       [] { return currentSeason().on; }}};
const Way kBelow[] = {
    {StateBtnType::HERO, "国家名将", "ui_hp/button/btn_039.png", openGenerals},
    {StateBtnType::HONOUR, "国家荣誉", "ui_hp/button/btn_093.png", [] { openDialog("StateHonour"); }, StateInfo::showHonourRedPoint},
    {StateBtnType::OFFICER, "国家官员", "ui_hp/button/btn_041.png", openOfficials, StateInfo::isOfficerVoteRedPointShow},
    {StateBtnType::LOG, "国家日志", "ui_hp/button/btn_043.png", [] { openDialog("StateLog"); }}};
// Counted from 1: generals, honour, officials. It has to follow if the table is rearranged, or the
// guide's hand will point at another button.
constexpr int kOfficials = 3;                              // their place among those below

// The levels are checked at the tap, so a closed way is still shown and says what it needs.
void enter(const Way& way) {
  if (mayEnter(way.id, way.title)) way.open();
}

// Ways that don't exist now are left out before the list is filled, so they leave no gap. The
// cells keep pointers into the constant tables, which outlive them.
void drawWays(const Widget& row, std::span<const Way> ways) {
  std::vector<const Way*> shown;
  for (const Way& way : ways)
    if (way.exists()) shown.push_back(&way);
  // Three buttons stand wider apart than four, so that both rows fill about the same width: 3 x
  // 220 = 660 and 4 x 175 = 700.
  const float apart = shown.size() == 3 ? 220 : 175;
  fillList(row, "state_btn_1", shown, [apart](const Widget& cell, const Way* way) {
    cell.size({apart, cell.size().height});
    cell["btn_icon"].picture(way->picture).onTap([way] { enter(*way); });
    cell["name"].text(tr(way->title));
    // The opening is asked first, so a way that is still closed to him does not call, even if
    // something is ready behind it.
    redPoint(cell["btn_icon"], StateInfo::checkOpen(way->id).isOpen() && way->calls() ? kCall : 0);
  });
}

// ---- The screen

constexpr const char* kContested = "ui_hp/icon/icon_0556.png";            // the flag while the throne is fought for

class StateManager : public Dialog {
 public:
  StateManager() {
    // The same path as the first button above, with the same check of levels.
    ui["pnl_task_info"].onTap([] { enter(kAbove[0]); });
    ui["btn_up_state"].onTap(openStateBuilding);
    ui["btn_change_name"].onTap([] {
      openDialog("ChangeStateName", StateInfo::getStateName());
      guideKing(KingStep::Naming);
    });
    for (const auto& [button, dialog] : {std::pair{"btn_up_chief", "StateOfficeUp"},
                                         {"btn_pray", "StatePray"},
                                         {"btn_king_score", "StateKingHeroInfo"},
                                         {"btn_stateAscend", "StateAscend"}})
      ui[button].onTap([name = std::string(dialog)] { openDialog(name); });
    // The picture of the notice is there for everybody, so the tap itself asks whether he is king;
    // for others it does nothing.
    for (const char* way : {"img_state_notice", "btn_notice"})
      ui[way].onTap([] {
        if (isKing()) openDialog("StateNotice");
      });
    ui["btn_translate"].onTap([this] { translate(); });
    ui["btn_translateRevert"].onTap([this] { showNotice(false, notice); });
  }

 private:
  void open(const Args& given) override {                  // "build": straight on to where it is built
    refreshOn({EventName::STATE_RED_POINT, EventName::INFO_CHANGED, EventName::NEW_CAPITAL_ELECTION_VOTE});
    // The event brings only the number of the task. It is kept, so that later refreshes draw the
    // same one, and just this line is drawn anew.
    shown.on(EventName::ON_STATE_TASK_UPDATED, [this](const Json& now) {
      task = now;
      drawTask();
    });
    renewDaily();
    // Drawn from what is already held before the record is fetched, so the screen need not wait
    // for the server.
    refresh();
    refetch(shown, {InfoType::STATE});
    StateInfo::checkTaskRedPoint();
    // Outside the imperial city the panel of fields is hidden, so its numbers aren't asked for.
    // The answer and the later pushes both go to showFields and are read by the same keys.
    if (BattleSeasonOperate::isImperialCity())
      ask(shown, Request("getNewInnerInfo").quiet(), [this](const Reply& reply) { showFields(reply.el(2)); });
    onDecoded(shown, EventName::NEW_CAPITAL_UPDATE, [this](const Json& told) { showFields(told); });
    ui["pnl_idpGuide"].hide();
    challenge.open();
    // A vote can change who may challenge whom, so the challenge is opened anew besides the common
    // refresh.
    shown.on(EventName::NEW_CAPITAL_ELECTION_VOTE, [this](const Json&) { challenge.open(); });
    shown.on(EventName::THRONE_CLAIMED, [this](const Json&) { flyEmblem(); });
    shown.on(EventName::KING_GUIDE_HAND, [this](const Json& step) { showHand(step.as<int>()); });
    // The guide is taken up again only from Name to Officials; at any other step the hub opens
    // without it.
    if (const int step = StateInfo::getGuideStep(); step >= KingStep::Name && step <= KingStep::Officials) guideKing();
    // Comes last, when the hub underneath has been drawn and has its listeners.
    if (given.el(1).text() == "build") openStateBuilding();
  }

  // Named and Officials both point at the button of the officials, as that is where he goes next
  // in either case. Steps without a line here show no hand.
  void showHand(int step) {                                // of the guide of a new king
    if (step == KingStep::Name) setGuideWithSpecificClick(ui["btn_change_name"]);
    if (step == KingStep::Named || step == KingStep::Officials) setGuideWithSpecificClick(cellAt(ui["list_btn_2"], kOfficials)["btn_icon"]);
  }

  void flyEmblem() {                                       // from the middle into the flag
    constexpr double kFlight = 2;
    // The panel has to be shown for the flight, and the emblem's places are reckoned in its
    // coordinates. The flag lies elsewhere in the tree, so both middles go through world
    // coordinates first.
    const NodePtr dark = ui["pnl_idpGuide"].show().node(), emblem = ui["img_newStateIcon"].node(), flag = ui["img_state"].node();
    const auto middleOf = [](const Node& node) { return node.toWorld({node.size().width / 2, node.size().height / 2}); };
    // The scale at which the emblem is as wide as the flag: 300 against 75 gives 0.25.
    const float small = flag->size().width / emblem->size().width;
    // With the anchor in its middle, the emblem's position is its centre, and it shrinks towards
    // that point.
    emblem->setAnchor({0.5, 0.5});
    // An earlier flight leaves it small and over the flag, so size and place are set back before
    // the start.
    emblem->setScale(1);
    emblem->setPosition(dark->toLocal(middleOf(*dark)));
    emblem->run(scaleTo(kFlight, {small, small}));
    emblem->run(moveTo(kFlight, dark->toLocal(middleOf(*flag))));
    // Scaling and moving run side by side for 2 seconds. Only then does the flag change, so that
    // the emblem seems to turn into it, and the ascension opens.
    shown.after(kFlight, [this] {
      ui["pnl_idpGuide"].hide();
      ui["img_state"].picture(kContested);
      openDialog("StateAscend");
    });
  }

  void refresh() override {
    drawScene();
    drawState();
    drawOwn();
    drawNotice();
    drawTask();
    drawWays(ui["list_btn_1"], kAbove);
    drawWays(ui["list_btn_2"], kBelow);
  }

  void drawScene() {
    // The king's name also tells whether there is a king: an empty one hides his picture and shows
    // the throne as vacant.
    const std::string king = StateInfo::getStateAuthName();
    hangDrapes(ui);
    ui["king"].picture(fmt::format("court/king-{}.png", stateLook(Uinfo::getUState()).animation)).show(!king.empty());
    ui["lbl_king"].text(king.empty() ? tr("王位空悬") : tr("国王 {1}", {quoted(king)}));
    // The fight for the throne changes three things together: the button's picture, its caption
    // and the flag.
    const bool isFought = Uinfo::getInfoFromLocal(InfoType::STATEINDEPENDENCE)["state_throne_fight"].whole() == 1;
    ui["btn_pray"].show(StateInfo::getStateBless() > 0);
    ui["btn_stateAscend"].show(StateInfo::isStateAscendShow()).picture(isFought ? "ui_hp/button/btn_0582.png" : "ui_hp/button/btn_0581.png");
    ui["lbl_stateAscend"].text(tr(isFought ? "登基中" : "登基"));
    ui["img_state"].picture(isFought ? kContested : stateLook(Uinfo::getUState()).hub);
  }

  void drawState() {
    const int level = StateInfo::getStateLv();
    const int64_t exp = StateInfo::getStateExp(), most = ConfigData::getFullExpOfState(level);
    const std::string name = StateInfo::getStateName();
    // The name has two places, of which one is shown: the plain label before independence, the
    // panel after it. Both are filled, so a change of that state needs nothing more than show.
    ui["lbl_state"].text(name).show(!StateInfo::isIndependent());
    ui["lbl_state_name"].text(name);
    ui["pnl_state_name"].show(StateInfo::isIndependent());
    ui["btn_change_name"].show(isKing());
    ui["lbl_lv"].text(fmt::format("Lv.{}", level));
    ui["pb_exp"].percent(percentOf(exp, most));
    ui["lbl_exp"].text(countText(exp) + "/" + countText(most));
    ui["lbl_build"].text(tr("{1}次", {StateInfo::getStateProgress()}));
    ui["lbl_rank"].text(tr("第{1}名", {StateInfo::getUStateRank()}));
    ui["pnl_fields"].show(BattleSeasonOperate::isImperialCity());
    ui["btn_up_state"].grey(!StateInfo::checkOpen(StateBtnType::BUILD).isOpen());
    redPoint(ui["btn_up_state"], StateInfo::hasBuildStateRedPoint() ? kCall : 0);
  }

  void drawOwn() {
    constexpr int kHats = 13;                              // the highest ranks share one
    const std::string post = chief_name(Uinfo::getPchief());
    // Rank 15 gets office-13.png, while the label beside it still names the true rank.
    ui["img_office"].picture(fmt::format("court/office-{}.png", std::min(Uinfo::getOfficeLv(), kHats)));
    ui["lbl_office"].text(ConfigData::getOfficeName(Uinfo::getOfficeLv()));
    ui["lbl_post"].text(tr("我的官职：{1}", {Uinfo::getPchief() > 0 ? post : tr("无")}));
    ui["lbl_face"].text(countText(getItemNum(PRESTIGE)));
    redPoint(ui["btn_up_chief"], StateInfo::canOfficeUp() ? kCall : 0);
  }

  // A translation stays until the king writes something else.
  void drawNotice() {
    const std::string king = StateInfo::getStateAuthName();
    ui["lbl_sign"].text(king.empty() ? "" : tr("国王 {1}", {quoted(king)}));
    ui["btn_notice"].show(isKing());
    // The new text is stored in the same step that compares it with the old. A refresh for some
    // other reason finds them equal and leaves the label and the two buttons alone.
    if (const std::string now = StateInfo::getStateNotice(); std::exchange(notice, now) != now) showNotice(false, now);
  }
  void showNotice(bool translated, const std::string& text) {
    ui["lbl_notice"].text(text);
    setTranslateBtnVisible({ui["btn_translate"], ui["btn_translateRevert"]});
    // Must follow the call above, which decides on both buttons; this then takes away the one that
    // doesn't fit the text on show.
    ui[translated ? "btn_translate" : "btn_translateRevert"].hide();
  }
  void translate() {
    // The translation goes only to the label. The member keeps the king's own words, which the
    // revert button needs.
    doTranslate(shown, notice, [this](const std::string& text) { showNotice(true, text); });
  }

  void drawTask() {
    const Widget line = ui["pnl_task_info"];
    // No task is known until the event has named one, and a task may be gone by now; both cases
    // end in a hidden line.
    const std::optional<StateTask> now = task ? StateInfo::getTask(task.as<int>()) : std::nullopt;
    line.show(now && StateInfo::checkOpen(StateBtnType::TASK).isOpen());
    redPoint(line, now && now->claim == Claim::Ready ? kCall : 0);         // a light would be drawn out along so long a line
    // Everything below reads the task, so it must not be reached without one.
    if (!now) return;
    constexpr float kLetters = 23;
    constexpr Color kGold{255, 214, 112}, kGrey{214, 205, 190};
    write(ui["pnl_task_text"], runs("国家任务:", {kGold}, {}, kLetters) + now->line({kGrey, DarkWindowTxtColor::GREEN, kGrey}, kLetters), kLeft);
    ui["pb_task"].percent(percentOf(now->have, now->need));
  }

  void showFields(const Json& told) {
    constexpr int64_t kMost = 3000;                        // until the map has told
    // A bound that is missing or 0 gives way to 3000, so the text then ends in "/3000". The count
    // is that of the player's own state.
    const int64_t most = told["state_area_upper_bound"].whole();
    ui["lbl_area"].text(countText(rows::find(told["state_area_count"], "state", Uinfo::getUState())["count"].whole()) +
                        fmt::format("/{}", most > 0 ? most : kMost));
  }

  // It is built from the dialog's own scope and widgets, which belong to the base class and so
  // exist before this member.
  KingChallenge challenge{shown, ui["pnl_challenge"], ui["img_state_notice"]};
  std::string notice{};                                    // as the king wrote it
  Json task{};                                             // which one is shown
};
const DialogEntry<StateManager> entry{"StateManager", {.layout = "state_manager", .title = "国 家", .help = HelpID::STATE_EXP, .full = true}};

// Who grows up to the tasks of the state gets them at once.
const Loads listening{Loads::START, [] {
                        session().on(EventName::PLAYER_LV_UP, [](const Json& levels) {
                          const int opens = StateInfo::getOpenUserLv(StateBtnType::TASK);
                          // Asks only when the level passes the threshold. If tasks open at 10,
                          // going from 9 to 10 or from 8 to 12 asks, while 10 to 11 does not.
                          if (levels["oldLv"].whole() < opens && levels["lv"].whole() >= opens) StateInfo::requestTaskInfo();
                        });
                      }};

}  // namespace
