// The king gives a city of the imperial season a prefect, out of all who serve his state.
#include "game/config/names.h"
#include "game/core/time_text.h"
#include "game/platform/profile.h"
#include "game/state/offices.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "game/wars/inner_castle.h"

namespace {

class Prefects : public Dialog {
 public:
  Prefects() {
    ui["img_office"].picture("court/post-4.png");
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {
    castleId = given.el(1);
    ui["list_general"].clear();
    fetch();
  }

  void fetch() {
    ask(shown, Request("getNewInnerPrefect").tell(Tell::Toast), [this](const Reply& reply) {
      fillList(ui["list_general"], "general_item", reply.el(2), [this](const Widget& cell, const Json& row) { draw(cell, row); });
    });
  }

  void draw(const Widget& cell, const Json& row) {
    const Profile member{row};
    const int office = member.post();
    cell["lbl_name"].text(member.name());
    cell["lbl_lv"].text(fmt::format("Lv.{}", member.level()));
    cell["lbl_power"].text(countText(member.power()));
    cell["lbl_office"].text(office >= Post::King && office <= Post::General ? chief_name(office) : tr("无"));
    cell["btn_apt"].enable(row["prefect"].whole() != 1).onTap([this, row] { appoint(row); });
  }

  void appoint(const Json& member) {
    yesno(shown, {.text = runs("是否要任命{1}为太守", {}, {Profile{member}.name()}), .yes = "确认"}, [this, member] {
      ask(shown, Request("appointPrefect", Profile{member}.uid(), castleId).store(keepCastle(castleId, 2)), [this](const Reply&) {
        tell(Tell::Window, runs("任命成功"));
        fetch();
      });
    });
  }

  Json castleId{};
};
const DialogEntry<Prefects> entry{"delegateSatrap", {.layout = "delegateSatrap", .sample = {1250270}}};

}  // namespace
