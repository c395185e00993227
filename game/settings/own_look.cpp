// What others see of the player: the line on his card, and the title of a season around his head.
#include "engine/ui/edit_box.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/player/portraits.h"
#include "game/state/season.h"
#include "game/ui/empty_list.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

class SetSign : public Dialog {
 public:
  SetSign() {
    ui["btn_save"].onTap([this] {
      ask(shown, Request("setUserSign", ui["text_input"].text()).wait(Wait::Box).once(), [this](const Reply&) {
        tell(Tell::Toast, runs("签名档已保存"));
        close();
      });
    });
    ui["btn_close"].onTap([this] { close(); });
    ui["text_input"].as<EditBox>()->onEdit([this](EditBox::Event event) {
      constexpr const char* kIndent = "  ";
      if (event == EditBox::Event::Began && ui["text_input"].text().empty()) ui["text_input"].text(kIndent);
    });
  }

 private:
  void open(const Args&) override { ui["text_input"].text(""); }
};
const DialogEntry<SetSign> sign{"SetSign", {.layout = "SetSign"}};

struct Title {
  int season;
  bool isOwn;
};

class ChooseFrame : public Dialog {
 public:
  ChooseFrame() {
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  static constexpr int kNone = 0;

  void open(const Args&) override {
    titles.clear();
    worn = chosen = kNone;
    refresh();
    if (!BattleSeasonOperate::isImperialCity()) return;
    sayNothing(ui["scv_frame"]);
    ask(shown, Request("getOwnedFrame").wait(Wait::Box), [this](const Reply& reply) { take(reply.el(2).as<int>(), reply.el(3)); });
  }

  void take(int seasons, const Json& owned) {
    constexpr int kMost = 6;
    for (int season = 1; season <= std::min(seasons, kMost); ++season) {
      const Json title = rows::find(owned, "name", season);
      titles.push_back({season, static_cast<bool>(title)});
      if (title["state"].whole() == 1) worn = chosen = season;
    }
    std::ranges::stable_partition(titles, &Title::isOwn);
    refresh();
  }

  void refresh() override {
    fillGrid(ui["scv_frame"], "choose_frame_item", titles, [this](const Widget& cell, const Title& title) {
      loadPlayerHead(cell["img_head"]);
      cell["img_frame"].picture(fmt::format("ui_hp/frame/frame{:02}.png", title.season));
      cell["img_tick"].show(title.season == chosen);
      cell["lbl_name"].text(BattleSeasonOperate::getSeasonFrameName(title.season));
      cell.grey(!title.isOwn).onTap([this, title] {
        if (title.isOwn) choose(title.season);
      });
    });
  }

  void choose(int season) {                                // the ticked one is taken off
    chosen = season == chosen ? kNone : season;
    drawAgain(ui["scv_frame"]);
  }

  void closed() override {
    if (chosen != worn) ask(session(), Request("setNewInnerFrame", chosen).wait(Wait::Box));
  }

  std::vector<Title> titles;
  int worn = kNone, chosen = kNone;
};
const DialogEntry<ChooseFrame> frame{"ChooseFrame", {.layout = "ChooseFrame"}};

}  // namespace
