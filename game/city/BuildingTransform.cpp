// The militia camp trains what one of the other barracks does: the player chooses, when it is built and again when he has it changed.
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/texts.h"
#include "game/player/SoldierOperate.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

struct Camp {
  int troop;
  const char *name, *text, *seal;
};
constexpr Camp kCamps[] = {{SoldierType::FOOT, "步兵", "训练步兵，克制弓兵!", "foot"},
                           {SoldierType::ARCHER, "弓兵", "训练弓兵，克制骑兵!", "archers"},
                           {SoldierType::RIDER, "骑兵", "训练骑兵，克制步兵!", "riders"}};

struct Mode {
  const char* title;
  bool isNew;                                              // else it stands already
};
constexpr Mode kBuild{"民兵营建设", true}, kChange{"民兵营改建", false};

class MilitiaChoice : public Dialog {
 public:
  explicit MilitiaChoice(const Mode& itsMode) : mode(itsMode) {
    ui["lbl_title"].text(tr(mode.title));
    ui["btn_close"].onTap([this] { close(); });
    fillList(ui["srw_list"], "BuildingTransform_item", kCamps, [this](const Widget& row, const Camp& camp) {
      row["lbl_name"].text(tr("{1}民兵营", {tr(camp.name)}));
      row["lbl_desc"].text(tr(camp.text));
      row["img_building"].picture(ConfigData::getDrawInfo(SoldierOperate::barracksOf(camp.troop))["desc2"].text());
      row["seal"].picture(fmt::format("look/seal-{}.png", camp.seal));
      row["btn_upgrade"].onTap([this, &camp] { choose(camp); }, mode.isNew ? SoundType::BUILDING_START : SoundType::CLICK);
    });
  }

 private:
  void open(const Args& given) override { building = given.el(1); }

  void choose(const Camp& camp) {
    if (mode.isNew) {
      SoldierOperate::setMilitiaType(camp.troop);          // the order to build takes it from there
      SoldierOperate::cleanCampCapLv(BuildingType::BARRACKS_MILITIA);
      openDialog("ModUpgrade", building);
    } else {
      openDialog("ModTransform", building, SoldierOperate::barracksOf(camp.troop));
    }
    close();
  }

  const Mode& mode;
  Json building{};
};
const DialogEntry<MilitiaChoice> build{"BuildingSelect", {.layout = "BuildingTransform"}, kBuild},
    change{"BuildingTransform", {.layout = "BuildingTransform"}, kChange};

}  // namespace
