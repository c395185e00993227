// Whom the player doesn't hear: first those whom he has silenced as king, then those whom he ignores. Either can be lifted.
#include "engine/ui/layout.h"
#include "game/chat/muted.h"
#include "game/core/server_time.h"
#include "game/core/texts.h"
#include "game/items/items.h"
#include "game/platform/profile.h"
#include "game/player/ignored.h"
#include "game/player/lord.h"
#include "game/player/profile.h"
#include "game/state/offices.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

class BlackList : public Dialog {
 public:
  BlackList() {
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void refresh() override {
    std::vector<Json> all;
    if (Uinfo::getPchief() == Post::King)
      for (const Json& row : Muted::now()) all.push_back(row);
    for (const Json& row : Ignored::all()) all.push_back(row);
    fillList(ui["list_black"], "BlackList_item", all, [this](const Widget& cell, const Json& row) { draw(cell, row); });
  }

  void draw(const Widget& cell, const Json& row) {
    const Json ignored = row["buid"];
    drawProfile(cell, {row});
    constexpr Color kDust{122, 100, 72};
    cell["lbl_time"].show(!ignored);
    write(cell["lbl_time"], runs("剩余 |{1}| 分钟", {kDust, LightWindowTxtColor::RED, kDust}, {(row["ts"].whole() - getSvcTime()) / 60}, 23), kLeft);
    layouts::setStyle(*cell["btn_remove"].node(), ignored ? "to-wood" : "to-green");
    cell["btn_remove"].text(tr(ignored ? "移除" : "解除禁言")).onTap([this, row, ignored] {
      const auto redraw = [this] { refresh(); };
      if (ignored)
        Ignored::remove(shown, ignored.whole(), redraw);
      else
        Muted::remove(shown, Profile{row}.uid(), redraw);
    });
  }
};
const DialogEntry<BlackList> entry{"BlackList", {.layout = "BlackList"}};

}  // namespace
