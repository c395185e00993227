// A gift for a code that was handed out outside of the game.
#include "game/items/gain.h"
#include "game/items/item_flights.h"
#include "game/platform/platform.h"
#include "game/ui/managers.h"

namespace {

class GiftCode : public Dialog {
 public:
  GiftCode() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_copy"].onTap([this] {
      Platform::getClipText(shown, [this](const std::string& text) {
        constexpr std::string_view kBlank = " \t\r\n";     // copied along with it
        const size_t first = text.find_first_not_of(kBlank);
        if (first != text.npos) ui["edit_code"].text(text.substr(first, text.find_last_not_of(kBlank) + 1 - first));
      });
    });
    ui["btn_use"].onTap([this] {
      ask(shown, Request("getCdkeyGift", ui["edit_code"].text()).store(gained(2)),
          [](const Reply& reply) { UICommon::Ani_GetItem(getRewardTable(reply.el(2))); });
    });
  }
};
const DialogEntry<GiftCode> entry{"Cdkey", {.layout = "Cdkey"}};

}  // namespace
