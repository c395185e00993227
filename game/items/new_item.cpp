// One item that was gained, in the light. It goes by itself after a second.
#include "engine/action.h"
#include "engine/animation.h"
#include "game/config/screen.h"
#include "game/items/item_flights.h"
#include "game/ui/dialog.h"

namespace {

class GetNewToys : public Dialog {
 public:
  GetNewToys() : light(Animation::of("light_233")) {
    light->setPosition({0, 50});
    ui["effect_anchor"].add(light);
    ui["root"].onTap([this] { leave(); });
    // The places are read once, before open() moves anything. Each offset thus counts from the
    // layout's own place, and offsets don't add up over several openings.
    for (const char* part : kMoved) home[part] = ui[part].place();
  }

 private:
  static constexpr const char* kMoved[] = {"text_bg", "effect_anchor", "item_frm"};

  // The item, what follows, an offset, and what was bought to get it: {heroVisit_one} with the mode "top".
  void open(const Args& given) override {
    const Items items = getRewardTable(given.el(1));
    if (items.empty()) return close();
    const Item& item = items.front();
    // Without a callback from the caller the item flies off from 44 above the middle: in a window
    // of 640 by 960 that is (320, 524). item is captured by value, as items is gone when this
    // runs.
    then = given.calls(2) ? given.call(2) : [item](const Json&) {
      const auto [width, height] = WIN_SIZE();
      MessageManager::showItemMoveOne(item, {.from = Point{width / 2, height / 2 + 44}, .count = true});
    };
    const Point offset{static_cast<float>(given.el(3)["x"].real()), static_cast<float>(given.el(3)["y"].real())};
    for (const char* part : kMoved) ui[part].place(home[part] + offset);
    drawItem(ui["item_frm"], item, {.count = false, .tip = false});
    write(item, given.el(4).text() == "top" ? getRewardTable(given.el(5)["heroVisit_one"]) : Items());

    // Undoes what an earlier leave() did. With leaving still true neither tap nor timer could
    // close the dialog, and the old fades would go on.
    leaving = false;
    ui["root"].node()->stopActions();
    ui["root"].fade(255);
    light->stopActions();
    light->setOpacity(255);
    light->play();
    shown.after(1, [this] { leave(); });
  }

  // Exactly one of the two lines shows, depending on whether something was bought. This method
  // hides the free function of the same name, hence the ::write below.
  void write(const Item& item, const Items& bought) {
    const ItemView view = getItemInfo(item);
    ui["text_bg"].show(bought.empty());
    ui["text_bg2"].show(!bought.empty());
    if (bought.empty()) {
      ::write(ui["text_bg"], runs("您获得了 |{1}", {Colors::GREEN, QUA_CLR[view.quality]}, {view.name}, 22), kCentred);
      return;
    }
    const ItemView first = getItemInfo(bought.front());
    ::write(ui["text_bg2"], runs("得到 |{1}*{2}|获赠： ", {Colors::GREEN, QUA_CLR[view.quality], Colors::GREEN}, {first.name, first.count}, 22),
            kCentred);
  }

  void leave() {
    // The tap and the timer of one second both come here; the first wins.
    if (std::exchange(leaving, true)) return;
    light->run(fadeOut(0.3));
    ui["root"].fade(155).node()->run(fadeOut(0.5));
    shown.after(0.5, [this] {
      // Taken out before it runs, so if it opens this dialog again, the callback set by that
      // opening isn't lost.
      const auto next = std::exchange(then, {});
      close();
      next({});
    });
  }

  AnimationPtr light;
  std::map<std::string_view, Point> home;
  std::function<void(const Json&)> then;
  bool leaving = false;
};

const DialogEntry<GetNewToys> entry{"when_getNewToys", {.layout = "when_getNewToys", .presents = true, .sample = {"402|1"}}};

}  // namespace
