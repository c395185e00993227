// Snowmen: how many are left on the map, and when others come.
#include "game/net/ask.h"
#include "game/ui/colors.h"
#include "game/ui/countdown.h"
#include "game/ui/dialog.h"
#include "game/world/land.h"
#include "game/world/land_look.h"

namespace {

// Shows how many snowmen are left and counts down to the next ones, above a fixed list of rules.
// Opening draws the empty state first and then asks the server; each reply goes through show(),
// which also sets the deadline for the next quiet question.
class Snowman : public Dialog {
 public:
  Snowman() {
    ui["btn_close"].onTap([this] { close(); });
    drawLand(ui["place"], {Json::map({{"land_type", LandType::SNOWMAN}, {"land_lv", 1}})});
    constexpr const char* kRules[] = {"1.雪人刷新的数量有限，眼疾手快可占得先机", "2.所有地图均会刷新雪人",
                                      "3.雪人大作战需3个同国主公参与才能发起进攻", "4.雪人实力强大，攻击失败血量会恢复",
                                      "5.弓、骑、步同时出战，雪人会露出破绽"};
    Runs text;
    for (const char* rule : kRules) text = text + runs(rule, {DarkWindowTxtColor::CUSTOM}, {}, 24) + Runs{RTE("\n", 24), RTE("\n", 8)};
    write(ui["pnl_desc"], text, {.x = 0.5f});
  }

 private:
  void open(const Args&) override {
    // Must stand before show(), which uses next without a check. Each opening makes a new one for
    // the current shown.
    next.emplace(shown, [this] { fetch(Wait::Quiet); });
    show({});
    fetch(Wait::Box);
  }
  void fetch(Wait wait) {
    ask(shown, Request("get193ActInfo").wait(wait), [this](const Reply& reply) { show(reply.el(2)); });
  }

  void show(const Json& snowmen) {
    const bool areThere = snowmen["status"].whole() == 1;
    ui["lbl_count"].text(areThere ? tr("剩余数量:{1}", {snowmen["count"]}) : tr("暂未刷新"));
    // Without snowmen the end is 0, for the countdown and the deadline alike.
    const int64_t end = areThere ? snowmen["nextRreshTime"].whole() : 0;
    countdown(shown, ui["lbl_time"], {.end = end});
    next->due(end);
  }

  std::optional<Deadline> next;                            // when others come
};
const DialogEntry<Snowman> entry{"ActivitySnowman", {.layout = "ActivitySnowman"}};

}  // namespace
