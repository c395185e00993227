// A washed skill from near, above its place.
#include "game/config/abilities.h"
#include "game/config/config_data.h"
#include "game/config/pictures.h"
#include "game/core/texts.h"
#include "game/ui/actions.h"
#include "game/ui/dialog.h"
#include "game/ui/screen_fit.h"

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
    standOver(ui, given.widget(1));
    Actions::show(ui);
  }
};
const DialogEntry<SkillDetail> detail{"SkillDetail", {.layout = "SkillDetail", .host = Host::Tip, .sample = {Json(), 1, 5}}};

}  // namespace
