// A washed skill from near, above its place.
#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/config/pictures.h"
#include "game/config/screen.h"
#include "game/core/texts.h"
#include "game/ui/actions.h"
#include "game/ui/dialog.h"

namespace {

class SkillDetail : public Dialog {
 public:
  SkillDetail() {
    ui.onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {                  // the place, type and level, and whether of a treasure
    const int type = given.el(2).as<int>(), level = given.el(3).as<int>();
    const bool ofTreasure = given.el(4).flag();
    const bool isFull = level >= std::ssize(ConfigData::rows(ofTreasure ? "talisman_wash" : "wash", type));
    ui["icon"].picture(getWashSkillIcon(type));
    ui["qua"].picture(getItemBgByQua(level));
    ui["lbl_prop"].text(ofTreasure ? ConfigData::getSeasonTreasureWashPropStr(type, level) : ConfigData::getWashPropStr(type, level));
    ui["star"].picture(isFull ? "ui_hp/icon/icon_0127.png" : "ui_hp/icon/icon_0126.png");
    ui["lbl_lv"].text(tr(isFull ? "Lv.{1}(满)" : "Lv.{1}", {level}));
    if (const Widget place = given.widget(1)) ui.place(above(place));
    Actions::show(ui);
  }

  Point above(const Widget& place) const {
    const Size own = ui.size(), size = place.size();
    const Point top = place.node()->toWorld({size.width / 2, size.height});
    return {std::clamp(top.x, own.width / 2, WIN_SIZE().width - own.width / 2), top.y + own.height / 2};
  }
};
const DialogEntry<SkillDetail> detail{"SkillDetail", {.layout = "SkillDetail", .host = Host::Tip, .sample = {Json(), 1, 5}}};

}  // namespace
