// Whom the king gives an office to, and whom he takes it from.
#include "game/config/names.h"
#include "game/core/time_text.h"
#include "game/items/spend.h"
#include "game/state/dismissal.h"
#include "game/state/king_guide.h"
#include "game/state/offices.h"
#include "game/state/state_info.h"
#include "game/ui/dialog.h"
#include "game/ui/lists.h"

namespace {

class Appointment : public Dialog {
 public:
  Appointment() {
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {                  // what follows when it closes; the office, else that of a general
    then = given.call(1);
    office = given.el(2) ? given.el(2).as<int>() : Post::General;
    ui["lbl_office"].text(chief_name(office));
    ui["img_office"].picture(fmt::format("court/post-{}.png", office));
    ui["list_general"].clear();
    fetch();
  }
  void closed() override { then({}); }

  void fetch() {
    ask(shown, Request("getGoodBoyInfo", office).wait(Wait::Box).failed([this] { close(); }), [this](const Reply& reply) {
      candidates = reply.el(2);
      fillList(ui["list_general"], "general_item", candidates, [this](const Widget& cell, const Json& row) { draw(cell, row); });
      scrollTo(ui["list_general"], 1, static_cast<int>(candidates.size()));
    });
  }

  void draw(const Widget& cell, const Json& row) {
    const Profile player{row};
    const int now = player.post();
    cell["lbl_name"].text(player.name());
    cell["lbl_lv"].text(fmt::format("Lv.{}", player.level()));
    cell["lbl_power"].text(countText(player.power()));
    cell["lbl_office"].text(now > 0 ? chief_name(now) : timeText(row["lastLoginGame"].whole(), TimeText::Ago));
    cell["btn_apt"].show(now != office).onTap([this, row] { appoint(row); });
    cell["btn_dapt"].show(now == office).onTap([this, player] { dismiss(shown, player, [this] { fetch(); }); });
  }

  void appoint(const Json& chosen) {
    const Profile lord{chosen};
    const int before = lord.post();
    const int64_t price = appointPrice(candidates, chosen, office);
    const char* const text = price > 0 ? "您确定要花费{4}元宝任命【{1}】（{2}）为{3}？" : "您确定要任命【{1}】（{2}）为{3}？";
    const Question question{.text = runs(text, {}, {lord.name(), before > 0 ? chief_name(before) : tr("无官职"), chief_name(office), price}),
                            .yes = "确认"};
    spend(shown, {.cost = price > 0 ? gold(price) : Items(), .question = question},
          Request("appointGoodBoy", lord.uid(), office).store(spentOf(GOLD, 2)), [this](const Reply&) {
            tell(Tell::Window, runs("任命成功"));
            if (StateInfo::getGuideStep() == KingStep::Privileges)
              close();
            else
              fetch();                                     // his first general: a new king is led on
          });
  }

  int office = Post::General;
  Json candidates{};
  std::function<void(const Json&)> then;
};
const DialogEntry<Appointment> entry{"appointment_general", {.layout = "appointment_general"}};

}  // namespace
