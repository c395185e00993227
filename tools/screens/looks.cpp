// What pictures and texts can look like beyond their layout: `tools/shot looks FILE.png`.
#include "engine/director.h"
#include "engine/named_screen.h"
#include "engine/ui/button.h"
#include "engine/ui/layout.h"
#include "engine/ui/panel.h"
#include "engine/ui/rich_text.h"
#include "game/config/screen.h"
#include "game/core/session.h"
#include "game/items/info_tip.h"
#include "game/ui/effects.h"
#include "game/ui/question.h"

namespace {

constexpr Color kGold = DarkWindowTxtColor::GOLD, kLight = Colors::WHITE;

const NamedScreen looks{
    "looks", [] {
      const auto scene = make<Panel>();
      scene->setSize(WIN_SIZE());
      scene->setGround({214, 196, 160}, 255);
      const auto put = [&](const NodePtr& node, Point at) {
        node->setPosition(at);
        scene->add(node);
        return Widget(node);
      };
      float x = 120;
      for (const Shade shade : {Shade::None, Shade::Shadow, Shade::Outline}) {
        const auto image = make<Image>("bars/hero.png");
        image->setShade(shade);
        put(image, {x, 1200});
        const auto button = make<Button>("", "领取");
        layouts::setStyle(*button, "button-wood");
        button->setSize({150, 60});
        button->setShade(shade);
        const Widget shown = put(button, {x, 1100});
        if (shade == Shade::Outline) addBtnTxtMbBlack(shown);
        x += 190;
      }
      put(createBlendLabel("青梅煮酒", "look/banner.png", 90), {60, 940});
      put(createBlendLabel("Kelvora", "look/wood.png", 90), {430, 940});
      const auto poem =
          make<RichText>(textRuns(runs("青青子衿，悠悠我心。|但为君故，沉吟至今。\n呦呦鹿鸣，食野之苹。", {kBlack, {140, 30, 20}}, {}, 30)));
      poem->setDownwards(true);
      poem->setLineSpace(12);
      poem->setSize({0, 330});
      const Widget beside = put(poem, {480, 420});
      director().run(scene);
      InfoTip2::showTip_RTE({runs("短刀|\n攻击+120", {kGold, kLight}), runs("长枪|\n攻击+180\n防御+20", {kGold, kLight}), runs("弓", {kGold})},
                            beside);
    }};

const NamedScreen answers{"answers", [] {
                            NamedScreen::find("dialog")->show();
                            yesnook(session(), {.text = runs("敌军已到城下！"), .yes = "出战", .no = "撤退", .ok = "坚守"}, {}, {});
                          }};

}  // namespace
