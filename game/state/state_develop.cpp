// Where the members of a state build together: what the next building of the day costs, and what it brings.
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/core/amount.h"
#include "game/core/session.h"
#include "game/core/time_text.h"
#include "game/items/gain.h"
#include "game/items/remedy.h"
#include "game/player/getters.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/player/refetch.h"
#include "game/state/state_info.h"
#include "game/state/state_look.h"
#include "game/ui/managers.h"

namespace {

constexpr float kLetters = 24;
constexpr Color kPale{244, 227, 168}, kOrange{255, 150, 60}, kBeige{222, 206, 176};

// A snapshot of the records as they are at the call. refresh, build and begin each make a new one
// and don't keep it, as the records can change between them.
struct NextBuilding {
  bool isLeft = false;                                     // else all of the day are built
  Items cost{};
  int64_t tokens = 0, tokensUsed = 0, tokensADay = 0;      // his own; those of the state today
  int64_t exp = 0, prestige = 0;                           // no experience where the highest level is full
  // Both his own store and the state's daily allowance must have room: with 2 tokens but 5 of 5
  // used, the building is paid in goods. It says nothing of isLeft, so costText tests that first.
  bool takesToken() const { return tokens > 0 && tokensUsed < tokensADay; }
};

NextBuilding nextBuilding() {
  constexpr int kHighest = 9;                              // its buildings cost what those of the level before do
  const Json record = Uinfo::getInfoFromLocal(InfoType::STATE), state = record.el(2);
  // A record that isn't there yet gives level 0, which is raised to 1 for the lookup.
  const int level = std::max(1, state["lv"].as<int>());
  // Element 3 counts the buildings of today, so the next is one more: after 3 at level 9 the row
  // is number 4 of level 8. No row for that number means that the day's buildings are done.
  const Json row = ConfigData::find("state_build", record.el(3).whole() + 1, std::min(level, kHighest - 1));
  NextBuilding next{
      .isLeft = static_cast<bool>(row), .tokens = record.el(6).whole(), .tokensUsed = record.el(10).whole(), .tokensADay = record.el(11).whole()};
  // Goods with a count of 0 are left out, so a free building has an empty cost, which is how
  // costText knows it.
  for (const auto& [item, field] : {std::pair<int, const char*>{SILVER, "coin"}, {WOOD, "wood"}, {FOOD, "food"}})
    if (const int64_t count = row[field].whole(); count > 0) next.cost.push_back({item, count});
  // Full means the highest level with its experience filled; at lower levels full experience
  // doesn't count as such.
  const bool isFull = level == kHighest && state["exp"].whole() >= ConfigData::getFullExpOfState(level);
  // With a token both gains come from the record, not from the table's row, and the full level
  // isn't looked at. Without one, a full state gets 0 experience but still the row's prestige.
  next.exp = next.takesToken() ? record.el(7).whole() : isFull ? 0 : row["exp"].whole();
  next.prestige = next.takesToken() ? record.el(8).whole() : row["face"].whole();
  return next;
}

// The order of the tests matters: a finished day comes first, then the token, which is used before
// any goods, and an empty cost is called free only after both.
Runs costText(const NextBuilding& next) {
  const Runs title = runs("消耗:", {kOrange}, {}, kLetters);
  if (!next.isLeft) return title + runs("今日建设次数已满", {kPale}, {}, kLetters);
  if (next.takesToken()) return title + runs("国家建设令*{1}", {kPale}, {next.tokens}, kLetters);
  if (next.cost.empty()) return title + runs("本次免费", {kPale}, {}, kLetters);
  Runs line = title;
  // The items are written one at a time so that a space can be set before each.
  for (const Item& item : next.cost) line = line + Runs{RTE(" ", kLetters)} + costRuns({item}, {.icon = true, .size = kLetters, .need = kPale});
  return line;
}

// Begins with a line break because refresh appends it to the cost. Experience of 0 is left out and
// not written as x0.
Runs gainText(const NextBuilding& next) {
  if (!next.isLeft) return {};
  const std::initializer_list<Color> colors = {DarkWindowTxtColor::GREEN, DarkWindowTxtColor::BLUE};
  return next.exp > 0 ? runs("\n获得:|国家经验x{1} 个人威望x{2}", colors, {next.exp, next.prestige}, kLetters)
                      : runs("\n获得:|个人威望x{1}", colors, {next.prestige}, kLetters);
}

Runs tokenText(const NextBuilding& next) {
  // A state with no allowance, 0 of 0, also reads as having reached its limit.
  if (next.tokensUsed >= next.tokensADay) return runs("\n今日国家可使用建设令已达上限", {DarkWindowTxtColor::RED}, {}, kLetters);
  return runs("\n今日国家可使用建设令数量（{1}/{2}）", {kBeige}, {next.tokensUsed, next.tokensADay}, kLetters);
}

class StateDevelop : public Dialog {
 public:
  StateDevelop() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_add"].onTap([this] { build(); });
  }

 private:
  void open(const Args&) override {
    refreshOn({EventName::INFO_CHANGED, EventName::RESOURCE_INFO_UPDATED});
    renewDaily();
    // Draws at once from the records already held, then asks for a newer one. The events above
    // redraw the dialog when something changes.
    refresh();
    refetch(shown, {InfoType::STATE});
  }

  void refresh() override {
    const int level = StateInfo::getStateLv();
    const int64_t exp = StateInfo::getStateExp(), most = ConfigData::getFullExpOfState(level);
    const std::string opens = ConfigData::find("lv_state", level)["desc1"].text();
    ui["img_state_flag"].picture(stateLook(Uinfo::getUState()).hub);
    ui["lbl_tip"].text(opens.empty() ? tr("国家等级提升将开放更多国家功能") : tr("{1},国家等级提升将开放更多国家功能", {tr(opens)}));
    ui["pb_exp"].percent(percentOf(exp, most));
    ui["lbl_exp"].text(fmt::format("{}/{}", countText(exp), countText(most)));
    write(ui["pnl_state_lv"],
          runs("国家等级 Lv.{1} |{2}|/{3}", {kPale, DarkWindowTxtColor::GREEN, DarkWindowTxtColor::GOLD}, {level, countText(exp), countText(most)},
               kLetters),
          kCentred);
    const NextBuilding next = nextBuilding();
    // Grey when no building of the day is left, whatever he holds in goods or tokens.
    ui["btn_add"].grey(!next.isLeft);
    write(ui["pnl_info"], costText(next) + gainText(next) + tokenText(next), {.lineSpace = 6});
  }

  // A token needs a fresh look at the state's record first, because the allowance is shared by the
  // members. If none may be used any more, the tap ends there, and his goods aren't spent in place
  // of the token he was shown.
  void build() {
    if (!nextBuilding().takesToken()) return begin();
    ask(shown, openly(InfoType::STATE).wait(Wait::Block), [this](const Reply&) {           // others may have used up those of the day
      if (nextBuilding().takesToken()) begin();
    });
  }
  void begin() {
    // Worked out again, since build may just have had the record replaced.
    const NextBuilding next = nextBuilding();
    // Goods are checked only where goods are to be paid. If they fall short, checkRes returns
    // false and no request is sent.
    if (next.isLeft && !next.takesToken() && !checkRes(next.cost, {.screen = UI_TYPE::STATE_DEVELOP, .way = WAY_TYPE::STATE_LEVEL_UPDATE})) return;
    Request request("doStateBuild");
    // What is taken away is read from elements 4 to 6 of the reply, not from the cost shown
    // before. Prestige is added with Show::None, as the toast below already tells of it.
    request.store(spentOf(SILVER, 4)).store(spentOf(WOOD, 5)).store(spentOf(FOOD, 6)).store([](const Reply& reply) {
      addItems({{PRESTIGE, reply.el(3).whole()}}, Show::None);
      // Bound to the session and not to this dialog, so that closing the window doesn't cut it
      // off. The red points wait for the new record because the one for building depends on how
      // many are built today.
      refetch(session(), {InfoType::STATE}, [](bool) { StateInfo::tellOwnRedPoints(); });
    });
    ask(shown, request.on(100, remedyOf(3)), [](const Reply& reply) {
      const int64_t exp = reply.el(2).whole(), prestige = reply.el(3).whole();
      // Experience is named only when there was some, as in gainText.
      tell(Tell::Toast, exp > 0 ? runs("建设成功,国家经验+{1},威望+{2}", {}, {exp, prestige}) : runs("建设成功,威望+{1}", {}, {prestige}));
    });
  }
};
const DialogEntry<StateDevelop> entry{"StateDevelop", {.layout = "StateDevelop"}};

}  // namespace
