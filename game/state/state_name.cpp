// The king names his state: once for free, later for two cards, of which he may buy what he lacks.
#include "game/player/kept.h"
#include "game/player/new_name.h"
#include "game/player/player_events.h"
#include "game/player/records.h"
#include "game/state/king_guide.h"
#include "game/state/state_info.h"
#include "game/ui/managers.h"

namespace {

constexpr int64_t kCards = 2;
constexpr const char* kRenamed = "change_state_reign_title_count";

// Free as long as no renaming is on record; rename sets that count when the server has agreed.
bool isFree() { return Uinfo::getInfoFromLocal(InfoType::STATEINDEPENDENCE)[kRenamed].whole() == 0; }

class ChangeStateName : public Dialog {
 public:
  ChangeStateName() {
    ui["btn_autoName"].onTap([this] {
      ask(shown, Request("getIndependentStateRandomStateName").tell(Tell::Silent),
          [this](const Reply& reply) { ui["edit_name"].text(reply.el(2).text()); });
    });
    ui["btn_use"].onTap([this] { use(); });
    ui["btn_close"].onTap([this] {
      close();
      // Closing without a new name doesn't stop the guide: it goes on to the officials.
      guideKing(KingStep::Officials);
    });
  }

 private:
  void open(const Args& given) override {                  // the name of today
    ui["edit_name"].text(given.el(1).text());
    refreshOn({EventName::INFO_CHANGED});
    refresh();
  }
  void refresh() override {
    const int64_t held = getItemNum(kNameCard);
    ui["lbl_count"].text(held > 0 ? fmt::format("x{}", held) : "");
    ui["img_changeName"].show(!isFree());
    drawItem(ui["img_changeName"], {kNameCard, kCards}, {.count = false});
  }

  // The name is checked before any payment is spoken of. Then come the free renaming, the cards he
  // holds and the purchase, in this order.
  void use() {
    const std::string name = ui["edit_name"].text();
    if (!mayBeName(name, "请先输入新的国号")) return;
    if (isFree()) return rename(name, NamePaid::Cards);
    // With 1 card held 1 is lacking and is bought; with 5 the result is -3, and he is only asked
    // to confirm.
    const int64_t lacks = kCards - getItemNum(kNameCard);
    if (lacks <= 0) return yesno(shown, {.text = runs("是否消耗2个改名卡修改国号")}, [this, name] { rename(name, NamePaid::Cards); });
    buyNameCards(shown, lacks, WAY_TYPE::CHANGE_CITY_NAME, [this, name] { rename(name, NamePaid::Gold); });
  }

  void rename(const std::string& name, NamePaid by) {
    const auto keep = [by](const Reply& reply) {
      // Has to come before the count is set below, or the free renaming would cost cards too. When
      // gold paid for the rest, he holds fewer than 2, and min takes just those.
      if (!isFree()) reduceItems({{kNameCard, std::min(kCards, getItemNum(kNameCard))}});
      if (by == NamePaid::Gold) spentOf(GOLD, 3)(reply);
      // Set to 1 and not counted up, since isFree only asks whether it is 0.
      changing(InfoType::STATEINDEPENDENCE).set(kRenamed, 1);
      // The name comes from the answer, not from the input field.
      StateInfo::setStateName(reply.el(2).text());
    };
    ask(shown, Request("changeStateReignTitle", name, static_cast<int>(by)).store(keep), [this](const Reply&) {
      tell(Tell::Toast, runs("改名成功"));
      close();
      guideKing(KingStep::Named);
    });
  }
};
const DialogEntry<ChangeStateName> entry{"ChangeStateName", {.layout = "ChangeStateName", .sample = {"大夏"}}};

}  // namespace
