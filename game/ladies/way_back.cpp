// Gold restores what a lady felt before she was parted from her hero.
#include "game/items/spend.h"
#include "game/ladies/lady.h"
#include "game/ui/colors.h"
#include "game/ui/managers.h"

namespace {

class FemaleBackOn : public Dialog {
 public:
  FemaleBackOn() {
    ui["shade"].onTap([this] { close(); });
    ui["BtnOk"].onTap([this] { buy(); });
  }

 private:
  void open(const Args& given) override {                  // her record, and who hears of the points that come back
    lady = {given.el(1)};
    restored = given.call(2);
    way = wayBack(lady);
    ui["lbl_lv"].text(std::to_string(lady.level()));
    ui["lbl_old_lv"].text(std::to_string(way.level));
    constexpr Color kInk = DarkWindowTxtColor::CUSTOM;
    write(ui["pnl_points"], runs("共|{1}|亲昵度消耗", {kInk, DarkWindowTxtColor::GREEN, kInk}, {way.points}, 26), kCentred);
    ui["lbl_gold"].text(std::to_string(way.gold));
  }

  void buy() {
    spend(shown, {.cost = gold(way.gold)}, Request("rollBackFemale", lady.id()).store(spentOf(GOLD, 2)), [this](const Reply&) {
      close();
      restored(way.points);
    });
  }

  Lady lady;
  WayBack way;
  std::function<void(const Json&)> restored;
};
const DialogEntry<FemaleBackOn> entry{
    "FemaleBackOn",
    {.layout = "FemaleBackOn",
     .sample = {Json::parse(R"({"fhid": 8, "fh_flv": 3, "fh_flv_exp": 60, "rebackInfo": {"fhid": 8, "h_id": 2000002, "fh_flv": 6}})")}}};

}  // namespace
