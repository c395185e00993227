// What a new level brings; one level after the other, for who has risen by several.
#include "engine/control.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/items/item_flights.h"
#include "game/player/lord.h"
#include "game/ui/managers.h"
#include "game/ui/message_manager.h"

namespace {

// A confirmed claim in take() leads to goOn(), which asks for the next level and either hands the
// answer to open() again, so the same dialog is filled anew, or closes it.
class PlayerLvUp : public Dialog {
 public:
  PlayerLvUp() {
    ui["btn_confirm"].onTap([this] { take(); });
  }
  bool escape() override {                                 // there is no other way out
    ui["btn_confirm"].as<Control>()->tap();
    return true;
  }

 private:
  void open(const Args& given) override {                  // the answer to "getNextLvTask"
    // The answer is a list: a leading 1 for success, then the level with its reward. Anything else
    // leaves next empty, and the dialog closes with level and reward untouched.
    const Json next = given.el(1).el(1).whole() == 1 ? given.el(1).el(2) : Json();
    if (!next) return close();
    level = next["nextStep"].as<int>();
    reward = getRewardTable(next["reward"]);
    // Only the displayed list loses this item; what is booked comes from the reply to the claim in
    // take().
    std::erase_if(reward, [](const Item& item) { return item.id == kHidden; });
    refresh();
  }
  void refresh() override {
    constexpr Color kInk{110, 80, 50}, kLevel{200, 50, 30};
    ui["lbl_lv"].text(std::to_string(level));
    write(ui["pnl_desc"], runs("恭喜主公，您已升级到|{1}|级，请领取以下升级奖励！", {kInk, kLevel, kInk}, {level}, 22), kCentredLines);
    fillItems(ui["scv_list"], reward, {.cell = "reward_item"});
  }

  void take() {
    const auto book = [](const Reply& reply) {             // what came flies off
      const Items gains = getRewardTable(reply.el(2));
      addItems(gains, Show::News);
      if (!gains.empty()) UICommon::Ani_GetItem(gains);
    };
    const auto refused = [this](const Reply& reply) {
      tell(Tell::Toast, runs(reply.el(2).text()));
      close();
    };
    ask(shown, Request("getLvTaskReward").once().store(book).refused(refused), [this](const Reply&) {
      MessageManager::show(tr("成功领取升级奖励Lv.{1}", {level}));
      goOn();
    });
  }
  void goOn() {
    ask(shown, Request("getNextLvTask").refused([this](const Reply&) { close(); }), [this](const Reply& reply) {
      // A missing nextStep reads as 0 and ends the chain.
      const int64_t next = reply.el(2)["nextStep"].whole();
      // At level 20, a next step of 20 is shown at once, while 21 closes the dialog until he has
      // risen again.
      if (next > 0 && next <= Uinfo::getPlayerLv())
        open(Args({reply}));
      else
        close();
    });
  }

  static constexpr int kHidden = 17;
  int level = 1;
  Items reward{};
};
const DialogEntry<PlayerLvUp> entry{
    "player_lv_up",
    {.layout = "player_lv_up", .presents = true, .sample = {Json::parse(R"([1, {"nextStep": 20, "reward": "10|100,14009|3,16002|1"}])")}}};

}  // namespace
