// Where something rare is made today: up to three famous cities, and the way there.
#include "game/config/lookups.h"
#include "game/core/amount.h"
#include "game/core/server_time.h"
#include "game/net/ask.h"
#include "game/state/season.h"
#include "game/ui/managers.h"
#include "game/world/land.h"
#include "game/world/land_look.h"
#include "game/world/world.h"

namespace {

// The cells are city_1 to city_3, and the place counts from 1 just as el() is asked here.
constexpr int kShown = 3;

class SpecialHarvest : public Dialog {
 public:
  SpecialHarvest() {
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args&) override {
    // Both parts stay empty until the reply, so that nothing is said of cities before they are
    // known. If the question fails, the dialog closes.
    ui["pnl_city"].hide();
    write(ui["pnl_desc"], {});
    Request question("getAct145Info");
    question.wait(Wait::Quiet).tell(Tell::Toast).failed([this] { close(); });
    ask(shown, std::move(question), [this](const Reply& reply) { draw(reply.el(2)["sp_castle_info"]); });
  }

  // All cities share one description, and the first of them decides which it is. With an empty
  // list the panel is hidden and the text explains the rules instead.
  void draw(const Json& cities) {
    ui["pnl_city"].show(cities.size() > 0);
    for (int place = 1; place <= kShown; ++place) drawCity(ui[fmt::format("city_{}", place)], cities.el(place));
    write(ui["pnl_desc"], description(cities.el(1)), {.lineSpace = 8});
  }

  void drawCity(const Widget& cell, const Json& city) {
    constexpr float kSmall = 0.6f;
    cell.show(static_cast<bool>(city));
    // A place without a city ends here, before its row is read.
    if (!city) return;
    const Spot spot = Spot::of(Land{city}.castleId());
    drawLand(cell["place"].scale(kSmall), {city});
    // The name is looked up in the configuration by the spot and by whether the season is
    // imperial; the row from the server gives only the castle id.
    cell["name"].text(CommonUtil::trasnlateSvcStr(Land{ConfigData::getNpcCastle(spot, currentSeason().imperial)}.name()));
    cell.onTap([spot] { World::visit(spot); });
  }

  static Runs description(const Json& city) {
    constexpr Color kInk = LightWindowTxtColor::CUSTOM, kValue = LightWindowTxtColor::GREEN, kHint = LightWindowTxtColor::RED;
    constexpr float kSize = 24;
    const auto told = [&](const char* text) { return runs(text, {kInk, kValue, kHint}, {}, kSize); };
    if (!city)
      return told(
          "    主公，抢夺期间皇城会有3座名城生产特殊物资。|名城抢夺期间，分别在19点20点21点三个时间段随机3座名城产出特殊物资（包括红装图纸和红材料）"
          "供城池拥有国成员征收。每次生产20份物资，每次每位主公限领一份，20份领完城池恢复正常的金图生产。玩法期间每位主公最多领取3份物资。\n"
          "|    特殊物资给红图纸或红材料！");
    // Start plus needed time against the server clock: started at 1000 with 1800 to go, the goods
    // count as ready from 2800 on, that second included.
    if (plus(city["sp_pro_update_ts"].whole(), city["sp_pro_need_ts"].whole()) <= getSvcTime())
      return told(
          "    "
          "主公，特殊物资已生产完毕。|上述名城拥有国主公可开始领取特殊物资，限领一份，领完城池恢复正常的金图生产。玩法期间每位主公最多领取3份物资。\n"
          "|    点击以下城池按钮直接跳转到城池坐标");
    return told(
        "    主公，特殊物资已开始在以下名城生产。|上述名城开始生产20份特殊物资，预计将在19:30、20:30、21:30三个时间段生产完成。"
        "该物资名城拥有国主公可领取，限领一份。玩法期间每位主公最多领取3份物资。\n|    点击以下城池按钮直接跳转到城池坐标");
  }
};
const DialogEntry<SpecialHarvest> entry{"SpecialHarvest", {.layout = "SpecialHarvest"}};

}  // namespace
