// Soldiers whom the player has set aside hunt bandits by themselves, also while nobody looks: the button on the map, and what can be ordered.
#include "engine/ui/slider.h"
#include "game/core/amount.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/net/ask.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/soldier_operate.h"
#include "game/ui/countdown.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"
#include "game/ui/red_point.h"
#include "game/world/land.h"
#include "game/world/land_look.h"
#include "game/world/world.h"

namespace EventName {
inline constexpr Event AUTO_ATK_WILD{"auto_atk_wild"};     // the server has told how the hunt stands
}

namespace {

constexpr int64_t kMost = 30000;                           // soldiers of each troop
constexpr int kTroops = 3;
constexpr const char* kCounts[] = {"infantry_num", "archer_num", "cavalry_num"};

// Declared ahead because the deadline in State calls it.
void fetch(Tell = Tell::Silent);
struct State {
  Scope& session;
  Json hunt{};                                             // as the server last told; nothing before
  int level = 0;                                           // of the bandits: what he has chosen wins over answers that were on their way
  int late = 0;                                            // answers in a row whose next step had already passed
  Deadline next{session, [] { fetch(); }};
};
SessionState<State> my;

bool isOn() { return my->hunt["open"].whole() == 1; }
bool hasLoot() { return !my->hunt["award"].text().empty(); }
int highest() { return std::max(1, my->hunt["maxLv"].as<int>()); }

void take(const Json& hunt) {
  // The answer is stored first because highest() and isOn() below read it.
  my->hunt = hunt;
  // Level 0 means nothing chosen yet, so only then does the server's level count. A choice of 30
  // falls to 25 if that is the highest now.
  my->level = std::clamp(my->level ? my->level : hunt["auto_lv"].as<int>(), 1, highest());
  my->next.due(isOn() ? hunt["update_ts"].whole() : 0);
  // Sent last, so that the window and the map's button draw from the finished state.
  EventCenter::dispatchEvent(EventName::AUTO_ATK_WILD);
}

void fetch(Tell refusal) {
  ask(my->session, Request("getAutoBattleWild").wait(Wait::Quiet).tell(refusal).once(), [](const Reply& reply) {
    constexpr int kPatience = 10;
    take(reply.el(2));
    // A next step that is already past when the answer comes counts as late; one answer in time,
    // or a hunt that is off, starts the count anew. The eleventh late answer in a row ends the
    // asking, since every such answer would set another deadline in the past.
    my->late = isOn() && my->hunt["update_ts"].whole() < getSvcTime() ? my->late + 1 : 0;
    if (my->late <= kPatience) return;
    my->late = 0;
    my->next.due(0);
    DialogManager.closeDialogByName("AutoBattleWild");
    tell(Tell::Window, runs("数据错误，请稍后再试"));
  });
}

void order(const char* command, const Json& what, Fn then = {}) {
  ask(my->session, Request(command, what).wait(Wait::Quiet).once(), [then = std::move(then)](const Reply& reply) {
    // Every order is answered with the whole state of the hunt, so it goes the same way as a
    // fetch, and then runs on the new numbers.
    take(reply.el(2));
    if (then) then();
  });
}

// The knob keeps off the ends of its groove.
double percentAt(int level) {
  constexpr double kFirst = 9, kAll = 82;
  // With ten levels the first stands at 9 percent and the tenth at 91. A single level would divide
  // by zero, so it gets the full groove.
  return highest() > 1 ? kFirst + kAll * (level - 1) / (highest() - 1) : 100;
}
int levelAt(double percent) {
  constexpr double kBefore = 5, kWhole = 90;
  // With ten levels, 50 percent gives 45 / 90 * 10, which is level 5. Both ends of the groove fall
  // outside the range and are clamped to the first and the highest level.
  return static_cast<int>(std::clamp<int64_t>(rounded((percent - kBefore) / kWhole * highest()), 1, highest()));
}

class AutoBattleWild : public Dialog {
 public:
  AutoBattleWild() {
    constexpr int kLosses = 100;
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_help"].onTap([] { openDialog("ModHelp", HelpID::AUTO_BATTLE_WILD); });
    ui["TxtUnlockDesc"].text(tr("击败流寇损失兵力小于{1}，可以解锁该流寇等级", {kLosses}));
    ui["btn_dec"].onTap([this] { step(-1); });
    ui["btn_inc"].onTap([this] { step(1); });
    ui["BtnClaim"].onTap([] { act(); });
    for (int troop = 1; troop <= kTroops; ++troop) panelOf(troop)["BtnAddSoldier"].onTap([troop] { reinforce(troop); });
    const auto slider = ui["slider"].as<Slider>();
    slider->onSlide([this](double percent) {
      if (my->hunt) choose(levelAt(percent));
    });
    // Sliding only changes the level on the screen; the server is told once, when the knob is let
    // go.
    slider->onRelease([] {
      if (my->hunt) order("setAutoBattleWildLv", my->level);
    });
  }

 private:
  void open(const Args&) override {
    refreshOn({EventName::AUTO_ATK_WILD});
    refresh();
    // Opening the window gives the server its full patience again, and this time a refusal is
    // shown, unlike with the silent fetches.
    my->late = 0;
    fetch(Tell::Window);
  }

  void refresh() override {
    if (!my->hunt) return;
    drawLevel();
    ui["TxtNum"].text(my->hunt["killCount"].text());
    for (int troop = 1; troop <= kTroops; ++troop) {
      const int64_t count = my->hunt[kCounts[troop - 1]].whole();
      panelOf(troop)["TxtSoldierProNum"].text(fmt::format("{}/{}", count, kMost));
      panelOf(troop)["ProgressBar"].percent(percentOf(count, kMost));
      panelOf(troop)["BtnAddSoldier"].grey(count >= kMost || SoldierOperate::getSoldierNum(troop) <= 0);
    }
    // The three texts follow the same order as act(): a running hunt can be stopped, loot must be
    // collected before a new start, and only then can it begin.
    ui["BtnClaim"].text(isOn() ? tr("停止剿寇") : hasLoot() ? tr("收取物资") : tr("开始剿寇"));
    ui["TxtBattleDesc"].text(isOn() ? tr("攻击流寇") : tr("开启自动剿寇，可以获得物资"));
    ui["TxtBattleTime"].show(isOn());
    if (isOn()) countdown(shown, ui["TxtBattleTime"], {.end = my->hunt["update_ts"].whole(), .style = TimeText::MinuteSecond});
    drawLoot();
  }

  void drawLevel() const {
    ui["TxtLv"].text(tr("LV.{1}/{2}", {my->level, highest()}));
    ui["slider"].percent(percentAt(my->level));
    drawLand(ui["place"], {Json::map({{"land_type", LandType::BANDITS}, {"land_lv", my->level}})});
  }

  void drawLoot() const {
    constexpr int kColumns = 5;
    const Items loot = getRewardTable(my->hunt["award"]);
    // Rows are rounded up and filled with empty cells: 7 items take 2 rows of 5, and no loot still
    // shows one row.
    const int rows = std::max(1, (static_cast<int>(loot.size()) + kColumns - 1) / kColumns);
    fillItems(ui["Scroll"], loot, {}, {.columns = kColumns, .atLeast = rows * kColumns});
  }

  Widget panelOf(int troop) const { return ui[fmt::format("PnlItem{}", troop)]; }

  void choose(int level) {
    my->level = std::clamp(level, 1, highest());
    drawLevel();
  }
  void step(int by) {
    const int before = my->level;
    if (!my->hunt) return;
    choose(before + by);
    // At either end the clamp leaves the level as it was, and no order is sent.
    if (my->level != before) order("setAutoBattleWildLv", my->level);
  }

  static void act() {
    if (!my->hunt) return;
    if (isOn() || !hasLoot()) return order("setAutoBattleWildOpen", isOn() ? 0 : 1);
    // The loot is claimed by a request of its own, so a fetch has to follow to bring the hunt
    // without it.
    ask(my->session, Request("getAutoBattleWildAward").wait(Wait::Quiet).once().store(gained(2)), [](const Reply&) { fetch(); });
  }

  static void reinforce(int troop) {
    if (!my->hunt) return;
    if (my->hunt[kCounts[troop - 1]].whole() >= kMost) return tell(Tell::Window, runs("当前兵力已满"));
    // The soldiers' event waits for the answer, when the new count of the troop is stored.
    order("setAutoBattleWildCount", troop, [] { EventCenter::dispatchEvent(EventName::REFRESH_SOLDIERS); });
  }
};
const DialogEntry<AutoBattleWild> entry{"AutoBattleWild", {.layout = "AutoBattleWild"}};

const WorldPart button{[](const Widget& screen, Scope& life) {
  constexpr int kLevel = 120;
  const Widget way = screen["btn_auto_atk"];
  way["btn"].onTap([] { openDialog("AutoBattleWild"); });
  const auto draw = [way](const Json&) {
    way.show(Uinfo::getPlayerLv() >= kLevel);
    way["lbl_name"].text(isOn() ? tr("剿寇中") : tr("剿寇"));
    redPoint(way["btn"], hasLoot() ? kCall : 0);
  };
  draw({});
  life.on({EventName::PLAYER_LV_UP, EventName::AUTO_ATK_WILD}, draw);
  // The button needs the state of the hunt before the window has ever been opened; the answer
  // reaches draw through the event.
  fetch();
}};

}  // namespace
