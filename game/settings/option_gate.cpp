// The ways to all that a player can set for himself.
#include "game/core/texts.h"
#include "game/platform/platform.h"
#include "game/player/switches.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

struct Way {
  const char* text;
  void (*go)();
  bool (*isOpen)() = [] { return true; };
};
constexpr Way kWays[] = {{"选项", [] { openDialog("Option"); }},
                         {"个性签名", [] { openDialog("SetSign"); }},
                         {"聊天气泡", [] { openDialog("ChatBubbleChoose"); }},
                         {"称号", [] { openDialog("ChooseFrame"); }},
                         {"兑换", [] { openDialog("Cdkey"); }, [] { return Uinfo::FUNCTION_ENABLE().CDKEY; }},
                         {"用户中心", Platform::showUserCenter, Platform::needShowUserCenter}};

class OptionGate : public Dialog {
 public:
  OptionGate() {
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void refresh() override {
    std::vector<Way> open;
    std::ranges::copy_if(kWays, std::back_inserter(open), [](const Way& way) { return way.isOpen(); });
    fillList(ui["list"], "OptionGateItem", open, [](const Widget& cell, const Way& way) {
      cell["lbl_name"].text(tr(way.text));
      cell["btn"].onTap(way.go);
    });
  }
};
const DialogEntry<OptionGate> entry{"OptionGate", {.layout = "OptionGate"}};

}  // namespace
