// Telling others of the game by way of the publisher, and what the server gives for it.
#include "engine/ui/layout.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/items/gain.h"
#include "game/net/ask.h"
#include "game/platform/platform.h"
#include "game/ui/countdown.h"
#include "game/ui/managers.h"

namespace {

struct Way {
  int id;
  const char *title, *button, *style, *scene, *text, *done;
  void (*go)(Scope&, Platform::OnShared);
  bool waits;                                              // its reward can be had only when its time has come
};
constexpr Way kWays[] = {{1001, "分享游戏", "立即分享", "to-gold", "scene/feast.png", "通过Facebook告诉您的好友，这款游戏值得一玩！", "分享成功",
                          [](Scope& scope, Platform::OnShared then) { Platform::shareLinkUrl(scope, std::move(then)); }, true},
                         {102, "邀请好友", "邀请好友", "to-green", "scene/peach.png", "通过引导邀请您的好友一起并肩作战！", "邀请成功",
                          [](Scope& scope, Platform::OnShared then) { Platform::inviteFriend(scope, std::move(then)); }, false}};

class SocialNetwork : public Dialog {
 public:
  SocialNetwork() {
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args&) override {
    offers = Json::array();
    refresh();
    ask(shown, Request("getAllFBActivity"), [this](const Reply& reply) {
      offers = reply.el(2);
      refresh();
    });
  }

  void refresh() override {
    fillList(ui["list"], "social_activity_item", kWays, [this](const Widget& cell, const Way& way) {
      cell["img_scene"].picture(way.scene);
      cell["lbl_title"].text(tr(way.title));
      cell["lbl_text"].text(tr(way.text));
      layouts::setStyle(*cell["btn_call"].node(), way.style);
      cell["btn_call"].text(tr(way.button)).onTap([this, way] { go(way); });
      drawOffer(cell, way, rows::find(offers, "fbactid", way.id));
    });
  }

  void drawOffer(const Widget& cell, const Way& way, const Json& offer) {
    const int64_t due = offer["ts"].whole();
    const bool taken = offer["value"].whole() == 2, early = due > getSvcTime();
    const Widget claim = cell["btn_call_0"];
    fillItems(cell["list_reward"], getRewardTable(offer["reward"]), {.cell = "item_small"});
    claim.show(static_cast<bool>(offer)).enable(!taken && !(early && way.waits)).text(tr(taken ? "已领取" : "领取"));
    claim.onTap([this, way] { take(way); });
    if (early && !taken) countdown(shown, claim, {.end = due, .style = TimeText::ShortClock}, [this] { refresh(); });
  }

  void go(const Way& way) {
    const OnReply finished = shown.guard([this, way](const Reply&) { renew(way); });
    way.go(session(), [way, finished](bool done) {
      if (!done) return;
      tell(Tell::Toast, runs(way.done));
      ask(session(), Request(fmt::format("finishFBAct{}", way.id)).quiet().once(), finished);
    });
  }

  void take(const Way& way) {
    ask(shown, Request(fmt::format("getFBAct{}Reward", way.id)).store(gained(2, Show::Fly)), [this, way](const Reply&) { renew(way); });
  }

  void renew(const Way& way) {
    ask(shown, Request(fmt::format("getFBAct{}Info", way.id)), [this](const Reply& reply) {
      rows::put(offers, "fbactid", reply.el(2));
      refresh();
    });
  }

  Json offers;
};

const DialogEntry<SocialNetwork> entry{"SocialNetwork", {.layout = "SocialNetwork"}};

}  // namespace
