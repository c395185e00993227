// What has happened in the player's state, page by page.
#include "game/core/time_text.h"
#include "game/net/ask.h"
#include "game/player/lord.h"
#include "game/player/server_texts.h"
#include "game/ui/chat_text.h"
#include "game/ui/dialog.h"
#include "game/ui/help_id.h"
#include "game/ui/lists.h"
#include "game/ui/pager.h"

namespace {

// The text is measured at the panel's width before anything is resized, since the cell's height
// comes from it. A text 60 high gives 42 + 60 + 14 = 116; one 20 high would give 76 and is raised
// to 92.
void drawLine(const Widget& cell, const Json& line) {
  constexpr float kLetters = 24, kAbove = 42, kBelow = 14, kLeast = 92;
  const std::string once = ConfigData::decodeSvcMsg(line["msg"].text());   // what it says may be a sentence itself
  const Runs text = delegateMsg(CommonUtil::trasnlateSvcStr(ConfigData::decodeSvcMsg(once)), kLetters, DarkWindowTxtColor::CUSTOM_YELLOW);
  const Widget panel = cell["pnl_des"];
  const float height = textSize(text, panel.size().width).height;
  cell["lb_time"].text("[" + dateClock(line["ts"].whole()) + "]");
  cell.size({cell.size().width, std::max(kLeast, kAbove + height + kBelow)});
  // The panel gets exactly the measured height, so the text is written without shrinking.
  panel.size({panel.size().width, height});
  write(panel, text, {.shrink = false});
}

class StateLog : public Dialog {
 public:
  StateLog() { pages.turnByPulling(ui["log_list"]); }

 private:
  // The old lines go before the first page is asked for, so none of them stand there while the
  // answer is on its way.
  void open(const Args&) override {
    ui["log_list"].clear();
    pages.first();
  }
  void fetch(int page) {
    ask(shown, Request("getStateNoteByPage", Uinfo::getUState(), page).tell(Tell::Toast), [this, page](const Reply& reply) {
      constexpr int64_t kMost = 100;
      Json lines = Json::array();
      // Places in a reply count from 1, and at most 100 lines of a page are taken over. The pager
      // is told the number kept, not the number sent.
      for (int64_t line = 1; line <= std::min(reply.el(2).size(), kMost); ++line) lines.add(reply.el(2).el(line));
      pages.arrived(page, static_cast<int>(lines.size()));
      pages.turned(page);
      fillList(ui["log_list"], "STATELOG_IIEM", lines, drawLine);
      scrollTo(ui["log_list"], 1, static_cast<int>(lines.size()));
    });
  }
  Pager pages{[this](int page) { fetch(page); }};
};
const DialogEntry<StateLog> entry{"StateLog", {.layout = "StateLog", .title = "国家日志", .help = HelpID::STATE_LOG}};

}  // namespace
