// The feast before the march, at noon and in the evening: a cup brings stamina.
#include "game/activities/page.h"
#include "game/core/session.h"
#include "game/items/item_flights.h"
#include "game/net/ask.h"
#include "game/player/lord.h"
#include "game/player/stamina.h"
#include "game/ui/question.h"

namespace {

// States 1 and 2 are missing here, as the feast is open then.
constexpr std::pair<int, const char*> kWaits[] = {{0, "午宴还未开启"}, {3, "午宴即将开启"}, {4, "晚宴即将开启"}, {5, "晚宴还未开启"}};
constexpr const char* kDrunk = "已经领取";

class MarchFeast : public ActivityPage {
 public:
  MarchFeast() {
    ui["btn_drink"].onTap([this] { drink(); });
    // A tap repeats the button's own text as a toast, whatever drawState wrote there last.
    ui["btn_wait"].onTap([this] { tell(Tell::Toast, {RTE(ui["btn_wait"].text())}); });
  }

 private:
  void load() override {
    ui["role"].picture("hero2/lady_1.jpg");                // as long as somebody comes here: it is large
    // Written before the reply, so that a page shown again doesn't keep the greeting of an open
    // feast.
    ui["lbl_talk"].text(tr("主公，宴会还未开始，请耐心等待！"));
    ask(shown, Request("getAct147Info"), [this](const Reply& reply) {
      drawState(reply.el(2).as<int>(), reply.el(3).whole() == 1);
      drawKind(reply.el(4).whole());
    });
  }

  void drawState(int state, bool isDrunk) {
    const bool isOpen = state == 1 || state == 2;
    const auto* const wait = std::ranges::find(kWaits, state, &std::pair<int, const char*>::first);
    if (isOpen) ui["lbl_talk"].text(tr("主公，出师凶险，小乔敬你一杯！"));
    if (wait != std::end(kWaits)) ui["btn_wait"].text(tr(wait->second));
    // A state that is neither open nor in kWaits leaves both buttons as they were.
    if (isOpen || wait != std::end(kWaits)) {
      ui["btn_drink"].show(isOpen);
      ui["btn_wait"].show(!isOpen);
    }
    ui["btn_drink"].text(tr(isDrunk ? kDrunk : "喝酒壮行"));
    setRedSpot(aid, isOpen && !isDrunk);
  }
  void drawKind(int64_t kind) {
    constexpr int kOfTheKing = 42, kGrown = 130;
    // The king's text speaks of lords below 130, so kGrown must match it: level 129 gets that
    // text, 130 the other.
    const bool isOfTheKing = kind == kOfTheKing && Uinfo::getPlayerLv() < kGrown;
    ui["lbl_desc"].text(tr(isOfTheKing ? "主公，国王为了激励士卒特地举办大宴犒赏三军，凡等级低于130级的主公每日均有机会领取大量体力或城战令"
                                       : "每日参加出师大宴，可回复体力并有大概率获得城战令，资源购买符"));
  }

  void drink() {
    // Captures nothing of the page and books to the session, so it doesn't need the page to be
    // there still. The second handler does touch the page.
    const auto book = [](const Reply& reply) {
      PlayerInfo::refreshTili(session());
      refetchGains();
      UICommon::showItemClaimOneByOne(getRewardTable(reply.el(2)), {100, 0});
    };
    ask(shown, Request("gainAct147Reward").tell(Tell::Toast).store(book), [this](const Reply&) {
      ui["btn_drink"].text(tr(kDrunk));
      setRedSpot(aid, false);
    });
  }
};
const DialogEntry<MarchFeast> entry{"Activity147", {.layout = "Activity147", .host = Host::Page, .sample = {147}}};

}  // namespace
