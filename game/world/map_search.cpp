// To a field of the map by its two numbers.
#include "engine/ui/edit_box.h"
#include "game/player/lord.h"
#include "game/ui/colors.h"
#include "game/ui/managers.h"
#include "game/ui/question.h"
#include "game/world/world.h"

namespace {

class MapSearch : public Dialog {
 public:
  MapSearch() {
    ui["btn_search"].onTap([this] { go(); });
    ui["btn_close"].onTap([this] { close(); });
    for (const char* const box : {"edit_x", "edit_y"})     // what he types takes the place of the number there
      ui[box].as<EditBox>()->onEdit([this, box](EditBox::Event event) {
        if (event == EditBox::Event::Began) shown.after(0, [this, box] { ui[box].as<EditBox>()->markAll(); });
      });
  }

 private:
  void open(const Args&) override {
    const Point centre = World::centre();
    ui["edit_x"].text(std::to_string(static_cast<int>(centre.x)));
    ui["edit_y"].text(std::to_string(static_cast<int>(centre.y)));
    refresh();
  }

  void refresh() override {
    const Spot home = Spot::of(Uinfo::getCastleId());
    write(ui["title_desc"], runs("我的城池坐标 |[{1}.{2}]", {LightWindowTxtColor::CUSTOM, LightWindowTxtColor::PURPLE}, {home.x, home.y}, 26),
          kCentred);
  }

  void go() {
    const std::string x = ui["edit_x"].text(), y = ui["edit_y"].text();
    if (x.empty() || y.empty()) return tell(Tell::Toast, runs("请输入正确的坐标"));
    close();
    World::jump({Json(x).as<int>(), Json(y).as<int>()});
  }
};

const DialogEntry<MapSearch> entry{"MapSearch", {.layout = "MapSearch"}};

}  // namespace
