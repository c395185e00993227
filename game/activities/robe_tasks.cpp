// Tasks of war: two of them earn a robe.
#include "game/activities/page.h"
#include "game/core/rows.h"
#include "game/items/gain.h"
#include "game/items/reward_ladder.h"
#include "game/ui/question.h"

namespace {

// Slots number the page's widgets and also the task ids that load looks up, so both run from 1 to
// 5.
constexpr int kSlots = 5;
// What a task asks, and which of its numbers stand there.
constexpr struct Kind {
  const char* text;
  // Both are places in the task's list of numbers, counted from 1; a level of 0 means that the
  // sentence has no second number.
  size_t count, level = 0;
} kKinds[] = {{"成功参与击飞{1}次{2}级或以上的玩家主城", 3, 2},
              {"成功参与{1}次攻下任意系统城池", 2},
              {"消灭{1}组任意等级流寇", 2},
              {"成功参与{1}次攻下任意州城系统城池", 3},
              {"参与{1}次进攻名城战斗，并获得胜利", 2}};

// The type counts from 1, so type 1 reads the first row. With the numbers 7, 10, 3 that row takes
// its third number for {1} and its second for {2}, giving 3 times and level 10. A type outside the
// table gives an empty text, and a place beyond the list reads as 0.
std::string textOf(const Json& task) {
  const int64_t kind = task["desc_type"].whole();
  if (kind < 1 || kind > std::ssize(kKinds)) return "";
  const std::vector<int64_t> numbers = ::numbers(task["require_do"].text());
  const auto number = [&](size_t place) { return place >= 1 && place <= numbers.size() ? numbers[place - 1] : 0; };
  return tr(kKinds[kind - 1].text, {number(kKinds[kind - 1].count), number(kKinds[kind - 1].level)});
}

class RobeTasks : public ActivityPage {
 public:
  RobeTasks() {
    constexpr Color kOrange{255, 192, 0};
    write(ui["pnl_desc"], runs("活动期间，完成以下任意两个任务即可获取雪夜甄姬形象。领取后可在角色界面进行更换", {kOrange}, {}, 23), kCentredLines);
    ui["btn_get"].onTap([this] {
      if (claim == Claim::Ready)
        take();
      else
        tell(Tell::Toast, runs("未达成领取条件"));
    });
  }

 private:
  void load() override {
    clock(ui["lbl_time"]);
    ask(shown, Request("getAct138Info").refused([this](const Reply&) { leave("活动已关闭"); }), [this](const Reply& reply) {
      for (int slot = 1; slot <= kSlots; ++slot) draw(slot, rows::find(reply.el(2), "id", slot));
      claim = claimOf(reply.el(3).whole());
      drawClaim(ui["btn_get"], claim);
      // The button stays live while the claim is open, since a tap then tells him that the
      // condition is not met.
      ui["btn_get"].enable(claim != Claim::Taken);
      setRedSpot(aid, claim == Claim::Ready);
    });
  }
  void draw(int slot, const Json& task) const {
    const auto part = [&](const char* name) { return ui[fmt::format("{}_{}", name, slot)]; };
    const bool isDone = task["finish"].flag();
    part("pnl_task").show(static_cast<bool>(task));
    part("lbl_desc").text(textOf(task));
    part("img_done").show(isDone);
    part("lbl_count").show(!isDone);
    write(part("lbl_count"), runs("{1}|/{2}", {LightWindowTxtColor::RED, LightWindowTxtColor::CUSTOM}, {task["do_count"], task["need_count"]}),
          kRight);
  }

  void take() {
    // The claim is not changed here: load asks again, and the button and red spot follow from that
    // reply.
    ask(shown, Request("getAct138Reward").store(gained(2, Show::News)), [this](const Reply&) {
      tell(Tell::Toast, runs("领取成功"));
      load();
    });
  }

  Claim claim{};
};
const DialogEntry<RobeTasks> entry{"Activity138", {.layout = "Activity138", .host = Host::Page, .sample = {138}}};

}  // namespace
