// How the player opens a locked field with its plan.
#include "engine/ui/layout.h"
#include "game/city/resource_field.h"
#include "game/config/building_look.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/items/items.h"
#include "game/player/building.h"
#include "game/player/field_opening.h"
#include "game/player/lord.h"
#include "game/player/mission.h"
#include "game/ui/managers.h"

namespace {

// A plan opens the field, or the campaign leads to one.
class ResourcePiece : public Dialog {
 public:
  ResourcePiece() {
    ui["shade"].onTap([this] { close(); }, SoundType::NONE);
    ui["btn_unlock"].onTap([this] {
      close();
      if (isEnough())
        ResourceField::doUnlockField(Building{field}.pos());
      else
        openDialog("MapPve", mission());
    });
  }

 private:
  void open(const Args& given) override {
    field = given.el(1);
    const FieldOpening opening{ConfigData::row("building_unlock", Building{field}.type(), Building{field}.pos())};
    const Items plans = getRewardTable(opening.condition());
    if (plans.empty()) return close();
    plan = plans[0];
    refresh();
  }

  void refresh() override {
    const int type = Building{field}.type();
    const bool enough = isEnough();
    ui["lbl_name"].text(ConfigData::getBuildingName(type));
    ui["img_field"].picture(BuildingLook::of(type).picture()).grey(!enough);
    ui["img_lock"].show(!enough);
    ui["img_tick"].show(enough);
    drawItem(ui["reward_item"], plan, {.count = false});
    ui["lbl_count"].text(enough ? "" : fmt::format("{}/{}", getItemNum(plan.id), plan.count));
    ui["lbl_desc"].text(tr(enough ? "资源田终于可以开采了!" : "该资源点荒芜许久,需要图纸重新规划方能开采"));
    ui["btn_unlock"].text(tr(enough ? "进行重建" : "获取图纸"));
    layouts::setStyle(*ui["btn_unlock"].node(), enough ? "button-gold" : "button-green");
  }

  bool isEnough() const { return getItemNum(plan.id) >= plan.count; }
  int64_t mission() const {                                // that yields the plan, or the one that leads there
    const int64_t pos = Building{field}.pos();
    const Json all = ConfigData::rows("mission");
    for (const Json& each : all)
      if (Mission{each}.kind() == Mission::Plans && each["m_type"].whole() == pos / 100 && each["pos"].whole() == pos % 100)
        return Mission{each}.need() <= Uinfo::getMissionId() ? Mission{each}.id() : Mission{each}.need();
    return 0;
  }

  Json field{};
  Item plan{};
};

const Json kSample = Json::map({{Building::kPos, 213}, {Building::kType, 2}});
const DialogEntry<ResourcePiece> piece{"ResourcePiece", {.layout = "ResourcePiece", .sample = {kSample}}};

}  // namespace
