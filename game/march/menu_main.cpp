// The first page: the ways to the heroes and to the wars of the state, and what bandits have left behind.
#include "engine/action.h"
#include "game/config/config_data.h"
#include "game/core/memo.h"
#include "game/items/items.h"
#include "game/march/left_menu.h"
#include "game/march/war_level.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/player/lord.h"
#include "game/ui/actions.h"
#include "game/ui/colors.h"
#include "game/ui/managers.h"
#include "game/ui/runs.h"

namespace {

using LeftMenu::Page;

// The loot of the last fight: a chest that leads to its report, and for a while in words what is worth them.
class Loot {
 public:
  Loot(const Widget& page, Scope& life) : chest(page["btn_monst_loot"]), bubble(page["message_bg"]) {
    chest.onTap([this] {
      // The report needs the mid, so the dialog opens before last is emptied; showAgain() then
      // finds nothing and hides chest and bubble.
      openDialog("Mail", last["mid"], "battle_auto");
      last = {};
      showAgain();
    });
    bubble.onTap([this] { bubble.hide(); });
    onDecoded(life, EventName::GET_NEW_MONST_LOOT, [this](const Json& loot) {
      // An empty answer is kept as an empty value, because showAgain() shows the chest by whether
      // last holds anything.
      last = loot.size() ? loot : Json();
      showAgain();
    });
    life.on(EventName::GAMEUI_SWITCH, [this](const Json& screen) {
      if (screen["curUIName"].text() == "MapModNext") showAgain();
    });
  }

 private:
  // Runs on new loot, on the return to the map screen and after the chest was opened, so each step
  // has to bring chest and bubble into a fresh state, whatever was running before.
  void showAgain() {
    const Widget tag = chest["tag_loot"];
    chest.show(static_cast<bool>(last));
    tag.node()->stopActions();
    tag.node()->run(Actions::getShakeAction(0.1, 10));
    const Runs words = worthTelling();
    bubble.show(!words.empty());
    // The earlier run ends with hide(); left going, it would take away the new words too early.
    bubble.node()->stopActions();
    if (!words.empty()) speak(words);
  }

  // Plans come first and are listed by name in the colour of their quality. Only without any plan
  // is a speed-up told, and with neither the result is empty, which keeps the bubble hidden.
  Runs worthTelling() const {
    constexpr Color kBrown{121, 78, 46};
    constexpr int64_t kFirstPlan = 2001, kLastPlan = 2999;
    constexpr const char* kHastened[] = {"", "建筑", "募兵", "科技"};
    Runs plans;
    for (const Json& item : last["get"]) {
      const int64_t id = Item::of(item).id;
      // Both ends of the range count: 2001 and 2999 are looked up, 3000 is not. An id without a
      // row in the table is passed over.
      if (const Json row = id >= kFirstPlan && id <= kLastPlan ? ConfigData::find("item", id) : Json())
        plans.push_back(RTE(" " + row["name"].text(), 20, Colors::paperLowColor(row["qua"].whole())));
    }
    const int64_t hastened = last["dropFreeAcc"].whole();
    // The value is an index into kHastened, whose entry 0 is only a filler: 1 to 3 give a word,
    // while 0 and anything from 4 on say nothing.
    if (plans.empty() && hastened > 0 && hastened < std::ssize(kHastened))
      plans = runs("本次剿寇触发{1}加速5min", {kBrown}, {tr(kHastened[hastened])}, 20);
    return plans.empty() ? plans : runs("本次流寇掉落", {kBrown}, {}, 20) + plans;
  }

  void speak(const Runs& words) const {
    constexpr float kWidth = 420, kRim = 8;
    const Size size = textSize(words, kWidth);
    // The frame grows with the text but has a least size: a text 100 wide gives 108 and so 182,
    // one 300 wide gives 308.
    bubble["message_frame"].size({std::max(182.f, size.width + kRim), std::max(37.f, size.height + kRim)});
    write(bubble["message_frame"], words, kCentred);
    bubble.node()->setScale(0);
    // Starts from scale 0 and takes ten seconds in all: 0.2 to grow, 9.6 to be read, 0.2 to
    // shrink.
    bubble.node()->run(sequence(scaleTo(0.2, {1, 1}), wait(9.6), scaleTo(0.2, {0, 0}), hide()));
  }

  Widget chest, bubble;
  Json last;
};

void toWars() {
  constexpr int kTooLow = 1, kInvited = 2;
  LeftMenu::call(Page::Wars, false);
  // A lord of level 44 gets the guide with kTooLow and stays on this page; from 45 on the flag
  // kept on the device decides between the page and the invitation.
  if (Uinfo::getPlayerLv() < kWarLevel) return openDialog("GuideStateWar", kTooLow);
  if (Memo("state_guide", Keep::Device).flag())
    LeftMenu::turnTo(Page::Wars);
  else
    openDialog("GuideStateWar", kInvited);
}

const LeftPage entry{Page::Main, "MenuMain", [](const Widget& page, Scope& life) -> Fn {
                       page["btn_hero_menu"].onTap([] {
                         LeftMenu::turnTo(Page::Heroes);
                         LeftMenu::call(Page::Heroes, false);
                       });
                       page["btn_battle_menu"].onTap(toWars);
                       // The handlers in Loot capture this, so the scope that holds its
                       // subscriptions also owns the object.
                       life.keep(std::make_unique<Loot>(page, life));
                       return {};
                     }};

}  // namespace
