// Enemies have broken the player's castle, and his state helps to build it up again.
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/ui/dialog.h"

namespace {

struct Grade {
  const char *title, *text;
};
constexpr Grade kGrades[] = {{"重建家园", "国家分发了救援物资，帮助我们重建家园"}, {"高级重建家园", "国家分发了高级救援物资，帮助我们重建家园"}};

Items together(const Items& reward) {                      // each item once
  Items all;
  for (const Item& item : reward) {
    const auto same = std::ranges::find(all, item.id, &Item::id);
    if (same == all.end())
      all.push_back(item);
    else
      same->count += item.count;
  }
  return all;
}

class RebuildHelp : public Dialog {
 public:
  RebuildHelp() {
    ui["btn_get"].onTap([this] { claim(); });
  }
  bool escape() override {                                 // there is no other way out
    claim();
    return true;
  }

 private:
  void open(const Args& given) override {
    constexpr int kAdvanced = 2;
    const Grade& grade = kGrades[given.el(1)["max_type"].whole() == kAdvanced ? 1 : 0];
    claimed = given.call(2);
    ui["lbl_title"].text(tr(grade.title));
    ui["lbl_desc"].text(tr(grade.text));
    write(ui["pnl_speech"], runs("主公，我们城池被敌国攻破了！", {LightWindowTxtColor::RED}, {}, 26), kCentred);
    fillItems(ui["pnl_reward"], together(getRewardTable(given.el(1)["reward"])), {.cell = "reward_item"});
  }

  void claim() {                                           // what is refused now is offered again at the next login
    close();
    ask(session(), Request("gainRobBackReward").store(gained(2)));
    claimed({});
  }

  std::function<void(const Json&)> claimed{};
};
const DialogEntry<RebuildHelp> entry{
    "RebuildHelp",
    {.layout = "rebuild_help", .presents = true, .sample = {Json::parse(R"({"reward": "1|500000,2|300000,3|300000,10|100", "max_type": 1})")}}};

}  // namespace
