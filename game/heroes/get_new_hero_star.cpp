// A star was drawn: its lines, before it goes into the bag.
#include "game/config/pictures.h"
#include "game/core/session.h"
#include "game/heroes/jewel_tips.h"
#include "game/ui/managers.h"
#include "game/ui/runs.h"

namespace {

Runs linesOf(const Jewel& jewel) {
  constexpr float kSize = 24;
  if (jewel.type() == Jewel::kMaterial) return materialText();
  constexpr const char* kTitles[] = {"主属性 ", "副属性 ", "套装属性 "};
  Runs text;
  int last = -1;
  for (const JewelLine& line : jewel.lines()) {
    if (line.kind != last) text.push_back(RTE((text.empty() ? "" : "\n") + tr(kTitles[line.kind]), kSize, DarkWindowTxtColor::CUSTOM));
    text.push_back(RTE(line.text() + " ", kSize, line.color()));
    last = line.kind;
  }
  return text;
}

class GetNewHeroStar : public Dialog {
 public:
  GetNewHeroStar() {
    ui["pnl_back"].onTap([this] { close(); });
    constexpr Color kInk = DarkWindowTxtColor::CUSTOM, kGreen = DarkWindowTxtColor::GREEN;
    write(ui["pnl_hint"], runs("若不需要此将星，可进行将星|融合|，将其|转化为将星经验", {kInk, kGreen, kInk, kGreen}, {}, 24), kCentred);
  }

 private:
  void open(const Args& given) override {                  // the gain {901, its record}, and what follows
    const Jewel jewel{given.el(1)["count"]};
    const Color color = Colors::heroStar(jewel.quality());
    then = given.call(2);
    ui["icon"].picture(getHeroStarIcon(jewel.make()));
    ui["suit"].picture(getHeroStarSuitQua(std::max(1, jewel.quality()))).show(jewel.suit() != 0);
    ui["aura"].color(color);
    ui["name"].text(jewel.title()).color(color);
    write(ui["pnl_lines"], linesOf(jewel), {.x = 0.5f, .y = 0.5f, .lineSpace = 8});
  }
  void closed() override {
    session().after(0, [then = std::exchange(then, nullptr)] { then({}); });
  }

  std::function<void(const Json&)> then;
};
const DialogEntry<GetNewHeroStar> entry{"GetNewHeroStar",
                                        {.layout = "GetNewHeroStar",
                                         .presents = true,
                                         .sample = {Json::map({{"itemid", 901}, {"count", Json::parse(R"({"hsid": 205, "hstype": 2, "quality": 5,
                       "main_prop": [{"prop_id": 2, "ability": [{"value": 187}]}], "sub_prop": [{"prop_id": 6, "ability": [{"value": 237}]}],
                       "suit_prop": [{"suit_id": 21, "prop_id": 6, "ability": [{"value": 40}]}]})")}})}}};

}  // namespace
