// A named screen: marked texts with colours, links and pictures, as chat, mail and notices show them.
#include "engine/director.h"
#include "engine/named_screen.h"
#include "engine/ui/layout.h"
#include "game/ui/chat_text.h"

namespace {

constexpr float kWidth = 600;

void say(Widget line, const Runs& who, const Runs& text) {
  write(line["pnl_info"], who, kLeft);
  const Size taken = textSize(text, kWidth);
  line["pnl_text"].size(taken);
  line["pnl_back"].size({taken.width + 40, taken.height + 28});
  write(line["pnl_text"], text);
}

Runs player(const char* office, const char* name, const char* area, int state) {
  const Run badge = *office ? RAE("grade", 0.25f, office) : RIE("ui/icon/icon_222.png", Size{21, 26});
  return Runs{badge, RTE(fmt::format(" Lv.92 {}", name), 24, {95, 214, 210}), RTE(fmt::format(" {}", area), 24, {237, 82, 255}),
              RTE(fmt::format(" [{}]", state == 1 ? "魏" : "蜀"), 24, STATE_CLR[state])};
}

const NamedScreen screen{
    "chat_texts", [] {
      const NodePtr root = layouts::make("chat_texts");
      director().run(root);
      const Widget page(root);
      const auto free = [](const char* text, Color color) {
        return delegateMsg2(delegateLocation(text), 24, color, color.red > 128 ? Ground::Dark : Ground::Paper);
      };
      const Color ink = bubbleColor(0, {77, 45, 0});
      say(page["world"], player("wei_king", "林破云", "洛阳", 1),
          Runs{RIE("ui/images/img_578.png")} + free("三更造饭，五更出发！目标[123,456]，各位按集结令行军，不要掉队。", {255, 241, 148}));
      say(page["state"], player("", "顾长风", "成都", 2),
          free("敌军已到 321,88 一带，速来 support！<b>别理会</b> <div fontSize=90>这些</div> 😀", ink));
      say(page["own"], player("general", "韩铁山", "长安", 1), free("我分享了武将:#2【顾长风】#，兵书:#6【孙子十三篇】#，将星:#4【破军】", ink));
      say(page["bubble"], player("", "沈青禾", "邺城", 2), free("#1白#2蓝#3绿#4金#5红#6紫# 与 #cff8000自选的颜色", bubbleColor(1, ink)));
      say(page["system"], {RTE("【系统】", 24, Colors::GOLD)}, delegateMsg("恭喜#4林破云#攻下#P洛阳#，全国获得 #3行军加速 x5#！", 24));
      say(page["mail"], {RTE("战报", 24, DarkWindowTxtColor::CUSTOM_YELLOW)},
          delegateMsg2("您的部队在#P(266,301)#击败了#c513614黄巾余党#，缴获木材 12,480，铁 3,200。阵亡的士兵已送回兵营疗伤。", 24, {63, 39, 22},
                       Ground::Paper));
      say(page["notice"], {RTE("公告", 24, DarkWindowTxtColor::CUSTOM_YELLOW)},
          delegateMsg3("今晚 #52:00 至 6:30# 停服维护。|\\n|补偿：#4元宝 x200#，#2招贤令 x3", 24));
    }};

}  // namespace
