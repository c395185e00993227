// Who has won a mission before, with which heroes; each fight can be watched.
#include "game/battle/log.h"
#include "game/core/time_text.h"
#include "game/net/ask.h"
#include "game/platform/profile.h"
#include "game/player/portraits.h"
#include "game/state/state_look.h"
#include "game/ui/colors.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

constexpr int kPlaces = 4;

// The records come ready-made from whoever opens the dialog and are kept, so a refresh redraws the
// list without asking the server. A tap on btn_view is what sends a request.
class BattleVideo : public Dialog {
 public:
  BattleVideo() {
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {
    records = given.el(1);
    refresh();
  }
  void refresh() override {
    fillList(ui["scv_list"], "battle_video_item", records, [this](const Widget& cell, const Json& row) { draw(cell, row); });
  }

  void draw(const Widget& cell, const Json& row) {
    const Profile lord{row};
    const StateLook state = stateLook(lord.state());
    loadPlayerHead(cell["player"]["face"], lord.head());
    write(cell["pnl_name"], runs("[{1}]|{2}", {state.color, DarkWindowTxtColor::CUSTOM}, {state.name, lord.name()}, 26), kLeft);
    cell["txt_zhanli"].text(tr("战斗力：{1}", {countText(lord.power())}));
    // hero_data is JSON written as text inside the row, as kSample shows, so it has to be parsed a
    // second time.
    const Json heroes = Json::parse(row["hero_data"].text());
    // Places count from 1. The two heroes of kSample fill places 1 and 2, and the heads at 3 and 4
    // are hidden.
    for (int place = 1; place <= kPlaces; ++place) {
      const Json hero = heroes.el(place);
      const Widget head = cell[fmt::format("hero_{}", place)].show(static_cast<bool>(hero));
      if (hero) drawHero(head, readFighter(hero).face);
    }
    // The tap comes after draw has returned, so lord is captured by value; a reference would point
    // to a local that is gone.
    cell["btn_view"].onTap([this, lord] { replay(shown, Request("getMissionChapterPassRecord", lord.row["logid"]).tell(Tell::Toast), lord.uid()); });
  }

  Json records;
};

const Json kSample = Json::parse(R"([{"uid": 2038, "logid": 1, "uname": "砍柴阿山", "uphoto": 38, "ustate": 3, "upower": 10000,
    "hero_data": "[{\"qua\": 4, \"headIcon\": \"guotu\"}, {\"qua\": 2, \"headIcon\": \"foe_1\"}]"}])");
const DialogEntry<BattleVideo> entry{"battle_video", {.layout = "battle_video", .sample = {kSample}}};

}  // namespace
