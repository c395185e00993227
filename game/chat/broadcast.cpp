// A word to the whole world. It costs a horn; who has none can buy one for it.
#include "game/chat/chat.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/items/spend.h"
#include "game/player/gate.h"
#include "game/player/player_events.h"
#include "game/ui/managers.h"

namespace {

using Chat::kHorn;

class BroadcastPlayer : public Dialog {
 public:
  BroadcastPlayer() {
    ui["btn_send"].onTap([this] {
      if (getItemNum(kHorn) > 0)
        send();
      else
        buyAndSend();
    });
    for (const char* way : {"btn_cancel", "shade"}) ui[way].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {                  // where he comes from, and what for: only for a purchase
    source = given.size() > 0 ? readSource(given.el(1), given.el(2)) : Source();
    refreshOn({EventName::INFO_CHANGED});
    refresh();
  }
  void refresh() override {
    const int64_t count = getItemNum(kHorn);
    ui["lbl_num"].text(fmt::format("x{}", count));
    ui["btn_send"].text(tr(count > 0 ? "发送" : "购买并使用")).grey(!mayShout(Tell::Silent));
  }

  static bool mayShout(Tell how = Tell::Toast) { return allowed({.level = 15, .text = "主公等级达到{1}级才能进行世界发言"}, how); }

  void send() {
    if (mayShout() && Chat::say(ui["textfield"].text(), ChannelType::WORLD)) ui["textfield"].text("");
    refresh();
  }
  void buyAndSend() {
    if (!mayShout() || !Chat::fitsWorld(ui["textfield"].text())) return;
    const int64_t price = ConfigData::row("item", kHorn)["price"].whole();
    const Question question{.text = runs("{1}数量不足，是否花费{2}元宝购买并使用？", {}, {ConfigData::getItemName(kHorn), price}), .yes = "确认"};
    const auto say = [text = ui["textfield"].text(), said = shown.guard([this] { ui["textfield"].text(""); })](const Reply&) {
      if (Chat::say(text, ChannelType::WORLD)) said();
    };
    spend(shown, {.cost = gold(price), .question = question, .source = source}, purchase(kHorn, Show::None).store(say));
  }

  Source source{};
};
const DialogEntry<BroadcastPlayer> entry{"BroadcastPlayer", {.layout = "BroadcastPlayer"}};

}  // namespace
