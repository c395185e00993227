#include "game/ui/menu.h"

#include "game/config/screen.h"
#include "game/core/texts.h"
#include "game/ui/colors.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/screen_fit.h"

namespace {

class MenuTip : public Dialog {
 public:
  void show(const Widget& beside, Menu given) {
    menu = std::move(given);
    draw();
    stand(beside);
  }

 private:
  void open(const Args& sample) override {
    menu = {};
    for (const Json& line : sample.el(1)) menu.lines.push_back(line.text());
    draw();
  }

  void draw() {
    fillList(ui["lines"], "menu_line", menu.lines, [this](const Widget& line, const std::string& text, int number) {
      const bool isChosen = number == menu.chosen;
      line["tick"].show(isChosen);
      line["text"].text(tr(text)).color(isChosen ? DarkWindowTxtColor::GREEN : DarkWindowTxtColor::CUSTOM);
      line.onTap([this, number] { choose(number); });
    });
  }
  void choose(int line) {
    const auto take = menu.take;
    close();
    take(line);
  }
  void closed() override {
    if (const Fn gone = std::exchange(menu.gone, {})) gone();
  }

  // Below the button, or above it where that stands low.
  void stand(const Widget& beside) const {
    const NodePtr button = beside.node();
    const Point foot = button->toWorld({}), head = button->toWorld({0, button->size().height});
    const Size own = ui.size();
    const bool isLow = foot.y < WIN_SIZE().height / 2;
    standAt(ui, {foot.x + own.width / 2, isLow ? head.y + own.height / 2 : foot.y - own.height / 2});
  }

  Menu menu;
};
const DialogEntry<MenuTip> entry{"Menu", {.layout = "Menu", .host = Host::Tip, .sample = {Json::array({"品质优先", "资质优先", "等级优先"})}}};

}  // namespace

void openMenu(Scope& scope, const Widget& beside, Menu menu) {
  menu.take = scope.guard(menu.take);
  menu.gone = scope.guard(menu.gone);
  if (MenuTip* const tip = entry.open()) tip->show(beside, std::move(menu));
}
