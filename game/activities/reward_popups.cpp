// What an activity has brought, shown in the light. All of it is booked already.
#include "game/config/screen.h"
#include "game/items/item_flights.h"
#include "game/ui/managers.h"
#include "game/ui/screen_fit.h"

namespace {

// One or two things; a tap sends them to their places.
class SignInReward : public Dialog {
 public:
  SignInReward() {
    for (const char* part : {"shade", "btn_confirm"}) ui[part].onTap([this] { collect(); });
  }

 protected:
  void show(const Items& brought, ItemLook look, bool isDouble = false) {
    items = brought;
    if (items.empty()) return close();
    left = items.size();
    isCollected = false;
    for (const char* part : {"btn_confirm", "pnl_item"}) ui[part].show();
    fillList(ui["pnl_item"], "Activity150Reward_item", items, [look, isDouble](const Widget& cell, const Item& item, int place) {
      drawItem(cell["item"], item, look);
      cell["img_vip"].show(isDouble || place == 2);
      cell["lbl_name"].text(getItemInfo(item).name);
    });
  }

 private:
  // The rewards, and whether they are the double of a day already claimed.
  void open(const Args& given) override { show(getRewardTable(given.el(1)), {.tip = false}, given.el(2).flag()); }

  void collect() {
    if (std::exchange(isCollected, true)) return;
    ui["btn_confirm"].hide();
    for (int place = 1; const Item& item : items) {
      const Widget cell = cellAt(ui["pnl_item"], place++);
      const Size size = cell.size();
      const Point from = cell.node()->toWorld({size.width / 2, size.height / 2}) - Point{0, windowDrop()};
      MessageManager::showItemMoveOne(item, {.from = from, .then = shown.guard([this] {
                                               if (--left == 0) close();
                                             })});
    }
    ui["pnl_item"].hide();
  }

  Items items;
  size_t left = 0;                                         // still under way
  bool isCollected = false;
};
const DialogEntry<SignInReward> signIn{"SignInReward", {.layout = "Activity150Reward", .presents = true, .sample = {"10|100,10|100"}}};

// The same for the one thing in a row of a calendar or a board; a board's number hides what is said of signing in.
class RowReward : public SignInReward {
  void open(const Args& given) override {
    constexpr int kBoard = 160;
    const Json reward = given.el(1)["reward"];             // "id|count", or a list of the two
    Items brought = getRewardTable(reward.size() ? Json(fmt::format("{}|{}", reward.el(1).text(), reward.el(2).text())) : reward);
    if (brought.size() > 1) brought.resize(1);
    ui["img_title"].show(given.el(2).whole() != kBoard);
    show(brought, {.count = false, .tip = false});
    ui["btn_confirm"].hide();
  }
};
const DialogEntry<RowReward> row{"SignInReward150",
                                 {.layout = "Activity150Reward", .presents = true, .sample = {Json::map({{"reward", "700|601"}})}}};

// An opened packet; what it held follows when he takes it.
class OpenedPacket : public Dialog {
 public:
  OpenedPacket() {
    ui["btn_get"].onTap([this] { escape(); });
  }

 private:
  bool escape() override {
    take({});
    close();
    return true;
  }
  void open(const Args& given) override {                  // whether it is a grand one, and what follows
    ui["img_packet"].picture(given.el(1).whole() == 1 ? "ui_hp/images/img_0481.png" : "ui_hp/images/img_0480.png");
    take = given.call(2);
  }

  std::function<void(const Json&)> take;
};
const DialogEntry<OpenedPacket> packet{"Activity167_get_reward", {.layout = "Activity167_get_reward", .presents = true, .sample = {1}}};

}  // namespace
