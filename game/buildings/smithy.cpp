// The smithy: the doors to the recast and to the forge, and who serves behind them.
#include "game/buildings/door_screen.h"
#include "game/buildings/talents.h"
#include "game/city/produce_team.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/core/session.h"
#include "game/items/gear.h"
#include "game/net/ask.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"
#include "game/ui/red_point.h"

namespace {

class Smithy : public DoorScreen {
 public:
  Smithy() : DoorScreen("scene/smithy.png") {}

 private:
  void open(const Args& given) override {                  // with what a task wants to have forged, or with nothing
    if (const Json model = given.el(1)) {
      DialogManager.closeAllDialog();
      return openDialog("EquipComb", model);
    }
    shown.on(EventName::BLACKSMITH_EMPLOYED, [this](const Json&) { fetch(); });
    refresh();
    fetch();
  }

  void fetch() {
    ask(shown, Request("getIronEquipInfo"), [this](const Reply& reply) {
      forge = {reply.el(2), reply.el(4)};
      recast = {reply.el(3), reply.el(5)};
      refresh();
    });
  }

  std::vector<Door> doors() override {
    return {{"重铸", "ui_hp/images/img_0475.png", "消耗材料重铸装备", 5, [] { openDialog("EquipRecast"); }, recastLock(), smith(4, recast)},
            {"打造", "ui_hp/images/img_0476.png", "消耗材料制作装备", 4, [] { openDialog("EquipComb"); }, "", smith(1, forge)}};
  }

  struct Smiths {
    Json hires{}, offer{};                                 // as the server tells them
  };
  std::function<void(const Widget& door)> smith(int kind, const Smiths& smiths) {
    return [this, kind, smiths](const Widget& door) {
      const std::vector<Hire> hires = readHires(smiths.hires);
      const bool serves = !hires.empty() && hires.front().active() && ConfigData::find("talent", hires.front().talent);
      const Widget button = door["btn_employ"];
      button.show(static_cast<bool>(smiths.hires));
      door["lbl_count"].show(!smiths.hires);
      button["talent"].picture(serves ? ConfigData::getTalentImagePath(hires.front().talent) : "look/nobody.png");
      button["lbl_smith"].text(serves ? ConfigData::getTalentNameLv(hires.front().talent) : tr("铁匠(未雇佣)"));
      redPoint(button, serves || !hiringOpen(kind) ? 0 : kCall);
      button.onTap([this, kind, smiths] {
        if (!hiringOpen(kind, Tell::Window)) return;
        const std::function<void(const Json&)> hired = shown.guard([this](const Json&) {
          fetch();
          ProduceTeam::call_refreshWithServer(session());  // the building offers his help
        });
        openDialog("EmployTalent", Json::array({smiths.hires, smiths.offer}), hired);
      });
    };
  }

  Smiths forge, recast;
};
const DialogEntry<Smithy> entry{"ModEquipComb_Preview", {.layout = "Cabinet", .title = "铁匠铺", .help = HelpID::EQUIPCOMB}};

}  // namespace
