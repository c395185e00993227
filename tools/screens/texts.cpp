// A named screen: texts in all looks and sizes.
#include "engine/director.h"
#include "engine/draw/canvas.h"
#include "engine/host/window.h"
#include "engine/named_screen.h"
#include "engine/ui/edit_box.h"
#include "engine/ui/label.h"
#include "engine/ui/rich_text.h"

namespace {
class Ground : public Node {
  void draw(Canvas& canvas) override {
    canvas.rectangle({0, 0, 750, 1334}, {236, 224, 196});
    canvas.rectangle({0, 0, 375, 1334}, {42, 28, 20});
  }
};

const NamedScreen screen{"texts",
                         [] {
                           const auto scene = make<Ground>();
                           const auto put = [&](const char* text, const TextStyle& style, Point at) {
                             const auto label = make<Label>(text, style);
                             label->setPosition(at);
                             scene->add(label);
                             return label;
                           };
                           float y = 1290;
                           for (const float size : {16.f, 18.f, 20.f, 22.f, 24.f, 28.f, 32.f}) {
                             put("兵力 12,480 Lv.92 Type", {.size = size, .color = {240, 222, 180}}, {10, y -= size * 1.2f + 4});
                             put("兵力 12,480 Lv.92 Type", {.size = size, .color = {42, 32, 24}}, {385, y});
                           }
                           for (const char* font : {"sans-bold", "serif", "serif-bold", "brush"}) {
                             const FontId id = fonts::find(font);
                             put("武将 顾长风 3,420", {.font = id, .size = 32, .color = {250, 220, 140}, .outlineWidth = 2}, {10, y -= 44});
                             put("武将 顾长风 3,420", {.font = id, .size = 32, .color = {42, 32, 24}}, {385, y});
                           }
                           for (const float width : {1.f, 2.f, 3.f, 5.f})
                             put("11776 / 12800 攻击器", {.font = fonts::find("sans-bold"), .size = 24, .outlineWidth = width}, {10, y -= 36});
                           put("阴影 Shadow", {.size = 32, .color = {250, 220, 140}, .shadowBy = {2, -2}}, {10, y -= 44});
                           put("😀👍🏽❤️ 🇨🇳 👨‍👩‍👧 一二 ไทย", {.size = 32}, {10, y -= 44});
                           put("😀 一二", {.size = 20, .color = kBlack}, {385, y});
                           put("半透明", {.font = fonts::find("serif-bold"), .size = 40, .outlineWidth = 3}, {10, y -= 54})->setOpacity(128);
                           put("转动 Turned", {.size = 28, .color = kBlack}, {400, y})->setRotation(10);
                           const auto half = put("缩小的文字 scaled", {.size = 28, .color = kBlack}, {560, y});
                           half->setScale(0.75f);
                           const auto box =
                               put("一二三四五六 Word wrapped 七八九十 in a box, and shortened 一二三四五六七八九十", {.size = 24}, {10, y -= 100});
                           box->setSize({300, 90});
                           put("1,280 +35 8C",
                               {.font = fonts::find("sans-bold"),
                                .size = 44,
                                .color = {255, 246, 190},
                                .lower = Color{226, 132, 24},
                                .outline = {90, 30, 10},
                                .outlineWidth = 3},
                               {400, y});

                           const auto chat = make<RichText>();
                           const TextStyle ink{.size = 22, .color = {82, 62, 52}};
                           chat->addRun({.text = "林破云: 敌军已到 ", .style = ink});
                           TextStyle link = ink;
                           link.color = {40, 90, 150};
                           chat->addRun({.text = "[123,456]", .style = link, .tag = 1});
                           chat->addRun({.text = ", 速来 support! ", .style = ink});
                           const auto icon = make<Label>("急", TextStyle{.font = fonts::find("serif-bold"), .size = 44, .color = {170, 40, 30}});
                           chat->addRun({.node = icon});
                           chat->addRun({.text = " 三更造饭,五更出发。", .style = ink});
                           chat->setSize({330, 0});
                           chat->setPosition({390, y - 180});
                           chat->underline(chat->partOf(1));
                           scene->add(chat);
                           const auto typing = make<RichText>(std::vector<TextRun>{{.text = "一个字一个字地出现的文字", .style = ink}});
                           typing->setPosition({390, y - 220});
                           typing->setShown(9, 5);
                           scene->add(typing);

                           const auto edit = [&](Point at, Size size) {
                             const auto field = make<EditBox>();
                             field->setStyle({.size = 24});
                             field->setPlaceholder("点击输入", {.size = 20, .color = {151, 140, 130}});
                             field->setPosition(at);
                             field->setSize(size);
                             scene->add(field);
                             return field;
                           };
                           edit({10, y - 50}, {200, 40});
                           edit({10, y - 100}, {200, 40})->setText("已经输入的很长很长的文字");
                           const auto masked = edit({10, y - 150}, {200, 40});
                           masked->setMasked(true);
                           masked->setText("secret");
                           const auto many = edit({10, y - 260}, {330, 100});
                           many->setManyLines(true);
                           many->setText("第一行\n第二行 with words that wrap\n");
                           director().run(scene);
                           many->begin();
                           hostEvents().composing("ni hao");
                         },
                         0};
}  // namespace
