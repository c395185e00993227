// What the queues of the workshop make next: it can be reserved while they are at work.
#include "engine/action.h"
#include "game/buildings/materials.h"
#include "game/core/session.h"
#include "game/items/spend.h"
#include "game/player/refetch.h"
#include "game/ui/countdown.h"
#include "game/ui/help_id.h"
#include "game/ui/managers.h"

namespace {

// Each queue gets a cell that shows either its reservation, with the time until the present work
// ends, or a tip. A tap on the tip leads through SelectGraph and spend() to the request, whose
// reply is put into Materials; MATERIALS_CHANGED draws the list again.
class WorkShopProduce : public Dialog {
 public:
  WorkShopProduce() { ui["wheel"].node()->run(foreverSmooth(rotateBy(8, 360))); }

 private:
  void open(const Args&) override {
    refreshOn({EventName::MATERIALS_CHANGED});
    if (!Materials::people()) Materials::fetch(shown);     // else the workshop below keeps it right
    refresh();
  }

  void refresh() override {
    fillList(ui["list"], "WorkShop_item2", Materials::queues(), [this](const Widget& cell, const Json& queue) {
      const int64_t pos = Materials::Queue{queue}.pos(), status = Materials::Queue{queue}.status();
      const Json next = Materials::reservedAt(pos);
      // Both ask for a working queue and differ in next, so at most one is true. A reservation for
      // a queue that isn't working is therefore shown as a tip.
      const bool isReserved = next && status == Materials::Working, canReserve = !next && status == Materials::Working;
      cell["pnl_wait"].show(isReserved);
      cell["pnl_tip"].show(!isReserved);
      if (isReserved) {
        drawItem(cell["cell"], Materials::productOf(next));
        countdown(shown, cell["lbl_time"], {.end = Materials::Queue{queue}.end()});
        // The tip is hidden in this case, so its text, colour and taps need not be set.
        return;
      }
      cell["lbl_tip"].text(tr(canReserve                  ? "点击预定下次生产内容"
                              : status == Materials::Done ? "请收取生产好的材料后再来预定"
                                                          : "当前生产队列空置不能预定生产"));
      cell["lbl_tip"].color(canReserve ? LightWindowTxtColor::YELLOW : LightWindowTxtColor::GRAY);
      cell["btn_book"].show(canReserve);
      for (const char* part : {"pnl_tip", "btn_book"})
        cell[part].onTap([this, pos, canReserve] {
          // Done and idle queues have the tap too, but the tip is all they offer.
          if (canReserve) reserve(pos);
        });
    });
  }

  void reserve(int64_t pos) {
    const std::function<void(const Json&)> send = shown.guard([this, pos](const Json& choice) {
      const Json grade = choice["grade"];
      const Source source{
          .screen = UI_TYPE::BUILDING, .building = BuildingType::METERIALS_WORKSHOP, .way = WAY_TYPE::START_PRODUCE, .more = grade.text()};
      // Just the reservations are taken from the reply; resources and items, which the reservation
      // has cost, are fetched again.
      const auto book = [](const Reply& reply) {
        Materials::take({.reserved = reply.el(3)});
        refetch(session(), {InfoType::RESOURCE, InfoType::ITEM});
      };
      // The cost depends on the grade alone here: a half in the choice isn't looked at.
      spend(shown, {.cost = Materials::costOf(grade.as<int>()), .source = source},
            Request("doProduceWait", pos, choice["blueprint"], grade).store(book));
    });
    openDialog("SelectGraph", "pre", send);
  }
};
const DialogEntry<WorkShopProduce> entry{"WorkShopProduce",
                                         {.layout = "WorkShop_Produce", .title = "预定生产", .help = HelpID::METERIALS_WORKSHOP, .full = true}};

}  // namespace
