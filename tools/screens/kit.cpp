// The shared pieces of dialogs side by side: `tools/shot Kit FILE.png`.
#include "engine/director.h"
#include "engine/named_screen.h"
#include "game/core/server_time.h"
#include "game/ui/choice.h"
#include "game/ui/countdown.h"
#include "game/ui/effects.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/ui/red_point.h"
#include "game/ui/screen_fit.h"
#include "game/ui/screen_shot.h"
#include "game/ui/side_column.h"

namespace {

constexpr const char* kLights[] = {ButtonEffect::RECT,  ButtonEffect::RECT2, ButtonEffect::RECT3,
                                   ButtonEffect::RECT4, ButtonEffect::RECT5, ButtonEffect::RECT6};
constexpr const char* kRings[] = {ButtonEffect::CIRCLE, ButtonEffect::CIRCLE_ORANGE, ButtonEffect::CIRCLE_YELLOW, ButtonEffect::CIRCLE_GREEN,
                                  ButtonEffect::PLUS};

class Kit : public Dialog {
 public:
  Kit() {
    for (int tab = 1; tab <= 3; ++tab) this->tab(tab).onTap([this, tab] { tabs.choose(tab); });
    addBottomIcon("bars/ranking.png", "排行榜", 0, [] {});
  }

 private:
  void open(const Args&) override {
    title({3});
    tabs.start(2);
    for (size_t i = 0; i < std::size(kLights); ++i) highlight(ui[fmt::format("light_{}", i + 1)], kLights[i]);
    for (size_t i = 0; i < std::size(kRings); ++i) highlight(ui[fmt::format("ring_{}", i + 1)], kRings[i]);
    for (int i = 1; i <= 4; ++i) redPoint(ui[fmt::format("btn_{}", i)], std::array{-1, 3, 42, 120}[static_cast<size_t>(i - 1)]);
    countdown(shown, ui["lbl_time"], {.end = getSvcTime() + 5025, .pattern = runs("剩余时间：{1}"), .bar = ui["bar"], .total = 9000});
    countTo(shown, ui["lbl_count"], 0, 12480);
    ui["bar_mark"].percent(63);
    addTipToProgressBar(ui["bar_mark"], "look/spark.png");
    drawQrCode(ui["qr"], "https://example.com/");
    column.add(shown, {.place = 2, .picture = "bars/mission.png", .text = [] { return "02:14:07"; }});
    column.add(shown, {.place = 1, .picture = "bars/invite.png", .text = [] { return "活动"; }});
    column.add(shown, {.place = 3, .picture = "look/round-blue.png", .text = [] { return std::nullopt; }});
    column.stand(shown, ui["side"]);
    fillGrid(ui["grid"], "item_cell", std::array{1, 2, 3, 4, 5, 6, 7},
             [](const Widget& cell, int number) {
               const int quality = number % 7;
               cell["ground"].picture(fmt::format("look/item-{}.png", quality));
               cell["icon"].picture(fmt::format("item/{}.jpg", 6000 + number));
               cell["qua"].picture(fmt::format("look/frame-{}.png", quality));
               cell["count"].text(fmt::format("x{}", number));
             },
             {.atLeast = 8});
  }
  Widget tab(int number) const { return ui[fmt::format("tab_{}", number)]; }

  Choice tabs{[this](int key, bool chosen) { setTabButtonFontColor(tab(key), chosen); }, [](int) {}};
  SideColumn column;
};

const DialogEntry<Kit> entry{"Kit", {.layout = "Kit", .title = "样式{1}级", .help = 3001}};

// On a frame of 1200x1334 or 750x1800: what lies beside the scene, above and below it.
const NamedScreen edges{"edges", [] {
                          const NodePtr scene = make();
                          scene->setSize(director().fit().scene);
                          director().run(scene);
                          adaptLoginScene();
                          DialogManager.showDialog("Kit");
                        }};

}  // namespace
