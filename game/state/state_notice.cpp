// What the king writes to everybody.
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/player/new_name.h"
#include "game/player/refetch.h"
#include "game/state/state_info.h"
#include "game/ui/dialog.h"

namespace {

class StateNotice : public Dialog {
 public:
  StateNotice() {
    ui["btn_close"].onTap([this] { close(); });
    // Refreshing writes the current notice back into the field, so whatever was typed is dropped.
    ui["btn_reset"].onTap([this] { refresh(); });
    ui["btn_send"].onTap([this] { send(); });
  }

 private:
  void refresh() override { ui["text_input"].text(StateInfo::getStateNotice()); }
  void send() {
    const std::string text = ui["text_input"].text();
    // An unchanged text is not sent; he is told so and the dialog closes.
    if (text == StateInfo::getStateNotice()) {
      tell(Tell::Window, runs("报告主公,您未对公告做任何修改!"));
      return close();
    }
    if (!saysSomething(text)) return tell(Tell::Window, runs("报告主公,请输入有意义的公告"));
    // The record is fetched in the scope of the session, because this dialog closes on the same
    // answer. If the request fails, it stays open with his text.
    ask(shown, Request("changeStateDesc", text).once().store([](const Reply&) { refetch(session(), {InfoType::STATE}); }),
        [this](const Reply&) { close(); });
  }
};
const DialogEntry<StateNotice> entry{"StateNotice", {.layout = "state_notice_edit"}};

}  // namespace
